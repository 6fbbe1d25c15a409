/*
 * Books goods into or out of a single warehouse, with `inOutType` deciding the direction. Lines
 * hold the amount without a direction: `work` has them checked, their batches settled and the
 * total added up, and `post` then gives each movement its sign.
 */
import {DictCodes, ServerBillType} from '@/core/enums'
import {permissionMap} from '@/core/permissionMap'
import {code, qty, ref, text} from '../../store/fields'
import {bill} from '../../store/kind'
import {usualWarehouse} from '../purchase/goods'
import {anyGoods, countGoods, fabric, fittingWarehouse, goodsLine, matType, skuOf} from './goods'

export const [into, out] = [1, 2]
/**
 * Also decides whether a retired warehouse is accepted: one can still be emptied, but nothing new
 * goes in. A missing type counts as coming in.
 */
export const isOut = ({inOutType}: {inOutType?: number}) => inOutType === out

/** Goods come in or go out for a reason that no other bill knows: a gift, a sample, damage. */
export const invInOut = bill({
  title: '出入库',
  type: ServerBillType.BILL_TYPE_INV_IN_OUT_BILL,
  moves: anyGoods(ServerBillType.BILL_TYPE_INV_IN_OUT_BILL),
  takenBy: [permissionMap.workbench.inv.invInOut],
  prefix: 'CR',
  isFinal: true,
  ignores: ['skuId', 'srcType'],
  fields: {
    matType,
    inOutType: code({[into]: '入库', [out]: '出库'}, {need: '出入库类型'}),
    inOutReason: ref('dict', {of: DictCodes.InvInOutReason, title: '原因', search: true, retired: true}),
    invId: ref('inventory', {need: '仓库', of: fittingWarehouse, search: true, retired: isOut}),
    remark: text({search: true}),
    totalNum: qty({computed: true, order: true}),
  },
  lines: {details: {...goodsLine, num: qty({amount: '数量'})}},
})

invInOut.rules = {
  // Before a kind of goods is chosen, the warehouse is suggested as for fabric, because
  // `fittingWarehouse` refuses a kind that it doesn't know.
  start: (books, sent) => ({
    invId: usualWarehouse(books, 'invInOut', fittingWarehouse({matType: sent.int('matType') || fabric})),
  }),
  work(bill, {details}, books) {
    countGoods(bill, details, books)
  },
  post: (bill, {details}) => ({
    stock: details.map(line => ({
      ...skuOf(bill, line),
      batchNo: line.batchNo,
      holder: bill.invId,
      num: isOut(bill) ? -line.num : line.num,
    })),
  }),
}
