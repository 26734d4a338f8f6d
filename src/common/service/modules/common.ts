import { toRaw } from 'vue'
import * as api from '@/common/api'
import { coverDeviceStatus, formatRunState, formatWarnLabel, removeNullOrEmpty } from '@/common/help'
import { getReparTypeName, initDictionaryData } from '@/common/utils'
import { platform } from '@/platform/device'
import { fetchText } from '@/platform/fetchText'
import {
  areNotificationsEnabled,
  canOpenSettings,
  openAppSettings,
  openLocationSettings,
  openNotificationSettings,
  requestPermission,
  type PermissionKind,
} from '@/platform/permission'
import { storage } from '@/platform/storage'
import { readLocalFile } from '@/platform/uploader'
import { showModal } from '@/runtime'
import { settings } from '@/settings'
import { useAuthStore } from '@/store/modules/authStore'
import { useLoginStore } from '@/store/modules/loginStore'
import { usePubValueTable } from '@/store/modules/pubValueTable'
import { addDisplay, rows } from '../display'

/** The company's kinds and levels of fault, also as lists. */
export const getFaultConfig = async () => {
  const config = await api.getFaultConfig()
  return {
    ...config,
    ...(config.faultType && { faultTypeList: config.faultType.split(',') }),
    ...(config.faultLevel && { faultLevelList: config.faultLevel.split(',') }),
  }
}

export const getTransferReason = async (params: api.TransferReasonQuery) => {
  const reasons = await api.getTransferReason(params)
  return { transferReasonList: (reasons ?? []).map(({ dicValue }) => ({ key: dicValue, value: dicValue })) }
}

/** Reads what the user may do in the company system. */
export const getAppAuth = async (header?: api.Header) => {
  const login = useLoginStore()
  const { accessToken } = login
  const resources = (await api.getAppAuth(undefined, header)) ?? []
  const permissions = Object.fromEntries(
    resources.filter(({ path }) => path === '/app/index').map(resource => [resource.id, resource]),
  )
  // The user may have moved to the other system meanwhile.
  if (login.accessToken === accessToken) {
    useAuthStore().setAuthList(permissions)
    login.setBtnPermission(permissions)
  }
  return permissions
}

/** What the user may do, asked for now if no answer has come yet: unknown is not forbidden. */
export async function getRights() {
  const auth = useAuthStore()
  if (!auth.authObj) await getAppAuth()
  return auth
}

/** Names and types of the fields that the company has added to its devices, by their ids. */
export const getAssetFields = async (params?: { tenantId?: api.Id }) => {
  const fields = await api.getAssetFields(params)
  return Object.fromEntries(
    (Array.isArray(fields) ? fields : []).map(({ fieldId, fieldName, fieldType }) => [
      fieldId,
      { name: fieldName, type: fieldType },
    ]),
  )
}

/** Keeps the repair dictionaries for the names of repair and repairman types. */
export const getDictionaryData = async () => {
  const entries = await api.fetchRepairMaps()
  const dictionaries = initDictionaryData(entries)
  storage.set('dictionary', dictionaries)
  storage.set('repUserTypes', dictionaries?.rep_user_type?.data)
  return entries
}

async function addFaultDisplay(
  getFaults: () => Promise<api.PageResult<api.FaultRecord>>,
  time: 'createdTime' | 'faultCreatedTime',
) {
  const [tree, faults] = await Promise.all([usePubValueTable().initRepairTypeTree(), getFaults()])
  // It is searched for each kind of each fault, which takes several times as long where its nodes are watched.
  const repairTypes = toRaw(tree)
  return addDisplay(faults, fault => ({
    title: fault.deviceName,
    contentList: rows({
      设备编号: fault.assetNumber,
      故障类别: getReparTypeName(fault.repairType, repairTypes) || fault.faultType || '-',
      故障发生时间: fault[time],
      故障描述: fault.faultDesc,
    }),
  }))
}

export const getSevenDayFailureList = (params: Parameters<typeof api.getSevenDayFailureList>[0]) =>
  addFaultDisplay(() => api.getSevenDayFailureList(params), 'createdTime')

export const getMyFailureList = (params: Parameters<typeof api.getMyFailureList>[0]) =>
  addFaultDisplay(() => api.getMyFailureList(params), 'faultCreatedTime')

const offline = 51

export const getDeviceWatchList = async (params: api.DeviceWatchQuery, header?: api.Header) => {
  const page = await api.getDeviceWatchList(removeNullOrEmpty(params), header)
  return (
    page &&
    addDisplay(page, device => ({
      title: device.deviceName,
      labelInfo: coverDeviceStatus(device.state),
      image: device.drawPath || '-',
      contentList: rows({
        设备编号: device.assetNumber || '-',
        使用部门: device.organName || '-',
        预警等级: formatWarnLabel(device.assetStatus),
        运行状态: device.onlineFlag === offline ? '离线' : formatRunState(device.runState, ''),
      }),
    }))
  )
}

export const checkAppVersion = async () => {
  const version = await api.getAppLatestVersion({ type: platform })
  useLoginStore().setVersionInfo(version)
  return version
}

/** Has a recording recognised by the speech service, whose answer holds the sentence as `result` of a JSON text. */
export async function recognizeVoiceToText(path: string, token?: string) {
  const { host, appKey, fallbackToken } = settings.speech
  // A phone's own HTTP client takes files, but no other blobs.
  const body = new File([await readLocalFile(path)], 'recording', { type: 'application/octet-stream' })
  const { status, text } = await fetchText(
    `${host}/stream/v1/asr?appkey=${encodeURIComponent(appKey)}`,
    { method: 'POST', headers: { 'X-NLS-Token': token || fallbackToken }, body },
    60_000,
  )
  return { statusCode: status, data: text }
}

async function offerSettings(permission: string, open: () => unknown) {
  const content = `暂无${permission}权限,去设置开启`
  const { confirm } = await showModal({ title: '提示', content, showCancel: canOpenSettings })
  if (confirm) open()
}

/** The phone's own switch. An iPhone leads nobody there. */
export async function offerLocationService() {
  const isReachable = canOpenSettings && platform !== 'ios'
  const way = isReachable ? '去设置开启' : '请在手机设置的“隐私与安全性-定位服务”中开启'
  const content = `手机的定位服务已关闭,${way}`
  const { confirm } = await showModal({ title: '提示', content, showCancel: isReachable })
  if (confirm && isReachable) await openLocationSettings()
}

/** Asks for a permission of the phone; `label` names it where it has been denied for good. */
export async function judgetPermission(kind: PermissionKind, label: string) {
  const answer = await requestPermission(kind)
  if (answer === 'off') void offerLocationService()
  if (answer === 'denied') void offerSettings(label, openAppSettings)
  return answer === 'granted'
}

/** Whether the phone shows the app's notifications; offers the settings when it doesn't. */
export async function judgeIosPermissionPush() {
  const enabled = await areNotificationsEnabled()
  if (!enabled) void offerSettings('APP通知', openNotificationSettings)
  return enabled
}
