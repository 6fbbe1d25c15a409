import {mkdtempSync, rmSync} from 'node:fs'
import {tmpdir} from 'node:os'
import {createApi} from '../server/api'
import {startServer} from '../server/main'
import {operations} from '../server/ops'
import {serverOf, startSession} from '../server/sessions'
import {Books} from '../server/store/books'
import {type Row, sql} from '../server/store/db'

const billCount = 100_000
const clients = 50
const seconds = 3

const data = mkdtempSync(`${tmpdir()}/bench-`)
const {url, house, close} = await startServer({data})
const {db} = house
const owner = db.get(sql`select id, factoryId from staff`) as {id: number; factoryId: number}
const sessionId = startSession(db, owner)
const answer = createApi(house, operations)
const books = new Books(house, serverOf(owner.factoryId, owner.id))

const providers = Array.from(
  {length: 50},
  (_, i) => books.save('provider', {mainBean: {name: `供应商${i}`, typeId: 1}}).id,
)
const fabrics = Array.from(
  {length: 50},
  (_, i) => books.save('fabric', {mainBean: {code: `F${i}`, name: `面料${i}`}}).id,
)
const invId = books.save('inventory', {mainBean: {name: '面料仓', typeId: 1}}).id

/** Fifty lines of a purchase, as the app sends them. */
const purchase = (i: number) => ({
  mainBean: {providerId: providers[i % 50], invId, remark: '加急', hashKey: `bench${i}`},
  details: fabrics.map(fabricId => ({fabricId, num: '12.5', price: '18.4', batchNo: 'A1'})),
})

function fillWithBills() {
  const first = answer({apiKey: 'qz-fact-erp-fabric-pur-bill-saveBill', sessionId, jsonParam: purchase(0)}).data.id
  const columns = db
    .all(sql`select name from pragma_table_info('fabricPurBill')`)
    .map(column => column.name)
    .filter(name => !['id', 'billNo', 'billTime', 'providerId'].includes(name))
    .join(', ')
  db.exec(`
    with recursive counter(i) as (select 1 union all select i + 1 from counter where i < ${billCount})
    insert into fabricPurBill(id, billNo, billTime, providerId, ${columns})
      select 1000000 + i, 'MR' || i, datetime('2026-01-01', '+' || (i * 5) || ' minutes'), ${providers[0]} + i % 50, ${columns}
      from counter, fabricPurBill where id = ${first};
    update last_id set id = 2000000; analyze`)
}

/** The middle of many runs, in milliseconds; the candidates take turns, so that both meet the same weather. */
function medians(runs: number, ...works: (() => void)[]): number[] {
  const times = works.map((): number[] => [])
  for (let run = 0; run < runs; run++)
    works.forEach((work, i) => {
      const start = performance.now()
      work()
      times[i]?.push(performance.now() - start)
    })
  return times.map(list => list.sort((a, b) => a - b)[list.length >> 1] ?? 0)
}

const shown = (ms = 0) => `${ms.toFixed(2)} ms`

function compareLists() {
  const query = {apiKey: 'qz-fact-erp-fabric-pur-bill-list', sessionId, pageNo: 1, pageSize: 20, wrapper: true}
  const bare = () => {
    const rows = db.all(sql`select bill.*, (select name from provider where id = providerId) providerName,
      (select name from inventory where id = invId) invName, (select name from staff where id = bill.createdBy) createdName
      from fabricPurBill bill where factoryId = ${owner.factoryId} order by billTime desc, id desc limit 20`)
    const total = db.get(sql`select count(*) n from fabricPurBill where factoryId = ${owner.factoryId}`)
    return JSON.stringify({rows, total})
  }
  const [ours = 0, sqlite = 1] = medians(300, () => JSON.stringify(answer(query)), bare)
  console.log(
    `20 of ${billCount} bills: ${shown(ours)}; bare SQLite ${shown(sqlite)}; ratio ${(ours / sqlite).toFixed(2)}`,
  )
  if (ours / sqlite > 1.2) process.exitCode = 1
}

function measureSaves() {
  let i = 1
  const save = () =>
    answer({apiKey: 'qz-fact-erp-fabric-pur-bill-saveBill', sessionId, jsonParam: purchase(i++)}).code === 0
  console.log(`a save of 50 lines with all it books: ${shown(medians(200, save)[0])}`)
}

async function crowd() {
  const headers = {'content-type': 'application/json'}
  const post = async (fields: Row) =>
    (await fetch(`${url}/api.do`, {method: 'POST', headers, body: JSON.stringify({sessionId, ...fields})})).json()
  const end = performance.now() + seconds * 1000
  let [reads, writes, errors] = [0, 0, 0]
  const client = async (_: unknown, number: number) => {
    for (let i = 0; performance.now() < end; i++) {
      const isWrite = i % 5 === 0
      const answer = isWrite
        ? await post({apiKey: 'qz-fact-erp-fabric-pur-bill-saveBill', jsonParam: purchase(1e6 + number * 1e5 + i)})
        : await post({apiKey: 'qz-fact-erp-fabric-pur-bill-list', pageNo: 1 + (i % 9), pageSize: 20, wrapper: true})
      if (answer.code !== 0) errors++
      else if (isWrite) writes++
      else reads++
    }
  }
  await Promise.all(Array.from({length: clients}, client))
  const speed = Math.round((reads + writes) / seconds)
  console.log(
    `${clients} clients: ${speed} requests a second, ${reads} lists, ${writes} saves of 50 lines, ${errors} errors`,
  )
  if (errors) process.exitCode = 1
}

fillWithBills()
compareLists()
measureSaves()
await crowd()
await close()
rmSync(data, {recursive: true})
