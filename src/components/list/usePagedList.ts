import {
  onBeforeUnmount,
  onMounted,
  reactive,
  shallowReactive,
  toValue,
  watch,
  type MaybeRefOrGetter,
} from 'vue'
import { onPageShow, usePage } from '@/runtime'

/** What a list reads of one page. Some answers bring their numbers as text. */
export interface RecordPage<Item> {
  records?: Item[] | null
  current?: number | string
  pages?: number | string
  total?: number | string
}

type RecordOf<Answer> = Answer extends { records?: (infer Item extends object)[] | null } ? Item : never

interface Options<Answer, Item, Params> {
  /** Fetches one page. */
  httpRequestApi: (params: Params) => Promise<Answer>
  /** The filters, the tab, the order: the list starts over by itself when any of them changes. */
  searchParams?: MaybeRefOrGetter<Partial<Params>>
  /** Answers false while the list can't be loaded yet. */
  checkParam?: () => unknown
  /** Whether a load that `checkParam` held back shows the empty view. */
  isShowEmpty?: boolean
  /** Makes a page of records out of an answer that is none, or reads more from it. */
  transformData?: (answer: NonNullable<Answer>) => RecordPage<Item>
  size?: number
  /** Nothing tells of changes to these records: they are loaded afresh whenever the page comes up again. */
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
  renew: () => void
  /** Takes out the first such record, which the backend no longer lists. */
  remove: (isGone: (record: Item) => boolean) => void
}

/** A number that may be missing or come as text. */
const toNumber = (value: number | string | undefined, otherwise: number) => Number(value ?? otherwise) || 0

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
  size = 10,
  renewsOnShow,
}: Options<Answer, Item, Params>): PagedListState<Item> {
  const { scrollTo } = usePage()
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
    remove,
  })
  let loadedPage = 0
  /** Where the records of that page begin. */
  let pageStart = 0
  /** Records have moved up from the next page into the loaded ones. */
  let hasMoved = false
  let latestLoad = 0
  let hasBegun = false
  let timer: ReturnType<typeof setTimeout> | undefined

  /** Loads a page. With a `span` it replaces what is there by as many pages, and leaves it as it was on a failure. */
  async function load(page: number, span?: number) {
    clearTimeout(timer)
    hasBegun = true
    const thisLoad = ++latestLoad
    if (checkParam?.() === false) {
      list.phase = isShowEmpty ? 'loaded' : 'held'
      list.isRefreshing = false
      return
    }
    list.phase = 'loading'
    try {
      const paging = { size: size * (span ?? 1), current: page }
      const answer = await httpRequestApi({ ...toValue(searchParams), ...paging } as Params)
      if (thisLoad !== latestLoad) return
      const result = answer ? transformData(answer) : {}
      const records = result.records ?? []
      const answeredPage = toNumber(result.current, page)
      if (page > loadedPage) pageStart = dataList.length
      if (page === 1 || answeredPage === 1) pageStart = 0
      dataList.splice(pageStart, dataList.length, ...records)
      loadedPage = answeredPage
      if (span && span > 1) {
        loadedPage = Math.ceil(records.length / size)
        pageStart = Math.max(loadedPage - 1, 0) * size
      }
      hasMoved = false
      list.total = toNumber(result.total, 0)
      list.isLastPage = !records.length || answeredPage >= toNumber(result.pages, 0)
      list.phase = 'loaded'
    } catch (error) {
      if (thisLoad !== latestLoad) return
      console.error(error)
      list.phase = span && dataList.length ? 'loaded' : 'failed'
    }
    list.isRefreshing = false
  }

  function reloadIn(delay: number) {
    clearTimeout(timer)
    timer = setTimeout(() => void load(1), delay)
  }

  function downCallback() {
    latestLoad++
    loadedPage = 0
    dataList.length = 0
    list.phase = 'loading'
    list.isLastPage = false
    list.isRefreshing = false
    scrollTo(0)
    reloadIn(hasBegun ? reloadDelay : 0)
  }

  function upCallback() {
    if (list.phase !== 'loading' && !list.isLastPage) void load(hasMoved ? loadedPage : loadedPage + 1)
  }

  function remove(isGone: (record: Item) => boolean) {
    const index = dataList.findIndex(isGone)
    if (index < 0) return
    dataList.splice(index, 1)
    list.total--
    hasMoved = true
    if (!dataList.length) downCallback()
  }

  function refresh() {
    list.isRefreshing = true
    void load(1, 1)
  }

  function renew() {
    void load(1, Math.max(loadedPage, 1))
  }

  watch(() => JSON.stringify(toValue(searchParams)), downCallback)
  if (renewsOnShow) onPageShow(() => list.phase !== 'loading' && renew())

  // After everything else that happens while the page opens: a remembered sort or the page's own reload comes first.
  onMounted(() => timer ?? reloadIn(0))
  onBeforeUnmount(() => {
    clearTimeout(timer)
    latestLoad++
  })

  return list
}
