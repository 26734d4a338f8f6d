/*
 * Keeps one vibration measurement per patrol item in a map and answers the app's questions from
 * it. The map starts with the items that are already finished; later entries come from uploads of
 * the app or from the buttons on the control page. Its keys are strings, so that ids from tasks,
 * requests and buttons all meet in one form.
 */
import * as api from '@/common/api'
import { taskItemStatusEnu } from '@/common/constant/plan'
import type { Backend } from '../backend'
import { actionButton, table } from '../controlPage'
import { refuse } from '../envelope'
import { analyse, measure, measureFixed, type Measurement } from '../vibration'
import { now } from '../world/time'

/** Vibration measured on patrol items, and its analysis. */
export function vibration({ world, control, serve }: Backend) {
  const measurements = new Map<string, Measurement>()
  // The list is drawn up once, at set-up, but it holds the task objects themselves, so a changed
  // itemState shows at the next render.
  const measured = world.tasks.filter(task => task.item.deviceCollectors)
  for (const { taskItemId, item, actFinishTime } of measured) {
    if (actFinishTime) measurements.set(String(taskItemId), measure(item.deviceCollectors![0], actFinishTime))
  }

  serve(api.fetchCollectInfoData, ({ sent }) => {
    const id = String(sent.taskId)
    // An id without an entry may still name a fixed measurement. If that gives nothing either, the
    // answer is an empty object, not an error.
    const measurement = measurements.get(id) ?? measureFixed(id)
    return measurement ? analyse(measurement) : {}
  })
  serve(api.fetchCollectEnable, ({ sent }) => measurements.has(String(sent.taskId)))
  serve(api.updatePatrolCollectedData, ({ sent }) => {
    // This comes before the set, so an upload without samples leaves an earlier measurement in
    // place.
    if (!sent.data?.length) refuse('没有采集到振动数据')
    // A new upload replaces the old one and is dated by its arrival.
    measurements.set(String(sent.taskid), { ...sent, gatherDate: now() })
  })
  serve(api.getCollectorType, () => ({
    '010000': '轴承',
    '010001': '主轴轴承',
    '020000': '齿轮',
  }))

  control({
    key: 'vibration',
    title: '振动采集',
    render: () =>
      table(
        ['巡检项目', '测点', '数据', ''],
        measured
          .filter(task => task.itemState === taskItemStatusEnu.running)
          .map(({ taskItemId, plan, item }) => {
            // Decides both the text of the row and which of the two opposite buttons it offers.
            const isCollected = measurements.has(String(taskItemId))
            return [
              `${plan.planName}：${item.part}`,
              item.deviceCollectors![0].collectorName,
              isCollected ? '已采集' : '未采集',
              isCollected
                ? actionButton('vibration/clear', '清除', { item: taskItemId })
                : actionButton('vibration/collect', '采集', { item: taskItemId }),
            ]
          }),
      ),
    actions: {
      collect({ item: taskItemId }) {
        const task = measured.find(one => String(one.taskItemId) === taskItemId) ?? refuse('没有这个项目')
        measurements.set(taskItemId, measure(task.item.deviceCollectors![0], now()))
        return '振动数据已采集'
      },
      clear({ item: taskItemId }) {
        measurements.delete(taskItemId)
        return '振动数据已清除'
      },
    },
  })
}
