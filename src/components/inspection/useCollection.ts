import { computed, watch } from 'vue'
import * as api from '@/common/api'
import { wait } from '@/common/utils'
import { openCollection } from '@/components/collector/openVibration'
import { useTask } from '@/components/form/useTask'
import { usePageData } from '@/components/list/usePageData'
import { openPage } from '@/router'
import { markPage } from '@/runtime'
import { useLoginStore } from '@/store/modules/loginStore'
import type { ShownItem } from './executions'

/** Measuring needs no network: on a dead line nobody waits longer to hear of an earlier measurement. */
const patience = 1500

/** The vibration measurement that an item may demand before it is submitted. */
export function useCollection(item: () => ShownItem | undefined) {
  const isRequired = computed(() => Boolean(item()?.deviceCollectors?.length))
  const result = usePageData(async () => {
    const taskId = item()?.taskItemId
    return isRequired.value && taskId ? api.fetchCollectInfoData({ taskId }, api.quiet) : undefined
  })
  // What is known of an item holds while that item is loaded anew, also when asking again fails.
  watch(item, (next, last) => (next?.taskItemId === last?.taskItemId ? result.reload() : result.restart()))

  const isCollected = computed(() => Object.keys(result.data ?? {}).length > 0)
  /** Only Android phones reach the collector. */
  const isIos = computed(() => useLoginStore().platform === 'ios')
  const ask = (text: string) => (isIos.value ? '请使用Android设备采集数据' : text)

  const label = computed(() => {
    if (isCollected.value) return '查看结果'
    return result.phase === 'loading' ? '加载中...' : ask('点击振动采集')
  })

  /** Shows the measurement, or goes to take it. */
  const { run: open } = useTask(async () => {
    const isHere = markPage()
    if (result.phase !== 'loaded') await Promise.race([result.reload(), wait(patience)])
    const asked = item()
    if (!isHere()) return
    if (isCollected.value) openPage('/pages/blueTooth/collectDataShow/collectDataShow', {}, result.data!)
    else if (!isIos.value && asked) openCollection(asked)
  })

  const findMissing = () => {
    if (isRequired.value && !isCollected.value) return ask('请采集数据')
  }

  return { source: result, isRequired, isCollected, label, open, findMissing }
}
