/*
 * Builds the ledger of the main company's machines from short seed rows. Detailed seeds and
 * mass-produced simple devices pass through the same enter function, which turns a row and its
 * running number into a full record with ids, asset number, dates, value, picture and a
 * responsible person from the department. Because so much hangs on the running number, the
 * position of a row is part of a device's identity. The record's shape also defines the Device
 * type.
 */
import { deviceStatusEnu } from '@/common/constant/device'
import { ownFiles } from '../paths'
import { company, departmentName } from './company'
import { idOf } from './lookups'
import { extra } from './size'
import { dateOn, hoursAgo, onDay } from './time'
import type { User } from './users'

/** Of a monitored device that can't be reached. */
export const offline = 51

/** 42 working, 43 stopped, 44 standby, 45 abnormal. */
type RunState = 42 | 43 | 44 | 45 | typeof offline

/**
 * An empty control system means that the machine has none. Without a run state the device isn't
 * monitored.
 */
type Seed = [
  deviceName: string,
  typeName: string,
  organId: number,
  model: string,
  maker: string,
  controlSystem: string,
  /** Years since it was put into production. */
  age: number,
  /** Only for a monitored device. */
  runState?: RunState,
]

/**
 * Add rows with care: one put in the middle shifts the ids and asset numbers of all later ones,
 * and even one at the end shifts the simple devices, whose numbers follow on.
 */
const seeds: Seed[] = [
  ['数控车床 1号', '数控车床', 111, 'HY-CK6140', '衡驭机床', 'QH-20T', 6, 42],
  ['数控车床 2号', '数控车床', 111, 'HY-CK6140', '衡驭机床', 'QH-20T', 6, 42],
  ['数控车床 3号', '数控车床', 111, 'HY-CK6150', '衡驭机床', 'LT-28T', 5, 44],
  ['数控车床 4号', '数控车床', 111, 'HY-CK6150', '衡驭机床', 'LT-28T', 5, 45],
  ['数控车床 5号', '数控车床', 111, 'HY-CK6180', '衡驭机床', 'QH-50i', 3, 42],
  ['斜床身数控车床', '数控车床', 111, 'LT-XT46', '岭拓精机', 'LT-28T', 2, 42],
  ['立式加工中心 1号', '立式加工中心', 112, 'LT-V850', '岭拓精机', 'LT-35M', 7, 42],
  ['立式加工中心 2号', '立式加工中心', 112, 'LT-V850', '岭拓精机', 'LT-35M', 7, 43],
  ['立式加工中心 3号', '立式加工中心', 112, 'LT-V1160', '岭拓精机', 'QH-30M', 4, 42],
  ['立式加工中心 4号', '立式加工中心', 112, 'LT-V1160', '岭拓精机', 'QH-30M', 4, 42],
  ['卧式加工中心 1号', '卧式加工中心', 112, 'LT-H630', '岭拓精机', 'YS-900E', 3, 44],
  ['卧式加工中心 2号', '卧式加工中心', 112, 'LT-H630', '岭拓精机', 'YS-900E', 3, 51],
  ['龙门加工中心', '龙门加工中心', 112, 'HY-G2516', '衡驭机床', 'YS-900E', 5, 42],
  ['外圆磨床 1号', '外圆磨床', 113, 'CR-M1432', '澄刃磨床', 'YS-800', 8, 42],
  ['外圆磨床 2号', '外圆磨床', 113, 'CR-M1432', '澄刃磨床', 'YS-800', 8],
  ['平面磨床 1号', '平面磨床', 113, 'CR-M7130', '澄刃磨床', '', 9],
  ['平面磨床 2号', '平面磨床', 113, 'CR-M7140', '澄刃磨床', '', 4],
  ['无心磨床', '无心磨床', 113, 'CR-M1080', '澄刃磨床', '', 10],
  ['光纤激光切割机', '激光切割机', 114, 'SG-F3015', '铄光激光', 'YS-800', 3, 42],
  ['数控折弯机', '数控折弯机', 114, 'JY-W160', '钧压重工', 'YS-800', 5],
  ['焊接机器人 1号', '焊接机器人', 114, 'ZY-R1440', '织焰机器人', '', 2, 42],
  ['焊接机器人 2号', '焊接机器人', 114, 'ZY-R1440', '织焰机器人', '', 2, 44],
  ['四柱液压机', '液压机', 115, 'JY-Y315', '钧压重工', '', 11],
  ['桥式起重机 10吨', '桥式起重机', 115, 'QY-LH10', '擎岳起重', '', 9],
  ['桥式起重机 5吨', '桥式起重机', 112, 'QY-LD05', '擎岳起重', '', 7],
  ['螺杆空压机 1号', '螺杆空压机', 123, 'QD-A55', '穹源动力', '', 6, 42],
  ['螺杆空压机 2号', '螺杆空压机', 123, 'QD-A55', '穹源动力', '', 6, 43],
  ['冷冻干燥机', '冷冻干燥机', 123, 'CL-D10', '澈冷设备', '', 6],
  ['低压配电柜', '配电柜', 123, 'QD-P630', '穹源动力', '', 12, 42],
  ['冷却塔', '冷却塔', 123, 'CL-T100', '澈冷设备', '', 8],
  ['三坐标测量机', '三坐标测量机', 131, 'ZC-M1086', '准川计量', '', 4],
  ['电动叉车 1号', '电动叉车', 140, 'CA-E30', '驰岸叉车', '', 3],
  ['电动叉车 2号', '电动叉车', 140, 'CA-E20', '驰岸叉车', '', 5],
  ['数控车床 6号', '数控车床', 111, 'HY-CK6180', '衡驭机床', 'QH-50i', 0],
  ['工业冷水机', '工业冷水机', 123, 'CL-W20', '澈冷设备', '', 0],
  ['摇臂钻床', '摇臂钻床', 115, 'HY-Z3050', '衡驭机床', '', 18],
]

