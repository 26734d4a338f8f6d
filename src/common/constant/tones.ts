/** The colours of marks, each as text that can be read in daylight on a tint of its own. */
export const tones = {
  teal: { color: '#0f7869', background: '#ddf5f0' },
  indigo: { color: '#5763b7', background: '#ecedfd' },
  rust: { color: '#af4409', background: '#f7e6dc' },
  blue: { color: '#335ed8', background: '#e3eaff' },
  lime: { color: '#457945', background: '#ecf8e9' },
  azure: { color: '#1b66c1', background: '#dfecfb' },
  sky: { color: '#30748e', background: '#e6f6fa' },
  amber: { color: '#896522', background: '#fbf1df' },
  red: { color: '#c51b25', background: '#fbdfe0' },
  grey: { color: '#686b70', background: '#f1f1f1' },
  cyan: { color: '#277390', background: '#e4f6fc' },
  green: { color: '#34782e', background: '#e6f5e2' },
  aqua: { color: '#38757b', background: '#e9f8f8' },
  petrol: { color: '#097283', background: '#dceef1' },
  silver: { color: '#6a6e77', background: '#f8f8f8' },
}

export type Tone = keyof typeof tones
