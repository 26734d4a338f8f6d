/** The value of a design token: a canvas knows no variables. */
export const token = (name: string) =>
  getComputedStyle(document.documentElement).getPropertyValue(`--${name}`).trim()

/** Colours of the parts of a chart that bring none of their own. */
export const palette = [
  '#3a6efc',
  '#36bffa',
  '#12b76a',
  '#ffb020',
  '#f97066',
  '#7a5af8',
  '#0e9384',
  '#98a2b3',
]

/** The colour of one part among any number: after those of the palette each lies far from its neighbours. */
export const partColor = (index: number) => palette[index] ?? `hsl(${(index * 137.5) % 360} 60% 60%)`

/** The app's look for charts of every kind. */
export function chartTheme() {
  const line = { lineStyle: { color: token('line') } }
  const axis = {
    axisLine: line,
    axisTick: { show: false },
    axisLabel: { color: token('text-muted'), fontSize: 11 },
    splitLine: line,
  }
  return {
    color: palette,
    backgroundColor: 'transparent',
    textStyle: { fontFamily: getComputedStyle(document.body).fontFamily },
    legend: { textStyle: { color: token('text-muted') } },
    tooltip: { textStyle: { color: token('text'), fontSize: 12 }, confine: true },
    categoryAxis: { ...axis, splitLine: { show: false } },
    valueAxis: { ...axis, axisLine: { show: false } },
    radar: {
      axisName: { color: token('text-muted') },
      axisLine: line,
      splitLine: line,
      splitArea: { show: false },
    },
  }
}
