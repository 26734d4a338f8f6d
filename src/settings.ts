import { sandboxServices } from './sandboxServices'

/**
 * Everything that a deployment decides. The values come from `VITE_…` variables at build time (see `.env.example`). What
 * is left unset the sandbox plays, as long as it is the backend, too; beside a real one it is switched off.
 */
const env = import.meta.env as Record<string, string | undefined>

const read = (name: string, fallback = '') => env[`VITE_${name}`] || fallback

/** The local service that answers while no backend is configured. */
const sandboxUrl = `${globalThis.location?.origin ?? ''}/sandbox`

const productionUrl = read('BASE_URL', sandboxUrl)

/** What nobody may ever meet who works with real machines and pays with real money. */
const inSandbox = (value: string) => (read('BASE_URL') ? '' : value)

/** An address; the sandbox has its own for it. */
const readUrl = (name: string, path: string) => read(name, inSandbox(sandboxUrl + path))

const service = (name: keyof typeof sandboxServices) => readUrl(name, sandboxServices[name])

export const settings = {
  baseUrl: productionUrl,
  /** The backends offered by the hidden server chooser of the sign-in page. */
  environments: {
    test: {
      baseUrl: readUrl('TEST_BASE_URL', '/test'),
      imServerHost: read('LOCAL_IM_SERVER_HOST'),
    },
    development: {
      baseUrl: readUrl('DEVELOPMENT_BASE_URL', '/development'),
      imServerHost: read('LOCAL_IM_SERVER_HOST'),
    },
    remote: {
      baseUrl: readUrl('REMOTE_BASE_URL', '/remote'),
      imServerHost: read('LOCAL_IM_SERVER_HOST'),
    },
    preRelease: { baseUrl: readUrl('PRE_RELEASE_BASE_URL', '/pre-release') },
    production: { baseUrl: productionUrl, imServerHost: read('IM_SERVER_HOST') },
  },
  /** OAuth client as `id:secret`. */
  oauthClient: read('OAUTH_CLIENT', inSandbox('sandbox:sandbox')),
  /** Application id issued by the carrier one-click sign-in service; empty: people sign in in other ways. */
  oneClickAppId: read('ONE_CLICK_APP_ID', inSandbox('sandbox')),
  /** Address of a JSON file with `version` and `url` of the newest app; empty: no upgrade check. */
  upgradeUrl: read('UPGRADE_URL'),
  /** The product's web site with the agreement and registration pages. */
  websiteUrl: service('WEBSITE_URL'),
  /** Year and owner, at the foot of the sign-in pages. */
  legalNotice: read('LEGAL_NOTICE', '© 2026 Tamsel'),
  serviceHotline: read('SERVICE_HOTLINE', inSandbox('400-000-0918')),
  payment: {
    /** Name of the native plugin for payments by bank card. */
    plugin: read('PAYMENT_PLUGIN', 'CardPayment'),
    /** Where the sandbox plays the card network for phones and browsers without the plugin. */
    sandboxNetwork: inSandbox(`${sandboxUrl}/card-network`),
    /** The platform's own account, for bank transfers. */
    payee: {
      account: read('PAYEE_ACCOUNT', inSandbox('3205 0162 8836 0000 0918')),
      company: read('PAYEE_COMPANY', inSandbox('砺岚智造园运营中心')),
      bank: read('PAYEE_BANK', inSandbox('沙箱银行常州武进支行')),
    },
  },
  speech: {
    host: service('SPEECH_HOST'),
    appKey: read('SPEECH_APP_KEY'),
    fallbackToken: read('SPEECH_TOKEN'),
  },
  /** Tiles of a map in GCJ-02, by `{z}`, `{x}` and `{y}`. */
  mapTiles: service('MAP_TILES'),
  /** Where a map opens that knows no better place. */
  mapCenter: [119.943, 31.701] as const,
  geocoding: { host: service('GEOCODING_HOST'), key: read('GEOCODING_KEY') },
  /** The page on which the cloud-camera service shows what a camera sees. */
  cameraPlayer: service('CAMERA_PLAYER'),
  /** The chat with the platform's staff: where its script comes from, and the key that names it there. */
  customerService: {
    host: service('CUSTOMER_SERVICE_HOST'),
    key: read('CUSTOMER_SERVICE_KEY', inSandbox('sandbox')),
  },
  /** Whether the graph search has a database. What it is the app doesn't know: see `graph-search/vitePlugin.ts`. */
  hasGraphSearch: Boolean(read('GRAPH_SEARCH', inSandbox('on'))),
  /** Keeps the announcements of chat groups. */
  chatAppServer: read('CHAT_APP_SERVER', productionUrl),
  /** Address of a JSON list of stickers; empty: only emoji. */
  stickerUrl: service('STICKER_URL'),
  /** TURN servers of the call kit as a JSON list of `uri`, `userName` and `password`. */
  iceServers: read('ICE_SERVERS', '[]'),
}
