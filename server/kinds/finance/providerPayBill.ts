import {ServerBillType} from '@/core/enums'
import {settlementOf} from '../../ledger/settlement'
import {int, money, ref, text} from '../../store/fields'
import {bill} from '../../store/kind'
import {sum} from '../../store/num'
import {Refusal} from '../../store/refusal'

/** A payment to a supplier or a processing factory, with the bills that it settles. */
export const providerPayBill = bill({
  title: '付款单',
  type: ServerBillType.BILL_TYPE_PROVIDER_PAY_BILL,
  prefix: 'FK',
  fields: {
    traderId: ref('trader', {need: '收款方', search: true, retired: true}),
    traderType: int({title: '收款方类型'}),
    acctId: ref('finAccount', {title: '付款账户'}),
    bankName: text(),
    bankCard: text(),
    remark: text({search: true}),
    /** Paid and given up in all; what is above the lines is paid in advance. */
    totalMoney: money({title: '付款金额', signed: true, order: true}),
    favorMoney: money({title: '优惠金额'}),
  },
  lines: {
    details: {
      relBillId: ref('bill', {need: '结算单据'}),
      relBillVer: int(),
      payMoney: money({title: '付款金额', signed: true}),
      favorMoney: money({title: '优惠金额'}),
      relBillNo: text({computed: true}),
      origBillType: int({computed: true}),
      /** What the bill came to. */
      settlementMoney: money({computed: true, signed: true}),
    },
  },
})

providerPayBill.rules = {
  work(bill, {details}, books, old) {
    if (old) throw new Refusal('付款单不能修改，请作废后重新付款')
    const paid = sum(details.map(line => line.payMoney ?? 0))
    const favor = sum(details.map(line => line.favorMoney ?? 0))
    bill.totalMoney ??= paid
    bill.favorMoney ??= favor
    if (!bill.totalMoney && !bill.favorMoney) throw new Refusal('请输入付款金额')
    if (bill.totalMoney && !bill.acctId) throw new Refusal('请选择付款账户')
    if (bill.totalMoney < paid || bill.favorMoney !== favor) throw new Refusal('付款金额与结算明细不符')
    for (const line of details) {
      const {billNo, type, ver} = books.bill(line.relBillId)
      if (line.relBillVer !== null && line.relBillVer !== ver) throw new Refusal('数据已被修改，请刷新后再试', 'stale')
      const {traded} = settlementOf(books.db, line.relBillId, bill.traderId)
      if (!traded) throw new Refusal(`单据${billNo}不是该收款方的应付款`)
      Object.assign(line, {relBillNo: billNo, origBillType: type, settlementMoney: traded})
    }
  },
  post: (bill, {details}) => ({
    money: [
      ...details.flatMap(({relBillId: forBill, payMoney, favorMoney}) => [
        {account: 'paid' as const, owner: bill.traderId, forBill, cents: payMoney ?? 0},
        {account: 'favor' as const, owner: bill.traderId, forBill, cents: favorMoney ?? 0},
      ]),
      {
        account: 'paid',
        owner: bill.traderId,
        cents: (bill.totalMoney ?? 0) - sum(details.map(line => line.payMoney ?? 0)),
      },
      ...(bill.acctId ? [{account: 'cash' as const, owner: bill.acctId, cents: -(bill.totalMoney ?? 0)}] : []),
    ],
  }),
  // A payment seen by nobody else could be made twice: what was paid can't be settled by an older view of it.
  after(_bill, {details}, books) {
    for (const {relBillId} of details) books.touch(relBillId)
  },
}
