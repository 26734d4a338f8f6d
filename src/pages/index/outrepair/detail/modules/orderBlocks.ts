import type { OrderSpare, RectifyRecord, RepairRecord, UploadedFile } from '@/common/api'
import { imageHelper } from '@/common/image'
import { rows, type DisplayRow, type OutRepairView } from '@/common/service'
import { getAreaName } from '@/common/utils'
import { arrivals } from '@/components/request/visit'

/* What the cards of an outside order tell, as rows. */

const serviceKinds: Record<number, string | undefined> = { 2: '设备安装调试', 3: '设备保养' }

/** Recording, pictures and videos need no label. */
const media = (
  voiceFiles?: UploadedFile[] | null,
  pictures?: readonly UploadedFile[] | null,
  videos?: readonly UploadedFile[] | null,
): DisplayRow[] => [
  { type: 'voice', content: voiceFiles?.[0]?.viewPath, show: voiceFiles?.[0]?.viewPath },
  { type: 'image', content: pictures, show: pictures?.[0]?.viewPath },
  { type: 'video', content: videos, show: videos?.[0]?.viewPath },
]

/** The device as it was reported. */
export function assetInfo({ deviceInfo: device, subType = 1, isFullRepair }: OutRepairView) {
  const service = serviceKinds[subType]
  const hasMaker = device.mftrAssetId && Number(device.mftrAssetId) !== -1
  const facts = rows({
    设备主图: { type: 'image', content: device.drawPath || imageHelper.assetDefault },
    维修设备: device.deviceName,
    所属部门: { content: device.organName, show: isFullRepair },
    设备编号: { content: device.assetNumber, show: isFullRepair },
    设备分类: device.deviceType,
    数控系统: device.cnc,
    设备厂家: device.manufacturer,
    型号: device.deviceModel,
    制造厂商: { content: device.mftrCompanyName, show: hasMaker },
    质保期: {
      content: `${device.deadline}${device.beyond ? '(已过质保期)' : '(质保期内)'}`,
      show: device.deadline,
    },
    故障类别: service ?? device.repairTypes?.join(','),
    [service ? '备注说明' : '故障现象']: device.faultDesc,
  })
  const tags: DisplayRow = {
    type: 'tags',
    tone: 'grey',
    content: device.repairTags,
    show: device.repairTags?.length,
  }
  return [...facts, tags, ...media(device.voiceFiles, device.picFiles, device.videoFiles)]
}

/** Who has ordered the repair, and whom to call. */
export function clientInfo({ customerInfo: client, isFullRepair }: OutRepairView) {
  const principals = client.principals ?? []
  const arrival = arrivals.find(({ value }) => value === client.expectedArrivalHours)
  const person = (name?: string, phone?: string) => ({ type: 'phone' as const, content: [{ name, phone }] })
  const tags: DisplayRow = { type: 'tags', content: client.tags, show: client.tags?.length }
  const facts = rows({
    省市区: getAreaName(client.companyAreaCode),
    详细地址: client.companyAddress,
    报修时间: client.createdTime,
    报修人: { ...person(client.reportUserName, client.reportUserPhone), show: isFullRepair },
    验收人: {
      type: 'phone',
      content: principals.map(one => ({ name: one.principalUserName, phone: one.principalUserPhone })),
      show: isFullRepair && principals.length,
    },
    联系人: { ...person(client.contactUserName, client.contactUserPhone), show: client.contactUserName },
    期望到场时间: { content: arrival?.text, show: !isFullRepair },
  })
  return [...rows({ 企业名称: client.companyName }), tags, ...facts]
}

const isPicture = ({ archiveType }: { archiveType: string }) => archiveType === 'picture'

/** What the repairman has done, first or when he came back; the two name their times differently. */
function workInfo(record: RepairRecord & RectifyRecord, resultName: string, subType = 1) {
  const { voiceFiles, picFiles, videoFiles, files, checkStatus, remark } = record
  const expected = record.repExpEndTime ?? record.recExpEndTime
  const actual = record.repEndTime ?? record.recEndTime
  const set = (content?: string) => ({ content, show: content })
  const results = rows({
    预估完成时间: set(expected),
    实际完成时间: set(actual),
    [subType === 2 ? '安装调试结果' : resultName]: set(record.repRecordDesc),
    静态精度检验: set(record.staticAccuracyCheck),
    动态切削测试: set(record.dynamicCuttingTest),
  })
  const attachments = files ?? []
  const verdict = rows({
    验收结果: {
      content: checkStatus === 1 ? '通过 ' : '不通过',
      tone: checkStatus === 1 ? 'green' : 'red',
      show: checkStatus,
    },
    未通过原因: set(remark),
  })
  return [
    ...results,
    ...media(
      voiceFiles,
      [...(picFiles ?? []), ...attachments.filter(isPicture)],
      [...(videoFiles ?? []), ...attachments.filter(file => !isPicture(file))],
    ),
    ...verdict,
  ]
}

/** The present records of repair and rectification, or when they are expected. */
export function workRecords(order: OutRepairView) {
  const { repairRecords, rectifyRecords, repExpEndTime, recExpEndTime, subType } = order
  const repair = repairRecords?.[0] ?? (repExpEndTime ? { repExpEndTime } : undefined)
  const rectification = rectifyRecords?.[0] ?? (recExpEndTime ? { recExpEndTime } : undefined)
  return [
    ...(repair ? [{ title: '维修记录', rows: workInfo(repair, '维修结果', subType) }] : []),
    ...(rectification ? [{ title: '整改记录', rows: workInfo(rectification, '整改结果', subType) }] : []),
  ]
}

/** Spares that somebody brings along. */
export const spareRows = ({ files, productName, productModel, stockNum }: OrderSpare) =>
  rows({
    备件图片: { type: 'image', content: files, show: files?.length },
    备件名称: productName,
    型号: productModel,
    数量: stockNum,
  })
