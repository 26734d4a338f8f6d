/*
 * Fills a market with purchases by replaying steps at times in the past, so their states,
 * approvals and documents come from the same functions that handle later steps. A seed names the
 * applicant, the lines and the moves; `buy` applies for it, lays the extra fields over the result
 * and lets `run` carry out the moves. Purchases from the mall start from made-up orders instead
 * and join at `run`. The order of the calls matters, because purchases are numbered by their count
 * and some steps need what an earlier one has left behind.
 */
import type * as api from '@/common/api'
import { outRepairStatusEnu } from '@/common/constant/repairStatus'
import { company } from './company'
import { toWholeCents } from './money'
import type { OutRepair } from './outRepairs'
import { createPurchaseMoves, type PurchaseMoveName } from './purchaseMoves'
import {
  acceptQuotation,
  applyForPurchase,
  cancelMallOrder,
  cancelPurchase,
  placeMallOrders,
  returnToConfirmation,
  type Market,
  type PlacedOrder,
  type Purchase,
} from './purchases'
import { extra, isLarge } from './size'
import { createSuppliers } from './suppliers'
import { documentNumber, hoursAgo } from './time'
import type { User } from './users'
import type { Stores } from './warehouse'
import { sparePicture } from './warehouseSeeds'

/** A known spare by its name, or something new with its model; and how many. */
type Line = [productName: string, stockNum: number, productModel?: string, price?: number]

interface Seed {
  /** Hours since the application. */
  hours: number
  /** Phone of the applicant. */
  by: string
  lines: Line[]
  /** What has happened since. */
  moves?: PurchaseMoveName[]
  urgency?: 1 | 2 | 3
  /**
   * Laid over the purchase after the application and before the moves, so the steps already see a
   * changed `paymentType` or `version`.
   */
  fields?: Partial<Purchase>
}

/**
 * `userOf` finds people by these phones and asserts a match, so each one in use must belong to a
 * user of the stores.
 */
const operator = '13800000003'
const colleague = '13800000901'
const lead = '13800000001'
const buyer = '13800000142'
const workshop = '13800000127'

const approved: PurchaseMoveName[] = ['confirm', 'submit', 'agree', 'agree']
const arrived: PurchaseMoveName[] = [...approved, 'ship', 'receive']
const stored: PurchaseMoveName[] = [...arrived, 'approveStock', 'scanStock']

const manyLines: Line[] = [
  ['深沟球轴承', 10],
  ['圆锥滚子轴承', 4],
  ['带座外球面轴承', 4],
  ['三角皮带', 8],
  ['接近开关', 6],
  ['光电开关', 2],
  ['交流接触器', 5],
  ['中间继电器', 10],
  ['液压滤芯', 6],
  ['骨架油封', 10],
  ['快插接头', 40],
  ['主轴冷却水流量开关', 2, '0.5-30L/min G3/4 带显示', 386],
]

/** Every spare that a large company uses up, in each state that has a page of its own. */
const hundredsOfLines = extra(300, (index): Line => [
  `专机易损件 ${index + 1}`,
  2,
  `ZJ-${1000 + index}`,
  10 + index,
])
const steps: PurchaseMoveName[][] = [
  [],
  ['confirm'],
  ['confirm', 'quote'],
  ['confirm', 'submit'],
  approved,
  [...approved, 'ship'],
  arrived,
  ['sendBack'],
]
/**
 * Two seeds for each list of steps, one by each applicant: index 5 takes steps[5 >> 1], which is
 * confirm and quote, belongs to the operator and is 1.25 hours old.
 */
const largeRequests = extra(2 * steps.length, (index): Seed => ({
  hours: 1 + index / 20,
  by: index % 2 ? operator : lead,
  urgency: 1,
  lines: hundredsOfLines,
  moves: steps[index >> 1],
}))

/**
 * `run` carries out the moves without asking whether they are due, so each list must be an order
 * that the functions accept. `confirm`, for instance, is refused unless the purchase is still to
 * be confirmed.
 */
