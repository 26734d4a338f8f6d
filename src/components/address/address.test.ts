/*
 * Drives both address books, the place chooser and readRegion against a test backend, with
 * permission, position and geocoding mocked. Most tests go through open, which serves a list,
 * mounts a component on a made-up page and hands back tap and field to act as a person does, and
 * sent to read the requests that came of it. Tests change the list array while a form is open to
 * play a colleague or a finished save, and rely on the next query answering with it as it then
 * stands. Promises that a test resolves itself decide the order in which late answers arrive.
 */
import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { nextTick, type Component } from 'vue'
import { refusal, startTestBackend } from '@/common/testBackend'
import { getLocation } from '@/platform/location'
import { describeLocation, geocode, searchPlaces, type Geocode } from '@/platform/places'
import { feedback, pageKey } from '@/runtime'
import RegionPicker from '@/components/field/RegionPicker.vue'
import { useCartStore } from '@/store/modules/cartStore'
import AddressPop from './AddressPop.vue'
import AddrPop from './AddrPop.vue'
import PlaceChooser from './PlaceChooser.vue'
import SelectAddress from './SelectAddress.vue'
import { readRegion } from './useAddressPlace'

// Location counts as enabled throughout, so readPosition goes on to the mocked getLocation, and a
// test only has to choose what that answers.
vi.mock('@/platform/permission', () => ({ isLocationEnabled: async () => true }))
vi.mock('@/platform/location', () => ({ getLocation: vi.fn() }))
vi.mock('@/platform/places', () => ({
  geocode: vi.fn(),
  describeLocation: vi.fn(),
  searchPlaces: vi.fn(),
}))

// Without this, views of earlier tests would stay mounted and go on reacting to state that later
// tests share with them.
enableAutoUnmount(afterEach)

const wujin = { province: '江苏省', city: '常州市', district: '武进区', adcode: '320412' }

// The reset also drops the calls counted so far: one test expects that getLocation was not called
// at all, which calls of an earlier test would spoil.
beforeEach(() => {
  vi.mocked(getLocation).mockReset().mockResolvedValue({ longitude: 120.1, latitude: 31.2 })
  vi.mocked(describeLocation).mockResolvedValue({ address: '常州市澄湖路18号', region: wujin })
})

/**
 * The street carries the id, so that two addresses differ in what they show. No form item edits
 * the remark; it is there to prove that an edit sends back fields which the form doesn't know.
 */
const createAddress = (destinationId: number, isDefault = 0) => ({
  destinationId,
  companyName: '砺岚机械',
  consignee: '周启衡',
  contactValue: '13800000001',
  code: '320412',
  name: '江苏省-常州市-武进区',
  province: '江苏省',
  city: '常州市',
  county: '武进区',
  customName: `澄湖路${destinationId}号`,
  isDefault,
  remark: '由后端给出',
})

function mountBook(book: Component, { props = {}, kept = {} } = {}) {
  // Stands in for the page that a component injects by pageKey. What is put into kept outlives the
  // component, so a second mount with the same object acts as a reload.
  const page = { page: { hooks: { show: new Set(), hide: new Set() }, kept }, scroller: () => undefined }
  const view = mount(book, {
    props: { show: true, ...props },
    global: { provide: { [pageKey as symbol]: page } },
  })
  return { view, page }
}

/** Opens an address book over the backend's list. */
async function open(book: Component, list: object[], { answers = {}, props = {}, kept = {} } = {}) {
  const requests = startTestBackend({ 'query/list': list, ...answers })
  const { view, page } = mountBook(book, { props, kept })
  await flushPromises()
  // Finds a button by its text or its label. The index counts the buttons of that name in document
  // order, and -1 takes the last, such as the closing button of the popup opened last. If no
  // button has the name, the call throws.
  const tap = async (name: string, index = 0) => {
    const buttons = view.findAll('button')
    const named = buttons.filter(button => [button.text(), button.attributes('aria-label')].includes(name))
    const button = named.at(index)!
    // Right after a tap a button takes no other.
    if (button.classes('resting')) await vi.waitFor(() => expect(button.classes('resting')).toBe(false))
    await button.trigger('click')
    await flushPromises()
  }
  const field = (label: string) => view.get<HTMLInputElement>(`input[aria-label=${label}]`)
  // Filters the requests made up to now, so it has to be called again after each further step.
  const sent = (method: string) => requests.filter(({ line }) => line.startsWith(method))
  return { view, tap, field, sent, page: page.page }
}

