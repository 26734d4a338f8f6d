import { onScopeDispose, ref } from 'vue'
import type * as api from '@/common/api'
import { bus } from '@/common/bus'
import { taskItemResultEnu, taskItemStatusEnu } from '@/common/constant'
import { formatTaskItemStatus } from '@/common/help'
import type { ExecutionItem, Finding } from '@/common/service'
import { lostAnswer, useSendOnce } from '@/components/form/useSendOnce'
import { GivenUp } from '@/components/form/useTask'
import { freeFile } from '@/components/media/pageFiles'
import { dropDrafts, loadDraft, saveDraft, sendings } from '@/platform/drafts'
import { showActionSheet, useKept } from '@/runtime'
import type { InspectionFamily } from './families'
import { filesOf } from './useInputs'

/** An item with what has been found on it. Only the items of a scheduled task have all of this. */
export type ShownItem = api.TempItemList['tempPlanItems'][number] & Partial<ExecutionItem>

/** One item of an execution, as far as the list tells. */
export interface ExecutionStep {
  id: api.Id
  resultState: number
  getItem: () => Promise<ShownItem>
  /** `finish`: no other item is open. */
  submit: (finding: Finding, finish: boolean) => Promise<void>
}

/** Whether somebody has written down a result. */
export const isDone = ({ resultState = taskItemResultEnu.running }: Pick<ShownItem, 'resultState'>) =>
  resultState !== taskItemResultEnu.running

/** Why nobody can execute an item that isn't done, as after its deadline. */
export const obstacleOf = (item: Pick<ShownItem, 'itemState' | 'resultState'>) =>
  isDone(item) || item.itemState === taskItemStatusEnu.running
    ? undefined
    : `该项目${formatTaskItemStatus(item.itemState)?.title ?? ''}，不能执行`

/** How far an execution is. Where its items come from and who remembers what is done, only its source knows. */
export interface Execution {
  steps: ExecutionStep[]
  emptyText: string
  canTransfer: boolean
  /** What is found abnormal may be repaired from outside. */
  canOutRepair: boolean
  /** Items may demand a vibration measurement. */
  hasCollection: boolean
  /** In the end the worker says whether a shift began or ended. */
  asksShift: boolean
  /** Nobody knows whether an item has been recorded. */
  hasLostAnswer?: boolean
}

export interface ExecutionQuery {
  /** The plan. */
  id: api.Id
  planGroupId: api.Id
  /** The pending group of a scheduled task. */
  planItemId: api.Id
  /** The device, where the page before knew it. */
  assetId?: api.Id
}

/** Answers how far the execution is, anew after every submission. */
export type ExecutionSource = (
  family: InspectionFamily,
  query: ExecutionQuery,
  /** Names the execution in what is kept on the phone. */
  draftKey: string,
) => () => Promise<Execution>

const asksShift = (family: InspectionFamily, list: Pick<api.TempItemList, 'checkLinkage' | 'monitorFlag'>) =>
  Boolean(family.hasShift && list.checkLinkage && !list.monitorFlag)

/** Shorter than any shift: the next one makes a round of its own. */
const roundTime = 6 * 3_600_000

/** What is due of a plan: the backend holds the items and their results. */
export const scheduledExecution: ExecutionSource = (family, { id, planItemId }, draftKey) => {
  // The first answer settles which items belong to the visit. A reload interrupts it, but a night ends it.
  const visit = useKept('visit', { askedAt: Date.now(), taskItemIds: [] as api.Id[] })
  const settled =
    Date.now() - visit.value.askedAt > roundTime &&
    loadDraft<[api.Id, unknown][]>(draftKey).then((draft = []) => {
      const { askedAt, taskItemIds } = visit.value
      // What he has written down and not sent still waits for him.
      const isBegun = draft.some(([itemId]) => taskItemIds.includes(itemId))
      if (!isBegun) visit.value = { askedAt, taskItemIds: [] }
    })
  return async () => {
    await settled
    const list = await family.getProList({ id: planItemId, taskItemIds: visit.value.taskItemIds })
    visit.value = { askedAt: Date.now(), taskItemIds: list.taskItemIds }
    return {
      steps: list.taskItems.map(item => ({
        id: item.taskItemId,
        resultState: item.resultState,
        getItem: () => family.getProDetail(item),
        async submit(finding, finish) {
          try {
            await family.submitPro({ ...finding, item, finish, planId: id })
          } finally {
            // Who has gone back meanwhile stands before the list of what waits for him.
            bus.emit('changed', { type: family.type, id })
          }
          filesOf(finding).forEach(freeFile)
        },
      })),
      emptyText: '没有待执行的项目',
      canTransfer: list.enableTransfer,
      canOutRepair: Boolean(list.repairEnable),
      hasCollection: Boolean(family.hasCollection),
      asksShift: asksShift(family, list),
    }
  }
}