const requests: Seed[] = [
  ...largeRequests,
  {
    hours: 2,
    by: lead,
    urgency: 1,
    lines: [
      ['角接触球轴承', 2],
      ['骨架油封', 4],
    ],
  },
  { hours: 6, by: workshop, lines: [['数控刀片', 50]] },
  { hours: 41, by: buyer, lines: [['液压比例阀', 1, 'PRV-10 0-200bar', 3450]] },
  {
    hours: 8,
    by: operator,
    urgency: 3,
    lines: [
      ['快插接头', 60],
      ['中间继电器', 10],
    ],
  },
  {
    hours: 30,
    by: lead,
    urgency: 2,
    lines: [['伺服电机', 1]],
    moves: ['confirm', 'quote', 'quote', 'quote'],
  },
  {
    hours: 75,
    by: buyer,
    urgency: 3,
    lines: [
      ['直线导轨滑块', 4],
      ['滚珠丝杠副', 1],
      ['弹簧垫圈', 2000, 'M5 65Mn', 0.13],
    ],
    moves: ['confirm', 'quote'],
  },
  { hours: 52, by: workshop, lines: [['防护门玻璃', 1, '见照片']], moves: ['sendBack'] },
  { hours: 27, by: lead, lines: [['切屑输送机链板', 12, '节距38.1']], moves: ['sendBack'] },
  { hours: 33, by: lead, urgency: 1, lines: [['变频器', 1]], moves: ['confirm', 'submit'] },
  {
    hours: 36,
    by: buyer,
    urgency: 3,
    lines: [
      ['全合成切削液', 4],
      ['导轨油', 6],
    ],
    moves: ['confirm', 'submit'],
  },
  { hours: 47, by: workshop, urgency: 2, lines: [['标准气缸', 3]], moves: ['confirm', 'submit', 'agree'] },
  {
    hours: 60,
    by: lead,
    urgency: 3,
    lines: [['激光切割头保护镜片', 20, '直径37 厚7', 58]],
    moves: ['confirm', 'submit', 'refuse'],
  },
  { hours: 90, by: buyer, urgency: 3, lines: [['抗磨液压油', 6]], moves: approved },
  {
    hours: 100,
    by: lead,
    urgency: 2,
    lines: [
      ['空压机空气滤芯', 4],
      ['油气分离芯', 2],
    ],
    moves: [...approved, 'ship'],
  },
  { hours: 110, by: workshop, urgency: 3, lines: [['白刚玉砂轮', 4]], moves: arrived },
  { hours: 120, by: buyer, urgency: 3, lines: manyLines, moves: [...arrived, 'approveStock'] },
  { hours: 300, by: lead, urgency: 3, lines: [['过滤减压阀', 2]], moves: stored },
  {
    hours: 50,
    by: operator,
    urgency: 2,
    lines: [
      ['绝对值编码器', 2],
      ['梯形齿同步带', 5],
    ],
    moves: ['confirm', 'quote'],
    fields: { subPurchaseFrom: 1 },
  },
  {
    hours: 66,
    by: operator,
    urgency: 3,
    lines: [['货架', 6, '重型 2000×600×2000 四层 每层承重500kg', 860]],
    moves: ['confirm', 'submit', 'agree', 'agree'],
    fields: { paymentType: 2 },
  },
  {
    hours: 130,
    by: operator,
    urgency: 3,
    lines: [['手动液压叉车', 1, '2.5吨 宽叉685', 1280]],
    moves: [...approved, 'submit', 'agree'],
    fields: { paymentType: 2 },
  },
  {
    hours: 200,
    by: operator,
    urgency: 3,
    lines: [['条码打印机', 1, '300dpi 热转印', 2350]],
    moves: [...approved, 'submit', 'agree', 'agree', 'ship', 'submitPayment'],
    fields: { paymentType: 2 },
  },
  {
    hours: 58,
    by: colleague,
    urgency: 3,
    lines: [['工业吸尘器滤袋', 10, '30L', 36]],
    moves: ['confirm'],
  },
  {
    hours: 40,
    by: operator,
    urgency: 3,
    lines: [['绝缘手套', 20, '12kV', 68]],
    moves: ['confirm', 'submit', 'refuse', 'submit'],
    fields: { version: 1 },
  },
]

/** Bought again and again, so that prices can be compared. */
const regular: Line[] = [
  ['深沟球轴承', 20],
  ['数控刀片', 50],
  ['液压滤芯', 6],
  ['导轨油', 3],
  ['圆弧齿同步带', 4],
]

const parkAddress: api.ShippingAddress = {
  destinationId: 9590,
  code: company.areaCode,
  province: '江苏省',
  city: '常州市',
  county: '武进区',
  name: company.areaName,
  customName: '砺岚智造园澄湖路18号 园区中心备件库',
  consignee: '程若溪',
  contactValue: operator,
  isDefault: 1,
}

