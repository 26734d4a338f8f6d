import { onScopeDispose, provide, toValue, type MaybeRefOrGetter } from 'vue'
import type { Id } from '@/common/api'
import { bus } from '@/common/bus'
import type { PageDataState } from '@/components/list/usePageData'
import { awaitUploads } from '@/components/media/awaitUploads'
import { feedback, markPage, reopenPage, showLoading, showModal, toast, usePage } from '@/runtime'
import { awaitSources, formKey, passesAll } from './formContext'
import { draftKeyOf, holdDraft, underWay } from './useDraft'
import { useEntries } from './useEntries'
import { useSendOnce, type Outcome } from './useSendOnce'
import { useTask } from './useTask'

interface FormOptions<Args extends unknown[], Request, Result> {
  /** What is sent and about what, like `['repairRecord', id]`, whichever way the person has come. */
  key: MaybeRefOrGetter<readonly unknown[]>
  /**
   * All that is entered, the names of what was chosen and the addresses of files included; several models go in as
   * `{ device, fault }`. It is kept until it has been sent or given up. A dialog that is quickly filled does without.
   */
  values?: object
  /** Loads what the form of something new opens with. */
  fill?: () => Promise<unknown>
  /**
   * Loads the stored record that the form changes, and answers what puts it into the form. It is loaded once more before
   * it is sent: what others have changed in it meanwhile stays.
   */
  record?: () => Promise<() => unknown>
  /** Comes in place of `checkAll`, the check of every `PubForm`. */
  check?: (checkAll: () => boolean, ...args: Args) => boolean
  /** Makes the request, with all questions and uploads that come before it. Nothing is sent when it answers nothing. */
  prepare?: (...args: Args) => Promise<Request | undefined | void>
  /** The request, and nothing else. */
  send: (request: Request) => Promise<Result>
  /**
   * For what can be sent twice without harm, as the change of a record: nobody is asked after a lost answer, and what
   * others have changed meanwhile stands against an older draft.
   */
  isRepeatable?: MaybeRefOrGetter<boolean>
  /** What something new is made for, where the form says it: another page may send the same. */
  subject?: () => readonly unknown[]
  /**
   * Looks whether the work has been done meanwhile, and answers in the place of a request without an answer. It may have
   * been a colleague's: the person is sent to look.
   */
  findDone?: () => Promise<Result | undefined>
  /** The document that the form is about: lists and pages below hear that it has changed. */
  document?: MaybeRefOrGetter<{ type: number; id?: Id }>
  /** Takes out of the form what has arrived, where the rest of it is for another time. */
  takeOut?: (result: Result) => unknown
  /** Said when the request has arrived. */
  success?: string
  /** Leads on from the form; otherwise the page is left. */
  done?: (result: Result) => unknown
}

/**
 * A form from its first letter to its answer. It is sent once at a time, when nothing is being uploaded any more and all
 * `PubForm`s in it are right; what makes something new is never sent a second time unasked.
 */
export function useForm<Args extends unknown[] = [], Request = undefined, Result = unknown>({
  key,
  values,
  fill,
  record,
  check,
  prepare,
  send,
  isRepeatable = Boolean(record),
  subject,
  findDone,
  document,
  takeOut,
  success,
  done,
}: FormOptions<Args, Request, Result>) {
  const { page, leavePage } = usePage()

  const name = draftKeyOf(...toValue(key))
  const sentBefore = values && underWay.get(name)
  const entries = useEntries(name, values, {
    fill,
    record,
    isChange: () => Boolean(toValue(isRepeatable)),
    onRestored() {
      // After a refusal he is told why.
      if (!sentBefore || !feedback.toast) toast('已恢复上次填写的内容')
      page.barButton = { text: '重填', onClick: startAfresh }
    },
  })
  const endOffer = () => {
    if (page.barButton?.onClick === startAfresh) page.barButton = undefined
  }
  let hasLeft = false
  // A form may be one tab of its page.
  onScopeDispose(() => {
    endOffer()
    hasLeft = true
  })
  const context = {
    checks: new Set<() => boolean>(),
    sources: new Set<PageDataState<unknown>>(),
    ...(values && entries),
  }
  provide(formKey, context)

  const names = () => [toValue(key), ...(subject ? [subject()] : [])].map(parts => draftKeyOf(...parts))
  const { look, awaitOthers, sendOnce, findOutcome, unmark } = useSendOnce({
    names,
    isRepeatable: () => Boolean(toValue(isRepeatable)),
    findDone,
  })

  // What has no draft, or went out from another page, may arrive while this one is open, and its mark goes with that.
  void (sentBefore ?? awaitOthers()).then(look)

  /** Before the draft is given to whoever has come back, and waits for it. */
  async function clear(outcome: Outcome<Result>, marks = names()) {
    entries.drop(takeOut && (() => takeOut(outcome.result)))
    await unmark(marks)
    return outcome
  }

  async function finish({ result, isFound }: Outcome<Result>) {
    endOffer()
    toast(isFound ? '该单据已处理，请核对' : success)
    if (document) bus.emit('changed', toValue(document))
    try {
      await (done ? done(result) : leavePage())
    } catch (error) {
      // It has arrived all the same: whoever heard of a failure would send it again.
      console.error(error)
      if (!isFound) toast(success ?? '提交成功')
    }
  }

  const checkAll = () => passesAll(context.checks)

  const { run: submit, isRunning } = useTask(async (...args: Args) => {
    const isHere = markPage()
    if (!(await awaitUploads(context))) return
    const isRight = () => (check ? check(checkAll, ...args) : checkAll())
    if (!isRight()) return
    await entries.renew()
    await awaitSources(context.sources)
    // Lines that were drawn just now may go on with their uploads.
    if (!isHere() || !(await awaitUploads(context)) || !isRight()) return
    const request = await prepare?.(...args)
    if (prepare && request === undefined) return
    const marks = names()
    const sending = sendOnce(() => send(request as Request), isHere).then(outcome => clear(outcome, marks))
    await finish(await holdDraft(sending, ...marks))
  })

  // What a lost answer has left open may be known by now, and what he has waited for may leave nothing to do here.
  if (findDone)
    void Promise.all([sentBefore, page.restored]).then(async ([error]) => {
      if (hasLeft) return
      // Nobody is to fill in once more what is done.
      const hide = sentBefore && showLoading()
      const outcome = await findOutcome(Boolean(sentBefore))
      hide?.()
      if (sentBefore && !error && !hasLeft) toast(success ?? '提交成功')
      // Whoever leaves before that is told the next time.
      if (!outcome || isRunning.value || hasLeft) return
      await finish(await clear({ ...outcome, isFound: !sentBefore || Boolean(error) }))
    })

  async function startAfresh() {
    // What is on its way can't be taken back.
    if (isRunning.value) return
    const { confirm } = await showModal({
      title: '重新填写',
      content: '已填写的内容将被清空',
      confirmText: '清空',
      danger: true,
    })
    if (!confirm) return
    entries.drop()
    await unmark()
    reopenPage()
  }

  return { submit, isSubmitting: isRunning, opening: entries.opening, load: entries.load }
}
