import * as api from '@/common/api'
import { typesOf } from '@/common/constant/documents'
import type { Backend } from '../backend'
import { paged } from '../envelope'
import { eitherOfThem, flowModel, flowsOf, flowView, isRunning, oneAfterTheOther } from '../world/flows'

const purchases = typesOf('purchase', 'own_purchase').split(',')

/** The approvals of what passes through the hands of the park operators, whatever kind of document it is. */
export function flows({ world, serve }: Backend) {
  const records = (billType: unknown, id: unknown) => flowsOf(world.flows, String(billType), String(id))

  serve(api.queryModel, ({ sent }) =>
    flowModel(
      world.users,
      purchases.includes(String(sent.billType)) ? oneAfterTheOther(world.users) : eitherOfThem(world.users),
    ),
  )
  serve([api.queryAuditHistoryList, api.queryV2AuditHistoryList], ({ sent }) =>
    paged(records(sent.billType, sent.id).map(flowView), { size: 99 }),
  )
  serve(api.queryAuditTaskIdList, ({ sent }) => {
    const running = records(sent.billType, sent.id).find(isRunning)
    return running ? flowView(running) : null
  })
  /** Whoever repairs for a company may ask the platform for spares. */
  serve(api.getNewApprovalData, () => ({ subFlows: [{}] }))
}
