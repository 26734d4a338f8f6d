import { mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { rows, type DisplayRow } from '@/common/service'
import { feedback } from '@/runtime'
import DetailCard from './DetailCard.vue'

const dial = vi.hoisted(() => vi.fn())
vi.mock('@/platform/dial', () => ({ dial }))

const shownRows = (card: ReturnType<typeof mount>) => card.findAll('.row').map(row => row.text())

it('draws the rows that have something to show, and with `enableNull` the others too', async () => {
  const record = rows({
    误差: 0,
    备注: '',
    部门: null,
    隐藏: { content: '有', show: undefined },
    照片: { type: 'image', content: [null, '', { viewPath: '' }] },
    验收人: { type: 'phone', content: [{ name: '', phone: null }] },
  })
  const card = mount(DetailCard, { props: { rows: record } })
  expect(shownRows(card)).toEqual(['误差：0'])
  await card.setProps({ enableNull: true })
  expect(shownRows(card)).toEqual(['误差：0', '备注：-', '部门：-', '照片：-', '验收人：-'])
})

it.each([
  ['one address', 'https://a/1.jpg', 1],
  ['one file', { archivePath: 'https://a/1.jpg' }, 1],
  ['a list with gaps', ['https://a/1.jpg', null, { viewPath: 'https://a/2.mp4', type: 'video' }], 2],
  ['a dash', '-', 0],
])('shows %s for a list of pictures', (_, content, count) => {
  const row = { title: '图片', type: 'image', content: content as string } as const
  const card = mount(DetailCard, { props: { rows: [row], image: content } })
  expect(card.findAll('.pub-img button')).toHaveLength(count)
  expect(card.find('.pub-imgs').exists()).toBe(true)
})

it('folds what the page adds together with the rows', async () => {
  const card = mount(DetailCard, {
    props: { title: '巡检项目', foldable: true },
    slots: { default: '<p>主轴</p>' },
    attachTo: document.body,
  })
  await card.get('.fold-toggle').trigger('click')
  expect(card.get('p').isVisible()).toBe(false)
  expect(card.emitted('update:folded')).toEqual([[true]])
  card.unmount()
})

it('can be folded where it has rows and no state, and leads nowhere', async () => {
  const props = { title: '设备信息', rows: rows({ 设备名称: '龙门加工中心' }) }
  const hasToggle = (more: object) =>
    mount(DetailCard, { props: { ...props, ...more } })
      .find('.fold-toggle')
      .exists()
  const state = { label: { title: '待审批', tone: 'blue' as const } }
  expect([{}, state, { rows: [] }, { foldable: false }, { onTapCard() {} }].map(hasToggle)).toEqual([
    true,
    ...Array<boolean>(4).fill(false),
  ])
})

it('folds the rows of a long record, counting only those that show', async () => {
  const record: DisplayRow[] = [1, 2, 3, 4].map(content => ({ title: `行${content}`, content }))
  const card = mount(DetailCard, { props: { rows: [{ title: '空' }, ...record], foldAfter: 4 } })
  expect(card.find('.fold-toggle').exists()).toBe(false)
  await card.setProps({ foldAfter: 3 })
  expect(shownRows(card)).toHaveLength(3)
  await card.get('.fold-toggle').trigger('click')
  expect(shownRows(card)).toHaveLength(4)
})

it('takes a tap as one on the card only where nothing else answers it', async () => {
  const onTapCard = vi.fn()
  const open = vi.fn()
  const record = rows({
    编号: 'A-17',
    工单: { content: 'WX1', click: open },
    电话: { type: 'phone', content: '138 0000' },
    联系人: { type: 'phone', content: [{ name: '李工', phone: '' }] },
  })
  const card = mount(DetailCard, {
    props: { rows: record, image: 'https://a/1.jpg', onTapCard },
    slots: { default: '<button class="start">开始执行</button>' },
  })
  const [call, callNobody] = card.findAll('.call-button')
  await call!.trigger('click')
  expect(dial).toHaveBeenCalledWith('138 0000')
  await callNobody!.trigger('click')
  expect(feedback.toast?.text).toBe('获取手机号失败！')
  for (const button of ['.link', '.pub-imgs', '.start']) await card.get(button).trigger('click')
  expect(open).toHaveBeenCalledOnce()
  expect(onTapCard).not.toHaveBeenCalled()
  await card.get('dd').trigger('click')
  expect(onTapCard).toHaveBeenCalledOnce()
})

it('lets the row stand out that tells the card from its neighbours', async () => {
  const record = rows({ 故障描述: '漏油', 设备名称: '龙门加工中心' })
  const card = mount(DetailCard, { props: { title: 'WX261223010', lead: '设备名称', rows: record } })
  expect(shownRows(card)).toEqual(['设备名称：龙门加工中心', '故障描述：漏油'])
  expect(card.classes('quiet')).toBe(true)
  await card.setProps({
    lead: ['订单编号', '故障描述'],
    rows: [{ title: '订单编号', content: 7, show: false }, ...record],
  })
  expect(shownRows(card)[0]).toBe('故障描述：漏油')
  // Without it the title is all that names the record.
  await card.setProps({ lead: '设备名称', rows: rows({ 故障描述: '漏油', 设备名称: '' }) })
  expect(card.classes('quiet')).toBe(false)
})