/**
 * Answers the latest question through the shared feedback state, where showModal leaves it, as the
 * mounted view has no button for it.
 */
async function confirm() {
  feedback.modals.at(-1)!.answer({ confirm: true, value: '' })
  await flushPromises()
}

// A level that is no string, such as [], takes the one above: the second row repeats 北京市 twice,
// and 1101 is padded to 110100. Without any code the 11 that readRegion falls back on becomes
// 110000.
it.each<[Geocode, string, string]>([
  [wujin, '320412', '江苏省-常州市-武进区'],
  [{ province: '北京市', city: [], district: [], adcode: '1101' }, '110100', '北京市-北京市-北京市'],
  [{ country: '中国', province: [] }, '110000', '中国-中国-中国'],
])('reads the region of %o', (found, code, name) => {
  expect(readRegion(found)).toMatchObject({ code, name })
})

it('starts a new address where the phone is, and uses it once it is saved', async () => {
  // The empty list makes the new address the first one, which is why isDefault is expected to be 1
  // though nobody touches the switch.
  const list: object[] = []
  const { view, tap, field, sent } = await open(AddressPop, list, { answers: { destination: null } })
  await tap('新建报修地址')
  await field('公司名称').setValue('砺岚机械')
  await field('联系人').setValue('周启衡')
  await field('联系电话').setValue('13800000001')
  // The backend answers the POST with null, so the id 7 can only reach the change event through
  // the list that is asked for after saving. The address therefore has to be in the list before
  // the tap.
  list.push(createAddress(7))
  await tap('保存并使用')
  expect(sent('POST')[0]!.body).toMatchObject({
    customName: '常州市澄湖路18号',
    companyPosition: '120.1,31.2',
    code: '320412',
    isDefault: 1,
  })
  expect(view.emitted('change')).toEqual([[createAddress(7)]])
})

it('begins a new address once it is known whether it is the first', async () => {
  startTestBackend({ 'query/list': [] })
  const { view } = mountBook(AddressPop)
  // One tick renders the book but leaves the list unanswered. Were the button usable by then, a
  // new address could not know whether to become the default one.
  await nextTick()
  const isGrey = () => view.get<HTMLButtonElement>('.bar button').element.disabled
  expect(isGrey()).toBe(true)
  await flushPromises()
  expect(isGrey()).toBe(false)
})

it('leaves an address that is being edited where it is, and hands back what was saved', async () => {
  const { view, tap, field, sent } = await open(AddressPop, [createAddress(1, 1), createAddress(2)])
  await tap('编辑')
  await field('联系人').setValue('麦冬青')
  await tap('保存并使用')
  const saved = { ...createAddress(1, 1), consignee: '麦冬青' }
  // An address that exists already waits for no place; looking for the phone would risk moving it.
  expect(getLocation).not.toHaveBeenCalled()
  expect(sent('PUT')[0]!.body).toEqual(saved)
  expect(view.emitted('change')).toEqual([[saved]])
})

// Saving is refused, so the form is closed with its entry unsaved. An edit then begins again from
// the list and shows 周启衡, whereas a new address is kept as a draft and still shows 麦冬青.
it.each([
  ['编辑', '周启衡'],
  ['新建报修地址', '麦冬青'],
])('shows after %s, closed without saving, %s', async (name, shown) => {
  const { tap, field } = await open(AddressPop, [createAddress(1)], { answers: { destination: refusal } })
  await tap(name)
  await field('联系人').setValue('麦冬青')
  await tap('保存并使用')
  await tap('关闭', -1)
  await tap(name)
  expect(field('联系人').element.value).toBe(shown)
})

