type CodeMap = Readonly<Record<number, string>>

/** States of spare entries and of stock-in and stock-out documents. */
export const sparepartStatusEnu = { draft: 10, pending: 11, refused: 12, rejected: 12, enable: 13 } as const

export const stateInMap: CodeMap = { 11: '待审批', 12: '审批失败', 13: '待入库', 14: '入库成功' }

export const stateOutMap: CodeMap = { 11: '待审批', 12: '审批失败', 13: '待出库', 14: '出库成功' }

export const stockSourceMap: CodeMap = { 1: '手动', 2: '委外备件采购', 3: '旧件回收' }

export const auditStateMap: CodeMap = {
  [-1]: '未发起',
  100: '发起审批',
  200: '审批中',
  300: '审批失败',
  400: '审批成功',
  500: '待审批',
}

/** The options that a filter makes of a map, by ascending code; `withAll` puts "全部" first. */
export function transformMapToList(map: CodeMap, withAll = false) {
  const list = Object.entries(map)
    .toSorted(([a], [b]) => Number(a) - Number(b))
    .map(([value, label]) => ({ label, value }))
  return withAll ? [{ label: '全部', value: '' }, ...list] : list
}
