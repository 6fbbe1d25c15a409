import {expect} from 'vitest'
import {ledgers} from '../../server/ledger/tables'
import {type Db, type Row, sql} from '../../server/store/db'
import {Refusal} from '../../server/store/refusal'
import {allTables} from '../../server/store/tables'
import {type TestFactory, testFactory} from './factory'

/** A factory whose records have short names, by which steps speak of them. */
export function begin() {
  const factory = testFactory()
  const ids = new Map<string, number>()
  const names = new Map<number, string>()
  /** Gives a record, or a line of one, its name and answers its id. */
  const call = (name: string, saved: number | {id: number}): number => {
    const id = typeof saved === 'number' ? saved : saved.id
    ids.set(name, id)
    names.set(id, name)
    return id
  }
  const id = (name: string): number => {
    const found = ids.get(name)
    if (!found) throw new Error(`nothing is called ${name}`)
    return found
  }
  return {...factory, call, id, names}
}
export type Life = ReturnType<typeof begin>

/**
 * A style T in red and blue, M and L, of the cloth K in its colour numbers r and b, of which a kilogram gives 4 m. The
 * warehouses are MW and GW; C is the client, S the supplier, F a factory, W the own workshop, N a worker, A an account.
 */
export function prepare() {
  const life = begin()
  const {ask, books, call, id} = life
  const save = (name: string, operation: string, jsonParam: Row) => call(name, ask(operation, {jsonParam}))
  const entry = (name: string, typeId: string, codeName = name, more = {}) =>
    call(name, books.save('dict', {mainBean: {typeId, codeName, ...more}}))
  for (const [name, typeId] of Object.entries({R: '601', B: '601', M: '605', L: '605', r: '13002', b: '13002'}))
    entry(name, typeId, `${name}色`)
  const [kilogram, metre] = [entry('kg', '13003'), entry('m', '13003')]
  for (const [code, val] of Object.entries({fabric_base_num_unit: metre, enable_fabric_pur_in_unit_conversion: 1}))
    books.save('parameter', {mainBean: {code, val: String(val)}})

  call('MW', books.save('inventory', {mainBean: {name: 'MW', typeId: 1}}))
  call('GW', books.save('inventory', {mainBean: {name: 'GW', typeId: 4}}))
  call('C', books.save('client', {mainBean: {name: 'C'}}))
  call('S', books.save('provider', {mainBean: {name: 'S', typeId: 1}}))
  call('F', books.save('processingFactory', {mainBean: {name: 'F', typeId: 1}}))
  call('W', books.save('processingFactory', {mainBean: {name: 'W', typeId: 2}}))
  call('A', books.save('finAccount', {mainBean: {typeId: 0, name: 'A', acctNo: '1', money: 1000}}))
  call('cutting', books.save('process', {mainBean: {name: 'cutting', consumerMatTypeBit: 1}}))
  call('sewing', books.save('process', {mainBean: {name: 'sewing'}}))
  const details = ['cutting', 'sewing'].map(name => ({processId: id(name)}))
  const processIds = details.map(({processId}) => processId).join()
  call('N', books.save('staff', {mainBean: {name: 'N', staffType: 2, processIds}}))
  const processesFlowId = books.save('processFlow', {mainBean: {name: 'all'}, details}).id

  const fabric = {code: 'K', name: 'K', typeId: 1, numUnit: kilogram, stockConversionRate: 4, price: 20}
  call('K', books.save('fabric', {mainBean: fabric, details: [{colorId: id('r')}, {colorId: id('b')}]}))
  const usage = ([garment, colorId]: [string, string]) => ({
    fabricId: id('K'),
    productSpec1Id: id(garment),
    colorId: id(colorId),
    dosage: 1.5,
    attrition: 0.04,
  })
  save('T', 'mat-product-saveFull', {
    product: {
      code: 'T',
      name: 'T',
      spec1Ids: [id('R'), id('B')].join(),
      spec2Ids: [id('M'), id('L')].join(),
      processesFlowId,
      salePrice: 80,
    },
    fabrics: [usage(['R', 'r']), usage(['B', 'b'])],
  })
  const prices = [{processId: id('cutting'), price: '0.5'}]
  ask('fin-mat-process-price-set', {jsonParam: {matProductId: id('T'), details: prices}})
  return life
}

