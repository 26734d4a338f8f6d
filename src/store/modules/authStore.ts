import { defineStore } from 'pinia'

/** A menu resource of the backend; having it is what counts. */
export interface MenuResource {
  id: string | number
  path?: string
  name?: string
}

export interface BoardResource {
  boardItemCode: string
  boardItemName?: string
}

const resources = {
  canSetRepairePeriod: 627,
  showOutRepair: 642,
  checkRepairPopAuth: 682,
  checkRepairBtnAuth: 683,
  checkOutRepairBtnAuth: 684,
  patrolRepairPopAuth: 685,
  patrolRepairBtnAuth: 686,
  patrolOutRepairBtnAuth: 687,
  preserveRepairPopAuth: 688,
  preserveRepairBtnAuth: 689,
  preserveOutRepairBtnAuth: 690,
  outRepairUrgeAuth: 746,
  deviceRepiarAuth: 751,
  turnToOutRepairAuth: 753,
  applySpareAuth: 778,
} as const

export type Permission = keyof typeof resources

/** The first two are missing until the backend has told. */
interface AuthState {
  authObj?: Record<string, MenuResource>
  /** What the company may use on its home page. */
  homePermission?: Record<string, BoardResource>
  /** The modules that the company has, by resource id. */
  companyModules: Record<string, true>
}

const getters = Object.fromEntries(
  Object.entries(resources).map(([name, id]) => [name, (state: AuthState) => Boolean(state.authObj?.[id])]),
) as Record<Permission, (state: AuthState) => boolean>

/** What the signed-in company user may do; one getter for each permission. */
export const useAuthStore = defineStore('authStore', {
  state: (): AuthState => ({ authObj: undefined, homePermission: undefined, companyModules: {} }),
  getters,
  actions: {
    setAuthList(list?: Record<string, MenuResource>) {
      this.authObj = list ?? {}
    },
    setHomePermission(list?: Record<string, BoardResource>) {
      this.homePermission = list ?? {}
    },
    addCompanyModules(modules: readonly { resourceId: string | number }[] | null) {
      for (const { resourceId } of modules ?? []) this.companyModules[resourceId] = true
    },
  },
})
