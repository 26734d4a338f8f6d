import { expect, it } from 'vitest'
import * as constant from '.'

it('labels every state of every kind of order', () => {
  const { repairStatusList, outRepairStatusList, saleRepairStatusList, repairAllStatusMap } = constant
  const states = [...repairStatusList, ...outRepairStatusList]
  expect(states).toHaveLength(28)
  expect(states.map(({ value }) => repairAllStatusMap.label(value)?.title)).toEqual(
    states.map(({ text }) => text),
  )
  expect(saleRepairStatusList[0]).toEqual({ text: '待接单', value: 703 })
})

it('offers the named states to a filter, in the order given', () => {
  expect(constant.stateInMap.options(['done', 'pending'])).toEqual([
    { text: '入库成功', value: 14 },
    { text: '待审批', value: 11 },
  ])
})

it('knows the pages of a document by its type', () => {
  const { billTypeEnu: type } = constant
  expect(constant.listNavigater[type.repair]).toMatch(/\?type=6$/)
  expect(constant.executeNavigater[type.out_repair]).toBe('')
  expect(constant.approvePageNav[type.maintenance]).toBe(constant.approvePageNav[type.repair])
  expect(constant.approvePageNav[type.production]).toBeUndefined()
})
