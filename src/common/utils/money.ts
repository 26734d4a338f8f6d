type Yuan = string | number | null | undefined

/*
 * Money is reckoned in whole cents, because fractions of a yuan don't add up exactly. The backend sends yuan, as a
 * number or as text.
 */

/** The cents of an amount, or of so many pieces at that price, which may have fractions of a cent. */
export function toCents(yuan: Yuan, count: string | number = 1) {
  const cents = Number(yuan ?? 0) * Number(count) * 100
  // 1.005 × 100 is a little less than 100.5 to a computer.
  return Math.round(Number(cents.toPrecision(15)))
}

/** Hides what fractions leave behind: 0.07 × 100 is a little more than 7 to a computer. */
export const tidy = (number: number) => Number(number.toPrecision(12))

/** An amount in yuan as the backend takes it. */
export const fromCents = (cents: number) => (cents / 100).toFixed(2)

/** An amount as people read it, "-" for what is none. The price of a small part may have fractions of a cent. */
export const showYuan = (yuan: Yuan) =>
  yuan === undefined || yuan === null || yuan === '' || Number.isNaN(Number(yuan))
    ? '-'
    : `￥${Number(yuan)
        .toFixed(4)
        .replace(/0{1,2}$/, '')}`
