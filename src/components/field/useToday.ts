import dayjs from 'dayjs'
import { onScopeDispose, readonly, ref } from 'vue'
import { getDate } from '@/common/help'
import { onPageShow } from '@/runtime'

/** The present day as year-month-day: a page that stays open overnight, or through a night shift, has the new one. */
export function useToday() {
  const today = ref(getDate())
  let midnight: ReturnType<typeof setTimeout> | undefined

  function look() {
    today.value = getDate()
    clearTimeout(midnight)
    midnight = setTimeout(look, dayjs().add(1, 'day').startOf('day').diff())
  }

  // The phone stops the clock of an app in the background.
  onPageShow(look)
  onScopeDispose(() => clearTimeout(midnight))
  return readonly(today)
}
