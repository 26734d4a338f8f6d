/*
 * Plays an object store in memory: a signature opens a folder for the user, an upload must carry
 * that signature and a key inside the folder, and the file can then be read back by its key. Apart
 * from that it serves drawings as SVG and answers the review of pictures. The control page can set
 * a flag that makes the next review fail once.
 */
import { randomUUID } from 'node:crypto'
import { html } from 'hono/html'
import * as api from '@/common/api'
import type { Backend } from '../backend'
import { actionButton } from '../controlPage'
import { ownFiles } from '../paths'
import { drawing } from '../drawings'
import { dateOn } from '../world/time'

/** Object storage with signed uploads, the review of pictures, and the drawings that the seeded records show. */
export function files({ app, control, serve }: Backend) {
  const stored = new Map<string, File>()
  /** Folders by the signature that opens them. */
  const signatures = new Map<string, string>()
  let refuseNext = false

  serve(api.getSignature, ({ user }) => {
    const signature = randomUUID()
    // The day without its dashes and the user's id make up the folder, which every upload key must
    // start with.
    const dir = `upload/${dateOn(0).replaceAll('-', '')}/${user.userId}`
    signatures.set(signature, dir)
    return { host: `${ownFiles}storage`, dir, policy: 'sandbox', accessId: 'sandbox', signature }
  })

  app.post('/storage', async context => {
    const { file, Key: key, Signature: signature } = await context.req.parseBody()
    const folder = signatures.get(String(signature))
    // The slash matters: without it the folder of user 1 would also open the keys of user 12.
    if (!folder || !String(key).startsWith(`${folder}/`)) return context.text('SignatureDoesNotMatch', 403)
    // A text field or an absent one isn't a `File`, so it ends here.
    if (!(file instanceof File)) return context.text('The form holds no file', 400)
    stored.set(String(key), file)
    return context.body(null, 200)
  })

  // The pattern `.+` lets the key hold slashes, which its folders bring along.
  app.get('/storage/:key{.+}', async context => {
    const file = stored.get(context.req.param('key'))
    if (!file) return context.text('NoSuchKey', 404)
    // An uploaded page must not run as part of the app's origin.
    return context.body(await file.arrayBuffer(), 200, {
      'Content-Type': file.type || 'application/octet-stream',
      'Content-Security-Policy': 'sandbox',
      'X-Content-Type-Options': 'nosniff',
    })
  })

  app.get('/pictures/:group/:name{.+\\.svg}', context => {
    const picture = drawing(context.req.param('group'), context.req.param('name').replace('.svg', ''))
    return picture
      ? context.body(picture, 200, { 'Content-Type': 'image/svg+xml', 'Cache-Control': 'max-age=3600' })
      : context.notFound()
  })

  serve(api.postVerifyImage, () => {
    // Key 0 stands for the first picture of the batch. Clearing the flag right after reading it
    // limits the failure to one batch.
    const fails = refuseNext ? { 0: '疑似违规图片' } : {}
    refuseNext = false
    return { fails }
  })

  control({
    key: 'pictures',
    title: '图片审核',
    render: () =>
      refuseNext
        ? html`<p>下一批上传的第一张图片不会通过审核。</p>`
        : actionButton('pictures/refuse', '让下一批的第一张图片不通过'),
    actions: {
      refuse() {
        refuseNext = true
        return '下一批上传的第一张图片不会通过审核'
      },
    },
  })
}
