import {
  onBeforeUnmount,
  onMounted,
  reactive,
  shallowReactive,
  toRaw,
  toValue,
  watch,
  type MaybeRefOrGetter,
} from 'vue'
import { ApiError, background, quiet, type Header, type Paging } from '@/common/api'
import { ignoreTaps, onPageHide, onPageShow, patience, useKept, usePage } from '@/runtime'
import { useConfirmations } from './useFilters'
import { useSecondTry } from './useSecondTry'

/** What a list reads of one page. Some answers bring their numbers as text. */
export interface RecordPage<Item> {
  records?: Item[] | null
  current?: number | string
  pages?: number | string
  total?: number | string
}

type RecordOf<Answer> = Answer extends { records?: (infer Item extends object)[] | null } ? Item : never

interface Options<Answer, Item, Params> {
  /** Fetches one page. The list shows by itself that it loads: the header keeps the spinner away. */
  httpRequestApi: (params: Params, header: Header) => Promise<Answer>
  /** The filters, the tab, the order: the list starts over by itself when any of them changes. */
  searchParams?: MaybeRefOrGetter<Partial<Params>>
  /** Answers false while the list can't be loaded yet. */
  checkParam?: () => unknown
  /** Whether a load that `checkParam` held back shows the empty view. */
  isShowEmpty?: boolean
  /** Makes a page of records out of an answer that is none, or reads more from it. */
  transformData?: (answer: NonNullable<Answer>) => RecordPage<Item>
  /** What a record is known by when it comes once more; the whole of it where this isn't given. */
  idOf?: (record: Item) => unknown
  size?: number
  /**
   * Nothing tells of changes to these records: they are loaded afresh whenever the page comes up again, and not only when
   * they have grown old.
   */
  renewsOnShow?: boolean
}

export interface PagedListState<Item> {
  /** The records loaded so far. */
  dataList: Item[]
  /** How many there are on the backend, as far as it tells. */
  total: number
  /** `held`: `checkParam` keeps the list from loading. */
  phase: 'loading' | 'loaded' | 'failed' | 'held'
  isLastPage: boolean
  isRefreshing: boolean
  /** Starts over, after a change of the data. */
  downCallback: () => void
  /** Loads the next page, or once more the one that failed. */
  upCallback: () => void
  /** Starts over as well, but keeps the records until the new ones are there. */
  refresh: () => void
  /** Loads afresh what is there, unseen, for somebody who has scrolled down. */
  renew: () => Promise<void>
  /** The same for the first such record alone, as long as it stands where it did. */
  renewOne: (isMeant: (record: Item) => boolean) => Promise<void>
  /** Takes out the first such record, which the backend no longer lists. */
  remove: (isGone: (record: Item) => boolean) => void
  /** The backend no longer lists one of the records, which stays on screen all the same. */
  countGone: () => void
}

/** A number that may be missing or come as text. */
const toNumber = (value: number | string | undefined, otherwise: number) => Number(value ?? otherwise) || 0

/** Older records are loaded afresh when the page comes up again, as after a night. */
const freshTime = 300_000

/** Reloads that follow each other within this time are one. */
const reloadDelay = 300

/**
 * The records of a list that comes in pages, for `PagedList`. Loads the first page by itself, starts over when the search
 * parameters change, and drops answers to questions that have been replaced by newer ones.
 */
export function usePagedList<
  Answer,
  Item extends object = RecordOf<Answer>,
  Params = Record<string, unknown>,
