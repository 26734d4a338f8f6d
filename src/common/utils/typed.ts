/** What a field takes beside plain text: whole pieces, a number with decimals, a phone number, a code. */
export type NumberKind = 'number' | 'digit' | 'tel' | 'code'

/** Chinese keyboards, dictation and the clipboard bring １２．５ and 12。5 for 12.5. */
const toHalfWidth = (text: string) => text.normalize('NFKC').replaceAll('。', '.').trim()

/** The number in "¥12,800,000" or "12.5元". None where it could be another one, as in "3-5" or "1.5万". */
const readAmount = (text: string) =>
  /^[^\w.,-]*(\d+\.?\d*|\.\d*)[^\w.,\-十百千万亿]*$/.exec(text.replace(/(\d)[, ](?=\d{3}(?!\d))/g, '$1'))?.[1]

/** All digits, as those of "138 0000 0001"; where these are too many, the only ones that are as many as wanted. */
function readDigits(text: string, most: number) {
  const digits = text.replace(/\D/g, '')
  const fitting = text.split(/\D+/).filter(({ length }) => length === most)
  return digits.length > most && fitting.length === 1 ? fitting[0] : digits
}

const readers = {
  number(text: string) {
    const amount = readAmount(text)
    return amount && Number(amount) % 1 ? undefined : amount
  },
  digit: readAmount,
  // Nobody dials +86 here.
  tel: (text: string, most: number) => readDigits(text.replace(/^\D*(00)?86(?=\D*1\D?[3-9])/, ''), most),
  code: readDigits,
}

/** What a text means in such a field: nothing where it means nothing there. "12." is on its way to 12.5. */
export function readNumber(text: string, kind: NumberKind, most = Infinity) {
  const plain = toHalfWidth(text)
  return plain && readers[kind](plain, most)
}

/** The same once it is complete: 12.00 is no more than 12. */
export const completeNumber = (text: string) => text.replace(/\.0*$/, '')

/**
 * Whether an enter key only ends the word that is being composed. Android's keyboards hold a Latin word open all the time:
 * there it is meant, though the browser says `isComposing`.
 */
export const endsWord = ({ keyCode }: KeyboardEvent) => keyCode === 229
