/*
 * Signs in as the general manager of a second factory and calls the server's operations with ids
 * that belong to the first one. Texts stored for the first factory are gathered beforehand, and an
 * answer that holds one of them counts as a leak. The first factory's rows are read before and
 * after all the calls and must be equal, so an operation that writes across factories fails the
 * test as well.
 */
import {expect, test} from 'vitest'
import {foundFactory} from '../../server/house'
import {operations} from '../../server/ops'
import {Codes} from '../../server/people/codes'
import {seed} from '../../server/seed'
import {type Db, name, type Row, type Sql, sql} from '../../server/store/db'
import {allTables} from '../../server/store/tables'
import {testFactory} from './factory'

/** All that belongs to a factory, by table. */
function belongings(db: Db, factoryId: number) {
  const all = (query: Sql) => db.all(query)
  const own = allTables().map(({table, lists}) => {
    const rows = all(sql`select * from ${name(table)} where factoryId = ${factoryId} order by id`)
    // Lines are found through the bill they hang on. Sorting by id lets the readings before and
    // after be compared row by row.
    const lines = lists.map(list =>
      all(sql`select * from ${name(list.table)} where billId in
        (select id from ${name(table)} where factoryId = ${factoryId}) order by id`),
    )
    return [table, [rows, ...lines]] as const
  })
  const ledgers = ['stock', 'balance', 'progress', 'bill'].map(
    table => [table, all(sql`select * from ${name(table)} where factoryId = ${factoryId}`)] as const,
  )
  return Object.fromEntries([...own, ...ledgers])
}

const textsIn = (value: unknown): string[] =>
  typeof value === 'object' && value ? Object.values(value).flatMap(textsIn) : typeof value === 'string' ? [value] : []

/** The first ends the session; the others answer the same in every factory. */
const alike = [
  ...['logout', 'process-template-list', 'config-param-findProductParams'].map(key => `qz-fact-erp-${key}`),
  'qz-fac-erp-config-param-findProductParams',
]

test('the general manager of another factory sees and changes nothing of this one', () => {
  const {db, house, answer, signIn, owner} = testFactory(':memory:', seed)
  const factoryId = foundFactory(house, '13700000001')
  house.codes = new Codes()
  const sessionId = signIn('13700000001')

  const before = belongings(db, owner.factoryId)
  const common = new Set(textsIn(belongings(db, factoryId)))
  const titles = allTables().map(({kind}) => kind.title)
  // A text counts as a secret if it has two Chinese characters in a row or eight digits in a row.
  // Left out is what the second factory stores too, what starts with 20, and what is part of a
  // table's title, since an answer may rightly hold those.
  const secrets = new Set(
    textsIn(before)
      .filter(text => /[一-龥]{2}|\d{8}/.test(text) && !common.has(text) && !text.startsWith('20'))
      .filter(text => !titles.some(title => title.includes(text))),
  )
  const fields = allTables().flatMap(({own, lists}) => [own, ...lists.map(list => list.columns)].flat())
  const pointers = new Set(fields.flatMap(field => (field.type === 'ref' || field.type === 'ids' ? field.name : [])))
  const others = 'id ids staffId roleId matId matIds matProductId skuIds orderId codeValue orderDemandIds'
  const named = [...others.split(' '), ...pointers]

  const told: string[] = []
  for (const {table} of allTables()) {
    // The first record of each table lends its id; a table with no rows has nothing to try.
    const id = before[table]?.[0]?.[0]?.id
    if (!id) continue
    // The same id goes under each key that might point to a record, so whichever key an operation
    // reads, it meets a stranger's id.
    const ids: Row = Object.fromEntries(named.map(key => [key, id]))
    const record = {...ids, name: '改名', ver: 1, num: 1}
    const sent = {...record, wrapper: true, mainBean: record, product: record, details: [record], data: [record]}
    for (const apiKey of Object.keys(operations).filter(apiKey => !alike.includes(apiKey))) {
      const {data, msg} = answer({apiKey, sessionId, ...sent})
      // Data must equal a secret to count, while a message is searched for secrets inside its
      // sentence.
      const seen = textsIn(data).find(text => secrets.has(text)) ?? [...secrets].find(text => msg.includes(text))
      if (seen) told.push(`${apiKey} by ${table}: ${seen}`)
    }
  }
  expect(told).toEqual([])
  expect(belongings(db, owner.factoryId)).toEqual(before)
})
