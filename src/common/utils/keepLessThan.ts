const isKnown = (name: string) =>
  /^\w+$/.test(name) && !(document.createElement(name) instanceof HTMLUnknownElement)

/** Office programs and editors have tags of their own: "o:p", or others that are closed or have attributes. */
const isForeign = (name: string, html: string, at: number) =>
  /^\w+:\w+$/.test(name) ||
  html.toLowerCase().includes(`</${name.toLowerCase()}>`) ||
  /^<[^<>]*(="[^<>]*|\/)>/.test(html.slice(at))

/** HTML in which a "<" that opens no tag is a sign like any other: people write "V<Vmax, stop the machine". */
export const keepLessThan = (html: string) =>
  html.replace(/<(?=\/?([a-z][^\s/<>]*))/gi, (sign, name: string, at: number) =>
    html.includes('>', at) && (isKnown(name) || isForeign(name, html, at)) ? sign : '&lt;',
  )
