import { toCents } from '@/common/utils/money'

/** A sum, rounded as the app rounds what it shows and sends. */
export const toWholeCents = (yuan: number) => toCents(yuan) / 100

/** What one piece costs: with small parts, fractions of a cent count. */
export const toPiecePrice = (yuan: number) => (yuan < 1 ? Number(yuan.toFixed(3)) : toWholeCents(yuan))
