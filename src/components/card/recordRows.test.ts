import { mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { feedback } from '@/runtime'
import PubCardItem from './PubCardItem.vue'
import PubDetailItem from './PubDetailItem.vue'

it('prints the texts of a record', () => {
  const form = { name: '轴承', stock: 0, brand: '' }
  const card = mount(PubCardItem<typeof form>, {
    props: {
      form,
      items: [
        { label: '名称', prop: 'name' },
        { label: '库存', prop: 'stock' },
        { label: '在库', prop: 'stock', renderValue: ({ stock }) => stock },
        { label: '品牌', prop: 'brand' },
        { title: '说明', content: '' },
        { label: '小计' },
        { label: '进价', prop: 'stock', showApi: ({ brand }) => brand },
      ],
    },
  })
  const texts = card.findAll('.row').map(row => row.text())
  expect(texts).toEqual(['名称：轴承', '库存：-', '在库：0', '品牌：-', '说明：-', '小计：'])
})

it('folds a long record after its sixth row', async () => {
  const items = Array.from({ length: 7 }, (_, index) => ({ label: `行${index}`, show: index !== 6 }))
  const card = mount(PubDetailItem<object>, { props: { items, showShrink: true } })
  expect(card.findAll('.row')).toHaveLength(6)
  expect(card.find('.fold').exists()).toBe(false)
  await card.setProps({ items: [...items, { label: '行7' }] })
  expect(card.findAll('.row')).toHaveLength(6)
  await card.get('.fold').trigger('click')
  expect(card.findAll('.row')).toHaveLength(7)
})

it('says so when a person of a record has no number', async () => {
  const form = { repairers: [{ name: '李工', phone: '' }], photos: [] }
  const oper = vi.fn()
  const card = mount(PubDetailItem<typeof form>, {
    props: {
      form,
      items: [
        { label: '维修员', prop: 'repairers', type: 'phoneList' },
        { label: '照片', prop: 'photos', type: 'image' },
        { label: '详情', renderValue: () => '查看', oper },
      ],
    },
  })
  expect(card.findAll('.value').map(value => value.text())).toEqual(['李工', '-', '查看'])
  await card.get('.call-button').trigger('click')
  expect(feedback.toast?.text).toBe('获取手机号失败！')
  await card.get('.link').trigger('click')
  expect(oper).toHaveBeenCalledWith(form)
})
