export { navigateHelper, type RouteKey, type QueryParams } from './navigateHelper'
export { pageTable, tabPages } from './pageTable'
export { guard, homeMap } from './guard'
export { callPageAt, callPageBelow, type PageMethods } from './pageMethods'
