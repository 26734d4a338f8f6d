import { defineStates } from './defineStates'

/** States of spares entered into the library. */
export const sparepartStateMap = defineStates({
  pending: { code: 11, title: '待审批', tone: 'azure' },
  refused: { code: 12, title: '审批失败', tone: 'red' },
  enable: { code: 13, title: '在库', tone: 'azure' },
})

/** States of the requests to move spares in or out. */
export const sparepartStockStateMap = defineStates({
  draft: { code: 10, title: '草稿', tone: 'grey' },
  pending: { code: 11, title: '待审批', tone: 'azure' },
  rejected: { code: 12, title: '审批失败', tone: 'red' },
  enable: { code: 13, title: '审批成功', tone: 'azure' },
})
export const sparepartStatusEnu = { ...sparepartStateMap.codes, ...sparepartStockStateMap.codes }

/** States of stock-in documents. */
export const stateInMap = defineStates({
  pending: { code: 11, title: '待审批', tone: 'azure' },
  refused: { code: 12, title: '审批失败', tone: 'red' },
  waiting: { code: 13, title: '待入库', tone: 'azure' },
  done: { code: 14, title: '入库成功', tone: 'sky' },
})

/** States of stock-out documents. */
export const stateOutMap = defineStates({
  pending: { code: 11, title: '待审批', tone: 'azure' },
  refused: { code: 12, title: '审批失败', tone: 'red' },
  waiting: { code: 13, title: '待出库', tone: 'azure' },
  done: { code: 14, title: '出库成功', tone: 'sky' },
})

/** Where a stock document comes from. */
export const stockSourceMap: Readonly<Record<number, string>> = {
  1: '手动',
  2: '委外备件采购',
  3: '旧件回收',
}
