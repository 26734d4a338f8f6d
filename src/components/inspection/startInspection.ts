import * as api from '@/common/api'
import { documentPage, openPage, type QueryParams } from '@/router'
import { markPage, toast } from '@/runtime'
import type { InspectionFamily } from './families'

async function isDue(family: InspectionFamily, planId: api.Id) {
  try {
    return Boolean(await family.verification(planId))
  } catch (error) {
    // The backend refuses a plan without a due task. A lost connection says nothing about tasks.
    if (error instanceof api.ApiError) return false
    throw error
  }
}

let latestStart = 0

/** The person has turned to something else: what is being started opens nothing. */
export const dropStart = () => void latestStart++

/**
 * Starts what is due of a plan: opens the execution page for its only pending group, or for the one that the person
 * chooses. `plan` goes on to that page as its query. Answers false when nothing is due, which the person is told: what
 * the page shows is out of date then. The latest start wins: an earlier one that is answered late opens nothing.
 */
export async function startInspection(
  family: InspectionFamily,
  plan: QueryParams & api.ById,
  chooseGroup: (groups: api.PendingGroup[]) => Promise<api.PendingGroup | undefined>,
) {
  const thisStart = ++latestStart
  const isHere = markPage()
  const isWanted = () => thisStart === latestStart && isHere()

  const due = await isDue(family, plan.id)
  if (!isWanted()) return true
  if (!due) {
    toast('没有待执行的任务')
    return false
  }
  const groups = await family.getPendingGroups({ id: plan.id })
  if (!isWanted()) return true
  const group = groups.length === 1 ? groups[0] : await chooseGroup(groups)
  if (group) {
    const { planGroupId, id: planItemId } = group
    openPage(documentPage(family.type, 'execution')!, { ...plan, planGroupId, planItemId })
  }
  return true
}
