/*
 * Draws up what one trader owes or is owed over a range of days, as a sheet ready for output. One
 * query adds up everything before the first day into the opening balance, and a second gives one
 * row for each bill booked in the period. A running balance starts from the first result and
 * passes through the rows of the second, so the closing figure holds only once the rows have been
 * built.
 */
import {billTypeName} from '../fixed/billTypes'
import {inItsWords} from '../kinds/basedata/parameter'
import {traderTypes} from '../kinds/finance/payment'
import {moneySums, type Settlement} from '../ledger/settlement'
import type {Books} from '../store/books'
import {type Sql, sql} from '../store/db'
import {sum} from '../store/num'
import {Refusal} from '../store/refusal'
import {centsCell, companyName, type Sheet} from './document'

type Booked = Settlement & {type: number; billNo: string; day: string}

/**
 * 1000 traded with 600 paid and 50 of favor leaves 350 open.
 */
const openOf = ({traded, paid, favor}: Settlement) => traded - paid - favor

/** A trader's account: what was open before the first day, his bills and payments, what is open after the last. */
export function statement(books: Books, traderId: number, from: string, to: string): Sheet {
  const {db, who} = books
  const trader = db.get(
    sql`select name, traderType from trader where id = ${traderId} and factoryId = ${who.factoryId}`,
  )
  // The lookup also asks for the factory, so the id of another factory's trader ends here like one
  // that doesn't exist.
  if (!trader) throw new Refusal('请选择往来客户')
  // Both queries share this condition, so the opening balance and the rows can't differ in whose
  // money they count. Times compare as text: a move at 08:00 on the first day sorts behind the
  // bare date and belongs to the period, and 23:59:59 takes in the whole last day.
  const his = (time: Sql) => sql`money_move.factoryId = ${who.factoryId} and owner = ${traderId} and ${time}`
  const before = db.get<Settlement>(sql`select ${moneySums} from money_move where ${his(sql`time < ${from}`)}`)
  // What is void has booked nothing in the end, and what was moved to another day nothing on the old one.
  const booked = db.all<Booked>(sql`select type, billNo, substr(billTime, 1, 10) day, ${moneySums}
    from money_move join bill on bill.id = billId where ${his(sql`time between ${from} and ${`${to} 23:59:59`}`)}
    group by billId having traded <> 0 or paid <> 0 or favor <> 0 order by billTime, billId`)

  let open = before ? openOf(before) : 0
  // Made into text now, because mapping the rows below changes `open`.
  const opening = centsCell(open)
  // The order of the query matters, as each row shows the balance after its own bill: from 350, a
  // bill of 200 with 50 paid goes on to 500.
  const rows = booked.map(bill => {
    open += openOf(bill)
    const {day, type, billNo, traded, paid, favor} = bill
    return [day, inItsWords(books, billTypeName(type)), billNo, ...[traded, paid, favor, open].map(centsCell)]
  })
  // These totals cover the period alone; what was open before it enters only the balance column.
  const total = (field: keyof Settlement) => centsCell(sum(booked.map(bill => bill[field])))
  const [owed, paid] = trader.traderType === traderTypes.client ? ['应收', '已收'] : ['应付', '已付']
  // `texts: 3` keeps day, kind and bill number as text, even if a number has digits only. The
  // opening row and the total row have seven cells each, to match the head.
  return {
    kind: 'sheet',
    company: companyName(books),
    title: '对账单',
    no: '',
    facts: [
      ['往来单位', trader.name],
      ['对账期间', `${from} 至 ${to}`],
      ['期初余额', opening],
      ['期末余额', centsCell(open)],
    ],
    tables: [
      {
        texts: 3,
        widths: [1.3, 1.4, 2, 1.3, 1.3, 1, 1.4],
        head: ['日期', '单据', '单号', `${owed}金额`, `${paid}金额`, '优惠', `${owed}余额`],
        rows: [[from, '期初余额', '', '', '', '', opening], ...rows],
        total: ['合计', '', '', total('traded'), total('paid'), total('favor'), centsCell(open)],
      },
    ],
    sign: {title: '对方签字确认'},
  }
}
