import { storage } from '@/platform/storage'
import { client, type OpenedClient, setClient } from '../client/client'
import { Config } from '../config'
import { type ContentClass, MessageConfig } from '../registry'
import { connected } from '../people'
import { connection, handleNativeEvent } from './nativeEvents'

/** The push service of the app, by which the chat server reaches a phone whose app is closed. */
const pushType = 7

/** Time for the server to see that somebody has left, before the next one connects from the same phone. */
const farewell = 1000

let departure: Promise<void> | undefined

/** Starts the library on a client that was just opened. */
export function init({ calls, listen }: OpenedClient) {
  setClient(calls)
  calls.initProto()
  listen(handleNativeEvent)
  connection.status = calls.getConnectionStatus()
  connection.isLogined = connection.status === 1
}

/** Adds a type of content to those that the app reads. */
export function registerMessageContent(name: string, flag: number, type: number, clazz: ContentClass) {
  MessageConfig.registerMessageContent(name, flag, type, clazz)
  client.registerMessageFlag(type, flag)
}

export function registerDefaultMessageContents() {
  for (const { type, flag } of MessageConfig.MessageContents) client.registerMessageFlag(type, flag)
}

/** How it goes is told by `ConnectionStatusChanged`. */
export async function connect(userId: string, token: string) {
  connected.userId = userId
  const { departures } = connected
  if (departure) await departure
  if (connected.departures !== departures) return
  connection.hasLeft = false
  client.connect(storage.get<string>('IM_SERVER_HOST') || Config.IM_SERVER_HOST, userId, token)
}

/** Resolves when somebody else may connect; `connect` waits for it. */
export function disconnect() {
  connected.userId = ''
  connected.departures++
  connection.hasLeft = true
  client.disconnect(0)
  departure = new Promise(resolve => setTimeout(resolve, farewell))
  return departure
}

export const isLogin = () => connection.isLogined
export const getConnectionStatus = () => client.getConnectionStatus()
/** Names this phone to the chat server, which issues the token to it. */
export const getClientId = () => client.getClientId()
/** The server's clock minus the phone's, in milliseconds. */
export const getServerDeltaTime = () => client.getServerDeltaTime()
export const isCommercialServer = () => client.isCommercialServer()
export const useSM4 = () => client.useSM4()
export const setProxyInfo = (host: string, ip: string, port: number, username: string, password: string) =>
  client.setProxyInfo(host, ip, port, username, password)
export const setBackupAddressStrategy = (strategy: number) => client.setBackupAddressStrategy(strategy)
export const setBackupAddress = (host: string, port: number) => client.setBackupAddress(host, port)

export function setProtoUserAgent(userAgent: string) {
  if (typeof userAgent === 'string') client.setUserAgent(userAgent)
  else console.error('setProtoUserAgent userAgent must be string')
}

export function addHttpHeader(header: string, value: string) {
  if (typeof header === 'string' && typeof value === 'string') client.addHttpHeader(header, value)
  else console.error('addHttpHeader header, value must be string')
}

export const notify = (title: string, content: string) => client.notify(title, content)
export const clearAllNotification = () => client.clearAllNotification()
export const setDeviceToken = (_type: number, token: string) => client.setDeviceToken(pushType, token)

// Some clients want to hear of these; ours finds them out by itself.
export const setPackageName = (_packageName: string) => {}
export const screenShot = () => {}
export const onAppResume = () => {}
export const onAppSuspend = () => {}
