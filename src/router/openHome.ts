import { reLaunch } from '@/runtime'
import { useLoginStore } from '@/store/modules/loginStore'
import { homeMap } from './guard'
import { navigateHelper } from './navigateHelper'

/** Opens the home page of the signed-in user; no way leads back from it. */
export const openHome = () => reLaunch(navigateHelper[homeMap[useLoginStore().appLoginType]])
