import { navigateHelper, type QueryParams } from '@/router'
import { navigateTo } from '@/runtime'
import { settings } from '@/settings'

/** The agreements on the product's web site. */
export const agreementPages = {
  user: `${settings.websiteUrl}/#/tamsel-user`,
  privacy: `${settings.websiteUrl}/#/tamsel-privacy`,
}

const openWebsite = (url: string) =>
  navigateTo(navigateHelper.router(navigateHelper.webViewPage, { title: '', url }))

export const navToUserPrivacy = () => openWebsite(agreementPages.user)

export const navToPrivacyAgreement = () => openWebsite(agreementPages.privacy)

/** Opens the relay page, which replaces itself by the page that the query names. */
export const replaceRouter = (query: QueryParams = {}) =>
  navigateTo(navigateHelper.router(navigateHelper.replaceRouter, query))
