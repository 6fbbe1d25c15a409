import {permissionMap} from '@/core/permissionMap'
import {billTypeNames} from '../../fixed/billTypes'
import {invoiceOf} from '../../ledger/settlement'
import type {Books} from '../../store/books'
import {sql} from '../../store/db'
import {code, int, money, ref, text} from '../../store/fields'
import {bill} from '../../store/kind'
import {inYuan, sum} from '../../store/num'
import {Refusal} from '../../store/refusal'
import {accountTypes} from './finAccount'

const {finBill} = permissionMap.workbench.fin

export const traderTypes = {supplier: 2, factory: 3, client: 4}

type Direction = {
  title: string
  type: number
  prefix: string
  /** Whom the money goes to, or comes from. */
  trader: string
  traderTypes: number[]
  /** What it does to the factory's account. */
  cash: 1 | -1
  /** What to do with money above what is owed. */
  surplus: string
}

/** Money that settles bills of one trader, whichever way it goes. */
export function payment({title, type, prefix, trader, traderTypes, cash, surplus}: Direction) {
  const kind = bill({
    title,
    type,
    prefix,
    isFinal: true,
    fields: {
      traderId: ref('trader', {need: trader, search: true, retired: true}),
      traderType: int({computed: true}),
      acctId: ref('finAccount', {title: '结算账户'}),
      payMode: code(accountTypes, {computed: true}),
      bankName: text({seenBy: finBill}),
      bankCard: text({seenBy: finBill}),
      remark: text({search: true}),
      /** What was paid now. What of it is above the lines is paid ahead; below, so much of that is used. */
      totalMoney: money({title: '结算金额', signed: true, order: true}),
      favorMoney: money({title: '优惠金额'}),
    },
    lines: {
      details: {
        relBillId: ref('bill', {need: '结算单据'}),
        relBillVer: int(),
        payMoney: money({title: '结算金额', signed: true}),
        favorMoney: money({title: '优惠金额'}),
        /** What of `payMoney` was paid ahead. */
        aheadMoney: money({title: '预付金额'}),
        relBillNo: text({computed: true}),
        origBillType: code(billTypeNames, {computed: true}),
        /** What the bill came to. */
        settlementMoney: money({computed: true, signed: true}),
      },
    },
  })

  const isReceipt = cash > 0
  /** What a client has paid ahead is in no account yet, since its receipt names none: it gets there when it is used. */
  const throughAccount = ({totalMoney}: {totalMoney: number | null}, details: Line[]) =>
    isReceipt ? sumOf(details, 'payMoney') : (totalMoney ?? 0)

  kind.rules = {
    work(bill, lines, books) {
      const {db} = books
      const traderType = db.get(sql`select traderType from trader where id = ${bill.traderId}`)?.traderType
      if (!traderTypes.includes(traderType)) throw new Refusal(`请选择${trader}`)
      bill.traderType = traderType

      lines.details = lines.details.filter(line => line.payMoney || line.favorMoney)
      const [paid, favor] = [sumOf(lines.details, 'payMoney'), sumOf(lines.details, 'favorMoney')]
      bill.totalMoney ??= paid
      bill.favorMoney ??= favor
      if (!bill.totalMoney && !lines.details.length) throw new Refusal('请输入结算金额')
      if (bill.favorMoney !== favor || (isReceipt && bill.totalMoney > paid))
        throw new Refusal('结算金额与结算明细不符')
      if (new Set(lines.details.map(line => line.relBillId)).size < lines.details.length)
        throw new Refusal('结算单据重复')
      for (const line of lines.details) Object.assign(line, settled(line, bill.traderId, surplus, books))

      const account = bill.acctId ? books.find('finAccount', bill.acctId) : undefined
      if (throughAccount(bill, lines.details) && !account) throw new Refusal('请选择结算账户')
      bill.payMode = account?.typeId ?? 0
    },
    post: (bill, {details}) => ({
      money: [
        ...details.flatMap(({relBillId: forBill, payMoney, favorMoney}) => [
          {account: 'paid' as const, owner: bill.traderId, forBill, cents: payMoney ?? 0},
          {account: 'favor' as const, owner: bill.traderId, forBill, cents: favorMoney ?? 0},
        ]),
        {account: 'paid', owner: bill.traderId, cents: (bill.totalMoney ?? 0) - sumOf(details, 'payMoney')},
        ...(bill.acctId
          ? [{account: 'cash' as const, owner: bill.acctId, cents: cash * throughAccount(bill, details)}]
          : []),
      ],
    }),
    // A payment seen by nobody else could be made twice: what was paid can't be settled by an older view of it.
    after(_bill, {details}, books) {
      for (const {relBillId} of details) books.touch(relBillId)
    },
  }
  return kind
}

type Line = {relBillId: number; relBillVer: number | null; payMoney: number | null; favorMoney: number | null}

const sumOf = (lines: Line[], field: 'payMoney' | 'favorMoney') => sum(lines.map(line => line[field] ?? 0))

/** What the line says of its bill. It has the bill's sign and stays within what is still open. */
function settled(line: Line, traderId: number, surplus: string, books: Books) {
  const {relBillId, relBillVer, payMoney, favorMoney} = line
  const {billNo, type, ver} = books.bill(relBillId)
  if (relBillVer !== ver) throw new Refusal('数据已被修改，请刷新后再试', 'stale')
  const invoice = invoiceOf(books.db, relBillId)
  if (invoice?.owner !== traderId) throw new Refusal(`单据${billNo}不是这个往来单位的账单`)
  const {traded, rest} = invoice
  const [pay, favor] = [payMoney ?? 0, favorMoney ?? 0]
  const isWithin = rest < 0 ? pay >= rest && pay <= 0 && !favor : pay >= 0 && pay + favor <= rest
  if (!isWithin && rest < 0)
    throw new Refusal(`单据${billNo}应退${inYuan(-rest)}：退款请输入负数，不超过${inYuan(-rest)}，也没有优惠`)
  const hint = pay > rest ? `。${surplus}` : ''
  if (!isWithin) throw new Refusal(`单据${billNo}还剩${inYuan(rest)}未结，不能结算${inYuan(pay + favor)}${hint}`)
  return {payMoney: pay, favorMoney: favor, relBillNo: billNo, origBillType: type, settlementMoney: traded}
}
