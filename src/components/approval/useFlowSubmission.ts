import { computed, reactive, shallowRef, toRefs, watch } from 'vue'
import * as api from '@/common/api'
import { useKeptValues } from '@/components/form/useKeptValues'
import { GivenUp } from '@/components/form/useTask'
import { awaitUploads } from '@/components/media/awaitUploads'
import { useQuestion } from '@/components/popup/useQuestion'
import { markPage, onPageShow, toast, useKept, usePage } from '@/runtime'
import { useLoginStore } from '@/store/modules/loginStore'
import type { ApprovalForm } from './approvalForm'
import type { ApprovalFlowOptions } from './ApprovalFlow.vue'

interface Submission {
  /** "提交请购审批". */
  title: string
  /** Tells which flow would run. */
  model: Parameters<typeof api.queryModel>[0]
}

interface Options {
  isDue: (about: Submission) => boolean
  resume: (about: Submission) => unknown
}

/** What the person has added, as `putAuditNew` takes it. */
interface SubmissionExtras {
  ccUserIds: api.Id[]
  fileArchives: string[]
}

/**
 * Submits a document to the operators' new approval flow. A sheet shows who will decide; the person adds whom to tell,
 * and files. What he has added stays until it has arrived. `submit` is for the `run` of a document's action:
 *
 *     const { question, sheet, submit } = useFlowSubmission('approvalList', {
 *       isDue: ({ model }) => due.value.includes(model.subBillType),
 *       resume: () => submitRequest(),
 *     })
 *     run: ({ id }) => submit({ title, model }, extras => api.putAuditNew({ id, ...extras }))
 *
 *     <ApprovalSheet v-model:show="question.show" v-bind="sheet" />
 *
 * The sheet's slots take amounts and what else is asked. `sourceType` tells its copy-to persons from others on the page.
 * The phone may reload the page while the person looks for somebody to tell: `resume` begins the same submission again.
 * The sheet closes when somebody else has been quicker and the submission is no longer due.
 */
export function useFlowSubmission(sourceType: string, { isDue, resume }: Options) {
  const { page } = usePage()
  const login = useLoginStore()
  const question = useQuestion<true, Submission>()
  const added = reactive<Pick<ApprovalForm, 'copyUserList' | 'files'>>({ copyUserList: [], files: [] })
  // It is meant for one kind of approval, and for one attempt.
  useKeptValues(`submission ${sourceType}`, added, () => {
    const { about } = question
    return about && (isDue(about) ? about.title : '')
  })
  const form: ApprovalForm = reactive({ ...toRefs(added) })
  const flow = shallowRef<ApprovalFlowOptions['item']>()

  /** What the open sheet is about. */
  const asked = useKept<Submission | undefined>(`asked ${sourceType}`, undefined)
  watch(
    () => question.show,
    open => (asked.value = open ? question.about : undefined),
  )
  onPageShow(async () => {
    const about = asked.value
    if (!about || question.show) return
    asked.value = undefined
    await page.restored
    if (isDue(about)) resume(about)
  })
  watch(
    () => question.show && !isDue(question.about!),
    isStale => {
      if (!isStale) return
      question.show = false
      toast('该单据已处理')
    },
  )

  async function findFlow(model: Submission['model']) {
    const isHere = markPage()
    const found = await api.queryModel(model)
    if (!isHere()) throw new GivenUp()
    if (!found?.auditVOS?.length) {
      toast('请联系管理员设置请购审批流')
      throw new GivenUp()
    }
    flow.value = { ...found, createdName: login.userInfo.userName }
    form.defaultUserList = found?.ccUsers?.map(user => ({ ...user, default: true }))
  }

  async function submit(about: Submission, send: (extras: SubmissionExtras) => Promise<unknown>) {
    await findFlow(about.model)
    await question.submit(about, () =>
      send({
        ccUserIds: (form.copyUserList ?? []).map(({ userId }) => userId),
        fileArchives: (form.files ?? []).map(({ viewPath }) => viewPath),
      }),
    )
  }

  const sheet = computed((): ApprovalFlowOptions => ({
    title: question.about?.title,
    item: flow.value,
    form,
    type: 'edit',
    isNewApprove: true,
    showFile: true,
    sourceType,
    buttons: [
      { title: '确认提交', click: async () => (await awaitUploads()) && question.answer(true) },
      { title: '取消', isPlain: true, click: () => (question.show = false) },
    ],
  }))

  return { question, sheet, submit }
}
