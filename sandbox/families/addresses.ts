import type * as api from '@/common/api'
import type { Backend } from '../backend'
import { refuse } from '../envelope'

type Address = api.RepairAddress | api.ShippingAddress

/** The user's two address books: where repairmen come to, and where goods are sent. */
export function addresses({ world, get, post, put, del }: Backend) {
  const books = [
    { kind: 'repair', path: '/user/api/destination' },
    { kind: 'shipping', path: '/commodity/app/destination' },
  ] as const

  for (const { kind, path } of books) {
    const bookOf = (userId: number) => {
      const book: Address[] = world.addressBooks[kind].get(userId) ?? []
      world.addressBooks[kind].set(userId, book)
      return book
    }
    const indexIn = (book: Address[], id: unknown) => {
      const index = book.findIndex(address => Number(address.destinationId) === Number(id))
      return index < 0 ? refuse('地址不存在') : index
    }
    /** Only one address is the default one. */
    const keep = (book: Address[], index: number, address: Address) => {
      if (address.isDefault) for (const other of book) other.isDefault = 0
      book[index] = address
    }

    get<typeof api.getAddrList>(
      `${path}/query/list`,
      ({ user }) => bookOf(user.userId) as api.RepairAddress[],
    )
    post<typeof api.postAddr>(path, ({ user, sent }) => {
      const book = bookOf(user.userId)
      keep(book, book.length, { ...sent, destinationId: Date.now() })
    })
    put<typeof api.putAddr>(path, ({ user, sent }) => {
      const book = bookOf(user.userId)
      keep(book, indexIn(book, sent.destinationId), sent)
    })
    del<typeof api.delAddr>(`${path}/{arg}`, ({ user, sent }) => {
      const book = bookOf(user.userId)
      book.splice(indexIn(book, sent.arg), 1)
    })
  }
}
