import { useAuthStore } from '@/store/modules/authStore'
import type { InspectionFamily } from './families'

/**
 * Answers what the user may do about an abnormal item. Where it can't be found out, the backend decides later: nobody is
 * to miss the repair of what he has found.
 */
export function useRepairRights({ permissions }: InspectionFamily) {
  const auth = useAuthStore()
  return (what: keyof typeof permissions) => !auth.authObj || auth[permissions[what]]
}
