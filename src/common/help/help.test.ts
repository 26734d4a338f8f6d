import { expect, it, vi } from 'vitest'
import { feedback } from '@/runtime'
import * as helper from '.'

const run = { month: 2, day: 3, hour: 8, minute: 0 }

it.each([
  [0, 1, '第1次:  8:00\n第2次:  17:30'],
  [1, 2, '第1次:  第一周周三  8:00\n第2次:  第一周周天  17:30'],
  [2, 1, '第1次:  3日  8:00\n第2次:  7日  17:30'],
  [3, 2, '第1次:  第一个季度第2个月3日  8:00\n第2次:  第一个季度第1个月7日  17:30'],
  [4, 1, '第1次:  2月3日  8:00\n第2次:  1月7日  17:30'],
  [9, 1, undefined],
])('writes the runs of period type %i over %i units', (type, count, expected) => {
  const runs = [run, { month: '1', day: '7', hour: '17', minute: '30' }]
  expect(helper.formatDailyTimeConfigs(runs, type, count)).toBe(expected)
})

it.each([
  ['days without inspection', () => helper.coverDailySkipDays('2,9,7'), '每周一,,每周六'],
  ['an unknown kind of maintenance', () => helper.coverPreserveType(null), undefined],
  ['a serious warning', () => helper.formatWarnLabel('3'), '重度预警'],
  ['no warning', () => helper.formatWarnLabel(0), '正常'],
  ['an unknown state of a warning', () => helper.formatWarnState(7), '-'],
  ['a machine that has been started', () => helper.formatRunState(46, ''), '开始'],
  ['who has to name an acceptor', () => helper.coverApproveTaskTitle(3, 13), '指定委外维修验收人'],
  ['an unknown task', () => helper.coverApproveTaskTitle(4, 13), null],
  ['a division of industry', () => helper.formatIndustryType('35'), '专用设备制造业'],
  ['a section of industry', () => helper.formatIndustryType('C'), '制造业'],
  ['no industry', () => helper.formatIndustryType('-'), '-'],
])('finds the words for %s', (_, show, expected) => {
  expect(show()).toBe(expected)
})

it('drops what a query leaves unsaid and keeps the caller’s record', () => {
  const query = {
    state: 0,
    level: '0',
    name: '',
    type: null,
    all: false,
    none: undefined,
    time: { from: '' },
  }
  expect(helper.removeNullOrEmpty(query)).toStrictEqual({ state: 0, level: '0', time: { from: '' } })
  expect(query.name).toBe('')
})

it('says that there is nothing to preview', async () => {
  vi.useFakeTimers()
  await helper.previewImg({ imageList: [] })
  expect(feedback.toast?.text).toBe('请选择预览图片!')
  vi.useRealTimers()
})
