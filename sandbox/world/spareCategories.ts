import type { TagNode } from '@/common/api'
import { flattenTreeToList } from '@/common/utils/tree'
import { catalogue } from './lookups'

/** The root of the categories by which spares are filtered and bought. Ids have 18 digits, more than a number holds. */
const rootId = '418238340416932827'

/** The mall opens with these four, whose ids it knows. */
const knownIds: Record<string, string> = {
  气动元件: '435322254125959946',
  轴承: '435322333280865034',
  同步带: '435322333280930570',
  传感器: '435322442668444426',
}

type Outline = { [name: string]: string | Outline }

const outline: Outline = {
  轴承: '深沟球轴承 角接触球轴承 圆锥滚子轴承 滚针轴承 带座轴承',
  同步带: '圆弧齿同步带 梯形齿同步带',
  气动元件: {
    执行元件: '气缸 气爪',
    控制元件: '电磁阀 节流阀',
    气源处理: '过滤减压阀 油雾器',
    气管与接头: '',
  },
  传感器: '接近开关 光电开关 压力传感器 编码器',
  传动件: { 直线传动: '直线导轨 滚珠丝杠', 皮带与链条: '三角皮带 链条', 联轴器: '' },
  电气元件: { 低压电器: '接触器 继电器 断路器', 伺服与变频: '伺服驱动器 伺服电机 变频器', 电缆与接线: '' },
  液压与润滑: { 液压元件: '液压泵 液压阀 滤芯', 油品: '液压油 导轨油 切削液' },
  密封件: '油封 密封圈',
  刀具与磨料: '数控刀片 砂轮',
  起重配件: '',
  其它: '',
  ...catalogue(40, '专用备件'),
}

const popular = ['轴承', '深沟球轴承', '同步带', '电磁阀', '传感器', '伺服驱动器', '滤芯']

function createTree() {
  let next = 435322500000000017n
  const idOf = (name: string) => knownIds[name] ?? String((next += 65536n))
  const branch = (level: Outline, parentId: string): TagNode[] =>
    Object.entries(level).map(([name, inner]) => {
      const id = idOf(name)
      const leaves = typeof inner === 'string' ? inner.split(' ').filter(Boolean) : undefined
      const children = leaves
        ? leaves.map(leaf => ({
            id: idOf(leaf),
            parentId: id,
            name: leaf,
            popular: popular.includes(leaf),
            children: [],
          }))
        : branch(inner as Outline, id)
      return { id, parentId, name, popular: popular.includes(name), children }
    })
  return branch(outline, rootId)
}

export const spareCategories: TagNode = { id: rootId, name: '备件类别', children: createTree() }

const categories = flattenTreeToList(spareCategories.children!)

/** The category of a name that a seed uses. */
export function categoryNamed(name: string) {
  const category = categories.find(one => one.name === name)
  if (!category) throw new Error(`No spare category is called ${name}`)
  return category
}

export const categoryName = (id: unknown) => categories.find(one => one.id === String(id))?.name

/** The names from the top down, joined by "-", as forms show a category. */
export function categoryPath(id: unknown): string {
  const category = categories.find(one => one.id === String(id))
  return category ? [categoryPath(category.parentId), category.name].filter(Boolean).join('-') : ''
}

/** The category at the top of the tree to which another one belongs. */
export function topCategory(id: unknown): TagNode | undefined {
  const category = categories.find(one => one.id === String(id))
  return category && (topCategory(category.parentId) ?? category)
}

/** The categories that a query lists, joined by commas, and all below them. */
export function categoriesIn(list = '') {
  const ids = list.split(',')
  return flattenTreeToList(categories.filter(({ id }) => ids.includes(id))).map(({ id }) => id)
}
