import { defineStates } from './defineStates'
import { billTypeEnu, documentKinds } from './documents'

/* The warehouses of the park */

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

/** The first of them: nobody's repair stands behind the document. */
export const enteredByHand = 1

/** What stock-in and stock-out documents differ in for the backend. */
export const stockKinds = {
  in: {
    type: billTypeEnu.warehouse_in,
    word: documentKinds.warehouse_in.word,
    recordType: 0,
    ruleType: 233,
    states: stateInMap,
  },
  out: {
    type: billTypeEnu.warehouse_out,
    word: documentKinds.warehouse_out.word,
    recordType: 1,
    ruleType: 234,
    states: stateOutMap,
  },
} as const

/** Asks for the warehouses whose spares the person may see; `ruleType` of a stock kind for those that he may handle. */
export const libraryRule = 232
