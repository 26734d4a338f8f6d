/** Somebody asks for what he may not do; `code` is one of `ErrorCode`. */
export class ChatRefusal extends Error {
  constructor(readonly code: number) {
    super(`The chat server refuses: ${code}`)
  }
}

export function refuse(code: number): never {
  throw new ChatRefusal(code)
}
