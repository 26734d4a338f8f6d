import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import ColumnChart from './ColumnChart.vue'
import ProvinceMap from './ProvinceMap.vue'

const points = [
  { name: '2026-04', value: '12' },
  { name: '2026-05', value: 30 },
]

test('columns show numbers that come as text, and their average unless it is 0', async () => {
  const view = mount(ColumnChart, { props: { name: '用量', points, average: 0, averageText: '平均:0个/月' } })
  const option = () => view.getComponent({ name: 'BaseChart' }).props('option')
  expect(option().series.data).toEqual([12, 30])
  expect(option().series.markLine.data).toEqual([{ yAxis: 0 }])
  // Nobody counts in fifths.
  expect(option().yAxis.minInterval).toBe(1)
  expect(view.text()).toBe('用量')

  await view.setProps({ average: '45.5', averageText: '平均:45.5个/月' })
  expect(view.text()).toContain('平均:45.5个/月')
  // The line would lie outside otherwise.
  expect(option().yAxis.max({ max: 30 })).toBe(46)

  await view.setProps({ points: [{ name: '2026-05', value: 0.8 }] })
  expect(option().yAxis.minInterval).toBe(0)

  await view.setProps({ points: null, emptyText: '暂无近6个月用量' })
  expect(view.text()).toBe('暂无近6个月用量')
})

test('a province is as dark as its number, and is chosen by a tap', () => {
  const values = [
    { code: 320000, value: 101 },
    { code: '330000', value: 100 },
    { code: '110000', value: 1 },
  ]
  const view = mount(ProvinceMap, { props: { values } })
  const chart = view.getComponent({ name: 'BaseChart' })
  const data: { name: string; itemStyle: { areaColor: string } }[] = chart.props('option').series.data
  const colors = Object.fromEntries(data.map(({ name, itemStyle }) => [name, itemStyle.areaColor]))
  expect(data).toHaveLength(34)
  expect(colors).toMatchObject({ 江苏: '#337dda', 浙江: '#608aff', 北京: '#d6e7ff', 新疆: '#fff' })

  chart.vm.$emit('click', { name: '江苏' })
  chart.vm.$emit('click', { name: '南海诸岛' })
  expect(view.emitted('choose')).toEqual([[{ code: '320000', name: '江苏', value: 101 }]])
})
