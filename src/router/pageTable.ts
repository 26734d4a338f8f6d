import type { PageEntry, WindowStyle } from '@/runtime'

/** Staff of a company, an individual customer, or an operator of the park. */
export type Role = 'companyUser' | 'privateUser' | 'admin'
/** Who hasn't signed in, or has to change his temporary password first, has no role yet. */
export type Visitor = Role | 'stranger' | 'newcomer'

const staff = ['companyUser'] as const
const customers = ['privateUser'] as const
const operators = ['admin'] as const
/** Whoever has machines of his own looked after. */
const clients = [...staff, ...customers]
const everybody = [...clients, ...operators]
const anybody = [...everybody, 'stranger', 'newcomer'] as const

/* Window styles by name; a page without one has a white bar with black text. */
const blue: WindowStyle = { barColor: 'var(--primary)', barText: 'white' }
const paleBlue: WindowStyle = { barColor: '#C8DCFF' }
const grey: WindowStyle = { barColor: '#F5F6F8' }
const pageWhite: WindowStyle = { background: '#FFFFFF' }
/** The page draws its own top area; the name tells the colour of the status bar's text. */
const custom: WindowStyle = { bar: 'custom' }
const customDark: WindowStyle = { bar: 'custom', statusText: 'black' }
const customLight: WindowStyle = { bar: 'custom', statusText: 'white' }
const transparent: WindowStyle = { bar: 'transparent' }
const noBack: WindowStyle = { back: false }
const noBounce: WindowStyle = { bounce: false }
/** Lies transparent over the page that opened it. */
const overlay: WindowStyle = { bar: 'custom', statusText: 'white', overlay: true }

/** The guard opens these pages to nobody else. Where others see a link to one, it asks `mayOpen`. */
const pagesFor = <const Page extends PageEntry>(visitors: readonly Visitor[], pages: readonly Page[]) =>
  pages.map(page => ({ ...page, for: visitors }))

