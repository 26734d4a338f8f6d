import { computed, shallowRef, watch } from 'vue'
import * as api from '@/common/api'
import { openCollection } from '@/components/collector/openVibration'
import { openPage } from '@/router'
import { onPageShow } from '@/runtime'
import { useLoginStore } from '@/store/modules/loginStore'
import type { ShownItem } from './executions'

/** The vibration measurement that an item may demand before it is submitted. */
export function useCollection(item: () => ShownItem | undefined) {
  const result = shallowRef<api.VibrationResult>()

  const isRequired = computed(() => Boolean(item()?.deviceCollectors?.length))
  const isCollected = computed(() => Object.keys(result.value ?? {}).length > 0)
  /** Only Android phones reach the collector. */
  const isIos = computed(() => useLoginStore().platform === 'ios')
  const iosText = '请使用Android设备采集数据'

  const label = computed(() => {
    if (isCollected.value) return '查看结果'
    return isIos.value ? iosText : '点击振动采集'
  })

  async function refresh() {
    const asked = item()
    if (!isRequired.value || !asked?.taskItemId) return
    const answer = await api.fetchCollectInfoData({ taskId: asked.taskItemId }).catch(() => undefined)
    if (answer && asked.taskItemId === item()?.taskItemId) result.value = answer
  }

  watch(item, (next, last) => {
    // What is known of an item holds while that item is loaded anew, also when asking again fails.
    if (next?.taskItemId !== last?.taskItemId) result.value = undefined
    void refresh()
  })
  // The measurement is taken on a page of its own.
  onPageShow(refresh)

  /** Shows the measurement, or goes to take it. */
  function open() {
    const asked = item()
    if (isCollected.value) openPage('/pages/blueTooth/collectDataShow/collectDataShow', {}, result.value!)
    else if (!isIos.value && asked) openCollection(asked)
  }

  const findMissing = () => {
    if (isRequired.value && !isCollected.value) return isIos.value ? iosText : '请采集数据'
  }

  return { isRequired, isCollected, label, open, findMissing }
}
