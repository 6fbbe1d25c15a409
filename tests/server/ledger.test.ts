import {expect, test} from 'vitest'
import {type Posting, type ProgressMove, post} from '../../server/ledger/post'
import {sql} from '../../server/store/db'
import {testFactory} from './factory'

const names: Record<number, string> = {1: '计划', 2: '面料', 3: '红', 4: 'M', 5: '一号仓', 6: '二号仓', 7: '锦绣'}

/** Books for a bill as its kind would, or not at all. */
function ledger() {
  const {db, owner, books} = testFactory()
  const book = (id: number, posting: Posting, type = 1000) =>
    db.transaction(() =>
      post(db, {id, factoryId: owner.factoryId, type, time: '2027-01-02 08:00:00'}, posting, id => names[id] ?? ''),
    )
  return {db, book, books}
}

test('only a count sets stock below zero, and what is below may rise', () => {
  const {db, book} = ledger()
  const at = (holder: number, num: number) => ({matType: 1 as const, matId: 2, spec1: 3, holder, num})
  const stock = () => db.all(sql`select holder, num from stock where num <> 0 order by holder`)
  book(10, {stock: [at(5, 100_000)]})
  expect(() => book(11, {stock: [at(5, -120_000)]})).toThrow('“一号仓”的 面料 红 库存不足，还差2')
  // All that is short is named at once, or as much of it as can be read.
  const colors = (num: number) => Array.from({length: num}, (_, spec1) => ({...at(5, -110_000), spec1: spec1 + 3}))
  expect(() => book(11, {stock: colors(2)})).toThrow(/还差1\n“一号仓”的 面料 M 库存不足，还差11$/)
  expect(() => book(11, {stock: colors(7)})).toThrow(/(.*还差.*\n){5}另有2种库存不足$/)
  book(12, {stock: [at(5, -150_000)], isCount: true})
  expect(() => book(13, {stock: [at(5, -1)]})).toThrow('还差5.0001')
  book(13, {stock: [at(5, 20_000)]})
  // The other bill goes on as it was, also at another time of day.
  book(10, {stock: [at(5, 100_000), at(6, 10_000)]})
  expect(stock()).toMatchObject([{num: -30_000}, {num: 10_000}])
  // What others have used since can't be taken back, not even by the count itself.
  book(14, {stock: [at(5, 30_000)]})
  expect(() => book(10, {})).toThrow('库存不足')
})

test('without batches no stock gets one again', () => {
  const {db, book, books} = ledger()
  const {id, ver} = books.save('parameter', {mainBean: {code: 'enable_fabric_batch_stock', val: '1'}})
  const off = () => books.save('parameter', {mainBean: {id, ver, code: 'enable_fabric_batch_stock', val: '0'}})
  const batch = (num: number) => ({stock: [{matType: 1 as const, matId: 2, batchNo: 'A1', holder: 5, num}]})
  book(10, batch(50_000))
  expect(off).toThrow('还有分批次的面料库存')
  book(11, batch(-50_000))
  off()
  expect(() => book(11, {})).toThrow('再处理批次A1')
  expect(db.get(sql`select sum(num) num from stock`)?.num).toBe(0)
})

test('a transfer stands in flows with its two sides, each under its own type', () => {
  const {db, book} = ledger()
  const at = (holder: number, num: number) => ({matType: 1 as const, matId: 2, holder, num})
  book(10, {stock: [at(5, 50_000)]})
  const move = {stock: [at(5, -20_000), {...at(6, 20_000), billType: 7200}]}
  for (let i = 0; i < 2; i++) book(11, move, 7100)
  expect(db.all(sql`select billType, holder, num from stock_move where billId = 11`)).toMatchObject([
    {billType: 7100, holder: 5, num: -20_000},
    {billType: 7200, holder: 6, num: 20_000},
  ])
})

test('progress stays between nothing and its limit, and what was made stays ordered', () => {
  const {book} = ledger()
  const cell = (step: ProgressMove['step'], num: number, more: Partial<ProgressMove> = {}) => ({
    progress: [{forBill: 1, step, spec1: 3, spec2: 4, num, ...more}],
  })
  book(20, cell('ordered', 100_000))
  expect(() => book(21, cell('stockedIn', 110_000, {quality: 1, upTo: 100_000}))).toThrow('计划 红 M 的入库数量多了1')
  book(21, cell('stockedIn', 90_000, {quality: 1, upTo: 100_000}))
  expect(() => book(22, cell('stockedIn', 20_000, {quality: 2, upTo: 100_000}))).toThrow('多了1')
  // Allowed once, then no longer: what stood there before stops neither itself nor less of it.
  book(22, cell('stockedIn', 20_000, {quality: 2}))
  for (const num of [20_000, 15_000]) book(22, cell('stockedIn', num, {quality: 2, upTo: 100_000}))
  expect(() => book(20, cell('ordered', 99_999))).toThrow('计划 红 M 已入库10.5，下单数量不能更少')
  expect(() => book(20, {})).toThrow('已入库')
  book(20, cell('ordered', 120_000))
  expect(() => book(23, cell('received', -10_000, {part: 2}))).toThrow('计划 面料 红 M 的收货数量不足，还差1')
})

