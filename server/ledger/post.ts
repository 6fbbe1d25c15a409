import {type Db, join, name, type Row, sql} from '../store/db'
import {fromInt} from '../store/num'
import {Refusal} from '../store/refusal'
import {insert} from '../store/write'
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
  const stockMoves = stock.map(({spec1, spec2, batchNo, quality, ...move}) => ({
    ...move,
    factoryId,
    spec1: spec1 ?? 0,
    spec2: spec2 ?? 0,
    batchNo: batchNo ?? '',
    quality: quality ?? 1,
  }))
  for (const move of addDifference(db, bill, 'stock_move', Object.keys(stockKeys), 'num', stockMoves))
    if (move.num < 0) refuseBelowZero(db, move, nameOf)

  const moneyMoves = money.map(({forBill, ...move}) => ({...move, factoryId, forBill: forBill ?? 0}))
  for (const move of addDifference(db, bill, 'money_move', Object.keys(moneyKeys), 'cents', moneyMoves))
    if (move.forBill) refuseOverpaid(db, move, nameOf)
}

/** A bill that is moved to another time takes back what it has booked at the old one. */
function addDifference(db: Db, bill: Booked, table: string, keys: string[], amount: string, moves: Row[]): Row[] {
  const columns = ['time', ...keys]
  const listed = join(columns.map(name), ', ')
  const booked = db.all(sql`select ${listed}, sum(${name(amount)}) ${name(amount)} from ${name(table)}
    where billId = ${bill.id} group by ${listed}`)
  const differences = new Map<string, Row>()
  const add = (move: Row, sign: 1 | -1) => {
    const key = JSON.stringify(columns.map(column => move[column]))
    const sum = differences.get(key)?.[amount] ?? 0
    differences.set(key, {...move, [amount]: sum + sign * move[amount]})
  }
  for (const move of booked) add(move, -1)
  for (const move of moves) add({...move, time: bill.time}, 1)

  const changes = [...differences.values()].filter(move => move[amount])
  for (const move of changes) {
    if (!Number.isSafeInteger(move[amount])) throw new Refusal('数值过大')
    insert(db, table, {...move, billId: bill.id, billType: bill.type, at: now()})
  }
  return changes
}

function refuseBelowZero(db: Db, move: Row, nameOf: Name) {
  const conditions = Object.keys(stockKeys).map(key => sql`${name(key)} = ${move[key]}`)
  const left = db.get(sql`select num from stock where ${join(conditions, ' and ')}`)?.num ?? 0
  if (left >= 0) return
  const goods = [move.matId, move.spec1, move.spec2].flatMap(id => (id ? nameOf(id) : [])).join(' ')
  const batch = move.batchNo && ` 批次${move.batchNo}`
  throw new Refusal(`“${nameOf(move.holder)}”的 ${goods}${batch} 库存不足，还差${fromInt(-left, 4)}`, 'no_stock')
}

/** Nothing is paid beyond what is owed, whether by a payment or by lowering a bill that was paid. */
function refuseOverpaid(db: Db, {owner, forBill}: Row, nameOf: Name) {
  const {traded, paid, favor} = settlementOf(db, forBill, owner)
  const settled = paid + favor
  if (traded < 0 ? settled < traded || settled > 0 : settled > traded || settled < 0)
    throw new Refusal(
      `${nameOf(forBill)} 的结算金额${fromInt(settled, 2)}超过了账单金额${fromInt(traded, 2)}`,
      'overpaid',
    )
}
