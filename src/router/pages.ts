import type {
  AdminUser,
  CollectPoint,
  Commodity,
  DeviceAsset,
  Id,
  OrderLine,
  PersonalDevice,
  PricedLine,
  PurchaseItem,
  Repairer,
  RetailDeviceType,
  VibrationResult,
  WarehouseSpare,
} from '@/common/api'
import type { ChosenSpare, DisplayRow } from '@/common/service'
import type { TreeMapEntry } from '@/common/utils'
import { answerPage, navigateTo, redirectTo, switchTab, useAnswer, usePage } from '@/runtime'
import type { LookupType } from '@/store/modules/pubValueTable'
import { navigateHelper, type QueryParams, type RouteKey } from './navigateHelper'
import type { pageTable } from './pageTable'

/**
 * What pages are handed beside their query: whatever is too large or too private for an address, and where outside pages
 * lie, since a link could pass off any of them as the app's own.
 */
interface PageRecords {
  bannerDetail: { detailUrl?: string }
  hypermarket: { url: string }
  upgradePopup: { version: string; url?: string }
  webViewPage: { title: string; url: string }
  detailPage: {
    contentList?: readonly DisplayRow[]
    /** The inspection item asks for pictures, or for a video. */
    showImg?: unknown
    showVideo?: unknown
  }
  /** What is about to be ordered in the mall, by supplier channel. */
  '/pages/admin/cart/sure-order': readonly PreOrderGroup[]
  /**
   * The goods of one channel, and the purchase items that the lines of all channels are bought for. Those of `blocked`,
   * by `extSkuId`, can't be had.
   */
  adminCartProducts: { group: PreOrderGroup; linked: readonly Id[]; blocked: readonly string[] }
  /** The lines of a purchase as its bill takes them, and those among them that are bought offline as they are. */
  '/pages/admin/order/modules/sure-bill': {
    products: readonly PricedLine[]
    offlineProducts: readonly PurchaseItem[]
  }
  '/pages/blueTooth/collectData': { assetId: Id; point: CollectPoint }
  '/pages/blueTooth/collectDataShow/collectDataShow': VibrationResult
  '/pages/blueTooth/collectParams/collectParams': { settings: CollectionSettings; point: CollectPoint }
  '/pages/components/repairman-card/map': RepairmanOnMap
  /** The state to look at, or all that is still to be paid. */
  quicklyOrders: { state?: number; isUnpaid?: boolean }
}

/** Whom the map follows, and where he is expected: longitude and latitude. */
export interface RepairmanOnMap {
  userId: Id
  site?: readonly (number | string)[]
}

/** How vibration is measured: at which frequency in hertz, and how many times. */
export interface CollectionSettings {
  freq: string
  samplingNum: number
}

/** What is bought from one supplier channel. Amounts are text with two decimals. */
export interface PreOrderGroup extends Pick<Commodity, 'channelId' | 'channelName'> {
  unitPrice: string
  tax: string
  freight: string
  list: OrderLine[]
}

export type DeviceChoice = Pick<
  DeviceAsset,
  'id' | 'assetId' | 'deviceName' | 'assetNumber' | 'deviceTypeId' | 'deviceType' | 'drawPath'
>

/** What pages answer to the page that has opened them. */
export interface PageAnswers {
  /** The goods of a channel, each with the purchase item that it is bought for. */
  adminCartProducts: Pick<PreOrderGroup, 'channelId' | 'list'>
  /** A spare that the warehouse holds, for the line that the page's query named as `index`. */
  '/pages/admin/spare/stock-out/select-spare': { index: number; spare: WarehouseSpare }
  /** The spares that were applied for. */
  applyParts: readonly ChosenSpare[]
  '/pages/blueTooth/collectParams/collectParams': CollectionSettings
  /** Nodes of a lookup tree; `ids` holds theirs, joined by commas. */
  cascaderTree: { type: LookupType; list: TreeMapEntry[]; ids: string }
  /** The operators chosen for what `sourceType` names; `ids` holds theirs, joined by commas. */
  choosePerson: { sourceType: string; list: AdminUser[]; ids: string }
  /** A repairman of the platform. */
  chooseRepairman: Repairer
  /** A device of the company's ledger. */
  device: DeviceChoice
  /** A colleague; where several can be chosen, lists in the same order. */
  employee: { userId: Id | Id[]; userName: string | string[] }
  /** One of the customer's own devices. */
  quicklyDeviceList: PersonalDevice
  /** The type, and everything that the page's query held. */
  quicklyDeviceType: RetailDeviceType & Record<string, unknown>
  /** The chosen node; none when the person confirmed without one. */
  selectTree: { id: Id; name: string; dicName?: string } | undefined
}

type Unnamed = Exclude<(typeof pageTable)[number], { name: string }>

/** A page by its route key, or by its path where it has no key. */
export type PageKey = RouteKey | `/${Unnamed['path']}`

type Opening<Key extends PageKey> = [
  query?: QueryParams,
  ...(Key extends keyof PageRecords ? [record: PageRecords[Key]] : []),
]

/** The history keeps the record, so that it survives a reload; it takes plain values alone. */
const plain = (record: unknown) => (record === undefined ? undefined : JSON.parse(JSON.stringify(record)))

const pathOf = (key: PageKey) => (key.startsWith('/') ? key : navigateHelper[key as RouteKey])
const addressOf = (key: PageKey, query?: QueryParams) => navigateHelper.router(pathOf(key), query)

/** Opens a page on top of the others: `openPage('checkDetail', { id })`. */
export const openPage = <Key extends PageKey>(key: Key, ...[query, record]: Opening<Key>) =>
  navigateTo(addressOf(key, query), plain(record))

/** Opens a page in place of the present one. */
export const replacePage = <Key extends PageKey>(key: Key, ...[query, record]: Opening<Key>) =>
  redirectTo(addressOf(key, query), plain(record))

/** Shows a tab, with what it is handed for this visit. */
export const openTab = <Key extends keyof PageRecords & RouteKey>(key: Key, record: PageRecords[Key]) =>
  switchTab(pathOf(key), plain(record))

/** Answers what the present page was handed, once: a tab is handed something new each time. */
export function useTabRecord<Key extends keyof PageRecords>() {
  const { page } = usePage()
  return () => {
    const record = page.record as PageRecords[Key] | undefined
    page.record = undefined
    return record
  }
}

/** What the present page was handed when it was opened; nothing when somebody came by its bare address. */
export const usePageRecord = <Key extends keyof PageRecords>() =>
  usePage().page.record as PageRecords[Key] | undefined

/**
 * How the present page answers the one below and goes back there: `const reply = useReply<'device'>()`. Once it has been
 * left it answers nothing, and so never in the place of a later one of its kind.
 */
export function useReply<Key extends keyof PageAnswers>() {
  const { page } = usePage()
  return (value: PageAnswers[Key]) => answerPage(page, value)
}

/**
 * Hears what the page `key` answers when it was opened from here, also after a reload between the two. Where several
 * parts of a page open the same picker, the answer says whose it is: `isMine` tells.
 *
 * An answer waits until a part that asks for it is there, be it a panel that opens much later. That suits a field; what
 * does something at once has to listen as long as its page lives.
 */
export const usePageAnswer = <Key extends keyof PageAnswers>(
  key: Key,
  take: (value: PageAnswers[Key]) => void,
  isMine?: (value: PageAnswers[Key]) => boolean,
) => useAnswer(pathOf(key), take, isMine)
