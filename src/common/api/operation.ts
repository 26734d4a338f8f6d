import { http, namedHttp, type Header, type HttpPath, type Method } from './http'

export type Id = string | number

export interface ById {
  id: Id
}

/** What every paged query sends beside its filters. */
export interface Paging {
  current?: number
  size?: number
}

export interface PageResult<T> {
  records: T[]
  total: number
  pages: number
  size: number
  current: number
}

/** A call without required parameters may leave them out. */
type Arguments<P> =
  Record<never, never> extends P ? [params?: P, header?: Header] : [params: P, header?: Header]

export type Path = `/${string}`

/** Called, it asks the backend. The sandbox answers it under the same method and path. */
export interface Operation<R, P, M extends Method = Method> {
  (...args: Arguments<P>): Promise<R>
  readonly method: M
  readonly path: Path
}

interface Options<P> {
  /** What fills the braces of the path, when that is not the parameter record. */
  fill?: (params: P) => unknown
  /** What goes into the query or body, when that is not the whole parameter record. */
  send?: (params: P) => unknown
  /** Fixed headers, which win over the caller's. */
  header?: Header
  /** `basic` sends the app's client credentials instead of the user's token. */
  credentials?: 'basic'
}

/** For `send`: the parameters only fill the path. */
export const nothing = () => ({})

/*
 * Who changes something waits under the spinner. Who reads something sees the page itself load, or, where he has tapped for
 * it, the work that the question belongs to: `useTask`.
 */

/** For a question that travels as a change, and for a single call whose page shows by itself that it waits. */
export const quiet: Header = { showLoading: false }

/** For a call whose failure its caller reports, or nobody: only the end of the session shows a message. */
export const silent: Header = { silent: true }

/** For a call that nobody waits for: no spinner and no message. */
export const background: Header = { ...quiet, ...silent }

export const formEncoded: Header = { 'Content-Type': 'application/x-www-form-urlencoded' }

/**
 * Fills the braces of a path: `{id}` with the field of that name and `{arg}` with the bare first argument, each as
 * one escaped segment. `{+name}` keeps the slashes of a value that stands for several segments.
 */
function fillPath(template: string, params: unknown) {
  return template.replace(/\{(\+?)(\w+)\}/g, (_, several: string, name: string) => {
    const value = String((name === 'arg' ? params : (params as Record<string, unknown>)?.[name]) ?? '')
    return several ? value.split('/').map(encodeURIComponent).join('/') : encodeURIComponent(value)
  })
}

/** Where a page would be empty, some services answer nothing. */
const readPage = <R>(answer: R) => answer ?? ({ records: [], total: 0, pages: 0 } as R)

function declare<R, P, M extends Method>(
  road: HttpPath,
  method: M,
  path: Path,
  { fill, send, header: fixedHeader, credentials }: Options<P>,
): Operation<R, P, M> {
  const { showLoading = method !== 'GET', ...demanded } = fixedHeader ?? {}
  const call = (...[params, header]: Arguments<P>) => {
    const given = (params ?? {}) as P
    const sent = send ? send(given) : typeof given === 'object' ? given : {}
    const answer = road.request<R>({
      method,
      url: fillPath(path, fill ? fill(given) : given),
      data: sent as Record<string, unknown>,
      header: { showLoading, ...header, ...demanded },
      credentials,
    })
    return path.includes('/page') ? answer.then(readPage) : answer
  }
  return Object.assign(call, { method, path })
}

/*
 * Each of these declares a server operation: `get<Result, Params>('/device/api/deviceAsset/query/{id}')`. Parameters are
 * sent whole; a bare first argument only fills the path.
 */

/* @__NO_SIDE_EFFECTS__ */
export function get<R, P = object>(path: Path, options: Options<P> = {}) {
  return declare<R, P, 'GET'>(http, 'GET', path, options)
}
/* @__NO_SIDE_EFFECTS__ */
export function post<R, P = object>(path: Path, options: Options<P> = {}) {
  return declare<R, P, 'POST'>(http, 'POST', path, options)
}
/* @__NO_SIDE_EFFECTS__ */
export function put<R, P = object>(path: Path, options: Options<P> = {}) {
  return declare<R, P, 'PUT'>(http, 'PUT', path, options)
}
/* @__NO_SIDE_EFFECTS__ */
export function del<R, P = object>(path: Path, options: Options<P> = {}) {
  return declare<R, P, 'DELETE'>(http, 'DELETE', path, options)
}

/* The same on the request path of the named operation modules. */

/* @__NO_SIDE_EFFECTS__ */
export function namedGet<R, P = object>(path: Path, options: Options<P> = {}) {
  return declare<R, P, 'GET'>(namedHttp, 'GET', path, options)
}
/* @__NO_SIDE_EFFECTS__ */
export function namedPost<R, P = object>(path: Path, options: Options<P> = {}) {
  return declare<R, P, 'POST'>(namedHttp, 'POST', path, options)
}
/* @__NO_SIDE_EFFECTS__ */
export function namedPut<R, P = object>(path: Path, options: Options<P> = {}) {
  return declare<R, P, 'PUT'>(namedHttp, 'PUT', path, options)
}
/* @__NO_SIDE_EFFECTS__ */
export function namedDel<R, P = object>(path: Path, options: Options<P> = {}) {
  return declare<R, P, 'DELETE'>(namedHttp, 'DELETE', path, options)
}
