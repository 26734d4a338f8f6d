import * as api from '@/common/api'
import type { Backend } from '../backend'
import { missing } from '../envelope'

type Address = api.RepairAddress | api.ShippingAddress

/** The user's two address books: where repairmen come to, and where goods are sent. */
export function addresses({ world, serve }: Backend) {
  const books = [
    { kind: 'repair', list: api.getAddrList, add: api.postAddr, edit: api.putAddr, remove: api.delAddr },
    {
      kind: 'shipping',
      list: api.queryDestinationList,
      add: api.addDestination,
      edit: api.editDestination,
      remove: api.delDestination,
    },
  ] as const

  for (const { kind, list, add, edit, remove } of books) {
    const bookOf = (userId: number) => {
      const book: Address[] = world.addressBooks[kind].get(userId) ?? []
      world.addressBooks[kind].set(userId, book)
      return book
    }
    const indexIn = (book: Address[], id: unknown) => {
      const index = book.findIndex(address => Number(address.destinationId) === Number(id))
      return index < 0 ? missing('地址') : index
    }
    /** Only one address is the default one. */
    const keep = (book: Address[], index: number, address: Address) => {
      if (address.isDefault) for (const other of book) other.isDefault = 0
      book[index] = address
    }

    serve(list, ({ user }) => bookOf(user.userId) as api.RepairAddress[] & api.ShippingAddress[])
    serve(add, ({ user, sent }) => {
      const book = bookOf(user.userId)
      keep(book, book.length, { ...sent, destinationId: Date.now() } as Address)
    })
    serve(edit, ({ user, sent }) => {
      const book = bookOf(user.userId)
      keep(book, indexIn(book, sent.destinationId), sent)
    })
    serve(remove, ({ user, sent }) => {
      const book = bookOf(user.userId)
      book.splice(indexIn(book, 'arg' in sent ? sent.arg : sent.destinationId), 1)
    })
  }
}
