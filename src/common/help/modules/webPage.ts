import { navigateHelper, type QueryParams } from '@/router'
import { navigateTo } from '@/runtime'
import { settings } from '@/settings'

const openWebsite = (page: string) =>
  navigateTo(
    navigateHelper.router(navigateHelper.webViewPage, { title: '', url: `${settings.websiteUrl}/#/${page}` }),
  )

export const navToUserPrivacy = () => openWebsite('tamsel-user')

export const navToPrivacyAgreement = () => openWebsite('tamsel-privacy')

/** Opens the relay page, which replaces itself by the page that the query names. */
export const replaceRouter = (query: QueryParams = {}) =>
  navigateTo(navigateHelper.router(navigateHelper.replaceRouter, query))
