import type { AdminUser, Id, Repairer, RetailDeviceType } from '@/common/api'
import type { TreeMapEntry } from '@/common/utils'
import { callPage } from '@/runtime'
import type { LookupType } from '@/store/modules/pubValueTable'

/** What pages offer to the pages opened from them, by `defineExpose`. */
export interface PageMethods {
  /** Reloads the page's data. */
  downCallback: () => void
  /** Takes the colleague chosen for an order; where several could be chosen, lists of the same order. */
  setUser: (chosen: { userId: Id | Id[]; userName: string | string[] }) => void
  /** Takes the operators chosen for what `sourceType` names; `ids` holds theirs, joined by commas. */
  setUserData: (chosen: { sourceType: string; list: AdminUser[]; ids: string }) => void
  /** Takes the chosen repairman of the platform. */
  setData: (repairman: Repairer) => void
  /** Takes nodes of a lookup tree; `ids` holds theirs, joined by commas. */
  setCascaderData: (chosen: { type: LookupType; list: TreeMapEntry[]; ids: string }) => void
  /** Takes the chosen type of device. */
  chooseDeviceType: (type: RetailDeviceType) => void
  /** Learns the state in which an order was left; one that has moved on leaves the page's list. */
  setUpdateId: (repNumber: string | undefined, state: number | undefined) => void
}

/**
 * Hands something to the page below the top one, or further down with `callPageAt`. Does nothing where that page does
 * not offer the method.
 */
export const callPageBelow = <Name extends keyof PageMethods>(
  name: Name,
  ...args: Parameters<PageMethods[Name]>
) => callPageAt(1, name, ...args)

export const callPageAt = <Name extends keyof PageMethods>(
  below: number,
  name: Name,
  ...args: Parameters<PageMethods[Name]>
) => callPage(below, name, args) as ReturnType<PageMethods[Name]> | undefined
