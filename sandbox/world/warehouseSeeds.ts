/*
 * Fills the sandbox's warehouses with locations, spares and a history of movements. Seeds become
 * stored spares first, since the documents then look those spares up by name and need enough free
 * pieces. Documents go through the same request, decision and scan as in use, so locks, stock and
 * states follow from those steps instead of being written down here. All of it gathers in one
 * Stores object that the steps change in place. A large sandbox also gets a third warehouse full
 * of spares, with documents of 500 lines.
 */
import type * as api from '@/common/api'
import { ownFiles } from '../paths'
import type { Flow } from './flows'
import { company } from './company'
import { extra, isLarge } from './size'
import { categoryNamed, topCategory } from './spareCategories'
import { dateOn, hoursAgo } from './time'
import { decidingOperators, type User } from './users'
import {
  addPieces,
  addSpare,
  carryOut,
  decideMove,
  freePieces,
  locationPath,
  requestMove,
  scanAll,
  stockLine,
  stockSources,
  type Stores,
  type StoredSpare,
  type Warehouse,
} from './warehouse'

/**
 * One letter for each area, so a warehouse can have three areas at most before names lack their
 * letter.
 */
const letters = ['A', 'B', 'C']

/** Areas with racks, and racks with shelves. */
function createLocations(areas: string[], racks: number, firstId: number): api.LocationNode[] {
  // Shared by all the nodes of one call. Children are built before the node that holds them, so
  // shelves get the lower ids: with firstId 451001 the first rack's shelves are 451001 to 451004,
  // the rack itself is 451005, and an area of five racks ends with its own id, 451026.
  let locationId = firstId
  const node = (locationName: string, children: api.LocationNode[] = []) => ({
    locationId: locationId++,
    locationName,
    children,
  })
  const numbered = (count: number, name: (number: number) => api.LocationNode) =>
    Array.from({ length: count }, (_, index) => name(index + 1))
  return areas.map((area, index) =>
    node(
      `${letters[index]}区${area}`,
      numbered(racks, rack =>
        node(
          `${rack}号货架`,
          numbered(4, shelf => node(`第${shelf}层`)),
        ),
      ),
    ),
  )
}

/**
 * The order counts: seeding addresses the first three warehouses by position. Ranges of location
 * ids must not overlap; a cabinet uses six ids (four shelves, a rack, an area), which fits its
 * step of 10.
 */
function createWarehouses(users: User[]): Warehouse[] {
  // Needs two deciding operators among the users, as both become keepers.
  const [operator, colleague] = decidingOperators(users)
  return [
    {
      warehouseId: 3101,
      warehouseName: '园区中心备件库',
      locations: createLocations(['（机械件）', '（电气件）', '（油品与大件）'], 5, 451001),
      keepers: [operator, colleague],
      scanState: 0,
    },
    {
      warehouseId: 3102,
      warehouseName: '机加分库',
      locations: createLocations(['', ''], 3, 452001),
      keepers: [colleague],
      scanState: 1,
    },
    ...extra(1, () => ({
      warehouseId: 3103,
      warehouseName: '总装备件库',
      locations: createLocations(['', '', ''], 50, 453001),
      keepers: [operator, colleague],
      scanState: 0 as const,
    })),
    // Nearly every workshop of a large company has a cabinet of its own.
    ...extra(300, index => ({
      warehouseId: 3104 + index,
      warehouseName: `${index + 1}号车间备件柜`,
      locations: createLocations([''], 1, 460001 + index * 10),
      keepers: [colleague],
      scanState: 0 as const,
    })),
  ]
}

/**
 * The category is a name, which stockSpare resolves to an id.
 */
type Seed = [
  productName: string,
  productModel: string,
  productBrand: string,
  category: string,
  count: number,
  price: number,
  /** Safety stock; none for −1. */
  bottomLimit: number,
  /** Every piece bears a code of its own. */
  isPrint?: 1,
]

/**
 * Position decides a spare's shelf, supplier and dates, so a row inserted in the middle shifts
 * those of the rows below. Among rows of the same name, the first with enough free pieces serves a
 * movement.
 */
