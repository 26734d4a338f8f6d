/*
 * Answers two lists about one device, both limited to the user's company and matched by asset id:
 * its outside repair orders, and the spares used in its finished in-house repairs. Each filters
 * the world's records, sorts them, shapes the rows and leaves the paging to `paged`. Nothing is
 * stored or changed here.
 */
import * as api from '@/common/api'
import type { Backend } from '../backend'
import { paged } from '../envelope'
import { outRepairRow } from '../outRepairView'
import { byTime } from '../world/time'

/** The orders to outside providers of a device, and its spares. */
export function deviceRecords({ world, serve }: Backend) {
  serve(api.getDeviceOutRepairRecordList, ({ user, sent }) => {
    const { searchName = '', startTime, endTime, states } = sent
    // A filter that wasn't sent lets every order pass. Times are compared as text, so both sides
    // need the same format with the largest unit first.
    const orders = world.outRepairs.filter(
      ({ tenantId, device, state, deviceName, createdTime }) =>
        tenantId === user.tenantId &&
        device?.assetId === Number(sent.assetId) &&
        (!states || states.split(',').includes(String(state))) &&
        `${deviceName} ${device.assetNumber}`.includes(searchName) &&
        (!startTime || createdTime >= startTime) &&
        (!endTime || createdTime <= endTime),
    )
    // The filter has already matched an asset id, so `device` is present on each order here.
    return paged(
      byTime(orders).map(order => ({
        ...outRepairRow(order),
        assetId: order.device!.assetId,
        repairType: order.repairType,
      })),
      sent,
    )
  })

  // Each in-house order that has taken spares tells which.
  serve(api.productRecords, ({ user, sent }) => {
    // An entry of `supplyInfos` may join several names with 、, and each name becomes a row. Order
    // 12 with two names gives the ids 120 and 121, which stay distinct as long as an order has no
    // more than ten names.
    const records = world.repairs
      .filter(
        ({ tenantId, device, finishedTime }) =>
          tenantId === user.tenantId &&
          device.assetId === Number(sent.assetId) &&
          finishedTime &&
          finishedTime >= sent.startOperationTime &&
          finishedTime <= sent.endOperationTime,
      )
      .toSorted((one, other) => other.finishedTime!.localeCompare(one.finishedTime!))
      .flatMap(order =>
        order.supplyInfos
          .flatMap(names => names.split('、'))
          .map((productName, index) => ({
            id: order.id * 10 + index,
            remarks: order.faultDesc,
            productName,
            modelType: world.spares.find(spare => spare.productName === productName)?.productModel,
            productNum: 1 + index,
            operationTime: order.finishedTime,
            repairOrderId: order.id,
            repairOrderType: 1,
          })),
      )
    return paged(records, sent)
  })
}
