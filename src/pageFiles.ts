import type { Component } from 'vue'

type PageFile = { default: Component }

/** Pages are named in small letters where a folder `modules` holds their parts beside them. */
const files = import.meta.glob<PageFile>(['./pages/**/*.vue', '!./pages/**/modules/[A-Z]*.vue'])

/** The pages that are there. The browser takes its time over an import, also of what it has already. */
const known = new Map<string, Component>()

/** A page's component is the file at the page's own path. */
export const loadPageFile = (path: string): Component | Promise<Component> =>
  known.get(path) ??
  files[`.${path}.vue`]!().then(file => {
    known.set(path, file.default)
    return file.default
  })