const asStored = (url?: string) => (url ? [{ viewPath: url, archivePath: url }] : [])

/** Only the person can find out whether an item has been recorded whose answer got lost. */
async function askWhetherRecorded() {
  const choice = await showActionSheet({
    ...lostAnswer,
    items: ['已有记录，继续下一项', '没有记录，重新提交'],
  })
  if (choice < 0) throw new GivenUp()
  return choice === 0
}

/** What has been sent of a round, and when last. */
interface Progress {
  sentAt: number
  findings: [api.Id, Finding][]
}

/** A group of a plan outside its schedule: the backend has no task for it, so its progress lives on the phone. */
export const temporaryExecution: ExecutionSource = (family, group, draftKey) => {
  const progress = `${draftKey}/progress`
  const findings = new Map<api.Id, Finding>()
  let sentAt = 0
  let restored: Promise<void> | undefined
  async function restore() {
    const draft = await loadDraft<Progress>(progress)
    sentAt = draft?.sentAt ?? 0
    for (const [id, finding] of draft?.findings ?? []) findings.set(id, finding)
  }
  let hasLeft = false
  onScopeDispose(() => (hasLeft = true), true)
  function save() {
    sentAt = Date.now()
    saveDraft(progress, { sentAt, findings: [...findings] } satisfies Progress)
  }
  const hasLostAnswer = ref(false)

  return async () => {
    const [list] = await Promise.all([family.getTempList(group), (restored ??= restore())])
    if (Date.now() - sentAt > roundTime) {
      findings.clear()
      dropDrafts(`${draftKey}/`)
    }
    return {
      steps: (list.tempPlanItems ?? []).map(item => {
        const finding = findings.get(item.planItemId)
        return {
          id: item.planItemId,
          resultState: finding?.resultState ?? taskItemResultEnu.running,
          getItem: async () => ({
            ...item,
            itemState: finding ? taskItemStatusEnu.completed : taskItemStatusEnu.running,
            resultState: finding?.resultState,
            annotation: finding?.annotation,
            picList: asStored(finding?.imageList[0]?.url),
            videoList: asStored(finding?.videoUrl),
          }),
          async submit(found) {
            const name = `${draftKey}/${item.planItemId}`
            // Each submission makes a record of its own.
            const { sendOnce, unmark } = useSendOnce({ names: () => [name], isRepeatable: () => false })
            save()
            try {
              const isRecorded = (await sendings.has(name)) && (await askWhetherRecorded())
              if (!isRecorded) {
                await unmark()
                await sendOnce(() => family.submitTempPro({ ...found, item }))
              }
              // With a round that was given up its marks have gone, and the next one makes records of its own.
              if (hasLeft && !(await sendings.has(name))) return
              // Before the mark goes: whenever the phone closes the app, one of the two tells that it has been sent.
              findings.set(item.planItemId, found)
              save()
              await unmark()
            } finally {
              hasLostAnswer.value = await sendings.has(name)
            }
          },
        }
      }),
      emptyText: '没有临时任务项',
      canTransfer: false,
      canOutRepair: true,
      hasCollection: false,
      asksShift: asksShift(family, list),
      get hasLostAnswer() {
        return hasLostAnswer.value
      },
    }
  }
}
