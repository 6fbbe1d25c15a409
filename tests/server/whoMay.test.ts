/*
 * Compares the rights that operations ask for with the written tables `whoMay`, `whoEdits` and
 * `whoReads`, using the example data in memory. Operations are sorted into reading and writing by
 * their names alone, through `isRead`, and each test takes one side. The last test backs that
 * sorting up by running the readers on a database that refuses writes. `walk` fills `paths` while
 * the module loads, and `said` needs it to turn the ids of rights into readable text.
 */
import {expect, test, vi} from 'vitest'
import type {ApiKey} from '@/core/api/operations'
import {permissionMap} from '@/core/permissionMap'
import {operations} from '../../server/ops'
import type {Who} from '../../server/people/sessions'
import {perform} from '../../server/request/api'
import {anyFunction, type Right, type SignedIn} from '../../server/request/operation'
import {seed} from '../../server/seed'
import {Books} from '../../server/store/books'
import {name, type Row, sql} from '../../server/store/db'
import type {Table} from '../../server/store/kind'
import {Refusal} from '../../server/store/refusal'
import {Sent} from '../../server/store/sent'
import {allTables} from '../../server/store/tables'
import {testFactory} from './factory'
import {openToAll, whoEdits, whoMay} from './whoMay'
import {whoReads} from './whoReads'

/** By their names. Whatever isn't among them may write, and stands in the table of `whoMay.ts`. */
const reads = [
  /(^|-)(list|get|find|summary|sum|report|calc|prepare|parse)[^-]*$/,
  /(List|Detail|Details|Sum|Count|Changed|tree|codes|log|invoice|staffSalary|byStaff|RealTime|InoutFlow|Attrition\w*)$/,
  /Detail\w*By\w+$|SummaryByDate$|(Num|Diff\w*)By\w+$|-report-|-statistic|Statistics/,
]

// An invitation is made when it is first asked for.
const isRead = (key: string) => !key.includes('Share') && reads.some(pattern => pattern.test(key))

const paths = new Map<string, string>()
/**
 * Goes down the permission tree and notes under each id the keys that led to it: `{a: {b: {id:
 * 7}}}` below the area `x` gives '7' → 'x.a.b'. An entry with an id is searched further, since it
 * may hold others.
 */
function walk(entry: unknown, path: string[]) {
  if (typeof entry !== 'object' || !entry) return
  if ('id' in entry) paths.set(String(entry.id), path.join('.'))
  for (const [key, below] of Object.entries(entry)) walk(below, [...path, key])
}
// What stands under `workbench` is named without its area.
for (const area of Object.entries(permissionMap)) walk(area[1], area[0] === 'workbench' ? [] : [area[0]])

/**
 * Sorted, so that the order in which an operation lists its rights doesn't matter. An id that
 * isn't in the tree stands for itself.
 */
const said = (rights: Right | Right[]) =>
  [rights]
    .flat()
    .map(({id}) => paths.get(id) ?? id)
    .sort()
    .join(' ')

test('whoever writes needs the rights of the table, for each record of the example', () => {
  const {db, books} = testFactory(':memory:', seed)
  const ids = allTables().flatMap(({table}) =>
    db.all(sql`select id from ${name(table)} order by id limit 150`).map(row => row.id as number),
  )
  // A right may depend on the record sent, so the function is tried with ids from each table,
  // whatever kind of record it expects. The id stands in several places, as operations look for it
  // in different ones. What comes back is each distinct answer once.
  const needed = (right: (sent: Sent, books: Books) => Right | Right[]) => {
    const found = new Set<string>()
    for (const id of [0, ...ids]) {
      const record = {id, typeId: '601'}
      const sent = {...record, mainBean: record, product: record, ids: [id]}
      try {
        found.add(said(right(new Sent(sent), books)))
      } catch {
        // A record of another kind.
      }
    }
    return [...found]
  }
  const writing = Object.entries(operations).filter(([key, operation]) => !('open' in operation) && !isRead(key))
  const wrong = writing.flatMap(([key, operation]) => {
    const {right} = operation as {right: any}
    const short = key.replace('qz-fact-erp-', '')
    // An operation in neither table gets an empty list, so a new writing operation fails here
    // until it is entered.
    const known = short in openToAll ? ['everyone', 'anyFunction'] : (whoMay[short] ?? [])
    const found = typeof right === 'function' ? needed(right) : [said(right)]
    return found.filter(rights => rights && !known.includes(rights)).map(rights => `${short}: ${rights}`)
  })
  expect(wrong).toEqual([])
  const named = [...Object.keys(whoMay), ...Object.keys(openToAll)]
  // The other direction: an entry whose operation is gone, or now counts as reading, fails as
  // well.
  expect(named.filter(short => !writing.some(([key]) => key.endsWith(short)))).toEqual([])
})

/** Places of a request in which a record's id may stand. */
const places = ['beside', 'within', 'both'] as const

