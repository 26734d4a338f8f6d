/*
 * Simulates a mall in which four suppliers sell from one catalogue. `createGoods` expands the text
 * lines once on load into `mallGoods`, and searching, pricing, carts and orders all look articles
 * up there by channel and `extSkuId`. `freightTo` and `createMallOrders` share `amountOf`, so a
 * sum is worked out the same way for a quote and for an order. Carts and orders are returned to
 * the caller, and nothing is stored here.
 */
import type * as api from '@/common/api'
import { refuse } from '../envelope'
import { toPiecePrice, toWholeCents } from './money'
import type { PlacedOrder } from './purchases'
import { extra } from './size'
import { categoriesIn, categoryNamed, categoryPath } from './spareCategories'
import { dateOn, documentNumber, now } from './time'
import { decidingOperators, type User } from './users'
import { sparePicture } from './warehouseSeeds'

/* The mall: what four suppliers offer, at what price and freight, and what lies in the carts. */

interface Channel {
  channelId: number
  channelName: string
  /** Against the list price. */
  factor: number
  /** In yuan, and from which amount on the goods come free. */
  freight: number
  /**
   * Compared with the sum of this channel's goods alone, and reaching it exactly is enough.
   */
  freeFrom: number
}

/**
 * The order counts: goods of one model and the results of `freightTo` follow it. Each `channelId`
 * also needs an entry in `descriptions`, which is called without a check.
 */
const channels: Channel[] = [
  { channelId: 3, channelName: '京东工业', factor: 1, freight: 6, freeFrom: 99 },
  { channelId: 4, channelName: '鑫方盛', factor: 0.96, freight: 10, freeFrom: 200 },
  { channelId: 1, channelName: '震坤行', factor: 1.03, freight: 8.5, freeFrom: 150 },
  { channelId: 2, channelName: '固安捷', factor: 1.08, freight: 15, freeFrom: 500 },
]

/**
 * Name, category, brand and unit, then models with their list prices; ≥ stands before a minimum quantity. What is made to
 * order has no price.
 */
