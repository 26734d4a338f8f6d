import * as api from '@/common/api'
import { withSpinner } from '../operation'

export const getDeviceTypeList = withSpinner(api.getDeviceTypeList)
export const getDeviceTypePage = withSpinner(api.getDeviceTypePage)
/** Answers the id of the new order. */
export const postQuicklyOutRepair = withSpinner(api.postQuicklyOutRepair)
