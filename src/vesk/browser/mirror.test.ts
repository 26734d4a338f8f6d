import { expect, it } from 'vitest'
import { MessageStatus } from '../codes'
import { Mirror, noUid } from './mirror'
import { placeOf, uidAt, type WireMessage } from './wire'

const conversation = placeOf({ type: 0, target: 'other', line: 0 })

const message = (time: number): WireMessage => ({
  uid: String(uidAt(time)),
  time,
  sender: 'other',
  conversation,
  content: { type: 1, searchableContent: String(time) },
  flag: 3,
  edition: 0,
})

it('keeps a refused message once, in its place, when the server tells everything anew', () => {
  const mirror = new Mirror('me', 'phone')
  mirror.apply({ messages: [1, 2, 4, 5].map(message) })
  const refused = { ...message(3), uid: noUid, sender: 'me', key: 'k', status: MessageStatus.SendFailure }
  mirror.add({ ...refused, id: mirror.nextId() })

  mirror.replaceBy({ messages: [5, 6].map(message) })
  expect(mirror.list('0-0-other').map(({ time }) => time)).toEqual([1, 2, 3, 4, 5, 6])
})
