/*
 * Checks what `replaceBy` carries over when the server tells everything anew: groups that were
 * left, older messages and unsent ones.
 */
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

it('keeps what was said in a group that the person has left', () => {
  const mirror = new Mirror('me', 'phone')
  const inGroup = { ...message(1), conversation: placeOf({ type: 1, target: 'group', line: 0 }) }
  const told = { groups: [{ target: 'group' }], users: [{ uid: 'other' }], messages: [inGroup] }
  mirror.apply({ ...told, members: [{ groupId: 'group', members: [{ memberId: 'me' }] }] })

  // The world is the same, so the missing group counts as left: it keeps its message, but its
  // member list becomes empty.
  mirror.replaceBy({ world: mirror.world, messages: [message(2)] })
  expect(mirror.conversations([], []).map(({ conversation: { target } }) => target)).toEqual([
    'other',
    'group',
  ])
  expect([mirror.members.get('group'), mirror.users.has('other')]).toEqual([[], true])

  // In another world nothing that was received before is kept.
  mirror.replaceBy({ world: 'another', messages: [message(2)] })
  expect(mirror.conversations([], [])).toHaveLength(1)
})

it('keeps a refused message once, in its place, when the server tells everything anew', () => {
  const mirror = new Mirror('me', 'phone')
  mirror.apply({ messages: [1, 2, 4, 5].map(message) })
  // Without a uid the time alone places it between 2 and 4. It needs a key, by which `unsent`
  // finds it.
  const refused = { ...message(3), uid: noUid, sender: 'me', key: 'k', status: MessageStatus.SendFailure }
  mirror.add({ ...refused, id: mirror.nextId() })

  // Message 5 is in both lists and joins them; without such an overlap 1, 2 and 4 would be
  // dropped.
  mirror.replaceBy({ messages: [5, 6].map(message) })
  expect(mirror.list('0-0-other').map(({ time }) => time)).toEqual([1, 2, 3, 4, 5, 6])
})
