import type { Component } from 'vue'

type PageFile = { default: Component }

/** Pages are named in small letters where a folder `modules` holds their parts beside them. */
const files = import.meta.glob<PageFile>(['./pages/**/*.vue', '!./pages/**/modules/[A-Z]*.vue'])

/** A page's component is the file at the page's own path. */
export const loadPageFile = (path: string) => files[`.${path}.vue`]!()
