import * as api from '@/common/api'
import type { Backend } from '../backend'
import { paged, refuse } from '../envelope'

/** What the company has built. */
export function products({ world, serve }: Backend) {
  serve(api.queryManufacturerAssets, ({ user, sent }) =>
    paged(
      world.products.filter(
        product => product.tenantId === user.tenantId && product.deviceName.includes(sent.searchName ?? ''),
      ),
      sent,
    ),
  )
  serve(
    api.getProductInfo,
    ({ sent }) => world.products.find(({ id }) => String(id) === sent.arg) ?? refuse('产品不存在'),
  )
}