export function seedPurchases(stores: Stores, outRepairs: OutRepair[]): Market {
  // The spread copies references only: users, flows and the other collections remain the objects
  // of `stores`, and what a step adds to them shows up there too. Suppliers, purchases and parcels
  // are new.
  const market: Market = { ...stores, suppliers: createSuppliers(), purchases: [], parcels: new Map() }
  const moves = createPurchaseMoves(market)
  const userOf = (phone: string) => market.users.find(user => user.phone === phone)!

  const asProduct =
    (factor = 1) =>
    ([productName, stockNum, productModel, price]: Line): api.PurchaseApplicationItem => {
      const spare = market.storedSpares.find(one => one.productName === productName)
      // A price in the seed is taken as it is. Otherwise the first known piece's price is scaled,
      // so 120 with a factor of 0.95 gives 114. If neither exists the price stays undefined until
      // `confirm` fills it in.
      const known = spare?.pieces[0]?.purchasePrice
      const picture = sparePicture(spare?.categoryId)
      return {
        productName,
        productModel: productModel ?? spare?.productModel ?? '标准',
        brand: spare?.productBrand,
        stockNum,
        price: price ?? (known && toWholeCents(known * factor)),
        deviceTypeId: spare?.categoryId,
        fromProductId: spare?.productId ?? -1,
        picFiles: picture ? [{ viewPath: picture, archivePath: picture }] : [],
      }
    }

  /** Takes the steps one after the other, some hours apart, since the application. */
  function run(purchase: Purchase, hours: number, steps: PurchaseMoveName[]) {
    // Dividing by one more than the number of steps keeps the last one in the past, and no gap
    // exceeds 9 hours. Four steps since 30 hours ago are 6 hours apart, at 24, 18, 12 and 6; eight
    // since 300 hours ago run from 291 to 228.
    const pace = Math.min(9, hours / (steps.length + 1))
    steps.forEach((step, index) => moves[step].run(purchase, hoursAgo(hours - pace * (index + 1))))
    return purchase
  }

  function buy(seed: Seed, order?: OutRepair, factor?: number) {
    const { hours, by, lines, urgency, moves: steps = [], fields } = seed
    // With an order its first principal applies, and `by` only decides about the buyers. If no
    // repair order was found, the seed becomes an ordinary request of `by`.
    const user: User = order?.principals[0] ?? userOf(by)
    const isOperator = user.system === 'admin'
    const purchase = applyForPurchase(market, user, {
      applyType: order ? 1 : isOperator ? 3 : 2,
      order,
      organId: '',
      products: lines.map(asProduct(factor)),
      urgency,
      customerCostCenter: isOperator ? '园区服务部-备件周转' : undefined,
      destination: parkAddress,
      buyers: by === colleague ? [user] : undefined,
      time: hoursAgo(hours),
    })
    Object.assign(purchase, fields)
    return run(purchase, hours, steps)
  }

  // One for an order of the company's own repair team is on its way.
  const repairs = (orderType: number) =>
    outRepairs.filter(
      ({ orderType: type, state, tenantId }) =>
        type === orderType && state === outRepairStatusEnu.repairing && tenantId === company.tenantId,
    )
  buy(
    { hours: 48, by: lead, urgency: 2, lines: [['伺服驱动器', 1]], moves: [...approved, 'ship'] },
    repairs(1)[0],
  )
  // Another one, for an order of the platform, waits for its bill. The first supplier had run out of the seals.
  const seals = ['O型密封圈', '内径14 线径2.4'] as const
  const billed = buy(
    {
      hours: 20,
      by: lead,
      urgency: 1,
      lines: [
        ['减速机齿轮副', 1, 'M4 Z18/Z72 硬齿面', 2680],
        [seals[0], 200, seals[1], 0.35],
      ],
      moves: ['confirm'],
    },
    repairs(2)[0],
  )
  const { deviceInfoId } = billed.lines[1]
  const soldOut = createMallOrder(4, 3, [...seals, 0.335, 200], 9, deviceInfoId)
  placeMallOrders(market, userOf(operator), [soldOut], billed, hoursAgo(9))
  // Has to come before the replacement is placed: `placeMallOrders` refuses a line that still has
  // a mall order, and cancelling clears that link.
  cancelMallOrder(billed, soldOut)
  const replacement = createMallOrder(5, 4, [...seals, 0.342, 200], 7, deviceInfoId)
  placeMallOrders(market, userOf(operator), [replacement], billed, hoursAgo(7))

  // A large order takes half of its lines from the mall. One has got its bill, the other one's can be sent.
  for (const hasBill of isLarge ? [false, true] : []) {
    const lines = [...hundredsOfLines, ...hundredsOfLines]
    const large = buy({ hours: 18, by: lead, urgency: 1, lines, moves: ['confirm'] }, repairs(2)[0])
    // Covers the first half of the lines. The offsets keep the two purchases' numbers apart: with
    // 300 lines the item ids are 89010 to 89309 and 89500 to 89799, clear of the single orders 1
    // to 5.
    const orders = hundredsOfLines.map(([name, count, model = '', price = 0], index) =>
      createMallOrder(
        (hasBill ? 500 : 10) + index,
        3,
        [name, model, price, count],
        8,
        large.lines[index].deviceInfoId,
      ),
    )
    // Merged under the first order's id, which `placeMallOrders` then writes to every line it
    // serves.
    const order = {
      ...orders[0],
      totalPrice: orders.reduce((sum, { totalPrice }) => sum + totalPrice, 0),
      commodities: orders.flatMap(({ commodities }) => commodities),
    }
    placeMallOrders(market, userOf(operator), [order], large, hoursAgo(8))
    run(large, 7, [hasBill ? 'sendBill' : 'quote'])
    // Every line has been quoted, but only the second half may accept: accepting turns a line into
    // an offline purchase, which would undo the mall's half. The operator must be among the
    // buyers, and the purchase still in `waiting`.
    if (!hasBill)
      for (const line of large.lines.slice(hundredsOfLines.length))
        acceptQuotation(large, userOf(operator), line, line.quotations[0].quotationId)
  }

  // The oldest month comes first and so gets the lowest numbers. Each spare is due every third
  // month: the first one in months 9, 6 and 3, with factors 0.9 + (63 % 5) * 0.05 = 1.05, then
  // 1.00 and 0.95, so its price falls over time.
  for (let month = 9; month >= 1; month--)
    for (const [index, line] of regular.entries())
      if ((month + index) % 3 === 0)
        buy(
          { hours: 24 * (month * 30 + index * 4), by: operator, urgency: 3, lines: [line], moves: stored },
          undefined,
          0.9 + ((month * 7 + index) % 5) * 0.05,
        )
  // Applied from the end, so the top entries get the highest numbers. `toReversed` works on a
  // copy; reversing in place would flip the shared list for the next call.
  for (const request of requests.toReversed()) buy(request)

  const cancelled = buy({
    hours: 70,
    by: buyer,
    urgency: 3,
    lines: [['叠加式溢流阀', 2]],
    moves: ['confirm'],
  })
  // Can be cancelled because `confirm` has moved it to `waiting`. That step falls 61 hours ago (70
  // - 9), just before this one at 60.
  cancelPurchase(market, cancelled, '不需要采购', hoursAgo(60))
  const returned = buy({ hours: 26, by: lead, urgency: 3, lines: [['压力变送器', 1]], moves: ['confirm'] })
  returnToConfirmation(returned, '提交信息有误', hoursAgo(12))

  // Ordered in the mall: one waits to be submitted, one is on its way.
  placeMallOrders(
    market,
    userOf(operator),
    [createMallOrder(1, 3, ['压线钳', '6-50mm² 棘轮式', 168, 2], 5)],
    undefined,
    hoursAgo(5),
  )
  // Starts with `submit`, since a new purchase from the mall skips the confirmation and is already
  // in `auditing`.
  run(
    placeMallOrders(
      market,
      userOf(operator),
      [
        createMallOrder(2, 1, ['数显游标卡尺', '0-150mm 分辨率0.01', 219, 3], 80),
        createMallOrder(3, 4, ['防锈润滑剂', '400ml', 23.8, 24], 80),
      ],
      undefined,
      hoursAgo(80),
    ),
    80,
    ['submit', 'agree', 'agree', 'ship'],
  )
  return market
}

