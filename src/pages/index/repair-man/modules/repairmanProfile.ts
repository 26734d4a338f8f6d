import * as api from '@/common/api'
import { engineerTypes } from '@/common/constant'

const radarAxes = {
  personal: '个人履历',
  auth: '官方认证',
  exam: '培训考试',
  profession: '维修技能',
  resume: '维修履历',
} as const

const rateNames = {
  finishedRate: '完成率',
  onTimeRate: '准时率',
  bestRate: '好评率',
  rectifyRate: '整改率',
} as const

const skillNames = {
  deviceTypes: '设备类型专修',
  cncs: '数控系统专修',
  manufacturers: '设备品牌专修',
  repairTypes: '擅长维修',
} as const

/** Scores out of 100 become stars out of 5. */
const toStars = (total?: number) => ((Number(total) || 0) / 20).toFixed(1)

const toScores = (score?: api.TechnicalScore) =>
  Object.entries(radarAxes).map(([key, name]) => ({
    name,
    value: Number(score?.[key as keyof typeof radarAxes]) || 0,
  }))

const toRates = (resume: api.RepairerResume, shown: readonly (keyof typeof rateNames)[]) =>
  shown.map(key => ({ name: rateNames[key], value: `${Math.round(100 * (Number(resume[key]) || 0))}%` }))

function readScore(text?: string) {
  try {
    return JSON.parse(text || '{}') as api.TechnicalScore
  } catch {
    return undefined
  }
}

function yearsText(years = 0) {
  if (!years) return ' - '
  if (years === 1) return ' ≤1 '
  return years === 20 ? ' ≥20 ' : ` ${years} `
}

const toChips = (types: readonly number[] = []) =>
  types.flatMap(type => engineerTypes.find(({ value }) => value === type)?.text ?? [])

interface Profile {
  name?: string
  picture?: string
  /** Stars out of 5. */
  rating: string
  chips: string[]
  teamName?: string
  areaCode?: string
  resume?: api.RepairerResume
  rates: { name: string; value: string }[]
  scores: { name: string; value: number }[]
  skills: { name: string; tags: string[] }[]
  certificates: string[]
}

/** One of the company's own repairmen. */
async function getColleague(userId: api.Id): Promise<Profile> {
  const { repUserInfo, total, score, ...resume } = await api.getCompanyRepairerInfo(userId)
  return {
    name: repUserInfo?.nickname,
    rating: toStars(total),
    chips: toChips(repUserInfo?.repUserType ?? [1, 2]),
    teamName: repUserInfo?.companyName,
    resume,
    rates: toRates(resume, ['onTimeRate']),
    scores: toScores(readScore(score)),
    skills: [],
    certificates: [],
  }
}

/** A repairman of the platform. */
async function getRepairer(userId: api.Id): Promise<Profile> {
  const profile = await api.repairerHomePage({ userId })
  const resume = profile.resumeDetail
  return {
    name: profile.realName,
    picture: profile.headUrl,
    rating: toStars(profile.total),
    chips: [...toChips(profile.repUserType ?? []), `从业${yearsText(Number(profile.workingYear))}年`],
    teamName: profile.teamName,
    areaCode: profile.teamAreaCode,
    resume,
    rates: resume ? toRates(resume, ['finishedRate', 'onTimeRate', 'bestRate', 'rectifyRate']) : [],
    scores: toScores(profile.technicalScore),
    skills: Object.entries(skillNames).flatMap(([key, name]) => {
      const domains = profile.domains?.[key as keyof typeof skillNames]
      return domains?.length
        ? { name, tags: domains.flatMap(({ domainName }) => domainName?.split('-').at(-1) ?? []) }
        : []
    }),
    certificates: profile.skillPictures ?? [],
  }
}

export const getRepairmanProfile = (userId: api.Id, isColleague: boolean) =>
  isColleague ? getColleague(userId) : getRepairer(userId)
