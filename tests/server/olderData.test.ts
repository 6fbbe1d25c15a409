/*
 * Runs data in an older shape through the present code and expects it to go on like data entered
 * today. One test fills a database file from an SQL dump, closes it and lets testFactory open it
 * again, then keeps working on what it finds: goods come in, an old stock-in is voided, a fabric
 * is saved. The other enters a receipt in the usual way, blanks one column and lets
 * carryAdvancesOver work it out again.
 */
import {mkdtempSync, readFileSync, rmSync} from 'node:fs'
import {tmpdir} from 'node:os'
import {expect, test} from 'vitest'
import {Db, type Row, sql} from '../../server/store/db'
import {carryAdvancesOver} from '../../server/store/olderFactories'
import {checkSums, testFactory} from './factory'

test('a data folder of the first version goes on: its plans, stock, fabrics and payments', () => {
  const folder = mkdtempSync(`${tmpdir()}/older-`)
  const file = `${folder}/data.db`
  const older = new Db(file)
  older.exec(readFileSync(new URL('older/firstPlans.sql', import.meta.url), 'utf8'))
  // The dump has to be complete and this connection closed before testFactory opens the same file
  // below.
  older.close()

  const factory = testFactory(file)
  const {ask, books, db} = factory
  expect(db.all(sql`pragma foreign_key_check`)).toEqual([])
  checkSums(db)
  const plans = () => ask('produce-plan-findBill', {flags: '0,1,3,-1'}).rows as Row[]
  const [running] = plans().filter(plan => plan.flag === 1)
  expect(running).toMatchObject({plannedNum: 15, deliveryNum: 4, deliveryDiffNum: 11})
  expect(books.where('orderDemand', {flag: 1})[0]?.recordId).toBe(books.where('planRecord', {flag: 1})[0]?.id)

  // Since when it needs so much cloth.
  expect(books.find('producePlan', running?.id).raises).toMatchObject([{total: 150_000}])

  // People had no label; bills call them by it.
  expect(books.where('staff', {}).map(({label}) => label)).toEqual(['厂长'])

  // The rest comes in, and the stock-in from before can be made void.
  const [first] = books.where('planStockIn', {flag: 1})
  const [line] = books.lines('planStockIn', 'details', first?.id ?? 0)
  const {spec1Id, spec2Id, invId} = line ?? {}
  const stockIn = (num: number) =>
    ask('trade-inv-produce-plan-saveFull', {
      jsonParam: {mainBean: {producePlanId: running?.id}, details: [{spec1Id, spec2Id, invId, qualityFlag: 1, num}]},
    })
  // Just 6 of this size and colour are still missing, so 7 is refused as one too many, and the
  // refusal must book nothing or the 6 that follow would fail too.
  expect(() => stockIn(7)).toThrow('多了1')
  stockIn(6)
  ask('trade-inv-produce-plan-deleteBill', {id: first?.id, ver: first?.ver})
  // 4 from before and 6 now make 10; voiding the first stock-in takes its 4 away again, which
  // leaves 6 delivered and 15 - 6 = 9 to come.
  expect(plans().find(plan => plan.id === running?.id)).toMatchObject({deliveryNum: 6, deliveryDiffNum: 9})

  // A fabric needs no number any more, and is still in stock in the colour in which it was bought.
  const [fabric] = books.where('fabric', {})
  const full = ask('mat-fabric-getFull', {id: fabric?.id})
  expect(full).toMatchObject({details: [{}]})
  // The details go back as they were read, so the colour line survives a save that leaves out the
  // number.
  books.save('fabric', {mainBean: {id: fabric?.id, name: '棉布'}, details: full.details})
  expect(ask('mat-fabric-list').rows).toMatchObject([{name: '棉布'}])
  checkSums(db)

  // Closed first, as some systems refuse to delete a file that is still open.
  db.close()
  rmSync(folder, {recursive: true})
})

test('a receipt from before says which of its bills were settled by what had been paid ahead', () => {
  const {ask, books, db} = testFactory()
  const clientId = books.save('client', {mainBean: {name: '云裳'}}).id
  const acctId = books.save('finAccount', {mainBean: {typeId: 0, name: '现金', acctNo: '1'}}).id
  const owed = [-20, 100, 50, 30].map(money => books.save('balanceAdjust', {mainBean: {traderId: clientId, money}}).id)
  books.save('advanceReceipt', {mainBean: {clientId, money: 120}})
  const details = owed.map((id, place) => ({relBillId: id, relBillVer: 1, payMoney: [-20, 0, 30, 30][place]}))
  ask('fin-client-pay-bill-saveFull', {jsonParam: {mainBean: {traderId: clientId, acctId}, details}})
  const shares = () => db.all(sql`select aheadMoney from clientPayBill_details order by id`).map(row => row.aheadMoney)
  const now = shares()
  // Stored in hundredths. The 120 paid ahead fills what payMoney leaves open: 100 - 0 = 100 on the
  // second bill and 50 - 30 = 20 on the third.
  expect(now).toEqual([0, 10_000, 2000, 0])
  db.exec('update clientPayBill_details set aheadMoney = null')
  carryAdvancesOver(db)
  expect(shares()).toEqual(now)
})
