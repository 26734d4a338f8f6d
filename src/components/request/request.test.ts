import { expect, it, vi } from 'vitest'
import { h, reactive } from 'vue'
import { refusal, startTestBackend } from '@/common/testBackend'
import { openTestPage } from '@/common/testPage'
import { feedback } from '@/runtime'
import FaultForm from './FaultForm.vue'
import { createFault, sendableFault, services } from './faultReport'
import { changeDevice, createRequestedDevice, describeDevice } from './requestedDevice'
import { useLedgerDevice, type LedgerDevice } from './useLedgerDevice'
import { createVisit, findAddress, sendableVisit } from './visit'

it('sends a fault with its tags by kind and its files by type', async () => {
  const tag = (repairTypeId: number, id: string) => ({ repairTypeId, id, tagName: id })
  const file = (type: 0 | 1, name: string) =>
    ({ type, fileName: name, viewPath: name, archivePath: name, url: name, success: true }) as const
  const stored = 'https://files/1.wav'
  const fault = {
    ...createFault(),
    repairType: [7, 9],
    tags: [tag(9, '漏油'), tag(7, '异响'), tag(9, '压力低')],
    files: [file(1, 'film.mp4'), file(0, 'photo.jpg')],
    voicePath: stored,
  }
  expect(await sendableFault(fault)).toEqual({
    haltFlag: '',
    repairType: [7, 9],
    faultDesc: '',
    repairTags: [
      { repairTypeId: 9, tags: ['漏油', '压力低'] },
      { repairTypeId: 7, tags: ['异响'] },
    ],
    // A recording that is stored already goes along as it is.
    voiceFiles: [{ viewPath: stored, archivePath: stored }],
    picFiles: [file(0, 'photo.jpg')],
    videoFiles: [file(1, 'film.mp4')],
  })
})

it.each([
  ['', { expectedArrivalHours: 0, expectedArrival: '' }],
  ['1天内', { expectedArrivalHours: 24, expectedArrival: '2026-03-02 08:05:00' }],
])('sends the arrival "%s"', (arrivedTime, sent) => {
  vi.useFakeTimers({ now: new Date(2026, 2, 1, 8, 5) })
  expect(sendableVisit({ ...createVisit(), arrivedTime }, {})).toMatchObject(sent)
  vi.useRealTimers()
})

it.each([
  ['the default address until one is chosen', '', 1],
  ['the chosen address as it is now', 2, 2],
  ['the default address in place of one that is gone', 3, 1],
])('sends a repairman to %s', (_, chosen, destinationId) => {
  const addresses = [{ destinationId: 2 }, { destinationId: 1, isDefault: 1 }]
  const visit = { ...createVisit(), destinationId: chosen }
  expect(findAddress(visit, addresses).destinationId).toBe(destinationId)
})

const device = (assetId: number): LedgerDevice => ({
  id: assetId,
  assetId,
  deviceName: '车床',
  assetNumber: 'LL-1',
})

it('keeps the device that was chosen last, whatever is answered later', async () => {
  startTestBackend({ '/serviceId/1': device(1), '/serviceId/2': device(2), '/serviceId/3': refusal })
  const taken: unknown[] = []
  let request!: ReturnType<typeof useLedgerDevice>
  const form = {
    setup() {
      request = useLedgerDevice(({ assetId }) => taken.push(assetId))
      return () => null
    },
  }
  await openTestPage(form, '/pages/repair/index')
  const { choose, lookUp, takeCode } = request

  await Promise.all([lookUp(1), lookUp(2)])
  expect(taken).toEqual([2])

  const late = lookUp(1)
  choose(device(4))
  await late
  // Nor does a device that can't be found take the present one away.
  await lookUp(3)
  expect(taken).toEqual([2, 4])

  takeCode({ type: 'production', id: '5', kind: '27' })
  expect(feedback.toast?.text).toBe('未识别到设备')
})

it.each([
  ['a product under warranty', { mftrAssetId: 7, beyond: 'false' }, { mftrAssetId: 7, isOnWarranty: true }],
  ['a product of unknown age', { mftrAssetId: 7 }, { mftrAssetId: 7, isOnWarranty: false }],
  [
    'a device without a maker',
    { mftrAssetId: '-1', manufacturer: 'null' },
    { mftrAssetId: '', manufacturer: '' },
  ],
  [
    'what is known for good',
    { cncIdStr: '5', cnc: 'QH-20T', deviceModel: 'CK6140' },
    { cncId: '5', cnc: 'QH-20T', known: ['cncId', 'deviceModel'] },
  ],
])('reads %s from a record', (_, record, device) => {
  expect(describeDevice(record)).toMatchObject(device)
})

it('forgets with a device only what is not true of the next one', () => {
  const device = createRequestedDevice()
  const fault = { ...createFault(), faultDesc: '主轴异响', haltFlag: '0' }
  changeDevice(device, { assetId: 1 }, fault)
  expect(fault.haltFlag).toBe('0')
  changeDevice(device, { assetId: 2, deviceName: '另一台车床' }, fault)
  expect(fault).toMatchObject({ faultDesc: '主轴异响', haltFlag: '' })
})

it.each([
  ['the same type, as text', '1', { repairType: [7] }],
  ['another type', 2, { repairType: [], tags: [] }],
])('goes on with a request for a device that is now of %s', async (_, deviceTypeId, expected) => {
  const fault = reactive({ ...createFault(services.maintenance), deviceTypeId: 1, repairType: [7] })
  const page = () => h(FaultForm, { fault, deviceTypeId })
  await openTestPage(page, '/pages/repair/index')
  // Nor is it under warranty any more.
  expect(fault).toMatchObject({ subType: services.repair, ...expected })
})