test('what is paid has the sign of its bill, and nothing of a void one; what was paid ahead is there once', () => {
  const {book} = ledger()
  const paid = (forBill: number | undefined, cents: number, account: 'paid' | 'favor' = 'paid') => ({
    account,
    owner: 7,
    forBill,
    cents,
  })
  book(30, {money: [{account: 'traded', owner: 7, forBill: 30, cents: 500}]})
  book(31, {money: [{account: 'traded', owner: 7, forBill: 31, cents: -200}]})
  for (const money of [[paid(30, -1)], [paid(31, 1)]]) expect(() => book(32, {money})).toThrow('已结算')
  for (const money of [[paid(30, 501, 'favor')], [paid(31, 1, 'favor')]])
    expect(() => book(32, {money})).toThrow(/优惠¥(5|0)\.01/)
  expect(() => book(32, {money: [paid(undefined, -1)]})).toThrow('“锦绣”的预付金额不足，还差¥0.01')
  book(32, {money: [paid(undefined, 300)]})
  book(33, {money: [paid(30, 500), paid(undefined, -300)]})
  expect(() => book(32, {})).toThrow('预付金额不足，还差¥3')
  // It may come to less than was paid, but not to nothing, nor be another's.
  const owed = (owner: number, cents: number) => [{account: 'traded' as const, owner, forBill: 30, cents}]
  for (const money of [[], owed(8, 500), owed(7, -100)]) expect(() => book(30, {money})).toThrow('已结算¥5')
  for (const cents of [100, 0, 500]) book(30, {money: owed(7, cents)})
  // What was paid too much for a return is given up: once the return comes to more again it would be paid twice.
  const back = (cents: number) => book(31, {money: [{account: 'traded', owner: 7, forBill: 31, cents}]})
  book(34, {money: [paid(31, -200)]})
  back(-150)
  book(35, {money: [paid(31, 50, 'favor')]})
  expect(() => back(-200)).toThrow('优惠¥0.50，账单金额是-¥2')
})

test('of payments that use up what others have paid too much the last one can always be made void', () => {
  const {book} = ledger()
  const owed = (id: number, cents: number) =>
    book(id, {money: [{account: 'traded' as const, owner: 7, forBill: id, cents}]})
  const pay = (id: number, paid: Record<number, number>, favor: Record<number, number> = {}) =>
    book(id, {
      money: Object.entries({paid, favor}).flatMap(([account, sums]) =>
        Object.entries(sums).map(([forBill, cents]) => ({
          ...{account: account as 'paid' | 'favor', owner: 7},
          ...{forBill: Number(forBill), cents},
        })),
      ),
    })
  for (const id of [40, 41]) owed(id, 500)
  pay(42, {41: 499}, {41: 1})
  owed(41, 300)
  pay(43, {41: -200, 40: 200})
  expect(() => pay(42, {})).toThrow('多结算的钱后来已抵扣或退回')
  owed(41, 500)
  owed(40, 0)
  pay(44, {40: -200, 41: 200})
  // Without this one the two others would each have to be made void before the other.
  expect(() => pay(42, {})).toThrow('多结算的钱后来已抵扣或退回')
  for (const id of [44, 43, 42]) pay(id, {})
  // The same with what was paid ahead, for no bill.
  for (const id of [50, 51]) owed(id, 100)
  pay(52, {0: 100})
  pay(53, {50: 100, 0: -100})
  owed(50, 50)
  pay(54, {50: -50, 51: 50, 0: 100})
  expect(() => pay(52, {})).toThrow('预付金额不足，还差¥1')
  // Another one does as well, whenever it was entered.
  pay(55, {0: 100})
  pay(52, {})
  expect(() => pay(55, {})).toThrow('还差¥1')
  for (const id of [54, 53, 55]) pay(id, {})
  // Of a return the supplier has paid too much where it is above 0.
  owed(60, -100)
  owed(61, -50)
  pay(62, {60: -100})
  owed(60, -50)
  pay(63, {60: 50, 61: -50})
  owed(60, -120)
  owed(61, -10)
  pay(64, {60: -70, 61: 40})
  expect(() => pay(62, {})).toThrow('多结算的钱后来已抵扣或退回')
  for (const id of [64, 63, 62]) pay(id, {})
  // Some of that may be given up.
  owed(70, -90)
  owed(71, 100)
  pay(72, {71: 100})
  owed(71, 20)
  pay(73, {70: -40, 71: -40})
  owed(70, -30)
  owed(71, 100)
  pay(74, {71: 40}, {70: 10})
  expect(() => pay(72, {})).toThrow('多结算的钱后来已抵扣或退回')
  for (const id of [74, 73, 72]) pay(id, {})
})
