import * as api from '@/common/api'
import { billTypeEnu } from '@/common/constant'
import { openPage } from '@/router'
import { markPage } from '@/runtime'

/** Opens the request to outside providers, about a device where one is given. */
export async function openOutRepair(assetId: api.Id = '') {
  const isHere = markPage()
  const repServType = await api.getRepServType()
  if (isHere()) openPage('quicklyNewRepairByCompany', { type: billTypeEnu.out_repair, assetId, repServType })
}
