// @vitest-environment node
import { execFileSync } from 'node:child_process'
import { mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { version } from '../package.json'

// The pictures of both projects are drawn each time, on a busy machine perhaps.
vi.setConfig({ testTimeout: 120_000 })

let root = ''

/** Fresh projects, as `npx cap add` unpacks them. */
beforeEach(() => {
  root = mkdtempSync(join(tmpdir(), 'native-'))
  for (const [platform, template] of [
    ['ios', 'ios-spm-template'],
    ['android', 'android-template'],
  ] as const) {
    mkdirSync(join(root, platform))
    const archive = `node_modules/@capacitor/cli/assets/${template}.tar.gz`
    execFileSync('tar', ['xzf', archive, '-C', join(root, platform)])
  }
})
afterEach(() => rmSync(root, { recursive: true }))

const prepare = () =>
  execFileSync('node', ['scripts/native.mjs'], { env: { ...process.env, CAPACITOR_ROOT_DIR: root } })
const read = (file: string) => readFileSync(join(root, file), 'utf8')

it('keeps frames from the phone, and what people have entered on it, however often it runs', () => {
  const files = [
    'ios/App/App/SceneDelegate.swift',
    'ios/App/App/Base.lproj/Main.storyboard',
    'ios/App/App/AppDelegate.swift',
    'ios/App/App/Info.plist',
    'ios/App/App.xcodeproj/project.pbxproj',
    'android/app/src/main/AndroidManifest.xml',
    'android/app/src/main/res/xml/data_extraction_rules.xml',
    'android/app/src/main/res/values/styles.xml',
    'android/app/src/main/java/com/getcapacitor/myapp/MainActivity.java',
  ]
  prepare()
  const [scene, storyboard, delegate, , project, manifest, rules, , activity] = files.map(read)
  expect(scene).toContain('rootViewController = MainViewController()')
  expect(storyboard).toContain('customClass="MainViewController" customModule="App"')
  for (const shown of [scene, storyboard]) expect(shown).not.toContain('CAPBridgeViewController')
  expect(delegate).toContain('import WebKit')
  expect(delegate).toContain('if message.frameInfo.isMainFrame {')
  expect(project).toMatch(/Begin PBXResourcesBuildPhase[^]*PrivacyInfo\.xcprivacy in Resources \*\/,/)
  expect(manifest).toContain('android:allowBackup="false"')
  expect(manifest).toContain('android:dataExtractionRules="@xml/data_extraction_rules"')
  expect(rules).toMatch(/<device-transfer>\s*<exclude domain="root"/)
  expect(activity).toContain('EdgeToEdge.enable(this)')
  const prepared = files.map(read)
  prepare()
  expect(files.map(read)).toEqual(prepared)
})

it('makes an app for phones, which need not turn, and asks for nothing that it leaves unused', () => {
  prepare()
  expect(read('ios/App/App.xcodeproj/project.pbxproj')).not.toMatch(/TARGETED_DEVICE_FAMILY = .*2/)
  expect(read('ios/App/App/Info.plist')).not.toContain('Landscape')
  const manifest = read('android/app/src/main/AndroidManifest.xml')
  const plugin = readFileSync(
    'node_modules/@capacitor/local-notifications/android/src/main/AndroidManifest.xml',
    'utf8',
  )
  for (const permission of ['RECEIVE_BOOT_COMPLETED', 'SCHEDULE_EXACT_ALARM']) {
    expect(plugin).toContain(permission)
    expect(manifest).toContain(`android.permission.${permission}" tools:node="remove"`)
  }
})

it('gives the stores the version of the app, with a greater build than that of the version before', () => {
  const gradle = 'android/app/build.gradle'
  const readBuild = () => Number(/versionCode (\d+)/.exec(read(gradle))![1])
  prepare()
  const build = readBuild()
  expect(build).toBeGreaterThan(1)
  expect(build).toBeLessThan(2_100_000_000)
  expect(read(gradle)).toContain(`versionName "${version}"`)
  const inXcode = [`CURRENT_PROJECT_VERSION = ${build}`, `MARKETING_VERSION = ${version}`]
  const project = read('ios/App/App.xcodeproj/project.pbxproj')
  expect(project.match(/(CURRENT_PROJECT|MARKETING)_VERSION = .*(?=;)/g)).toEqual([...inXcode, ...inXcode])
  writeFileSync(join(root, gradle), read(gradle).replace(`versionCode ${build}`, `versionCode ${build - 1}`))
  prepare()
  expect(readBuild()).toBe(build)
})

it('relies on what Capacitor does today', () => {
  const source = (name: string) =>
    readFileSync(`node_modules/@capacitor/ios/Capacitor/Capacitor/${name}.swift`, 'utf8')
  const handler = source('WebViewDelegationHandler')
  expect(handler).toMatch(/class WebViewDelegationHandler:.* WKNavigationDelegate,.* WKScriptMessageHandler/)
  expect(handler).toContain('handlerName = "bridge"')
  const controller = source('CAPBridgeViewController')
  expect(controller).toContain('aWebView.navigationDelegate = delegationHandler')
  expect(controller).toMatch(
    /override public final func loadView\(\)[^]*capacitorDidLoad\(\)[^]*func viewDidLoad\(\)/,
  )
})
