import * as api from '@/common/api'
import { billTypeEnu, deviceStatusEnu, documentKind } from '@/common/constant'
import { coverDeviceStatus, dayRange, timeFormat, timeObjFormat } from '@/common/help'
import { findPath, getReparTypeName } from '@/common/utils'
import { useLoginStore } from '@/store/modules/loginStore'
import { makeRows, placeRows } from '../ledgerRows'
import { addDisplay, displayed, rows } from '../display'
import { existing } from '../existing'
import { getBillModel } from './approve'
import { getAssetFields } from './common'
import type { InspectionType } from './inspections'
import { getSummaryList } from './work'

/* The ledger */

/** The devices in use. */
export const getDeviceList = (query: api.DeviceQuery) =>
  api.getDeviceList({
    state: deviceStatusEnu.enable,
    xfields: 'device_name,da.created_time',
    xorders: 'desc,desc',
    ...query,
  })

export const getDeviceInfo = async (params: api.ById) => {
  const device = existing(await api.getDeviceInfo(params), '设备')
  return {
    ...device,
    labelInfo: coverDeviceStatus(device.state),
    contentList: [
      ...rows({ 设备名称: device.deviceName }),
      ...placeRows(device),
      ...rows({ 创建时间: device.createdTime }),
      ...makeRows(device),
    ],
  }
}

/** A device's entry in the ledger, for those who decide on it. */
export const getDeviceEntry = async (params: api.ById) => {
  const device = existing(await api.getDeviceInfo(params), '设备')
  const { state, drawPath, deviceName, createdTime } = device
  return {
    ...device,
    labelInfo: coverDeviceStatus(state),
    contentList: [
      ...rows({
        设备主图: { type: 'image', content: drawPath },
        设备名称: deviceName,
        创建时间: createdTime,
      }),
      ...placeRows(device),
      ...makeRows(device),
    ],
  }
}

/** Whether the user decides on the entry, in the state that it is in. */
export const getDeviceApprover = async ({
  id,
  state,
  organId,
}: Pick<api.DeviceAsset, 'id' | 'state' | 'organId'>) =>
  state === deviceStatusEnu.pending
    ? getBillModel({ billType: billTypeEnu.device, organId, id, authType: 'approve' })
    : { isApproveman: false, pendingTaskId: '' }

function readValues(extra?: string | null): Record<string, unknown> {
  try {
    return (JSON.parse(extra || '{}') as Record<string, unknown> | null) ?? {}
  } catch {
    // The device can be shown without them.
    return {}
  }
}

/** The fields that the company has added to its devices; `extra` holds the values of one device. */
export const getExpandRows = async (extra?: string | null, tenantId?: api.Id) => {
  const values = Object.entries(readValues(extra))
  if (!values.length) return []
  const [fields, departments] = await Promise.all([
    getAssetFields(tenantId === undefined ? undefined : { tenantId }),
    api.getDepartmentList().catch(() => []),
  ])
  return values.flatMap(([id, value]) => {
    const field = fields[id]
    if (!field) return []
    const isDepartment = field.type === 'organization'
    const department = isDepartment && findPath(departments ?? [], value as api.Id, { id: 'organId' }).at(-1)
    return { title: field.name, content: department ? department.organName : (value as string) }
  })
}

/* The work on a device */

const isInspection = (type: number): type is InspectionType =>
  [billTypeEnu.check, billTypeEnu.patrol, billTypeEnu.preserve].some(one => one === type)

/** What waits for the user on a device. */
export const getDeviceApproveList = displayed(api.getPendingTask, ({ typeId, extJson }) => {
  const { planId, planName, planItem, desc, dueTime } = extJson ?? {}
  return {
    taskTitle: extJson && documentKind(typeId)?.word,
    planId,
    contentItem: isInspection(typeId)
      ? rows({ 计划名称: planName, 待执行项目: planItem })
      : rows({ 故障描述: desc, 维修期限: dueTime }),
  }
})

/** Orders to outside providers that were about a device. */
export const getDeviceOutRepairRecordList = async (query: api.DeviceRecordQuery) => {
  const types = await api.getRepairTypeTree()
  return addDisplay(await api.getDeviceOutRepairRecordList(query), order => ({
    contentList: rows({
      故障类别: getReparTypeName(order.repairType, types) || '-',
      故障描述: order.faultDesc,
      报修时间: timeObjFormat(order.createdTime),
      维修期限: { content: timeObjFormat(order.repExpEndTime), tone: 'blue' },
    }),
  }))
}

/** The spares that were replaced on a device within some days. */
export const getReplacementList = ({
  days,
  ...query
}: api.Paging & { assetId: api.Id; days: readonly string[] }) => {
  const [startOperationTime, endOperationTime] = dayRange(days)
  const { tenantId: companyTenantId = '' } = useLoginStore().userInfo
  return productRecords({ ...query, companyTenantId, startOperationTime, endOperationTime })
}
const productRecords = displayed(api.productRecords, record => ({
  contentList: rows({
    备件名称: record.productName,
    规格型号: record.modelType,
    数量: record.productNum,
    更换时间: timeFormat(record.operationTime, 'yyyy-mm-dd hh:MM:ss'),
  }),
}))

/** The spares that the company keeps for a device. */
export const getDeviceProducts = displayed(
  (query: api.Paging & { assetId: api.Id }) => api.getSparepartList({ ...query, usageType: 1 }),
  spare => ({ contentList: rows({ 备件编号: spare.productNumber, 规格型号: spare.productModel }) }),
)

/** How often a device was inspected within some days, and what became of its orders. */
export const getDeviceStatistics = async (assetId: api.Id, days: readonly string[]) => {
  const [startTime, endTime] = dayRange(days)
  const scope = { queryType: 1, assetOrUsers: [assetId], organIds: [1] }
  const { summaryList } = await getSummaryList({ startTime, endTime, ...scope, format: '' })
  const count = (
    type: InspectionType,
    ...outcomes: ('completeNum' | 'abnormalNum' | 'finishPasses' | 'finishUnpasses')[]
  ) => {
    const summary = summaryList.find(({ billType }) => billType === type)
    return {
      title: `${documentKind(type)?.word}次数`,
      count: outcomes.reduce((sum, outcome) => sum + Number(summary?.[outcome] ?? 0), 0),
    }
  }
  return {
    inspections: [
      count(billTypeEnu.preserve, 'finishPasses', 'finishUnpasses'),
      count(billTypeEnu.check, 'completeNum', 'abnormalNum'),
      count(billTypeEnu.patrol, 'completeNum', 'abnormalNum'),
    ],
    charts: summaryList.filter(({ billType }) => !isInspection(billType)),
  }
}
