import { defineStates } from './defineStates'

/** States of what is bought through the platform. */
export const purchaseStateMap = defineStates({
  confirming: { code: 8000, title: '待确认', tone: 'teal' },
  waiting: { code: 8010, title: '待采购', tone: 'blue' },
  auditing: { code: 8020, title: '待审批', tone: 'azure' },
  paying: { code: 8030, title: '待付款', tone: 'lime' },
  buying: { code: 8040, title: '采购中', tone: 'lime' },
  arrived: { code: 8050, title: '到货待领', tone: 'azure' },
  done: { code: 8060, title: '已完成', tone: 'sky' },
  returned: { code: 8070, title: '驳回修改', tone: 'amber' },
  cancelled: { code: 8080, title: '已取消', tone: 'silver' },
  refused: { code: 8090, title: '审批失败', tone: 'red' },
})

export const purchaseWayMap: Readonly<Record<number, string | undefined>> = {
  1: '线下采购',
  2: '合作供方-电商商城',
}
