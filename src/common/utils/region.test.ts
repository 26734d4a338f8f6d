import { computed } from 'vue'
import { expect, it } from 'vitest'
import { getAreaName, getCityName, getProvinceCityName, getProvinceName, loadRegionData } from './region'

it('names a region as soon as the data has come', async () => {
  const name = computed(() => getAreaName('320505'))
  expect(name.value).toBe('-')
  await loadRegionData()
  expect(name.value).toBe('江苏省-苏州市-虎丘区')
})

it.each([
  [getAreaName, '32', '江苏省'],
  [getAreaName, '110101', '北京市-市辖区-东城区'],
  [getAreaName, '999999', '-'],
  [getAreaName, '', '-'],
  [getCityName, '320505', '苏州市'],
  [getCityName, '110101', '北京市'],
  [getCityName, '500229', '重庆市'],
  [getCityName, '999999', '-'],
  [getProvinceCityName, '320505', '江苏省-苏州市'],
  [getProvinceName, '320505', '江苏省'],
  [getProvinceName, '990000', '-'],
])('%o of %s is %s', async (lookUp, code, expected) => {
  await loadRegionData()
  expect(lookUp(code)).toBe(expected)
})

it('names the level below a municipality on request', async () => {
  await loadRegionData()
  expect(getCityName('110101', true)).toBe('市辖区')
})
