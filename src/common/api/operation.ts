import { http, namedHttp, type Header, type HttpPath, type Method } from './http'
import { apiConfig, type ApiKey } from './apiConfig'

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

export type Operation<R, P> = (...args: Arguments<P>) => Promise<R>

interface Options<P> {
  /** What goes into the query or body, when that is not the whole parameter record. */
  send?: (params: P) => unknown
  /** Fixed headers, which win over the caller's; `showLoading` asks for the spinner. */
  header?: Header
  /** `basic` sends the app's client credentials instead of the user's token. */
  credentials?: 'basic'
}

/** For `send`: the parameters only fill the path. */
export const nothing = () => ({})

/** For a service operation whose page shows by itself that it waits: the spinner stays off for the call. */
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
export function fillPath(template: string, params: unknown) {
  return template.replace(/\{(\+?)(\w+)\}/g, (_, several: string, name: string) => {
    const value = String((name === 'arg' ? params : (params as Record<string, unknown>)?.[name]) ?? '')
    return several ? value.split('/').map(encodeURIComponent).join('/') : encodeURIComponent(value)
  })
}

export type Address = ApiKey | `/${string}`

/** Where the parameters decide which address answers, a function chooses it. */
type AddressOf<P> = Address | ((params: P) => Address)

function declare<R, P>(
  path: HttpPath,
  method: Method,
  addressOf: AddressOf<P>,
  options: Options<P>,
): Operation<R, P> {
  return (...[params, header]) => {
    const given = (params ?? {}) as P
    const address = typeof addressOf === 'function' ? addressOf(given) : addressOf
    const template = address.startsWith('/') ? address : apiConfig[address as ApiKey]
    const send = options.send ?? (typeof given === 'object' ? (value: P) => value : nothing)
    return path.request<R>({
      method,
      url: fillPath(template, given),
      data: send(given) as Record<string, unknown>,
      header: { ...header, ...options.header },
      credentials: options.credentials,
    })
  }
}

/*
 * Each of these declares a server operation `get<Result, Params>(address)`: its address is a key of the URL table or
 * a path. Parameters are sent whole; a bare first argument only fills the path.
 */

/* @__NO_SIDE_EFFECTS__ */
export function get<R, P = object>(address: AddressOf<P>, options: Options<P> = {}) {
  return declare<R, P>(http, 'GET', address, options)
}
/* @__NO_SIDE_EFFECTS__ */
export function post<R, P = object>(address: AddressOf<P>, options: Options<P> = {}) {
  return declare<R, P>(http, 'POST', address, options)
}
/* @__NO_SIDE_EFFECTS__ */
export function put<R, P = object>(address: AddressOf<P>, options: Options<P> = {}) {
  return declare<R, P>(http, 'PUT', address, options)
}
/* @__NO_SIDE_EFFECTS__ */
export function del<R, P = object>(address: AddressOf<P>, options: Options<P> = {}) {
  return declare<R, P>(http, 'DELETE', address, options)
}

/* The same on the request path of the named operation modules. */

/* @__NO_SIDE_EFFECTS__ */
export function namedGet<R, P = object>(address: AddressOf<P>, options: Options<P> = {}) {
  return declare<R, P>(namedHttp, 'GET', address, options)
}
/* @__NO_SIDE_EFFECTS__ */
export function namedPost<R, P = object>(address: AddressOf<P>, options: Options<P> = {}) {
  return declare<R, P>(namedHttp, 'POST', address, options)
}
/* @__NO_SIDE_EFFECTS__ */
export function namedPut<R, P = object>(address: AddressOf<P>, options: Options<P> = {}) {
  return declare<R, P>(namedHttp, 'PUT', address, options)
}
/* @__NO_SIDE_EFFECTS__ */
export function namedDel<R, P = object>(address: AddressOf<P>, options: Options<P> = {}) {
  return declare<R, P>(namedHttp, 'DELETE', address, options)
}