const catalogue = `
深沟球轴承|深沟球轴承|昆岭轴承|个|6203-2RS 9.8|6204-2RS 12.6|6205-2RS 18.5|6206-ZZ 24|6308-ZZ C3 46|6310-2RS 88|6000-ZZ 5.2|6001-2RS 6.1|6002-2RS 7.4|6200-ZZ 6.6|6201-ZZ 7.2|6202-2RS 8.3|6207-2RS 32|6209-ZZ 52|6211-2RS 84|6305-2RS 29|6306-2RS 36|6312-ZZ 132
深沟球轴承|深沟球轴承|岱远精工|个|6204-2RS 10.5|6205-2RS 15.9|6206-2RS 21.8|6208-ZZ 39|6301-2RS 11.5|6303-ZZ 16.8|6304-2RS 21|6309-ZZ 64|16008 42
角接触球轴承|角接触球轴承|昆岭轴承|个|7205C P5 136|7210B 168|7014C P4 DB 配对 1240|7012AC P4 865|7206B 118|7208C P5 226
圆锥滚子轴承|圆锥滚子轴承|昆岭轴承|个|30205 32|32208 58|32210 75|33113 142|30206 36|30208 52|32005X 34
滚针轴承|滚针轴承|岱远精工|个|NK 20/16 16.5|NK 30/20 24.8|HK1612 8.9|HK2516 13.2
带座外球面轴承|带座轴承|岱远精工|套|UCP205 38|UCP208 62|UCF207 56|UCFL206 44|UCP210 92|UCT209 86
圆弧齿同步带|圆弧齿同步带|澜拓传动|条|5M-740-15 42|8M-1200-30 96|8M-1440-30 118|14M-1778-40 268|3M-420-15 26|5M-1000-25 78|8M-800-20 58
梯形齿同步带|梯形齿同步带|澜拓传动|条|XL-220-037 28|L-285-075 46|H-540-100 92|XL-160-025 18|L-367-100 68
标准气缸|气缸|汇岑自动化|支|缸径32 行程50 128|缸径50 行程100 196|缸径63 行程200 带磁环 286|缸径80 行程150 带磁环 372
平行气爪|气爪|汇岑自动化|个|缸径16 325|缸径20 396|缸径25 488
电磁阀|电磁阀|汇岑自动化|个|二位五通 DC24V G1/4 135|三位五通 AC220V G3/8 218|二位三通 DC24V G1/8 86
单向节流阀|节流阀|汇岑自动化|个|弯头 外径6 M5 7.8|弯头 外径8 G1/8 9.6|直通 外径10 12.4
过滤减压阀|过滤减压阀|汇岑自动化|个|G1/4 带压力表 118|G1/2 带压力表 自动排水 176
快插接头|气管与接头|汇岑自动化|个|PC6-01 ≥10 1.9|PC8-02 ≥10 2.4|PU气管 8×5 每米 3.2
接近开关|接近开关|曜枢控制|个|M8 NPN 常开 38|M12 NPN 常开 检测距离4mm 45|M18 PNP 常开 检测距离8mm 58|M18 NPN 常闭 52|M30 NPN 常开 检测距离15mm 86
光电开关|光电开关|曜枢控制|个|漫反射 30厘米 NPN 76|对射式 3米 PNP 110|镜反射 2米 NPN 95
压力变送器|压力传感器|曜枢控制|台|0-1.6MPa 4-20mA 328|0-25MPa 4-20mA G1/4 465
旋转编码器|编码器|启衡数控|个|1024线 轴6mm 268|2500线 空心轴15mm 396|17位 单圈 空心轴15mm 1350
直线导轨滑块|直线导轨|澜拓传动|个|HG20 CA 168|HG25 CA 226|HG30 CA 310
滚珠丝杠副|滚珠丝杠|澜拓传动|套|R20-05 L600 860|R32-10 L900 1680|R40-10 L1200 双螺母预紧 询价
梯形丝杆|滚珠丝杠|澜拓传动|根|T20 L500 96|T25 L1000 158
三角皮带|三角皮带|澜拓传动|条|A1250 14|B1750 22|C2500 48|A1600 17|B2240 28|SPB1800 39
梅花联轴器|联轴器|澜拓传动|个|D40 L66 孔径14/16 76|D55 L78 孔径19/24 118
交流接触器|接触器|恒沛电器|个|CJ-25 线圈220V 86|CJ-40 线圈220V 128|CJ-65 线圈380V 235
中间继电器|继电器|恒沛电器|个|ZJ-2 DC24V 带底座 11.5|ZJ-4 DC24V 带底座 16
塑壳断路器|断路器|恒沛电器|个|63A 3P 168|100A 3P 236|250A 3P 620|32A 2P 96|160A 3P 388
变频器|变频器|迈澜驱动|台|ML-V20 2.2kW 1120|ML-V20 7.5kW 2460|ML-V20 15kW 4380
屏蔽控制电缆|电缆与接线|恒沛电器|米|4×0.75 5.6|12×0.75 14.8|17芯 带航空插头 58
液压滤芯|滤芯|泽润液压|支|TLX-63 10μm 66|TLX-100 10μm 84|TLX-160 20μm 112
叠加式溢流阀|液压阀|泽润液压|台|MRV-02-P 246|MRV-03-P 325
抗磨液压油|液压油|岭润油品|桶|32号 18L 218|46号 18L 226|46号 200L 1980
全合成切削液|切削液|岭润油品|桶|20L 298|200L 2360
骨架油封|油封|青屿密封|个|TC 25×40×7 ≥5 2.8|TC 50×72×8 ≥5 6.5|TC 80×100×10 ≥5 11.6|TC 30×47×7 ≥5 3.2|TC 35×52×8 ≥5 3.9|TC 60×80×8 ≥5 7.8
O型密封圈|密封圈|青屿密封|个|内径14 线径2.4 ≥100 0.09|内径32 线径3.55 ≥20 0.32|内径10 线径1.9 ≥100 0.07|内径25 线径2.65 ≥50 0.18|内径63 线径3.55 ≥10 0.95
数控刀片|数控刀片|铎钢工具|片|CNMG120408 ≥10 26|APMT1604PDER ≥10 18|WNMG080408 ≥10 24.5
白刚玉砂轮|砂轮|铎钢工具|片|250×25×32 96|400×40×203 340
起重机钢丝绳|起重配件|擎岳起重|根|直径11 长40米 560|直径14 长60米 980
龙门加工中心横梁直线轴专用高刚性重载滚柱直线导轨副（含两只加长型滑块、自润滑单元与金属刮屑板，出厂前已按机床图纸完成配对预压与全行程摩擦力检测，附检测报告）|直线导轨|澜拓传动|套|RG45HC-2R2460-Z1-C 精度等级P 预压等级Z1 现场配磨 12860
`

/** Whoever buys for a large company chooses among the makers of a whole province. */
const specials = extra(
  1000,
  index => `专机轴承|深沟球轴承|轴研${index + 1}厂|个|ZJ-${1000 + index} ${12 + (index % 90)}`,
)

/**
 * An article as one supplier offers it; the same model at another supplier is a separate entry
 * with its own price and `extSkuId`.
 */
