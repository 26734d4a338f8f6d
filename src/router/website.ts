import { settings } from '@/settings'
import { openPage } from './pages'

/** The agreements on the product's web site. */
export const agreementPages = {
  user: `${settings.websiteUrl}/#/tamsel-user`,
  privacy: `${settings.websiteUrl}/#/tamsel-privacy`,
}

/** Shows an outside page in a frame that cannot reach the app. */
export const openWebsite = (url: string) => openPage('webViewPage', {}, { title: '', url })

export const navToUserPrivacy = () => openWebsite(agreementPages.user)

export const navToPrivacyAgreement = () => openWebsite(agreementPages.privacy)
