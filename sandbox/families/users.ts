/*
 * Answers the app's calls about people out of the shared world object, mostly for the user who is
 * signed in. Reads copy chosen fields from the user objects, while writes change those same
 * objects or the maps of the world, so the next call sees the change. A repairman's position is
 * stored by one call and moved on by another each time it is read.
 */
import * as api from '@/common/api'
import type { Backend } from '../backend'
import { paged, refuse } from '../envelope'
import type { User } from '../world'
import { approach } from '../world/repairers'

const colleague = ({ userId, nickname, realName, phone, organName }: User): api.Colleague => ({
  userId,
  nickname,
  realName,
  phone,
  organName,
})

/** The signed-in user, his colleagues and his settings. */
export function users({ world, serve }: Backend) {
  // The empty default name is contained in every nickname, so it leaves the name out of the test.
  // The user himself is among the results as long as he is enabled.
  const colleaguesOf = (user: User, name = '') =>
    world.users.filter(one => one.enable && one.tenantId === user.tenantId && one.nickname.includes(name))

  serve(api.getUserInfo, ({ user }) => ({
    userId: user.userId,
    nickname: user.nickname,
    organName: user.organName,
    companyName: user.companyName,
    phone: user.phone,
    tenantId: user.tenantId,
    organId: user.organId,
    resetFlag: user.resetFlag,
    companyType: 1,
  }))

  serve([api.getUserList, api.getOrganUserList], ({ user, sent }) =>
    paged(colleaguesOf(user, sent.nickname).map(colleague), sent),
  )
  serve(api.getMembInfo, ({ user, sent }) => {
    // Searching only among colleagues means that a user of another tenant or a disabled one is
    // refused just like an unknown id.
    const found = colleaguesOf(user).find(one => one.userId === Number(sent.id))
    return colleague(found ?? refuse('无权查看该用户'))
  })

  serve(api.getHomeCommonOperConfig, ({ user }) => user.homeConfig)
  serve(api.setHomeCommonOperConfig, ({ user, sent }) => {
    user.homeConfig = sent.extJson
  })

  serve(api.saveJiguangForm, ({ user, sent }) => {
    world.pushRegistrations.set(user, sent)
  })

  // A repairman is on his way: every question finds him a little closer.
  serve(api.getUserPosition, ({ sent }) => {
    const userId = Number(sent.arg)
    const position = world.positions.get(userId)
    // The answer is the position read before this step; the nearer one waits for the next
    // question. Without a stored position nothing is written and undefined goes back.
    if (position) world.positions.set(userId, approach(position))
    return position
  })

  /* Park operators */

  serve(api.getCurrentUserInfo, ({ user }) => ({
    resetFlag: user.resetFlag,
    workState: Number(user.atWork ?? false),
  }))
  serve(api.updateUserState, ({ user, sent }) => {
    // The comparison is strict: only the number 1 sets him at work, any other value stores false.
    user.atWork = sent.workState === 1
  })
  serve(api.setRepairmanLocation, ({ user, sent }) => {
    world.positions.set(user.userId, sent.position)
  })
  serve(api.queryUserList, ({ sent }) =>
    world.users
      .filter(one => one.system === 'admin' && one.nickname.includes(sent.nickname ?? ''))
      .map(one => ({ ...colleague(one), id: one.userId, nickname: one.nickname })),
  )
}
