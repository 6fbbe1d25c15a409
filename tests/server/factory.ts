import {expect, vi} from 'vitest'
import {openHouse, ownerMobile} from '../../server/house'
import {operations} from '../../server/ops'
import {serverOf} from '../../server/people/sessions'
import {type Answer, createApi} from '../../server/request/api'
import type {House} from '../../server/request/operation'
import {Books} from '../../server/store/books'
import {type Db, type Row, sql} from '../../server/store/db'

/** A factory in memory with its owner signed in. `ask` answers an operation's data or throws its message. */
export function testFactory(file = ':memory:', fill?: (house: House) => void) {
  const house = openHouse(file, {fill})
  const answer = createApi(house, operations)
  const signIn = (mobile: string): string => {
    answer({apiKey: 'qz-fact-erp-sendCaptcha', mobile})
    const captcha = house.outbox.entries[0]?.text
    return answer({apiKey: 'qz-fact-erp-userCaptchaLogin', mobile, captcha}).data.sessionId
  }
  const sessionId = signIn(ownerMobile)
  const ask = (operation: string, fields: Row = {}) => {
    const {code, msg, data} = answer({apiKey: `qz-fact-erp-${operation}`, sessionId, ...fields})
    if (code < 0) throw new Error(msg)
    return data
  }
  return {house, db: house.db, answer, signIn, sessionId, ask, ...asOwner(house)}
}

export function asOwner(house: House) {
  const owner = house.db.get(sql`select id, factoryId from staff order by id`) as {id: number; factoryId: number}
  return {owner, books: new Books(house, serverOf(owner.factoryId, owner.id))}
}

export type TestFactory = ReturnType<typeof testFactory>

/** What fabric purchases need: suppliers, warehouses, fabrics in two colours, an account. */
export function purchaseData({books}: {books: Books}) {
  const make = (count: number, save: (i: number) => {id: number}) => Array.from({length: count}, (_, i) => save(i).id)
  const colors = make(2, i => books.save('dict', {mainBean: {typeId: '13002', codeName: `色号${i}`}}))
  const details = colors.map(colorId => ({colorId}))
  return {
    providers: make(2, i => books.save('provider', {mainBean: {name: `供应商${i}`, typeId: 1}})),
    warehouses: make(2, i => books.save('inventory', {mainBean: {name: `面料仓${i}`, typeId: 1}})),
    fabrics: make(3, i => books.save('fabric', {mainBean: {code: `F${i}`, name: `面料${i}`, typeId: 1}, details})),
    colors,
    accounts: make(1, () =>
      books.save('finAccount', {mainBean: {typeId: 3, name: '基本户', acctNo: '6222', money: 1000}}),
    ),
  }
}

/** The ledgers' sums, and what each purchase says against what it has booked. */
export function checkSums(db: Db) {
  const sums = [
    ['stock', 'stock_move', 'factoryId, matId, spec1, spec2, batchNo, holder, quality, matType', 'num'],
    ['balance', 'money_move', 'factoryId, owner, account, forBill', 'cents'],
    ['progress', 'progress_move', 'factoryId, forBill, step, part, spec1, spec2, holder, quality', 'num'],
  ] as const
  for (const [totals, moves, keys, amount] of sums) {
    const text = `select * from ${totals} full join (select ${keys}, sum(${amount}) moved from ${moves} group by ${keys})
      using(${keys}) where moved is not ${amount}`
    expect(db.all({text, values: []})).toEqual([])
  }
  const wrongTotals = db.all(sql`select bill.id from fabricPurBill bill join fabricPurBill_details on billId = bill.id
    group by bill.id having totalNum <> sum(originalNum) or totalSum <> sum(total)`)
  expect(wrongTotals).toEqual([])
  // Each purchase stands among what is owed, also one that comes to nothing; a void one with nothing left to pay.
  const wrongInvoices = db.all(sql`select bill.id, invoice.* from fabricPurBill bill left join invoice using (id)
    left join (select forBill, sum(iif(account = 'traded', cents, -cents)) due from balance group by 1) on forBill = id
    where owner is not providerId or traded <> totalSum or rest <> ifnull(due, 0) or (flag < 0 and rest)
      or (flag > 0 and rest <> traded - paid - favor)`)
  expect(wrongInvoices).toEqual([])
  // What a bill has booked is what it says; a void one has booked nothing.
  const wrongBookings = db.all(sql`select bill.id from fabricPurBill bill left join
    (select billId, sum(num) booked from stock_move group by 1) moved on moved.billId = bill.id
    join (select billId, sum(num) said from fabricPurBill_details group by 1) line on line.billId = bill.id
    where ifnull(booked, 0) <> iif(flag < 0, 0, said)`)
  expect(wrongBookings).toEqual([])
}

export type Ask = (operation: string, fields: Row, failsAt?: number) => Answer | undefined

/** Lets the n-th write of a request fail and checks that the request then left no trace. */
export function failingDisk({db, answer, sessionId}: TestFactory): Ask {
  let writesLeft = Number.POSITIVE_INFINITY
  const run = db.run.bind(db)
  db.run = query => {
    if (writesLeft-- === 0) throw new Error('disk')
    return run(query)
  }
  const tables = db.all(sql`select name from sqlite_master where type = 'table'`).map(table => table.name)
  const everything = () => JSON.stringify(tables.map(table => db.all({text: `select * from "${table}"`, values: []})))
  return (operation, fields, failsAt) => {
    const before = failsAt === undefined ? '' : everything()
    writesLeft = failsAt ?? Number.POSITIVE_INFINITY
    const result = answer({apiKey: `qz-fact-erp-${operation}`, sessionId, ...fields})
    writesLeft = Number.POSITIVE_INFINITY
    if (result.code === -500) {
      // Whoever has written a new kind reads what is wrong with it.
      if (failsAt === undefined) throw vi.mocked(console.error).mock.lastCall?.at(-1)
      expect(everything()).toBe(before)
      return
    }
    return result
  }
}
