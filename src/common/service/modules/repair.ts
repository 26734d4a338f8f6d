import * as api from '@/common/api'
import { billTypeEnu, documentKind, repairStatusEnu } from '@/common/constant'
import { useCommonStore } from '@/store/modules/commonStore'
import { useLoginStore } from '@/store/modules/loginStore'
import { existing } from '../existing'
import { getBillModel } from './approve'
import { inspections } from './inspections'

/* In-house orders: repair and maintenance run the same course through twin operations. */

/** A picture of a form, which stores it as soon as it is picked. */
export type FormPicture = Partial<api.UploadedFile> & { url?: string }

type OrderForm = Omit<api.RepairOrderForm, 'files'> & { files: FormPicture[] }
type CompletionForm = Omit<api.CompletionForm, 'files'> & { files: FormPicture[] }

/** What the server keeps of them. */
const toStored = (files: readonly FormPicture[]) =>
  files.filter(({ url }) => url).map(({ url, archivePath }) => ({ viewPath: url, archivePath }))

const maintenanceSubtype = 2

/** What tells the kinds apart. */
interface Kind {
  type: (typeof billTypeEnu)['repair' | 'maintenance']
  server: typeof api.inHouse.repair
  /** The server takes the pictures of a new order as the form gives them. */
  takesFormPictures?: boolean
}

/* @__NO_SIDE_EFFECTS__ */
function operations({ type, server, takesFormPictures }: Kind) {
  return {
    type,
    /** 维修 or 维护: titles, buttons and messages are made of it. */
    word: documentKind(type)!.word,

    ...server,
    /** An order that is still being written, for its form. Its kind and the recording stand in the whole order alone. */
    getBrief: async (params: api.ById) => {
      const [{ assetId, assetNumber, deviceName, ...draft }, { subtype, voiceFiles }] = await Promise.all([
        server.getBrief(params),
        api.inHouse.repair.getDetail(params),
      ])
      return {
        ...draft,
        subtype,
        voiceFiles,
        deviceInfo: { assetId, assetNumber, deviceName },
        imageList: (draft.fileArchives ?? []).map(({ viewPath }) => ({ url: viewPath })),
      }
    },
    post: ({ files, ...form }: OrderForm) =>
      server.post({ ...form, files: takesFormPictures ? files : toStored(files) }),
    put: ({ files, ...form }: OrderForm) => server.put({ ...form, files: toStored(files) }),
    /** Reports the work as done. */
    complete: ({ files, ...record }: CompletionForm) =>
      server.complete({ ...record, files: toStored(files) }),
  }
}

export const inHouse = {
  repair: operations({
    type: billTypeEnu.repair,
    server: api.inHouse.repair,
    takesFormPictures: true,
  }),
  maintenance: operations({
    type: billTypeEnu.maintenance,
    server: api.inHouse.maintenance,
  }),
}

export type InHouseOperations = (typeof inHouse)['repair']

/** The kind by what pages call it: the bill type or the subtype of maintenance orders; anything else is a repair. */
export const inHouseKind = (type?: api.Id) =>
  [billTypeEnu.maintenance, maintenanceSubtype].some(code => code === Number(type))
    ? inHouse.maintenance
    : inHouse.repair

/* The rest serves orders of both kinds. */

const isUser = (id?: api.Id) => id !== undefined && String(id) === String(useLoginStore().userInfo.userId)

/** An order of either kind, and whose it is. */
export const getRepairDetail = async (params: api.ById) => {
  const order = existing(await api.inHouse.repair.getDetail(params), '维修单')
  return {
    ...order,
    hangFlag: Boolean(order.hangFlag),
    helpFlag: order.helpFlag ?? 0,
    isRepairman: isUser(order.userInfo?.userId),
    /** Accepts the finished work. */
    isCheckman: (order.checkMan ?? []).some(isUser),
    /** Decides on a request for assistants. */
    isAssistantConfirmer: (order.assistantConfirms ?? []).some(isUser),
  }
}

const { approving, assigning, pending, running, hang, accepting } = repairStatusEnu

/** Who decides in which state. */
const deciders: Partial<Record<number, Parameters<typeof getBillModel>[0]['authType']>> = {
  [approving]: 'approve',
  [assigning]: 'distribution',
  [pending]: 'Hang',
  [running]: 'Hang',
  [hang]: 'Hang',
  [accepting]: 'check',
}

/** Tells whether the user decides on an order in its present state. */
export const getRepairApprover = async (
  { id, organId, state }: Pick<api.RepairOrder, 'id' | 'organId' | 'state'>,
  billType: api.Id,
) => {
  const authType = deciders[state]
  return authType
    ? getBillModel({ billType, organId, id, authType })
    : { isApproveman: false, pendingTaskId: '' }
}

type Fault = Pick<api.RepairOrder, 'assetId' | 'faultDesc' | 'repNumber'>

/** Earlier orders of a kind about the same fault. */
export async function findSimilarOrders({ assetId, faultDesc, repNumber }: Fault, orderType: number) {
  const { tenantId = '' } = useLoginStore().userInfo
  const query = {
    tenant_id: tenantId,
    asset_id: assetId,
    fault_des: faultDesc,
    rep_number: repNumber,
    order_type: [orderType],
  }
  const orders = (await api.postRecommendOrder(query, api.background)) ?? []
  return orders.map(({ id, rep_number, order_type, fault_desc, created_time, state }) => ({
    id,
    repNumber: rep_number,
    orderType: order_type,
    faultDesc: fault_desc,
    createdTime: created_time,
    state,
  }))
}

const inHouseOrders = 3

export const getSimilarOrders = (order: Fault) => findSimilarOrders(order, inHouseOrders)

/** What the inspections of a device have found wrong lately. */
export const getAbnormalItems = async ({ assetId }: { assetId: api.Id }) => {
  const { check, patrol, preserve } = inspections
  const [abCheckList, abPatrolList, abPreserveList] = await Promise.all(
    [check, patrol, preserve].map(
      async family => (await family.getTaskHisList({ assetId, size: 3, current: 1 }, api.background)).records,
    ),
  )
  return { abCheckList, abPatrolList, abPreserveList }
}

const repairModule = 97

/** Asks which modules the company has, and keeps whether its own repair orders are among them. */
export const getRepairAuth = async (header?: api.Header) => {
  const { tenantId = '' } = useLoginStore().userInfo
  const modules = (await api.getRepairAuth({ id: tenantId }, header)) ?? []
  useCommonStore().setIsShowRepair(modules.some(({ resourceId }) => resourceId === repairModule))
  return modules
}