interface Goods extends api.Commodity {
  channelId: number
  categoryId: string
  categoryName: string
  /** The supplier shows it and won't sell it. */
  isBlocked: boolean
}

/** The first supplier draws for a screen 750 px wide. */
const descriptions: Record<number, (goods: api.Commodity) => string> = {
  3: ({ commodityName, brand, modelType, image }) =>
    `<div style="width:750px"><p style="font-size:34px;font-weight:bold;text-align:center">${commodityName}</p><img src="${image}" width="750"><p style="font-size:28px">${brand} ${modelType}，原厂正品，支持七天无理由退货。</p></div>`,
  4: ({ brand, modelType, image }) =>
    `<table><tr><th>品牌</th><td>${brand}</td></tr><tr><th>型号</th><td>${modelType}</td></tr><tr><th>产地</th><td>中国</td></tr></table><img src="${image}" onload="document.title='!'"><script>document.title='!'</script>`,
  1: ({ commodityName, modelType }) =>
    `<h3>产品特点</h3><ul><li>${commodityName} ${modelType}</li><li>出厂全检，批次可追溯</li><li>由区域仓直接发货</li></ul>`,
  // Plain text with a line break, where the other three give HTML.
  2: ({ commodityName }) => `${commodityName}\n包装清单：本品×1，合格证×1`,
}

/**
 * Turns each catalogue line into goods: one per model and supplier, less the supplier that is left
 * out for that model.
 */
function createGoods() {
  // Grows by 37 with each model, so the first is 20387. Ids hang on the position in the catalogue:
  // a model put in the middle changes the `extSkuId` of all that follow, and with it who offers
  // them and which are blocked.
  let number = 20350
  return catalogue
    .trim()
    .split('\n')
    .concat(specials)
    .flatMap(line => {
      const [name, category, brand, priceUnit, ...models] = line.split('|')
      const categoryId = String(categoryNamed(category).id)
      return models.flatMap(text => {
        // The model is matched lazily so that a minimum quantity isn't swallowed by it: "PC6-01
        // ≥10 1.9" gives PC6-01, 10 and 1.9. Blanks within a model are fine, since the price is
        // tied to the end: "缸径32 行程50 128" costs 128. A text without a price or 询价 doesn't match
        // and breaks loading.
        const [, modelType, moq, price] = /^(.+?)(?: ≥(\d+))? ([\d.]+|询价)$/.exec(text)!
        number += 37
        // Leaves out the supplier whose id equals the remainder by 5. 20387 leaves 2, so channel 2
        // lacks it; a remainder of 0 means that all four have it. As 37 leaves 2, five models in a
        // row go through all remainders.
        return channels
          .filter(({ channelId }) => number % 5 !== channelId)
          .map(({ channelId, channelName, factor }): Goods => {
            // 询价 is no number, and `|| undefined` makes that a missing price instead of NaN.
            // `nakedPrice` takes the 13 % tax out again, so 226 would be 200 net.
            const full = toPiecePrice(Number(price) * factor) || undefined
            // Built first because the description is written from these fields.
            const goods = {
              channelId,
              channelName,
              extSkuId: String(channelId * 10_000_000 + number),
              commodityName: `${brand} ${name} ${modelType}`,
              brand,
              modelType,
              image: sparePicture(categoryId),
              moq: Number(moq) || undefined,
              price: full,
              nakedPrice: full && toPiecePrice(full / 1.13),
              priceUnit,
              taxRate: 13,
            }
            // `isBlocked` depends on the model's number alone, so an article is blocked at every
            // supplier that lists it. The second model, 20424, is the first such case, being 888
            // times 23.
            return {
              ...goods,
              introduction: descriptions[channelId](goods),
              categoryId,
              categoryName: category,
              isBlocked: number % 23 === 0,
            }
          })
      })
    })
}

export const mallGoods = createGoods()

/**
 * Counts an unknown article or a missing price as 0, which keeps sums and comparisons free of NaN.
 */
const priceOf = ({ price = 0 }: Pick<api.Commodity, 'price'> = {}) => price

/**
 * Converts both values before comparing, as they may arrive as text from a query or as numbers
 * from a cart.
 */
export const findGoods = (channelId: unknown, extSkuId: unknown) =>
  mallGoods.find(goods => goods.channelId === Number(channelId) && goods.extSkuId === String(extSkuId))

/** How the backend is asked for goods; all values come as text. */
type Search = { [field in keyof api.ProductQuery]?: string }

/**
 * Missing or empty text gives an empty list, which `searchGoods` takes as no restriction.
 */
const listOf = (text?: string) => text?.split(',').filter(Boolean) ?? []