it('asks the phone again where it is for each new address, and keeps what the person has entered', async () => {
  const { tap, field, sent } = await open(AddressPop, [createAddress(1)], { answers: { destination: null } })
  await tap('新建报修地址')
  await field('联系人').setValue('麦冬青')
  await tap('关闭', -1)
  // Holds for the second opening only; the first one got 120.1,31.2 from beforeEach. As the person
  // has not changed that place, it must give way to the new one, while the name he typed stays.
  vi.mocked(getLocation).mockResolvedValueOnce({ longitude: 118.8, latitude: 32 })
  await tap('新建报修地址')
  await field('公司名称').setValue('砺岚机械')
  await field('联系电话').setValue('13800000001')
  await tap('保存并使用')
  expect(sent('POST')[0]!.body).toMatchObject({ consignee: '麦冬青', companyPosition: '118.8,32' })
})

it('leaves what a colleague has corrected in the address meanwhile', async () => {
  const list = [createAddress(1)]
  const { tap, field, sent } = await open(AddressPop, list)
  await tap('编辑')
  await field('联系人').setValue('麦冬青')
  // The list changes while the form is open. Only the name was edited here, so the PUT must carry
  // the colleague's phone number along with it instead of the number that the form was opened
  // with.
  list[0] = { ...createAddress(1), contactValue: '13800000009' }
  await tap('保存并使用')
  expect(sent('PUT')[0]!.body).toEqual({ ...list[0], consignee: '麦冬青' })
})

it('sends no street with the region that a colleague has chosen for another one', async () => {
  const list = [createAddress(1)]
  const { view, tap, sent } = await open(AddressPop, list)
  await tap('编辑')
  // The place lies in the region that the address had from the start, so code 320412 alone looks
  // like no change. It must be sent with the new street all the same, or 望江路6号 would end up with
  // the colleague's 110105.
  vi.mocked(geocode).mockResolvedValue(wujin)
  const place = { name: '东门', address: '望江路6号', longitude: 1, latitude: 2 }
  view.getComponent(SelectAddress).vm.$emit('select', place)
  list[0] = { ...createAddress(1), name: '北京市-北京市-朝阳区', code: '110105', customName: '建国路1号' }
  await tap('保存并使用')
  expect(sent('PUT')[0]!.body).toMatchObject({ customName: '望江路6号', code: '320412' })
})

it('gives a new address the region of its place, though somebody looks at another one meanwhile', async () => {
  const { view, tap, field, sent } = await open(AddressPop, [createAddress(1)], {
    answers: { destination: null },
  })
  await tap('新建报修地址')
  await field('公司名称').setValue('砺岚机械')
  await field('联系人').setValue('麦冬青')
  await field('联系电话').setValue('13800000001')
  // The promise hands out its resolver, so that the region can arrive after the form has been
  // closed and another address opened.
  let answer!: (region: Geocode) => void
  vi.mocked(geocode).mockReturnValue(new Promise(resolve => (answer = resolve)))
  const place = { name: '东门', address: '建国路1号', longitude: 1, latitude: 2 }
  view.getComponent(SelectAddress).vm.$emit('select', place)
  await flushPromises()
  await tap('关闭', -1)
  await tap('编辑')
  // The region goes to whichever address has the position 1,2. The one now being edited has none
  // and stays as it is; the new address, begun and left, gets 110105.
  answer({ province: '北京市', city: [], district: '朝阳区', adcode: '110105' })
  await flushPromises()
  expect(view.text()).not.toContain('朝阳区')
  await tap('关闭', -1)
  await tap('新建报修地址')
  await tap('保存并使用')
  expect(sent('POST')[0]!.body).toMatchObject({ customName: '建国路1号', code: '110105' })
})

