import { Haptics, ImpactStyle, NotificationType } from '@capacitor/haptics'

/** Tells a hand in a glove how it went: one short beat for good, several for bad. */
export function vibrate(outcome: 'good' | 'bad') {
  const beats =
    outcome === 'good'
      ? Haptics.impact({ style: ImpactStyle.Heavy })
      : Haptics.notification({ type: NotificationType.Error })
  // Whoever can't feel it sees it.
  beats.catch(() => {})
}
