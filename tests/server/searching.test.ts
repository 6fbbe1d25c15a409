/*
 * Tries the search of each list on a seeded in-memory database and collects the promised fields by
 * which a row can't be found. For a field it searches for a word, writes that word into a row,
 * searches again and rolls the write back, so each trial starts from the same rows. One failing
 * run names all the missed fields at once.
 */
import {expect, test} from 'vitest'
import {seed} from '../../server/seed'
import {name, type Row, sql} from '../../server/store/db'
import type {Table} from '../../server/store/kind'
import {infoOf} from '../../server/store/tables'
import {testFactory} from './factory'

/** What people look for in each list, as its search field promises; of an id the name behind it. */
const sought: [operation: string, table: Table, fields: string[]][] = [
  ['mat-fabric-list', 'fabric', ['code', 'name', 'yarnCount']],
  ['mat-product-list', 'style', ['code', 'name']],
  ['client-list', 'client', ['name', 'phone']],
  ['staff-list', 'staff', ['name', 'phone']],
  ['inv-move-out-list', 'invMove', ['billNo', 'fromInvId', 'targetInvId', 'recordId', 'remark']],
  ['fabric-pur-order-list', 'fabricPurOrder', ['billNo', 'providerId', 'remark']],
  ['fabric-pur-bill-list', 'fabricPurBill', ['billNo', 'providerId', 'partnerBillNo', 'remark']],
  ['trade-sales-order-findBill', 'salesOrder', ['billNo', 'clientId']],
  ['trade-sales-deliver-findBill', 'salesDeliver', ['billNo', 'clientId']],
  ['produce-plan-findBill', 'producePlan', ['billNo', 'productId', 'clientId']],
]

test('each list finds its rows by what its search field promises', () => {
  const {db, ask, owner} = testFactory(':memory:', seed)
  // No seeded row tried here may match this already, or the look before the write finds it and the
  // field counts as missed.
  const word = '13700137000'
  const missed = sought.flatMap(([operation, table, fields]) =>
    fields
      .filter(field => {
        // A column with a ref holds the id of a row in that other table, so the word goes into
        // that row's name; otherwise it goes into the field itself.
        const {ref} = infoOf(table).own.find(column => column.name === field) ?? {}
        let found: boolean[] = []
        const id = db.get(sql`select id from ${name(table)} where flag > 0 order by id`)?.id
        const isFound = () =>
          ask(operation, {searchToken: word, pageSize: 0}).rows.some((row: Row) => row.id === id) as boolean
        const look = () =>
          db.transaction(() => {
            const before = isFound()
            // Who made the record isn't meant.
            const [other] = ref ? db.all(sql`select id from ${name(ref)} where id <> ${owner.id} order by id desc`) : []
            if (ref) db.run(sql`update ${name(ref)} set name = ${word} where id = ${other?.id}`)
            db.run(sql`update ${name(table)} set ${name(field)} = ${other?.id ?? word} where id = ${id}`)
            found = [before, isFound()]
            // Throwing undoes both updates; found is declared outside, since a transaction that
            // throws returns nothing.
            throw new Error('undone')
          })
        expect(look).toThrow('undone')
        return found.join() !== 'false,true'
      })
      .map(field => `${operation} by ${field}`),
  )
  expect(missed).toEqual([])
})
