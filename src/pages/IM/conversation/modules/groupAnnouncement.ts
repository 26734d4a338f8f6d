import { askAppServer, tellAppServer } from './askAppServer'

export async function getGroupAnnouncement(groupId: string) {
  const { result } = await askAppServer<{ result?: { text?: string } }>('/get_group_announcement', {
    groupId,
  })
  return result?.text ?? ''
}

export const putGroupAnnouncement = (groupId: string, author: string, text: string) =>
  tellAppServer('/put_group_announcement', { author, groupId, text })
