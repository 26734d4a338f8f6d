import { shallowRef } from 'vue'
import { loadPart } from '@/runtime'
import { deepTransformTreeMap, listToTree, type TreeMapEntry, type ValueNode } from './tree'

type Code = string | number | null | undefined

const regionMap = shallowRef<Record<string, TreeMapEntry<ValueNode>>>({})
let loading: Promise<ValueNode[]> | undefined

/** Below a municipality the level of the cities names none. */
const municipality = /^(11|12|31|50)0100$/
const districts = '市辖区'

/** The regions of one level; the first `digits` of a code are those of the level above. */
const level = (regions: Record<string, string>, digits: number) =>
  Object.entries(regions).map(([value, name]) => ({
    value,
    label: municipality.test(value) ? districts : name,
    parentId: value.slice(0, digits).padEnd(6, '0'),
  }))

async function load() {
  const { areaList } = await loadPart(() => import('@vant/area-data'))
  const { province_list: provinces, city_list: cities, county_list: counties } = areaList
  const tree: ValueNode[] = listToTree([...level(provinces, 0), ...level(cities, 2), ...level(counties, 4)], {
    id: 'value',
  })
  regionMap.value = deepTransformTreeMap(tree, { id: 'value', name: 'label' })
  return tree
}

/** The provinces with their cities and districts. They are many, so they come when first asked for. */
export function loadRegionData() {
  loading ??= load().catch(error => {
    loading = undefined
    throw error
  })
  return loading
}

/*
 * The names of a region's code. In templates and computed values they are "-" until the data has come and then right
 * by themselves; other code awaits `loadRegionData()` first.
 */

function namesOf(code: Code, digits: number) {
  if (!code) return []
  loadRegionData().catch(() => {})
  return regionMap.value[String(code).slice(0, digits).padEnd(6, '0')]?.nameList ?? []
}

/** Province, city and district, as far as the code goes. */
export const getAreaName = (code: Code) => namesOf(code, 6).join('-') || '-'

export const getProvinceCityName = (code: Code) => namesOf(code, 4).slice(0, 2).join('-') || '-'

export const getProvinceName = (code: Code) => namesOf(code, 2)[0] ?? '-'

/** The city; of a municipality its own name, or with `below` that of the level below it. */
export function getCityName(code: Code, below = false) {
  const [province = '-', city = province] = namesOf(code, 4)
  return !below && (city === districts || city === '县') ? province : city
}
