import { computed, shallowRef } from 'vue'
import * as api from '@/common/api'

/** How often customers have said the same about a repairman: "准时(12)". */
export function useEvaluationTags(userId: api.Id) {
  const counts = shallowRef<{ dicName: string; count: number }[]>([])
  api
    .repairerHomePageScoreCount({ userId })
    .then(answer => (counts.value = answer?.tags ?? []))
    // The request layer has said so; the evaluations themselves show without the counts.
    .catch(() => {})
  return computed(() => counts.value.map(({ dicName, count }) => `${dicName}(${count})`))
}
