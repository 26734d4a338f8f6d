import { askAgain, type PageDataState } from '@/components/list/usePageData'
import { toast } from '@/runtime'

/** Tells why there is no address to go by: it is on its way, has got lost and is asked for again, or there is none. */
export function askForAddress(addresses: PageDataState<unknown>, none: string) {
  askAgain(addresses)
  toast(addresses.phase === 'loaded' ? none : '地址加载中，请稍候')
  return false
}
