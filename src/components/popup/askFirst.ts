import { GivenUp } from '@/components/form/useTask'
import { showModal } from '@/runtime'

/** Asks the person of a task whether he means it. The task ends there when he turns back. */
export async function askFirst(question: Parameters<typeof showModal>[0]) {
  const { confirm } = await showModal(question)
  if (!confirm) throw new GivenUp()
}
