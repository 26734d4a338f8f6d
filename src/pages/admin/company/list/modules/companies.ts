import type { Paging } from '@/common/api'
import { companyStateMap } from '@/common/constant'
import * as service from '@/common/service'
import { defineOrders } from '@/components/list/orderTable'
import { openPage } from '@/router'

const { formal, trial, individual } = service.companyKinds

/** `companyState`: the word `state` names the kind, as the tabs do. */
const filters = { searchName: '', companyState: '' as number | '', areaCode: '' }

export const companies = defineOrders({
  noun: '企业',
  tabs: [
    { name: '正式企业', state: formal },
    { name: '试用企业', state: trial },
    { name: '轻量企业', state: individual },
  ],
  filters,
  search: {
    placeholder: '请输入企业名称或联系人手机搜索',
    prop: 'searchName',
    groups: [{ title: '企业状态', prop: 'companyState', options: companyStateMap.options() }],
    fields: ['areaCode'],
  },
  countName: '数量',
  countUnit: '家',
  load: ({ state: type, companyState: state, ...query }: typeof filters & Paging & { state?: number }) =>
    service.getAdminCompanyList({ ...query, state, type }),
  card: company => ({
    title: company.title,
    lead: '企业名称',
    label: company.labelInfo,
    rows: company.contentList,
  }),
  open: ({ id, type }) => openPage('adminCompanyDetail', { id, type }),
})
