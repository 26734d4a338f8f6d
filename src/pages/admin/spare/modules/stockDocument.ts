import * as api from '@/common/api'
import { stockKinds } from '@/common/constant'

export const fetchDocument = (kind: keyof typeof stockKinds, id: api.Id, header?: typeof api.quiet) =>
  kind === 'in'
    ? api.queryStockInBaseInfo({ stockInId: id }, header)
    : api.queryStockOutBaseInfo({ stockOutId: id }, header)

/** All lines at once: a document is carried out as a whole. */
export async function fetchLines(
  kind: keyof typeof stockKinds,
  stockId: api.Id,
  scope?: { warehouseId?: api.Id; scanState?: api.Id },
) {
  const { recordType: state } = stockKinds[kind]
  const { records } = await api.queryStockRecord({ ...scope, stockId, state, current: 1, size: 999 })
  return records
}
