import { openChat, openMessages } from './conversation'
import { control, demoPhones, expect, signedOut, signIn, signInByHand } from './journey'
import { onPhone as test, type NativePhone } from './nativePhone'
import { back, button, onTop, speak, tab } from './screen'

const callsOf = (phone: NativePhone, name: string) => phone.calls.filter(call => call.name === name)
/** Somebody has used the app before: he has agreed to its terms and seen its guide. */
const acquaint = ({ preferences }: NativePhone) => {
  for (const key of ['privacyAgreed', 'workbenchKey']) preferences.set(key, 'true')
}

test('asks for consent once, and the back button closes pages', async ({ page, phone }) => {
  await page.goto('/')
  await button(page, '同意并接受').tap()
  await expect(page.getByText('欢迎登录')).toBeVisible()
  await page.reload()
  await expect(page.getByText('欢迎登录')).toBeVisible()
  for (const name of ['ScreenOrientation.lock', 'SplashScreen.hide'])
    await expect.poll(() => callsOf(phone, name)).not.toEqual([])

  await button(page, /立即注册快速报修/).tap()
  await expect(page).toHaveURL(/register\/tip/)
  await phone.emit('App.backButton')
  await expect(page).toHaveURL(/phone-login/)
  expect(callsOf(phone, 'App.minimizeApp')).toEqual([])
  await phone.emit('App.backButton')
  await expect.poll(() => callsOf(phone, 'App.minimizeApp')).toHaveLength(1)
})

test('writes down what somebody says to it', async ({ page, phone }) => {
  // As an iPhone may hold sound back after a call.
  await page.addInitScript(() => {
    globalThis.AudioContext = class extends AudioContext {
      constructor() {
        super()
        void this.suspend()
      }
    }
  })
  acquaint(phone)
  await signInByHand(page, demoPhones.company)
  await button(page, '内部报修').tap()
  await speak(page)
  await expect(onTop(page).getByPlaceholder('请简要描述设备故障内容')).toHaveValue(/主轴/)
})

test('keeps a session whole, and leaves it to nobody who installs the app anew', async ({ page, phone }) => {
  acquaint(phone)
  await signInByHand(page, demoPhones.admin)
  await expect(page).toHaveURL(/admin\/home/)
  await expect.poll(() => [...phone.keychain.values()].join()).toContain('accessToken')

  // The version before has kept all but the tokens in the preferences.
  const [[entry, text]] = [...phone.keychain] as [[string, string]]
  const { appLoginType, systemType, btnPermission, ...tokens } = JSON.parse(text) as Record<string, string>
  for (const [key, value] of Object.entries({ appLoginType, systemType, btnPermission, preVersion: '"1"' }))
    phone.preferences.set(key, value!)
  phone.keychain.set(entry, JSON.stringify(tokens))
  await page.reload()
  await expect.poll(() => phone.keychain.get(entry)).toContain('appLoginType')
  await expect.poll(() => phone.preferences.has('appLoginType')).toBe(false)
  await expect(page).toHaveURL(/admin\/home/)

  // The keychain can't be read for a moment.
  const readKeychain = phone.answers['SecureStorage.internalGetItem']!
  phone.answers['SecureStorage.internalGetItem'] = () => Promise.reject(new Error('Locked'))
  await page.reload()
  await expect(page.getByText('欢迎登录')).toBeVisible()
  phone.answers['SecureStorage.internalGetItem'] = readKeychain
  await page.reload()
  await expect(page).toHaveURL(/admin\/home/)

  // Deleting the app takes the preferences with it.
  phone.preferences.clear()
  await page.reload()
  await button(page, '同意并接受').tap()
  await expect(page.getByText('欢迎登录')).toBeVisible()
  await page.reload()
  await expect(page.getByText('欢迎登录')).toBeVisible()
})

test('reports an attendant who tells only roughly where he is', async ({ page, phone }) => {
  acquaint(phone)
  const granted = { location: 'denied', coarseLocation: 'granted' }
  Object.assign(phone.answers, {
    'Geolocation.checkPermissions': () => granted,
    'Geolocation.requestPermissions': () => granted,
    'Geolocation.getCurrentPosition': () => ({ coords: { longitude: 119.95, latitude: 31.71 } }),
  })
  await signInByHand(page, demoPhones.admin)
  await button(page, '工作中').tap()
  const requests = () => callsOf(phone, 'CapacitorHttp.request').map(({ options }) => options.url)
  await expect.poll(requests).toContainEqual(expect.stringContaining('update/position'))
  // Asking for more would have the phone ask him anew each time.
  const [question] = callsOf(phone, 'Geolocation.getCurrentPosition')
  expect(question!.options).toMatchObject({ enableHighAccuracy: false })
})

