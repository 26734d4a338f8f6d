import type * as api from '@/common/api'
import type { Backend } from '../backend'
import { paged, refuse } from '../envelope'

/** What the company has built. */
export function products({ world, get }: Backend) {
  get<typeof api.queryManufacturerAssets>('/device/api/manufacturerAsset/query/page', ({ user, sent }) =>
    paged(
      world.products.filter(
        product => product.tenantId === user.tenantId && product.deviceName.includes(sent.searchName ?? ''),
      ),
      sent,
    ),
  )
  get<typeof api.getProductInfo>(
    '/device/api/manufacturerAsset/query/{arg}',
    ({ sent }) => world.products.find(({ id }) => String(id) === sent.arg) ?? refuse('产品不存在'),
  )
}
