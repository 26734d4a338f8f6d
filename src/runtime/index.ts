export * from './types'
export * from './feedback'
export { getPages, markPage, topPage, type Page } from './openPages'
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
export { addScreenLayer } from './backLayers'
export { createBus } from './bus'
export { leaveField } from './leaveField'
export { rpx } from './rpx'
export { settle } from './settling'
