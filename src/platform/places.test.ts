import { expect, it, vi } from 'vitest'
import { describeLocation, geocode, searchPlaces } from './places'

/** A map provider that answers by operation; what it does not know it refuses. */
function startProvider(answers: Record<string, object>) {
  const requests: URL[] = []
  vi.stubGlobal('fetch', async (address: string) => {
    const url = new URL(address)
    requests.push(url)
    const answer = answers[url.pathname.split('/v3/')[1]!]
    return Response.json(answer ? { status: '1', ...answer } : { status: '0' })
  })
  return requests
}

it('asks for an address as it was written', async () => {
  const requests = startProvider({ 'geocode/geo': { geocodes: [{ province: '江苏省' }] } })
  expect(await geocode('A座&B座 #3=东门')).toEqual({ province: '江苏省' })
  expect(requests[0]!.searchParams.get('address')).toBe('A座&B座 #3=东门')

  startProvider({ 'geocode/geo': { geocodes: [] } })
  expect(await geocode('无此地')).toBeUndefined()
})

it('names a municipality once', async () => {
  const region = { province: '北京市', city: [], district: '朝阳区', adcode: '110105' }
  const addressComponent = { ...region, streetNumber: { street: '建国路', number: '1号' } }
  startProvider({ 'geocode/regeo': { regeocode: { addressComponent, pois: [] } } })
  const found = await describeLocation({ longitude: 116.4, latitude: 39.9 })
  expect(found?.address).toBe('北京市朝阳区建国路1号')
})

it('finds no address at sea, where the provider answers empty parts', async () => {
  const addressComponent = { province: [], city: [], district: [], adcode: [], streetNumber: { street: [] } }
  startProvider({ 'geocode/regeo': { regeocode: { addressComponent, pois: [] } } })
  expect(await describeLocation({ longitude: 0, latitude: 0 })).toBeUndefined()
})

it('looks far away for what is not near, and gives every place a whole address', async () => {
  const point = { location: '120.1,31.2', pname: '江苏省', cityname: '常州市', adname: '武进区' }
  const pois = [
    { ...point, name: '智造园', address: '澄湖路18号' },
    { ...point, name: '望江村', address: [] },
  ]
  const requests = startProvider({ 'place/around': { pois: [] }, 'place/text': { pois } })
  const places = await searchPlaces('江', { longitude: 120, latitude: 31 })
  expect(requests.map(({ pathname }) => pathname.split('/').at(-1))).toEqual(['around', 'text'])
  expect(places).toEqual([
    { name: '智造园', address: '江苏省常州市武进区澄湖路18号', longitude: 120.1, latitude: 31.2 },
    { name: '望江村', address: '江苏省常州市武进区望江村', longitude: 120.1, latitude: 31.2 },
  ])

  startProvider({})
  await expect(searchPlaces('江')).rejects.toThrow()
})
