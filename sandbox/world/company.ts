/*
 * Holds the fixed facts about the sandbox's main company and the platform's own organisation, and
 * the tree of departments. The tree is a flat list in which each row names its parent's id;
 * lookups by id or by name and the joined path all read that one list.
 */
import { extra } from './size'

/** The company that the sandbox tells about. */
export const company = {
  tenantId: 2001,
  companyName: '砺岚机械制造有限公司',
  areaCode: '320412',
  areaName: '江苏省-常州市-武进区',
  address: '砺岚智造园澄湖路18号',
  position: '119.942817,31.700936',
}

/** The platform's own organisation, home of the park operators. */
export const platform = { tenantId: 1, companyName: '砺岚智造园运营中心', organId: 9 }

/**
 * Of the extra rows, the first 20 are workshops under 110 and the others are groups spread over
 * them: index 25 becomes 1025 under 1005, named 6号厂房1组.
 */
const departments: [organId: number, parentId: number | undefined, organName: string][] = [
  [101, undefined, company.companyName],
  [110, 101, '生产制造部'],
  [111, 110, '数控车间'],
  [112, 110, '加工中心车间'],
  [113, 110, '磨削车间'],
  [114, 110, '钣焊车间'],
  [115, 110, '装配车间'],
  [120, 101, '设备管理部'],
  [121, 120, '机修班'],
  [122, 120, '电修班'],
  [123, 120, '动力站'],
  [130, 101, '质量管理部'],
  [131, 130, '计量室'],
  [140, 101, '仓储物流部'],
  [150, 101, '采购部'],
  [160, 101, '综合管理部'],
  ...extra(300, (index): (typeof departments)[number] => [
    1000 + index,
    index < 20 ? 110 : 1000 + (index % 20),
    index < 20 ? `${index + 1}号厂房` : `${(index % 20) + 1}号厂房${Math.floor(index / 20)}组`,
  ]),
]

export const createDepartments = () =>
  departments.map(([organId, parentId, organName]) => ({
    id: organId,
    parentId,
    organId,
    organName,
    tenantId: company.tenantId,
  }))

export const departmentName = (organId: number) => departments.find(([id]) => id === organId)?.[2] ?? ''

/** The names from the top down, joined by "-". */
export function departmentPath(name?: string): string | undefined {
  // Climbs by name, so names have to be unique. 机修班 gives the company, then 设备管理部, then 机修班. An
  // unknown name comes back alone, and no name gives undefined.
  const [, parentId] = departments.find(([, , organName]) => organName === name) ?? []
  return [parentId && departmentPath(departmentName(parentId)), name].filter(Boolean).join('-') || undefined
}
