import { Config } from '@/vesk/config'

/** The server that keeps the announcements is not the app's backend, and must not see its token. */
async function ask<T>(path: string, sent: object) {
  const answer = await fetch(Config.APP_SERVER + path, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify(sent),
  })
  if (!answer.ok) throw new Error(`${path} answered ${answer.status}`)
  return answer.json() as Promise<T>
}

export async function getGroupAnnouncement(groupId: string) {
  const { result } = await ask<{ result?: { text?: string } }>('/get_group_announcement', { groupId })
  return result?.text ?? ''
}

export async function putGroupAnnouncement(groupId: string, author: string, text: string) {
  const { code } = await ask<{ code: number }>('/put_group_announcement', { author, groupId, text })
  if (code !== 0) throw new Error(`The announcement was refused: ${code}`)
}
