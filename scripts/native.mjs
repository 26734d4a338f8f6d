// Runs after every `npx cap add` and `npx cap sync`: gives the generated native projects what the app needs of them.
// Each step leaves a project alone that has it already. Capacitor names the folder that holds the projects.
import { copyFile, mkdir, readdir, readFile, rm, writeFile } from 'node:fs/promises'
import { existsSync } from 'node:fs'
import { join } from 'node:path'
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

/** A newer template of Capacitor may say it differently: better no project than one that lacks this. */
function replace(text, place, replacement) {
  if (text.includes(replacement)) return text
  if (!text.match(place)) throw new Error(`The project's template has changed: ${place} is missing`)
  return text.replace(place, () => replacement)
}

const { version } = JSON.parse(await readFile(`${own}/package.json`, 'utf8'))
/** 4.0.3 is build 4000003: stores take only a greater one than last time. */
const build = version.split('.').reduce((number, part) => number * 1000 + parseInt(part), 0)

/** All files of that name or kind in a folder, however deep. */
const find = async (folder, ending) =>
  (await readdir(folder, { recursive: true }))
    .filter(file => file.endsWith(ending))
    .map(file => join(folder, file))

/** Each with what else is said of it. */
const androidPermissions = {
  CAMERA: '',
  RECORD_AUDIO: '',
  ACCESS_COARSE_LOCATION: '',
  ACCESS_FINE_LOCATION: '',
  MODIFY_AUDIO_SETTINGS: '',
  // The search for collectors isn't used to locate the phone, so from Android 12 on it needs no permission for that.
  BLUETOOTH_SCAN: ' android:usesPermissionFlags="neverForLocation"',
  // Come with the plugin that knows whether notifications are on, which is all that it is asked.
  RECEIVE_BOOT_COMPLETED: ' tools:node="remove"',
  SCHEDULE_EXACT_ALARM: ' tools:node="remove"',
}

const onCreate = `BridgeActivity {

    @Override
    protected void onCreate(Bundle savedInstanceState) {
        super.onCreate(savedInstanceState);
        EdgeToEdge.enable(this);
    }
}`

/** Lets the pages draw behind the phone's bars, as Android 15 does anyway. */
const drawBehindBars = activity =>
  replace(
    replace(activity, 'BridgeActivity {}', onCreate),
    /(?=import com.getcapacitor.BridgeActivity;)/,
    'import android.os.Bundle;\nimport androidx.activity.EdgeToEdge;\n',
  )

/** The app has no dark side, and its start screen shows its own icon. */
const lighten = styles =>
  replace(
    replace(styles, 'Theme.AppCompat.DayNight.NoActionBar', 'Theme.AppCompat.Light.NoActionBar'),
    '<item name="android:background">@drawable/splash</item>',
    `<item name="windowSplashScreenBackground">@android:color/white</item>
        <item name="windowSplashScreenAnimatedIcon">@drawable/splash</item>`,
  )

/** The phone cuts its own shape out of the middle two thirds. */
const drawForeground = size =>
  sharp(icon)
    .resize((size * 2) / 3)
    .extend({ top: size / 6, right: size / 6, bottom: size / 6, left: size / 6, extendWith: 'copy' })

async function prepareAndroid() {
  const main = `${root}/android/app/src/main`
  await edit(`${main}/AndroidManifest.xml`, manifest => {
    const missing = Object.entries(androidPermissions)
      .map(([name, more]) => `    <uses-permission android:name="android.permission.${name}"${more} />\n`)
      .filter(line => !manifest.includes(line.trim()))
    const upright = manifest.includes('android:screenOrientation')
      ? manifest
      : manifest.replace('<activity\n', '<activity\n            android:screenOrientation="portrait"\n')
    const guarded = replace(
      replace(upright, /(?<=<manifest )/, 'xmlns:tools="http://schemas.android.com/tools" '),
      /android:allowBackup="\w+"/,
      // From Android 12 on the first says nothing of a move to another phone.
      `android:allowBackup="false"
        android:dataExtractionRules="@xml/data_extraction_rules"`,
    )
    return guarded.replace('</manifest>', `${missing.join('')}</manifest>`)
  })
  const rules = 'data_extraction_rules.xml'
  await copyFile(new URL(`android/${rules}`, import.meta.url), `${main}/res/xml/${rules}`)
  await edit(`${root}/android/app/build.gradle`, gradle =>
    replace(
      replace(gradle, /versionCode \d+/, `versionCode ${build}`),
      /versionName ".*"/,
      `versionName "${version}"`,
    ),
  )
  for (const activity of await find(`${main}/java`, 'MainActivity.java')) await edit(activity, drawBehindBars)
  await edit(`${main}/res/values/styles.xml`, lighten)
  for (const splash of await find(`${main}/res`, 'splash.png')) await rm(splash)
  await mkdir(`${main}/res/drawable-nodpi`, { recursive: true })
  await drawForeground(1152).toFile(`${main}/res/drawable-nodpi/splash.png`)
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
    await drawForeground(size * 2.25).toFile(`${folder}/ic_launcher_foreground.png`)
  }
}

const locationUse = '用于填写报修地址、显示维修员位置，以及在您上班期间向企业和同事显示您的位置'

