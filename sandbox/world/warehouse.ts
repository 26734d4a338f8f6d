import type * as api from '@/common/api'
import { billTypeEnu } from '@/common/constant/documents'
import { stateInMap } from '@/common/constant/warehouse'
import { refuse } from '../envelope'
import {
  decideFlow,
  eitherOfThem,
  flowsOf,
  flowView,
  startFlow,
  withdrawFlow,
  type Flow,
  type FlowDecision,
} from './flows'
import type { OutRepair } from './outRepairs'
import { categoriesIn, categoryName, categoryNamed } from './spareCategories'
import { documentNumber, monthsAgo, now } from './time'
import type { User } from './users'

/*
 * The warehouses of the park: where spares lie, piece by piece, and the documents by which they come and go. A document
 * waits for its approval (11), then for somebody with a scanner (13), and only then (14) has anything moved.
 */

/** Stock-in and stock-out documents share the codes of their states. */
export const stockState = stateInMap.codes
export const stockSources = { byHand: 1, purchase: 2, recycled: 3 } as const

export interface Warehouse extends api.Warehouse {
  warehouseId: number
  locations: api.LocationNode[]
  /** Who may scan goods in. */
  keepers: User[]
  /** 1: known spares come in without being scanned. */
  scanState: 0 | 1
}

type Piece = api.StockMaterial
/** What a piece has cost, and which purchase it came with. */
type Cost = Pick<Piece, 'purchasePrice' | 'taxRate' | 'invoiceType' | 'purchaseId'>

export interface StoredSpare extends Omit<
  api.WarehouseSpare,
  'stockNum' | 'locksNum' | 'warehouseId' | 'warehouseName' | 'productCategory'
> {
  productId: number
  categoryId: string
  warehouse: Warehouse
  locationId?: api.Id
  /** What lies in the warehouse, the oldest piece first. */
  pieces: Piece[]
  /** How many pieces there have ever been: the next one's code counts on. */
  pieceCount: number
}

type Told = api.StockGoods & Pick<api.WarehouseSpare, 'categoryId'>
/** What is said of a spare, in full: one field forgotten is a type error. */
export type Goods = { [Field in keyof Required<Told>]: Told[Field] }

/** What a record says of its spare, without the rest that it holds. */
export const goodsOf = ({ productName, productModel, productBrand, categoryId, path }: Told): Goods => ({
  productName,
  productModel,
  productBrand,
  categoryId,
  path,
})

interface WarehouseLine extends Goods {
  recordId: number
  /** Missing on the way in while the warehouse doesn't know the spare yet. */
  spare?: StoredSpare
  num: number
  /** Where a recycled part without an entry is to lie. */
  locationId?: api.Id
  cost?: Cost
  /** What has come or gone with the line, once it has. */
  pieces: Piece[]
}

export interface WarehouseDocument {
  kind: 'in' | 'out'
  /** The `stockInId` or `stockOutId`. */
  id: number
  num: string
  state: number
  source: number
  warehouse: Warehouse
  applicant: User
  /** The company that it concerns, which finds it in its log. */
  tenantId: number
  applicationTime: string
  processingTime?: string
  /** Who has scanned the goods. */
  processedBy?: User
  reason?: string
  failReason?: string
  /** The order to an outside provider that needs the spares. */
  order?: OutRepair
  purchaseId?: number
  photo?: { path: string; pathName?: string; pathType?: string }
  lines: WarehouseLine[]
  /** 2: the new approval flow. */
  version: 1 | 2
}

/** The part of the world in which goods move. */
export interface Stores {
  users: User[]
  flows: Flow[]
  warehouses: Warehouse[]
  storedSpares: StoredSpare[]
  warehouseDocuments: WarehouseDocument[]
}

/* What is there */

const { pending, refused, waiting, done } = stockState

/** How many pieces have been promised to documents that are still under way. */
const lockedPieces = ({ warehouseDocuments }: Stores, spare: StoredSpare) =>
  warehouseDocuments
    .filter(({ kind, state }) => kind === 'out' && (state === pending || state === waiting))
    .flatMap(({ lines }) => lines)
    .reduce((sum, line) => sum + (line.spare === spare ? line.num : 0), 0)

export const freePieces = (stores: Stores, spare: StoredSpare) =>
  spare.pieces.length - lockedPieces(stores, spare)

export function locationPath(nodes: api.LocationNode[], id: unknown): string | undefined {
  for (const { locationId, locationName, children = [] } of nodes) {
    if (String(locationId) === String(id)) return locationName
    const below = locationPath(children, id)
    if (below) return `${locationName}-${below}`
  }
  return undefined
}

export const billTypeOf = ({ kind }: Pick<WarehouseDocument, 'kind'>) =>
  kind === 'in' ? billTypeEnu.warehouse_in : billTypeEnu.warehouse_out

export const flowOf = ({ flows }: Pick<Stores, 'flows'>, document: WarehouseDocument): Flow | undefined =>
  flowsOf(flows, billTypeOf(document), document.id)[0]

/** The lines in a few words. */
export const contentOf = (lines: { productName: string; num: number }[]) =>
  lines.map(({ productName, num }) => `${productName}×${num}`).join('、')

