import { get, namedGet, nothing, post, quiet, type Id, type PageResult, type Paging } from '../operation'

/* Device types */

/** A device type of the platform and those within it. */
export interface RetailDeviceType {
  id: Id
  dicName: string
  parentId?: Id
  drawPath?: string
  children?: RetailDeviceType[]
}

export const getDeviceTypeList = get<RetailDeviceType[]>('/device/api/retail/deviceType/query/all')
export const getDeviceTypePage = get<PageResult<RetailDeviceType>, Paging & { dicName: string }>(
  '/device/api/retail/deviceType/query/page',
)
export const getAllDeviceType = namedGet<RetailDeviceType[]>('/device/api/retail/deviceType/query/all')
/** A flat list: `parentId` makes the tree. */
export const getAdminDeviceType = get<RetailDeviceType[]>('/device/api/sysBack/query/deviceType', {
  send: nothing,
})
export const getPlatIdByDeviceTypeId = get<unknown, Id>('/device/api/retail/deviceType/query/platId/{arg}')
export const getCncList = get('/device/api/deviceAsset/query/list/cnc')
export const getEquFactoryList = get('/device/api/deviceAsset/query/list/equFactory')

/* Faults */

/** A kind of fault and those within it; `tag` holds its fault tags, joined by commas. */
export interface RepairTypeNode {
  id: Id
  name: string
  parentId?: Id
  tag?: string
  children?: RepairTypeNode[]
}

export const getRepairTypeTree = get<RepairTypeNode[]>('/out-repair/api/repairType/tree')
/** The kinds of fault of one device type, by its id. */
export const getFaultTypeTree = namedGet<RepairTypeNode[], Id>('/out-repair/api/repairType/refs/{arg}')
export const getTmpRepairType = getFaultTypeTree
export const getRepairTypeByDeviceTypeId = getFaultTypeTree
export const getLightTypeList = post<unknown, Id[]>(
  '/out-repair/api/lightweight/repairOrder/repairType/query/list',
  { header: quiet },
)

export interface FaultLevelNode {
  id: Id
  name: string
  /** What the level means. */
  note?: string
  children?: FaultLevelNode[]
}

export const getFaultLevelTree = namedGet<FaultLevelNode[]>('/device/api/faultLevel/tree')

/* Dictionaries */

/** An entry of the out-repair dictionaries. */
export interface RepairDictionary {
  id: Id
  parentId?: Id
  dicCode?: string
  dicName: string
  dicValue?: string
  /** Fault tags of a kind of fault, joined by commas. */
  tag?: string
  childList?: RepairDictionary[]
  children?: RepairDictionary[]
}

export const getOutRepairTypes = get<RepairDictionary[], { code: string }>(
  '/out-repair/api/outRepairDic/{code}',
  { send: nothing },
)
export const fetchRepairMaps = get<RepairDictionary[]>('/out-repair/api/repairer/query/repair/type', {
  send: nothing,
})
