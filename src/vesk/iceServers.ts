import { settings } from '@/settings'

export interface IceServer {
  uri: string
  userName: string
  password: string
}

/** A mistyped list costs the calls their relay, not the person the chat. */
export function readIceServers(json: string) {
  try {
    const servers: unknown = JSON.parse(json)
    if (Array.isArray(servers)) return servers as IceServer[]
    throw new TypeError('not a list')
  } catch (error) {
    console.error('VITE_ICE_SERVERS can’t be read', error)
    return []
  }
}

/** TURN servers of the deployment. */
export const ICE_SERVERS = readIceServers(settings.iceServers)
