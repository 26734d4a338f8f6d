/*
 * Answers the paged list of experts and a single one by id, compared as text, or reports it
 * missing.
 */
import * as api from '@/common/api'
import type { Backend } from '../backend'
import { missing, paged } from '../envelope'

/** The platform's experts. */
export function experts({ world, serve }: Backend) {
  serve(api.getExpertList, ({ sent }) => paged(world.experts, sent))
  serve(
    api.getExpertDetail,
    ({ sent }) => world.experts.find(({ id }) => String(id) === sent.arg) ?? missing('专家'),
  )
}
