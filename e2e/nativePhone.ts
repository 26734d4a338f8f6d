import { existsSync, readdirSync, readFileSync } from 'node:fs'
import type { Page } from '@playwright/test'
import { signedOut } from './journey'

type Options = Record<string, string> & { headers: Record<string, string> }

interface Call {
  callbackId: string
  pluginId: string
  methodName: string
  options: Options
}

const read = (file: string) => readFileSync(file, 'utf8')

const android = 'node_modules/@capacitor/android/capacitor/src/main'
const bridge = read(`${android}/assets/native-bridge.js`)

const promised = (name: string) => ({ name, rtype: 'promise' })
/** What every plugin has. */
const common = [
  { name: 'addListener' },
  { name: 'removeListener' },
  ...['removeAllListeners', 'checkPermissions', 'requestPermissions'].map(promised),
]

function describePlugin(source: string) {
  const [, name] = /@CapacitorPlugin\([^]*?name\s*=\s*"(\w+)"/.exec(source) ?? /class (\w+)/.exec(source)!
  const methods = [...source.matchAll(/@PluginMethod(\(.*?\))?[^]*?(?:void|fun) (\w+)/g)]
  return {
    name,
    methods: [
      ...common,
      ...methods.map(([, type, name]) =>
        type?.includes('CALLBACK') ? { name, rtype: 'callback' } : promised(name!),
      ),
    ],
  }
}

/** The plugins that the Android app is built with, as their own sources describe them. */
const plugins = Object.keys(JSON.parse(read('package.json')).dependencies)
  .map(name => `node_modules/${name}/android/src/main`)
  .concat(android)
  .filter(existsSync)
  .flatMap(folder =>
    readdirSync(folder, { recursive: true, encoding: 'utf8' }).map(file => `${folder}/${file}`),
  )
  .filter(file => /\.(java|kt)$/.test(file))
  .map(read)
  .filter(source => /^@CapacitorPlugin/m.test(source))
  .map(describePlugin)

/**
 * The phone around the Android app. The app talks to it through Capacitor's own bridge, its requests leave through the
 * phone's HTTP client, and what the phone keeps outlives a reload.
 */
export class NativePhone {
  readonly preferences = new Map<string, string>()
  readonly keychain = new Map<string, string>()
  /** All that the app has asked of it: `App.minimizeApp`. */
  readonly calls: { name: string; options: Options }[] = []
  /** What else plugins answer; the others answer with an empty record. */
  readonly answers: Record<string, (options: Options) => unknown> = {
    'Preferences.keys': () => ({ keys: [...this.preferences.keys()] }),
    'Preferences.get': ({ key }) => ({ value: this.preferences.get(key!) ?? null }),
    'Preferences.set': ({ key, value }) => void this.preferences.set(key!, value!),
    'Preferences.remove': ({ key }) => void this.preferences.delete(key!),
    'SecureStorage.internalGetItem': ({ prefixedKey }) => ({ data: this.keychain.get(prefixedKey!) ?? null }),
    'SecureStorage.internalSetItem': ({ prefixedKey, data }) => void this.keychain.set(prefixedKey!, data!),
    'SecureStorage.internalRemoveItem': ({ prefixedKey }) => ({
      success: this.keychain.delete(prefixedKey!),
    }),
    'SecureStorage.internalClearItemsWithPrefix': () => this.keychain.clear(),
    'CapacitorHttp.request': options => this.request(options),
  }
  private listeners = new Map<string, string>()

  constructor(private page: Page) {}

  async start(baseURL: string) {
    await this.page.exposeBinding('toPhone', (_, text: string) => this.answer(JSON.parse(text) as Call))
    await this.page.addInitScript(`if (window === top) {
      WEBVIEW_SERVER_URL = '${baseURL}/app'
      Capacitor = { Plugins: {} }
      CapacitorHttpAndroidInterface = { isEnabled: () => true }
      androidBridge = {
        postMessage: call => toPhone(call).then(answer => answer && androidBridge.onmessage({ data: answer }))
      }
      ${bridge}
      Capacitor.PluginHeaders = ${JSON.stringify(plugins)}
    }`)
    // The way by which the phone's client takes over what the web view asks for.
    await this.page.route('**/_capacitor_http_interceptor_?*', route =>
      route.continue({ url: new URL(route.request().url()).searchParams.get('u')! }),
    )
  }

  /** Something happens on the phone that the app listens to: `App.backButton`. */
  emit(event: string, data = {}) {
    const answer = JSON.stringify({ callbackId: this.listeners.get(event), success: true, save: true, data })
    return this.page.evaluate(`androidBridge.onmessage({ data: ${JSON.stringify(answer)} })`)
  }

  private async answer({ callbackId, pluginId, methodName, options }: Call) {
    const name = `${pluginId}.${methodName}`
    this.calls.push({ name, options })
    if (methodName === 'addListener') {
      this.listeners.set(`${pluginId}.${options.eventName}`, callbackId)
      return undefined
    }
    try {
      const data = (await this.answers[name]?.(options)) ?? {}
      return JSON.stringify({ callbackId, success: true, data })
    } catch (error) {
      return JSON.stringify({ callbackId, success: false, error: { message: String(error) } })
    }
  }

  private async request({ url, method, headers, data, dataType }: Options) {
    const body = dataType === 'file' ? Buffer.from(data!, 'base64') : data
    const answer = await this.page.request.fetch(url!, { method, headers, data: body })
    const isJson = answer.headers()['content-type']?.startsWith('application/json')
    return {
      url,
      status: answer.status(),
      headers: answer.headers(),
      data: isJson ? await answer.json() : await answer.text(),
    }
  }
}

/** Journeys in the app as an Android phone runs it. */
export const onPhone = signedOut.extend<{ phone: NativePhone }>({
  phone: async ({ page, baseURL }, use) => {
    const phone = new NativePhone(page)
    await phone.start(baseURL!)
    await use(phone)
  },
})
