import * as api from '@/common/api'
import { getReparTypeName } from '@/common/utils'

/** The names of repair types, else the fallback, else "-". */
export async function coverOutRepairType(ids?: readonly api.Id[] | null, fallback?: string | null) {
  return getReparTypeName(ids, await api.getRepairTypeTree()) || fallback || '-'
}
