/*
 * Answers searches over a list of knowledge entries and serves the templates, brands and PDF
 * documents that go with it. A query is cut at each AND into conditions, each condition becomes a
 * predicate, and an entry stays if every predicate holds. A blank query has no conditions and so
 * returns the whole list.
 */
import * as api from '@/common/api'
import type { Backend } from '../backend'
import { paged, refuse } from '../envelope'
import { manual } from '../manual'
import { brands, createKnowledge, templates, type StoredEntry } from '../world/knowledge'

/** One condition of a query: a group of tags, an id, or a word. */
function condition(text: string): (stored: StoredEntry) => boolean {
  const [, group] = /^\((.+)\)$/.exec(text) ?? []
  if (group) {
    const ids = group.split(' OR ').map(term => /^all_hierarchy_tag_ids:"([\w-]+)"$/.exec(term)?.[1])
    // One malformed term spoils its whole group: the text then falls through to the syntax check
    // below, whose test for brackets refuses it.
    if (ids.every(id => id)) return ({ tagIds }) => ids.some(id => tagIds.includes(id!))
  }
  const [, id] = /^id:([\w-]+)$/.exec(text) ?? []
  if (id) return ({ entry }) => entry.id === id
  // A dangling `pump AND` leaves an empty second condition, which is refused here too.
  if (/["():\\]|^(OR|NOT)\b|^$/.test(text)) refuse(`查询语法有误：${text}`)
  return ({ entry }) => JSON.stringify(entry).toLowerCase().includes(text.toLowerCase())
}

const parse = (query: string) =>
  query.trim() ? query.split(/\bAND\b/).map(text => condition(text.trim())) : []

/** What others have found out about faults, by words, tags and brands. */
export function knowledge({ app, serve }: Backend) {
  const entries = createKnowledge()

  serve(api.getKnowledgeList, ({ sent }) => {
    const conditions = parse(sent.keywords)
    return paged(
      entries.filter(stored => conditions.every(holds => holds(stored))).map(({ entry }) => entry),
      sent,
    )
  })
  serve(api.getTemplatesFields, () => templates)
  serve(api.getAllBrands, () => brands)

  // The others have been lost.
  app.get('/documents/:name', context => {
    const [, title] = /^(.+)\.pdf$/.exec(context.req.param('name')) ?? []
    return title
      ? context.body(manual(title), 200, { 'Content-Type': 'application/pdf' })
      : context.text('NoSuchKey', 404)
  })
}
