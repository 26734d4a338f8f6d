import * as api from '@/common/api'
import type { Backend } from '../backend'
import { paged, refuse } from '../envelope'

/** What the company has built. */
export function products({ world, serve }: Backend) {
  serve(api.queryManufacturerAssets, ({ user, sent }) =>
    paged(
      world.products
        .filter(({ tenantId }) => user.system === 'admin' || tenantId === user.tenantId)
        .map(product => ({ ...product, companyName: product.equFactory, refCompanyName: product.organName }))
        .filter(one => `${one.deviceName} ${one.refCompanyName}`.includes(sent.searchName ?? '')),
      sent,
    ),
  )
  serve(
    api.getProductInfo,
    ({ sent }) => world.products.find(({ id }) => String(id) === sent.arg) ?? refuse('产品不存在'),
  )
}
