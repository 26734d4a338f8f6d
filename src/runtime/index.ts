export * from './types'
export * from './feedback'
export { getPages, markPage, topPage, type BarButton, type Page } from './openPages'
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
  type Target,
} from './pageStack'
export * from './page'
export { addBackLayer } from './backLayers'
export { createBus } from './bus'
export { rpx } from './rpx'
