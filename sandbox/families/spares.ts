import * as api from '@/common/api'
import { deviceStatusEnu } from '@/common/constant/device'
import { sparepartStatusEnu } from '@/common/constant/stock'
import type { Backend } from '../backend'
import { missing, paged } from '../envelope'
import type { User } from '../world'
import type { Spare, StockDocument } from '../world/stock'

/** The parts that the company keeps, and what comes into the store and leaves it. */
export function spares({ world, serve }: Backend) {
  const own = <T extends { tenantId: number }>(records: T[], user: User) =>
    records.filter(({ tenantId }) => tenantId === user.tenantId)

  const devicesFor = ({ fits, tenantId }: Spare) =>
    world.devices.filter(
      device =>
        fits &&
        device.deviceName.includes(fits) &&
        device.tenantId === tenantId &&
        device.state === deviceStatusEnu.enable,
    )

  /** What an order can draw on: parts for any device, and those for its own. */
  function offered(
    user: User,
    source: Spare['productSourcesType'],
    { productName = '', usageType, assetId }: Record<string, string | undefined>,
  ) {
    const fitsDevice = (spare: Spare) =>
      !spare.fits || !assetId || devicesFor(spare).some(device => String(device.assetId) === assetId)
    return own(world.spares, user).filter(
      spare =>
        spare.productSourcesType === source &&
        spare.state === sparepartStatusEnu.enable &&
        spare.productName.includes(productName) &&
        (!usageType || String(spare.usageType) === usageType) &&
        fitsDevice(spare),
    )
  }

  serve(api.getSparepartList, ({ user, sent }) => paged(offered(user, 0, { ...sent }), sent))
  serve(api.getErpList, ({ user, sent }) => {
    const found = offered(user, 1, { ...sent, productName: sent.erpProductName })
    return paged(
      found.map(({ id, productId, productName, productModel, stockNum }) => ({
        id,
        erpProductId: productId!,
        erpProductName: productName,
        erpProductModel: productModel,
        currentStock: String(stockNum),
      })),
      sent,
    )
  })

  const findSpare = (user: User, id: unknown) =>
    own(world.spares, user).find(spare => spare.id === Number(id)) ?? missing('备件')

  serve(api.getSparepartDetail, ({ user, sent }) => findSpare(user, sent.id))
  serve(api.getSupplyDeviceList, ({ user, sent }) => paged(devicesFor(findSpare(user, sent.id)), sent))

  const movements = [
    {
      kind: 'in',
      key: 'stockInId',
      num: 'stockInNum',
      detail: api.getSparepartStockInDetail,
      lines: api.getStockInSparepartList,
    },
    {
      kind: 'out',
      key: 'stockOutId',
      num: 'stockOutNum',
      detail: api.getSparepartStockOutDetail,
      lines: api.getStockOutSparepartList,
    },
  ] as const

  for (const { kind, key, num, detail, lines } of movements) {
    const find = (user: User, field: 'id' | typeof key, id: unknown) =>
      own(world.stockDocuments, user).find(
        (document: StockDocument) => document.kind === kind && document[field] === Number(id),
      ) ?? missing('单据')

    serve(detail, ({ user, sent }) => {
      const { lines: _, ...document } = find(user, 'id', sent.id)
      return document
    })
    serve(lines, ({ user, sent }) =>
      paged(
        find(user, key, sent.id)
          .lines.filter(({ spare }) => String(spare.productSourcesType) === sent.productSourcesType)
          .map(({ spare, num: moved }) => ({
            id: spare.id,
            productName: spare.productName,
            productNumber: spare.productNumber!,
            stockNum: spare.stockNum,
            [num]: moved,
          })),
        sent,
      ),
    )
  }
}
