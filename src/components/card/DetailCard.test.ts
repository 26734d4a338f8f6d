import { mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import type { DisplayRow } from '@/common/service'
import DetailCard from './DetailCard.vue'

const dial = vi.hoisted(() => vi.fn())
vi.mock('@/platform/dial', () => ({ dial }))

const shownRows = (card: ReturnType<typeof mount>) => card.findAll('.row').map(row => row.text())

const items: DisplayRow[] = [
  { title: '误差', content: 0 },
  { title: '备注', content: '' },
  { title: '部门', content: null },
  { title: '电话' },
  { title: '隐藏', content: '有', show: false },
  { title: '照片', content: null, type: 'image' },
  { title: '无照片', content: [], type: 'image' },
  { title: '视频', type: 'videoUploader', props: { disabled: true } },
  { title: '结果', type: 'countTextArea' },
]

it('draws the rows that have something to show, and with `enableNull` the others too', async () => {
  const card = mount(DetailCard, { props: { contentItem: items } })
  expect(shownRows(card)).toEqual(['误差：0', '无照片：', expect.stringContaining('结果：')])
  await card.setProps({ enableNull: true })
  expect(shownRows(card)).toHaveLength(items.length - 1)
  expect(shownRows(card).slice(0, 4)).toEqual(['误差：0', '备注：-', '部门：-', '电话：-'])
})

it('folds its rows unless the header holds a state', async () => {
  const card = mount(DetailCard, { props: { contentItem: items } })
  await card.get('.fold').trigger('click')
  expect(shownRows(card)).toEqual([])
  expect(card.emitted('labelShrink')).toEqual([[true]])
  await card.setProps({ labelInfo: { title: '已完成', state: 32 } })
  expect(card.find('.fold').exists()).toBe(false)
  expect(shownRows(card)).toHaveLength(3)
  expect(card.get('.pub-status-label').attributes('style')).toContain('#4dbb33')
})

it('takes a tap as one on the card only where nothing else answers it', async () => {
  const onTapCard = vi.fn()
  const open = vi.fn()
  const contentItem: DisplayRow[] = [
    { title: '编号', content: 'A-17' },
    { title: '工单', content: 'WX1', click: open },
    { title: '电话', content: '138 0000', props: { showPhone: true } },
  ]
  const card = mount(DetailCard, { props: { contentItem, image: 'https://a/1.jpg', onTapCard } })
  await card.get('.link').trigger('click')
  expect(open).toHaveBeenCalledWith('WX1')
  await card.get('[aria-label="拨打电话"]').trigger('click')
  expect(dial).toHaveBeenCalledWith('138 0000')
  await card.get('.card-picture').trigger('click')
  expect(onTapCard).not.toHaveBeenCalled()
  await card.findAll('.row')[0]!.trigger('click')
  expect(onTapCard).toHaveBeenCalledOnce()
})

it('keeps what is typed into a row although the page does not hand it back', async () => {
  const row: DisplayRow = { title: '结果', type: 'countTextArea', content: '', props: { maxlength: 200 } }
  const card = mount(DetailCard, { props: { contentItem: [row] } })
  await card.get('textarea').setValue('已更换轴承')
  expect(card.emitted('textareaInput')).toEqual([['已更换轴承']])
  await card.setProps({ title: '维修结果' })
  expect(card.get('textarea').element.value).toBe('已更换轴承')
  expect(card.text()).toContain('5/200')
})
