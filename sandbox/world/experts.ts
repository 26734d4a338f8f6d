import type { Expert } from '@/common/api'
import { ownFiles } from '../paths'

type Seed = [
  realName: string,
  expertType: string,
  expertLevel: string,
  years: number,
  /** Drawing of a device that shows the work. */
  picture: string,
  skilledField: string,
  desc: string,
  skills?: Partial<Record<'deviceTypes' | 'cncs' | 'manufacturers' | 'repairTypes', string>>,
]

const seeds: Seed[] = [
  [
    '封以恒',
    '机械专家',
    '特级',
    26,
    'machining-centre',
    '精密主轴的拆装与动平衡，高速电主轴轴承选型与预紧调整，五轴加工中心转台蜗轮副的间隙修复，大型龙门设备的几何精度恢复，以及进口机床停产备件的国产化替代。',
    '从装配钳工做起，二十六年一直在机床厂和维修现场。主持过四十多台龙门与卧式加工中心的大修，恢复后的定位精度均优于出厂标准。编写的《主轴维修作业指导》被多家企业用作内训教材，每年带徒三到五人。现场习惯先听、再摸、后拆，能不拆的绝不拆，修完一定把原因讲给操作工听。',
    {
      deviceTypes: '立式加工中心 卧式加工中心 龙门加工中心 数控车床 外圆磨床',
      cncs: 'QH-30M LT-35M YS-900E',
      manufacturers: '衡驭机床 岭拓精机',
      repairTypes: '主轴异响 主轴过热 导轨磨损 丝杠间隙过大 刀库卡刀',
    },
  ],
  [
    '宣若谷',
    '电气专家',
    '高级',
    18,
    'lathe',
    '数控系统参数恢复与通讯故障排查，伺服系统优化。',
    '长期从事数控系统与伺服驱动的维修和改造，熟悉多种系统的梯形图与参数体系，擅长在没有图纸的情况下恢复老设备。',
    {
      deviceTypes: '数控车床 立式加工中心 激光切割机',
      cncs: 'QH-20T QH-50i LT-28T YS-800',
      repairTypes: '系统黑屏 参数丢失 通讯中断 编码器报警 伺服驱动器报警',
    },
  ],
  [
    '瞿长林',
    '液压专家',
    '高级',
    21,
    'press',
    '液压机、折弯机的同步与保压故障，液压站节能改造。',
    '做过十年液压件制造，对阀和泵的内部结构了如指掌。坚持先测压力曲线再下结论。',
    {
      deviceTypes: '液压机 数控折弯机 剪板机',
      repairTypes: '液压系统漏油 油压不足 润滑泵不工作',
    },
  ],
  [
    '闻人清',
    '检测专家',
    '特级',
    15,
    'measuring-machine',
    '三坐标测量机校准，机床几何精度检测与补偿。',
    '计量专业出身，持有多项检定员资格，参与过两项行业检测规范的起草。',
    { deviceTypes: '三坐标测量机 粗糙度仪 硬度计' },
  ],
  [
    '苏定远',
    '机器人专家',
    '高级',
    11,
    'robot',
    '焊接机器人减速机更换、零点恢复与节拍优化。',
    '先后服务过六条焊接产线，擅长把停线时间压缩到一个班次以内。',
    { deviceTypes: '焊接机器人', manufacturers: '织焰机器人', repairTypes: '编码器报警 电机过载' },
  ],
  [
    '葛行舟',
    '起重专家',
    '高级',
    23,
    'crane',
    '桥式起重机安全检查、制动系统与钢丝绳更换。',
    '特种设备作业与检验双证，安全记录二十三年无事故。',
  ],
  [
    '鄢知白',
    '动力专家',
    '中级',
    12,
    'compressor',
    '空压站节能诊断，螺杆主机大修。',
    '为三十余家工厂做过空压站能耗诊断，平均节电百分之十八。',
    { deviceTypes: '螺杆空压机 冷冻干燥机', manufacturers: '穹源动力 澈冷设备' },
  ],
  [
    '霍青岩',
    '机械专家',
    '高级',
    17,
    'grinder',
    '磨床主轴与砂轮架修复，磨削振纹分析。',
    '专修磨床，振纹问题的现场解决率在九成以上。',
    { deviceTypes: '外圆磨床 平面磨床 无心磨床', manufacturers: '澄刃磨床' },
  ],
  [
    '令狐澈',
    '激光专家',
    '中级',
    8,
    'laser-cutter',
    '光纤激光器维护，切割头光路调整。',
    '熟悉从激光器到切割工艺的全流程，能远程指导多数光路问题。',
    { deviceTypes: '激光切割机', manufacturers: '铄光激光' },
  ],
  [
    '易成蹊',
    '电气专家',
    '中级',
    9,
    'cabinet',
    '低压配电与电能质量治理。',
    '持高压与低压双证，擅长配电柜改造和谐波治理。',
    { deviceTypes: '配电柜', repairTypes: '接触器烧毁 线路短路' },
  ],
  [
    '卞云峥',
    '管理专家',
    '特级',
    30,
    'gantry',
    '设备全生命周期管理，点检与预防性维护体系搭建。',
    '曾任大型制造企业设备部长，主导过三家工厂的全员生产维护体系落地。',
  ],
]

const praise = [
  '响应及时',
  '讲解清楚',
  '一次修好',
  '经验丰富',
  '善用仪器',
  '现场整洁',
  '带教耐心',
  '报告详实',
]

const list = (names?: string) => names?.split(' ')

export const createExperts = (): Expert[] =>
  seeds.map(
    ([realName, expertType, expertLevel, years, picture, skilledField, desc, skills = {}], index) => ({
      id: 8601 + index,
      realName,
      headUrl: `${ownFiles}pictures/people/${index % 6}.svg`,
      expertType: { value: expertType },
      expertLevel: { value: expertLevel },
      workYear: { value: `${years}年` },
      desc,
      skilledField,
      // The first one has enough of them to fold.
      tags: praise.slice(0, index ? 2 + (index % 4) : undefined),
      certificates: [expertType, '安全生产'].map(
        name => `${ownFiles}pictures/certificates/${encodeURIComponent(name)}.svg`,
      ),
      skillPictures: [`${ownFiles}pictures/devices/${picture}.svg`],
      deviceTypes: list(skills.deviceTypes),
      cncs: list(skills.cncs),
      manufacturers: list(skills.manufacturers),
      repairTypes: list(skills.repairTypes),
    }),
  )
