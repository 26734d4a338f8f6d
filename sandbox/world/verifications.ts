/*
 * Builds one planned verification for each seed, filling it with details of the device that the
 * seed names and of the officer in charge.
 */
import type { VerificationPlan } from '@/common/api'
import { verificationStatusEnu } from '@/common/constant/device'
import { company, departmentName } from './company'
import type { Device } from './devices'
import { dateOn, hoursAgo } from './time'
import type { User } from './users'

/**
 * A name here has to match a device's exactly: without a match, reading its organId throws.
 */
const seeds: [deviceName: string, planName: string, state: keyof typeof verificationStatusEnu][] = [
  ['三坐标测量机', '三坐标测量机年度检定', 'pending'],
  ['螺杆空压机 1号', '储气罐压力表检定', 'pending'],
  ['桥式起重机 10吨', '起重机特种设备年检', 'enable'],
]

interface Verification extends VerificationPlan {
  tenantId: number
  membName: string
  createdTime: string
}

export function createVerifications(devices: Device[], users: User[]) {
  // The first user with this position goes into all the plans, so one has to exist.
  const officer = users.find(user => user.positionName === '计量员')!
  // Plans start 10, 15 and 20 days ahead and end two days later; they were created 15, 35 and 55
  // hours ago.
  return seeds.map(([deviceName, planName, state], index): Verification => {
    const device = devices.find(one => one.deviceName === deviceName)!
    return {
      id: 6701 + index,
      tenantId: company.tenantId,
      planName,
      description: '委托市计量中心上门检定，检定期间设备停用半天',
      planState: verificationStatusEnu[state],
      regularStartTime: dateOn(10 + index * 5),
      regularEndTime: dateOn(12 + index * 5),
      useOrganId: device.organId,
      useOrganName: departmentName(device.organId),
      drawPath: device.drawPath,
      deviceName,
      assetNumber: device.assetNumber,
      empno: 'LL0131',
      membName: officer.nickname,
      phone: officer.phone,
      organName: officer.organName,
      positionsName: officer.positionName,
      createdTime: hoursAgo(15 + index * 20),
    }
  })
}
