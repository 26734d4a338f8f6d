import type { ManufacturerAsset } from '@/common/api'
import { ownFiles } from '../paths'
import { company } from './company'
import { devicePicture } from './devices'
import { dateOn } from './time'
import type { User } from './users'

type Seed = [
  deviceName: string,
  typeName: string,
  model: string,
  /** Days since it left the factory. */
  age: number,
  customer: string,
]

const seeds: Seed[] = [
  ['高刚性立式加工中心', '立式加工中心', 'LL-V855', 40, '澄湖精密零件有限公司'],
  ['高刚性立式加工中心', '立式加工中心', 'LL-V855', 96, '澄湖精密零件有限公司'],
  ['双工位立式加工中心', '立式加工中心', 'LL-V1270D', 130, '云栈汽车部件有限公司'],
  ['斜床身数控车床', '数控车床', 'LL-T46X', 150, '嘉禾精密加工店'],
  ['斜床身数控车床', '数控车床', 'LL-T46X', 210, '启明轴业有限公司'],
  ['双主轴双刀塔车铣复合数控车床（带自动送料与在线测量）', '数控车床', 'LL-T52-2S', 260, '启明轴业有限公司'],
  ['卧式加工中心', '卧式加工中心', 'LL-H630', 330, '云栈汽车部件有限公司'],
  ['桥式龙门加工中心', '龙门加工中心', 'LL-G3020', 410, '远岫模具有限公司'],
  ['数控外圆磨床', '外圆磨床', 'LL-M1332', 520, '启明轴业有限公司'],
  ['精密平面磨床', '平面磨床', 'LL-M7150', 640, '远岫模具有限公司'],
  ['精密平面磨床', '平面磨床', 'LL-M7150', 700, '长汀工具厂'],
  ['数控车床', '数控车床', 'LL-CK6150', 880, '长汀工具厂'],
  ['数控车床', '数控车床', 'LL-CK6140', 1100, '东篱农机有限公司'],
]

const archive = (archiveName: string, viewPath: string) => ({ archiveName, viewPath, archivePath: viewPath })

/** The machines that the company has built and sold, the newest to an individual customer. */
export const createProducts = (
  users: User[],
): (ManufacturerAsset & { assetId: number; tenantId: number })[] =>
  seeds.map(([deviceName, typeName, model, age, customer], index) => ({
    id: 8801 + index,
    assetId: 8801 + index,
    refAssetId: 8851 + index,
    tenantId: company.tenantId,
    deviceName,
    assetNumber: `${model.replace(/\W/g, '')}${String(900 - index * 37).padStart(4, '0')}`,
    typeName,
    deviceClass: typeName,
    deviceModel: model,
    equFactory: company.companyName,
    organName: customer,
    // One whose picture nobody has taken yet.
    drawPath: index === 2 ? undefined : devicePicture(typeName),
    productDate: dateOn(-age),
    deadline: dateOn(730 - age),
    beyond: age > 730,
    createdTime: `${dateOn(-age)} 10:20:00`,
    refTenantId: index ? undefined : users.find(user => user.userType === '2')?.tenantId,
    extra: JSON.stringify({ 72: `${11 + (index % 4) * 3.5} kW`, 74: '否' }),
    archives: [
      archive('出厂合格证.pdf', `${ownFiles}documents/${encodeURIComponent('出厂合格证')}.pdf`),
      archive('铭牌.png', devicePicture(typeName)!),
    ],
  }))
