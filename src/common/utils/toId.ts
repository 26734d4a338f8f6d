/** An id out of an address as a number, or as the text that it is where a number would lose its last digits. */
export function toId(text = '') {
  const id = Number(text)
  return id > Number.MAX_SAFE_INTEGER ? text : id
}
