import { flushPromises, mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { refusal, startTestBackend } from '@/common/testBackend'
import { feedback, pageKey } from '@/runtime'
import WarningData from './WarningData.vue'

const summary = {
  assetStatus: 2,
  date: '2026-03-18 17:30',
  collectorList: [
    { collectorId: 1, collectorTypeId: 1, collectorName: '主轴', collectorStatus: 1 },
    { collectorId: 2, collectorTypeId: 8, collectorName: '电机', collectorStatus: 7 },
  ],
}

async function show(answers: Record<string, unknown>) {
  startTestBackend({ '/getCollectorType': { 1: '振动' }, '/warn/info/88': summary, ...answers })
  const page = { hooks: { show: new Set() } }
  const panel = mount(WarningData, {
    props: { assetId: 88 },
    global: { provide: { [pageKey as symbol]: { page } } },
  })
  await flushPromises()
  return {
    panel,
    level: panel.get('strong').text(),
    rows: panel.findAll('.row').map(row => row.text()),
    collectors: panel.findAll('.collector').map(collector => collector.text()),
  }
}

it('shows the warnings, with the types of the collectors where they are known', async () => {
  const rows = ['监控项点数：2个', '最新采样时间：2026-03-18 17:30']
  expect(await show({})).toMatchObject({ level: '中度预警', rows, collectors: ['轻微振动-主轴', '-电机'] })
  const unnamed = await show({ '/getCollectorType': refusal })
  expect(unnamed).toMatchObject({ level: '中度预警', rows, collectors: ['轻微主轴', '-电机'] })
})

it.each([
  ['a device without warnings', {}, '正常'],
  ['a device that the ledger calls sound', { assetStatus: -1 }, '正常'],
  ['an unknown level', { assetStatus: 9 }, '-'],
  ['a failure', refusal, '-'],
])('calls %s by its name', async (_, answer, level) => {
  const rows = ['监控项点数：-', '最新采样时间：-']
  expect(await show({ '/warn/info/88': answer })).toMatchObject({ level, rows, collectors: [] })
})

const record = { taskItemId: 3, gatherDate: '2026-03-17 09:12', collectionType: 3 }

it.each([
  [20, false],
  [21, true],
])('lists the latest of %i warnings of a collector', async (total, hasMore) => {
  const records = [
    { ...record, faultRecord: '主轴过载' },
    { ...record, collectorStatus: 3 },
  ]
  const { panel } = await show({ '/warnInfo/page': { total, records }, '/assembly/interface': {} })
  await panel.get('.van-cell').trigger('click')
  await flushPromises()
  const results = panel.findAll('.result')
  expect(results.map(result => result.text())).toEqual(['主轴过载', '重度预警'])
  expect(panel.text().includes('更多请前往电脑端查看')).toBe(hasMore)

  await results[1]!.trigger('click')
  expect(feedback.modals).toHaveLength(0)
  await results[0]!.trigger('click')
  expect(feedback.modals[0]).toMatchObject({ content: '2026-03-17 09:12-主轴过载', showCancel: false })
  feedback.modals[0]!.answer({ confirm: true, value: '' })

  await results[0]!.element.parentElement!.click()
  await flushPromises()
  expect(feedback.toast?.text).toBe('没有采集数据')
})
