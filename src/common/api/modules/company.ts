import { storage } from '@/platform/storage'
import type { BoardResource } from '@/store/modules/authStore'
import { namedGet, type Id } from '../operation'

const tenantId = () => encodeURIComponent(storage.get<{ tenantId: Id }>('userInfo')?.tenantId ?? '')

/** The modules that the signed-in user's company has. */
export const getCompanyResource = namedGet<{ resourceId: Id }[]>(
  () => `/system-backstage/api/company/resource/${tenantId()}/query/list`,
)
/** What the company may see on its home page. */
export const getDashboardResource = namedGet<BoardResource[], { tenantId: Id }>(
  '/user/api/dashboard/resource/query/list',
)
export const getTenantDetail = namedGet<unknown, Id>('/organization/api/company/query/{arg}')
