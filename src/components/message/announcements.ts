import * as api from '@/common/api'
import type { Id } from '@/common/api'
import { openPage } from '@/router'

/** Where each of the two systems has its announcements. */
export const announcements = {
  company: {
    getList: api.getNtcList,
    getDetail: api.getNtcDetail,
    open: (id: Id = '') => openPage('/pages/notice/notice-detail', { id }),
    openAll: () => openPage('/pages/notice/notice-list'),
  },
  admin: {
    getList: api.getAdminNoticeList,
    getDetail: api.getAdminNoticeDetail,
    open: (id: Id = '') => openPage('/pages/admin/notice/notice-detail', { id }),
    openAll: () => openPage('/pages/admin/notice/notice-list'),
  },
}