/* Steps of a document */

/** Puts new pieces of a spare on its shelf. */
export function addPieces(spare: StoredSpare, count: number, cost: Cost = {}, createdTime = now()) {
  const pieces = Array.from({ length: count }, () => ({
    materialCode: `WL${spare.productId}${String(++spare.pieceCount).padStart(4, '0')}`,
    createdTime,
    ...cost,
  }))
  spare.pieces.push(...pieces)
  return pieces
}

/** Enters a spare into the library of a warehouse. */
export function addSpare(
  stores: Pick<Stores, 'storedSpares'>,
  spare: Omit<StoredSpare, 'productId' | 'productCode' | 'pieces' | 'pieceCount'>,
): StoredSpare {
  const productId = 440001 + stores.storedSpares.length
  const entry = { ...spare, productId, productCode: `BJ${productId}`, pieces: [], pieceCount: 0 }
  stores.storedSpares.push(entry)
  return entry
}

export type LineRequest = Omit<WarehouseLine, 'recordId' | 'pieces'>

/** Asks for a spare that the library knows. */
export const stockLine = (spare: StoredSpare, num: number): LineRequest => ({ ...goodsOf(spare), spare, num })

type MoveRequest = Pick<
  WarehouseDocument,
  'kind' | 'source' | 'warehouse' | 'applicant' | 'reason' | 'order' | 'purchaseId' | 'photo'
> & {
  lines: LineRequest[]
  tenantId?: number
  time?: string
  version?: 1 | 2
}

/** Files a document, which then waits for its approval. */
export function requestMove(stores: Stores, request: MoveRequest): WarehouseDocument {
  const { kind, applicant, order, lines, time = now(), version = 2 } = request
  if (kind === 'out') {
    if (!lines.length) refuse('请选择要出库的备件')
    const lacking = lines.find(({ spare, num }) => !spare || num > freePieces(stores, spare))
    if (lacking) refuse(`${lacking.spare?.productName ?? '备件'}库存不足`)
  }
  const own = stores.warehouseDocuments.filter(one => one.kind === kind)
  const id = (kind === 'in' ? 520001 : 530001) + own.length
  const document: WarehouseDocument = {
    ...request,
    id,
    num: documentNumber(kind === 'in' ? 'RK' : 'CK', time, own.length + 1, 4),
    state: pending,
    tenantId: request.tenantId ?? order?.tenantId ?? applicant.tenantId,
    applicationTime: time,
    version,
    lines: lines.map((line, index) => ({ ...line, recordId: id * 1000 + index + 1, pieces: [] })),
  }
  stores.warehouseDocuments.push(document)
  startFlow(stores.flows, {
    billType: billTypeOf(document),
    billId: id,
    startedBy: applicant,
    steps: eitherOfThem(stores.users),
    time,
    version,
  })
  return document
}

export function decideMove(stores: Stores, document: WarehouseDocument, user: User, decision: FlowDecision) {
  if (!decideFlow(flowOf(stores, document), user, decision)) return
  document.state = decision.agrees ? waiting : refused
  document.failReason = decision.agrees ? undefined : decision.remark
}

/** Takes the request for an approval back; the same document is then asked for anew. */
export function withdrawMove(stores: Stores, document: WarehouseDocument, user: User) {
  withdrawFlow(stores.flows, flowOf(stores, document), user)
  Object.assign(document, { state: refused, failReason: '申请人已撤回' })
}

/** A line as somebody has confirmed it with the scanner. */
export type Scanned = Pick<api.ScannedStockRecord, 'recordId' | 'locationId' | 'materialCode'>

function bringIn(
  stores: Stores,
  document: WarehouseDocument,
  line: WarehouseLine,
  scan: Scanned,
  time: string,
) {
  const { warehouse, applicant } = document
  const locationId = scan.locationId ?? line.locationId
  line.spare ??= addSpare(stores, {
    ...goodsOf(line),
    categoryId: String(line.categoryId || categoryNamed('其它').id),
    warehouse,
    locationId,
    locationName: locationPath(warehouse.locations, locationId),
    bottomLimit: -1,
    topLimit: -1,
    isPrint: 0,
    createdBy: applicant.nickname,
    createdTime: time,
    updateTime: time,
  })
  line.pieces = addPieces(line.spare, line.num, line.cost, time)
}

function takeOut({ spare, num }: WarehouseLine, { materialCode: codes = [] }: Scanned) {
  const { pieces } = spare!
  const chosen = spare!.isPrint
    ? pieces.filter(piece => codes.includes(piece.materialCode))
    : pieces.slice(0, num)
  spare!.pieces = pieces.filter(piece => !chosen.includes(piece))
  return chosen
}

