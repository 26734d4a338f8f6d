import type { CollectPoint } from '../inspection'
import { post, quiet, type Id } from '../operation'

/** One sample of the collector: "0x" and four hexadecimal digits for each axis. */
export interface VibrationSample {
  x: string
  y: string
  z: string
}

export interface VibrationUpload extends Pick<CollectPoint, 'collectorId' | 'collectorTypeId' | 'mainDoa'> {
  /** The task item; only this operation spells it in lower case. */
  taskid: Id
  assetId: Id
  /** Samples of all measurements. */
  data: VibrationSample[]
  /** Sampling frequency in hertz, such as "416". */
  freq: string
  samplingNum: number
  tenantId: Id
}

type Axis = 'X' | 'Y' | 'Z'

/** Analysis of the samples of one task item; without any fields while there are none. */
export type VibrationResult = Partial<
  Record<`${'mean' | 'rms' | 'pf' | 'kurtosis'}${Axis}`, number> &
    Record<`fft${Axis}` | 'freqDomianX' | 'timeDomainX' | 'x' | 'y' | 'z', number[]> & {
      gatherDate: string
      fs: number
      samplingNum: number
      mainDoa: string
      collectorTypeId: string
    }
>

export const updatePatrolCollectedData = post<void, VibrationUpload>('/vibration/vibration/getVibration')
export const fetchCollectInfoData = post<VibrationResult, { taskId: Id }>(
  '/algorithm/vibrationresult/assembly/interface',
)
export const fetchCollectEnable = post<unknown, { taskId: Id }>(
  '/algorithm/vibrationresult/assembly/existence',
  { header: quiet },
)