const central: Seed[] = [
  ['深沟球轴承', '6205-2RS', '昆岭轴承', '深沟球轴承', 46, 18.5, 20],
  ['深沟球轴承', '6308-ZZ C3', '昆岭轴承', '深沟球轴承', 22, 46, 10],
  ['角接触球轴承', '7014C P4 DB 配对', '昆岭轴承', '角接触球轴承', 6, 1240, 4, 1],
  ['角接触球轴承', '7210B', '岱远精工', '角接触球轴承', 9, 168, 4],
  ['圆锥滚子轴承', '32210', '昆岭轴承', '圆锥滚子轴承', 12, 75, 6],
  ['带座外球面轴承', 'UCP208', '岱远精工', '带座轴承', 15, 62, 5],
  ['滚针轴承', 'NK 30/20', '岱远精工', '滚针轴承', 28, 24.8, 10],
  ['圆弧齿同步带', '8M-1200-30', '澜拓传动', '圆弧齿同步带', 14, 96, 6],
  ['圆弧齿同步带', '5M-740-15', '澜拓传动', '圆弧齿同步带', 3, 42, 6],
  ['梯形齿同步带', 'XL-220-037', '澜拓传动', '梯形齿同步带', 0, 28, 2],
  ['三角皮带', 'B1750', '澜拓传动', '三角皮带', 30, 22, 10],
  ['滚珠丝杠副', 'R40-10 L1200 双螺母预紧 精度C3', '澜拓传动', '滚珠丝杠', 2, 2850, 1, 1],
  ['直线导轨滑块', 'HG30 CA', '澜拓传动', '直线导轨', 8, 310, 4],
  ['梅花联轴器', 'D55 L78 孔径19/24', '澜拓传动', '联轴器', 7, 118, 2],
  ['标准气缸', '缸径63 行程200 带磁环', '汇岑自动化', '气缸', 5, 286, 2],
  ['电磁阀', '二位五通 DC24V G1/4', '汇岑自动化', '电磁阀', 10, 135, 5],
  ['电磁阀', '三位五通中封式 AC220V G3/8', '汇岑自动化', '电磁阀', 4, 218, 3],
  ['过滤减压阀', 'G1/2 带压力表 自动排水', '汇岑自动化', '过滤减压阀', 6, 176, 2],
  ['快插接头', 'PC8-02', '汇岑自动化', '气管与接头', 75, 2.4, 30],
  ['接近开关', 'M12 NPN 常开 检测距离4mm', '曜枢控制', '接近开关', 25, 45, 10],
  ['光电开关', '对射式 3米 PNP', '曜枢控制', '光电开关', 7, 110, 3],
  ['压力变送器', '0-25MPa 4-20mA G1/4', '曜枢控制', '压力传感器', 3, 465, 2],
  ['绝对值编码器', '17位 单圈 空心轴15mm', '启衡数控', '编码器', 1, 1350, 2, 1],
  ['伺服驱动器', 'SD-30A', '迈澜驱动', '伺服驱动器', 2, 4200, 1, 1],
  ['伺服电机', '3.0kW 2000r/min 带抱闸', '迈澜驱动', '伺服电机', 1, 5680, 1, 1],
  ['变频器', 'ML-V20 7.5kW', '迈澜驱动', '变频器', 2, 2460, 1, 1],
  ['交流接触器', 'CJ-40 线圈220V', '恒沛电器', '接触器', 18, 128, 8],
  ['中间继电器', 'ZJ-4 DC24V 带底座', '恒沛电器', '继电器', 40, 16, 15],
  ['塑壳断路器', '100A 3P', '恒沛电器', '断路器', 4, 236, 2],
  ['编码器电缆', '17芯屏蔽 5米 带航空插头', '启衡数控', '电缆与接线', 5, 290, 2],
  ['齿轮泵', 'CB-25 右旋', '泽润液压', '液压泵', 2, 680, 1],
  ['叠加式溢流阀', 'MRV-03-P', '泽润液压', '液压阀', 3, 325, 1],
  ['液压滤芯', 'TLX-100 10μm', '泽润液压', '滤芯', 16, 84, 8],
  ['空压机空气滤芯', 'KQ-55', '穹源动力', '滤芯', 9, 180, 3],
  ['油气分离芯', 'YF-55', '穹源动力', '滤芯', 3, 760, 2],
  ['抗磨液压油', '46号 200L', '岭润油品', '液压油', 5, 1980, 3],
  ['导轨油', '68号 18L', '岭润油品', '导轨油', 11, 265, 4],
  ['全合成切削液', '200L', '岭润油品', '切削液', 4, 2360, 2],
  ['骨架油封', 'TC 50×72×8', '青屿密封', '油封', 22, 6.5, 10],
  ['气缸密封圈组件', '缸径63', '青屿密封', '密封圈', 35, 12, 10],
  ['数控刀片', 'CNMG120408', '铎钢工具', '数控刀片', 120, 26, 50],
  ['白刚玉砂轮', '400×40×203', '铎钢工具', '砂轮', 6, 340, 2],
  ['起重机钢丝绳', '直径14 长60米 6×36WS+IWR', '擎岳起重', '起重配件', 1, 980, 1],
  [
    '龙门加工中心横梁直线轴专用高刚性重载滚柱直线导轨副（含两只加长型滑块、自润滑单元与金属刮屑板）',
    'RG45HC-2R2460-Z1-C 精度等级P 预压等级Z1 现场配磨',
    '澜拓传动',
    '直线导轨',
    1,
    12860,
    -1,
    1,
  ],
]

