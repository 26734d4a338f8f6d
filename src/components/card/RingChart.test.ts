import { mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import RingChart from './RingChart.vue'

vi.mock('@/components/chart/PieChart.vue', () => ({ __esModule: true, default: { render: () => null } }))

it('works out the shares of numbers that come as text', () => {
  const data = [
    { name: '机械', value: '10' },
    { name: '电气', value: 30 },
  ]
  const card = mount(RingChart, {
    props: { params: { title: '故障类型', planStopNum: 0, series: [{ data }] } },
  })
  expect(card.findAll('.share').map(share => share.text())).toEqual(['25%', '75%'])
  expect(card.findAll('.count').map(count => count.text())).toEqual(['计划停用数：0'])
})
