import type * as api from '@/common/api'
import type { Backend } from '../backend'
import { paged, refuse } from '../envelope'

/** The platform's experts. */
export function experts({ world, get }: Backend) {
  get<typeof api.getExpertList>('getExpertList', ({ sent }) => paged(world.experts, sent))
  get<typeof api.getExpertDetail>(
    'getExpertDetail',
    ({ sent }) => world.experts.find(({ id }) => String(id) === sent.arg) ?? refuse('专家不存在'),
  )
}