/**
 * A product that the central warehouse has too becomes a separate entry here, with its own product
 * id and pieces.
 */
const branch: Seed[] = [
  ['深沟球轴承', '6205-2RS', '昆岭轴承', '深沟球轴承', 8, 18.5, 10],
  ['角接触球轴承', '7014C P4 DB 配对', '昆岭轴承', '角接触球轴承', 2, 1240, 2, 1],
  ['圆弧齿同步带', '8M-1200-30', '澜拓传动', '圆弧齿同步带', 5, 96, 3],
  ['电磁阀', '二位五通 DC24V G1/4', '汇岑自动化', '电磁阀', 3, 135, 2],
  ['接近开关', 'M12 NPN 常开 检测距离4mm', '曜枢控制', '接近开关', 12, 45, 4],
  ['刀库换刀臂', 'BT40 24刀位 右侧', '岭拓精机', '其它', 1, 3650, 1, 1],
  ['主轴拉刀爪', 'BT40 45度', '岭拓精机', '其它', 4, 420, 2],
  ['数控刀片', 'CNMG120408', '铎钢工具', '数控刀片', 60, 26, 30],
  ['数控刀片', 'APMT1604PDER', '铎钢工具', '数控刀片', 80, 18, 30],
  ['导轨油', '68号 18L', '岭润油品', '导轨油', 3, 265, 2],
  ['液压卡盘软爪', '10寸', '铎钢工具', '其它', 9, 95, 3],
  ['光栅尺读数头', '量程820mm 分辨率1μm', '启衡数控', '编码器', 0, 2180, 1, 1],
]

/**
 * Pictures exist by top category, not by spare; without such a category, or for 其它, the path stays
 * undefined.
 */
export function sparePicture(categoryId: unknown) {
  const name = topCategory(categoryId)?.name
  return name && name !== '其它' ? `${ownFiles}pictures/spares/${name}.svg` : undefined
}

/** The shelves of a warehouse. */
const shelves = ({ locations }: Warehouse) =>
  locations.flatMap(area => area.children!.flatMap(rack => rack.children!))

/**
 * Enters the spare into the library, then puts its pieces on the shelf. A safety stock of 20 gives
 * an upper limit of 120; zero or −1 gives no upper limit.
 */
function stockSpare(stores: Stores, warehouse: Warehouse, seed: Seed, index: number): StoredSpare {
  const [productName, productModel, productBrand, category, count, price, bottomLimit, isPrint = 0] = seed
  const places = shelves(warehouse)
  // Takes every third shelf and wraps around: the central warehouse has 3×5×4 = 60 shelves, so
  // index 19 lies at position 57 and index 20 is back at 0.
  const { locationId } = places[(index * 3) % places.length]
  const categoryId = categoryNamed(category).id
  // Between 311 and 400 days ago, and so before the pieces, which came in 190 to 229 days ago.
  const createdTime = hoursAgo(24 * (400 - (index % 90)))
  const spare = addSpare(stores, {
    productName,
    productModel,
    productBrand,
    categoryId,
    productSupplier: ['昆岭机电商行', '恒沛工业品', '启越备件'][index % 3],
    warehouse,
    locationId,
    locationName: locationPath(warehouse.locations, locationId),
    path: sparePicture(categoryId),
    bottomLimit,
    topLimit: bottomLimit > 0 ? bottomLimit * 6 : -1,
    isPrint,
    remark: isPrint ? '贵重备件，出库需逐件扫描物料码' : undefined,
    createdBy: warehouse.keepers.at(-1)!.nickname,
    createdTime,
    updateTime: createdTime,
  })
  const cost = { purchasePrice: price, taxRate: 0.13, invoiceType: 1 }
  // The pieces share one cost and one date. Codes join product id and a running number: the first
  // piece of spare 440001 is WL4400010001.
  addPieces(spare, count, cost, hoursAgo(24 * (190 + (index % 40))))
  return spare
}

