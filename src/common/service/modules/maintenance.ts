import * as api from '@/common/api'
import { withSpinner } from '../operation'

export const assignMaintenanceman = withSpinner(api.assignMaintenanceman)
