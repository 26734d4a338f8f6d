import { watch } from 'vue'
import type { Id } from '@/common/api'
import { usePageData } from '@/components/list/usePageData'
import { useCommonStore } from '@/store/modules/commonStore'

/** Figures of the workshop that the person has chosen, or of all, as they are when he comes to see them. */
export function useScopedData<Data>(
  request: (scope: { organId: Id }) => Promise<Data>,
  options?: Parameters<typeof usePageData>[1],
) {
  const common = useCommonStore()
  const figures = usePageData(() => request({ organId: common.warnOrganId ?? '' }), options)
  watch(() => common.warnOrganId, figures.restart)
  return figures
}
