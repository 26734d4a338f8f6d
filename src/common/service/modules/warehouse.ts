import * as api from '@/common/api'

const spareCategories = '418238340416932827'

/** The tree of spare categories. */
export const fetchSpareCategories = async () => (await api.findTags({ id: spareCategories }))?.children ?? []

interface PlaceNode {
  id: api.Id
  name: string
  children?: PlaceNode[]
}

const toPlace = ({ locationId, locationName, children }: api.LocationNode): PlaceNode => ({
  id: locationId,
  name: locationName,
  children: children?.map(toPlace),
})

/** The storage locations of a warehouse; the company's own staff name their company. */
export async function fetchLocations(warehouseId: api.Id, tenantId?: api.Id) {
  const tree = await (tenantId === undefined
    ? api.fetchAdminLocationTreeByWarehouseId({ warehouseId })
    : api.fetchLocationTreeByWarehouseId({ warehouseId, tenantId }))
  return (tree ?? []).map(toPlace)
}

/** The same for operators who put something there. */
export const fetchShelves = async (warehouseId: api.Id) =>
  ((await api.queryLocationOptions({ warehouseId })) ?? []).map(toPlace)
