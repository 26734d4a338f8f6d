export * from './types'
export * from './feedback'
export { getPages, leftPages, markPage, topPage, type Page } from './openPages'
export {
  goBack,
  navigateBack,
  navigateTo,
  reLaunch,
  redirectTo,
  reopenPage,
  runHooks,
  startPages,
  switchTab,
  type Guard,
} from './pageStack'
export * from './page'
export { addScreenLayer, countLayers } from './backLayers'
export { restart } from './browserHistory'
export { createBus } from './bus'
export { awaitPhoneScreen, ignoreTaps } from './ignoreTaps'
export { isByFinger, listenToKeys } from './keys'
export { leaveField } from './leaveField'
export { awaitPart, latePart, loadPart } from './loadPart'
export { rpx } from './rpx'
export { untilPaused } from './untilPaused'
export { isAtWork, letGoOn, patience, showWork } from './work'
