import * as api from '@/common/api'
import { withSpinner } from '../operation'

export const getCollectorType = withSpinner(api.getCollectorType)
export const getWarnInfo = withSpinner(api.getWarnInfo)
export const getColWarnInfo = withSpinner(api.getColWarnInfo)
