import { computed, reactive } from 'vue'
import type { SparePart } from '@/common/api'
import { spareSources, type ChosenSpare, type SpareSource } from '@/common/service'

const { catalogue, erp } = spareSources

/** The spares chosen on a page, by their source: whatever the lists show meanwhile, they stay chosen. */
export function useChosenSpares() {
  const chosen = reactive<Record<SpareSource, ChosenSpare[]>>({ [catalogue]: [], [erp]: [] })
  const all = computed(() => [...chosen[catalogue], ...chosen[erp]])

  const find = (source: SpareSource, { id }: SparePart) =>
    chosen[source].find(spare => String(spare.id) === String(id))

  function setCount(source: SpareSource, spare: SparePart, count: number) {
    const others = chosen[source].filter(one => one !== find(source, spare))
    chosen[source] = [...others, { ...spare, count }]
      .filter(one => one.count > 0)
      .toSorted((one, other) => Number(other.id) - Number(one.id))
  }

  return {
    chosen,
    all,
    countOf: (source: SpareSource, spare: SparePart) => find(source, spare)?.count ?? 0,
    setCount,
  }
}
