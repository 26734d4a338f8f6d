import * as api from '@/common/api'
import type { Backend } from '../backend'
import { refuse } from '../envelope'

/** Share of its price that a device's maintenance costs in the first year, by the device's origin. */
const shares: Record<string, number> = { 1: 0.035, 2: 0.048, 3: 0.043, 4: 0.039, 5: 0.055, 6: 0.041 }

/** The estimate of what a year of maintenance costs. */
export function maintenanceCost({ serve }: Backend) {
  serve(api.evaluationMaintenance, ({ sent }) => {
    if (!sent.devices?.length) refuse('请添加维保设备')
    const devices = sent.devices.map(device => {
      const share = shares[device.placeOfProduction] ?? refuse('暂不支持该设备产地')
      const wear = 1 + Math.min(Number(device.serviceLife), 20) * 0.06
      return { ...device, annualCost: Math.round(Number(device.originalValue) * share * wear) }
    })
    return {
      ...sent,
      devices,
      totalCost: devices.reduce((sum, { annualCost, number }) => sum + annualCost * Number(number), 0),
    }
  })
}
