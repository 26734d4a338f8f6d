import type { StateCode, StatusLabel } from './defineStates'

/** What messages sort documents by, with the mark that they bear. */
const groups = {
  check: { title: '点检', tone: 'red' },
  patrol: { title: '巡检', tone: 'amber' },
  preserve: { title: '保养', tone: 'teal' },
  repair: { title: '维修', tone: 'green' },
  spares: { title: '备件', tone: 'azure' },
  warehouse_out: { title: '出库', tone: 'grey' },
  warehouse_in: { title: '入库', tone: 'grey' },
  help: { title: '协助/转派', tone: 'grey' },
  announcement: { title: '公告', tone: 'blue' },
} as const satisfies Record<string, StatusLabel>

export interface DocumentKind {
  /**
   * The bill types by which the backend knows such a document, as `type` or `typeId` of to-dos, approvals and messages.
   * The first one is what the app itself calls it.
   */
  types: readonly [number, ...number[]]
  /** Titles, buttons and messages are made of it. */
  word: string
  group?: keyof typeof groups
  /** Only park operators hear of it. */
  isOperators?: true
  /** Route keys of its pages, for `documentPage`. */
  list?: string
  detail?: string
  /** Where it is decided, unless the detail page does that, too. */
  approval?: string
  /** Where the work that it asks for is recorded. */
  execution?: string
}

/** Every kind of business document. A new kind begins here. */
export const documentKinds = {
  device: { types: [1], word: '设备台账', list: 'deviceList', approval: 'deviceApprove' },
  verification: { types: [2], word: '检定计划', approval: 'verificationApprove' },
  check: {
    types: [3],
    word: '点检',
    group: 'check',
    list: 'checkList',
    detail: 'checkDetail',
    execution: 'executeCheckPro',
  },
  patrol: {
    types: [4],
    word: '巡检',
    group: 'patrol',
    list: 'patrolList',
    detail: 'patrolDetail',
    execution: 'executePatrolPro',
  },
  preserve: {
    types: [5],
    word: '保养',
    group: 'preserve',
    list: 'preserveList',
    detail: 'preserveDetail',
    execution: 'executePreservePro',
  },
  repair: {
    types: [6],
    word: '维修',
    group: 'repair',
    list: 'repairList',
    detail: 'repairDetail',
    execution: 'submitRepair',
  },
  maintenance: { types: [7], word: '维护', detail: 'repairDetail', execution: 'submitRepair' },
  out_repair: {
    types: [13],
    word: '委外维修',
    group: 'repair',
    list: 'outRepairList',
    detail: 'outRepairDetail',
  },
  /** A repairman asks colleagues for help. */
  assist: { types: [14], word: '维修协助', group: 'repair' },
  /** A customer has a product of the company repaired. */
  production: { types: [33], word: '产品维修', list: 'productRepairList', detail: 'outRepairDetail' },

  /* The company's own spares */
  product: { types: [8, 11], word: '备件', group: 'spares', detail: 'sparepartDetail' },
  stock_out: { types: [9], word: '备件出库', group: 'spares', detail: 'sparepartStockDetail' },
  stock_in: { types: [10], word: '备件入库', group: 'spares', detail: 'sparepartStockDetail' },

  /* Purchases, and the warehouses of the park */
  purchase: {
    types: [16, 19, 20],
    word: '采购',
    group: 'spares',
    list: 'adminPurchaseOrder',
    detail: 'purchaseOrderDetail',
  },
  /** What the park buys for itself. */
  own_purchase: {
    types: [27, 28, 29],
    word: '采购',
    group: 'spares',
    isOperators: true,
    list: 'adminPurchaseOrder',
    detail: 'purchaseOrderDetail',
  },
  warehouse_out: {
    types: [22],
    word: '出库',
    group: 'warehouse_out',
    isOperators: true,
    list: 'adminSpareStockOutList',
    detail: 'adminSpareStockOutDetail',
  },
  warehouse_in: {
    types: [23],
    word: '入库',
    group: 'warehouse_in',
    isOperators: true,
    list: 'adminSpareStockInList',
    detail: 'adminSpareStockInDetail',
  },

  /* What repair teams ask of the park */
  help: {
    types: [24, 30],
    word: '协助单',
    group: 'help',
    isOperators: true,
    list: 'adminAssistList',
    detail: 'adminAssistDetail',
  },
  hang: { types: [35], word: '维修单挂起', isOperators: true, detail: 'outRepairDetail' },

  announcement: { types: [25], word: '公告', group: 'announcement' },
} as const satisfies Record<string, DocumentKind>

type Kinds = typeof documentKinds
export type DocumentName = keyof Kinds

const names = /* @__PURE__ */ Object.keys(documentKinds) as DocumentName[]

/** The type of each kind by its name: `billTypeEnu.repair`. */
export const billTypeEnu = /* @__PURE__ */ Object.fromEntries(
  /* @__PURE__ */ names.map(name => [name, documentKinds[name].types[0]]),
) as { readonly [Name in DocumentName]: Kinds[Name]['types'][0] }

/** What a document is, by any of its types; nothing for a type that the app doesn't know. */
export const documentName = (type: StateCode) =>
  names.find(name => (documentKinds[name] as DocumentKind).types.includes(Number(type)))

export function documentKind(type: StateCode): DocumentKind | undefined {
  const name = documentName(type)
  return name && documentKinds[name]
}

/** All types of some kinds, as queries name them. */
/* @__NO_SIDE_EFFECTS__ */
export const typesOf = (...kinds: DocumentName[]) =>
  kinds.flatMap(name => documentKinds[name].types).join(',')

/** The types whose messages stand under one heading with those of this one. */
export function typesLike(type: StateCode) {
  const { group, isOperators } = documentKind(type) ?? {}
  const like = Object.values<DocumentKind>(documentKinds).filter(
    kind => group && kind.group === group && kind.isOperators === isOperators,
  )
  return like.length ? like.flatMap(({ types }) => types) : [Number(type)]
}

/** The mark of a message about a document. Companies know nothing of what only operators hear of. */
export function documentLabel(type: StateCode, isOperator: boolean): StatusLabel {
  const { group, isOperators } = documentKind(type) ?? {}
  return group && (isOperator || !isOperators) ? groups[group] : { title: '其他', tone: 'grey' }
}
