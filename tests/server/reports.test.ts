/*
 * Checks how a report groups, filters and sums, and how a list finds bills. Both tests start from
 * the three bills of purchases(): 1.5 and 2 from the first supplier and 4 from the second, each at
 * a price of 0.5. The first test describes a report of its own over fabricPurBill with one row for
 * each supplier, so 3.5 and 4 are the numbers to expect; the second sends a list operation
 * instead.
 */
import {expect, test} from 'vitest'
import {sql} from '../../server/store/db'
import {cents, idOf, qty, report} from '../../server/store/report'
import {Sent} from '../../server/store/sent'
import {purchaseData, testFactory} from './factory'

/** Two purchases of the first supplier and one of the second, on three days of one month. */
function purchases() {
  const factory = testFactory()
  const {books} = factory
  const data = purchaseData(factory)
  const buy = (i: number, purTime: string, num: number) =>
    books.save('fabricPurBill', {
      mainBean: {providerId: data.providers[i], invId: data.warehouses[0], purTime},
      details: [{fabricId: data.fabrics[0], colorId: data.colors[0], num, price: '0.5'}],
    }).id
  const bills = [buy(0, '2026-03-01', 1.5), buy(0, '2026-03-15', 2), buy(1, '2026-03-31', 4)]
  return {...factory, ...data, bills}
}

test('a report answers units, names and sums over all that is filtered, and sorts only by what it offers', () => {
  const {books, providers} = purchases()
  const ask = (query: object) =>
    report(books, new Sent({...query}), {
      columns: {
        providerId: idOf('provider')`providerId`,
        count: sql`count(*)`,
        num: qty`sum(totalNum)`,
        money: cents`sum(totalSum)`,
      },
      from: sql`fabricPurBill`,
      filters: {providerId: sql`providerId`, flag: sql`flag`},
      ranges: {purTime: sql`purTime`, billTime: sql`billTime`},
      search: [sql`billNo`, idOf('provider')`providerId`],
      group: sql`providerId`,
      order: sql`providerId`,
      orderBy: ['num'],
      sum: ['num', 'money'],
    })
  const all = ask({pageNo: 1, pageSize: 1})
  // Only one row fits the page, but total and sum cover both suppliers: 3.5 + 4 = 7.5, which at
  // 0.5 makes 3.75.
  expect(all).toEqual({
    rows: [{providerId: providers[0], count: 2, num: 3.5, money: 1.75, qzCaption: {providerId: '供应商0'}}],
    total: 2,
    sum: {num: 7.5, money: 3.75},
  })
  const first = (query: object) => ask({pageNo: 1, pageSize: 1, ...query}).rows[0]?.num
  // money is a column but isn't offered in orderBy, so the report falls back to the order by
  // providerId, as it does for the last one.
  expect([first({orderBy: 'num desc'}), first({orderBy: 'money'}), first({orderBy: 'num;drop table stock'})]).toEqual([
    4, 3.5, 3.5,
  ])

  const nums = (query: object) => ask(query).rows.map(row => row.num)
  expect(nums({pageSize: 0})).toEqual([3.5, 4])
  expect(nums({pageNo: 0})).toEqual([3.5, 4])
  expect(nums({pageNo: 2, pageSize: 0})).toEqual([])
  expect(nums({providerId: providers[1]})).toEqual([4])
  // A providerId of 0 filters nothing, while a flag of 0 is a real value and finds no bill.
  expect(nums({providerId: 0, flags: '1,-1'})).toEqual([3.5, 4])
  expect(nums({providerId: 0, flag: 0})).toEqual([])
  expect(nums({searchToken: '供应商1'})).toEqual([4])
  // What matches nothing answers sums all the same: the app shows them.
  expect(ask({flag: '-1'})).toEqual({rows: [], total: 0, sum: {num: 0, money: 0}})
  // The bounds cut the single bills before they are summed: from 03-15 on, the first supplier
  // counts 2, not 3.5. A bare day as upper bound includes that day.
  for (const field of ['purTime', 'billTime'])
    for (const [from, to, found] of [
      ['2026-03-01', '2026-03-15', [3.5]],
      ['2026-03-01 00:00:00', '2026-03-15 23:59:59', [3.5]],
      ['2026-03-15 00:00:00', '2026-03-31', [2, 4]],
      ['2026-03-31', '2026-03-31', [4]],
    ] as const)
      expect([field, from, ...nums({[`${field}Gte`]: from, [`${field}Lte`]: to})]).toEqual([field, from, ...found])
})

test('a list finds bills by everything that its suppliers are found by, and by their days', () => {
  const {books, ask, providers, bills} = purchases()
  // The phone stands with the supplier, not in the bill, and still finds it.
  books.save('provider', {mainBean: {id: providers[1], name: '供应商1', typeId: 1, phone: '13912345678'}})
  const found = (query: object) => ask('fabric-pur-bill-list', query).rows.map((row: {id: number}) => row.id)
  expect(found({searchToken: '1391234'})).toEqual([bills[2]])
  expect(found({purTimeGte: '2026-03-01 00:00:00', purTimeLte: '2026-03-15 23:59:59'})).toEqual([bills[1], bills[0]])
  expect(found({purTimeGte: '2026-03-31', purTimeLte: '2026-03-31'})).toEqual([bills[2]])
})
