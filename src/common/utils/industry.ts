import type { ValueNode } from './tree'

export interface IndustryNode extends ValueNode {
  /** The letter of the section. */
  parentId: string
  children: IndustryNode[] | null
}

/** Sections of GB/T 4754-2017 with the divisions that follow each other from a first number. */
const sections: [letter: string, label: string, first: number, divisions: string][] = [
  [
    'B',
    '采矿业',
    6,
    '煤炭开采和洗选业 石油和天然气开采业 黑色金属矿采选业 有色金属矿采选业 非金属矿采选业 开采专业及辅助性活动 其他采矿业',
  ],
  [
    'C',
    '制造业',
    13,
    '农副食品加工业 食品制造业 酒、饮料和精制茶制造业 烟草制品业 纺织业 纺织服装、服饰业 ' +
      '皮革、毛皮、羽毛及其制品和制鞋业 木材加工和木、竹、藤、棕、草制品业 家具制造业 造纸和纸制品业 ' +
      '印刷和记录媒介复制业 文教、工美、体育和娱乐用品制造业 石油、煤炭及其他燃料加工业 ' +
      '化学原料和化学制品制造业 医药制造业 化学纤维制造业 橡胶和塑料制品业 非金属矿物制品业 ' +
      '黑色金属冶炼和压延加工业 有色金属冶炼和压延加工业 金属制品业 通用设备制造业 专用设备制造业 汽车制造业 ' +
      '铁路、船舶、航空航天和其他运输设备制造业 电气机械和器材制造业 计算机、通信和其他电子设备制造业 ' +
      '仪器仪表制造业 其他制造业 废弃资源综合利用业 金属制品、机械和设备修理业',
  ],
  ['D', '电力、热力、燃气及水生产和供应', 44, '电力、热力生产和供应业 燃气生产和供应业 水的生产和供应业'],
  ['E', '建筑业', 47, '房屋建筑业 土木工程建筑业 建筑安装业 建筑装饰、装修和其他建筑业'],
  [
    'G',
    '交通运输、仓储和邮政业',
    53,
    '铁路运输业 道路运输业 水上运输业 航空运输业 管道运输业 多式联运和运输代理业 装卸搬运和仓储业 邮政业',
  ],
  ['H', '住宿和餐饮业', 61, '住宿业 餐饮业'],
  [
    'I',
    '信息传输、软件和信息技术服务业',
    63,
    '电信、广播电视和卫星传输服务 互联网和相关服务 软件和信息技术服务业',
  ],
  ['O', '居民服务、修理和其他服务业', 80, '居民服务业 机动车、电子产品和日用产品修理业 其他服务业'],
  ['P', '教育', 83, '教育'],
]

/** The industries that a company can belong to. */
export const industryTree: IndustryNode[] = sections.map(([letter, label, first, divisions]) => ({
  label,
  value: letter,
  parentId: letter,
  children: divisions.split(' ').map((division, index) => ({
    label: division,
    value: String(first + index).padStart(2, '0'),
    parentId: letter,
    children: null,
  })),
}))
