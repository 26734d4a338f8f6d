import { expect, it } from 'vitest'
import { startTestBackend } from '@/common/testBackend'
import { billOffer, billTip, contractTip, getOrderInfo, type BillViewer } from './bill'

const customer: BillViewer = { view: 'tamsel', isAfterSales: false, orderState: 704 }
const maker: BillViewer = { view: 'manufacturerTamsel', isAfterSales: true, orderState: 712 }
const bill = { type: 1, state: 1, totalPrice: '20000.00', hasAccount: true, isSpecialPerson: true }

const onAccount = '此账单采用账期方式进行结算，本次无需付款'
const makerPays = '设备质保期内，此单由设备厂家付款，您无需付款'

it.each<[string, Partial<typeof bill>, BillViewer, offer?: string, tip?: string]>([
  ['a customer pays before he accepts the work', {}, customer, 'pay'],
  ['he does not while it goes on', {}, { ...customer, orderState: 707 }],
  ['he goes on with a payment', { state: 4 }, customer, 'pay'],
  ['he never pays twice', { state: 2 }, customer],
  ['spares are paid at any time', { type: 3 }, { ...customer, orderState: 707 }, 'pay'],
  ['an operator only looks on', { type: 3 }, { ...customer, view: 'admin' }],
  ['so does whoever comes from a message', {}, { ...customer, view: undefined, orderState: 1 }],
  ['under warranty the maker pays', {}, { ...customer, isAfterSales: true }, undefined, makerPays],
  ['a maker settles on account up to 20,000 yuan', {}, maker, 'account', onAccount],
  ['a cent more needs a contract', { totalPrice: '20000.01' }, maker, 'contract', contractTip],
  ['without an account he pays', { hasAccount: false }, maker, 'pay'],
  ['not everybody at the maker may', { isSpecialPerson: false }, maker, undefined, onAccount],
  [
    'beyond warranty it is not his bill',
    {},
    { ...maker, isAfterSales: false },
    undefined,
    '设备已过质保期，此单由客户付款',
  ],
])('%s', (_, fields, viewer, offer, tip) => {
  expect(billOffer({ ...bill, ...fields }, viewer)).toBe(offer)
  expect(billTip({ ...bill, ...fields }, viewer)).toBe(tip)
})

it.each<[string, number, unknown, object[]]>([
  [
    'multiplies in whole cents',
    1,
    { billItem: [{ item: '工时', fee: '0.07', number: 3 }] },
    [{ name: '工时', amount: '0.21' }],
  ],
  [
    'shows the price of one piece of a spare',
    3,
    { billItem: [{ item: '轴承', model: '6205', fee: 18.5, number: 4 }] },
    [{ name: '轴承', model: '6205', number: 4, amount: 18.5 }],
  ],
  ['takes plain amounts by their names', 1, { 上门费: 200 }, [{ name: '上门费', amount: 200 }]],
])('%s', async (_, type, fees, items) => {
  startTestBackend({
    '/billInfo/7': { id: 7, state: '1', type, totalPrice: 1, otherFee: JSON.stringify(fees) },
  })
  expect(await getOrderInfo(7)).toMatchObject({ state: 1, items })
})
