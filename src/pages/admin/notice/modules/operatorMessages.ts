import * as api from '@/common/api'
import { billTypeEnu, operatorApprovals, typesOf } from '@/common/constant'
import { documentQuery, type MessageBoxTable } from '@/components/message/messageBoxTable'

export const operatorMessages: MessageBoxTable = {
  system: 'admin',
  getList: api.getAdminMesgList,
  read: api.readAdminMesg,
  remove: api.deleteAdminMesg,
  readAll: api.readAdminAllMessage,
  clearAll: api.clearAdminAllMessage,
  typeField: 'sourceBillTypes',
  categories: [
    { name: '全部', types: '' },
    { name: '维修', types: billTypeEnu.repair },
    { name: '采购', types: operatorApprovals.purchase },
    { name: '出入库', types: typesOf('warehouse_in', 'warehouse_out') },
    { name: '协助转派', types: billTypeEnu.help },
  ],
  pageQuery: message => ({
    ...documentQuery(message),
    tabKey: message.extJson?.tab,
    sourceSystem: 'admin',
    ...(message.appRoute === 'productDetail' && { showWhiteListTip: true }),
  }),
}
