import { expect, it } from 'vitest'
import { startTestBackend } from '@/common/testBackend'
import { useLoginStore } from '@/store/modules/loginStore'
import { applySpareparts, getSpareparts, spareSources, stockOrders } from './sparepart'

it('lists the spares of both sources alike', async () => {
  startTestBackend({
    '/deviceProduct/query/page': { records: [{ id: 7, productName: '轴承', stockNum: 3 }] },
    '/product/queryPage': {
      records: [
        { id: 8, erpProductId: 9, erpProductName: '电缆', erpProductModel: 'BVR', currentStock: '12.7' },
      ],
    },
  })
  const [catalogue, erp] = await Promise.all(
    Object.values(spareSources).map(currentTab => getSpareparts({ currentTab })),
  )
  expect(catalogue!.records).toEqual([{ id: 7, productName: '轴承', stockNum: 3, productSourcesType: 0 }])
  expect(erp!.records[0]).toMatchObject({
    id: 8,
    productId: 9,
    productName: '电缆',
    productModel: 'BVR',
    stockNum: 12,
    productSourcesType: 1,
  })
})

it.each([
  ['6', 'POST /repair/api/repair/applyProduct'],
  [undefined, 'POST /repair/api/repair/applyProduct'],
  ['7', 'POST /repair/api/maintenance/applyProduct'],
  ['13', 'PUT /out-repair/api/company/outRepairOrder/applyProduct'],
])('applies for the spares of an order of type %s', async (type, line) => {
  const requests = startTestBackend({})
  const spare = { id: 7, productName: '轴承', productModel: '6205', stockNum: 3, count: 2 }
  await applySpareparts({ id: 1, type, spares: [spare] })
  expect(requests).toEqual([{ line, body: { id: 1, products: [{ ...spare, stockOutNum: 2 }] } }])
})

it('finds who decides on a stock-out order, and its lines by source', async () => {
  const requests = startTestBackend({
    '/detail/5': { id: 5, state: 11, stockOutId: 50 },
    '/selectBillModel/9/-1/5': { approveUser: [3], taskId: 't1' },
    '/product/page/50': { records: [{ id: 1, productName: '轴承', stockNum: 0, stockOutNum: 2 }] },
  })
  useLoginStore().userInfo = { userId: '3' }
  const order = await stockOrders.out.getDetail({ id: 5 })
  expect(order.labelInfo).toMatchObject({ title: '待审批' })
  expect(await stockOrders.out.getApprover(order)).toMatchObject({ isApproveman: true, pendingTaskId: 't1' })
  const [line] = await stockOrders.out.getLines(order, spareSources.erp)
  expect(line!.contentList.map(({ content }) => content)).toEqual(['轴承', undefined, 0, 2])
  expect(requests.at(-1)!.line).toContain('productSourcesType=1')
})
