/*
 * Builds the announcements of both systems, company and admin. For each system, issue takes the
 * handwritten texts first and fills up to 24 with generated monthly reports, then turns every
 * [title, ...paragraphs] tuple into a Notice with its HTML, release time and id. The position in
 * the list decides the id, the time and whether files are attached, so reordering the texts
 * changes all three.
 */
import type { Announcement, AnnouncementFile } from '@/common/api'
import { ownFiles } from '../paths'
import type { System } from './users'
import { hoursAgo, monthsAgo } from './time'

interface Notice extends Announcement {
  system: System
}

const cabinet = `${ownFiles}pictures/devices/cabinet.svg`

/** Of the newest announcement. The plan has been lost. */
const files: AnnouncementFile[] = [
  {
    type: 'pdf',
    fileName: '电气柜高温巡查表.pdf',
    archivePath: `${ownFiles}documents/电气柜高温巡查表.pdf`,
  },
  { type: 'xlsx', fileName: '应急预案.xlsx', archivePath: `${ownFiles}documents/应急预案.xlsx` },
  { type: 'jpg', fileName: '电气柜.jpg', archivePath: cabinet },
]

/** [title, paragraphs], newest first. */
const forCompanies: [string, ...string[]][] = [
  [
    '高温季节设备防护提醒',
    '气温持续升高，请重点检查电气柜散热风扇、空压机冷却器与液压油温。',
    '电气柜内温度高于45℃时，建议临时开门散热并安排保养。',
    `<img src="${cabinet}" alt="电气柜">`,
    `<table><tr><th>部位</th><th>正常温度</th><th>处理办法</th></tr>
      <tr><td>电气柜</td><td>45℃以下</td><td>清洗风扇滤网，检查空调</td></tr>
      <tr><td>液压油箱</td><td>55℃以下</td><td>检查冷却器与油位</td></tr>
      <tr><td>空压机排气口</td><td>95℃以下</td><td>清洁散热片，缩短换油周期</td></tr></table>`,
  ],
  [
    '点检功能更新说明',
    '点检执行页支持连续拍照，弱网环境下填写的内容不会丢失。',
    '如遇到问题，可在个人中心的意见反馈中告诉我们。',
  ],
  ['平台客服时间调整', '人工客服时间调整为每天 8:00 至 21:00，其余时间可在线留言，我们会在次日上午回复。'],
  [
    '委外维修服务升级',
    '平台新增120名认证维修工程师，机床类报修的平均响应时间缩短到25分钟。',
    '紧急报修请在故障描述中注明是否停机。',
  ],
  ['备件价格保护通知', '即日起，平台自营的轴承、滤芯和密封件执行季度价格保护，下单后30天内降价可退差额。'],
  ['系统维护通知', '本周日 1:00 至 3:00 进行系统维护，期间无法提交工单，已填写的草稿不受影响。'],
]

const forOperators: [string, ...string[]][] = [
  ['园区驻点排班调整', '下周起，园区驻点人员分早晚两班，请在首页及时切换工作状态。'],
  ['协助单处理时限', '协助单需在受理后4小时内确认，超时会计入异常跟单。'],
  ['采购审批流程更新', '单笔金额超过5000元的备件采购，需增加用印审批。'],
  ['出入库盘点安排', '本月25日盘点中心备件仓，当日16:00后暂停出库。'],
]

/**
 * A paragraph that starts with "<" is taken as finished markup and stays unwrapped, which lets the
 * image and the table above stand beside plain text.
 */
const html = (paragraphs: string[]) =>
  paragraphs.map(text => (text.startsWith('<') ? text : `<p>${text}</p>`)).join('')

/** The monthly report: its figures differ from month to month. */
function monthlyReport(back: number, subject: string): [string, ...string[]] {
  // The figures depend on back alone, so they stay the same on every start. For back = 1 they are
  // 412 + 37 = 449 orders, 95.1 + 0.7 = 95.8% and 97.2 + 0.5 = 97.7%. The remainders keep both
  // rates below 100%.
  const month = monthsAgo(back).format('YYYY年M月')
  return [
    `${month}${subject}`,
    `${month}共完成维修工单 ${412 + ((back * 37) % 90)} 单，按时完成率 ${(95.1 + ((back * 7) % 30) / 10).toFixed(1)}%，好评率 ${(97.2 + ((back * 5) % 20) / 10).toFixed(1)}%。`,
    '感谢各企业的支持与反馈，未按时完成的工单已逐单回访。',
  ]
}

export function createNotices(): Notice[] {
  // A report covers the month before its release: the first one is made with back = 1 but released
  // on the first day of the current month, as index - seeds.length is 0.
  const issue = (system: System, seeds: [string, ...string[]][], subject: string, firstId: number) =>
    [
      ...seeds,
      ...Array.from({ length: 24 - seeds.length }, (_, index) => monthlyReport(index + 1, subject)),
    ].map(([title, ...paragraphs], index): Notice => ({
      system,
      notificationId: firstId + index,
      title,
      message: html(paragraphs),
      releaseTime:
        index < seeds.length
          ? hoursAgo(20 + index * 90)
          : monthsAgo(index - seeds.length).format('YYYY-MM-01 09:00:00'),
      state: 1,
      files: index ? [] : files,
    }))
  // With 24 notices each, the ids run from 8801 to 8824 and from 8901 to 8924, so they don't
  // overlap.
  return [
    ...issue('company', forCompanies, '平台服务质量通报', 8801),
    ...issue('admin', forOperators, '园区运营月报', 8901),
  ]
}
