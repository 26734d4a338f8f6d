import { GivenUp } from '@/components/form/useTask'
import { toast } from '@/runtime'

/** The backend answers nothing to a request for spares that it has not taken. */
export function checkTaken(answer: unknown) {
  if (answer) return
  toast('申请失败！')
  throw new GivenUp()
}