/** What the phone tells whoever is asked for a permission, and the store its questions. */
const iosInfo = {
  NSCameraUsageDescription: '用于拍摄设备照片、视频和扫描二维码',
  NSPhotoLibraryUsageDescription: '用于选择要上传的照片和视频',
  NSPhotoLibraryAddUsageDescription: '用于保存图片到相册',
  NSMicrophoneUsageDescription: '用于录制语音、拍摄视频和通话',
  NSLocationWhenInUseUsageDescription: locationUse,
  // Never asked for, but the location plugin knows the call.
  NSLocationAlwaysAndWhenInUseUsageDescription: locationUse,
  NSBluetoothAlwaysUsageDescription: '用于连接振动采集设备',
  // The phone itself encrypts what the app sends and keeps.
  ITSAppUsesNonExemptEncryption: false,
}

const xcodeSettings = {
  CURRENT_PROJECT_VERSION: build,
  MARKETING_VERSION: version,
  // The first web view with all that the app needs.
  IPHONEOS_DEPLOYMENT_TARGET: '15.4',
  // Phones: of an app for iPads the store demands that it turns with them. They run it all the same.
  TARGETED_DEVICE_FAMILY: 1,
}

/** Puts the app's own view controller in place of Capacitor's, which listens to outside pages. */
async function guardBridge(app) {
  const controller = await readFile(new URL('ios/MainViewController.swift', import.meta.url), 'utf8')
  // A file of its own would have to be entered into the project as well.
  await edit(`${app}/AppDelegate.swift`, delegate =>
    replace(replace(delegate, /(?<=import Capacitor\n)/, 'import WebKit\n'), /$/, controller),
  )
  await edit(`${app}/SceneDelegate.swift`, delegate =>
    replace(delegate, '= CAPBridgeViewController()', '= MainViewController()'),
  )
  await edit(`${app}/Base.lproj/Main.storyboard`, storyboard =>
    replace(
      storyboard,
      'customClass="CAPBridgeViewController" customModule="Capacitor"',
      'customClass="MainViewController" customModule="App" customModuleProvider="target"',
    ),
  )
}

/** Says why the app uses what can tell phones apart, without which the store takes no upload. */
async function declarePrivacy(app) {
  const name = 'PrivacyInfo.xcprivacy'
  await copyFile(new URL(`ios/${name}`, import.meta.url), `${app}/${name}`)
  const [file, resource] = ['7A3D5E0C2E8B41F600C0FFEE', '7A3D5E0D2E8B41F600C0FFEE']
  const entries = [
    [
      /(?=\/\* End PBXFileReference section)/,
      `\t\t${file} /* ${name} */ = {isa = PBXFileReference; lastKnownFileType = text.xml; path = ${name}; sourceTree = "<group>"; };\n`,
    ],
    [/(?=\t*\w+ \/\* Info\.plist \*\/,)/, `\t\t\t\t${file} /* ${name} */,\n`],
    [
      /(?=\/\* End PBXBuildFile section)/,
      `\t\t${resource} /* ${name} in Resources */ = {isa = PBXBuildFile; fileRef = ${file} /* ${name} */; };\n`,
    ],
    [
      /(?=\t*\w+ \/\* Assets\.xcassets in Resources \*\/,)/,
      `\t\t\t\t${resource} /* ${name} in Resources */,\n`,
    ],
  ]
  await edit(`${app}/../App.xcodeproj/project.pbxproj`, project =>
    entries.reduce((text, [place, entry]) => replace(text, place, entry), project),
  )
}

/** The icon in the middle of a white square, of which a phone shows the middle part. */
async function drawStartScreens(app) {
  const size = 560
  const shape = Buffer.from(`<svg><rect width="${size}" height="${size}" rx="${size * 0.22}"/></svg>`)
  const rounded = await sharp(icon)
    .resize(size)
    .composite([{ input: shape, blend: 'dest-in' }])
    .png()
    .toBuffer()
  const screen = sharp({ create: { width: 2732, height: 2732, channels: 3, background: 'white' } })
  screen.composite([{ input: rounded }])
  for (const file of await find(`${app}/Assets.xcassets/Splash.imageset`, '.png')) await screen.toFile(file)
}

async function prepareIos() {
  const app = `${root}/ios/App/App`
  await edit(`${app}/Info.plist`, plist => {
    const missing = Object.entries(iosInfo)
      .filter(([key]) => !plist.includes(`<key>${key}</key>`))
      .map(([key, value]) => `\t<key>${key}</key>\n\t${value ? `<string>${value}</string>` : '<false/>'}\n`)
    const localized = replace(
      plist,
      /<key>CFBundleDevelopmentRegion<\/key>\s*<string>\w*<\/string>/,
      // The phone's own parts, as camera and photo picker, speak a language that the app has.
      `<key>CFBundleDevelopmentRegion</key>
	<string>zh-Hans</string>
	<key>CFBundleLocalizations</key>
	<array>
		<string>zh-Hans</string>
	</array>`,
    )
    return localized
      .replace(/\t\t<string>UIInterfaceOrientation(Landscape\w+|PortraitUpsideDown)<\/string>\n/g, '')
      .replace(/<\/dict>\s*<\/plist>/, `${missing.join('')}</dict>\n</plist>`)
  })
  await edit(`${app}/../App.xcodeproj/project.pbxproj`, project =>
    Object.entries(xcodeSettings).reduce(
      (text, [name, value]) => replace(text, new RegExp(`\\b${name} = .*;`, 'g'), `${name} = ${value};`),
      project,
    ),
  )
  await copyFile(icon, `${app}/Assets.xcassets/AppIcon.appiconset/AppIcon-512@2x.png`)
  await drawStartScreens(app)
  await guardBridge(app)
  await declarePrivacy(app)
}

if (existsSync(`${root}/android`)) await prepareAndroid()
if (existsSync(`${root}/ios`)) await prepareIos()
