import { defineStates } from './defineStates'

export const companyStateMap = defineStates({
  enable: { code: 13, title: '启用', tone: 'blue' },
  disable: { code: 14, title: '停用', tone: 'silver' },
  expired: { code: 16, title: '已过期', tone: 'red' },
})