/** An order with one channel, as the mall keeps it. */
function createMallOrder(
  index: number,
  channelId: number,
  [commodityName, modelType, price, purchaseNumber]: [string, string, number, number],
  hours: number,
  deviceInfoId?: number,
): PlacedOrder {
  // Prices include 13 % tax, which is taken back out below: three calipers at 219 make 657, of
  // which 657 - 657 / 1.13 = 75.58 is tax. Above 500 the freight is free, otherwise it is 12.
  const totalPrice = toWholeCents(price * purchaseNumber)
  // The order and item ids derive from `index` alone, so no two calls may share one: lines find
  // their order by `orderId`.
  return {
    orderId: 88000 + index,
    orderNum: documentNumber('SC', hoursAgo(hours), index),
    extOrderId: `${channelId}90${71300 + index}`,
    channelId,
    status: 1,
    totalPrice,
    freight: totalPrice > 500 ? 0 : 12,
    taxPrice: toWholeCents(totalPrice - totalPrice / 1.13),
    createdTime: hoursAgo(hours),
    dateType: 0,
    deliverType: 0,
    consignee: parkAddress.consignee,
    contactValue: parkAddress.contactValue,
    areaName: `${parkAddress.name} ${parkAddress.customName}`,
    commodities: [
      {
        itemId: 89000 + index,
        channelId,
        extSkuId: `${channelId}00${4520 + index}`,
        commodityName,
        modelType,
        image: sparePicture(undefined),
        price,
        priceUnit: '件',
        purchaseNumber,
        deviceInfoId,
      },
    ],
  }
}
