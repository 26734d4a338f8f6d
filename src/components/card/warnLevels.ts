import { formatWarnLabel, formatWarnState } from '@/common/help'

type Level = number | undefined

/** Colours of the rings from the inside out, and of a collector. */
const colors: Record<number, { rings: string[]; collector: string }> = {
  0: { rings: ['#3b6ffc', '#aac1ff', '#d9e3ff'], collector: '#3b6ffc' },
  1: { rings: ['#ffae47', '#fcdfba', '#fef5e8'], collector: '#f9c481' },
  2: { rings: ['#fd821b', '#ffd1ab', '#fff2e7'], collector: '#fc826e' },
  3: { rings: ['#ff0000', '#ff9191', '#ffe2e2'], collector: '#9d1903' },
}

const unknown = {
  rings: ['var(--text-faint)', 'var(--line)', 'var(--surface)'],
  collector: 'var(--text-faint)',
}

export const warnColors = (level: Level) => colors[level ?? -1] ?? unknown

/** The name of a level; an unknown one must not pass for a sound device. */
export const warnLabel = (level: Level) => (formatWarnState(level) === '-' ? '-' : formatWarnLabel(level))
