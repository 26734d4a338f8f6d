/** The colours of every picture: the app's own blue, and accents that each stand for something. */
export const blue = '#3a6efc'
export const orange = '#ff8a3d'
export const green = '#17b26a'
export const red = '#f04438'
export const violet = '#7c5cfc'
export const teal = '#10b3b8'
export const amber = '#f5a81c'
export const white = '#ffffff'
export const ink = '#182338'
export const slate = '#667085'
export const silver = '#a3adbd'
export const tabGrey = '#c0c6ce'

/** One tint per feature family; families that share one never stand side by side. */
export const family = {
  check: blue,
  patrol: teal,
  preserve: green,
  repair: orange,
  outRepair: violet,
  approve: amber,
  device: blue,
  people: blue,
  spare: green,
  purchase: teal,
  knowledge: teal,
  money: amber,
  warning: red,
}

const channel = (color: string, at: number) => parseInt(color.slice(at, at + 2), 16)

/** `share` of the way from one colour to another. */
export function mix(from: string, to: string, share: number) {
  const mixed = [1, 3, 5].map(at => Math.round(channel(from, at) * (1 - share) + channel(to, at) * share))
  return '#' + mixed.map(value => value.toString(16).padStart(2, '0')).join('')
}

export const tint = (color: string, strength = 0.12) => mix(white, color, strength)
