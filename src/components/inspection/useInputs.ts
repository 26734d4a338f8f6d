import { computed, reactive } from 'vue'
import type * as api from '@/common/api'
import { taskItemResultEnu } from '@/common/constant'
import { useDraft } from '@/components/form/useDraft'

/** What the worker has entered about an item. */
export interface ItemInput {
  imageList: api.LocalFile[]
  videoUrl: string
  resultState: number
  failReason: string
  resultRemark: string
}

export const emptyInput = (): ItemInput => ({
  imageList: [],
  videoUrl: '',
  resultState: taskItemResultEnu.normal,
  failReason: '',
  resultRemark: '',
})

const untouched = JSON.stringify(emptyInput())

/** What has been entered about the items of an execution, also before the phone closed the app. */
export function useInputs(draftKey: string) {
  const inputs = reactive(new Map<api.Id, ItemInput>())
  const entered = computed(() => [...inputs].filter(([, input]) => JSON.stringify(input) !== untouched))
  const { restored } = useDraft<[api.Id, ItemInput][]>(
    draftKey,
    () => (entered.value.length ? entered.value : undefined),
    (draft = []) => draft.forEach(([id, input]) => inputs.set(id, input)),
  )

  function inputOf(id: api.Id) {
    if (!inputs.has(id)) inputs.set(id, emptyInput())
    return inputs.get(id)!
  }

  /** Forgets the items that are done. */
  async function retain(ids: api.Id[]) {
    await restored
    for (const id of inputs.keys()) if (!ids.includes(id)) inputs.delete(id)
  }

  return { hasInput: computed(() => entered.value.length > 0), inputOf, retain }
}
