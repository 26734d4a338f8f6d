/*
 * Tries the phone, code and password rules on texts at their edges, one row for each.
 */
import { expect, it } from 'vitest'
import { codeRule, isPassword, phoneRule } from './rules'

it.each([
  [phoneRule, '', '请输入手机号'],
  [phoneRule, '12800000001', '请输入正确的手机号'],
  [phoneRule, '1380000000', '请输入正确的手机号'],
  [phoneRule, '13800000001', undefined],
  [codeRule, '', '请输入验证码'],
  [codeRule, '12345', '验证码长度为六位'],
  [codeRule, '012345', undefined],
])('%o says of "%s": %s', (rule, text, message) => expect(rule(text)).toBe(message))

// The first text has exactly 8 characters; the two long ones have 4 + 16 = 20, the most allowed,
// and 4 + 17 = 21.
it.each([
  ['Abcdef1_', true],
  ['Abcdef 1', true],
  ['Abcde1_', false],
  ['Abcdefg1', false],
  ['abcdef1_', false],
  [`Ab1_${'x'.repeat(16)}`, true],
  [`Ab1_${'x'.repeat(17)}`, false],
])('password %s: %s', (text, valid) => expect(isPassword(text)).toBe(valid))
