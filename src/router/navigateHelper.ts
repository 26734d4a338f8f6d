import { pageTable } from './pageTable'

type NamedPage = Extract<(typeof pageTable)[number], { name: string }>

export type RouteKey = NamedPage['name']

type QueryValue = string | number | boolean | null | undefined
export type QueryParams = Record<string, QueryValue>

/** Escapes what would break an address; everything else keeps its look. The runtime undoes it once. */
const escapeValue = (value: QueryValue) =>
  String(value ?? (value === null ? 'null' : '')).replace(/[%&#]/g, encodeURIComponent)

/** Joins a page's path and its query. Pages compare values with "true", "false" and "null". */
function router(path: string | undefined, params?: QueryParams) {
  const query = Object.entries(params ?? {})
    .map(([name, value]) => `${name}=${escapeValue(value)}`)
    .join('&')
  return path && query ? `${path}?${query}` : (path ?? '')
}

const paths = Object.fromEntries(
  pageTable.flatMap(page => ('name' in page ? [[page.name, `/${page.path}`]] : [])),
) as Record<RouteKey, string>

/** The path of every named page, and the operation that adds a query to it. */
export const navigateHelper = { ...paths, router }