/** What every workshop has many of, too simple for plans and monitoring. */
const series: [typeName: string, organId: number, model: string, maker: string, count: number][] = [
  ['普通车床', 115, 'HY-C6140', '衡驭机床', 28],
  ['升降台铣床', 115, 'HY-X6132', '衡驭机床', 22],
  ['摇臂钻床', 115, 'HY-Z3032', '衡驭机床', 36],
  ['内圆磨床', 113, 'CR-M2110', '澄刃磨床', 24],
  ['冲床', 114, 'JY-J21', '钧压重工', 34],
  ['悬臂吊', 140, 'QY-BZD', '擎岳起重', 26],
  ...extra(50, (index): (typeof series)[number] => [
    '工业清洗机',
    1000 + index,
    `CL-X${100 + index}`,
    '澈冷设备',
    100,
  ]),
]

/**
 * Ages go round from 3 to 11 years, so none of the series counts as new. They have no control
 * system, which also keeps them out of the guarantee in enter.
 */
const simpleDevices = [
  ...series.flatMap(([typeName, organId, model, maker, count]) =>
    Array.from({ length: count }, (_, index): Seed => [
      `${typeName} ${index + 1}号`,
      typeName,
      organId,
      model,
      maker,
      '',
      3 + (index % 9),
    ]),
  ),
  // Each workshop has a monitored one, of a type of its own.
  ...extra(300, (index): Seed => {
    // Fifty types to a group: index 57 is 专用设备2-8 in department 1057. The ids match the extra
    // departments of the company, so both counts belong together.
    const typeName = `专用设备${Math.floor(index / 50) + 1}-${(index % 50) + 1}`
    return [typeName, typeName, 1000 + index, `ZC-Z${100 + index}`, '准川计量', '', 5, 42]
  }),
]

/** Which drawing shows a type of device, by a word of its name. */
const drawings = {
  龙门: 'gantry',
  加工中心: 'machining-centre',
  车床: 'lathe',
  磨床: 'grinder',
  铣床: 'machining-centre',
  激光切割机: 'laser-cutter',
  折弯机: 'press',
  液压机: 'press',
  冲床: 'press',
  钻床: 'drill',
  机器人: 'robot',
  起重机: 'crane',
  悬臂吊: 'crane',
  叉车: 'forklift',
  空压机: 'compressor',
  干燥机: 'compressor',
  冷水机: 'compressor',
  配电柜: 'cabinet',
  冷却塔: 'cooling-tower',
  测量机: 'measuring-machine',
}

export function devicePicture(typeName: string) {
  // The first word that occurs wins, so the order of the drawings matters: 龙门加工中心 also contains
  // 加工中心 but gets the gantry because 龙门 stands before it.
  const name = Object.entries(drawings).find(([word]) => typeName.includes(word))?.[1]
  // Stays undefined for a type that no word matches, such as 工业清洗机, instead of pointing to a
  // picture that doesn't exist.
  return name && `${ownFiles}pictures/devices/${name}.svg`
}

