/** Names as office programs write them ("o:p") count, too. */
const isTag = (name: string) =>
  /^(\w+:\w+|svg|math)$/i.test(name) ||
  (/^\w+$/.test(name) && !(document.createElement(name) instanceof HTMLUnknownElement))

/** HTML in which a "<" that opens no tag is a sign like any other: people write "V<Vmax, stop the machine". */
export const keepLessThan = (html: string) =>
  html.replace(/<(?=\/?([a-z][^\s/>]*))/gi, (sign, name: string, at: number) =>
    isTag(name) && html.includes('>', at) ? sign : '&lt;',
  )