export function searchGoods(search: Search) {
  const { keywords = '', priceLow, priceHigh, xfields, xorders } = search
  // Every word has to occur somewhere in the name, the category path or the article id, in any
  // order. Empty keywords split into one empty word, which any text includes, so all goods pass.
  const words = keywords.trim().toLowerCase().split(/\s+/)
  const [brands, chosen] = [search.brands, search.channelIds].map(listOf)
  const categories = categoriesIn(search.categoryIds)
  // The price limits are still text here, so "0" counts as given while an empty one is ignored.
  // Goods without a price count as 0: a lower limit of 1 drops them, an upper one keeps them.
  const found = mallGoods.filter(
    goods =>
      words.every(word =>
        `${goods.commodityName} ${categoryPath(goods.categoryId)} ${goods.extSkuId}`
          .toLowerCase()
          .includes(word),
      ) &&
      (!priceLow || priceOf(goods) >= Number(priceLow)) &&
      (!priceHigh || priceOf(goods) <= Number(priceHigh)) &&
      (!categories.length || categories.includes(goods.categoryId)) &&
      (!brands.length || brands.includes(goods.brand!)) &&
      (!chosen.length || chosen.includes(String(goods.channelId))),
  )
  if (xfields !== 'price') return found
  // `toSorted` returns a new list and leaves goods of equal price in catalogue order. Ascending,
  // those without a price come first.
  return found.toSorted((one, other) => (priceOf(one) - priceOf(other)) * (xorders === 'desc' ? -1 : 1))
}

/* Delivery */

const home = '32'

/** Whoever is further away waits longer, and not everything is in stock everywhere. */
export function stockAt(code: string, { extSkuId }: api.SkuQuantity): api.RegionalStock {
  const isNear = code.startsWith(home)
  // A fixed rule in place of chance, so the same article and region get the same answer each time.
  // For 30020387 and a code starting with 3204 the sum is 30023591, which leaves 3 by 7: in stock.
  // Codes that agree in their first four digits share their stock.
  const isThere = (Number(extSkuId) + Number(code.slice(0, 4))) % 7 > 0
  // The offset for the date is 1 near home and 4 elsewhere, with 6 more if the article has to be
  // procured: 1, 4, 7 or 10.
  return {
    stockStateDesc: isThere ? '有货' : '采购中',
    deliveryTimeDesc: `预计 <b>${dateOn((isNear ? 1 : 4) + (isThere ? 0 : 6)).slice(5)}</b> 送达`,
  }
}

/**
 * Compares with `false` on purpose: for an article that isn't found the left side is undefined, so
 * it can't be bought either.
 */
export const canPurchase = ({ channelId, extSkuId }: Pick<api.SkuQuantity, 'channelId' | 'extSkuId'>) =>
  findGoods(channelId, extSkuId)?.isBlocked === false

/**
 * Uses the mall's own prices, not those sent along with the items. Rounding to cents comes once,
 * after adding up, so that fractions from cheap pieces in large numbers aren't lost line by line.
 */
const amountOf = (skus: api.SkuQuantity[]) =>
  toWholeCents(
    skus.reduce(
      (sum, { channelId, extSkuId, purchaseNumber }) =>
        sum + priceOf(findGoods(channelId, extSkuId)) * purchaseNumber,
      0,
    ),
  )

/**
 * Gives one entry for each channel that has goods among `skus`, and none for the others. Goods for
 * 90 yuan from channel 3 cost 6 to a code starting with 32 and 12 elsewhere; from 99 on they come
 * free. An empty code counts as elsewhere.
 */
export function freightTo(areaCode: string, skus: api.SkuQuantity[]) {
  return channels
    .map(channel => ({ channel, own: skus.filter(sku => Number(sku.channelId) === channel.channelId) }))
    .filter(({ own }) => own.length)
    .map(({ channel: { channelId, freight, freeFrom }, own }) => ({
      channelId,
      freight: amountOf(own) >= freeFrom ? 0 : areaCode.startsWith(home) ? freight : freight * 2,
    }))
}

/* Carts */

interface MallCarts {
  /**
   * By the `userId` of the operator.
   */
  lines: Map<number, api.CartItem[]>
  /**
   * One counter for the carts of all operators, so a `cartId` is unique across them.
   */
  nextId: number
}

