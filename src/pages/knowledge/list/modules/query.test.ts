import { expect, test } from 'vitest'
import { dealSearchParams, emptyQuery } from './query'

const tag = (id: string) => `all_hierarchy_tag_ids:"${id}"`

test.each([
  [{ keywords: 'E1 伺服' }, 'E1 AND 伺服 ', []],
  [{ system: ['101'] }, ` (${tag('101')}) `, ['101']],
  [
    { keywords: 'E1  伺服', company: ['201'], system: ['101', '102'] },
    `E1 AND 伺服 AND (${tag('101')} OR ${tag('102')}) AND (${tag('201')}) `,
    ['101', '102', '201'],
  ],
  [{ robot: ['9'], type: ['5'] }, ` (${tag('5')}) AND (${tag('9')}) `, ['5', '9']],
  [{ keywords: ' 　\t' }, '', []],
  [{ keywords: 'NOT READY (X:1) "a\\b' }, 'not AND READY AND X AND 1 AND a AND b ', []],
  [{ keywords: 'I/O [X1' }, 'I AND O AND X1 ', []],
  [{ system: ['1") OR id:("2', '3'] }, ` (${tag('3')}) `, ['3']],
])('%o asks for %j', (params, keywords, tagIds) => {
  const query = { ...emptyQuery(), ...params }
  expect(dealSearchParams(query)).toEqual({ keywords, tagIds, rawKeywords: query.keywords })
})