/** Every page of the app, under those whom it is for; the first one opens first. The component is the file of that path. */
export const pageTable = [
  ...pagesFor(anybody, [
    { path: 'pages/phone-login/index', name: 'login', ...customDark },
    { path: 'pages/IM/misc/WebViewPage', name: 'webViewPage', ...customDark, ...noBounce },
    { path: 'pages/index/home/update', name: 'update', title: '版本更新', ...overlay },
    { path: 'pages/newLogin/login/login', name: 'loginOld', ...custom, ...noBounce },
    { path: 'pages/newLogin/register/register', name: 'quicklyRegister', title: '注册' },
    { path: 'pages/newLogin/register/tip', name: 'registerTip', title: '提示' },
    { path: 'pages/newLogin/register/trial-register', name: 'trialRegister', title: '试用企业注册' },
    { path: 'pages/newLogin/resetPassword/resetPassword', title: '重置密码' },
    { path: 'pages/upgrade/popup', name: 'upgradePopup', title: '版本更新', ...overlay },
  ]),

  ...pagesFor(
    [...everybody, 'newcomer'],
    [{ path: 'pages/login/changepassword/change-password', name: 'changePassword', title: '修改密码' }],
  ),

  ...pagesFor(everybody, [
    { path: 'pages/blueTooth/collectDataShow/collectDataShow' },
    { path: 'pages/common/approvehistory/list/index', name: 'approveHisList', title: '审批历史列表' },
    { path: 'pages/common/cascader-tree/index', name: 'cascaderTree', title: '请选择' },
    { path: 'pages/common/detail-page', name: 'detailPage', title: '详情' },
    { path: 'pages/common/logistics-trajectory', name: 'logistics', title: '物流轨迹' },
    { path: 'pages/common/promote/details/index', name: 'promoteDetails', title: '推广明细' },
    { path: 'pages/common/promote/index', name: 'promote', title: '推广' },
    { path: 'pages/common/replace', name: 'replaceRouter' },
    { path: 'pages/common/select-tree', name: 'selectTree', title: '选择' },
    { path: 'pages/components/repairman-card/map', title: '实时地图' },
    { path: 'pages/hypermarket/web-view', name: 'hypermarket', ...customDark },
    { path: 'pages/index/outrepair/detail/bill-info', name: 'quicklyOrderInfo', title: '账单详情' },
    { path: 'pages/index/outrepair/detail/index', name: 'outRepairDetail', title: '维修单详情', ...blue },
    {
      path: 'pages/index/outrepair/spare-logistics-info/index',
      name: 'spareLogisticsInfo',
      title: '备件物流状态',
    },
    {
      path: 'pages/index/repair-man/detail',
      name: 'repairMan',
      title: '维修员详情',
      ...paleBlue,
      ...transparent,
    },
    { path: 'pages/index/repair-man/evaluate-list', title: '维修员评价' },
    { path: 'pages/knowledge/list/detail', name: 'knowledgeDetail', title: '知识库详情' },
    { path: 'pages/knowledge/list/index', name: 'knowledgeIndex', ...customDark, ...noBounce },
    { path: 'pages/knowledge/list/list', name: 'knowledgeList', ...customDark },
    { path: 'pages/knowledge/mapping/index', name: 'knowledgeMap', title: '知识图谱' },
    { path: 'pages/newLogin/register/registerInfo', title: '完善企业信息', ...noBack },
    { path: 'pages/notice/notice-pop', title: '公告', ...overlay },
    {
      path: 'pages/quickly-index/devices/device-type/index',
      name: 'quicklyDeviceType',
      title: '选择设备类型',
    },
    { path: 'pages/quickly-index/home/banner', name: 'quicklyBanner', title: '服务流程' },
    { path: 'pages/quickly-index/product/index', name: 'productDetail', ...customDark },
    { path: 'pages/user/expert/detail', name: 'expertDetail', title: '专家主页', ...noBounce },
    { path: 'pages/user/expert/index', name: 'expert', title: '平台专家', ...noBounce },
    { path: 'pages/user/feedback/index', name: 'feedback', title: '意见反馈' },
    { path: 'pages/user/service-system/index', name: 'serviceSystem', ...customDark },
    { path: 'pages/user/setting/setting', name: 'setting', title: '设置' },
  ]),

  ...pagesFor(clients, [
    { path: 'pages/blueTooth/blueTooth', title: '连接设备', ...pageWhite },
    { path: 'pages/blueTooth/collectData', title: '振动采集', ...pageWhite },
    { path: 'pages/blueTooth/collectParams/collectParams', title: '设备参数', ...pageWhite },
    { path: 'pages/components/payment/pay', name: 'yunPay', title: '云闪付支付' },
    { path: 'pages/IM/conversation/ConversationView', ...customDark, ...noBounce },
    { path: 'pages/IM/conversation/GroupConversationInfoView', title: '群聊信息' },
    { path: 'pages/IM/conversationList/ConversationListView', title: '会话列表' },
    { path: 'pages/index/device-detail/index', name: 'deviceDetail', title: '设备主页' },
    { path: 'pages/index/home/modules/banner-detail', name: 'bannerDetail', title: '详情' },
    { path: 'pages/index/outrepair/detail/apply-invoice', name: 'applyInvoice', title: '申请开票' },
    { path: 'pages/index/outrepair/detail/evaluate', name: 'evaluateRepairOrder', title: '维修单评价' },
    { path: 'pages/index/outrepair/detail/invoice-info', name: 'invoiceInfo', title: '发票详情', ...blue },
    { path: 'pages/index/outrepair/detail/sure-goods', name: 'quicklyRepairSureGoods', title: '确认收货' },
    { path: 'pages/notice/message/index', name: 'message', ...customLight },
    { path: 'pages/notice/notice-detail', title: '公告详情' },
    { path: 'pages/notice/notice-list', title: '公告中心' },
    {
      path: 'pages/quickly-index/repair/order-success/index',
      name: 'quicklyOrderSuccess',
      title: '提交成功',
    },
    { path: 'pages/user/mine/mine', name: 'userMine', ...customLight },
  ]),

  ...pagesFor(staff, [
    { path: 'pages/common/device/device', name: 'device', title: '选择设备' },
    { path: 'pages/common/employee/employee', name: 'employee', title: '选择计划转派人员' },
    { path: 'pages/common/spareparts/apply/index', name: 'applyParts', title: '申领备品备件' },
    { path: 'pages/common/spareparts/detail/index', name: 'sparepartDetail', title: '备件详情' },
    { path: 'pages/common/spareparts/stock/index', name: 'sparepartStockDetail', title: '备件出入库详情' },
    { path: 'pages/index/approve/device/device-approve', name: 'deviceApprove', title: '设备台账审批' },
    { path: 'pages/index/approve/index', name: 'approveList', ...customLight },
    {
      path: 'pages/index/check/abnormal-msg/index',
      name: 'checkAbnormalMsg',
      title: '点检异常通知',
      ...blue,
    },
    { path: 'pages/index/check/check-detail/index', name: 'checkDetail', title: '点检计划详情', ...blue },
    { path: 'pages/index/check/check-list/index', name: 'checkList', title: '点检计划' },
    { path: 'pages/index/check/check-record/index', name: 'checkTaskRecord', title: '点检项' },
    {
      path: 'pages/index/check/execute-check/index',
      name: 'executeCheckPro',
      title: '执行点检项目',
      ...pageWhite,
    },
    { path: 'pages/index/check/group-detail/index', name: 'checkGroupDetail', title: '计划分组详情' },
    { path: 'pages/index/check/record-detail/index', name: 'checkRecordDetail', title: '点检记录详情' },
    {
      path: 'pages/index/device-detail/execute-check/temp-check',
      name: 'executeTempCheck',
      title: '执行临时点检',
    },
    {
      path: 'pages/index/device-detail/execute-patrol/temp-patrol',
      name: 'executeTempPatrol',
      title: '执行临时巡检',
    },
    {
      path: 'pages/index/device-detail/execute-preserve/temp-preserve',
      name: 'executeTempPreserve',
      title: '执行临时保养',
    },
    { path: 'pages/index/device-detail/group/choose-group', name: 'chooseGroup', title: '选择计划分组' },
    { path: 'pages/index/device-watch/index', name: 'deviceList', title: '设备列表' },
    { path: 'pages/index/early-warning/index', name: 'earlyWarning', title: '监控预警' },
    { path: 'pages/index/home/index', name: 'home', ...customLight },
    { path: 'pages/index/home/set-common-oper', name: 'setHomeCommonOper', ...customDark },
    { path: 'pages/index/outrepair/detail/apply-plat-goods', name: 'applyPlatParts', title: '申请备件' },
    { path: 'pages/index/outrepair/detail/assign', name: 'assign', title: '指定验收人' },
    { path: 'pages/index/outrepair/detail/receive-goods', name: 'receiveParts', title: '领取备件' },
    { path: 'pages/index/outrepair/list-product/index', name: 'productRepairList', title: '售后单列表' },
    { path: 'pages/index/outrepair/list/index', name: 'outRepairList', title: '委外维修单列表' },
    { path: 'pages/index/outrepair/newrepair/new-repair', name: 'newOutRepair', title: '新建委外维修单' },
    {
      path: 'pages/index/patrol/abnormal-msg/index',
      name: 'patrolAbnormalMsg',
      title: '巡检异常通知',
      ...blue,
    },
    {
      path: 'pages/index/patrol/execute-patrol/index',
      name: 'executePatrolPro',
      title: '执行巡检项目',
      ...pageWhite,
    },
    { path: 'pages/index/patrol/group-detail/index', name: 'patrolGroupDetail', title: '计划分组详情' },
    { path: 'pages/index/patrol/patrol-detail/index', name: 'patrolDetail', title: '巡检计划详情', ...blue },
    { path: 'pages/index/patrol/patrol-list/index', name: 'patrolList', title: '巡检计划' },
    { path: 'pages/index/patrol/patrol-record/index', name: 'patrolTaskRecord', title: '巡检项' },
    { path: 'pages/index/patrol/record-detail/index', name: 'patrolRecordDetail', title: '巡检记录详情' },
    { path: 'pages/index/pending/index', name: 'pendingList', ...customLight },
    {
      path: 'pages/index/preserve/abnormal-msg/index',
      name: 'preserveAbnormalMsg',
      title: '保养异常通知',
      ...blue,
    },
    {
      path: 'pages/index/preserve/execute-preserve/index',
      name: 'executePreservePro',
      title: '执行保养项目',
      ...pageWhite,
    },
    { path: 'pages/index/preserve/group-detail/index', name: 'preserveGroupDetail', title: '计划分组详情' },
    {
      path: 'pages/index/preserve/preserve-detail/index',
      name: 'preserveDetail',
      title: '保养计划详情',
      ...blue,
    },
    { path: 'pages/index/preserve/preserve-list/index', name: 'preserveList', title: '保养计划' },
    { path: 'pages/index/preserve/preserve-record/index', name: 'preserveTaskRecord', title: '保养项' },
    { path: 'pages/index/preserve/record-detail/index', name: 'preserveRecordDetail', title: '保养记录详情' },
    { path: 'pages/index/repair-man/index', name: 'repairmanList', title: '维修员管理' },
    { path: 'pages/index/repair/newrepair/new-repair', name: 'newRepair', title: '新建维修单' },
    { path: 'pages/index/repair/repairdetail/index', name: 'repairDetail', title: '维修单详情', ...blue },
    { path: 'pages/index/repair/repairlist/repair-list', name: 'repairList', title: '维修单列表' },
    { path: 'pages/index/repair/submitrepair/submit-repair', name: 'submitRepair', title: '提交维修记录' },
    { path: 'pages/index/service-provider/index', name: 'myServiceProvider', title: '我的服务商' },
    { path: 'pages/index/seven-day-failure/index', name: 'sevenDay', ...customDark },
    {
      path: 'pages/index/verification/verificationdetail/verification-detail',
      name: 'verificationApprove',
      title: '检定计划审批',
      ...blue,
    },
    { path: 'pages/repair/index', name: 'quicklyNewRepairByCompany', title: '申请报修' },
    { path: 'pages/statistics/summary', title: '数据中心' },
    { path: 'pages/user/inventory-log/detail-stock-in', name: 'detailStockIn', title: '入库单详情', ...blue },
    {
      path: 'pages/user/inventory-log/detail-stock-out',
      name: 'detailStockOut',
      title: '出库单详情',
      ...blue,
    },
    { path: 'pages/user/inventory-log/index', name: 'inventoryLog', title: '出入库记录' },
    { path: 'pages/user/my-task/index', name: 'myTask', title: '我的任务' },
    { path: 'pages/user/production/index', name: 'productionList', title: '产品列表' },
    {
      path: 'pages/user/purchase-detail/index',
      name: 'userPurchaseDetail',
      title: '采购明细',
      ...grey,
      ...noBounce,
    },
    { path: 'pages/user/spare-part-inventory/index', name: 'spareInventory', title: '备件库' },
    { path: 'pages/user/spare-part-inventory/stock-out', name: 'spareStockOut', title: '备件出库' },
    { path: 'pages/user/spare-part-purchase/apply/index', name: 'applySparePurchase', title: '申领备件' },
    {
      path: 'pages/user/spare-part-purchase/detail/index',
      name: 'sparePurchaseDetail',
      title: '备件申请详情',
    },
    { path: 'pages/user/spare-part-purchase/list/index', name: 'sparePurchaseList', ...customLight },
  ]),

  ...pagesFor(customers, [
    { path: 'pages/orders/index', name: 'quicklyOrders', title: '我的订单' },
    { path: 'pages/quickly-index/devices/detail/index', name: 'quicklyDeviceDetail', title: '设备详情' },
    { path: 'pages/quickly-index/devices/device-list/index', name: 'quicklyDeviceList', title: '我的设备' },
    { path: 'pages/quickly-index/devices/new-device/index', name: 'quicklyNewDevice', title: '编辑设备' },
    { path: 'pages/quickly-index/home/index', name: 'quicklyHome', ...customDark },
    { path: 'pages/quickly-index/repair/new-repair/index', name: 'quicklyNewRepair', title: '申请报修' },
  ]),

  ...pagesFor(operators, [
    { path: 'pages/admin/abnormal/index', name: 'exceptionDashboard', title: '异常跟单' },
    { path: 'pages/admin/approve/index', name: 'adminApprove', ...customDark },
    { path: 'pages/admin/assist/detail', name: 'adminAssistDetail', title: '协助申请单详情' },
    { path: 'pages/admin/assist/index', name: 'adminAssistList', title: '订单列表' },
    { path: 'pages/admin/assist/supply', title: '补录维修员' },
    { path: 'pages/admin/cart/index', ...customLight },
    { path: 'pages/admin/cart/order-success', title: '下单成功', ...noBack },
    { path: 'pages/admin/cart/products/index', name: 'adminCartProducts', title: '商品清单', ...noBounce },
    { path: 'pages/admin/cart/sure-order', title: '确认下单' },
    { path: 'pages/admin/company/detail/index', name: 'adminCompanyDetail', title: '企业详情' },
    { path: 'pages/admin/company/list/index', name: 'adminCompanyList', title: '企业列表' },
    { path: 'pages/admin/device-watch/index', name: 'adminWatchDevice', title: '设备监控总览' },
    { path: 'pages/admin/device/detail/index', name: 'adminDeviceDetail', title: '设备详情' },
    { path: 'pages/admin/device/list/index', name: 'adminDeviceList', title: '接入设备列表' },
    { path: 'pages/admin/home/index', name: 'adminHome', ...customDark },
    { path: 'pages/admin/notice/index', name: 'adminNewMessage', ...customDark },
    { path: 'pages/admin/notice/message', name: 'adminMessage', title: '消息中心' },
    { path: 'pages/admin/notice/notice-detail', title: '公告详情' },
    { path: 'pages/admin/notice/notice-list', title: '公告中心' },
    { path: 'pages/admin/order/apply-spare/index', name: 'applyAdminSpare', title: '备件采购' },
    { path: 'pages/admin/order/detail', name: 'purchaseOrderDetail', title: '采购单详情' },
    { path: 'pages/admin/order/index', name: 'adminPurchaseOrder', title: '采购单列表' },
    { path: 'pages/admin/order/modules/online-order-detail', title: '线上订单详情' },
    { path: 'pages/admin/order/modules/recycle-form', title: '发放备件&旧件回收' },
    { path: 'pages/admin/order/modules/sure-bill', title: '确认账单' },
    { path: 'pages/admin/order/modules/sure-goods', title: '确认收货' },
    {
      path: 'pages/admin/order/purchase-suggestion/index',
      name: 'purchaseSuggestion',
      title: '采购建议&采购历史',
    },
    {
      path: 'pages/admin/out-repair/inner-detail/index',
      name: 'adminInnerRepairDetail',
      title: '维修单详情',
      ...blue,
    },
    { path: 'pages/admin/out-repair/list/index', name: 'adminOutRepairList', title: '维修工单列表' },
    { path: 'pages/admin/park/history', name: 'historyLocation', title: '历史位置' },
    { path: 'pages/admin/park/index', name: 'parkManage', title: '园区管理' },
    { path: 'pages/admin/product/detail', title: '商品详情', ...transparent },
    { path: 'pages/admin/product/index', name: 'spareMall', ...customLight },
    { path: 'pages/admin/product/search', ...customLight },
    { path: 'pages/admin/service-asset-view/index', title: '业务分布总览', ...blue },
    { path: 'pages/admin/service-asset-view/repair-team', name: 'adminRepairTeam', ...customDark },
    { path: 'pages/admin/service-asset-view/repairman', name: 'adminRepairmen', ...customDark },
    { path: 'pages/admin/spare/library/detail', name: 'adminSpareLibraryDetail', title: '备件详情' },
    { path: 'pages/admin/spare/library/index', name: 'adminSpareLibraryList', title: '备件库' },
    { path: 'pages/admin/spare/particulars/index', title: '备件明细' },
    { path: 'pages/admin/spare/stock-in/detail', name: 'adminSpareStockInDetail', title: '入库单详情' },
    { path: 'pages/admin/spare/stock-in/index', name: 'adminSpareStockInList', title: '入库单' },
    { path: 'pages/admin/spare/stock-in/scan', title: '扫码入库' },
    { path: 'pages/admin/spare/stock-out/detail', name: 'adminSpareStockOutDetail', title: '出库单详情' },
    { path: 'pages/admin/spare/stock-out/index', name: 'adminSpareStockOutList', title: '出库单' },
    { path: 'pages/admin/spare/stock-out/recycle', title: '旧件回收' },
    { path: 'pages/admin/spare/stock-out/scan', title: '扫码出库' },
    { path: 'pages/admin/spare/stock-out/select-spare', title: '选择在库备件' },
    { path: 'pages/admin/user/device-price-calculate/index', ...customLight },
    { path: 'pages/admin/user/device-price-calculate/result', ...customLight },
    { path: 'pages/admin/user/mine/mine', name: 'adminUserMine', ...customLight },
    { path: 'pages/admin/user/pay-password/index', title: '支付密码' },
    { path: 'pages/admin/user/setting/setting', title: '设置' },
    { path: 'pages/admin/video-monitor/index', title: '视频监控' },
    { path: 'pages/common/choose-person/index', name: 'choosePerson', ...customDark },
    { path: 'pages/common/choose-person/repairman', name: 'chooseRepairman', ...customDark },
  ]),

  ...pagesFor(
    [...staff, ...operators],
    [{ path: 'pages/admin/park/service-map', name: 'serviceTeam', title: '服务团队' }],
  ),
] satisfies readonly PageEntry[]
