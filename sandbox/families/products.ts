import * as api from '@/common/api'
import type { Backend } from '../backend'
import { missing, paged } from '../envelope'
import { maySee } from '../world/users'

/** What the company has built. */
export function products({ world, serve }: Backend) {
  serve(api.queryManufacturerAssets, ({ user, sent }) =>
    paged(
      world.products
        .filter(product => maySee(user, product))
        .map(product => ({ ...product, companyName: product.equFactory, refCompanyName: product.organName }))
        .filter(one => `${one.deviceName} ${one.refCompanyName}`.includes(sent.searchName ?? '')),
      sent,
    ),
  )
  serve(
    api.getProductInfo,
    ({ sent }) => world.products.find(({ id }) => String(id) === sent.arg) ?? missing('产品'),
  )
}
