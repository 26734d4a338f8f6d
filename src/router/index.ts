export { goToConversation } from './goToConversation'
export { navigateHelper, type RouteKey, type QueryParams } from './navigateHelper'
export { pageTable, tabPages } from './pageTable'
export { guard, homeMap } from './guard'
export { openHome } from './openHome'
export { returnTo } from './returnTo'
export {
  answerPage,
  openPage,
  replacePage,
  usePageAnswer,
  usePageRecord,
  type PageAnswers,
  type PageKey,
  type PageRecords,
} from './pages'
