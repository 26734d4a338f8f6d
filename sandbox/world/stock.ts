import type { SparePart, StockOrder } from '@/common/api'
import { company, departmentName } from './company'
import { hoursAgo } from './time'

type Seed = [
  productName: string,
  productModel: string,
  stockNum: number,
  productPrice: number,
  location: string,
]

const seeds: Seed[] = [
  ['深沟球轴承', '6205-2RS', 46, 18, 'A01'],
  ['角接触球轴承', '7014C P4', 6, 620, 'A01'],
  ['圆锥滚子轴承', '32210', 12, 75, 'A02'],
  ['滚珠丝杠', 'R40-10 L1200', 2, 2850, 'B01'],
  ['直线导轨滑块', 'HG30 CA', 8, 310, 'B01'],
  ['同步带', '8M-1200-30', 14, 96, 'A03'],
  ['三角皮带', 'B1750', 30, 22, 'A03'],
  ['液压油', '46号 抗磨 200L', 5, 1980, 'C01'],
  ['导轨油', '68号 18L', 11, 265, 'C01'],
  ['切削液', '全合成 200L', 4, 2360, 'C01'],
  ['液压滤芯', 'TLX-100', 16, 84, 'C02'],
  ['空气滤芯', 'KQ-55', 9, 180, 'C02'],
  ['油气分离芯', 'YF-55', 3, 760, 'C02'],
  ['伺服驱动器', 'SD-30A', 1, 4200, 'D01'],
  ['伺服电机编码器', '17位 绝对式', 2, 1350, 'D01'],
  ['交流接触器', 'CJ-40 220V', 18, 128, 'D02'],
  ['中间继电器', 'ZJ-4 24V', 40, 16, 'D02'],
  ['接近开关', 'M12 NPN 常开', 25, 45, 'D02'],
  ['光电开关', '对射 3米', 7, 110, 'D02'],
  ['电磁阀', '二位五通 DC24V', 10, 135, 'D03'],
  ['气缸密封圈', '缸径63', 35, 12, 'D03'],
  ['砂轮', '400×40×203 白刚玉', 6, 340, 'E01'],
  ['激光切割保护镜片', '直径37 厚7', 22, 58, 'E02'],
  ['起重机钢丝绳', '直径14 长60米', 1, 980, 'E03'],
  ['制动器摩擦片', 'YWZ-200', 4, 155, 'E03'],
]

interface Spare extends SparePart {
  tenantId: number
  createdBy: string
  createdTime: string
}

export const createSpares = (): Spare[] =>
  seeds.map(([productName, productModel, stockNum, productPrice, location], index) => ({
    id: 6001 + index,
    productId: 6501 + index,
    tenantId: company.tenantId,
    productNumber: `BJ-${String(index + 1).padStart(4, '0')}`,
    productName,
    productModel,
    stockNum,
    productPrice,
    location: `备件库 ${location}`,
    organName: departmentName(140),
    bottomLimit: 3,
    topLimit: 60,
    createdBy: '麦冬青',
    createdTime: hoursAgo(8 + (seeds.length - index) * 50),
    // The newest entry awaits approval.
    state: index === seeds.length - 1 ? 11 : 13,
  }))

type OrderSeed = [kind: 'in' | 'out', applicant: string, reason: string, state: number, hours: number]

const orders: OrderSeed[] = [
  ['in', '颜书雅', '轴承与滤芯到货', 11, 5],
  ['in', '颜书雅', '液压油到货', 11, 29],
  ['in', '麦冬青', '退库：未使用的接触器', 13, 90],
  ['out', '邵立群', '数控车床 4号更换主轴轴承', 11, 4],
  ['out', '季云舟', '配电柜更换接触器', 11, 19],
  ['out', '温继光', '空压机更换油气分离芯', 13, 70],
  ['out', '柯明远', '起重机更换钢丝绳', 12, 130],
]

export interface StockDocument extends StockOrder {
  tenantId: number
  kind: 'in' | 'out'
  applicant: string
}

/** `index` numbers the documents. */
export const createStockDocument = (
  [kind, applicant, reason, state, hours]: OrderSeed,
  index: number,
): StockDocument => ({
  id: 6801 + index,
  tenantId: company.tenantId,
  kind,
  [kind === 'in' ? 'stockInId' : 'stockOutId']: 6901 + index,
  orderNum: `${kind === 'in' ? 'RK' : 'CK'}${hoursAgo(hours).slice(2, 10).replaceAll('-', '')}${index + 1}`,
  applicant,
  terrier: kind === 'out' ? applicant : undefined,
  reason,
  state,
  applicationTime: hoursAgo(hours),
})

export const createStockDocuments = () => orders.map(createStockDocument)
