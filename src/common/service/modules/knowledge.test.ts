import { expect, test } from 'vitest'
import type { KnowledgeEntry, TemplateField } from '@/common/api'
import { describeEntry, toPlainText } from './knowledge'

const field = (name: string, type = 'text'): TemplateField => ({ name, desc: name, type })
const files = [{ name: 'a.pdf', viewPath: 'https://files.example/a.pdf', fileType: 'pdf' }]

const layout = {
  position1: [field('title'), field('code')],
  position2: [field('text'), field('files', 'attachment')],
  fields: [field('tags'), field('code'), field('text'), field('files', 'attachment')],
}

test.each([
  [
    'the first filled fields',
    layout,
    { code: 7, text: 'a', files },
    ['code', 'text', false, 'code text files'],
  ],
  ['files alone', layout, { title: '', files, text: null }, ['alarm_no', 'files', true, 'files']],
  ['nothing but its name', layout, { title: 'a', files: [] }, ['title', 'remedy', false, '']],
  [
    'what every entry has',
    undefined,
    { alarm_no: '1', remedy: 'b' },
    ['alarm_no', 'remedy', false, 'remedy'],
  ],
  [
    'files under a default name',
    { ...layout, position1: null, position2: null } as never,
    { remedy: 'b', files },
    ['alarm_no', 'remedy', false, 'files'],
  ],
])('an entry shows %s', (_, template, values, shown) => {
  const entry = { id: '1', template_id: 't', ...values } as KnowledgeEntry
  const { name, body, isOnlyAttach, fields } = describeEntry(entry, template)
  expect([name.name, body.name, isOnlyAttach, fields.map(one => one.name).join(' ')]).toEqual(shown)
})

test.each([
  ['<ol><li>查<b>电</b>压</li><li>复位</li></ol>', '查电压 复位'],
  ['温度 < 45 &amp; 压力', '温度 < 45 & 压力'],
  ['a<style>b {}</style><script>c</script>', 'a'],
  [4005, '4005'],
  [null, ''],
])('%j reads %j', (html, text) => expect(toPlainText(html)).toBe(text))
