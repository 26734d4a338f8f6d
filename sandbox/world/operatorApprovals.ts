import type { AdminApproval } from '@/common/api'
import { company } from './company'
import { hoursAgo } from './time'

/** What a park operator has to do with an item: it waits for him, he has handled it, or he started it. */
type Standing = 'waiting' | 'handled' | 'started'

export interface OperatorApproval extends AdminApproval {
  standing: Standing
  createdTime: string
  createdBy: string
}

type Seed = [
  typeId: number,
  state: number,
  applicant: string,
  content: string,
  yuan: number,
  standing: Standing,
]

const seeds: Seed[] = [
  [16, 7, '樊景澄', '角接触球轴承 2套', 1240, 'waiting'],
  [16, 8, '卓云帆', '伺服驱动器 1台', 4200, 'waiting'],
  [16, 1, '宁守诚', '滚珠丝杠 1根', 2850, 'waiting'],
  [16, 9, '邬青松', '液压滤芯 6只', 504, 'waiting'],
  [16, 7, '冷星河', '编码器电缆 3根', 870, 'waiting'],
  [23, 1, '戈向阳', '起重配件', 0, 'waiting'],
  [23, 10, '莫怀远', '电气元件', 0, 'waiting'],
  [22, 1, '栾承志', '直线导轨滑块 4只', 0, 'waiting'],
  [22, 10, '曲长风', '同步带 2根', 0, 'waiting'],
  [22, 1, '蔺海平', '电磁阀 3只', 0, 'waiting'],
  [24, 7, '仇正林', '主轴动平衡需要专用仪器', 0, 'waiting'],
  [24, 11, '池明远', '现场缺少起吊设备', 0, 'waiting'],
  [24, 1, '牧远山', '需要厂家工程师协助', 600, 'waiting'],
  [24, 5, '鲁定波', '客户现场较远，申请转给就近的维修员', 0, 'waiting'],
  [16, 1, '靳松年', '制动器摩擦片 4片', 620, 'handled'],
  [16, 9, '郝立新', '切削液 2桶', 4720, 'handled'],
  [23, 1, '庞启明', '液压元件', 0, 'handled'],
  [22, 1, '车文渊', '接近开关 5只', 0, 'handled'],
  [24, 7, '巩建业', '需要激光干涉仪', 0, 'handled'],
  [24, 1, '常乐山', '需要高空作业车', 800, 'handled'],
  [16, 1, '程若溪', '园区备件仓补货', 9800, 'started'],
  [22, 1, '程若溪', '驻点工具箱领用', 0, 'started'],
]

/** The documents that pass through the hands of a park operator. */
export const createOperatorApprovals = (): OperatorApproval[] =>
  seeds.map(([typeId, state, applicant, content, yuan, standing], index) => {
    const createdTime = hoursAgo(2 + index * 9)
    return {
      toDoListId: 7901 + index,
      toDoId: 7951 + index,
      typeId,
      state,
      standing,
      createdTime,
      createdBy: applicant,
      extJson: {
        id: 7951 + index,
        stockId: 7951 + index,
        orderHelpId: 7951 + index,
        companyName: company.companyName,
        applyUnit: company.companyName,
        repairTeamName: '拓锋机床维修队',
        supplyUserName: applicant,
        userName: applicant,
        repUserName: applicant,
        applicationTime: createdTime,
        applicantTime: createdTime,
        applyTime: createdTime,
        createdTime,
        content,
        reason: '设备维修领用',
        helpReason: content,
        transferReason: content,
        totalTruePrice: yuan,
        totalPrice: yuan ? yuan * 100 : undefined,
        urgency: (index % 3) + 1,
        urgencyName: ['紧急', '较急', '一般'][index % 3],
      },
    }
  })
