import { computed, reactive, ref, shallowRef } from 'vue'
import { ApiError, type Id } from '@/common/api'
import { taskItemResultEnu, taskItemStatusEnu } from '@/common/constant'
import { text } from '@/common/text'
import { awaitSources } from '@/components/form/formContext'
import { holdDraft } from '@/components/form/useDraft'
import { useTask } from '@/components/form/useTask'
import { awaitUploads } from '@/components/media/awaitUploads'
import { ignoreTaps, markPage, patience, toast } from '@/runtime'
import { isDone, obstacleOf, type Execution, type ExecutionStep, type ShownItem } from './executions'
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

/** What is written down says the same. The text for the other result isn't sent. */
const saysTheSame = (one: ItemInput, other: ItemInput) =>
  (['resultState', one.resultState === abnormal ? 'failReason' : 'resultRemark'] as const).every(
    field => one[field] === other[field],
  )

/**
 * Leads through the items of an execution, one at a time. What has been entered about an item stays until the item is
 * submitted, whatever else is shown in between, however often a submission fails and even when the phone closes the
 * app: `draftKey` names the execution then. Where a colleague has been quicker, it stays until the person has decided
 * what becomes of it.
 */
export function useExecution(getExecution: () => Promise<Execution>, draftKey: string) {
  const execution = shallowRef<Execution>()
  const current = shallowRef<Shown>()
  const input = ref(emptyInput())
  const hasFailed = ref(false)
  /** Why the backend gives nothing, as when a colleague has taken the task over: asking again wouldn't help. */
  const refusal = ref('')
  const { restored, hasInput, inputOf, enteredOn, forget } = useInputs(draftKey)

  const steps = computed(() => execution.value?.steps ?? [])
  const isCurrent = ({ id }: ExecutionStep) => id === current.value?.step.id
  const index = computed(() => steps.value.findIndex(isCurrent))
  const doneSteps = computed(() => steps.value.filter(isDone))
  /** Nobody can execute these, as after their deadline. In which state they are only the items themselves tell. */
  const closed = reactive(new Map<Id, number | undefined>())
  const openSteps = computed(() => steps.value.filter(step => !isDone(step) && !closed.has(step.id)))
  /** These may still come back. */
  const isHandedOver = (step: ExecutionStep) =>
    !isDone(step) && closed.get(step.id) === taskItemStatusEnu.transferring
  const isHandingOver = computed(() => steps.value.some(isHandedOver))
  const isOpen = computed(
    () => openSteps.value.some(isCurrent) && current.value!.item.itemState === taskItemStatusEnu.running,
  )
  /** What the person has found on the item in view, though he can't submit it any more. */
  const unsent = computed(() => {
    const { step, item } = current.value ?? {}
    return step && (isDone(item!) || closed.has(step.id)) ? enteredOn(step.id) : undefined
  })
  const waitingSteps = computed(() =>
    steps.value.filter(step => openSteps.value.includes(step) || enteredOn(step.id)),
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
  const next = shallowRef<ExecutionStep>()
  const isLeaving = computed(() => Boolean(next.value) && !isCurrent(next.value!))

  async function getItem(step: ExecutionStep) {
    const item = await step.getItem()
    if (obstacleOf(item)) closed.set(step.id, item.itemState)
    else closed.delete(step.id)
    return item
  }

  /** Counts the items that have come up by themselves, or late. */
  const arrivals = ref(0)

  async function show(step: ExecutionStep, comesByItself = false) {
    const askedAt = Date.now()
    next.value = step
    try {
      const item = await getItem(step)
      if (next.value !== step) return
      if (!isCurrent(step) && (comesByItself || Date.now() - askedAt > patience)) {
        // A tap on its way was meant for the item before.
        arrivals.value++
        ignoreTaps()
      }
      hasTried.value &&= isCurrent(step)
      current.value = { step, item }
      input.value = isOpen.value ? inputOf(step.id) : storedInput(item)
      // Also his own submission, whose answer got lost.
      if (unsent.value && saysTheSame(unsent.value, input.value)) forget(step.id)
      // A colleague has done it since the list was loaded.
      if (isDone(item) && !isDone(step)) await load()
      // The others have mostly run out of time with it.
      if (closed.has(step.id)) await Promise.allSettled(openSteps.value.map(getItem))
    } finally {
      if (next.value === step) next.value = undefined
    }
  }

  let latestLoad = 0
  async function load() {
    const thisLoad = ++latestLoad
    // An item that was on its way as he left has to be counted.
    await restored
    const answer = await getExecution()
    // It may have been decided meanwhile.
    await Promise.allSettled(answer.steps.filter(isHandedOver).map(getItem))
    if (thisLoad !== latestLoad) return
    // A list that has become empty takes nothing away that somebody has found.
    if (answer.steps.length || !execution.value || !hasInput.value) execution.value = answer
  }

  /** Goes on with the first item that waits for the person, unless the one in view does. */
  async function goOn() {
    await load()
    const waiting = waitingSteps.value
    // What is being handed over says why the round doesn't end.
    const step =
      waiting.find(isCurrent) ??
      waiting[0] ??
      steps.value.find(isHandedOver) ??
      (current.value ? undefined : steps.value[0])
    if (!step) return
    await show(step, true)
    // It may have turned out to be done. Whoever is on the way elsewhere by now isn't called back.
    if (!next.value && waitingSteps.value.length && !waitingSteps.value.some(isCurrent)) await goOn()
  }

  /** Loads where nothing on screen is of use any more. */
  async function start() {
    hasFailed.value = false
    try {
      await goOn()
    } catch (error) {
      console.error(error)
      current.value = undefined
      refusal.value = error instanceof ApiError ? error.message : ''
      hasFailed.value = true
    }
  }

  /** The person has decided what becomes of what he couldn't submit. */
  const { run: dismiss } = useTask(async () => {
    forget(current.value!.step.id)
    await start()
  })

  /** Loads what is so now, and leaves the person where he is. */
  async function renew() {
    if (!current.value) return start()
    try {
      await load()
      await move(0)
    } catch (error) {
      console.error(error)
    }
  }

  async function move(distance: number) {
    const from = next.value ?? current.value?.step
    const step = steps.value[steps.value.findIndex(({ id }) => id === from?.id) + distance]
    // The request layer tells of a failure, and the page stays where it is.
    if (step) await show(step).catch(console.error)
  }

  /** Whoever goes on working on the item in view stays there: his photo would land in the next one. */
  function stay() {
    if (isLeaving.value) next.value = undefined
  }

  async function send({ step }: Shown, { failReason, resultRemark, ...found }: ItemInput) {
    const annotation = found.resultState === abnormal ? failReason : resultRemark
    await step.submit({ ...found, annotation }, steps.value.length - doneSteps.value.length === 1)
  }

  const { run: submitItem, isRunning: isSubmitting } = useTask(async (shown: Shown, entered: ItemInput) => {
    const isHere = markPage()
    if (!(await awaitUploads())) return
    await awaitSources([collection.source])
    // Who has left before it went out has thought better of it.
    if (!isHere()) return
    hasTried.value = true
    const [message] = Object.values(missing.value)
    if (message) return toast(message)
    try {
      await holdDraft(send(shown, entered), draftKey)
    } catch (error) {
      // A colleague may have been quicker.
      await goOn().catch(console.error)
      throw error
    }
    forget(shown.step.id)
    toast('提交成功')
    await start()
  })

  /** Submits what is on screen, but not while the person is on the way to another item. */
  const submit = async () => {
    if (current.value && !isLeaving.value) await submitItem(current.value, input.value)
  }

  return {
    execution,
    steps,
    doneSteps,
    openSteps,
    waitingSteps,
    isHandingOver,
    current,
    index,
    isOpen,
    input,
    unsent,
    dismiss,
    hasInput,
    missing,
    collection,
    hasFailed,
    refusal,
    arrivals,
    start,
    renew,
    move,
    isLeaving,
    stay,
    submit,
    isSubmitting,
  }
}
