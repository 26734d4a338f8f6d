import { onScopeDispose } from 'vue'

/** What has got lost, by how it is asked for again. */
const lost = new Set<() => unknown>()

/**
 * What has got lost has seldom been alone: as soon as one of them comes after all, the others are asked for again, also
 * where no button offers it. The answer takes whether a question got lost.
 */
export function useSecondTry(ask: () => unknown) {
  let isGone = false
  onScopeDispose(() => {
    isGone = true
    lost.delete(ask)
  }, true)
  return (isLost: boolean) => {
    if (isLost) return void (isGone || lost.add(ask))
    if (!lost.delete(ask)) return
    const others = [...lost]
    lost.clear()
    for (const askAgain of others) void askAgain()
  }
}
