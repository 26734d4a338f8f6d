import { defineStates } from './defineStates'

/* The company's own spares */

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
