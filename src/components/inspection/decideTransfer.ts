import type { TransferDecision } from '@/common/api'
import { bus } from '@/common/bus'
import { navigateHelper } from '@/router'
import { markPage, reLaunch, toast } from '@/runtime'
import type { InspectionFamily } from './families'

/** Settles a request to hand items over. The pages about it have nothing more to show, so it ends at the home page. */
export async function decideTransfer(
  { type, approveTransfer }: Pick<InspectionFamily, 'type' | 'approveTransfer'>,
  decision: TransferDecision,
  message: string,
) {
  const isHere = markPage()
  await approveTransfer(decision)
  toast(message)
  if (isHere()) reLaunch(navigateHelper.home)
  else bus.emit('changed', { type, id: decision.id })
}
