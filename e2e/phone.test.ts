import { readFileSync } from 'node:fs'
import { demoPhones, expect, signedOut as test, signIn } from './journey'

const bridge = readFileSync(
  'node_modules/@capacitor/android/capacitor/src/main/assets/native-bridge.js',
  'utf8',
)

interface Call {
  callbackId: string
  pluginId: string
  methodName: string
  options: { key: string; value: string; prefixedKey: string; data: string; eventName?: string }
}

interface Phone {
  /** Set by the bridge. */
  Capacitor: { fromNative: (answer: object) => void; PluginHeaders: object[] }
  androidBridge: { postMessage: (call: string) => void }
  calls: string[]
  pressBack: () => void
}

/** Stands in for the Android side of the app: keeps what is stored and notes what else is asked of the phone. */
function startPhone() {
  const phone = window as unknown as Phone
  const answer = (call: Call, data: object) =>
    setTimeout(() => phone.Capacitor.fromNative({ ...call, success: true, save: true, data }))
  const keychain = 'capacitor-storage_'
  const stores: Record<string, (options: Call['options']) => unknown> = {
    keys: () => ({ keys: Object.keys(sessionStorage).filter(key => !key.startsWith(keychain)) }),
    get: ({ key }) => ({ value: sessionStorage.getItem(key) }),
    set: ({ key, value }) => sessionStorage.setItem(key, value),
    remove: ({ key }) => sessionStorage.removeItem(key),
    internalGetItem: ({ prefixedKey }) => ({ data: sessionStorage.getItem(prefixedKey) }),
    internalSetItem: ({ prefixedKey, data }) => sessionStorage.setItem(prefixedKey, data),
  }
  phone.calls = []
  phone.androidBridge = {
    postMessage(text) {
      const call = JSON.parse(text) as Call
      const { pluginId, methodName, options } = call
      phone.calls.push(`${pluginId}.${methodName}`)
      if (options?.eventName === 'backButton') phone.pressBack = () => answer(call, {})
      if (methodName !== 'addListener') answer(call, (stores[methodName]?.(options) as object) || {})
    },
  }
}

function announcePlugins() {
  const plugins = {
    Preferences: ['keys', 'get', 'set', 'remove'],
    SecureStorage: ['internalGetItem', 'internalSetItem'],
    App: ['minimizeApp'],
    SplashScreen: ['hide'],
    StatusBar: ['setStyle'],
    ScreenOrientation: ['lock'],
  }
  ;(window as unknown as Phone).Capacitor.PluginHeaders = Object.entries(plugins).map(([name, methods]) => ({
    name,
    methods: [
      ...methods.map(method => ({ name: method, rtype: 'promise' })),
      { name: 'addListener', rtype: 'callback' },
    ],
  }))
}

test('an Android phone asks for consent once, and its back button closes pages', async ({ page }) => {
  await page.addInitScript(startPhone)
  await page.addInitScript(bridge)
  await page.addInitScript(announcePlugins)
  const calls = () => page.evaluate(() => (window as unknown as Phone).calls)
  const pressBack = () => page.evaluate(() => (window as unknown as Phone).pressBack())

  await page.goto('/')
  await page.getByRole('button', { name: '同意并接受' }).tap()
  await expect(page.getByText('欢迎登录')).toBeVisible()
  await page.reload()
  await expect(page.getByText('欢迎登录')).toBeVisible()
  expect(await calls()).toEqual(
    expect.arrayContaining(['ScreenOrientation.lock', 'StatusBar.setStyle', 'SplashScreen.hide']),
  )

  await page.getByRole('button', { name: '立即注册快速报修' }).tap()
  await expect(page).toHaveURL(/register\/tip/)
  await pressBack()
  await expect(page).toHaveURL(/phone-login/)
  expect(await calls()).not.toContain('App.minimizeApp')
  await pressBack()
  await expect.poll(calls).toContain('App.minimizeApp')
})

test('the app runs in a web view of early 2022', async ({ page }) => {
  await page.addInitScript(() => {
    const lacking = ['toReversed', 'toSorted', 'toSpliced', 'with', 'findLast', 'findLastIndex']
    for (const name of lacking) delete (Array.prototype as unknown as Record<string, unknown>)[name]
    delete (AbortSignal as Partial<typeof AbortSignal>).timeout
  })
  await signIn(page, demoPhones.company)
  await page.goto('/')
  await page.getByText('待点检').tap()
  await expect(page.getByRole('button', { name: '开始执行' })).not.toHaveCount(0)
  await page.getByRole('button', { name: '返回' }).tap()
  await expect(page.getByText('我的操作')).toBeVisible()
})
