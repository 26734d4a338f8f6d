import { computed, reactive, watch } from 'vue'
import type * as api from '@/common/api'
import { taskItemResultEnu } from '@/common/constant'
import { debounce } from '@/common/utils'
import { dropDraft, loadDraft, saveDraft } from '@/platform/drafts'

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
  const restored = loadDraft<[api.Id, ItemInput][]>(draftKey).then(draft => {
    for (const [id, input] of draft ?? []) inputs.set(id, input)
  })

  const entered = computed(() => [...inputs].filter(([, input]) => JSON.stringify(input) !== untouched))
  watch(
    entered,
    debounce(() => (entered.value.length ? saveDraft(draftKey, entered.value) : dropDraft(draftKey)), 300),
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