it('keeps a new address through a reload, and through a look at another one, until it is saved', async () => {
  const first = await open(AddressPop, [createAddress(1)])
  await first.tap('新建报修地址')
  await first.field('联系人').setValue('麦冬青')
  // The draft reaches the page's kept data some time after the typing, hence the wait before the
  // second mount takes that data over.
  await vi.waitFor(() => expect(JSON.stringify(first.page.kept)).toContain('麦冬青'))

  const { tap, field, page } = await open(AddressPop, [createAddress(1)], {
    answers: { destination: null },
    kept: first.page.kept,
  })
  await tap('编辑')
  expect(field('联系人').element.value).toBe('周启衡')
  await tap('新建报修地址')
  expect(field('联系人').element.value).toBe('麦冬青')
  await field('公司名称').setValue('砺岚机械')
  await field('联系电话').setValue('13800000001')
  await tap('保存并使用')
  // Once saved, the draft has to go, or the next new address would begin with the entries of this
  // one.
  await vi.waitFor(() => expect(JSON.stringify(page.kept)).not.toContain('麦冬青'))
})

it('shows whether a new address has arrived whose answer got lost', async () => {
  const list = [createAddress(1)]
  // Fetch rejects with a TypeError when the connection fails, which leaves open whether the
  // request got through. Here it did: the address is in the list before the tap, and only asking
  // for the list again can show the second card.
  const answers = { destination: new TypeError('Failed to fetch') }
  const { view, tap, field } = await open(AddressPop, list, { answers })
  await tap('新建报修地址')
  await field('公司名称').setValue('砺岚机械')
  await field('联系人').setValue('麦冬青')
  await field('联系电话').setValue('13800000001')
  list.push({ ...createAddress(2), consignee: '麦冬青' })
  await tap('保存并使用')
  await vi.waitFor(() => expect(view.findAll('.address-card')).toHaveLength(2))
})

it('takes no late answer in place of what the person has done meanwhile', async () => {
  let answer!: (region: Geocode) => void
  vi.mocked(geocode).mockImplementation(() => new Promise(resolve => (answer = resolve)))
  const { view, tap, sent } = await open(AddressPop, [createAddress(1), createAddress(2)])
  await tap('编辑')
  view
    .getComponent(SelectAddress)
    .vm.$emit('select', { name: '东门', address: '苏州', longitude: 1, latitude: 2 })
  const [province, city, area] = [
    { label: '北京市', value: '110000' },
    { label: '北京市', value: '110100' },
    { label: '朝阳区', value: '110105' },
  ]
  // Choosing by hand clears latestPlace, so the answer for 苏州 that follows is dropped: the street
  // stays 苏州, but the code is 110105 and not 320500.
  view.getComponent(RegionPicker).vm.$emit('change', { province, city, area })
  answer({ province: '江苏省', city: '苏州市', adcode: '320500' })
  await tap('保存并使用')
  expect(sent('PUT')[0]!.body).toMatchObject({ customName: '苏州', code: '110105' })

  // The list was asked for before the address was deleted, and comes after that.
  const lists: ((answer: Response) => void)[] = []
  // The test backend goes on answering everything but the list queries, which stay open until the
  // test resolves them.
  const { fetch } = globalThis
  vi.stubGlobal('fetch', (url: string, init: RequestInit) =>
    String(url).includes('query/list') ? new Promise(resolve => lists.push(resolve)) : fetch(url, init),
  )
  // Showing the book again makes the first of the open queries; deleting makes the second.
  await view.setProps({ show: false })
  await view.setProps({ show: true })
  await tap('删除')
  await confirm()
  const give = (list: object[]) => Response.json({ code: '000000', data: list })
  // The answers come in reverse order. The older one still contains the deleted address 1 and must
  // not bring it back.
  lists[1]!(give([createAddress(2)]))
  await flushPromises()
  lists[0]!(give([createAddress(1), createAddress(2)]))
  await flushPromises()
  expect(view.findAll('li .address')).toHaveLength(1)
})

