import * as api from '@/common/api'
import type { KnowledgeEntry, TemplateField, TemplateLayout } from '@/common/api'
import { keepLessThan } from '@/common/utils'

/** Whether anybody has written about a query yet. */
export const hasKnowledge = async (query: api.KnowledgeQuery) => {
  const page = await api.getKnowledgeList(query)
  return Boolean(page?.records?.length)
}

const defaultNameConfig: TemplateField = { name: 'alarm_no', desc: '故障代码', type: 'text' }
const defaultRemedyConfig: TemplateField = { name: 'remedy', desc: '处理', type: 'richtext' }

/** Such a field has a list of files, any other one a text. */
export const holdsFiles = ({ type }: TemplateField) => ['video', 'image', 'attachment'].includes(type)

/** What an entry shows of itself, as the layout of its template has it. */
export function describeEntry(entry: KnowledgeEntry, layout: Partial<TemplateLayout> = {}) {
  const isFilled = ({ name }: TemplateField) => {
    const value = entry[name]
    return Array.isArray(value) ? value.length > 0 : (value ?? '') !== ''
  }
  const name = layout.position1?.find(isFilled)
  const body = layout.position2?.find(isFilled)
  return {
    name: name ?? defaultNameConfig,
    body: body ?? defaultRemedyConfig,
    tags: [entry.tags ?? []].flat().filter(Boolean),
    /** There is nothing to read but the files that the card shows. */
    isOnlyAttach: !name && body?.type === 'attachment',
    fields: (layout.fields ?? [defaultRemedyConfig]).filter(
      field => field.name !== 'tags' && isFilled(field),
    ),
  }
}

/** The text of an HTML fragment on one line. */
export function toPlainText(html: unknown) {
  const { body } = new DOMParser().parseFromString(keepLessThan(String(html ?? '')), 'text/html')
  for (const element of body.querySelectorAll('script, style')) element.remove()
  for (const block of body.querySelectorAll('p, div, li, th, td, br, h1, h2, h3, h4')) block.after(' ')
  return body.textContent.replace(/\s+/g, ' ').trim()
}
