import * as api from '@/common/api'
import { loadShippingAddresses } from '@/components/address/loadShippingAddresses'
import { storage } from '@/platform/storage'
import { useCartStore } from '@/store/modules/cartStore'

/** Ticks that the backend hasn't heard of, as "全选" sets them, stay until somebody enters the mall anew. */
async function readCart(keepsTicks = true) {
  const cart = useCartStore()
  const lines = (await api.queryCartList()) ?? []
  const shown = keepsTicks ? cart.cartList.flatMap(({ list }) => list) : []
  const ticks = new Map(shown.map(({ cartId, checked }) => [String(cartId), checked]))
  cart.initCartList(lines.map(line => ({ ...line, checked: ticks.get(String(line.cartId)) ?? line.checked })))
}

let sending: Promise<unknown> = Promise.resolve()

async function send() {
  const cart = useCartStore()
  const changes = Object.values(cart.changes).flatMap(change => (change ? [{ ...change }] : []))
  if (!changes.length) return
  try {
    await api.batchUpdateCart(changes, api.quiet)
  } catch (error) {
    // A line may have gone on another phone.
    if (error instanceof api.ApiError) await readCart().catch(() => {})
    throw error
  }
  cart.dropChanges(changes)
}

/** Tells the backend what has changed in the cart, one batch after the other. After a failure the next one says it all. */
export function sendCartChanges() {
  const sent = sending.catch(() => {}).then(send)
  sending = sent
  return sent
}

export async function loadCart(keepsTicks?: boolean) {
  // Else the backend would answer what lay there before.
  await sendCartChanges().catch(() => {})
  await readCart(keepsTicks)
}

/** The session whose cart is there. */
let session: string | undefined
let loading: Promise<unknown> = Promise.resolve()

/**
 * Loads the cart and the addresses, which all pages of the mall share, with the first of them that opens; the mall's home
 * page loads them `afresh`.
 */
export function enterMall(afresh = false) {
  const token = storage.get<string>('accessToken')
  if (!afresh && session === token) return loading
  session = token
  loading = Promise.all([loadCart(!afresh), loadShippingAddresses()]).catch(error => {
    session = undefined
    throw error
  })
  return loading
}

/** Who asks for stock and freight names the place with its codes. */
export const regionOf = ({ province, city, county, code }: api.ShippingAddress) => ({
  provinceName: province,
  provinceCode: String(code).slice(0, 2),
  cityName: city,
  cityCode: String(code).slice(0, 4),
  county,
})
