import * as api from '@/common/api'
import * as service from '@/common/service'
import { openPage } from '@/router'
import { markPage, toast } from '@/runtime'

type MeasuredItem = Pick<api.TaskItem, 'assetId' | 'deviceCollectors'> & { taskItemId?: api.Id }

/** Goes to measure the vibration of an inspection item. */
export function openCollection({ taskItemId, assetId, deviceCollectors }: MeasuredItem) {
  const [point] = deviceCollectors ?? []
  if (point) openPage('/pages/blueTooth/collectData', { taskId: taskItemId }, { assetId, point })
  else toast('该项目没有振动测点')
}

/** Shows the vibration that was measured for a task item; where none was, goes to measure it. */
export async function openVibration(taskItemId: api.Id) {
  const isHere = markPage()
  const result = await api.fetchCollectInfoData({ taskId: taskItemId })
  const isMeasured = Object.keys(result ?? {}).length > 0
  const item = isMeasured
    ? undefined
    : await service.inspections.patrol.getProDetail({ id: taskItemId, taskItemId })
  if (!isHere()) return
  if (item) openCollection(item)
  else openPage('/pages/blueTooth/collectDataShow/collectDataShow', {}, result)
}
