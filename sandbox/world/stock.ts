/*
 * Sets up the sandbox's spare parts and the documents by which they enter or leave the store.
 * Seeds become `Spare` objects, and the lines of a document point to these same objects rather
 * than to copies. `moveStock` can therefore change the stock through a document alone. Creating a
 * document moves nothing; that is left to a separate call once it is approved.
 */
import type { SpareApplication, SparePart, StockOrder } from '@/common/api'
import { sparepartStatusEnu } from '@/common/constant/stock'
import { refuse } from '../envelope'
import { company, departmentName } from './company'
import { documentNumber, hoursAgo } from './time'

type Seed = [
  productName: string,
  productModel: string,
  stockNum: number,
  productPrice: number,
  location: string,
  /** A word in the names of the only devices that the part fits. */
  fits?: string,
]

/**
 * Names are unique here, and the documents below rely on that to find their parts.
 */
const catalogue: Seed[] = [
  ['深沟球轴承', '6205-2RS', 46, 18, 'A01'],
  ['角接触球轴承', '7014C P4', 6, 620, 'A01', '车床'],
  ['圆锥滚子轴承', '32210', 12, 75, 'A02'],
  ['滚珠丝杠', 'R40-10 L1200 双螺母预紧 精度C3', 2, 2850, 'B01', '加工中心'],
  ['直线导轨滑块', 'HG30 CA', 8, 310, 'B01', '加工中心'],
  ['同步带', '8M-1200-30', 14, 96, 'A03'],
  ['三角皮带', 'B1750', 30, 22, 'A03'],
  ['液压油', '46号 抗磨 200L', 5, 1980, 'C01'],
  ['导轨油', '68号 18L', 11, 265, 'C01'],
  ['切削液', '全合成 200L', 4, 2360, 'C01'],
  ['液压滤芯', 'TLX-100', 16, 84, 'C02'],
  ['空气滤芯', 'KQ-55', 9, 180, 'C02', '空压机'],
  ['油气分离芯', 'YF-55', 3, 760, 'C02', '空压机'],
  ['伺服驱动器', 'SD-30A', 1, 4200, 'D01', '车床'],
  ['伺服电机编码器', '17位 绝对式', 0, 1350, 'D01'],
  ['交流接触器', 'CJ-40 220V', 18, 128, 'D02'],
  ['中间继电器', 'ZJ-4 24V', 40, 16, 'D02'],
  ['接近开关', 'M12 NPN 常开', 25, 45, 'D02'],
  ['光电开关', '对射 3米', 7, 110, 'D02'],
  ['电磁阀', '二位五通 DC24V', 10, 135, 'D03'],
  ['气缸密封圈', '缸径63', 35, 12, 'D03'],
  ['砂轮', '400×40×203 白刚玉', 6, 340, 'E01', '磨床'],
  ['激光切割保护镜片', '直径37 厚7', 22, 58, 'E02', '激光'],
  ['起重机钢丝绳', '直径14 长60米', 1, 980, 'E03', '起重机'],
  ['制动器摩擦片', 'YWZ-200', 4, 155, 'E03', '起重机'],
  ['数控刀片', 'CNMG120408', 120, 26, 'E01', '数控'],
]

/** What the ERP system keeps, where a unit may be a metre or a kilogram. */
const erpStock: Seed[] = [
  ['内六角螺栓', 'M8×30 12.9级', 860, 0.4, 'ERP'],
  ['内六角螺栓', 'M12×50 12.9级', 420, 1.1, 'ERP'],
  ['弹簧垫圈', 'M12', 1500, 0.1, 'ERP'],
  ['铜芯电缆', 'BVR 4平方 米', 86.5, 3.2, 'ERP'],
  ['铜芯电缆', 'BVR 10平方 米', 41.2, 7.8, 'ERP'],
  ['冷压端子', 'SC10-8', 300, 0.6, 'ERP'],
  ['气管', 'PU 8×5 米', 64.8, 1.5, 'ERP'],
  ['快插接头', 'PC8-02', 75, 2.4, 'ERP'],
  ['骨架油封', 'TC 50×72×8', 22, 6.5, 'ERP'],
  ['生料带', '20米', 58, 1.2, 'ERP'],
  ['润滑脂', '2号锂基 公斤', 17.6, 18, 'ERP'],
  ['清洗剂', '5升', 9, 65, 'ERP'],
]

/** A part of the catalogue (`productSourcesType` 0) or of the ERP system (1). */
export interface Spare extends SparePart {
  productSourcesType: 0 | 1
  fits?: string
  tenantId: number
  createdBy: string
  createdTime: string
}

/**
 * Called first with the source and the first id, it returns a callback for `map`, whose index
 * numbers the parts. The second catalogue part gets id 6002, product id 6502 and number BJ-0002.
 * Creation times are 50 hours apart, and later entries are newer.
 */
const createSpare =
  (productSourcesType: 0 | 1, firstId: number) =>
  ([productName, productModel, stockNum, productPrice, location, fits]: Seed, index: number): Spare => ({
    id: firstId + index,
    productId: firstId + 500 + index,
    productSourcesType,
    fits,
    tenantId: company.tenantId,
    productNumber: `${productSourcesType ? 'ERP' : 'BJ'}-${String(index + 1).padStart(4, '0')}`,
    productName,
    productModel,
    stockNum,
    productPrice,
    productType: index % 7 === 6 ? 0 : 1,
    usageType: fits ? 1 : 0,
    location: `备件库 ${location}`,
    organName: departmentName(140),
    brand: fits ? '原厂' : '国标',
    supplier: ['昆岭机电商行', '恒沛工业品', '启越备件'][index % 3],
    bottomLimit: 3,
    topLimit: 60,
    createdBy: '麦冬青',
    createdTime: hoursAgo(8 + (catalogue.length - index) * 50),
    state: sparepartStatusEnu.enable,
  })

