import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import type { PlanMember } from '@/common/api'
import { storage } from '@/platform/storage'
import MemberCard from './MemberCard.vue'

it.each<[PlanMember, string[]]>([
  [{ total: 0, repUserType: ['2', 9] }, ['0.0分', '电气']],
  [{ total: 4.5, repUserType: [1, 2] }, ['4.5分', '机械,电气']],
  [{ total: 10, repUserType: [9] }, ['10分', '-']],
  [{ repUserType: undefined }, ['', '']],
])('shows score and trades of %j', (item, texts) => {
  storage.set('repUserTypes', [
    { id: 1, dicValue: '机械' },
    { id: 2, dicValue: '电气' },
  ])
  const card = mount(MemberCard, { props: { item } })
  const score = card.find('.score')
  expect([score.exists() ? score.text() : '', card.get('.types').text()]).toEqual(texts)
})
