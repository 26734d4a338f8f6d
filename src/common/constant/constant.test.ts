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

it('gives every bill type to one kind of document', () => {
  const types = Object.values(constant.documentKinds).flatMap(({ types }): readonly number[] => types)
  expect(new Set(types).size).toBe(types.length)
  expect(constant.documentName('20')).toBe('purchase')
  expect(constant.documentKind(12)).toBeUndefined()
  expect(constant.operatorApprovals.all).toBe('16,19,20,27,28,29,22,23,24,30,35')
})

it('marks messages by their documents, for a company only by those that it has', () => {
  const marks = (isOperator: boolean) =>
    [6, 13, 16, 22, 28, 99].map(type => constant.documentLabel(type, isOperator).title)
  expect(marks(true)).toEqual(['维修', '维修', '备件', '出库', '备件', '其他'])
  expect(marks(false)).toEqual(['维修', '维修', '备件', '其他', '其他', '其他'])
})
