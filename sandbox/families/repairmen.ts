import * as api from '@/common/api'
import { workStateMap } from '@/common/constant/repairStatus'
import { flattenTreeToList } from '@/common/utils/tree'
import type { Backend } from '../backend'
import { missing, paged, refuse } from '../envelope'
import type { User } from '../world'
import { repairTypes } from '../world/lookups'
import { workload } from '../world/repairers'
import { repairsOf } from '../world/repairs'
import { hoursAgo } from '../world/time'
import { isWithin } from './places'

const reviews = [
  '到得很快，半小时就修好了',
  '讲清楚了故障原因，还教了日常保养',
  '修完把现场收拾得很干净',
  '备件准备充分，一次解决',
]

const scoresOf = (userId: number): api.OrderScore[] =>
  reviews.concat(reviews, reviews).map((comment, index) => ({
    id: userId * 100 + index,
    attitude: 5,
    quality: index % 3 ? 5 : 4,
    efficiency: index % 4 ? 5 : 4.5,
    comment,
    commentTime: hoursAgo(30 + index * 70),
    evaluatorName: ['李先生', '王女士', '陈先生'][index % 3],
  }))

const domains = (names: string[]) => names.map((domainName, domainId) => ({ domainId, domainName }))

/** The company's own repairmen, and those of the platform. */
export function repairmen({ world, serve }: Backend) {
  const ownRepairmen = (user: User, name = '') =>
    world.users.filter(
      one => one.adeptDomain && one.tenantId === user.tenantId && one.nickname.includes(name),
    )
  const { unscheduled, free, busy } = workStateMap.codes
  const workStateOf = (user: User) =>
    user.workState === free && repairsOf(world, user).length ? busy : (user.workState ?? unscheduled)

  serve(api.getRepairmen, ({ user, sent }) =>
    paged(
      ownRepairmen(user, sent.repUserName).map(one => ({
        repUserId: one.userId,
        repUserName: one.nickname,
        phone: one.phone,
        organName: one.organName,
        adeptDomain: one.adeptDomain,
        state: workStateMap.label(workStateOf(one))!.title,
      })),
      sent,
    ),
  )

  serve(api.getRepairmanList, ({ user, sent }) =>
    paged(
      ownRepairmen(user, sent.nickname)
        .filter(one => Boolean(one.workState) === (sent.schedule !== 'false'))
        .filter(one => !sent.workState || workStateOf(one) === Number(sent.workState))
        .map(one => ({
          id: one.userId,
          adeptDomain: one.adeptDomain,
          repUserInfo: {
            userId: one.userId,
            nickname: one.nickname,
            phone: one.phone,
            organName: one.organName,
            orderNum: repairsOf(world, one).length || [0, 0, 2, 5][one.workState ?? 0],
            workState: workStateOf(one),
          },
        })),
      sent,
    ),
  )

  serve(api.getCompanyRepairerInfo, ({ user, sent }) => {
    const one =
      ownRepairmen(user).find(({ userId }) => userId === Number(sent.arg)) ?? refuse('无权查看该维修员')
    const score = (step: number) => 70 + ((one.userId * step) % 28)
    return {
      repUserInfo: {
        nickname: one.nickname,
        repUserType: [one.organName === '电修班' ? 2 : 1],
        companyName: one.companyName,
      },
      total: score(3),
      totalCount: 40 + (one.userId % 60),
      finishedCount: 38 + (one.userId % 55),
      onTimeRate: 0.9 + (one.userId % 9) / 100,
      score: JSON.stringify({
        personal: score(5),
        auth: score(7),
        exam: score(11),
        profession: score(13),
        resume: score(17),
      }),
    }
  })

  /* Repairmen of the platform */

  // Whoever shows one shows how busy he is at the moment.
  for (const one of world.repairers)
    Object.defineProperty(one, 'repairOrderCount', {
      enumerable: true,
      get: () => workload(world.outRepairs, one).underWay,
    })

  const search = (query: { [field in keyof api.InsiderQuery]?: string }) =>
    world.repairers.filter(
      one =>
        (!query.repUserType || one.repUserType?.includes(Number(query.repUserType))) &&
        (!query.tenantId || one.tenantId === Number(query.tenantId)) &&
        isWithin(query.areaCode, one.areaCode) &&
        (!query.workingState || (query.workingState === '1') === !one.repairOrderCount) &&
        (!query.goodAt || one.repairTypes?.includes(expertise[Number(query.goodAt) - 1]?.goodAtName)) &&
        [one.realName, one.phone, one.teamName].some(text => text?.includes(query.search ?? '')),
    )
  const expertise = [...new Set(world.repairers.flatMap(one => one.repairTypes ?? []))].map(
    (goodAtName, index) => ({
      id: index + 1,
      parentId: 0,
      goodAtId: index + 1,
      goodAtName,
    }),
  )

  serve(api.getGodRepairer, () =>
    search({})
      .toSorted((one, other) => other.total! - one.total!)
      .slice(0, 3),
  )
  serve(api.getInsiders, ({ sent }) => paged(search(sent), sent))
  serve(api.queryRepairerList, ({ sent }) => paged(search({ ...sent, search: sent.searchName }), sent))
  serve(api.queryGoodAtList, () => expertise)
  serve(api.queryRepairTeamList, ({ sent }) =>
    paged(
      world.teams.filter(
        team => team.teamName.includes(sent.searchName ?? '') && isWithin(sent.areaCode, team.areaCode),
      ),
      sent,
    ),
  )

  const findRepairer = (userId: unknown) =>
    world.repairers.find(one => one.userId === Number(userId)) ?? missing('维修员')

  serve(api.repairerHomePage, ({ sent }) => {
    const one = findRepairer(sent.userId)
    const { total, finished } = workload(world.outRepairs, one)
    return {
      ...one,
      teamAreaCode: one.areaCode,
      resumeDetail: {
        totalCount: total,
        finishedCount: finished,
        finishedRate: 0.96,
        onTimeRate: 0.93,
        bestRate: 0.98,
        rectifyRate: 0.02,
      },
      domains: {
        deviceTypes: domains(['车床-数控车床', '加工中心-立式加工中心']),
        cncs: domains(['数控系统-启衡数控', '数控系统-岭拓数控']),
        manufacturers: domains(['机床-衡驭机床', '机床-岭拓精机']),
        repairTypes: domains(
          flattenTreeToList(repairTypes)
            .slice(one.userId % 12, (one.userId % 12) + 6)
            .map(type => type.name),
        ),
      },
      technicalScore: { personal: 86, auth: 92, exam: 88, profession: one.total, resume: 90 },
    }
  })
  serve(api.repairerScorePage, ({ sent }) => paged(scoresOf(Number(sent.userId)), sent))
  serve(api.repairerHomePageScoreCount, ({ sent }) => ({
    tags: findRepairer(sent.userId).tags?.map((dicName, index) => ({ dicName, count: 12 - index * 5 })),
  }))
}
