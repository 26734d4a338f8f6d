import { storage } from '@/platform/storage'
import type { BoardResource } from '@/store/modules/authStore'
import { namedGet, type Id } from '../operation'

/** The modules that the signed-in user's company has. */
export const getCompanyResource = namedGet<{ resourceId: number }[]>(
  '/system-backstage/api/company/resource/{id}/query/list',
  { fill: () => ({ id: storage.get<{ tenantId: Id }>('userInfo')?.tenantId }) },
)
/** What the company may see on its home page. */
export const getDashboardResource = namedGet<BoardResource[], { tenantId: Id }>(
  '/user/api/dashboard/resource/query/list',
)
export const getTenantDetail = namedGet<unknown, Id>('/organization/api/company/query/{arg}')
