export * from './types'
export * from './feedback'
export {
  callPage,
  getPages,
  goBack,
  navigateBack,
  navigateTo,
  reLaunch,
  redirectTo,
  runHooks,
  startPages,
  switchTab,
  topPage,
  type BarButton,
  type Guard,
  type Page,
  type Target,
} from './pageStack'
export * from './page'
export { addBackLayer } from './backLayers'
export { createBus } from './bus'
export { rpx } from './rpx'
