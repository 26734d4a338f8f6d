import { expect, it } from 'vitest'
import { startTestBackend } from '@/common/testBackend'
import { parsePosition } from '@/components/map/MapView.vue'
import { getRepairmanProfile } from './modules/repairmanProfile'

it('describes a colleague by what the company knows, whatever his scores look like', async () => {
  startTestBackend({
    '/workMan/query/detail/7': {
      repUserInfo: { nickname: '方志衡' },
      total: 88,
      onTimeRate: 0.956,
      score: '{',
    },
  })
  expect(await getRepairmanProfile(7, true)).toMatchObject({
    rating: '4.4',
    chips: ['机械工程师', '电气工程师'],
    rates: [{ name: '准时率', value: '96%' }],
    skills: [],
  })
})

it.each([
  [undefined, '从业 - 年'],
  [1, '从业 ≤1 年'],
  [7, '从业 7 年'],
  ['20', '从业 ≥20 年'],
])('says how long a repairman of the platform has worked: %s', async (workingYear, text) => {
  const domains = { cncs: [{ domainId: 1, domainName: '数控系统-启衡-QH200' }], deviceTypes: [] }
  const profile = { workingYear, domains, resumeDetail: {}, technicalScore: null }
  startTestBackend({ '/homePage/gold/7': profile })
  expect(await getRepairmanProfile(7, false)).toMatchObject({
    chips: [text],
    rates: ['完成率', '准时率', '好评率', '整改率'].map(name => ({ name, value: '0%' })),
    skills: [{ name: '数控系统专修', tags: ['QH200'] }],
  })
})

it.each([
  ['119.94,31.7', [119.94, 31.7]],
  [
    ['119.94', 31.7],
    [119.94, 31.7],
  ],
  ['', undefined],
  ['119.94', undefined],
  [null, undefined],
])('reads the position %j', (given, position) => {
  expect(parsePosition(given)).toEqual(position)
})
