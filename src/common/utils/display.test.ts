import { expect, it } from 'vitest'
import { getDistance } from './distance'
import { fetchLastTwoName, filterIcon, getRepairmanType } from './display'
import { industryTree } from './industry'
import { showYuan } from './money'

it.each([
  ['a repairman from outside', () => getRepairmanType([-1, 1]), '外部协助员'],
  ['a repairman of two trades', () => getRepairmanType([1, 3, 2]), '机械,电气'],
  ['a repairman of an unknown trade', () => getRepairmanType([3]), '-'],
  ['a repairman without a trade', () => getRepairmanType(), '-'],
  ['a long name', () => fetchLastTwoName('欧阳明日'), '明日'],
  ['a short name', () => fetchLastTwoName('李'), '李'],
  ['no name', () => fetchLastTwoName(''), '-'],
  ['a price as text', () => showYuan('12.5'), '￥12.50'],
  ['a price with parts of a cent', () => showYuan(0.085), '￥0.085'],
  ['a sum', () => showYuan(0.1 + 0.2), '￥0.30'],
  ['what is free', () => showYuan(0), '￥0.00'],
  ['an unknown price', () => showYuan(null), '-'],
  ['a filter', () => filterIcon({ level: 0, names: [] }), '/static/image/single/filter-active.png'],
  [
    'an empty filter',
    () => filterIcon({ text: '', names: [], flag: false, none: null }),
    '/static/image/single/filter.png',
  ],
  ['no way at all', () => getDistance(120.6, 31.3, '120.6', '31.3'), '0.00'],
  ['one degree of latitude', () => getDistance(120, 31, 120, 32), '111.32'],
])('shows %s', (_, show, expected) => {
  expect(show()).toBe(expected)
})

it('gives every division of industry its number', () => {
  const divisions = industryTree.flatMap(section => section.children!)
  expect(divisions).toHaveLength(62)
  const names = Object.fromEntries(divisions.map(({ value, label }) => [value, label]))
  expect(names).toMatchObject({
    '06': '煤炭开采和洗选业',
    '11': '开采专业及辅助性活动',
    '35': '专用设备制造业',
    '43': '金属制品、机械和设备修理业',
    '60': '邮政业',
    '81': '机动车、电子产品和日用产品修理业',
    '83': '教育',
  })
})
