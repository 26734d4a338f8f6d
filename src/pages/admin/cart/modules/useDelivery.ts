import { computed, shallowRef, watch } from 'vue'
import * as api from '@/common/api'
import { regionOf } from '@/components/mall/mall'
import { useSaleCheck } from '@/components/mall/useSaleCheck'
import { onPageShow, toast, usePage } from '@/runtime'
import { useCartStore } from '@/store/modules/cartStore'

export const unsoldText = '部分商品不可售，请重新选购'

/** What it costs to send goods to the chosen address, and which of them can't be had there. */
export function useDelivery(skus: api.SkuQuantity[]) {
  const { isOnTop } = usePage()
  const cart = useCartStore()
  const place = computed(() => `${cart.address?.destinationId}/${cart.address?.code}`)

  const freights = shallowRef<{ place: string; answer: { channelId: api.Id; freight: number }[] }>()
  /** An address without a code can't be asked about. */
  const hasFreights = computed(() => !cart.address?.code || freights.value?.place === place.value)
  const freightOf = ({ channelId }: { channelId: api.Id }) =>
    freights.value?.answer.find(one => String(one.channelId) === String(channelId))?.freight ?? 0

  async function askFreights(header?: api.Header) {
    const { address } = cart
    if (!address?.code || !skus.length) return
    const asked = place.value
    const request = { ...regionOf(address), areaCode: address.code, skus }
    const answer = (await api.queryFreight(request, header)) ?? []
    if (asked === place.value) freights.value = { place: asked, answer }
  }

  const { blocked, checkSale } = useSaleCheck()

  /** Whether everything can be had; says so where it can't. */
  async function checkGoods(header?: api.Header) {
    const canBuy = await checkSale(skus, header)
    if (canBuy === false && isOnTop()) toast(unsoldText)
    return canBuy
  }

  onPageShow(() => void askFreights().catch(() => {}))
  watch(
    place,
    (_, before) => {
      if (before) askFreights().catch(() => {})
      checkGoods(api.background).catch(() => {})
    },
    { immediate: true },
  )

  return { hasFreights, freightOf, askFreights, blocked, checkGoods }
}
