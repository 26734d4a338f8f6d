import * as api from '@/common/api'
import { withSpinner } from '../operation'

export const updatePatrolCollectedData = withSpinner(api.updatePatrolCollectedData)
export const fetchCollectInfoData = withSpinner(api.fetchCollectInfoData)
