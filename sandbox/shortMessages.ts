/*
 * Keeps messages in the world, newest first, so that checkCode finds the latest code for a phone
 * as its first match.
 */
import { randomInt } from 'node:crypto'
import { refuse } from './envelope'
import type { World } from './world'
import { now } from './world/time'

export function sendShortMessage(world: World, phone: string, text: string, code?: string) {
  if (!/^1\d{10}$/.test(phone)) refuse('请输入正确的手机号')
  world.shortMessages.unshift({ phone, text, time: now(), code })
}

/** Sends a code that holds until the next one. */
export function sendCode(world: World, phone: string) {
  // Keeps leading zeros: a draw of 42 becomes "000042".
  const code = String(randomInt(1_000_000)).padStart(6, '0')
  sendShortMessage(world, phone, `验证码 ${code}，请勿告诉他人。`, code)
  return code
}

export function checkCode(world: World, phone: string, code: unknown) {
  // Messages without a code are passed over and cancel nothing.
  const latest = world.shortMessages.find(message => message.phone === phone && message.code)
  if (!latest || latest.code !== String(code)) refuse('验证码错误或已失效')
}
