import { formatWarnLabel, formatWarnState } from '@/common/help'

type Level = number | undefined

/** Colours of the rings around a level, from the inside out. */
const colors: Record<number, string[]> = {
  0: ['#3b6ffc', '#aac1ff', '#d9e3ff'],
  1: ['#ffae47', '#fcdfba', '#fef5e8'],
  2: ['#fd821b', '#ffd1ab', '#fff2e7'],
  3: ['#ff0000', '#ff9191', '#ffe2e2'],
}

const unknown = ['#98a2b3', 'var(--line)', 'var(--surface)']

export const ringColors = (level: Level) => colors[level ?? -1] ?? unknown

/** The name of a level; an unknown one must not pass for a sound device. */
export const warnLabel = (level: Level) => (formatWarnState(level) === '-' ? '-' : formatWarnLabel(level))
