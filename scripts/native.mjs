// Runs after every `npx cap add` and `npx cap sync`: gives the generated native projects what the app needs of them.
// Each step leaves a project alone that has it already. Capacitor names the folder that holds the projects.
import { copyFile, readFile, writeFile } from 'node:fs/promises'
import { existsSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import sharp from 'sharp'

const own = fileURLToPath(new URL('..', import.meta.url))
const root = process.env.CAPACITOR_ROOT_DIR ?? own
const icon = `${own}/public/app-icon.png`

async function edit(file, change) {
  const before = await readFile(file, 'utf8')
  const after = change(before)
  if (after !== before) await writeFile(file, after)
}

const androidPermissions = [
  'CAMERA',
  'RECORD_AUDIO',
  'ACCESS_COARSE_LOCATION',
  'ACCESS_FINE_LOCATION',
  'MODIFY_AUDIO_SETTINGS',
  'BLUETOOTH_SCAN',
]
/** The search for collectors isn't used to locate the phone, so from Android 12 on it needs no permission for that. */
const flags = { BLUETOOTH_SCAN: ' android:usesPermissionFlags="neverForLocation"' }

async function prepareAndroid() {
  const main = `${root}/android/app/src/main`
  await edit(`${main}/AndroidManifest.xml`, manifest => {
    const missing = androidPermissions
      .map(name => `    <uses-permission android:name="android.permission.${name}"${flags[name] ?? ''} />\n`)
      .filter(line => !manifest.includes(line.trim()))
    const upright = manifest.includes('android:screenOrientation')
      ? manifest
      : manifest.replace('<activity\n', '<activity\n            android:screenOrientation="portrait"\n')
    return (
      upright
        .replace('</manifest>', `${missing.join('')}</manifest>`)
        // A copy of the phone's data would hold the session.
        .replace('android:allowBackup="true"', 'android:allowBackup="false"')
    )
  })
  for (const [density, size] of Object.entries({
    mdpi: 48,
    hdpi: 72,
    xhdpi: 96,
    xxhdpi: 144,
    xxxhdpi: 192,
  })) {
    const folder = `${main}/res/mipmap-${density}`
    for (const name of ['ic_launcher', 'ic_launcher_round'])
      await sharp(icon).resize(size).toFile(`${folder}/${name}.png`)
    await sharp(icon)
      .resize(Math.round(size * 2.25))
      .toFile(`${folder}/ic_launcher_foreground.png`)
  }
}

const iosReasons = {
  NSCameraUsageDescription: '用于拍摄设备照片、视频和扫描二维码',
  NSPhotoLibraryUsageDescription: '用于选择要上传的照片和视频',
  NSPhotoLibraryAddUsageDescription: '用于保存图片到相册',
  NSMicrophoneUsageDescription: '用于录制语音描述',
  NSLocationWhenInUseUsageDescription: '用于填写报修地址和显示维修员位置',
  NSBluetoothAlwaysUsageDescription: '用于连接振动采集设备',
}

/** Puts the app's own view controller in place of Capacitor's, which listens to outside pages. */
async function guardBridge(app) {
  const controller = await readFile(new URL('ios/MainViewController.swift', import.meta.url), 'utf8')
  // A file of its own would have to be entered into the project as well.
  await edit(`${app}/AppDelegate.swift`, delegate =>
    delegate.includes('class MainViewController')
      ? delegate
      : delegate.replace('import Capacitor\n', 'import Capacitor\nimport WebKit\n') + controller,
  )
  await edit(`${app}/Base.lproj/Main.storyboard`, storyboard => {
    const guarded = storyboard.replace(
      'customClass="CAPBridgeViewController" customModule="Capacitor"',
      'customClass="MainViewController" customModule="App" customModuleProvider="target"',
    )
    if (!guarded.includes('"MainViewController"')) throw new Error('Main.storyboard shows another controller')
    return guarded
  })
}

async function prepareIos() {
  const app = `${root}/ios/App/App`
  await edit(`${app}/Info.plist`, plist => {
    const missing = Object.entries(iosReasons)
      .filter(([key]) => !plist.includes(key))
      .map(([key, reason]) => `\t<key>${key}</key>\n\t<string>${reason}</string>\n`)
    return plist
      .replace(/\t\t<string>UIInterfaceOrientation(Landscape\w+|PortraitUpsideDown)<\/string>\n/g, '')
      .replace(/<\/dict>\s*<\/plist>/, `${missing.join('')}</dict>\n</plist>`)
  })
  await copyFile(icon, `${app}/Assets.xcassets/AppIcon.appiconset/AppIcon-512@2x.png`)
  await guardBridge(app)
}

if (existsSync(`${root}/android`)) await prepareAndroid()
if (existsSync(`${root}/ios`)) await prepareIos()
