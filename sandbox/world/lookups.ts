/*
 * Holds the numbered trees that the rest of the sandbox picks from: device types, faults, fault
 * levels, control systems and manufacturers. `tree` turns short outlines into nodes, with a
 * separate range of numbers for each, and `catalogue` adds bulk groups from 1,000,001 upwards.
 * Most of the trees are then flattened into one list, on which `idOf` and `nameOf` translate
 * between names and ids.
 */
import { flattenTreeToList } from '@/common/utils/tree'
import { extra, isLarge } from './size'

export interface TreeNode {
  id: number
  /**
   * 0 for a node at the top.
   */
  parentId: number
  name: string
  /** Words for what is wrong, joined by commas. */
  tag?: string
  children?: TreeNode[]
}

type Outline = { [name: string]: string | Outline }

/** Numbers the nodes of an outline; the leaves of one branch stand in a text, divided by blanks. */
export function tree(outline: Outline, firstId: number): TreeNode[] {
  // One counter serves the whole outline, and a parent takes its number before its children. From
  // 601 on, 启衡数控 is 601, its models are 602 to 604, and 岭拓数控 is 605. Inserting a name therefore
  // renumbers everything after it.
  let id = firstId
  const node = (name: string, parentId: number): TreeNode => ({ id: id++, parentId, name })
  const branch = (level: Outline, parentId: number): TreeNode[] =>
    Object.entries(level).map(([name, inner]) => {
      const parent = node(name, parentId)
      parent.children =
        typeof inner === 'string'
          ? inner.split(' ').map(leaf => node(leaf, parent.id))
          : branch(inner, parent.id)
      return parent
    })
  return branch(outline, 0)
}

/** Groups as large catalogues have them. */
export const catalogue = (groups: number, word: string, size = 50) =>
  Object.fromEntries(
    extra(groups, group => [
      `${word}${group + 1}组`,
      Array.from({ length: size }, (_, index) => `${word}${group + 1}-${index + 1}`).join(' '),
    ]),
  )

export const deviceTypes = tree(
  {
    车床: {
      卧式车床: '普通车床 数控车床 车削中心',
      立式车床: '单柱立式车床 双柱立式车床',
      自动车床: '走心式自动车床 走刀式自动车床',
    },
    铣床与加工中心: {
      加工中心: {
        三轴加工中心: '立式加工中心 卧式加工中心 龙门加工中心',
        多轴加工中心: '四轴加工中心 五轴加工中心',
      },
      铣床: '升降台铣床 数控铣床',
    },
    磨床: '外圆磨床 内圆磨床 平面磨床 无心磨床',
    锻压与焊接设备: { 下料设备: '激光切割机 剪板机', 成形设备: '数控折弯机 液压机 冲床' },
    工业机器人: '焊接机器人 搬运机器人 码垛机器人 喷涂机器人',
    起重运输设备: '桥式起重机 悬臂吊 电动叉车 升降平台',
    动力设备: '螺杆空压机 冷冻干燥机 配电柜 冷却塔 工业冷水机',
    检测设备: '三坐标测量机 粗糙度仪 硬度计',
    其它: '摇臂钻床 线切割机床 工业清洗机',
  },
  301,
).concat(
  tree(
    {
      ...catalogue(30, '专用设备'),
      ...(isLarge && { 产线: catalogue(10, '产线设备') }),
    },
    1_000_001,
  ),
)

/**
 * Exactly two levels deep, which the loop over `faultTags` below relies on.
 */
export const repairTypes = tree(
  {
    机械故障: '主轴异响 主轴过热 导轨磨损 丝杠间隙过大 刀库卡刀 卡盘夹不紧 传动皮带断裂 轴承损坏',
    液压与润滑故障: '液压系统漏油 油压不足 润滑泵不工作 冷却液泄漏',
    电气故障: '接触器烧毁 伺服驱动器报警 电机过载 传感器失灵 线路短路',
    数控系统故障: '系统黑屏 参数丢失 通讯中断 编码器报警',
    气动故障: '气压不足 气缸不动作 电磁阀故障',
  },
  401,
).concat(tree({ ...catalogue(10, '专机故障'), ...catalogue(1, '其它故障', 500) }, 2_000_001))
const faultTags = [
  '异响,振动大,发热',
  '漏油,压力低,油温高',
  '跳闸,报警,有焦味',
  '死机,报警,无反应',
  '漏气,动作慢',
]
// Changes the nodes in place. The lists go to the groups by position and start over after the
// fifth, so a sixth group gets the first list again.
for (const [index, { children }] of repairTypes.entries())
  for (const fault of children!) fault.tag = faultTags[index % faultTags.length]

const levelNotes = ['不影响生产', '降速运行', '设备停机', '危及安全']
/**
 * The root takes 501 and is dropped, leaving the levels 502 to 505 with `parentId` 501. Notes are
 * paired by position, so both lists must keep the same order.
 */
export const faultLevels = tree({ 故障等级: '一般 较重 严重 紧急' }, 501)[0].children!.map(
  (level, index) => ({
    ...level,
    note: levelNotes[index],
  }),
)

const cncSystems = tree(
  {
    启衡数控: 'QH-20T QH-30M QH-50i',
    岭拓数控: 'LT-28T LT-35M',
    曜枢控制: 'YS-800 YS-900E',
    普通设备: '无数控系统',
  },
  601,
)

const manufacturers = tree(
  {
    机床: { 车床与加工中心: '衡驭机床 岭拓精机', 磨床: '澄刃磨床' },
    锻压与焊接: '铄光激光 钧压重工 织焰机器人',
    起重运输: '擎岳起重 驰岸叉车',
    动力与检测: '穹源动力 澈冷设备 准川计量',
  },
  651,
).concat(tree({ ...catalogue(10, '设备厂家'), ...catalogue(1, '其它厂家', 500) }, 3_000_001))

/** Root tags by name. */
export const tags: Record<string, TreeNode> = {
  数控系统: { id: 600, parentId: 0, name: '数控系统', children: cncSystems },
  设备厂家: { id: 650, parentId: 0, name: '设备厂家', children: manufacturers },
}

const nodes = flattenTreeToList([...deviceTypes, ...repairTypes, ...cncSystems, ...manufacturers])
/**
 * Should two nodes share a name, the later one wins. Fault levels and the roots 600 and 650 are
 * not in the list, so neither `idOf` nor `nameOf` finds them.
 */
const nodeIds = new Map(nodes.map(node => [node.name, node.id]))

/** The id of a node that a seed names. */
export function idOf(name: string) {
  const id = nodeIds.get(name)
  // Stops at once on a misspelt seed. Testing for falsy is enough, as no tree starts at 0.
  if (!id) throw new Error(`No lookup entry is called ${name}`)
  return id
}

/** The name of a node that a form has sent. */
export const nameOf = (id?: string | number | null) =>
  nodes.find(node => String(node.id) === String(id))?.name
