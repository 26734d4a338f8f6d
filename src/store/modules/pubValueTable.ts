import { defineStore } from 'pinia'
import { toRaw } from 'vue'
import * as api from '@/common/api'
import { deepTransformTreeMap, initTreeList, type TreeMapEntry, type TreeNode } from '@/common/utils'

const types = ['deviceType', 'repairType', 'cncSystem', 'manufacturer', 'faultLevel', 'faultType'] as const

/** The lookup trees that pickers offer. */
export type LookupType = (typeof types)[number]

type Trees = Record<`${LookupType}Tree`, TreeNode[]>
type Maps = Record<`${LookupType}Map`, Record<string, TreeMapEntry>>

/** Worked out of the trees: what is kept on the phone would be four times as large with them. */
const maps = Object.fromEntries(
  types.map(type => [
    `${type}Map`,
    (trees: Trees) =>
      deepTransformTreeMap(toRaw(trees[`${type}Tree`]), { name: type === 'deviceType' ? 'dicName' : 'name' }),
  ]),
) as { [Key in keyof Maps]: (trees: Trees) => Maps[Key] }

/** Those asked for since the app was started: what it has kept from before may have grown. */
const asked = new Set<LookupType>()

let latestFaultTypes: Promise<TreeNode[]> | undefined

/** Lookup trees of the backend, each with a map by id; fetched once a start unless a refresh is forced. */
export const usePubValueTable = defineStore('pubValueTable', {
  state: () => Object.fromEntries(types.map(type => [`${type}Tree`, []])) as unknown as Trees,
  getters: maps,
  actions: {
    setTree(type: LookupType, tree: TreeNode[]) {
      this[`${type}Tree`] = initTreeList(tree)
    },
    async fetchTree(type: LookupType, force: boolean, fetch: () => Promise<TreeNode[] | null>) {
      const isNeeded = force || !this[`${type}Tree`].length
      if (!isNeeded && asked.has(type)) return this[`${type}Tree`]
      try {
        this.setTree(type, (await fetch()) ?? [])
        asked.add(type)
      } catch (error) {
        if (isNeeded) throw error
      }
      return this[`${type}Tree`]
    },
    initDeviceTypeTree(force = false) {
      return this.fetchTree('deviceType', force, api.getAllDeviceType)
    },
    initRepairTypeTree(force = false) {
      return this.fetchTree('repairType', force, api.getRepairTypeTree)
    },
    initCncSystemTree(force = false) {
      return this.fetchTree('cncSystem', force, () => tagsBelow('数控系统'))
    },
    initManufacturerTree(force = false) {
      return this.fetchTree('manufacturer', force, () => tagsBelow('设备厂家'))
    },
    initFaultLevelTree(force = false) {
      return this.fetchTree('faultLevel', force, api.getFaultLevelTree)
    },
    /**
     * The fault types of one device type; asks anew unless the caller wants the stored tree. Whoever asked for an
     * earlier device gets those of the latest one, too.
     */
    async initFaultTypeTree({ id = '', isUpdate = true }: { id?: api.Id; isUpdate?: boolean } = {}) {
      if (!isUpdate && this.faultTypeTree.length) return this.faultTypeTree
      const mine = (latestFaultTypes = api.getFaultTypeTree(id))
      const tree = await mine
      if (mine === latestFaultTypes) this.setTree('faultType', tree ?? [])
      else await latestFaultTypes
      return this.faultTypeTree
    },
  },
})

async function tagsBelow(name: string) {
  return (await api.findTags({ name }))?.children ?? []
}
