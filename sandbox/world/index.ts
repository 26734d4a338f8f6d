import type { ApprovalFlowItem, PushRegistration } from '@/common/api'
import { createAddressBooks } from './addresses'
import { createCompanies, createCompanyDevices } from './companies'
import { createDepartments } from './company'
import { createDevices, createSimpleDevices } from './devices'
import { createExperts } from './experts'
import { createHelpOrders } from './helpOrders'
import { createInspections } from './inspections'
import { createCarts } from './mall'
import { createMessages } from './messages'
import { createWarnings } from './monitoring'
import { createNotices } from './notices'
import { createOutRepairs } from './outRepairs'
import { createParks, createPositions } from './parks'
import { createPastApprovals } from './pastApprovals'
import { createPersonalDevices } from './personalDevices'
import { createProducts } from './products'
import { createPromotions } from './promotions'
import { seedPurchases } from './purchaseSeeds'
import { createRepairers, createTeams } from './repairers'
import { createRepairs } from './repairs'
import { createSpares, createStockDocuments } from './stock'
import { createUsers, type User } from './users'
import { createVerifications } from './verifications'
import { seedWarehouse } from './warehouseSeeds'

export type { System, User } from './users'

/** One machine-building company with its people, devices and work. */
function createRecords() {
  const users = createUsers()
  const devices = createDevices(users)
  const repairers = createRepairers()
  const outRepairs = createOutRepairs(devices, users, repairers)
  const spares = createSpares()
  const companies = createCompanies(users)
  const purchasing = seedPurchases(seedWarehouse(users, []), outRepairs)
  return {
    ...purchasing,
    helpOrders: createHelpOrders({ ...purchasing, users, repairers }, outRepairs),
    departments: createDepartments(),
    devices: [...devices, ...createSimpleDevices(users), ...createCompanyDevices(companies, devices)],
    ...createInspections(devices, users),
    repairs: createRepairs(devices, users),
    outRepairs,
    verifications: createVerifications(devices, users),
    warnings: createWarnings(devices),
    spares,
    stockDocuments: createStockDocuments(spares),
    notices: createNotices(),
    repairers,
    teams: createTeams(),
    experts: createExperts(),
    products: createProducts(users),
    personalDevices: createPersonalDevices(users),
    promotions: createPromotions(users),
    companies,
    parks: createParks(companies, users),
    carts: createCarts(users),
  }
}

export type Records = ReturnType<typeof createRecords>

interface ShortMessage {
  phone: string
  text: string
  time: string
  /** Valid until the next one. */
  code?: string
}

export interface World extends Records {
  messages: ReturnType<typeof createMessages>
  addressBooks: ReturnType<typeof createAddressBooks>
  shortMessages: ShortMessage[]
  /** How the company repairs: `splitFlag` and `scanFlag` of its fault configuration. */
  repairRules: { splitFlag: number; scanFlag: number }
  /** Finished approvals, by `billKey`. */
  approvals: Map<string, ApprovalFlowItem[]>
  /** Steps of approvals whose approvers have been urged, each with the day. */
  urges: Set<string>
  feedback: { user: User; content: string; time: string }[]
  pushRegistrations: Map<User, PushRegistration>
  /** Where users were seen last, by user id: longitude and latitude, joined by a comma. */
  positions: Map<number, string>
}

/** The same at every start, with times counted from now. */
export function createWorld(): World {
  const records = createRecords()
  return {
    ...records,
    messages: createMessages(records),
    addressBooks: createAddressBooks(records.users),
    shortMessages: [],
    repairRules: { splitFlag: 2, scanFlag: 1 },
    approvals: createPastApprovals(records),
    urges: new Set(),
    feedback: [],
    pushRegistrations: new Map(),
    positions: createPositions(records.parks, records.repairers),
  }
}
