import { expect, it } from 'vitest'
import { startTestBackend } from '@/common/testBackend'
import { useLoginStore } from '@/store/modules/loginStore'
import { getRepairApprover, inHouse } from './repair'

const { repair, maintenance } = inHouse

const form = { subCode: 1, assetId: 5, haltFlag: '1', subtype: '1', faultDesc: '异响', voiceFiles: [] }
const address = 'https://files/1.jpg'
const picture = { type: 0, url: address, viewPath: address, archivePath: address, fileName: '1.jpg' }
const stored = { viewPath: address, archivePath: address }

it.each([
  ['new repair order as the form gives them', repair.post, 'POST /repair/api/repair/save', picture],
  ['new maintenance order', maintenance.post, 'POST /repair/api/maintenance/save', stored],
  ['changed repair order', repair.put, 'PUT /repair/api/repair/update', stored],
])('sends the pictures of a %s', async (_, send, line, file) => {
  const requests = startTestBackend({})
  await send({ ...form, files: [picture] })
  expect(requests).toEqual([{ line, body: { ...form, files: [file] } }])
})

it.each([
  [11, 'approveUser'],
  [38, 'approveMan'],
  [31, 'approveMan'],
  [39, 'approveMan'],
  [35, 'checkMan'],
])('asks in state %i whether the user is among the %s', async (state, role) => {
  startTestBackend({ '/6/20/7': { taskId: 't1', [role]: [8, '9'] } })
  useLoginStore().setLoginInfo({ userInfo: { userId: 9 } })
  const order = { id: 7, organId: 20, state }
  expect(await getRepairApprover(order, 6)).toMatchObject({ isApproveman: true, pendingTaskId: 't1' })
  useLoginStore().setLoginInfo({ userInfo: { userId: 1 } })
  expect(await getRepairApprover(order, 6)).toMatchObject({ isApproveman: false })
})
