import type {BillRow} from '@/component/screens/bill-list'
import type {ProcessApi, ProduceApi} from '@/core/api'
import {MaterialType} from '@/core/enums'
import {permissionMap} from '@/core/permissionMap'

export type Apis = {produceApi: ProduceApi; processApi: ProcessApi}
export type RecordKind = keyof typeof recordKinds

/** What each kind of a plan's bills is read and made void by, and who may do that. */
export const recordKinds = {
  fabric: issues(MaterialType.Fabric),
  accessories: issues(MaterialType.Accessories),
  outSource: {
    rights: [permissionMap.workbench.process.processOutSource.invaild],
    list: ({processApi}: Apis) => processApi.outBillList,
    invalidate: ({processApi}: Apis) => processApi.invalidateOutBill,
  },
  outSourcePurin: {
    rights: [permissionMap.workbench.process.processOutSourcePurin.invaild],
    list: ({processApi}: Apis) => processApi.purInBillList,
    invalidate: ({processApi}: Apis) => processApi.invalidatePurInBill,
  },
  purin: {
    rights: [permissionMap.homePage.produce.purin, permissionMap.workbench.order.wattingForPurin.invaild],
    list: ({produceApi}: Apis) => produceApi.producePurInRecord,
    // Some of them were awaited from somebody who made the whole garment.
    invalidate: ({produceApi}: Apis, {relBillId}: BillRow) =>
      relBillId ? produceApi.disablePurBill : produceApi.invalidPurInRecord,
  },
}

const returned = 2

function issues(material: MaterialType) {
  const isFabric = material === MaterialType.Fabric
  return {
    rights: [permissionMap.workbench.order.pickingout.invaild],
    list: ({produceApi}: Apis) => (isFabric ? produceApi.fabricTakenBillList : produceApi.accessoriesTakenBillList),
    invalidate({produceApi}: Apis, {invInoutType}: BillRow) {
      if (invInoutType === returned)
        return isFabric ? produceApi.disableFabricTakenRefundBill : produceApi.disableAccessoriesTakenRefundBill
      return isFabric ? produceApi.disableFabricTakenBill : produceApi.disableAccessoriesTakenBill
    },
  }
}
