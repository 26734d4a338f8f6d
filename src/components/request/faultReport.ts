import * as api from '@/common/api'
import type { FaultTag } from '@/components/form/faultTags'
import type { UploadEntry } from '@/components/media/useMediaTiles'

/** What providers can be asked for: the `subType` of a request. */
export const services = { repair: 1, installation: 2, maintenance: 3 }

/** Kinds of fault: their ids and names, the tags that they offer, and those chosen among them. */
export const createKinds = () => ({
  /** The type of device that can have them. */
  deviceTypeId: '' as api.Id,
  repairType: [] as api.Id[],
  repairTypeName: '',
  offeredTags: [] as FaultTag[],
  tags: [] as FaultTag[],
})

/** What is wrong with a device, or is wanted for it, as a form holds it. */
export const createFault = (subType = services.repair) => ({
  subType,
  /** "0" the device is stopped, "1" it still runs. */
  haltFlag: '',
  ...createKinds(),
  faultDesc: '',
  /** Address of the spoken note, on the phone or in object storage. */
  voicePath: '',
  files: [] as UploadEntry[],
})

export type FaultReport = ReturnType<typeof createFault>

/** The chosen tags by their kinds of fault, in the order of their choice. */
function groupTags(tags: readonly FaultTag[]) {
  const groups = new Map<api.Id, api.Id[]>()
  for (const { repairTypeId, id } of tags) groups.set(repairTypeId, [...(groups.get(repairTypeId) ?? []), id])
  return [...groups].map(([repairTypeId, ids]) => ({ repairTypeId, tags: ids }))
}

/** The fault as a request carries it. The spoken note goes into object storage first. */
export async function sendableFault({
  haltFlag,
  repairType,
  faultDesc,
  tags,
  voicePath,
  files,
}: FaultReport) {
  return {
    haltFlag,
    repairType,
    faultDesc,
    repairTags: groupTags(tags),
    voiceFiles: await api.uploadVoiceFile(voicePath),
    picFiles: files.filter(({ type }) => type === 0),
    videoFiles: files.filter(({ type }) => type !== 0),
  }
}

const stored = (type: 0 | 1, files: readonly api.UploadedFile[] = []) =>
  files.map((file): UploadEntry => ({ ...file, type, url: file.viewPath, fileName: '', success: true }))

/** The fault of an order, for the request that takes its place. */
export const faultOfOrder = ({
  deviceTypeId,
  repairTypeIds,
  repairTypes,
  faultDesc,
  voiceFiles,
  picFiles,
  videoFiles,
}: api.OutRepairDevice) => ({
  deviceTypeId: deviceTypeId ?? '',
  repairType: repairTypeIds ?? [],
  repairTypeName: repairTypes?.join(',') ?? '',
  faultDesc: faultDesc ?? '',
  voicePath: voiceFiles?.[0]?.viewPath ?? '',
  files: [...stored(0, picFiles ?? []), ...stored(1, videoFiles ?? [])],
})