/** What the operators have put there: one article is no longer sold, and one is gone from the supplier's list. */
export function createCarts(users: User[]): MallCarts {
  const carts: MallCarts = { lines: new Map(), nextId: 61001 }
  const offers = (channelId: number, name: string) =>
    mallGoods.filter(goods => goods.channelId === channelId && goods.commodityName.includes(name))
  // Blocked articles are taken out before indexing, since the bulk seeds below pick from this list
  // by position.
  const specialOffers = offers(3, '专机轴承').filter(canPurchase)
  // The first four have fixed places: the third is the blocked article, and the fourth is copied
  // below for the one that is gone. New seeds belong behind them.
  const seeds: [goods: api.Commodity | undefined, purchaseNumber: number, checked: boolean][] = [
    [offers(3, '电磁阀').find(canPurchase), 2, true],
    [offers(3, '骨架油封').find(canPurchase), 20, false],
    [mallGoods.find(goods => goods.channelId === 4 && goods.isBlocked), 1, true],
    [offers(4, '抗磨液压油').find(canPurchase), 1, false],
    ...extra(300, (index): (typeof seeds)[number] => [specialOffers[index], 1 + (index % 5), true]),
  ]
  for (const { userId } of decidingOperators(users)) {
    // Every operator gets the same goods with ids of their own. Without the bulk seeds the first
    // cart holds 61001 to 61005 and the next begins at 61006. A seed that found no goods fails
    // here.
    const lines = seeds.map(([goods, purchaseNumber, checked]) => ({
      cartId: carts.nextId++,
      channelId: goods!.channelId,
      channelName: goods!.channelName,
      extSkuId: goods!.extSkuId,
      purchaseNumber,
      checked,
    }))
    // No article bears this id, as those of channel 4 start above 40020350, so `findGoods` comes
    // back empty for this line.
    const gone = { ...lines[3], cartId: carts.nextId++, extSkuId: '40000001', checked: false }
    carts.lines.set(userId, [...lines, gone])
  }
  return carts
}

/* Orders */

const isSame = (one: number, other: unknown) => Math.abs(one - Number(other)) < 0.005

/** Makes one order for each channel, if the buyer has seen the right sums. */
export function createMallOrders(
  { orderItems, settlements, totalPrice, ...order }: api.OrderSubmission,
  address: api.ShippingAddress,
  firstId: number,
): PlacedOrder[] {
  // This and the checks below rely on `refuse` not returning.
  if (!orderItems?.length) refuse('请选择商品')
  if (!orderItems.every(canPurchase)) refuse('部分商品不可售，请重新选购')
  // Worked out afresh from the items and the address, to be held against what the buyer was shown.
  const freights = freightTo(address.code ?? '', orderItems)
  const placed = settlements.map(({ channelId, unitPrice, tax, freight }, index): PlacedOrder => {
    // Both ids are converted, since either may be text.
    const items = orderItems.filter(item => Number(item.channelId) === Number(channelId))
    const due = freights.find(one => one.channelId === Number(channelId))?.freight ?? 0
    // Sums may differ by less than half a cent, which absorbs floating-point noise. The freight is
    // compared only if the address has a code; without one `freightTo` would assume a distant
    // place and double it.
    if (!isSame(amountOf(items), unitPrice) || (address.code && !isSame(due, freight)))
      refuse('商品价格或运费有变化，请重新下单')
    // Ids are consecutive in the order of the settlements, so the caller must have as many free
    // from `firstId` on.
    const orderId = firstId + index
    return {
      orderId,
      orderNum: documentNumber('SC', now(), orderId),
      extOrderId: `${channelId}90${orderId}`,
      channelId: Number(channelId),
      status: 1,
      totalPrice: Number(unitPrice),
      freight: Number(freight),
      taxPrice: Number(tax),
      createdTime: now(),
      dateType: order.dateType,
      deliverType: order.deliverType,
      repNumber: order.repNumber,
      remark: order.remark,
      consignee: address.consignee,
      contactValue: address.contactValue,
      areaName: `${address.name} ${address.customName}`,
      commodities: items.map((item, position) => ({
        itemId: orderId * 100 + position,
        channelId: Number(channelId),
        extSkuId: item.extSkuId,
        commodityName: item.commodityName,
        modelType: item.modelType,
        image: findGoods(channelId, item.extSkuId)?.image,
        price: priceOf(item),
        priceUnit: item.priceUnit,
        purchaseNumber: Number(item.purchaseNumber),
        deviceInfoId: item.deviceInfoId,
      })),
    }
  })
  // Tax isn't added, as the prices already contain it: goods for 90 with a freight of 6 make 96.
  // The sum is rounded before the comparison, and one wrong total refuses all the orders together.
  const sum = placed.reduce((total, one) => total + one.totalPrice + one.freight, 0)
  return isSame(toWholeCents(sum), totalPrice) ? placed : refuse('订单金额有误，请重新下单')
}
