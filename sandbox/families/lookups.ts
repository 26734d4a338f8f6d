/*
 * Serves the reference data of the app: device, fault and repair trees, tags, dictionaries and a
 * few fixed settings. The handlers take shared trees and reshape them for each call, either
 * recursively with the small converters at the top or as a flat list. Nothing here changes the
 * trees or the world.
 */
import * as api from '@/common/api'
import { flattenTreeToList } from '@/common/utils/tree'
import type { Backend } from '../backend'
import { paged } from '../envelope'
import { assetFields, devicePicture } from '../world/devices'
import { knowledgeTags } from '../world/knowledge'
import { spareCategories } from '../world/spareCategories'
import { deviceTypes, faultLevels, repairTypes, tags, type TreeNode } from '../world/lookups'

/**
 * A picture goes to leaves alone; a node that has children gets none. The same converter is then
 * applied to those children.
 */
const asDeviceType = ({ id, parentId, name, children }: TreeNode): api.RetailDeviceType => ({
  id,
  parentId,
  dicName: name,
  drawPath: children ? undefined : devicePicture(name),
  children: children?.map(asDeviceType),
})

const asTag = ({ id, parentId, name, children }: TreeNode): api.TagNode => ({
  id: String(id),
  parentId: String(parentId),
  name,
  children: children?.map(asTag),
})

/** The app reads the name under either key. */
const entry = (id: number, name: string, rest: Partial<api.RepairDictionary> = {}) => ({
  id,
  dicName: name,
  dicValue: name,
  ...rest,
})

/**
 * Matches by the start of the name and returns the children of the matching types, not the types
 * themselves.
 */
const kinds = (name: string) =>
  repairTypes.filter(type => type.name.startsWith(name)).flatMap(type => type.children ?? [])

const versions = { latestVersion: '4.0.3', forceUpdate: false }

/** Dictionaries, trees and settings. */
export function lookups({ world, serve }: Backend) {
  serve(api.getTransferReason, () =>
    ['请假', '出差', '支援其他车间', '技能不匹配', '设备停用'].map(dicValue => ({ dicValue })),
  )
  // The names are joined with commas. The repair rules are read at each request and spread last,
  // so a rule with the same key would win.
  serve(api.getFaultConfig, () => ({
    faultType: repairTypes.map(type => type.name).join(),
    faultLevel: faultLevels.map(level => level.name).join(),
    ...world.repairRules,
  }))
  serve(api.getAppLatestVersion, () => versions)
  serve(api.getAppVersion, () => versions)
  serve(api.getQuickRepairFlag, () => 1)
  serve(api.queryOutRepairConfig, () => ({
    autoCheckConfig: { flag: 1, days: 3, type: 1 },
  }))
  serve(api.getRepServType, () => 2)
  serve(api.getAssetFields, () => assetFields)

  serve(api.getAllDeviceType, () => deviceTypes.map(asDeviceType))
  serve(api.getAdminDeviceType, () =>
    flattenTreeToList(deviceTypes).map(({ id, parentId, name }) => ({ id, parentId, dicName: name })),
  )
  // Without a name the filter looks for an empty text, which every name contains, so all types are
  // paged.
  serve(api.getDeviceTypePage, ({ sent }) =>
    paged(
      flattenTreeToList(deviceTypes)
        .filter(type => type.name.includes(sent.dicName ?? ''))
        .map(asDeviceType),
      sent,
    ),
  )
  serve(api.getFaultLevelTree, () => faultLevels)
  serve(api.getRepairTypeTree, () => repairTypes)
  // Only machines with a numerical control have faults of one.
  serve(api.getFaultTypeTree, ({ sent }) => {
    // This relies on the order of `deviceTypes`: the first three roots and what lies below them
    // count as machine tools. A missing `arg` becomes NaN, matches none of them and leaves the
    // numerical control type out.
    const machineTools = flattenTreeToList(deviceTypes.slice(0, 3)).map(type => type.id)
    return repairTypes.filter(type => type.name !== '数控系统故障' || machineTools.includes(Number(sent.arg)))
  })
  serve(api.findTags, ({ sent }) => {
    // An id takes precedence over a name and is compared without conversion. Trees found by id go
    // out unchanged, while those found by name get text ids from `asTag`.
    if (sent.id) return [spareCategories, ...knowledgeTags].find(({ id }) => id === sent.id) ?? null
    const tag = Object.values(tags).find(({ name }) => name === sent.name)
    return tag ? asTag(tag) : null
  })

  // The index gives the ids: the first pair becomes 1, `机械维修`, and the second 2, `电气维修`, so the
  // entry written out after them is 3. A further pair would collide with it.
  serve(api.fetchRepairMaps, () => [
    ...[
      ['机械', '液压'],
      ['电气', '数控'],
    ].map((names, index) =>
      entry(index + 1, `${names[0]}维修`, {
        dicCode: 'repair_type',
        childList: names.flatMap(kinds).map(({ id, name }) => entry(id, name)),
      }),
    ),
    entry(3, '维修员类型', {
      dicCode: 'rep_user_type',
      childList: [entry(1, '机械工程师'), entry(2, '电气工程师')],
    }),
  ])
  serve(api.getOutRepairTypes, () =>
    flattenTreeToList(repairTypes).map(({ id, parentId, name }) => entry(id, name, { parentId })),
  )
}
