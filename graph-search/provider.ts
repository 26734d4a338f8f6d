import type { Attributes } from './source'

const texts: Record<string, string> = {
  设备: '设备id 设备名称 设备编号 使用部门 设备分类 固定资产编号 设备类别 责任人 投产日期 出厂编号 产品型号 设备原值（元） 使用年限 数控系统 生产厂商 制造日期 U8编号 监测仪',
  设备故障:
    '设备故障id id order_id rep_number subtype asset_id device_name asset_number organ_name organ_id fault_desc halt_flag report_user_name report_user_id rep_user_id rep_user_name rep_exp_end_time state hang_flag del_flag tenant_id created_by created_time update_by update_time check_man dis_man approve_man help_flag help_reason help_reject_reason',
  维修单:
    '维修单id 故障发生时间 故障来源 设备名称 设备编号 使用部门 故障描述 故障等级 故障类别 提交人 维修/维护人 维修/维护记录 备件信息 停机时间(min) 报修等待时间(min) 指派等待时间(min) 维修等待时间(min) 维修时间(min) 总时间(min) 故障分析',
  故障代码: '故障代码 数控系统名称 参数 说明 反应 处理 程序继续 故障描述',
  品牌: '品牌 品牌id 地区 品牌介绍',
  生产厂商: '生产厂商 生产厂商id',
  设备类别: '设备类别 设备类别id 一级分类 二级分类 三级分类 规格',
  部件类别: '部件类别 部件类别id',
  保养规范: '保养规范 保养规范id',
  保养单:
    '保养单id 保养部位 设备名称 使用部门 设备编号 保养内容 保养类别 保养员 保养开始时间 保养结束时间 执行状态',
  产品型号: '产品型号 产品型号id 产品参数 产品优势 产品系列',
  部件: '部件id 部件',
}

/** The attributes that the nodes of a label show, in order. `name` identifies a node of any label and comes first. */
export const provider = new Map(
  Object.entries(texts).map(([label, attributes]) => [label, ['name', ...attributes.split(' ')]]),
)

/** What the panel says of a node besides its name; a node of an unknown label shows whatever it has. */
export const attributeRows = (attributes: Attributes, label?: string) =>
  (provider.get(label ?? '') ?? Object.keys(attributes))
    .filter(key => key !== 'name')
    .map(key => ({ key, value: String(attributes[key] || '-') }))
