import { computed, reactive } from 'vue'
import type * as api from '@/common/api'
import { taskItemResultEnu } from '@/common/constant'
import { useDraft } from '@/components/form/useDraft'
import { usePageFiles } from '@/components/media/pageFiles'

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

/** The addresses of photo and video. */
export const filesOf = ({ imageList, videoUrl }: Pick<ItemInput, 'imageList' | 'videoUrl'>) => [
  ...imageList.map(({ url = '' }) => url),
  videoUrl,
]

const untouched = JSON.stringify(emptyInput())

/** What has been entered about the items of an execution, also before the phone closed the app. */
export function useInputs(draftKey: string) {
  const keepWithPage = usePageFiles()
  const inputs = reactive(new Map<api.Id, ItemInput>())
  const entered = computed(() => [...inputs].filter(([, input]) => JSON.stringify(input) !== untouched))
  const { restored } = useDraft<[api.Id, ItemInput][]>(
    draftKey,
    () => (entered.value.length ? entered.value : undefined),
    (draft = []) => {
      for (const [id, input] of draft) {
        inputs.set(id, input)
        filesOf(input).forEach(keepWithPage)
      }
    },
  )

  function inputOf(id: api.Id) {
    if (!inputs.has(id)) inputs.set(id, emptyInput())
    return inputs.get(id)!
  }

  return {
    restored,
    hasInput: computed(() => entered.value.length > 0),
    inputOf,
    /** Only what somebody has really entered. */
    enteredOn: (id: api.Id) => entered.value.find(([itemId]) => itemId === id)?.[1],
    forget: (id: api.Id) => inputs.delete(id),
  }
}
