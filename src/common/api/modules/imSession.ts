import { namedGet, namedPost, quiet } from '../operation'
import type { OutRepairRow } from './outRepair'

export interface ImTokenRequest {
  userId: string
  clientId: string
  platform: number
  displayName: string
  portrait: string
}

/** Opens the chat server to the signed-in user. */
export const getImToken = namedPost<{ result: { userId: string; token: string } }, ImTokenRequest>(
  '/im/im/get_token',
  { header: quiet },
)

/* Out-repair orders that a conversation is about. `key`: the ids of both users, joined by "-". */

/** Only the id is sure to be there. */
export type BoundOrder = Pick<OutRepairRow, 'id'> &
  Partial<Pick<OutRepairRow, 'repNumber' | 'deviceName' | 'state'>>

export const getImRepairInfo = namedGet<{ outRepairInfos?: BoundOrder[] } | null, { key: string }>(
  '/im/im/session/getByKey',
)
/** `value`: JSON text of an object with the `outRepairIds`, the current order first. */
export const postImRepairInfo = namedPost<void, { key: string; value: string }>(
  '/im/im/session/createRepairInfo',
)
