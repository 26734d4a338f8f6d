import { namedGet, namedPost, quiet, type Id } from '../operation'

/** Monitored devices by what monitors them. */
export const getMonitorCount = namedPost<Record<'currentNumber' | 'vibrationNumber' | 'cncNumber', number>>(
  '/device/api/monitor/device/count',
  { header: quiet },
)
/** Monitored devices by their health. */
export const getHealthCount = namedPost<
  Record<'monitorNum' | 'healthNum' | 'goodNum' | 'normalNum' | 'dangerNum', number>
>('/device/api/monitor/health/count', { header: quiet })
/** The health of one device, by its id, out of 100. */
export const getHealthState = namedGet<{ deviceScore?: number }, Id>('/device/api/monitor/healthState/{arg}')
