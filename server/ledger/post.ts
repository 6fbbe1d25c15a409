import {type Db, join, name, type Row, sql} from '../store/db'
import {Refusal} from '../store/refusal'
import {now} from '../time'
import {settlementOf} from './settlement'
import {moneyKeys, stockKeys} from './tables'

/** 1 fabric, 2 accessories, 3 finished goods. */
export type MatType = 1 | 2 | 3

export type StockMove = {
  matType: MatType
  matId: number
  /** Fabric: colour number. Accessories and styles: colour, then specification or size. */
  spec1?: number | null
  spec2?: number | null
  batchNo?: string | null
  /** The warehouse, or the processing factory that has the material. */
  holder: number
  /** 1 qualified, 2 defective, 3 scrap. */
  quality?: 1 | 2 | 3
  /** Signed, in ten-thousandths. */
  num: number
}

/** What a trader's bills come to, what of it was paid and given up; and the money in an account of the factory. */
export type Account = 'traded' | 'paid' | 'favor' | 'cash'

export type MoneyMove = {
  account: Account
  /** The trader's id, or for `cash` the account's. */
  owner: number
  /** The bill that is owed or settled by this. */
  forBill?: number | null
  cents: number
}

export type Posting = {stock?: StockMove[]; money?: MoneyMove[]}

type Booked = {id: number; factoryId: number; type: number; time: string}
type Name = (id: number) => string

/**
 * The only writer of the ledgers. It compares what a bill has booked with what it should have booked and adds the
 * difference: so a new bill, an edited one and a void one (which should have booked nothing) are the same case.
 */
export function post(db: Db, bill: Booked, {stock = [], money = []}: Posting, nameOf: Name) {
  const {factoryId} = bill
  const stockChanges = book(db, bill, 'stock_move', Object.keys(stockKeys), 'num', [
    ...stock.map(({matType, matId, spec1, spec2, batchNo, holder, quality, num}) => [
      ...[factoryId, matId, spec1 ?? 0, spec2 ?? 0, batchNo ?? '', holder, quality ?? 1, matType, num],
    ]),
  ])
  for (const move of stockChanges) if (move.num < 0) refuseBelowZero(db, move, nameOf)

  const moneyChanges = book(db, bill, 'money_move', Object.keys(moneyKeys), 'cents', [
    ...money.map(({account, owner, forBill, cents}) => [factoryId, owner, account, forBill ?? 0, cents]),
  ])
  for (const move of moneyChanges) if (move.forBill) refuseOverpaid(db, move, nameOf)
}

function book(db: Db, bill: Booked, table: string, keys: string[], amount: string, should: (string | number)[][]) {
  const columns = join(['time', ...keys].map(name), ', ')
  const booked = db.all(sql`select ${columns}, sum(${name(amount)}) amount from ${name(table)}
    where billId = ${bill.id} group by ${columns} having amount <> 0`)
  const sums = new Map<string, {values: (string | number)[]; amount: number}>()
  const add = (values: (string | number)[], amount: number) => {
    const key = JSON.stringify(values)
    const sum = sums.get(key)
    if (sum) sum.amount += amount
    else sums.set(key, {values, amount})
  }
  for (const {amount, ...row} of booked) add(Object.values(row), -amount)
  for (const values of should) add([bill.time, ...values.slice(0, -1)], values.at(-1) as number)

  const changes: Row[] = []
  for (const {values, amount: change} of sums.values()) {
    if (!change) continue
    if (!Number.isSafeInteger(change)) throw new Refusal('数值过大')
    const shown = join(
      values.map(value => sql`${value}`),
      ', ',
    )
    db.run(sql`insert into ${name(table)}(billId, billType, ${columns}, ${name(amount)}, at)
      values(${bill.id}, ${bill.type}, ${shown}, ${change}, ${now()})`)
    changes.push({...Object.fromEntries(keys.map((key, i) => [key, values[i + 1]])), [amount]: change})
  }
  return changes
}

function refuseBelowZero(db: Db, move: Row, nameOf: Name) {
  const conditions = Object.keys(stockKeys).map(key => sql`${name(key)} = ${move[key]}`)
  const left = db.get(sql`select num from stock where ${join(conditions, ' and ')}`)?.num ?? 0
  if (left >= 0) return
  const goods = [move.matId, move.spec1, move.spec2].flatMap(id => (id ? nameOf(id) : [])).join(' ')
  const batch = move.batchNo && ` 批次${move.batchNo}`
  throw new Refusal(`“${nameOf(move.holder)}”的 ${goods}${batch} 库存不足，还差${-left / 10_000}`, 'no_stock')
}

/** Nothing is paid beyond what is owed, whether by a payment or by lowering a bill that was paid. */
function refuseOverpaid(db: Db, {owner, forBill}: Row, nameOf: Name) {
  const {traded, paid, favor} = settlementOf(db, forBill, owner)
  const settled = paid + favor
  if (traded < 0 ? settled < traded || settled > 0 : settled > traded || settled < 0)
    throw new Refusal(`${nameOf(forBill)} 的结算金额${settled / 100}超过了账单金额${traded / 100}`, 'overpaid')
}
