/** What the points are at which vibration is measured. */
export const collectorTypes: Readonly<Record<string, string | undefined>> = {
  '010000': '轴承',
  '010001': '主轴轴承',
  '020000': '齿轮',
}
