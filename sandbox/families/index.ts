import type { Backend } from '../backend'
import { chat } from '../chat'
import { chatAppServer } from '../chat/appServer'
import { account } from './account'
import { addresses } from './addresses'
import { approvals } from './approvals'
import { assignments } from './assignments'
import { bills } from './bills'
import { bluetooth } from './bluetooth'
import { cameras } from './cameras'
import { deviceRecords } from './deviceRecords'
import { devices } from './devices'
import { experts } from './experts'
import { files } from './files'
import { flows } from './flows'
import { graph } from './graph'
import { helpOrders } from './helpOrders'
import { inspections } from './inspections'
import { knowledge } from './knowledge'
import { lookups } from './lookups'
import { maintenanceCost } from './maintenanceCost'
import { mall } from './mall'
import { messages } from './messages'
import { operatorApprovals } from './operatorApprovals'
import { orderSpares } from './orderSpares'
import { outRepairs } from './outRepairs'
import { oversight } from './oversight'
import { parks } from './parks'
import { permissions } from './permissions'
import { personalDevices } from './personalDevices'
import { places } from './places'
import { platform } from './platform'
import { products } from './products'
import { promotion } from './promotion'
import { purchases } from './purchases'
import { repairmen } from './repairmen'
import { repairs } from './repairs'
import { spares } from './spares'
import { statistics } from './statistics'
import { tiles } from './tiles'
import { todos } from './todos'
import { users } from './users'
import { vibration } from './vibration'
import { warehouse } from './warehouse'
import { warnings } from './warnings'

/** Each adds its routes and its part of the control page, whose sections stand in this order. */
export const families: ((backend: Backend) => void)[] = [
  account,
  messages,
  chat,
  chatAppServer,
  approvals,
  todos,
  repairs,
  outRepairs,
  bills,
  orderSpares,
  purchases,
  mall,
  warehouse,
  helpOrders,
  flows,
  inspections,
  vibration,
  bluetooth,
  files,
  platform,
  users,
  addresses,
  permissions,
  lookups,
  repairmen,
  parks,
  oversight,
  cameras,
  assignments,
  devices,
  deviceRecords,
  spares,
  warnings,
  statistics,
  operatorApprovals,
  places,
  tiles,
  experts,
  products,
  personalDevices,
  promotion,
  maintenanceCost,
  knowledge,
  graph,
]
