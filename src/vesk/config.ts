import { platform } from '@/platform/device'
import { settings } from '@/settings'
import portrait from './images/portrait.png?inline'
import poster from './images/poster.png?inline'

/** A relay for calls. */
interface IceServer {
  uri: string
  userName: string
  password: string
}

/** With a list that can't be parsed calls have no relay, but the chat still starts. */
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

/** What the chat's parts agree on. Addresses and accounts are settings of the deployment. */
export const Config = {
  ENABLE_AUTO_LOGIN: true,
  ENABLE_MULTI_VOIP_CALL: true,
  ENABLE_SINGLE_VOIP_CALL: true,
  /** Stands for the picture of whoever has none. */
  DEFAULT_PORTRAIT_URL: portrait,
  DEFAULT_VIDEO_POSTER: poster,
  /** Keeps the announcements of groups. */
  APP_SERVER: settings.chatAppServer,
  IM_SERVER_HOST: settings.environments.production.imServerHost,
  QR_CODE_PREFIX_PC_SESSION: 'veskchat://pcsession/',
  ICE_SERVERS: readIceServers(settings.iceServers),
  LANGUAGE: 'zh_CN',
  SDK_PLATFORM_WINDOWS: 3,
  SDK_PLATFORM_OSX: 4,
  SDK_PLATFORM_WEB: 5,
  SDK_PLATFORM_WX: 6,
  AMR_TO_MP3_SERVER_ADDRESS: `${settings.chatAppServer}/amr2mp3?path=`,
  /** The account to which people send what they want to keep. */
  FILE_HELPER_ID: 'vesk_file_transfer',
  /** In seconds. */
  RECALL_REEDIT_TIME_LIMIT: 60,
  /** By this number the server knows what kind of client asks: an Android phone, whatever the phone. */
  platform: 2,

  /** Finds out what this phone is only where `platform` is 0. */
  getVESKPlatform() {
    const isPhone = () => Math.min(screen.width, screen.height) < 600
    if (!Config.platform && platform === 'ios') Config.platform = isPhone() ? 1 : 8
    if (!Config.platform && platform === 'android') Config.platform = isPhone() ? 2 : 9
    return Config.platform
  },

  config: (values: object) => void Object.assign(Config, values),

  /** Every address of a picture or file in a received message passes here. */
  urlRedirect: (url: string) => url,
}
