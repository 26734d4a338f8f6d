import type { PageDataState } from '@/components/list/usePageData'
import { toast } from '@/runtime'

/* Where no address is there to go by, the addresses are on their way, have got lost, or there is none. */

type Addresses = Pick<PageDataState<unknown>, 'phase' | 'reload'>

/** What stands in its place. */
export const hintOf = ({ phase }: Pick<Addresses, 'phase'>, none: string) =>
  ({ loading: '加载中...', failed: '加载失败，点击重试', loaded: none })[phase]

/** Tells somebody who can't go on without one; what has got lost is asked for again. */
export function askForAddress({ phase, reload }: Addresses, none: string) {
  if (phase === 'failed') void reload()
  toast(phase === 'loaded' ? none : '地址加载中，请稍候')
  return false
}