it('gives an address the region of the place that was chosen last', async () => {
  const answers: ((region: Geocode) => void)[] = []
  vi.mocked(geocode).mockImplementation(() => new Promise(resolve => answers.push(resolve)))
  const { view, tap, sent } = await open(AddressPop, [createAddress(1)])
  await tap('编辑')
  // Both places share the position 1,2, so the position can't tell their answers apart; findRegion
  // has to compare the place itself with the latest one.
  const place = { name: '东门', longitude: 1, latitude: 2 }
  const choose = (address: string) =>
    view.getComponent(SelectAddress).vm.$emit('select', { ...place, address })
  choose('苏州')
  choose('北京')
  await tap('保存并使用')
  // Saving waits for the region by whenFound. Sent at once, the address would pair the street in
  // 北京 with its former region.
  expect(sent('PUT')).toEqual([])
  answers[1]!({ province: '北京市', district: '朝阳区', adcode: '110105' })
  answers[0]!({ province: '江苏省', city: '苏州市', adcode: '320500' })
  await flushPromises()
  expect(sent('PUT')[0]!.body).toMatchObject({ customName: '北京', companyPosition: '1,2', code: '110105' })
})

// Twenty is the limit of repairAddresses, so the twenty-first is turned down before its form
// opens.
it('holds twenty repair addresses', async () => {
  const list = Array.from({ length: 20 }, (_, index) => createAddress(index))
  const { view, tap } = await open(AddressPop, list)
  await tap('新建报修地址')
  expect(feedback.toast?.text).toBe('最多添加20个地址')
  expect(view.text()).not.toContain('保存并使用')
})

it.each([
  [1, [[{}]]],
  [2, undefined],
])('after deleting address %i of the chosen 1 reports %o', async (id, reported) => {
  const addresses = [createAddress(1), createAddress(2)]
  // The chosen id is given as text while the addresses have numbers, so the two must match across
  // types. Deleting the chosen one reports an empty address; deleting another reports nothing.
  const { view, tap, sent } = await open(AddressPop, addresses, { props: { selectedId: '1' } })
  await tap('删除', id - 1)
  expect(sent('DELETE')).toEqual([])
  await confirm()
  expect(sent('DELETE')[0]!.line).toContain(`/destination/${id}`)
  expect(view.emitted('change')).toEqual(reported)
})

it('keeps the chosen shipping address of the whole mall in step', async () => {
  const { view, tap, field } = await open(AddrPop, [createAddress(1), createAddress(2)])
  const cart = useCartStore()
  const cards = () => view.findAll('.address')
  await cards()[0]!.trigger('click')
  // The second tap chooses what is chosen already and must not be reported again, so the count
  // stays at 1 until the edit makes it 2.
  await cards()[0]!.trigger('click')
  expect(view.emitted('change')).toHaveLength(1)

  await tap('编辑')
  await field('收货人').setValue('麦冬青')
  await tap('确定')
  expect(cart.receiptInfo).toMatchObject({ destinationId: 1, consignee: '麦冬青' })
  expect(view.emitted('change')).toHaveLength(2)

  // Address 2 isn't the chosen one, so the cart keeps address 1; only deleting that one empties
  // the choice.
  await tap('删除', 1)
  await confirm()
  expect(cart.receiptInfo).toMatchObject({ destinationId: 1 })
  await tap('删除', 0)
  await confirm()
  expect(cart.receiptInfo).toEqual({})
})

it('leaves the places alone that somebody has searched for while the phone was still looking for itself', async () => {
  let locate!: (position: Awaited<ReturnType<typeof getLocation>>) => void
  vi.mocked(getLocation).mockReturnValue(new Promise(resolve => (locate = resolve)))
  const place = { name: '澄湖路站', address: '常州市澄湖路', longitude: 120.1, latitude: 31.2 }
  vi.mocked(searchPlaces).mockResolvedValue([place])
  const { view } = await open(PlaceChooser, [])
  await view.get('input').setValue('澄湖路')
  await vi.waitFor(() => expect(view.text()).toContain(place.name))
  // The position arrives after the search has shown its result. A second call of searchPlaces
  // would replace what the person looked for with the places around him.
  locate(place)
  await flushPromises()
  expect(searchPlaces).toHaveBeenCalledOnce()
})
