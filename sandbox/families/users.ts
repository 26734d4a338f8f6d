import type * as api from '@/common/api'
import type { Backend } from '../backend'
import { paged, refuse } from '../envelope'
import type { User } from '../world'

const colleague = ({ userId, nickname, realName, phone, organName }: User): api.Colleague => ({
  userId,
  nickname,
  realName,
  phone,
  organName,
})

/** The signed-in user, his colleagues and his settings. */
export function users({ world, get, post, put }: Backend) {
  const colleaguesOf = (user: User, name = '') =>
    world.users.filter(one => one.enable && one.tenantId === user.tenantId && one.nickname.includes(name))

  get<typeof api.getUserInfo>('getUserInfo', ({ user }) => ({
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

  for (const key of ['getUserListApi', 'getOrganUserListApi'] as const) {
    get<typeof api.getUserList>(key, ({ user, sent }) =>
      paged(colleaguesOf(user, sent.nickname).map(colleague), sent),
    )
  }
  get<typeof api.getMembInfo>('getMembInfoApi', ({ user, sent }) => {
    const found = colleaguesOf(user).find(one => one.userId === Number(sent.id))
    return colleague(found ?? refuse('无权查看该用户'))
  })

  get<typeof api.getHomeCommonOperConfig>('/user/api/user/ext/config', ({ user }) => user.homeConfig)
  post<typeof api.setHomeCommonOperConfig>('/user/api/user/ext/config', ({ user, sent }) => {
    user.homeConfig = sent.extJson
  })

  post<typeof api.saveJiguangForm>('saveJiguangFormApi', ({ user, sent }) => {
    world.pushRegistrations.set(user, sent)
  })

  get<typeof api.getUserPosition>('getUserPosition', ({ sent }) => world.positions.get(Number(sent.arg)))

  /* Park operators */

  get<typeof api.getCurrentUserInfo>('/system-backstage/api/user/query/curUser', ({ user }) => ({
    resetFlag: user.resetFlag,
    workState: Number(user.atWork ?? false),
  }))
  put<typeof api.updateUserState>(
    '/system-backstage/api/app/user/current/update/workState',
    ({ user, sent }) => {
      user.atWork = sent.workState === 1
    },
  )
  put<typeof api.setRepairmanLocation>(
    '/system-backstage/api/app/user/current/update/position',
    ({ user, sent }) => {
      world.positions.set(user.userId, sent.position)
    },
  )
  post<typeof api.queryUserList>('/system-backstage/api/user/query/list', ({ sent }) =>
    world.users
      .filter(one => one.system === 'admin' && one.nickname.includes(sent.nickname ?? ''))
      .map(one => ({ ...colleague(one), id: one.userId, nickname: one.nickname })),
  )
}
