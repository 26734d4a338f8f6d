import * as api from '@/common/api'
import { addDisplay, rows } from '../display'

/** What is known about those who registered, by the kind of registration. */
const promotedFields: Record<api.Id, Record<string, keyof api.PromotedUser>> = {
  1: { 联系方式: 'contactWay', 姓名: 'userName' },
  2: { 联系方式: 'contactWay', 企业名称: 'companyName' },
  3: { 联系方式: 'contactWay', 企业名称: 'companyName', 姓名: 'userName' },
}

export const getPromoteDetails = async (query: api.PromotedUserQuery) =>
  addDisplay(await api.getPromoteDetails(query), user => ({
    title: `注册时间:${user.createdTime ?? '-'}`,
    contentList: rows(
      Object.fromEntries(
        Object.entries(promotedFields[query.promoteTarget] ?? {}).map(([title, field]) => [
          title,
          user[field] || '-',
        ]),
      ),
    ),
  }))
