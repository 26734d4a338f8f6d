import * as service from '@/common/service'
import { showModal, toast } from '@/runtime'

const question = '选择账期结算，此维修单本次无需付款，后期由平台统一与您进行结算。确认选择账期结算？'

/** Leaves a bill to the settlement between the company and the platform; false when the person has thought better. */
export async function settleOnAccount(bill: Pick<service.BillView, 'id' | 'totalPrice'>, content = question) {
  const { confirm } = await showModal({ content, confirmText: '确认' })
  if (!confirm) return false
  await service.confirmOrderPay(bill)
  toast('确认账期结算成功')
  return true
}
