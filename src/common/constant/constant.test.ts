import { expect, it } from 'vitest'
import * as constant from '.'

it('labels every state of every kind of order', () => {
  expect(Object.keys(constant.repairAllStatusMap)).toHaveLength(28)
  expect(constant.repairAllStatusMap).toMatchObject({
    38: '待维修',
    39: '挂起',
    701: '待审批',
    718: '挂起中',
  })
})

it('makes filter options of a map, in the order of its codes', () => {
  expect(constant.transformMapToList(constant.auditStateMap)[0]).toEqual({ label: '未发起', value: '-1' })
  expect(constant.transformMapToList(constant.stateInMap, true).map(({ value }) => value)).toEqual([
    '',
    '11',
    '12',
    '13',
    '14',
  ])
})

it('knows the pages of a document by its type', () => {
  const { billTypeEnu: type } = constant
  expect(constant.listNavigater[type.repair]).toMatch(/\?type=6$/)
  expect(constant.executeNavigater[type.out_repair]).toBe('')
  expect(constant.approvePageNav[type.maintenance]).toBe(constant.approvePageNav[type.repair])
  expect(constant.approvePageNav[type.production]).toBeUndefined()
})
