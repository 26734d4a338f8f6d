import { settings } from '@/settings'
import { findPlugin } from './findPlugin'

interface CardOrder {
  /** Number of the payment, from the backend. */
  tn: string
  schemeStr: string
  /** "00": with real money. */
  mode: string
}

/** The native plugin of the bank-card network. It has screens of its own. */
export interface CardPayment {
  /** "cancel": the person has given up. After anything else only the backend knows whether the money has come. */
  payWithData(order: CardOrder): Promise<{ status: string }>
}

export const cardPlugin = findPlugin<CardPayment>(settings.payment.plugin)
