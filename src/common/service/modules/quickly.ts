import * as api from '@/common/api'
import { withSpinner } from '../operation'

export const getDeviceTypeList = withSpinner(api.getDeviceTypeList)
export const getDeviceTypePage = withSpinner(api.getDeviceTypePage)
