import * as api from '@/common/api'
import { withSpinner } from '../operation'

/** Answers the id of the new order. */
export const postQuicklyOutRepair = withSpinner(api.postQuicklyOutRepair)
