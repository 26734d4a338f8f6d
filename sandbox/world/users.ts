import { refuse } from '../envelope'
import { company, departmentName, platform } from './company'
import { extra } from './size'

export type System = 'company' | 'admin'

export interface User {
  userId: number
  system: System
  phone: string
  password: string
  nickname: string
  realName: string
  /** Contains "2" for a user of the lightweight edition. */
  userType: '1' | '2'
  tenantId: number
  companyName: string
  organId: number
  organName: string
  positionName: string
  /** Managers hold every right and decide on what waits for approval. */
  manager: boolean
  enable: boolean
  /** Signed in with a temporary password, which has to be changed first. */
  resetFlag: boolean
  /** Repairmen only: what they are good at and how many orders they can still take. */
  adeptDomain?: string
  workState?: WorkState
  payPassword?: string
  /** Park operators only: on duty. */
  atWork?: boolean
  /** The home page's own set of operations, as the app stored it. */
  homeConfig?: string
}

/** 0 off today, 1 free, 2 has orders, 3 full. */
type WorkState = 0 | 1 | 2 | 3

/** The operators who decide: the demo operator first. */
export const decidingOperators = (users: User[]) =>
  users.filter(({ system, manager }) => system === 'admin' && manager)

/** Everybody sees what his company has, or has built; the operators of the park see all of it. */
export const maySee = (user: User, owner: { tenantId: number; mftrTenantId?: number }) =>
  user.system === 'admin' || [owner.tenantId, owner.mftrTenantId].includes(user.tenantId)

/** Somebody of the same company, to whom work can be given. */
export const colleagueOf = ({ users }: { users: User[] }, user: User, userId: unknown) =>
  users.find(one => one.userId === Number(userId) && one.tenantId === user.tenantId) ??
  refuse('该人员不在本企业')

export const demoPassword = 'Demo@2026'

export const demoPhones = {
  company: '13800000001',
  lightweight: '13800000002',
  admin: '13800000003',
  both: '13800000004',
}

export function createUser(user: Partial<User> & Pick<User, 'userId' | 'phone' | 'nickname'>): User {
  return {
    system: 'company',
    password: demoPassword,
    realName: user.nickname,
    userType: '1',
    tenantId: company.tenantId,
    companyName: company.companyName,
    organId: 101,
    organName: departmentName(user.organId ?? 101),
    positionName: '',
    manager: false,
    enable: true,
    resetFlag: false,
    ...user,
  }
}

const team = (names: string, organId: number, positionName: string, skills?: string[]) =>
  names.split(' ').map((nickname, index) => ({
    nickname,
    organId,
    positionName,
    ...(skills && {
      adeptDomain: skills[index % skills.length],
      workState: ([1, 2, 1, 3, 2, 0] as const)[index % 6],
    }),
  }))

const mechanics = ['主轴与传动', '液压与润滑', '导轨与丝杠', '刀库与换刀机构', '起重与输送']
const electricians = ['数控系统', '伺服与变频', '低压配电', '传感与检测']

const staff = [
  ...team('方志衡 许承泽', 121, '机修班长', mechanics),
  ...team(
    '邵立群 温继光 柯明远 樊振业 尹修平 祝长青 霍正阳 管少峰 游文韬 阮国梁 边永昌 庄稼祥',
    121,
    '机修工',
    mechanics,
  ),
  ...team('凌子昂', 122, '电修班长', electricians),
  ...team('季云舟 骆书恒 简明哲 鲍延川 欧文博 车怀瑾 裴一鸣 项南星 佟海川', 122, '电修工', electricians),
  ...team('谈守义 卫东篱', 123, '动力站值班员'),
  ...team('滕向东 焦若兰', 111, '车间主任'),
  ...team('甘雨桐 柴景行 桑晓峰', 111, '数控操作工'),
  ...team('詹仲文 芮思远', 112, '加工中心操作工'),
  ...team('鞠长河 封小满', 113, '磨工'),
  ...team('储天佑 晏清和', 114, '焊接操作工'),
  ...team('宫羽飞', 115, '装配钳工'),
  ...team('蒲静怡', 131, '计量员'),
  ...team('麦冬青 明佳宁', 140, '仓库管理员'),
  ...team('颜书雅', 150, '采购专员'),
]

const surnames = '赵钱孙李周吴郑王冯陈褚卫蒋沈韩杨朱秦尤许'
const givenNames = '建国 海燕 志强 丽华 晓东 春梅 永康 秀英 文斌 雪峰 佳琪 振宇 玉兰 德明 思源'.split(' ')

const nameAt = (index: number) =>
  surnames[index % 20] + givenNames[Math.floor(index / 20) % 15] + (Math.floor(index / 300) || '')

/** Colleagues of a large company: the first 400 are repairmen. */
const crowd = extra(3000, index => ({
  ...team(
    nameAt(index),
    index < 400 ? 121 : 1000 + (index % 300),
    index < 400 ? '机修工' : '操作工',
    index < 400 ? mechanics : undefined,
  )[0],
  workState: index < 400 ? ([1, 2, 3, 0] as const)[index % 4] : undefined,
  userId: 100_001 + index,
  phone: String(13900000001 + index),
}))

const operators = [
  ...'纪北辰 苗安然 闵知行 尚云深 单若水 展鹏程 岑夏至 花木青 娄景明 步青云 屠思齐'.split(' '),
  ...extra(500, nameAt),
]

export function createUsers(): User[] {
  const admin = { system: 'admin', tenantId: platform.tenantId, organId: platform.organId } as const
  const operator = {
    ...admin,
    companyName: platform.companyName,
    organName: '园区服务部',
    positionName: '园区运营',
  }
  return [
    createUser({
      userId: 1001,
      phone: demoPhones.company,
      nickname: '周启衡',
      organId: 120,
      positionName: '设备主管',
      manager: true,
    }),
    createUser({
      userId: 1002,
      phone: demoPhones.lightweight,
      nickname: '陆嘉禾',
      userType: '2',
      tenantId: 2002,
      companyName: '嘉禾精密加工店',
      organId: 201,
      organName: '嘉禾精密加工店',
      positionName: '负责人',
    }),
    createUser({
      userId: 1004,
      phone: demoPhones.both,
      nickname: '顾明川',
      organId: 120,
      positionName: '设备经理',
      manager: true,
    }),
    ...staff.map((person, index) =>
      createUser({ ...person, userId: 1011 + index, phone: String(13800000101 + index) }),
    ),
    ...crowd.map(createUser),
    createUser({ ...operator, userId: 9003, phone: demoPhones.admin, nickname: '程若溪', manager: true }),
    createUser({ ...operator, userId: 9004, phone: demoPhones.both, nickname: '顾明川', manager: true }),
    ...operators.map((nickname, index) =>
      createUser({
        ...operator,
        userId: 9011 + index,
        phone: String(13800000901 + index),
        nickname,
        atWork: index % 3 !== 2,
      }),
    ),
  ]
}
