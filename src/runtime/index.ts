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
  restart,
  runHooks,
  startPages,
  switchTab,
  type Guard,
} from './pageStack'
export * from './page'
export { addScreenLayer, countLayers } from './backLayers'
export { createBus } from './bus'
export { isByFinger, listenToKeys } from './keys'
export { leaveField } from './leaveField'
export { awaitPart, latePart, loadPart } from './loadPart'
export { rpx } from './rpx'
export { settle } from './settling'
export { untilPaused } from './untilPaused'