/** {RM: 10} as lines of colour and size. */
export const cells = ({id}: Life, nums: Record<string, number>, more: Row = {}) =>
  Object.entries(nums).map(([cell, num]) => ({
    spec1Id: id(cell.charAt(0)),
    spec2Id: id(cell.charAt(1)),
    num,
    ...more,
  }))

type Booked = {db: Db; names?: Map<number, string>}

const movesOf = (db: Db, table: string, after: number) =>
  db.all({text: `select * from ${table} where id > ? order by id`, values: [after]})

/** Where the ledgers stand. */
export const marks = ({db}: Booked) =>
  ['stock_move', 'progress_move', 'money_move'].map(
    table => db.get({text: `select ifnull(max(id), 0) last from ${table}`, values: []})?.last as number,
  )

/**
 * What was booked since then, one text for each row that comes to something: "K r MW +19", "ordered P RM +10",
 * "traded S I1 +180". q2 and q3 are defective and scrap.
 */
export function booked({db, names = new Map()}: Booked, [stock = 0, progress = 0, money = 0]: number[]): string[] {
  const sums = new Map<string, number>()
  const add = (words: (string | number)[], amount: number) => {
    const text = words
      .flatMap(word => (typeof word === 'number' ? (names.get(word) ?? `?${word}`) : word || []))
      .join(' ')
    sums.set(text, (sums.get(text) ?? 0) + amount)
  }
  const place = (id: number) => id || ''
  // A colour and size have one name together: RM.
  const cell = ({spec1, spec2}: Row) => [spec1, spec2].map(id => (id ? (names.get(id) ?? `?${id}`) : '')).join('')
  const quality = ({quality}: Row) => (quality > 1 ? `q${quality}` : '')
  for (const move of movesOf(db, 'stock_move', stock))
    add([move.matId, cell(move), quality(move), move.holder], move.num / 10_000)
  for (const move of movesOf(db, 'progress_move', progress))
    add([move.step, move.forBill, place(move.part), cell(move), quality(move), place(move.holder)], move.num / 10_000)
  for (const move of movesOf(db, 'money_move', money))
    add([move.account, move.owner, place(move.forBill)], move.cents / 100)
  return [...sums]
    .flatMap(([text, sum]) => (sum ? `${text} ${sum > 0 ? '+' : ''}${Math.round(sum * 1e4) / 1e4}` : []))
    .sort()
}

class Undone extends Error {}

/** A valid bill that is saved again as it is books nothing; some can't be edited at all. */
export function checkSavedAgain(life: TestFactory) {
  const {books, db} = life
  for (const {table, kind, lists} of allTables()) {
    if (!kind.voids) continue
    for (const {id} of db.all({text: `select id from "${table}" where flag >= 0`, values: []})) {
      const before = marks(life)
      try {
        db.transaction(() => {
          const {mainBean, ...lines}: Row = books.get(table, id)
          books.save(table, {mainBean, ...Object.fromEntries(lists.map(({list}) => [list, lines[list]]))} as never)
          expect([table, ...booked(life, before)]).toEqual([table])
          throw new Undone()
        })
      } catch (error) {
        if (!(error instanceof Undone || error instanceof Refusal)) throw error
      }
    }
  }
}

/** What a void bill has booked was taken back, row by row. */
export function checkVoids({db}: Booked) {
  for (const {table} of allTables().filter(({kind}) => kind.voids))
    for (const {moves, keys, amount} of Object.values(ledgers)) {
      const text = `select billId from ${moves} move join "${table}" bill on bill.id = billId where flag < 0
        group by billId, ${Object.keys(keys).map(key => `move.${key}`)} having sum(move.${amount}) <> 0`
      expect(db.all({text, values: []})).toEqual([])
    }
}

/** What leaves one warehouse for another comes to it; only what leaves for a shop is gone. */
export function checkTransfers({db}: Life) {
  const lost = db.all(sql`select billId from stock_move where billType in (7100, 7200) group by billId
    having sum(num) <> 0 and sum(billType = 7200) > 0`)
  expect(lost).toEqual([])
}