/** The company's own additional fields of a device. */
export const assetFields = [
  { fieldId: 71, fieldName: '保管部门', fieldType: 'organization' },
  { fieldId: 72, fieldName: '额定功率', fieldType: 'text' },
  { fieldId: 73, fieldName: '安装位置', fieldType: 'text' },
  { fieldId: 74, fieldName: '是否特种设备', fieldType: 'select' },
]

/** Machines that make the product, with the plants that they need. */
export const createDevices = (users: User[]) => enter(seeds, 1, users)

/**
 * Goes on after the last seed: with 36 seeds the first simple device is LL-037, with id 3037 and
 * assetId 5037.
 */
export const createSimpleDevices = (users: User[]) => enter(simpleDevices, seeds.length + 1, users)

/** Enters them into the ledger. */
function enter(devices: Seed[], firstNumber: number, users: User[]) {
  const inDepartment = (organId: number) => users.filter(user => user.organId === organId)
  return devices.map((seed, place) => {
    const [deviceName, typeName, organId, model, maker, controlSystem, age, runState] = seed
    // Counts from zero over both lists, while the printed number is one higher.
    const index = firstNumber - 1 + place
    const people = inDepartment(organId)
    // Only a two-year-old machine with a control system is still under guarantee. Among the seeds
    // that is 斜床身数控车床, at index 5, which gets mftrAssetId 8905; the welding robots are as old but
    // have no control system and get -1.
    const isGuaranteed = age === 2 && Boolean(controlSystem)
    // Three digits at least; from 1000 on the number simply grows longer.
    const number = String(index + 1).padStart(3, '0')
    // Index and age together spread the values. At index 5 and age 2 the machine was produced 752
    // days ago and entered 745 days ago, a week later. A machine of age 0 is entered hours ago
    // instead, so it shows up as new. The keys 71 to 74 in extra are the fieldIds of assetFields
    // and have to change with them. In a department without users the index modulo zero is NaN,
    // finds nobody, and responsible becomes an empty string.
    return {
      id: 3001 + index,
      assetId: 5001 + index,
      tenantId: company.tenantId,
      organId,
      organName: departmentName(organId),
      state: stateOf(deviceName),
      deviceName,
      assetNumber: `LL-${number}`,
      assetCode: `GDZC-${Number(dateOn(0).slice(0, 4)) - age}-${number}`,
      deviceTypeId: idOf(typeName),
      deviceType: typeName,
      typeName,
      deviceClass: age > 8 ? 'B类' : 'A类',
      deviceModel: model,
      controlSystem,
      controlSystemIdStr: controlSystem ? String(idOf(controlSystem)) : undefined,
      equFactory: maker,
      equFactoryIdStr: String(idOf(maker)),
      // Some makers still answer for what they have built.
      mftrAssetId: isGuaranteed ? 8900 + index : -1,
      mftrCompanyName: isGuaranteed ? maker : undefined,
      beyond: !isGuaranteed,
      factoryNumber: `${model.replace(/\W/g, '')}${2000 + ((index * 137) % 900)}`,
      productDate: dateOn(-365 * age - index * 3 - 7),
      userYears: 10,
      useYears: 10,
      assetValue: 38_000 + ((index * 7919) % 90) * 10_000,
      responsible: people[index % people.length]?.nickname ?? '',
      drawPath: devicePicture(typeName)!,
      createdTime: age ? onDay(-365 * age - index * 3, '09:30') : hoursAgo(20 + index),
      repairEnable: 1,
      extra: JSON.stringify({
        71: organId,
        72: `${7.5 + (index % 6) * 5.5} kW`,
        73: `${departmentName(organId)} ${String.fromCharCode(65 + (index % 4))}区`,
        74: typeName === '桥式起重机' || typeName === '电动叉车' ? '是' : '否',
      }),
      runState,
    }
  })
}

/**
 * Compares whole names, so renaming a seed changes its state. The numbered drills of the series,
 * such as 摇臂钻床 1号, stay enabled; only the old one without a number is disabled.
 */
function stateOf(deviceName: string): number {
  if (deviceName === '数控车床 6号' || deviceName === '工业冷水机') return deviceStatusEnu.pending
  return deviceName === '摇臂钻床' ? deviceStatusEnu.disable : deviceStatusEnu.enable
}

/**
 * Follows from what enter returns, so a field added there becomes part of the type by itself.
 */
export type Device = ReturnType<typeof createDevices>[number]
