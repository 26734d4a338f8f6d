import { beforeEach, expect, it, vi } from 'vitest'
import { startTestBackend } from '@/common/testBackend'
import { uploadForm } from '@/platform/uploader'
import { useLoginStore } from '@/store/modules/loginStore'
import { getRepairApprover, inHouse } from './repair'

vi.mock('@/platform/uploader', () => ({
  readLocalFile: async () => new Blob(['content'], { type: 'image/jpeg' }),
  uploadForm: vi.fn(),
}))

beforeEach(() => void vi.mocked(uploadForm).mockReset().mockResolvedValue(200))

const { repair, maintenance } = inHouse

const signature = { host: 'https://files', dir: '7' }
const form = { subCode: 1, assetId: 5, haltFlag: '1', subtype: '1', faultDesc: '异响', voiceFiles: [] }
const picked = { url: 'blob:photo', name: 'photo.jpg' }
const stored = { url: 'https://files/1.jpg' }
const uploaded = { viewPath: expect.stringMatching('^https://files/7/'), archivePath: expect.any(String) }

it.each([
  ['new repair order as the form gives them', repair.post, 'POST /repair/api/repair/save', [stored, picked]],
  [
    'new maintenance order uploaded',
    maintenance.post,
    'POST /repair/api/maintenance/save',
    [{ viewPath: stored.url }, uploaded],
  ],
  [
    'changed repair order uploaded where they are new',
    repair.put,
    'PUT /repair/api/repair/update',
    [{ viewPath: stored.url }, uploaded],
  ],
])('sends the pictures of a %s', async (_, send, line, files) => {
  const requests = startTestBackend({ '/getToken': signature })
  await send({ ...form, files: [stored, picked] })
  expect(requests.at(-1)).toEqual({ line, body: { ...form, files } })
})

it('sends no order whose pictures could not be stored', async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  vi.mocked(uploadForm).mockResolvedValue(403)
  const requests = startTestBackend({ '/getToken': signature })
  await expect(repair.put({ ...form, id: 7, files: [picked] })).rejects.toThrow()
  const record = {
    id: 7,
    repairTypeId: 1,
    repairType: '',
    faultLevelId: 2,
    faultLevel: '',
    repRecordDesc: '',
  }
  await expect(maintenance.complete({ ...record, files: [picked] })).rejects.toThrow()
  expect(requests.every(({ line }) => line.endsWith('/getToken'))).toBe(true)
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
