/*
 * Checks how the JSON text of an answer becomes the record the app works with: which nulls vanish,
 * which texts turn into numbers, and which long ids stay text. Each row gives a name, the raw JSON
 * and the expected result.
 */
import { expect, it } from 'vitest'
import { parseJson, readAnswer } from './readAnswer'

/**
 * Parsing comes first, because plain `JSON.parse` would already have rounded a 19-digit id.
 */
const read = (json: string) => readAnswer(parseJson(json))

// Whether text becomes a number depends on the field and on its form: `state` "46" gives 46, but
// "07" keeps its zero. Beside a `template_id`, `mode` stays text, while `size` in the nested file
// is converted, as that record has no template.
it.each([
  ['fields without a value', '{"name":null,"device":{"id":1,"state":null}}', { device: { id: 1 } }],
  ['empty entries of a list', '[null,{"tags":["a",null]}]', [{ tags: ['a'] }]],
  ['a gap on an axis', '{"serious":["1",null,3]}', { serious: [1, null, 3] }],
  ['a page without records', '{"records":null,"total":"0"}', { records: [], total: 0 }],
  ['an answer that is nothing', 'null', null],
  ['codes as text', '{"state":"46","data":{"billType":"-1"}}', { state: 46, data: { billType: -1 } }],
  ['amounts and measurements as text', '{"price":"12.50","rmsX":"-1.2E-4"}', { price: 12.5, rmsX: -0.00012 }],
  ['a list of codes', '{"repUserType":["1","2"]}', { repUserType: [1, 2] }],
  ['words in a field of codes', '{"type":"video","state":""}', { type: 'video', state: '' }],
  [
    'digits that are no code',
    '{"userType":"1","code":"040003","state":"07"}',
    { userType: '1', code: '040003', state: '07' },
  ],
  [
    'texts that a template has named',
    '{"total":"1","records":[{"template_id":"t","version":"2.10","mode":["12E5"],"files":[{"size":"3"}],"price":null}]}',
    {
      total: 1,
      records: [{ template_id: 't', version: '2.10', mode: ['12E5'], files: [{ size: 3 }] }],
    },
  ],
  ['a bare code', '"2"', 2],
  ['a bare long id', '1234567890123456789', '1234567890123456789'],
  [
    'long ids among other numbers',
    '{"id": 1234567890123456789,"text":"a \\" : 9999999999999999999","size":[0.1234567890123456,-5e-3]}',
    { id: '1234567890123456789', text: 'a " : 9999999999999999999', size: [0.1234567890123456, -0.005] },
  ],
])('reads %s', (_, json, record) => {
  // `toEqual` takes an undefined field for a missing one, hence the second comparison, of the
  // top-level keys.
  expect(read(json)).toEqual(record)
  // Absent, not undefined: a record is laid over the values that a form starts with.
  expect(JSON.stringify(Object.keys(Object(read(json))))).toBe(JSON.stringify(Object.keys(Object(record))))
})
