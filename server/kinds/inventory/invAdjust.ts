/*
 * Turns a count into a stock movement: a line says how much was found, and the bill posts the
 * difference to what the ledger has for the same goods, batch and warehouse. `work` settles the
 * batch, looks up the present stock and puts it in `preInvNum`; `post` only subtracts, so it needs
 * `work` to have run.
 */
import {ServerBillType} from '@/core/enums'
import {permissionMap} from '@/core/permissionMap'
import {stockAt} from '../../ledger/stockFigures'
import {day, qty, ref, text} from '../../store/fields'
import {bill} from '../../store/kind'
import {nameOfAny} from '../../store/names'
import {fromInt} from '../../store/num'
import {Refusal} from '../../store/refusal'
import {
  anyGoods,
  fabric,
  fittingWarehouse,
  goodsLine,
  keepBatches,
  matType,
  refuseHalves,
  refuseOtherCount,
  skuOf,
} from './goods'

/** Somebody has counted: the stock becomes what he found. */
export const invAdjust = bill({
  title: '库存调整',
  type: ServerBillType.BILL_TYPE_INV_ADJUST_BILL,
  moves: anyGoods(ServerBillType.BILL_TYPE_INV_ADJUST_BILL),
  takenBy: [permissionMap.workbench.inv.invAdjust],
  prefix: 'PD',
  isFinal: true,
  ignores: ['skuId'],
  fields: {
    matType,
    invId: ref('inventory', {need: '仓库', of: fittingWarehouse, search: true, retired: true}),
    purTime: day({computed: true, order: true}),
    remark: text({search: true}),
  },
  lines: {
    details: {
      ...goodsLine,
      /** What was there by the bills before it, also when one of those is put right later, and what was found. */
      preInvNum: qty({signed: true}),
      expectInvNum: qty({amount: '调整后数量', signed: true, zero: true}),
    },
  },
})

invAdjust.rules = {
  work(bill, {details}, books) {
    bill.purTime = bill.billTime.slice(0, 10)
    refuseHalves(
      bill,
      details.map(line => line.expectInvNum),
    )
    // Must come before `keepBatches`, which turns "0" into null: here null means that no batch was
    // named, "0" that there is none.
    if (bill.matType === fabric) refuseOtherCount(books, bill.invId, details)
    keepBatches(books, details, [], bill.matType === fabric)
    const counted = new Set<string>()
    for (const line of details) {
      const sku = skuOf(bill, line)
      // Built from the settled batch, so "k1" and "K1" may collide here. Two lines for the same
      // goods would both be measured against the same stock: with 10 there, 12 and 15 would post 2
      // and 5 and leave 17.
      const key = JSON.stringify([sku, line.batchNo])
      const names = [line.matId, line.spec1Id, line.spec2Id].flatMap(id => (id ? nameOfAny(books.db, id) : []))
      const goods = [...names, line.batchNo ?? ''].join(' ').trim()
      if (counted.has(key)) throw new Refusal(`${goods}重复，请合并成一行`)
      counted.add(key)
      const there = stockAt(books, {...sku, batchNo: line.batchNo, holder: bill.invId})
      // A `preInvNum` that was sent is what the user saw while counting, so it has to match still;
      // null skips the comparison.
      if (line.preInvNum !== null && line.preInvNum !== there)
        throw new Refusal(`${goods}的库存现在是${fromInt(there, 4)}，请核对后重新填写`, 'stale')
      line.preInvNum = there
    }
  },
  // With 30 in stock and 25 found, `num` is -5; a count that agrees gives 0.
  post: (bill, {details}) => ({
    isCount: true,
    stock: details.map(({expectInvNum, preInvNum, ...line}) => ({
      ...skuOf(bill, line),
      batchNo: line.batchNo,
      holder: bill.invId,
      num: expectInvNum - (preInvNum ?? 0),
    })),
  }),
}
