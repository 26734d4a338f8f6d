import { html } from 'hono/html'
import * as api from '@/common/api'
import privacyAgreement from '@/components/account/agreements/privacy.md?raw'
import userAgreement from '@/components/account/agreements/user.md?raw'
import type { Backend } from '../backend'
import { table } from '../controlPage'
import customerService from '../customerService.js?raw'
import { htmlPage } from '../htmlPage'
import { ownFiles } from '../paths'
import { now } from '../world/time'

const banners = [
  {
    key: 'repair',
    title: '故障报修 快人一步',
    text: '描述故障并拍照上传，附近的认证工程师会在25分钟内响应，维修过程全程可见。',
  },
  {
    key: 'inspection',
    title: '点检巡检 一机掌握',
    text: '扫描设备铭牌即可开始点检，发现异常可直接转为维修单，记录自动归档。',
  },
  {
    key: 'spares',
    title: '备件采购 价格保护',
    text: '轴承、滤芯和密封件常备现货，下单后30天内降价可退差额。',
  },
]

/** The agreements are those that the app itself shows. */
const agreement = (title: string, content: string) => ({ title, text: content.trim().split(/\n{2,}/) })

const agreements = {
  'tamsel-user': agreement('用户协议', userAgreement),
  'tamsel-privacy': agreement('隐私协议', privacyAgreement),
}

const websiteStyle = `
  body { margin: 0 auto; max-width: 680px; padding: 20px 20px 48px; font-size: 16px; line-height: 1.8 }
  h1 { margin: 0; font-size: 15px; color: #3a6efc }
  h2 { font-size: 22px }
  body:has(:target) article:not(:target) { display: none }
`

/** A paragraph or a heading, in which "**" begins and ends bold words. */
function paragraph(markdown: string) {
  const words = markdown
    .replace('## ', '')
    .split('**')
    .map((part, index) => (index % 2 ? html`<strong>${part}</strong>` : part))
  return markdown.startsWith('## ') ? html`<h3>${words}</h3>` : html`<p>${words}</p>`
}

/** What the platform offers around the work: banners, feedback, tokens of other services and its web site. */
export function platform({ app, world, control, serve }: Backend) {
  serve(api.getPromotionScene, () =>
    banners.map(({ key }) => ({
      bannerUrl: `${ownFiles}pictures/banners/${key}.svg`,
      detailUrl: `${ownFiles}website/#/${key}`,
    })),
  )

  serve(api.feedBack, ({ user, sent }) => {
    world.feedback.unshift({ user, content: sent.content, time: now() })
  })
  control({
    key: 'feedback',
    title: '意见反馈',
    render: () =>
      table(
        ['时间', '用户', '内容'],
        world.feedback.slice(0, 10).map(({ time, user, content }) => [time, user.nickname, content]),
      ),
  })

  app.get('/script/:key', context =>
    context.body(customerService, 200, { 'Content-Type': 'text/javascript; charset=UTF-8' }),
  )

  serve(api.getVoiceToken, () => 'sandbox')
  // Speech recognition hears one of the usual complaints.
  const sentences = ['主轴转动时有异响，加工面有振纹', '液压站漏油，油压上不去', '换刀时刀库卡住，无法回零']
  let heard = 0
  app.post('/stream/v1/asr', async context => {
    const isRecording = (await context.req.text()).startsWith('RIFF')
    if (!isRecording) return context.json({ status: 40000004, message: 'UNSUPPORTED_FORMAT' }, 400)
    return context.json({
      status: 20000000,
      message: 'SUCCESS',
      result: sentences[heard++ % sentences.length],
    })
  })

  const articles = {
    ...agreements,
    ...Object.fromEntries(banners.map(({ key, title, text }) => [key, { title, text: [text] }])),
  }
  // Addresses name a page behind "#". Styles pick it, so that it shows in a frame without scripts too.
  app.get('/website/', context =>
    context.html(
      htmlPage(
        'Tamsel',
        websiteStyle,
        html`<h1>Tamsel平台</h1>
          ${Object.entries(articles).map(
            ([key, { title, text }]) =>
              html`<article id="/${key}">
                <h2>${title}</h2>
                ${text.map(paragraph)}
              </article>`,
          )}`,
      ),
    ),
  )
}
