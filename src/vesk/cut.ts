const segmenter = new Intl.Segmenter()

/** The beginning of a text, of so many code units at most. What people see as one character stays whole. */
export const cut = (text: string, length: number) =>
  text.slice(0, segmenter.segment(text).containing(length)?.index)
