import * as api from '@/common/api'
import { openPage, type QueryParams } from '@/router'
import { markPage } from '@/runtime'

/** Opens the request to outside providers, with what is known of it already. */
export async function openOutRepair(known: QueryParams = {}) {
  const isHere = markPage()
  const repServType = await api.getRepServType()
  if (isHere()) openPage('quicklyNewRepairByCompany', { ...known, repServType })
}
