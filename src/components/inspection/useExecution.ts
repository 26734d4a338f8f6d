import { computed, ref, shallowRef } from 'vue'
import { ApiError } from '@/common/api'
import { taskItemResultEnu, taskItemStatusEnu } from '@/common/constant'
import { text } from '@/common/text'
import { awaitSources } from '@/components/form/formContext'
import { useTask } from '@/components/form/useTask'
import { awaitUploads } from '@/components/media/awaitUploads'
import { settle, toast } from '@/runtime'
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

type Field = keyof ItemInput | 'collection'

/** What an item still lacks, and how the person is asked for it. */
function findMissing(item: ShownItem, input: ItemInput, collection?: string): Partial<Record<Field, string>> {
  const isAbnormal = input.resultState === abnormal
  const { upPicFlag, upVideoFlag, reasonRule, remarkRule } = item
  const needsReason = isAbnormal && reasonRule === textRules.required
  const needsRemark = !isAbnormal && remarkRule === textRules.required
  return {
    ...(upPicFlag === mediaRules.required && !input.imageList.length && { imageList: text.pUploadImg }),
    ...(upVideoFlag === mediaRules.required && !input.videoUrl && { videoUrl: text.pUploadVideo }),
    ...(needsReason && !input.failReason.trim() && { failReason: text.pInputAbnormalReason }),
    ...(needsRemark && !input.resultRemark.trim() && { resultRemark: text.pInputResultRemark }),
    ...(collection && { collection }),
  }
}

interface Shown {
  step: ExecutionStep
  item: ShownItem
}

/**
 * Leads through the items of an execution, one at a time. What has been entered about an item stays until the item is
 * submitted, whatever else is shown in between, however often a submission fails and even when the phone closes the
 * app: `draftKey` names the execution then.
 */
export function useExecution(getExecution: () => Promise<Execution>, draftKey: string) {
  const execution = shallowRef<Execution>()
  const current = shallowRef<Shown>()
  const input = ref(emptyInput())
  const hasFailed = ref(false)
  /** Why the backend gives nothing, as when a colleague has taken the task over: asking again wouldn't help. */
  const refusal = ref('')
  const { hasInput, inputOf, retain } = useInputs(draftKey)

  const steps = computed(() => execution.value?.steps ?? [])
  const openSteps = computed(() => steps.value.filter(({ resultState }) => resultState === running))
  const isCurrent = ({ id }: ExecutionStep) => id === current.value?.step.id
  const index = computed(() => steps.value.findIndex(isCurrent))
  const isOpen = computed(
    () => openSteps.value.some(isCurrent) && current.value?.item.itemState === taskItemStatusEnu.running,
  )
  const collection = useCollection(() => (execution.value?.hasCollection ? current.value?.item : undefined))

  /** Whether the person has tried to submit the item: what it lacks is marked from then on. */
  const hasTried = ref(false)
  const missing = computed<Partial<Record<Field, string>>>(() =>
    hasTried.value && current.value
      ? findMissing(current.value.item, input.value, collection.findMissing())
      : {},
  )

  /** The step that the person is on the way to. */
  let next: ExecutionStep | undefined

  async function show(step: ExecutionStep) {
    next = step
    try {
      const item = await step.getItem()
      if (next !== step) return
      hasTried.value &&= isCurrent(step)
      current.value = { step, item }
      input.value = isOpen.value ? inputOf(step.id) : storedInput(item)
      const { resultState = running } = item
      // A colleague has done it since the list was loaded.
      if (step.resultState === running && resultState !== running) execution.value = await getExecution()
    } finally {
      if (next === step) next = undefined
    }
  }

  /** Shows the first open item, but stays at the current one as long as that is open or no other is. */
  async function load() {
    execution.value = await getExecution()
    await retain(openSteps.value.map(({ id }) => id))
    const open = openSteps.value.find(isCurrent) ?? openSteps.value[0]
    if (open) await show(open)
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
      refusal.value = error instanceof ApiError ? error.message : ''
      hasFailed.value = true
    }
  }

  async function move(distance: number) {
    const from = next ?? current.value?.step
    const step = steps.value[steps.value.findIndex(({ id }) => id === from?.id) + distance]
    // The request layer tells of a failure, and the page stays where it is.
    if (step) await show(step).catch(console.error)
  }

  async function send({ step }: Shown, { failReason, resultRemark, ...found }: ItemInput) {
    const annotation = found.resultState === abnormal ? failReason : resultRemark
    await step.submit({ ...found, annotation }, openSteps.value.length === 1)
  }

  const { run: submitItem, isRunning: isSubmitting } = useTask(async (shown: Shown, entered: ItemInput) => {
    if (!(await awaitUploads())) return
    await awaitSources([collection.source])
    hasTried.value = true
    const [message] = Object.values(missing.value)
    if (message) return toast(message)
    try {
      await send(shown, entered)
    } catch (error) {
      // A colleague may have been quicker.
      await load().catch(console.error)
      throw error
    }
    toast('提交成功')
    await start()
    // The next item stands where this one was.
    settle()
  })

  /** Submits what is on screen, but not while the person is on the way to another item. */
  const submit = async () => {
    if (current.value && (!next || isCurrent(next))) await submitItem(current.value, input.value)
  }

  return {
    execution,
    steps,
    openSteps,
    current,
    index,
    isOpen,
    input,
    hasInput,
    missing,
    collection,
    hasFailed,
    refusal,
    start,
    move,
    submit,
    isSubmitting,
  }
}
