import { setImUserId } from '@/common/help/modules/imUserId'
import type { Person } from '@/vesk/browser/wire'
import type { User, World } from '../world'

/** The account to which people send what they want to keep. */
export const fileTransfer = 'vesk_file_transfer'

export const userAccount = (userId: number) => setImUserId(userId)
export const repairerAccount = (userId: number) => `${userId}-4`

export const createToken = (user: User) => `im.${user.userId}`

/** Who is who in the chat: the app's users and the repairmen, each by the id that his own app gives him. */
export function createPeople(world: World) {
  const users = () => world.users.filter(({ system, enable }) => system === 'company' && enable)
  const ofUser = (user: User): Person => ({
    uid: userAccount(user.userId),
    name: user.phone,
    displayName: user.nickname,
    mobile: user.phone,
  })
  const helper: Person = { uid: fileTransfer, name: fileTransfer, displayName: '文件传输助手', type: 1 }

  function get(id: string): Person | undefined {
    if (id === fileTransfer) return helper
    const user = users().find(({ userId }) => userAccount(userId) === id)
    if (user) return ofUser(user)
    const repairer = world.repairers.find(({ userId }) => repairerAccount(userId) === id)
    return (
      repairer && {
        uid: id,
        name: repairer.phone,
        displayName: repairer.realName,
        portrait: repairer.headUrl,
        mobile: repairer.phone,
      }
    )
  }

  return {
    get,
    nameOf: (id: string) => get(id)?.displayName ?? id,

    /** Whose token it is; undefined for none that the server has issued. */
    ownerOf(token: string) {
      const user = users().find(one => createToken(one) === token)
      return user && userAccount(user.userId)
    },

    colleagues(id: string) {
      const me = users().find(({ userId }) => userAccount(userId) === id)
      return users()
        .filter(user => user !== me && user.tenantId === me?.tenantId)
        .map(({ userId }) => userAccount(userId))
    },

    /** Who repairs, or has repaired, for this person's company. */
    repairmen(id: string) {
      const me = users().find(({ userId }) => userAccount(userId) === id)
      const orders = world.outRepairs.filter(
        ({ tenantId, repairer }) => repairer && tenantId === me?.tenantId,
      )
      return [...new Set(orders.map(({ repairer }) => repairerAccount(repairer!.userId)))]
    },
  }
}

export type People = ReturnType<typeof createPeople>
