import type { GraphNode, ModelCodes } from '../../graph-search/source'
import { alarms, type Alarm } from './alarms'

const makers: Record<string, string> = {
  QH: '启衡数控',
  LT: '岭拓数控',
  YS: '曜枢控制',
  ML: '迈澜驱动',
  ZY: '织焰机器人',
  HC: '汇岑自动化',
}
const makerOf = (model: string) => makers[model.slice(0, 2)]

const codeNode = ({ code, models, text, reaction, cause, remedy }: Alarm): GraphNode => ({
  id: `${makerOf(models[0])} ${code}`,
  label: '故障代码',
  attributes: {
    name: code,
    故障代码: code,
    数控系统名称: makerOf(models[0]),
    参数: 0,
    说明: text,
    反应: reaction,
    处理: remedy.map((step, index) => `${index + 1}. ${step}`).join('\n'),
    程序继续: reaction.includes('不停机') ? '可以继续' : '复位后从断点启动',
    故障描述: cause,
  },
})

const modelNode = (model: string): GraphNode => ({
  id: model,
  label: '产品型号',
  attributes: {
    name: model,
    产品型号: model,
    产品型号id: `M-${model}`,
    产品参数: model.endsWith('T') ? '2 轴联动，分辨率 0.001 mm' : '5 轴联动，分辨率 0.0001 mm',
    产品系列: makerOf(model),
  },
})

/** Product models with the codes that they report, and nodes that nothing leads to. */
export function createGraph() {
  const codes = new Map(alarms.map(alarm => [alarm, codeNode(alarm)]))
  const complete = [...codes.values()]
  // Of some codes the model's own node knows nothing but the name.
  for (const [alarm, node] of codes) {
    if (alarm.code === '4021') codes.set(alarm, { ...node, id: alarm.code, attributes: { name: alarm.code } })
  }
  const models = [...new Set(alarms.flatMap(alarm => alarm.models))].map((name): ModelCodes => ({
    model: modelNode(name),
    codes: alarms.filter(alarm => alarm.models.includes(name)).map(alarm => codes.get(alarm)!),
  }))
  const linked = models.flatMap(({ model, codes }) => [model, ...codes])
  return { models, nodes: [...new Set([...linked, ...complete])] }
}
