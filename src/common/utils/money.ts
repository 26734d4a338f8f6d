/*
 * Money is reckoned in whole cents, because fractions of a yuan don't add up exactly. The backend sends yuan, as a
 * number or as text.
 */

export const toCents = (yuan: string | number | null | undefined) => Math.round(Number(yuan ?? 0) * 100)

/** An amount in yuan as the backend takes it. */
export const fromCents = (cents: number) => (cents / 100).toFixed(2)

/** An amount as people read it; "-" for what is none. */
export const showYuan = (yuan: string | number | null | undefined) =>
  yuan === undefined || yuan === null || yuan === '' || Number.isNaN(Number(yuan))
    ? '-'
    : `￥${fromCents(toCents(yuan))}`