>({
  httpRequestApi,
  searchParams,
  checkParam,
  isShowEmpty,
  transformData = answer => answer as RecordPage<Item>,
  idOf = () => undefined,
  size = 10,
  renewsOnShow,
}: Options<Answer, Item, Params>): PagedListState<Item> {
  const { scrollTo, isOnTop } = usePage()
  const setLost = useSecondTry(() => (list.phase === 'failed' ? upCallback() : renew()))
  const dataList = reactive<Item[]>([]) as Item[]
  const list = shallowReactive<PagedListState<Item>>({
    dataList,
    total: 0,
    phase: 'loading',
    isLastPage: false,
    isRefreshing: false,
    downCallback,
    upCallback,
    refresh,
    renew,
    renewOne,
    remove,
    countGone,
  })
  let loadedPage = 0
  /** Of several lists of a page the last one that has grown counts; the others grow again by themselves. */
  const reached = useKept('reached', 1)
  /** After a reload as many pages come at once as had been there. */
  let firstSpan = reached.value > 1 ? reached.value : undefined
  /** How many of the loaded records the backend no longer lists: as many have moved up from the pages to come. */
  let gone = 0
  let latestLoad = 0
  /** The latest one that had gone out before this moment. */
  let earlierLoad: number | undefined
  /** The latest one when the person left the page. */
  let leftLoad: number | undefined
  let loadedAt = 0
  let hasBegun = false
  let timer: ReturnType<typeof setTimeout> | undefined

  /** Records that have come or gone move the others under the thumb. What has turned their order isn't turned back. */
  const shield = () => isOnTop() && ignoreTaps()

  /** By record, from its arrival on: what the person does on a card may change it. */
  const keys = new WeakMap<object, unknown>()
  /** The latest question about a record alone. */
  const looks = new WeakMap<object, symbol>()

  /** What others add to the list meanwhile moves its last records to the next page: they stand once. */
  function withoutKnown(records: Item[]) {
    const known = new Set(toRaw(dataList).map(record => keys.get(toRaw(record))))
    return records.filter(record => !known.has(keys.get(record)))
  }

  /** Records that come once more as they are keep their cards: somebody may be typing there. */
  function withKnown(records: Item[]) {
    const known = new Map(toRaw(dataList).map(record => [JSON.stringify(record), record]))
    return records.map(record => {
      const text = JSON.stringify(record)
      const same = known.get(text)
      known.delete(text)
      return same ?? record
    })
  }

  async function ask(paging: Paging): Promise<RecordPage<Item>> {
    // Under another page a failure would seem to be about what is done there.
    const header = isOnTop() ? quiet : background
    const answer = await httpRequestApi({ ...toValue(searchParams), ...paging } as Params, header)
    const page = answer ? transformData(answer) : {}
    for (const record of page.records ?? []) keys.set(record, idOf(record) ?? JSON.stringify(record))
    return page
  }

  /** Loads a page. With a `span` it replaces what is there by as many pages, and leaves it as it was on a failure. */
  async function load(page: number, span = firstSpan) {
    clearTimeout(timer)
    hasBegun = true
    const thisLoad = ++latestLoad
    if (checkParam?.() === false) {
      list.phase = isShowEmpty ? 'loaded' : 'held'
      list.isRefreshing = false
      return
    }
    // Where there is nothing, nothing moves: it is loaded afresh unseen.
    if (!(span && list.phase === 'loaded' && !dataList.length)) list.phase = 'loading'
    queueMicrotask(() => (earlierLoad = thisLoad))
    // Whoever waits would take the number of another tab for that of this one.
    if (!dataList.length) timer = setTimeout(() => (list.total = 0), patience)
    const goneBefore = gone
    try {
      const result = await ask({ size: size * (span ?? 1), current: page })
      if (thisLoad !== latestLoad) return
      clearTimeout(timer)
      const records = result.records ?? []
      const answeredPage = Math.max(toNumber(result.current, page), page)
      const startsOver = span !== undefined || !loadedPage
      const news = startsOver ? withKnown(records) : withoutKnown(records)
      const total = toNumber(result.total, 0)
      if (startsOver) {
        loadedAt = Date.now()
        if (dataList.some((record, place) => keys.get(toRaw(record)) !== keys.get(toRaw(news[place])!)))
          shield()
      }
      dataList.splice(startsOver ? 0 : dataList.length, dataList.length, ...news)
      loadedPage = span && span > 1 ? Math.min(Math.ceil(records.length / size), span) : answeredPage
      reached.value = loadedPage
      firstSpan = undefined
      gone -= goneBefore
      list.total = total
      list.isLastPage = answeredPage >= toNumber(result.pages, 0)
      // A page may be empty, or hold nothing new, and others follow.
      if (!news.length && !list.isLastPage) return void load(nextPage())
      list.phase = 'loaded'
      setLost(false)
      // The line is back, and what had got lost before is still missing.
      if (!loadedAt) void renew()
    } catch (error) {
      if (thisLoad !== latestLoad) return
      clearTimeout(timer)
      console.error(error)
      setLost(!(error instanceof ApiError))
      if (span) loadedAt = 0
      list.phase = span && dataList.length ? 'loaded' : 'failed'
      // It would be the number of another tab.
      if (!dataList.length) list.total = 0
    }
    list.isRefreshing = false
  }

  /** What is on its way may not know what has been done since it was asked for: it would undo that on the screen. */
  function keepUp() {
    const isOutdated = list.phase === 'loading' && earlierLoad === latestLoad
    if (isOutdated) void renew()
    return isOutdated
  }

  const nextPage = () => Math.max(loadedPage + 1 - Math.ceil(gone / size), 1)

  function reloadIn(delay: number) {
    clearTimeout(timer)
    timer = setTimeout(() => void load(1), delay)
  }

  function downCallback() {
    latestLoad++
    loadedPage = 0
    gone = 0
    dataList.length = 0
    list.phase = 'loading'
    list.isLastPage = false
    list.isRefreshing = false
    scrollTo(0)
    shield()
    reloadIn(hasBegun ? reloadDelay : 0)
  }

  function upCallback() {
    if (list.phase !== 'loading' && !list.isLastPage) void load(nextPage())
  }

  function remove(isGone: (record: Item) => boolean) {
    const index = dataList.findIndex(isGone)
    if (index < 0) return
    dataList.splice(index, 1)
    shield()
    countGone()
    if (dataList.length) keepUp()
    else downCallback()
  }

  function countGone() {
    gone++
    list.total--
  }

  function refresh() {
    list.isRefreshing = true
    void load(1, 1)
  }

  function renew() {
    return load(1, loadedPage || firstSpan || 1)
  }

  async function renewOne(isMeant: (record: Item) => boolean) {
    const record = dataList.find(isMeant)
    if (!record || keepUp()) return
    const current = Math.floor(dataList.indexOf(record) / size) + 1
    const thisLook = Symbol('look')
    looks.set(toRaw(record), thisLook)
    // What can't be asked for stays.
    const page = await ask({ size, current }).catch(() => undefined)
    const place = dataList.indexOf(record)
    if (!page || place < 0 || looks.get(toRaw(record)) !== thisLook) return
    const now = page.records?.find(isMeant)
    if (now) dataList[place] = now
    else renew()
  }

  watch([() => JSON.stringify(toValue(searchParams)), useConfirmations()], downCallback)
  onPageHide(() => (leftLoad = latestLoad))
  onPageShow(() => {
    if (leftLoad === latestLoad) keepUp()
    const isOld = renewsOnShow || Date.now() - loadedAt > freshTime
    if (isOld && list.phase !== 'loading' && !list.isRefreshing) void renew()
  })

  // After everything else that happens while the page opens: a remembered sort or the page's own reload comes first.
  onMounted(() => timer ?? reloadIn(0))
  onBeforeUnmount(() => {
    clearTimeout(timer)
    latestLoad++
  })

  return list
}
