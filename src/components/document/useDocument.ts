import { reactive } from 'vue'
import { usePageData, type PageDataState } from '@/components/list/usePageData'

export interface DocumentState<Doc> extends PageDataState<Doc> {
  /** What the person may decide couldn't be found out. */
  isRoleUnknown?: boolean
}

/**
 * Loads a document together with what the signed-in user is in it: `findRole` answers the fields by which actions know
 * him, as `service.getBillModel` and `openStep` do. The document shows at once, and whatever it allows by itself can be
 * done. Until the role is there, the person keeps the one that he had, unless the document has moved on: then somebody
 * else may decide.
 *
 * A document that comes back unchanged stays the same object, so that a form in the page keeps what was typed.
 */
export function useDocument<Doc extends object, Role extends object>(
  load: () => Promise<Doc>,
  findRole: (doc: Doc) => Role | Promise<Role>,
  /** `waits`: the page was opened without saying which document. */
  options?: { waits?: boolean },
): DocumentState<Doc & Partial<Role>> {
  type Shown = Doc & Partial<Role>
  const known = new WeakMap<Shown, { text: string; state: unknown; role?: Role }>()
  let latestLoad = 0

  const detail: DocumentState<Shown> = usePageData<Shown>(async show => {
    const thisLoad = ++latestLoad
    const loaded = await load()
    const text = JSON.stringify(loaded)
    const { state } = loaded as { state?: unknown }
    const before = detail.data && known.get(detail.data)
    const role = before?.state === state ? before?.role : undefined
    const doc = before?.text === text ? detail.data! : (reactive({ ...loaded, ...role }) as Shown)
    known.set(doc, { text, state, role })
    // In the role that he had he could decide once more, in the place of whoever is next.
    if (!role) show(doc)
    try {
      const found = await findRole(loaded)
      if (thisLoad !== latestLoad) return doc
      known.set(doc, { text, state, role: found })
      Object.assign(doc, found)
      detail.isRoleUnknown = false
    } catch (error) {
      console.error(error)
      if (thisLoad === latestLoad) detail.isRoleUnknown = !role
    }
    return doc
  }, options)
  return detail
}