test('leads to the switch of a phone that tells its position to nobody', async ({ page, phone }) => {
  acquaint(phone)
  const isOff = () => Promise.reject(new Error('Location services are not enabled.'))
  Object.assign(phone.answers, {
    'Geolocation.checkPermissions': isOff,
    'Geolocation.requestPermissions': isOff,
  })
  await signInByHand(page, demoPhones.admin)
  await button(page, '工作中').tap()
  await expect(page.getByText('手机的定位服务已关闭')).toBeVisible()
  await button(page, '确定').tap()
  await expect.poll(() => callsOf(phone, 'NativeSettings.open')).toHaveLength(1)
  expect(phone.calls.at(-1)!.options).toMatchObject({ optionAndroid: 'location' })
})

test('says that the camera is refused to it, and scans as soon as that has changed', async ({
  page,
  phone,
}) => {
  acquaint(phone)
  await page.addInitScript(() => {
    const { mediaDevices } = navigator
    const getUserMedia = mediaDevices.getUserMedia.bind(mediaDevices)
    mediaDevices.getUserMedia = () => Promise.reject(new DOMException('Denied', 'NotAllowedError'))
    addEventListener('allowed', () => (mediaDevices.getUserMedia = getUserMedia))
  })
  await signInByHand(page, demoPhones.company)
  await button(page, '扫一扫').tap()
  await expect(page.getByText('暂无相机权限')).toBeVisible()
  phone.answers['NativeSettings.open'] = () =>
    page.evaluate(() => {
      dispatchEvent(new Event('allowed'))
      document.dispatchEvent(new Event('visibilitychange'))
    })
  await button(page, /去设置/).tap()
  await expect(page.getByText('将设备上的二维码放入框内')).toBeVisible()
})

test('shows and saves an own picture that still waits to be sent', async ({ page, phone }) => {
  acquaint(phone)
  const files = new Map<string, string>()
  Object.assign(phone.answers, {
    'Filesystem.writeFile': ({ path }) => void files.set(path!, ''),
    'Filesystem.appendFile': ({ path, data }) => void files.set(path!, files.get(path!)! + data),
    'Filesystem.getUri': ({ path }) => ({ uri: `file:///cache/${path}` }),
  } satisfies NativePhone['answers'])
  await page.route('**/_capacitor_file_/cache/*', route =>
    route.fulfill({ body: Buffer.from(files.get(route.request().url().split('/').at(-1)!)!, 'base64') }),
  )
  await signInByHand(page, demoPhones.company)
  await page.getByRole('navigation').getByText('消息中心').tap()
  await tab(page, /对话消息/).tap()
  await openChat(page, '戈向阳')
  await control(page, 'chat/cut')
  await button(page, '更多').tap()
  const chooser = page.waitForEvent('filechooser')
  await button(page, '相册').tap()
  await (await chooser).setFiles('public/components/sound-recording/static/sound-recording/play1.png')
  const picture = onTop(page).locator('.media-bubble img').last()
  await expect(picture).toHaveAttribute('src', /_capacitor_file_/)
  await expect
    .poll(() => picture.evaluate((image: HTMLImageElement) => image.naturalWidth))
    .toBeGreaterThan(0)
  await picture.click({ button: 'right' })
  await page.getByRole('menuitem', { name: '下载' }).tap()
  await expect.poll(() => callsOf(phone, 'Media.savePhoto')).toHaveLength(1)
})

signedOut('the app runs in a web view of 2021', async ({ page }) => {
  await page.addInitScript(() => {
    const lacking = ['toReversed', 'toSorted', 'toSpliced', 'with', 'findLast', 'findLastIndex']
    for (const name of lacking) delete (Array.prototype as unknown as Record<string, unknown>)[name]
    delete (Object as Partial<ObjectConstructor>).hasOwn
    delete (AbortSignal as Partial<typeof AbortSignal>).timeout
    delete (AbortSignal.prototype as Partial<AbortSignal>).throwIfAborted
    delete (AbortSignal.prototype as { reason?: unknown }).reason
  })
  await signIn(page, demoPhones.company)
  await page.goto('/')
  await page.getByText('待点检').tap()
  await expect(button(page, '开始执行')).not.toHaveCount(0)
  await back(page)
  await expect(page.getByText('我的操作')).toBeVisible()
  await openMessages(page)
  await openChat(page, '戈向阳')
})
