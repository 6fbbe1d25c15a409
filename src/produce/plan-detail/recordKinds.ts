import type {Either, ProcessApi, ProduceApi, RowFrom} from '@/core/api'
import {MaterialType} from '@/core/enums'
import {permissionMap} from '@/core/permissionMap'

export type Apis = {produceApi: ProduceApi; processApi: ProcessApi}
export type StockIn = RowFrom<ProduceApi['producePurInRecord']>
/** Of any of these kinds. */
export type PlanBill = Either<
  Either<RowFrom<ProduceApi['fabricTakenBillList']>, RowFrom<ProcessApi['outBillList']>>,
  Either<RowFrom<ProcessApi['purInBillList']>, StockIn['planInvBill'] & Partial<Pick<StockIn, 'planInvBillDetails'>>>
>
export type RecordKind = keyof typeof recordKinds

const {purin} = permissionMap.homePage.produce
const {invaild} = permissionMap.workbench.order.wattingForPurin

/** Some garments were awaited from somebody who made them whole: their bill is of another kind, with a right of its own. */
export const stockInRights = ({relBillId}: PlanBill) => (relBillId ? [invaild] : [purin, invaild])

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
    rights: [purin, invaild],
    list: ({produceApi}: Apis) => produceApi.producePurInRecord,
    invalidate: ({produceApi}: Apis, {relBillId}: PlanBill) =>
      relBillId ? produceApi.disablePurBill : produceApi.invalidPurInRecord,
  },
}

const returned = 2

function issues(material: MaterialType) {
  const isFabric = material === MaterialType.Fabric
  return {
    rights: [permissionMap.workbench.order.pickingout.invaild],
    list: ({produceApi}: Apis) => (isFabric ? produceApi.fabricTakenBillList : produceApi.accessoriesTakenBillList),
    invalidate({produceApi}: Apis, {invInoutType}: PlanBill) {
      if (invInoutType === returned)
        return isFabric ? produceApi.disableFabricTakenRefundBill : produceApi.disableAccessoriesTakenRefundBill
      return isFabric ? produceApi.disableFabricTakenBill : produceApi.disableAccessoriesTakenBill
    },
  }
}
