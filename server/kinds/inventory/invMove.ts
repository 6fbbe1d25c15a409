/*
 * Moves goods out of one warehouse and, when the bill names a target warehouse, into that one.
 * `work` checks that the destination suits `moveType` before it counts the goods; `post` then
 * writes one or two movements for each line.
 */
import {ServerBillType} from '@/core/enums'
import {permissionMap} from '@/core/permissionMap'
import {code, qty, ref, text} from '../../store/fields'
import {bill} from '../../store/kind'
import {Refusal} from '../../store/refusal'
import {anyGoods, countGoods, fittingWarehouse, goodsLine, matType, skuOf} from './goods'

export const [toWarehouse, toShop] = [1, 2]

/** Goods go from one warehouse to another, or to a shop outside. */
export const invMove = bill({
  title: '调拨单',
  type: ServerBillType.BILL_TYPE_INV_MOVE_OUT_BILL,
  moves: anyGoods(ServerBillType.BILL_TYPE_INV_MOVE_OUT_BILL, ServerBillType.BILL_TYPE_INV_MOVE_IN_BILL),
  takenBy: [permissionMap.workbench.inv.moveout],
  prefix: 'DB',
  isFinal: true,
  fields: {
    matType,
    moveType: code({[toWarehouse]: '仓库调拨', [toShop]: '调往门店'}, {need: '调拨类型'}),
    fromInvId: ref('inventory', {need: '调拨出库仓库', of: fittingWarehouse, search: true, retired: true}),
    targetInvId: ref('inventory', {title: '调拨入库仓库', of: fittingWarehouse, search: true}),
    /** The shop, which isn't one of the factory's own records. */
    remoteInvId: text(),
    remoteInvName: text({title: '门店', search: true}),
    /** With which the goods came in, to go on to the shop at once: nobody entered this transfer. */
    planStockInId: ref('planStockIn', {computed: true, partOf: true}),
    recordId: ref('staff', {title: '调拨人', search: true}),
    remark: text({search: true}),
    totalNum: qty({computed: true, order: true}),
  },
  lines: {details: {...goodsLine, num: qty({amount: '调拨数量'})}},
})

invMove.rules = {
  work(bill, {details}, books) {
    const isInside = bill.moveType === toWarehouse
    // A transfer between warehouses needs the target's id, one to a shop only the shop's name:
    // `remoteInvId` may stay empty.
    if (!(isInside ? bill.targetInvId : bill.remoteInvName))
      throw new Refusal(`请选择入库${isInside ? '仓库' : '门店'}`)
    // Otherwise the two movements of a line would cancel each other out, and the bill would change
    // nothing.
    if (bill.targetInvId === bill.fromInvId) throw new Refusal('调拨出库仓库不能和调拨入库仓库相同')
    countGoods(bill, details, books)
  },
  post: (bill, {details}) => ({
    stock: details.flatMap(line => {
      // Shared by both movements, so the goods arrive under the batch number they left with.
      const goods = {...skuOf(bill, line), batchNo: line.batchNo}
      const out = {...goods, holder: bill.fromInvId, num: -line.num}
      // Without a target warehouse the goods simply leave the stock: 5 to a shop is one movement
      // of -5, while 5 to another warehouse is -5 there and 5 here.
      if (!bill.targetInvId) return [out]
      // The arriving half is booked under a bill type of its own, the second one listed in
      // `moves`.
      const billType = ServerBillType.BILL_TYPE_INV_MOVE_IN_BILL
      return [out, {...goods, holder: bill.targetInvId, num: line.num, billType}]
    }),
  }),
}
