/*
 * Keeps the message boxes and announcements of the company and admin systems and lets the control
 * page add to both. Each pair of message endpoints shares one handler, because a message belongs
 * to a user and not to a system. Listing, counting, reading and clearing all start from the same
 * filtered box, while announcements are filtered by system. State lives in `world.messages` and
 * `world.notices`, apart from the record of popups shown, which is held here.
 */
import { html } from 'hono/html'
import * as api from '@/common/api'
import { typesLike } from '@/common/constant/documents'
import type { Backend } from '../backend'
import { actionForm } from '../controlPage'
import { missing, paged, refuse } from '../envelope'
import { ownFiles } from '../paths'
import type { System, User } from '../world'
import { paragraph, sendMessage, type Message } from '../world/messages'
import { now } from '../world/time'

type Filter = { [field in keyof api.MessageFilter]?: string | number }

/** The message boxes and announcements of both systems. */
export function messages({ world, control, serve }: Backend) {
  function boxOf(user: User, { sourceBillType, sourceBillTypes, status }: Filter = {}) {
    const type = Number(sourceBillType)
    // A list such as `3,5` becomes [3, 5] and takes precedence over a single type, which goes
    // through `typesLike`. With neither, the type is not tested at all.
    const types = sourceBillTypes
      ? String(sourceBillTypes).split(',').map(Number)
      : sourceBillType && typesLike(type)
    // A message without a type counts as type 0, so a filter on types drops it unless 0 is among
    // them.
    return world.messages.filter(
      message =>
        message.userId === user.userId &&
        (!types || types.includes(message.sourceBillType ?? 0)) &&
        // An empty status stands for both.
        (!String(status ?? '') || message.status === Number(status)),
    )
  }

  // Messages are matched by identity, so callers must pass the objects from the world and not
  // copies. The array is replaced, so a reference to the old one goes stale.
  const remove = (gone: Message[]) => {
    world.messages = world.messages.filter(message => !gone.includes(message))
  }

  // Reading and deleting one message both pass through here, so an id of somebody else's message
  // is refused before anything changes.
  function find(user: User, id: unknown) {
    const message = world.messages.find(one => Number(one.id) === Number(id)) ?? missing('消息')
    return message.userId === user.userId ? message : refuse('无权操作他人的消息')
  }

  serve([api.getMesgList, api.getAdminMesgList], ({ user, sent }) => paged(boxOf(user, sent), sent))
  // Status 0 is unread, and the handlers below set 1 on reading.
  serve([api.getMesgCount, api.getAdminMesgCount], ({ user }) => boxOf(user, { status: 0 }).length)
  serve([api.readMesg, api.readAdminMesg], ({ user, sent }) => {
    find(user, sent.id).status = 1
  })
  serve([api.deleteMesg, api.deleteAdminMesg], ({ user, sent }) => remove([find(user, sent.id)]))
  // The filter sent along applies here too: with a type given, messages of other types stay
  // unread. Clearing below follows the same rule.
  serve([api.readAllMesg, api.readAdminAllMessage], ({ user, sent }) => {
    for (const message of boxOf(user, sent)) message.status = 1
  })
  serve([api.clearAllMesg, api.clearAdminAllMessage], ({ user, sent }) => remove(boxOf(user, sent)))

  // Newest first. `toSorted` returns a copy, and the times are compared as text, so they need a
  // format that sorts by time.
  const noticesOf = (system: System) =>
    world.notices
      .filter(notice => notice.system === system)
      .toSorted((one, other) => other.releaseTime.localeCompare(one.releaseTime))
  /** An announcement pops up once for each user. */
  const shown = new Set<string>()
  const announcements = [
    {
      system: 'company',
      list: api.getNtcList,
      detail: api.getNtcDetail,
      popup: api.getNtcPop,
    },
    {
      system: 'admin',
      list: api.getAdminNoticeList,
      detail: api.getAdminNoticeDetail,
      popup: api.getAdminNoticePop,
    },
  ] as const
  for (const { system, list, detail, popup } of announcements) {
    serve(list, ({ sent }) => paged(noticesOf(system), sent))
    serve(
      detail,
      ({ sent }) =>
        noticesOf(system).find(notice => notice.notificationId === Number(sent.id)) ?? missing('公告'),
    )
    serve(popup, ({ user }) => {
      // Just the newest announcement with an image is considered; once the user has seen it, older
      // ones do not follow.
      const notice = noticesOf(system).find(one => one.popupImage)
      // Announcement 12 and user 7 give the key `12 7`; the space keeps it apart from `1 27`.
      // Without an announcement the key starts with `undefined`, and the answer is undefined
      // whether or not it was stored.
      const showing = `${notice?.notificationId} ${user.userId}`
      if (shown.has(showing)) return undefined
      shown.add(showing)
      return notice
    })
  }

  control({
    key: 'messages',
    title: '消息与公告',
    render: () => html`
      ${actionForm(
        'messages/send',
        '发送消息',
        html`<select name="user" aria-label="收件人">
            ${world.users.map(
              user =>
                html`<option value="${user.userId}">
                  ${user.nickname} ${user.phone}${user.system === 'admin' ? '（管理后台）' : ''}
                </option>`,
            )}
          </select>
          <input name="title" required placeholder="标题" aria-label="标题" />
          <textarea name="text" required placeholder="内容" aria-label="内容"></textarea>`,
      )}
      ${actionForm(
        'messages/publish',
        '发布公告',
        html`<select name="system" aria-label="系统">
            <option value="company">企业端</option>
            <option value="admin">管理后台</option>
          </select>
          <select name="popup" aria-label="弹窗">
            <option value="">不弹窗</option>
            <option value="yes">弹窗提示</option>
          </select>
          <input name="title" required placeholder="公告标题" aria-label="公告标题" />
          <textarea name="text" required placeholder="公告内容" aria-label="公告内容"></textarea>`,
      )}
    `,
    actions: {
      // Form values arrive as text, hence the conversion of the id before the comparison.
      send({ user: userId, title, text }) {
        const user = world.users.find(one => one.userId === Number(userId)) ?? refuse('没有这个用户')
        sendMessage(world.messages, user, { title, message: paragraph(text) })
        return `已发送给${user.nickname}`
      },
      // The current milliseconds serve as the id by which the detail endpoint finds the
      // announcement. Without a popup the image is an empty text, which the popup search passes
      // over.
      publish({ system, title, text, popup }) {
        world.notices.push({
          system: system === 'admin' ? 'admin' : 'company',
          notificationId: Date.now(),
          title,
          message: paragraph(text),
          releaseTime: now(),
          state: 1,
          popupImage: popup && `${ownFiles}pictures/banners/notice.svg`,
        })
        return '公告已发布'
      },
    },
  })
}
