import * as api from '@/common/api'
import { storage } from '@/platform/storage'
import { useCartStore } from '@/store/modules/cartStore'

/**
 * Shows the cart as the backend has it, but for what has been done on screen while it answered. Ticks that it hasn't heard
 * of, as "全选" sets them, stay until somebody enters the mall anew.
 */
async function readCart(keepsTicks = true) {
  const cart = useCartStore()
  const findShown = () =>
    new Map(cart.cartList.flatMap(({ list }) => list).map(line => [String(line.cartId), { ...line }]))
  const before = findShown()
  const answer = (await api.queryCartList()) ?? []
  const shown = findShown()
  const lines = answer.flatMap(line => {
    const id = String(line.cartId)
    const [old, now] = [before.get(id), shown.get(id)]
    if (old && !now) return []
    const isRecounted = now && now.purchaseNumber !== old?.purchaseNumber
    return {
      ...line,
      // What the suppliers tell of hundreds of goods would fill the storage, in which the cart is kept.
      commodityInfo: line.commodityInfo && { ...line.commodityInfo, introduction: '' },
      purchaseNumber: isRecounted ? now.purchaseNumber : line.purchaseNumber,
      checked: (keepsTicks ? now?.checked : undefined) ?? line.checked,
    }
  })
  const answered = new Set(answer.map(({ cartId }) => String(cartId)))
  const added = [...shown].flatMap(([id, line]) => (before.has(id) || answered.has(id) ? [] : line))
  cart.initCartList([...added, ...lines])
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

/** Loads the cart, which all pages of the mall share, with the first of them that opens; its home page does it `afresh`. */
export function enterMall(afresh = false) {
  const token = storage.get<string>('accessToken')
  if (!afresh && session === token) return loading
  session = token
  loading = loadCart(!afresh).catch(error => {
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
