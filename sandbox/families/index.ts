import type { Backend } from '../backend'
import { account } from './account'
import { addresses } from './addresses'
import { approvals } from './approvals'
import { devices } from './devices'
import { files } from './files'
import { lookups } from './lookups'
import { messages } from './messages'
import { operatorApprovals } from './operatorApprovals'
import { permissions } from './permissions'
import { places } from './places'
import { platform } from './platform'
import { repairmen } from './repairmen'
import { statistics } from './statistics'
import { todos } from './todos'
import { users } from './users'

/** Each adds its routes and its part of the control page, whose sections stand in this order. */
export const families: ((backend: Backend) => void)[] = [
  account,
  messages,
  approvals,
  todos,
  files,
  platform,
  users,
  addresses,
  permissions,
  lookups,
  repairmen,
  devices,
  statistics,
  operatorApprovals,
  places,
]
