import * as api from '@/common/api'
import { displayed } from '../display'
import { withoutSpinner } from '../operation'

/* Colleagues are chosen by the same fields as repairmen. */

export const getUserList = withoutSpinner(
  displayed(api.getUserList, ({ userId, nickname, realName }) => ({
    repUserId: userId,
    repUserName: nickname || realName || '',
  })),
)

export const getOrganUserList = withoutSpinner(
  displayed(api.getOrganUserList, ({ userId, nickname = '' }) => ({
    repUserId: userId,
    repUserName: nickname,
  })),
)
