import * as api from '@/common/api'
import type { Backend } from '../backend'
import { paged } from '../envelope'
import type { User } from '../world'

/** Who has registered through a user's posters. */
export function promotion({ world, serve }: Backend) {
  const wonBy = ({ userId }: User, target: number) =>
    world.promotions.filter(
      ({ promoterId, promoteTarget }) => promoterId === userId && promoteTarget === target,
    )

  serve(api.getPromoteInfo, ({ user }) => ({
    orepUserNumber: wonBy(user, 1).length,
    personalCompanyNumber: wonBy(user, 2).length,
    trialCompanyNumber: wonBy(user, 3).length,
  }))
  serve(api.getPromoteDetails, ({ user, sent }) => {
    const { startCreatedTime = '', endCreatedTime = '9' } = sent
    return paged(
      wonBy(user, Number(sent.promoteTarget)).filter(
        ({ createdTime }) => createdTime >= startCreatedTime && createdTime <= endCreatedTime,
      ),
      sent,
    )
  })
}
