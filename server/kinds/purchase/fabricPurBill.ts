/*
 * Describes the bill by which bought fabric enters a warehouse, and the rules that reckon and book
 * it. `work` derives the totals and the bill's time from what was filled in, and `post` turns the
 * result into stock moves and one money entry. `post` takes `totalSum` as it finds it, so the
 * totals must be worked out before.
 */
import {DictCodes, ServerBillType} from '@/core/enums'
import {colorNumberType} from '../../fixed/dictTypes'
import {code, day, money, price, qty, rate, ref, text} from '../../store/fields'
import {bill} from '../../store/kind'
import {amountOf, sum} from '../../store/num'
import {momentOf, today} from '../../time'

export const fabricPurBill = bill({
  title: '面料采购入库',
  type: ServerBillType.BILL_TYPE_FABRIC_PUR_BILL,
  prefix: 'MR',
  fields: {
    providerId: ref('provider', {need: '供应商', search: true}),
    partnerBillNo: text({search: true}),
    buyerId: ref('staff', {title: '采购人'}),
    invId: ref('inventory', {need: '仓库'}),
    purTime: day({title: '入库日期', order: true}),
    remark: text({search: true}),
    srcType: code({0: '直接入库', 1: '按生产计划', 2: '按订货单'}),
    totalNum: qty({computed: true, order: true}),
    totalSum: money({computed: true, order: true}),
  },
  lines: {
    details: {
      fabricId: ref('fabric', {need: '面料', specs: ['colorId']}),
      colorId: ref('dict', {of: colorNumberType, title: '色号'}),
      /** In the stock unit; `originalNum` and `price` are those of the purchase unit. */
      num: qty({amount: '数量'}),
      originalNum: qty({title: '采购数量'}),
      originalNumUnitId: ref('dict', {of: DictCodes.FabricUnit, title: '单位'}),
      stockConversionRate: rate({title: '换算率'}),
      airGap: rate({title: '空差'}),
      price: price({title: '单价'}),
      stockPrice: price({title: '库存单价'}),
      batchNo: text(),
      remark: text(),
      total: money({computed: true}),
    },
  },
})

fabricPurBill.rules = {
  start: books => ({invId: books.where('inventory', {typeId: 1, flag: 1})[0]?.id}),
  work(bill, {details}, _books, old) {
    // `price` is per purchase unit, so `originalNum` is what it multiplies. `num` steps in only
    // for null or undefined: a 0 stays 0.
    for (const line of details) line.total = amountOf(line.originalNum ?? line.num, line.price)
    // In the stock unit: a line with `originalNum` 10 and `num` 500 adds 500 here, though its
    // total is priced on the 10.
    bill.totalNum = sum(details.map(line => line.num))
    bill.totalSum = sum(details.map(line => line.total))
    bill.purTime ??= today()
    // Without an `old` bill the days differ, so a new one gets its time here; saving again with
    // the same day leaves `billTime` alone.
    if (bill.purTime !== old?.purTime) bill.billTime = momentOf(bill.purTime)
  },
  post: (bill, {details}) => ({
    stock: details.map(({fabricId, colorId, batchNo, num}) => ({
      matType: 1,
      matId: fabricId,
      spec1: colorId,
      batchNo,
      holder: bill.invId,
      num,
    })),
    money: [{account: 'traded', owner: bill.providerId, forBill: bill.id, cents: bill.totalSum}],
  }),
}
