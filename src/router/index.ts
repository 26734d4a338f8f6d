export { documentPage } from './documents'
export { goToConversation } from './goToConversation'
export { navigateHelper, type RouteKey, type QueryParams } from './navigateHelper'
export { pageTable, type Visitor } from './pageTable'
export { returnTo } from './returnTo'
export { tabPages } from './tabs'
export { agreementPages, navToPrivacyAgreement, navToUserPrivacy, openWebsite } from './website'
export {
  openPage,
  openTab,
  replacePage,
  usePageAnswer,
  usePageRecord,
  useReply,
  useTabRecord,
  type CollectionSettings,
  type DeviceChoice,
  type PageAnswers,
  type PageKey,
  type PreOrderGroup,
} from './pages'
