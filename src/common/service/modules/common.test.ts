import { expect, it } from 'vitest'
import { startTestBackend } from '@/common/testBackend'
import { storage } from '@/platform/storage'
import { useAuthStore } from '@/store/modules/authStore'
import { useLoginStore } from '@/store/modules/loginStore'
import * as service from '..'

it('keeps the permissions of the app’s own pages', async () => {
  const repair = { id: 753, path: '/app/index', name: '维修转外' }
  startTestBackend({ '/query/list/current': [{ id: 753, path: '/pc' }, repair, { id: 97, path: '/app' }] })
  expect(await service.getAppAuth()).toEqual({ 753: repair })
  expect(useAuthStore().turnToOutRepairAuth).toBe(true)
  expect(useLoginStore().btnPermission).toEqual({ 753: repair })
  expect(storage.get('btnPermission')).toEqual({ 753: repair })
})

it('describes faults by the names of their repair types', async () => {
  const fault = {
    deviceName: '五轴加工中心',
    assetNumber: 'A-17',
    createdTime: '昨天',
    faultDesc: '主轴异响',
  }
  startTestBackend({
    '/repairType/tree': [{ id: 1, name: '机械', children: [{ id: 11, name: '主轴' }] }],
    '/query/page/fault': {
      records: [
        { ...fault, repairType: [11, 1] },
        { ...fault, repairType: [99], faultType: '其他' },
        { deviceName: '冲床' },
      ],
    },
  })
  const { records } = await service.getSevenDayFailureList({})
  expect(records[0]).toMatchObject({
    title: '五轴加工中心',
    contentList: [
      { title: '设备编号', content: 'A-17' },
      { title: '故障类别', content: '主轴,机械' },
      { title: '故障发生时间', content: '昨天' },
      { title: '故障描述', content: '主轴异响' },
    ],
  })
  expect(records.map(({ contentList }) => contentList[1]!.content)).toEqual(['主轴,机械', '其他', '-'])
})

it('shows an offline device as offline whatever its run state', async () => {
  const device = { deviceName: '冲床', state: 13, runState: 42, assetStatus: 2 }
  startTestBackend({ '/deviceAsset/query/page': { records: [{ ...device, onlineFlag: 51 }, device] } })
  const { records } = await service.getDeviceWatchList({ searchName: '' })
  expect(records.map(({ contentList }) => contentList.map(({ content }) => content))).toEqual([
    ['-', '-', '中度预警', '离线'],
    ['-', '-', '中度预警', '工作中'],
  ])
})

it('rejects a page without records', async () => {
  startTestBackend({ '/query/page/fault': { total: 0 } })
  await expect(service.getSevenDayFailureList({})).rejects.toThrow()
})

it('takes no list of permissions for none: an answer is not asked for again', async () => {
  startTestBackend({})
  expect(await service.getAppAuth()).toEqual({})
  expect(useLoginStore().btnPermission).toEqual({})
})

it('reads asset fields from anything', async () => {
  startTestBackend({ '/assetField/query/list': [{ fieldId: 7, fieldName: '产线', fieldType: 'text' }] })
  expect(await service.getAssetFields()).toEqual({ 7: { name: '产线', type: 'text' } })
  startTestBackend({})
  expect(await service.getAssetFields()).toEqual({})
})
