const repairmanTypes: Record<number, string> = { 1: '机械', 2: '电气' }

export function getRepairmanType(types?: readonly (string | number)[] | null) {
  if (Number(types?.[0]) === -1) return '外部协助员'
  return types?.flatMap(type => repairmanTypes[Number(type)] ?? []).join(',') || '-'
}

/** The end of a name, as it fits into a round badge. */
export const fetchLastTwoName = (name?: string | null) => [...(name ?? '')].slice(-2).join('') || '-'

/** Whether a field of a filter holds anything; zero is a choice, too. */
export const isSet = (value: unknown) =>
  Array.isArray(value) ? value.length > 0 : value === 0 || Boolean(value)

/** The icon of a filter, coloured while any of its values is set. */
export const filterIcon = (values: object) =>
  `/static/image/single/${Object.values(values).some(isSet) ? 'filter-active' : 'filter'}.png`
