import { computed, ref, shallowRef } from 'vue'
import { taskItemResultEnu, taskItemStatusEnu } from '@/common/constant'
import { text } from '@/common/text'
import { wait } from '@/common/utils'
import { useSubmit } from '@/components/form/useSubmit'
import { toast } from '@/runtime'
import type { Execution, ExecutionStep, ShownItem } from './executions'
import { useCollection } from './useCollection'
import { emptyInput, useInputs, type ItemInput } from './useInputs'

const { running, abnormal } = taskItemResultEnu

/** Of photo and video the highest rule is the strictest, of reason and remark the lowest. */
export const mediaRules = { required: 2 }
export const textRules = { required: 0, hidden: 2 }

/** The input that led to a stored result. */
function storedInput({ picList, videoList, resultState = running, annotation }: ShownItem): ItemInput {
  const isAbnormal = resultState === abnormal
  return {
    imageList: (picList ?? []).slice(0, 1).map(({ viewPath }) => ({ url: viewPath })),
    videoUrl: videoList?.[0]?.viewPath ?? '',
    resultState,
    failReason: (isAbnormal && annotation) || '',
    resultRemark: (!isAbnormal && annotation) || '',
  }
}

/** The first thing that an item still lacks. */
function findMissing(item: ShownItem, input: ItemInput) {
  const isAbnormal = input.resultState === abnormal
  const { upPicFlag, upVideoFlag, reasonRule, remarkRule } = item
  if (upPicFlag === mediaRules.required && !input.imageList.length) return text.pUploadImg
  if (upVideoFlag === mediaRules.required && !input.videoUrl) return text.pUploadVideo
  if (isAbnormal && reasonRule === textRules.required && !input.failReason.trim())
    return text.pInputAbnormalReason
  if (!isAbnormal && remarkRule === textRules.required && !input.resultRemark.trim())
    return text.pInputResultRemark
}

/**
 * Leads through the items of an execution, one at a time. What has been entered about an item stays until the item is
 * submitted, whatever else is shown in between, however often a submission fails and even when the phone closes the
 * app: `draftKey` names the execution then.
 */
export function useExecution(getExecution: () => Promise<Execution>, draftKey: string) {
  const execution = shallowRef<Execution>()
  const current = shallowRef<{ step: ExecutionStep; item: ShownItem }>()
  const input = ref(emptyInput())
  const hasFailed = ref(false)
  const { hasInput, inputOf, retain } = useInputs(draftKey)

  const steps = computed(() => execution.value?.steps ?? [])
  const openSteps = computed(() => steps.value.filter(({ resultState }) => resultState === running))
  const isCurrent = ({ id }: ExecutionStep) => id === current.value?.step.id
  const index = computed(() => steps.value.findIndex(isCurrent))
  const isOpen = computed(
    () => openSteps.value.some(isCurrent) && current.value?.item.itemState === taskItemStatusEnu.running,
  )
  const collection = useCollection(() => (execution.value?.hasCollection ? current.value?.item : undefined))

  let latestShow = 0

  async function show(step: ExecutionStep) {
    const thisShow = ++latestShow
    const item = await step.getItem()
    if (thisShow !== latestShow) return
    current.value = { step, item }
    input.value = isOpen.value ? inputOf(step.id) : storedInput(item)
    const { resultState = running } = item
    // A colleague has done it since the list was loaded.
    if (step.resultState === running && resultState !== running) execution.value = await getExecution()
  }

  /** Shows the first open item, but stays at the current one as long as that is open or no other is. */
  async function load() {
    execution.value = await getExecution()
    await retain(openSteps.value.map(({ id }) => id))
    const next = openSteps.value.find(isCurrent) ?? openSteps.value[0]
    if (next) await show(next)
    else if (!current.value && steps.value[0]) await show(steps.value[0])
  }

  /** Loads where nothing on screen is of use any more. */
  async function start() {
    hasFailed.value = false
    try {
      await load()
    } catch (error) {
      console.error(error)
      current.value = undefined
      hasFailed.value = true
    }
  }

  async function move(distance: number) {
    const step = steps.value[index.value + distance]
    // The request layer tells of a failure, and the page stays where it is.
    if (step) await show(step).catch(console.error)
  }

  async function send({ step }: { step: ExecutionStep }) {
    const { failReason, resultRemark, ...found } = input.value
    const annotation = found.resultState === abnormal ? failReason : resultRemark
    await step.submit({ ...found, annotation }, openSteps.value.length === 1)
  }

  const { submit } = useSubmit(async () => {
    const missing = findMissing(current.value!.item, input.value) ?? collection.findMissing()
    if (missing) return toast(missing)
    try {
      await send(current.value!)
    } catch (error) {
      // A colleague may have been quicker.
      await load().catch(console.error)
      throw error
    }
    toast('提交成功')
    await start()
    // The second tap of a double tap must not submit the item that has followed.
    await wait(500)
  })

  return {
    execution,
    steps,
    openSteps,
    current,
    index,
    isOpen,
    input,
    hasInput,
    collection,
    hasFailed,
    start,
    move,
    submit,
  }
}
