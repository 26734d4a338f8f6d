/*
 * Cases for 64-bit values: comparing them, narrowing them to numbers, rewriting them in JSON text
 * and carrying them through a base64 payload and back.
 */
import { expect, it, vi } from 'vitest'
import { fromBinary, toBinary } from './contents/binary'
import { _patchToJavaLong, _reverseToJsLongString, compare, eq, numberValue, stringValue } from './long'

/**
 * Too long for a number, which would round it to 75735276990792720, the very value that the first
 * case tells apart from it.
 */
const uid = 75735276990792721n

it('compares values whatever their form', () => {
  expect(compare('75735276990792720', uid)).toBe(-1)
  expect(compare(uid, '-1')).toBe(1)
  expect(eq(5, '5')).toBe(true)
  expect(stringValue(uid)).toBe('75735276990792721')
})

it('makes a number only of what a number holds', () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  expect(numberValue('1550849394256')).toBe(1550849394256)
  expect(numberValue(2n ** 53n - 1n)).toBe(2 ** 53 - 1)
  // One past the largest safe integer, so the `bigint` itself comes back.
  expect(numberValue(2n ** 53n)).toBe(2n ** 53n)
})

it('rewrites every member of the name, and no other', () => {
  const quoted = '{"u":"12","t":"3","l":[{"u":"4"}]}'
  const bare = '{"u":12,"t":"3","l":[{"u":4}]}'
  expect(_patchToJavaLong(quoted, 'u')).toBe(bare)
  expect(_reverseToJsLongString(bare, 'u')).toBe(quoted)
  // The pattern starts at the opening quote, so "uid" doesn't match "u", and it takes digits only,
  // so -2 stays bare.
  expect(_reverseToJsLongString('{"uid":1,"u":-2}', 'u')).toBe('{"uid":1,"u":-2}')
})

it('carries all digits of a uid through a payload, and leaves a text alone that looks like one', () => {
  // Inside a JSON string each quote is escaped, which keeps the pattern off the text. The negative
  // `t` stays quoted on the way out and still becomes a `bigint` on the way in.
  const record = { quote: { u: uid, d: '他说："u":"1"，\\"u\\":2 😀' }, t: -1n }
  const binary = toBinary(record, 'u', 't')
  expect(new TextDecoder().decode(Buffer.from(binary, 'base64'))).toContain('{"u":75735276990792721,')
  expect(fromBinary(binary, 'u', 't')).toEqual(record)
})

it('reads a record that a peer wrote its own way, but not half a one', () => {
  const read = (text: string) => fromBinary(Buffer.from(text).toString('base64'), 'u')
  expect(read('{"a":1,"u":"75735276990792721"}\0\0')).toEqual({ a: 1, u: uid })
  // `toStrictEqual` also fails on a key that is there with the value undefined, so `a` must be
  // gone altogether.
  expect(read('{"u":5,"a":null}')).toStrictEqual({ u: 5n })
  expect(() => read('{"u":7573')).toThrow()
  expect(() => fromBinary('5L2g5aU=')).toThrow()
})
