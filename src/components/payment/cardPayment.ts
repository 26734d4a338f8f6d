import { cardPlugin, type CardPayment } from '@/platform/payment'
import { showModal } from '@/runtime'
import { settings } from '@/settings'

const network = settings.payment.sandboxNetwork

/** In place of the plugin's screens: money of the sandbox, paid or kept. */
const sandboxPayment: CardPayment = {
  async payWithData({ tn }) {
    const { confirm } = await showModal({
      title: '云闪付（模拟）',
      content: `交易号 ${tn}\n不会产生真实扣款`,
      confirmText: '支付',
      cancelText: '放弃支付',
    })
    if (confirm) await fetch(`${network}/${tn}`, { method: 'POST' })
    return { status: confirm ? 'success' : 'cancel' }
  },
}

/** Pays by bank card; missing in an app that was built without the plugin. */
export const cardPayment = cardPlugin ?? (network ? sandboxPayment : undefined)
