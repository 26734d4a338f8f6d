import { expect, it, vi } from 'vitest'
import { bus } from '@/common/bus'
import { refusal, startTestBackend } from '@/common/testBackend'
import { feedback } from '@/runtime'
import { useLoginStore } from '@/store/modules/loginStore'
import * as service from '..'

it('counts unread messages and chats together, and keeps the count when nobody answers', async () => {
  const answers: Record<string, unknown> = { '/dmpMessage/queryUnreadMsgNumById': 3 }
  startTestBackend(answers)
  useLoginStore().setChatMesgCount(2)
  const login = useLoginStore()
  await service.refreshMesgCount('company')
  expect([login.unReadMesgCount, login.unReadChatMesgCount]).toEqual([5, 2])

  answers['/dmpMessage/queryUnreadMsgNumById'] = refusal
  await service.refreshMesgCount('company')
  expect(login.unReadMesgCount).toBe(5)
  expect(feedback.toast).toBeUndefined()
})

it('announces only what has a picture', async () => {
  const answers: Record<string, unknown> = { '/popup/detail': { notificationId: 7, state: 1 } }
  startTestBackend(answers)
  const announced = vi.fn()
  const stop = bus.on('notice', announced)
  await service.announceNotice('company')
  expect(announced).not.toHaveBeenCalled()
  answers['/popup/detail'] = { notificationId: 7, state: 1, popupImage: 'a.png' }
  await service.announceNotice('admin')
  expect(announced).toHaveBeenCalledWith({ notificationId: 7, state: 1, popupImage: 'a.png', type: 2 })
  stop()
})