/** What has gone out, or waits to: hours ago, for what, which spares, and what has become of the request. */
type MoveSeed = [
  hours: number,
  phone: string,
  reason: string,
  parts: Record<string, number>,
  outcome: 'pending' | 'refused' | 'waiting' | 'done',
  warehouse?: 1,
]

/**
 * Newest first. Pending and waiting requests lock their pieces: of the two 伺服驱动器 one stays free,
 * while the branch's single 刀库换刀臂 has none left. The refused request locks nothing.
 */
const requests: MoveSeed[] = [
  [2, '13800000103', '数控车床 4号更换主轴轴承', { 角接触球轴承: 2, 骨架油封: 2 }, 'pending'],
  [5, '13800000117', '配电柜接触器烧毁', { 交流接触器: 1, 中间继电器: 2 }, 'pending'],
  [9, '13800000106', '立式加工中心换刀臂磨损', { 刀库换刀臂: 1 }, 'pending', 1],
  [22, '13800000104', '螺杆空压机 2号保养', { 空压机空气滤芯: 1, 油气分离芯: 1 }, 'waiting'],
  [27, '13800000118', '伺服驱动器报警，更换备用件', { 伺服驱动器: 1, 编码器电缆: 1 }, 'waiting'],
  [31, '13800000105', '桥式起重机更换钢丝绳', { 起重机钢丝绳: 1 }, 'refused'],
  [50, '13800000103', '液压站换油', { 抗磨液压油: 1, 液压滤芯: 2 }, 'done'],
]

/** Used every month, so that the consumption of half a year can be seen. */
const monthly: Record<string, number>[] = [
  { 深沟球轴承: 4, 数控刀片: 20 },
  { 液压滤芯: 2, 导轨油: 1 },
  { 接近开关: 3, 快插接头: 10 },
  { 深沟球轴承: 2, 圆弧齿同步带: 1 },
]

/**
 * Given to any seed with the outcome refused, though it speaks of the steel rope.
 */
const refusal = '请先修复现有钢丝绳接头，确认报废后再领用'

/**
 * The given users and flows are used as they are, not copied, so the approvals of the seeded
 * documents end up in the caller's flows.
 */
export function seedWarehouse(users: User[], flows: Flow[]): Stores {
  const warehouses = createWarehouses(users)
  const stores: Stores = { users, flows, warehouses, storedSpares: [], warehouseDocuments: [] }
  central.forEach((seed, index) => stockSpare(stores, warehouses[0], seed, index))
  branch.forEach((seed, index) => stockSpare(stores, warehouses[1], seed, index))

  // Decides on and scans the seeded documents of both warehouses, the branch's included.
  const keeper = warehouses[0].keepers[0]
  const linesOf = (warehouse: Warehouse, parts: Record<string, number>) =>
    Object.entries(parts).map(([name, num]) => {
      // Matches by product name within one warehouse and skips entries whose free pieces don't
      // suffice. Monthly use takes 30 of the 46 pieces of 6205-2RS, which leaves 16, below its
      // safety stock of 20.
      const spare = stores.storedSpares.find(
        one => one.warehouse === warehouse && one.productName === name && freePieces(stores, one) >= num,
      )
      // Without a match this throws and seeding stops, so larger amounts in the seeds need larger
      // counts in the stock.
      return stockLine(spare!, num)
    })

  function move([hours, phone, reason, parts, outcome, branchStore]: MoveSeed) {
    const warehouse = warehouses[branchStore ?? 0]
    // The phone alone isn't enough to find the applicant: one number can belong to a company user
    // and an operator, so the tenant is compared too.
    const document = requestMove(stores, {
      kind: 'out',
      source: stockSources.byHand,
      warehouse,
      applicant: users.find(user => user.phone === phone && user.tenantId === company.tenantId)!,
      reason,
      lines: linesOf(warehouse, parts),
      time: hoursAgo(hours),
    })
    // A document is pending once filed. The others go on from here, and the decision has to come
    // before carryOut, which refuses a document that isn't waiting.
    if (outcome === 'pending') return
    const agrees = outcome !== 'refused'
    const remark = agrees ? undefined : refusal
    // Later steps take fractions of the hours, which keeps them in order: filed 50 hours ago means
    // decided 40 and carried out 35 hours ago.
    decideMove(stores, document, keeper, { agrees, remark, time: hoursAgo(hours * 0.8) })
    if (outcome === 'done') carryOut(stores, document, keeper, scanAll(document), hoursAgo(hours * 0.7))
  }

  // Of the 28 pairs of month and row, seven are left out where their sum is divisible by four, so
  // 21 documents are carried out.
  for (let month = 6; month >= 0; month--) {
    for (const [index, parts] of monthly.entries()) {
      const hours = 24 * (month * 30 + 4 + index * 6)
      // Some months need less.
      if ((month + index) % 4) move([hours, '13800000103', '机修班月度备件领用', parts, 'done'])
    }
  }
  // Filed oldest first, so that ids rise with time. The monthly documents are all older and took
  // 530001 to 530021; these get 530022 to 530028.
  for (const request of requests.toReversed()) move(request)
  // Comes last, so the ids of the documents above are the same in a large sandbox.
  if (isLarge) seedLargeMoves(stores, stores.warehouses[2]!)
  return stores
}

