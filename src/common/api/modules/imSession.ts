import { namedGet, namedPost, quiet, type Id } from '../operation'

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

export const getImRepairInfo = namedGet<{ outRepairInfos?: { id: Id }[] } | null, { key: string }>(
  '/im/im/session/getByKey',
)
/** `value`: JSON text of an object with the `outRepairIds`, the current order first. */
export const postImRepairInfo = namedPost<void, { key: string; value: string }>(
  '/im/im/session/createRepairInfo',
)
