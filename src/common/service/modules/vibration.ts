import * as api from '@/common/api'
import { withoutSpinner, withSpinner } from '../operation'

export const updatePatrolCollectedData = withSpinner(api.updatePatrolCollectedData)
export const fetchCollectInfoData = withSpinner(api.fetchCollectInfoData)
export const fetchCollectEnable = withoutSpinner(api.fetchCollectEnable)
