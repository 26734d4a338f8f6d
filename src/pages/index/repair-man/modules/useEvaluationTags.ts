import { computed } from 'vue'
import * as api from '@/common/api'
import { usePageData } from '@/components/list/usePageData'

/** How often customers have said the same about a repairman: "准时(12)". */
export function useEvaluationTags(userId: api.Id) {
  const score = usePageData(() => api.repairerHomePageScoreCount({ userId }))
  return computed(() => (score.data?.tags ?? []).map(({ dicName, count }) => `${dicName}(${count})`))
}