/** One that waits for its approval, one for the scanner and one that is done, each of 500 lines. */
function seedLargeMoves(stores: Stores, warehouse: Warehouse) {
  fillWarehouse(stores, warehouse, 2000)
  // Six pieces or more cover the three outgoing documents, which ask for one piece each. Stock
  // runs from 0 to 16, and far more than 500 spares qualify.
  const spares = stores.storedSpares.filter(one => one.warehouse === warehouse && one.pieces.length > 5)
  for (const kind of ['in', 'out'] as const)
    for (const step of [0, 1, 2]) {
      // Filed 1, 1.1 and 1.2 hours ago, before the decision at 0.9 and the scan at 0.8.
      const document = requestMove(stores, {
        kind,
        source: stockSources.byHand,
        warehouse,
        applicant: stores.users[0]!,
        reason: '年度大修备件',
        lines: spares.slice(0, 500).map(spare => stockLine(spare, 1)),
        time: hoursAgo(1 + step / 10),
      })
      const keeper = warehouse.keepers[0]!
      // Step 0 stays pending, step 1 stops at waiting, and step 2 is carried out as well.
      if (step) decideMove(stores, document, keeper, { agrees: true, time: hoursAgo(0.9) })
      if (step === 2) carryOut(stores, document, keeper, scanAll(document), hoursAgo(0.8))
    }
}

/**
 * Names serve as categories too. With 14 names and 7 brands, a name keeps the same brand
 * throughout; another number of either can break that pairing.
 */
const manyKinds = [
  '深沟球轴承 圆锥滚子轴承 油封 密封圈 直线导轨 接近开关 光电开关 接触器 继电器 电磁阀 气缸 液压阀 滤芯 数控刀片'.split(
    ' ',
  ),
  '昆岭轴承 岱远精工 汇岑自动化 曜枢控制 恒沛电器 泽润液压 铎钢工具'.split(' '),
]

/** Fills a warehouse with spares, to see how the app copes with a big one. */
export function fillWarehouse(stores: Stores, warehouse: Warehouse, count: number) {
  const [names, brands] = manyKinds
  // The count is a total, not an addition: spares already there are deducted, so a second call
  // with the same count adds nothing.
  const there = stores.storedSpares.filter(spare => spare.warehouse === warehouse).length
  for (let index = there; index < count; index++) {
    const name = names[index % names.length]
    const model = `${name === '数控刀片' ? 'DNMG' : 'ZX'}-${1000 + index}-${dateOn(0).slice(2, 4)}`
    // Spreads prices from 8 to 907: index 30 gives 1110 % 900 = 210, hence 218.
    const price = 8 + ((index * 37) % 900)
    // Index 24 gets 7 pieces and a safety stock of 4; index 17 gets no pieces, so empty entries
    // occur as well.
    stockSpare(
      stores,
      warehouse,
      [name, model, brands[index % brands.length], name, index % 17, price, index % 5],
      index,
    )
  }
}
