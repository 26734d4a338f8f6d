import { onBeforeUnmount, onMounted, reactive, shallowReactive, toValue, type MaybeRefOrGetter } from 'vue'
import { usePage } from '@/runtime'

/** What a list reads of one page. */
export interface RecordPage<Item> {
  records?: Item[] | null
  current?: number
  pages?: number
}

type RecordOf<Answer> = Answer extends { records?: (infer Item extends object)[] | null } ? Item : never

interface Options<Answer, Item, Params, Filters> {
  /** Fetches one page. */
  httpRequestApi: (params: Params) => Promise<Answer>
  /** The filters, read afresh at every load. */
  searchParams?: MaybeRefOrGetter<Filters>
  /** Makes the request's parameters from the filters; without it they are the filters themselves. */
  handleParam?: (searchParams: Filters) => object
  /** Answers false while the list can't be loaded yet. */
  checkParam?: (params: NonNullable<Params>) => unknown
  /** Whether a load that `checkParam` held back shows the empty view. */
  isShowEmpty?: boolean
  /** Makes a page of records out of an answer that is none, or reads more from it. */
  transformData?: (answer: Answer) => RecordPage<Item>
  fetchDataSuccess?: () => void
  size?: number
}

export interface PagedListState<Item> {
  /** The records loaded so far. */
  dataList: Item[]
  /** `held`: `checkParam` keeps the list from loading. */
  phase: 'loading' | 'loaded' | 'failed' | 'held'
  isLastPage: boolean
  isRefreshing: boolean
  /** Starts over, after a change of filters, tab or data. */
  downCallback: () => void
  /** Loads the next page, or once more the one that failed. */
  upCallback: () => void
  /** Starts over as well, but keeps the records until the new ones are there. */
  refresh: () => void
  /** Takes out the first such record, which the backend no longer lists. */
  remove: (isGone: (record: Item) => boolean) => void
}

/** Reloads that follow each other within this time are one. */
const reloadDelay = 300

/**
 * The records of a list that comes in pages, for `PagedList`. Loads the first page by itself, and drops answers to
 * questions that have been replaced by newer ones.
 */
export function usePagedList<
  Answer,
  Item extends object = RecordOf<Answer>,
  Params = Record<string, unknown>,
  Filters extends object = object,
>({
  httpRequestApi,
  searchParams,
  handleParam,
  checkParam,
  isShowEmpty,
  transformData = answer => answer as RecordPage<Item>,
  fetchDataSuccess,
  size = 10,
}: Options<Answer, Item, Params, Filters>): PagedListState<Item> {
  const { scrollTo } = usePage()
  const dataList = reactive<Item[]>([]) as Item[]
  const list = shallowReactive<PagedListState<Item>>({
    dataList,
    phase: 'loading',
    isLastPage: false,
    isRefreshing: false,
    downCallback,
    upCallback,
    refresh,
    remove,
  })
  let loadedPage = 0
  /** Where the records of that page begin. */
  let pageStart = 0
  /** Records have moved up from the next page into the loaded ones. */
  let hasMoved = false
  let latestLoad = 0
  let timer: ReturnType<typeof setTimeout> | undefined

  async function load(page: number) {
    clearTimeout(timer)
    const thisLoad = ++latestLoad
    const filters = (toValue(searchParams) ?? {}) as Filters
    const params = {
      ...(handleParam?.(filters) ?? filters),
      size,
      current: page,
    } as unknown as NonNullable<Params>
    if (checkParam?.(params) === false) {
      list.phase = isShowEmpty ? 'loaded' : 'held'
      list.isRefreshing = false
      return
    }
    list.phase = 'loading'
    try {
      const answer = await httpRequestApi(params)
      if (thisLoad !== latestLoad) return
      const result = transformData(answer)
      const records = result.records ?? []
      if (page > loadedPage) pageStart = dataList.length
      loadedPage = result.current ?? page
      if (page === 1 || loadedPage === 1) pageStart = 0
      dataList.splice(pageStart, dataList.length, ...records)
      hasMoved = false
      list.isLastPage = !records.length || loadedPage >= (result.pages ?? 0)
      list.phase = 'loaded'
      fetchDataSuccess?.()
    } catch (error) {
      if (thisLoad !== latestLoad) return
      console.error(error)
      // A refresh that failed leaves the list as it was.
      list.phase = list.isRefreshing && dataList.length ? 'loaded' : 'failed'
    }
    list.isRefreshing = false
  }

  function reloadIn(delay: number) {
    clearTimeout(timer)
    timer = setTimeout(load, delay, 1)
  }

  function downCallback() {
    latestLoad++
    loadedPage = 0
    dataList.length = 0
    list.phase = 'loading'
    list.isLastPage = false
    list.isRefreshing = false
    scrollTo(0)
    reloadIn(reloadDelay)
  }

  function upCallback() {
    if (list.phase !== 'loading' && !list.isLastPage) void load(hasMoved ? loadedPage : loadedPage + 1)
  }

  function remove(isGone: (record: Item) => boolean) {
    const index = dataList.findIndex(isGone)
    if (index < 0) return
    dataList.splice(index, 1)
    hasMoved = true
    if (!dataList.length) downCallback()
  }

  function refresh() {
    list.isRefreshing = true
    void load(1)
  }

  // After everything else that happens while the page opens: a remembered sort or the page's own reload comes first.
  onMounted(() => timer ?? reloadIn(0))
  onBeforeUnmount(() => {
    clearTimeout(timer)
    latestLoad++
  })

  return list
}
