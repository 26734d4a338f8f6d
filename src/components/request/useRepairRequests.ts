import { computed } from 'vue'
import { background, type Id } from '@/common/api'
import { billTypeEnu } from '@/common/constant'
import { imageHelper } from '@/common/image'
import * as service from '@/common/service'
import { useTask } from '@/components/form/useTask'
import type { MenuAction } from '@/components/popup/ActionMenu.vue'
import { openPage } from '@/router'
import { useAuthStore } from '@/store/modules/authStore'
import { useCommonStore } from '@/store/modules/commonStore'
import { openOutRepair } from './openOutRepair'

/** The repairs that the person may order: in the house, and from outside. */
export function useRepairRequests(assetId: () => Id) {
  const common = useCommonStore()
  const auth = useAuthStore()

  // If the company can't be asked, the answer of last time holds.
  service.getRepairAuth(background).catch(() => {})

  const { run: requestOutRepair } = useTask(() =>
    openOutRepair({ type: billTypeEnu.out_repair, assetId: assetId() }),
  )
  const inHouse: MenuAction = {
    title: '内部维修',
    icon: imageHelper.pendingRepairIcon,
    click: () => openPage('newRepair', { type: billTypeEnu.repair, assetId: assetId() }),
  }
  const outside: MenuAction = {
    title: '委外维修',
    icon: imageHelper.pendingOutRepairIcon,
    click: requestOutRepair,
  }
  return computed(() => [
    ...(common.showRepairModule ? [inHouse] : []),
    ...(auth.showOutRepair ? [outside] : []),
  ])
}
