/** 0 is a value, an empty text is none. */
export const isFilled = (content: unknown) => content === 0 || Boolean(content)

/** A row may say whether it shows; one that says nothing does. */
export const isShown = (row: { show?: unknown }) => !('show' in row) || Boolean(row.show)
