/** One of several like entries of a form. The key tells it from the others, also after a reload. */
export type FormLine<Fields> = Fields & { key: number }

/** The lines that a form opens with. */
export const toLines = <Fields extends object>(entries: readonly Fields[]): FormLine<Fields>[] =>
  entries.map((fields, index) => ({ ...fields, key: index + 1 }))

let lastKey = 0

/** One that comes later. No two ever get the same key: files may still be on their way for one that has been taken away. */
export const toNewLine = <Fields extends object>(fields: Fields): FormLine<Fields> => ({
  ...fields,
  key: (lastKey = Math.max(Date.now(), lastKey + 1)),
})

/** The lines as a request carries them. */
export const fromLines = <Line extends { key: number }>(lines: readonly Line[]) =>
  lines.map(line => {
    const { key: _, ...fields } = line
    return fields
  })
