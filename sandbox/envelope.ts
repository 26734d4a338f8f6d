import type { PageResult } from '@/common/api'

/** The codes of the backend that decide what the app does with a refusal. */
export const codes = {
  success: '000000',
  refused: '030001',
  missing: '030002',
  unknownRoute: '030404',
  /** The session is over: the app says so and asks to sign in. */
  signedOut: '040001',
  expired: '040002',
  /** Passed over in silence: the account is unknown to this one of the two systems. */
  unknownAccount: '040003',
  /** The session is over: the app asks to sign in without a word. */
  replaced: '050100',
}

/** Thrown by a route, it becomes the refusal that the app receives. */
export class Refusal extends Error {
  constructor(
    readonly mesg: string,
    readonly code = codes.refused,
  ) {
    super(mesg)
  }
}

export function refuse(mesg: string, code?: string): never {
  throw new Refusal(mesg, code)
}

/** Refuses what is asked for because it isn't there, or isn't for whoever asks. */
export function missing(what: string): never {
  refuse(`${what}不存在`, codes.missing)
}

const bare = new WeakSet<object>()

/** For an answer that is sent as it is. */
export function withoutEnvelope<T extends object>(answer: T) {
  bare.add(answer)
  return answer
}

const isBare = (answer: unknown) => typeof answer === 'object' && answer !== null && bare.has(answer)

export const envelope = (data: unknown) =>
  isBare(data) ? data : { code: codes.success, mesg: '处理成功', data: data ?? null }
export const fail = ({ code, mesg }: Refusal) => ({ code, mesg, data: null })

/** The part of a list that a paged query asks for. */
export function paged<T>(
  list: T[],
  query: { current?: number | string; size?: number | string },
): PageResult<T> {
  const current = Math.max(1, Number(query.current) || 1)
  const size = Number(query.size) || 10
  return {
    records: list.slice((current - 1) * size, current * size),
    total: list.length,
    pages: Math.ceil(list.length / size),
    size,
    current,
  }
}
