/** The tags that narrow a search. `rootId` is the tag whose tree a category offers. */
export const categories = [
  { key: 'system', title: '数控系统', rootId: '410112915195038474' },
  { key: 'type', title: '故障类型', rootId: '410999019226008330' },
  // The brand tree knows the makers by another id than the tags do.
  { key: 'company', title: '设备厂家', rootId: '410112915195300618', brandId: '418103278409091850' },
  { key: 'plc', title: 'PLC', rootId: '410112915195169546' },
  { key: 'servo', title: '伺服系统', rootId: '410112915195235082' },
  { key: 'frequency', title: '变频器', rootId: '410112915211815690' },
  { key: 'robot', title: '机器人', rootId: '411137004730845962' },
] as const

export type Category = (typeof categories)[number]
export type CategoryKey = Category['key']

/** The category that a brand belongs to, by its title or id. */
export const findCategory = (tagId: string) =>
  categories.find(one => tagId === one.title || tagId === ('brandId' in one ? one.brandId : one.rootId))