/** Carries a document out: every line has been confirmed piece by piece, or nothing moves. */
export function carryOut(
  stores: Stores,
  document: WarehouseDocument,
  user: User,
  scans: Scanned[],
  time = now(),
) {
  const { kind, lines, state } = document
  const word = kind === 'in' ? '入库' : '出库'
  if (state !== waiting) refuse(`该单据不是待${word}状态，请刷新`)
  const scanOf = ({ recordId }: WarehouseLine) => scans.find(scan => Number(scan.recordId) === recordId)
  if (!lines.every(scanOf)) refuse(`还有备件未${word}确认`)
  for (const line of lines) {
    const { spare, num, productName } = line
    const { materialCode = [], locationId = line.locationId } = scanOf(line)!
    if (kind === 'in' && !spare && !locationPath(document.warehouse.locations, locationId))
      refuse(`请选择${productName}的存放位置`)
    const isScanned = spare?.pieces.filter(piece => materialCode.includes(piece.materialCode)).length === num
    if (kind === 'out' && spare!.isPrint && !isScanned) refuse(`${productName}的物料码与出库数量不符`)
  }
  for (const line of lines) {
    if (kind === 'in') bringIn(stores, document, line, scanOf(line)!, time)
    else line.pieces = takeOut(line, scanOf(line)!)
    line.spare!.updateTime = time
  }
  Object.assign(document, { state: done, processingTime: time, processedBy: user })
}

/** What somebody would have scanned who does his work well. */
export const scanAll = ({ lines, warehouse }: WarehouseDocument): Scanned[] =>
  lines.map(({ recordId, spare, num }) => ({
    recordId,
    locationId: warehouse.locations[0].locationId,
    materialCode: spare?.pieces.slice(0, num).map(piece => piece.materialCode),
  }))

/** How many pieces of a spare have gone out in each of the last six months. */
export function monthlyUsage({ warehouseDocuments }: Stores, spare: StoredSpare) {
  const movements = warehouseDocuments
    .filter(({ kind, state }) => kind === 'out' && state === done)
    .flatMap(({ lines, processingTime }) => lines.map(line => ({ ...line, time: processingTime! })))
    .filter(line => line.spare === spare)
  return Array.from({ length: 6 }, (_, index) => {
    const date = monthsAgo(5 - index).format('YYYY-MM')
    return { date, num: movements.reduce((sum, { num, time }) => sum + (time.startsWith(date) ? num : 0), 0) }
  })
}

/* As the app sees them */

export function spareView(stores: Stores, spare: StoredSpare): api.WarehouseSpare {
  const { warehouse, pieces, pieceCount: _, ...fields } = spare
  const locksNum = lockedPieces(stores, spare)
  return {
    ...fields,
    productCategory: categoryName(spare.categoryId),
    warehouseId: warehouse.warehouseId,
    warehouseName: warehouse.warehouseName,
    stockNum: pieces.length - locksNum,
    locksNum,
  }
}

export function documentView(stores: Stores, document: WarehouseDocument): api.StockDocument {
  const { kind, id, num, state, source, applicant, warehouse, order, lines, photo, version } = document
  const isIn = kind === 'in'
  const flow = flowOf(stores, document)
  return {
    recordId: `${kind}${id}`,
    ...(isIn ? { stockInId: id, stockInNum: num } : { stockOutId: id, stockOutNum: num }),
    [isIn ? 'stockInContent' : 'stockOutContent']: contentOf(lines),
    state,
    source,
    applicant: applicant.nickname,
    applicationTime: document.applicationTime,
    reason: document.reason,
    failReason: document.failReason,
    warehouseId: warehouse.warehouseId,
    warehouseName: warehouse.warehouseName,
    ...(isIn && { scanState: warehouse.scanState }),
    printUsers: warehouse.keepers.map(({ userId }) => userId),
    repairOrderId: order?.id ?? -1,
    repairOrderType: order?.orderType,
    userId: order?.reporter.userId,
    purchaseId: document.purchaseId,
    path: photo?.path,
    pathType: photo?.pathType,
    auditVersion: version,
    auditInfo: version === 2 && flow ? flowView(flow) : undefined,
  }
}

export const lineView = ({ warehouse }: WarehouseDocument, line: WarehouseLine): api.StockRecord => {
  const { recordId, spare, productName, num, path, locationId } = line
  return {
    ...goodsOf(line),
    recordId,
    productCode: spare?.productCode,
    productId: spare?.productId,
    num,
    locationName: spare?.locationName ?? locationPath(warehouse.locations, locationId),
    warehouseName: warehouse.warehouseName,
    pathName: path && `${productName}.svg`,
    state: spare ? 0 : 1,
    isPrint: spare?.isPrint,
  }
}

/** The spares of a warehouse that a query is about. */
export function findSpares({ storedSpares }: Stores, sent: { [field in keyof api.SpareQuery]?: string }) {
  const word = (sent.appParams ?? sent.searchName ?? '').toLowerCase()
  const categories = categoriesIn(sent.categoryId)
  const locations = sent.locationIdList?.split(',').filter(Boolean) ?? []
  return storedSpares.filter(
    ({ warehouse, categoryId, locationId, productCode, productName, productModel }) =>
      (!sent.warehouseId || warehouse.warehouseId === Number(sent.warehouseId)) &&
      (!sent.categoryId || categories.includes(categoryId)) &&
      (!locations.length || locations.includes(String(locationId))) &&
      `${productName} ${productModel} ${productCode}`.toLowerCase().includes(word),
  )
}
