import { areaList } from '@vant/area-data'
import type { Backend } from '../backend'
import { company } from '../world/company'

interface Region {
  province: string
  city: string
  district: string
  adcode: string
}

const home: Region = { province: '江苏省', city: '常州市', district: '武进区', adcode: company.areaCode }

export function regionOf(adcode: string): Region {
  const { province_list, city_list, county_list } = areaList
  return {
    province: province_list[`${adcode.slice(0, 2)}0000`],
    city: city_list[`${adcode.slice(0, 4)}00`] ?? '',
    district: county_list[adcode] ?? '',
    adcode,
  }
}

/** Whether a region is, or lies in, one whose code ends in zeros; all lie in none. */
export const isWithin = (area = '', adcode = '') => adcode.startsWith(area.replace(/(00)+$/, ''))

/** Finds the region that an address names: the smallest one whose name and whose province or city stand in it. */
function readRegion(address: string) {
  if (/^\d+\.\d+,\d+\.\d+$/.test(address)) return home
  const codes = [areaList.county_list, areaList.city_list, areaList.province_list].flatMap(list =>
    Object.keys(list).filter(code => address.includes(list[code])),
  )
  const regions = codes.map(regionOf)
  return (
    regions.find(({ province, city }) => address.includes(city) || address.includes(province)) ?? regions[0]
  )
}

const seeds: [name: string, street: string][] = [
  ['砺岚智造园', '澄湖路18号'],
  ['砺岚智造园 东门', '澄湖路20号'],
  ['砺岚智造园 二厂区', '望江路6号'],
  ['澄湖产业服务中心', '澄湖路66号'],
  ['嘉禾精密加工店', '稻香街102号'],
  ['拓锋机床维修队', '锻造路9号'],
  ['园区备件中心仓', '仓前路31号'],
  ['望江物流园', '望江路88号'],
  ['澄湖人才公寓', '书院街15号'],
  ['锻造路加油站', '锻造路57号'],
  ['稻香街便民市场', '稻香街40号'],
  ['澄湖社区医院', '书院街2号'],
  ['澄湖公交首末站', '澄湖路101号'],
  ['望江广场', '望江路150号'],
]

/** They lie around whoever looks for them. */
const placesAround = (location = company.position) =>
  seeds.map(([name, street], index) => {
    const [longitude, latitude] = location.split(',').map(Number)
    const distance = 60 + index * 130
    const angle = index * 2.4
    const degrees = distance / 111_000
    return {
      id: `P${index + 1}`,
      name,
      address: `${home.province}${home.city}${home.district}${street}`,
      location: `${(longitude + degrees * Math.cos(angle)).toFixed(6)},${(latitude + degrees * Math.sin(angle)).toFixed(6)}`,
      pname: home.province,
      cityname: home.city,
      adname: home.district,
      adcode: home.adcode,
      distance: String(distance),
    }
  })

/** The web service of the map provider: geocoding and the search for places. */
export function places({ app }: Backend) {
  const success = { status: '1', info: 'OK' }

  app.get('/v3/geocode/geo', context => {
    const region = readRegion(context.req.query('address') ?? '')
    const geocodes = region ? [{ country: '中国', ...region, location: company.position }] : []
    return context.json({ ...success, count: String(geocodes.length), geocodes })
  })

  app.get('/v3/geocode/regeo', context => {
    const [{ name, address }, ...pois] = placesAround(context.req.query('location'))
    const [street, number] = seeds[0][1].split(/(?<=路)/)
    return context.json({
      ...success,
      regeocode: {
        formatted_address: `${address}${name}`,
        addressComponent: { country: '中国', ...home, township: '', streetNumber: { street, number } },
        pois,
      },
    })
  })

  app.on('GET', ['/v3/place/text', '/v3/place/around'], context => {
    const { keywords = '', location } = context.req.query()
    const pois = placesAround(location).filter(place => `${place.name}${place.address}`.includes(keywords))
    return context.json({ ...success, count: String(pois.length), pois })
  })
}
