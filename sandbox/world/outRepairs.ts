import { outRepairStatusEnu } from '@/common/constant/repairStatus'
import type { Device } from './devices'
import { idOf } from './lookups'
import { hoursAgo } from './time'
import type { User } from './users'

type State = keyof typeof outRepairStatusEnu

type Seed = [
  deviceName: string,
  faultDesc: string,
  repairType: string,
  state: State,
  /** 1 the company's own repair team, 2 the platform. */
  orderType: 1 | 2,
  reportedHoursAgo: number,
  /** Yuan; the order has a bill that waits to be paid. */
  unpaid?: number,
]

const companyOrders: Seed[] = [
  ['龙门加工中心', '主轴拉刀力不足，重切削时掉刀', '主轴异响', 'wait_audit', 1, 4],
  ['光纤激光切割机', '激光器功率下降，薄板切不透', '传感器失灵', 'wait_audit', 2, 22],
  ['卧式加工中心 2号', '转台定位超差，需要厂家校准', '编码器报警', 'wait_assign', 1, 27],
  ['外圆磨床 2号', '砂轮主轴轴承磨损，需外协更换', '轴承损坏', 'wait_receive', 2, 3],
  ['三坐标测量机', '测头触发不稳定', '传感器失灵', 'wait_receive', 2, 6],
  ['螺杆空压机 2号', '主机转子磨损，产气量下降', '气压不足', 'wait_repair', 2, 30],
  ['数控折弯机', '油缸不同步，折弯角度不一致', '液压系统漏油', 'wait_repair', 1, 33],
  ['桥式起重机 10吨', '减速机齿轮打齿', '轴承损坏', 'repairing', 2, 50],
  ['数控车床 4号', '主轴电机绕组绝缘下降', '电机过载', 'repairing', 2, 56],
  ['立式加工中心 2号', '刀库伺服驱动器损坏', '伺服驱动器报警', 'repairing', 1, 70],
  ['冷冻干燥机', '压缩机不启动，制冷剂泄漏', '接触器烧毁', 'hang', 2, 95],
  ['焊接机器人 2号', '第六轴减速机间隙大', '丝杠间隙过大', 'transferring', 2, 100],
  ['平面磨床 1号', '床身导轨需要刮研', '导轨磨损', 'wait_check', 1, 120],
  ['低压配电柜', '智能电容器损坏，功率因数偏低', '线路短路', 'wait_check', 2, 130, 3260],
  ['四柱液压机', '主油缸密封更换后仍有内漏', '液压系统漏油', 'wait_rectify', 1, 160],
  ['斜床身数控车床', '液压卡盘油路改造', '油压不足', 'rectifying', 1, 180],
  ['立式加工中心 1号', '丝杠与轴承整套更换', '丝杠间隙过大', 'complete_warranty', 2, 320, 8600],
  ['数控车床 1号', '数控系统主板维修', '系统黑屏', 'timeout_warranty', 2, 410],
  ['冷却塔', '风机叶轮更换并做动平衡', '轴承损坏', 'complete', 1, 700],
  ['电动叉车 1号', '电池组容量衰减，更换电芯', '电机过载', 'complete', 2, 900],
  ['无心磨床', '导轮修整器丝杠卡滞', '丝杠间隙过大', 'timeout', 2, 1100],
  ['卧式加工中心 1号', '光栅尺损坏，备件停产', '编码器报警', 'repair_fail', 2, 1300],
  ['桥式起重机 5吨', '遥控器改造', '通讯中断', 'audit_fail', 1, 60],
  ['电动叉车 2号', '更换驱动轮', '轴承损坏', 'cancel', 2, 260],
]

/** Orders of the lightweight user, who names his devices himself. */
const personalOrders: Seed[] = [
  ['二手数控车床', '主轴不转，面板报警 E-07', '伺服驱动器报警', 'repairing', 2, 7],
  ['小型空压机', '压力上不去', '气压不足', 'wait_receive', 2, 2],
  ['台式钻床', '主轴晃动', '轴承损坏', 'wait_check', 2, 60, 480],
  ['二手数控车床', '卡盘夹不紧', '卡盘夹不紧', 'complete', 2, 800],
]

export function createOutRepairs(devices: Device[], users: User[]) {
  const lead = users.find(user => user.manager)!
  const owner = users.find(user => user.userType === '2')!
  const reporters = users.filter(user => user.positionName === '车间主任')

  const create = (seed: Seed, index: number, reporter: User) => {
    const [deviceName, faultDesc, repairType, state, orderType, reported, unpaid] = seed
    const id = 8001 + index
    return {
      id,
      orderId: id + 10000,
      repNumber: `WW${hoursAgo(reported).slice(2, 10).replaceAll('-', '')}${String(index + 1).padStart(3, '0')}`,
      tenantId: reporter.tenantId,
      companyName: reporter.companyName,
      state: outRepairStatusEnu[state] as number,
      orderType,
      subType: 1,
      device: devices.find(one => one.deviceName === deviceName),
      deviceName,
      faultDesc,
      repairType: [idOf(repairType)],
      faultType: repairType,
      organName: reporter.organName,
      reporter,
      createdTime: hoursAgo(reported),
      repExpEndTime: hoursAgo(reported - 72),
      totalPrice: unpaid,
      unpaid: unpaid ? 1 : 0,
      rejectReason: undefined as string | undefined,
    }
  }

  return [
    ...companyOrders.map((seed, index) =>
      create(seed, index, index % 3 ? lead : reporters[index % reporters.length]),
    ),
    ...personalOrders.map((seed, index) => create(seed, companyOrders.length + index, owner)),
  ]
}

export type OutRepair = ReturnType<typeof createOutRepairs>[number]