/** A record as any operation may be sent it: its header under each name by which one is read, its lines, and theirs. */
function asSent({mainBean, ...lists}: Row, place: (typeof places)[number]) {
  // With 'beside' the id and version stand at the top level but not in the nested headers and
  // lines; 'within' is the reverse. A line's own fields come after the header's, so a line that
  // has an id keeps it.
  const {id, ver, ...content} = mainBean
  const beside = place === 'within' ? content : mainBean
  const within = place === 'beside' ? content : mainBean
  const details = (lists.details ?? []).map((line: Row) => ({...within, ...line, details: lists.details}))
  const headers = {mainBean: within, product: within, producePlan: within, trades: [{mainBean: within, details}]}
  return new Sent({...beside, ...lists, details, ...headers})
}

test('who may only add changes nothing that is there already, whatever operation he sends it to', () => {
  const {db, books, house} = testFactory(':memory:', seed)
  const records = allTables().flatMap(({table}) => {
    const found = db.all(sql`select id from ${name(table)} where flag > 0 order by ver, id desc limit 2`)
    return found.map(({id}) => ({table, id: id as number, full: books.get(table as Table, id)}))
  })
  // The spy only watches: the real `save` still runs.
  const saving = vi.spyOn(Books.prototype, 'save')
  /** Which of the records it has changed. */
  const edited = (key: string, operation: SignedIn, sent: Sent, may: Who['may'] = () => true) => {
    saving.mockClear()
    try {
      db.transaction(() => {
        perform(house, key as ApiKey, operation, sent, {...books.who, may})
        // Thrown even when the operation succeeds, to roll the transaction back, so that each run
        // meets the same records.
        throw new Refusal('')
      })
    } catch (error) {
      if (!(error instanceof Refusal)) throw error
    }
    // `results` runs parallel to `calls`. A save that threw is left out; one that returned counts,
    // even if the operation refused later.
    const calls = saving.mock.calls.filter((_, i) => saving.mock.results[i]?.type === 'return')
    return calls.flatMap(([table, {mainBean}]: any[]) =>
      records.some(record => record.table === table && record.id === Number(mainBean.id)) ? [table as string] : [],
    )
  }
  const found = new Map<string, Set<string>>()
  for (const [key, operation] of Object.entries(operations)) {
    if ('open' in operation || 'wait' in operation || isRead(key)) continue
    for (const {full} of records)
      for (const place of places) {
        const sent = asSent(full, place)
        // A first run with all rights shows whether this shape of request changes anything; only
        // then is each right tried alone.
        if (!edited(key, operation, sent).length) continue
        const {right} = operation
        // Each right is tried with nothing but `anyFunction` beside it. If the record still
        // changes, that right is enough and is noted for the table.
        for (const one of [typeof right === 'function' ? right(sent, books) : right].flat())
          for (const table of edited(key, operation, sent, ({id}) => id === one.id || id === anyFunction.id))
            found.set(table, (found.get(table) ?? new Set()).add(said(one)))
      }
  }
  const rights = [...found].map(([table, rights]) => [table, [...rights].sort().join(' ')])
  expect(Object.fromEntries(rights)).toEqual(whoEdits)
})

test('whoever reads needs the rights of the table', () => {
  const found = Object.entries(operations).flatMap(([key, operation]) => {
    // Rights that are worked out per request aren't compared here.
    if ('open' in operation || !isRead(key) || typeof operation.right === 'function') return []
    const rights = said(operation.right)
    return /^(anyFunction|everyone)$/.test(rights) ? [] : [`${key.replace('qz-fact-erp-', '')}: ${rights}`]
  })
  const known = Object.entries(whoReads).flatMap(([rights, keys]) => keys.map(key => `${key}: ${rights}`))
  expect(found.sort()).toEqual(known.sort())
})

test('what reads by its name writes nothing', () => {
  const {db, books, house} = testFactory(':memory:', seed)
  const tables = [
    'producePlan',
    'style',
    'fabric',
    'fabricPurOrder',
    'processOutBill',
    'cuttingRecord',
    'client',
  ] as const
  const ids = tables.map(table => books.where(table, {})[0]?.id)
  // Set after the example is in place. From here on SQLite answers any write with an error that
  // says 'readonly'.
  db.exec('pragma query_only = 1')
  const writing = Object.entries(operations).filter(([key, operation]) => {
    if ('open' in operation || 'wait' in operation || !isRead(key)) return false
    return ids.some(id => {
      // One id under many names, so that an operation finds a record whichever field it reads.
      const record = {id, producePlanId: id, productId: id, billId: id, traderId: id, clientId: id, wrapper: true}
      const sent = {...record, ids: [id], mainBean: record, details: [record], data: [record]}
      try {
        perform(house, key as ApiKey, operation, new Sent(sent), books.who)
      } catch (error) {
        if (String(error).includes('readonly')) return true
        // Refusals are expected, as most ids don't suit the operation. Any other error fails the
        // test.
        if (!(error instanceof Refusal)) throw error
      }
      return false
    })
  })
  expect(writing.map(([key]) => key)).toEqual([])
})