export function createSpares() {
  const spares = catalogue.map(createSpare(0, 6001))
  // The last part of the catalogue awaits approval, so that there is one in this state. A part
  // appended to the seeds would take over that role.
  spares.at(-1)!.state = sparepartStatusEnu.pending
  // ERP ids start at 6101, which leaves room for 100 catalogue parts before ids collide.
  return [...spares, ...erpStock.map(createSpare(1, 6101))]
}

/** How many of a part come or go. */
interface StockLine {
  spare: Spare
  /**
   * May be a fraction for ERP goods sold by the metre or kilogram.
   */
  num: number
}

export const linesOf = (spares: Spare[], products: SpareApplication['products']): StockLine[] =>
  products.flatMap(({ id, stockOutNum: num }) => {
    // Ids may arrive as text, hence the conversion. A product whose id matches no part is dropped
    // without an error, so the result can be shorter than the request or empty.
    const spare = spares.find(one => one.id === Number(id))
    return spare ? { spare, num } : []
  })

interface StockRequest {
  kind: 'in' | 'out'
  applicant: string
  reason: string
  lines: StockLine[]
  /**
   * Left out, the document is pending.
   */
  state?: number
  /**
   * How long ago the application was made; left out, it counts as made now.
   */
  hours?: number
}

export interface StockDocument extends StockOrder {
  tenantId: number
  kind: 'in' | 'out'
  applicant: string
  /**
   * Shared with the list of spares: a change of stock shows up in both.
   */
  lines: StockLine[]
}

/** `index` numbers the documents. */
export const createStockDocument = (
  { kind, applicant, reason, lines, state = sparepartStatusEnu.pending, hours = 0 }: StockRequest,
  index: number,
): StockDocument => ({
  id: 6801 + index,
  tenantId: company.tenantId,
  kind,
  [kind === 'in' ? 'stockInId' : 'stockOutId']: 6901 + index,
  orderNum: documentNumber(kind === 'in' ? 'RK' : 'CK', hoursAgo(hours), index + 1),
  applicant,
  terrier: kind === 'out' ? applicant : undefined,
  reason,
  state,
  applicationTime: hoursAgo(hours),
  lines,
})

/** What has been approved lies in the store, or has left it. */
export function moveStock({ kind, lines }: StockDocument) {
  // Checks the lines before the first one moves, so a refused document leaves the stock as it was.
  // Taking exactly what is left is allowed and brings the stock to 0. Goods that come in need no
  // check.
  const lacking = kind === 'out' && lines.find(({ spare, num }) => num > spare.stockNum)
  if (lacking) refuse(`${lacking.spare.productName}库存不足`)
  // Runs anew on each call, so call it once for each approved document. Taking 2 of 6 bearings
  // leaves 4; a second call would leave 2.
  for (const { spare, num } of lines) spare.stockNum += kind === 'in' ? num : -num
}

/**
 * `parts` maps product names to quantities, so one document can't list the same name twice.
 */
type DocumentSeed = Omit<StockRequest, 'lines'> & { parts: Record<string, number> }

const { pending, enable, rejected } = sparepartStatusEnu

/**
 * Seeds that are already approved don't pass through `moveStock`, so the quantities in the
 * catalogue stay as written there.
 */
const documents: DocumentSeed[] = [
  {
    kind: 'in',
    applicant: '颜书雅',
    reason: '轴承与滤芯到货',
    state: pending,
    hours: 5,
    parts: { 深沟球轴承: 20, 角接触球轴承: 4, 液压滤芯: 10 },
  },
  { kind: 'in', applicant: '颜书雅', reason: '液压油到货', state: pending, hours: 29, parts: { 液压油: 6 } },
  {
    kind: 'in',
    applicant: '麦冬青',
    reason: '退库：未使用的接触器',
    state: enable,
    hours: 90,
    parts: { 交流接触器: 2 },
  },
  {
    kind: 'out',
    applicant: '邵立群',
    reason: '数控车床 4号更换主轴轴承',
    state: pending,
    hours: 4,
    parts: { 角接触球轴承: 2, 导轨油: 1, 骨架油封: 2 },
  },
  {
    kind: 'out',
    applicant: '季云舟',
    reason: '配电柜更换接触器',
    state: pending,
    hours: 19,
    parts: { 交流接触器: 1, 中间继电器: 2, 冷压端子: 12 },
  },
  {
    kind: 'out',
    applicant: '温继光',
    reason: '空压机更换油气分离芯',
    state: enable,
    hours: 70,
    parts: { 油气分离芯: 1, 空气滤芯: 1 },
  },
  {
    kind: 'out',
    applicant: '柯明远',
    reason: '起重机更换钢丝绳',
    state: rejected,
    hours: 130,
    parts: { 起重机钢丝绳: 1 },
  },
]

export const createStockDocuments = (spares: Spare[]) =>
  documents.map(({ parts, ...request }, index) => {
    // Takes the first part of that name. ERP goods such as 内六角螺栓 come in several models, of which
    // a seed could reach only the first. `spares` must include the ERP parts, as some documents
    // use them, and a misspelt name would leave a line without its part.
    const lines = Object.entries(parts).map(([name, num]) => ({
      spare: spares.find(({ productName }) => productName === name)!,
      num,
    }))
    // The index sets the ids as well: the first document gets 6801, and 6901 as its stock-in or
    // stock-out id.
    return createStockDocument({ ...request, lines }, index)
  })
