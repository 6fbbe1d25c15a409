/*
 * Adds work to plans that exist already: outsourcing bills with what came back, and bundles with
 * their log and wages. One of each is saved for the given plan and then copied in a single
 * transaction, but in two rounds with counters of different length. The copies are spread over the
 * plans that follow the given one, so those must lie 64 ids apart.
 */
import type {Books} from '../server/store/books'
import {copier, countTo} from './fill'

export const workCount = 50_000
export const bundleCount = 200_000
/** More than the ids of an outsourcing bill with what came back of it, and of a bundle with its track. */
const stride = 64
/** The ids of plans, one after another. */
const planStride = 64

/** A year in which half of the plans were worked on outside, and of the bundles that went through the workers' hands. */
export function fillWork(books: Books, producePlanId: number) {
  const {db} = books
  const factories = Array.from(
    {length: 20},
    (_, i) => books.save('processingFactory', {mainBean: {name: `加工厂${i}`, typeId: 1}}).id,
  )
  const workers = Array.from(
    {length: 100},
    (_, i) => books.save('staff', {mainBean: {name: `工人${i}`, staffType: 2}}).id,
  )
  // The ledger's ten-thousandths become pieces again, as the bills are entered in: 500,000 is 50.
  const cells = books.db.all({
    text: `select spec1 spec1Id, spec2 spec2Id, num / 10000 num from progress where forBill = ? and step = 'ordered'`,
    values: [producePlanId],
  })
  const [first] = books.lines('producePlan', 'processes', producePlanId)
  const processId = first?.processId
  const mainBean = {producePlanId, processId, processVuzavadId: factories[0], price: 2}
  const out = books.save('processOutBill', {mainBean, details: cells}).id
  const back = books.save('processReceiveBill', {mainBean, details: cells.map(cell => ({...cell, qualityFlag: 1}))}).id

  const record = books.save('cuttingRecord', {
    mainBean: {relBillId: producePlanId},
    preDetails: [{...cells[0], num: 20, packageCount: 1}],
  }).id
  // Saving the cutting record is expected to make the bundle, so it is looked up by its record.
  const bundle = books.where('bundle', {recordId: record})[0]?.id ?? 0
  const {productId} = books.find('producePlan', producePlanId)
  const work = {workerId: workers[0], processId, at: '2027-01-01'}
  const log = books.save('bundleLog', {mainBean: {...work, bundleId: bundle, did: 3, qualityNum: 20}}).id
  const wage = books.save('wageLine', {mainBean: {...work, productId, num: 20}}).id

  // A whole stride, since more is entered here than in the other fillers. Everything from the
  // first bill to the wage line must fit into it, or copies would share ids.
  const last = out + stride
  const copied = (column: string) =>
    `iif(t.${column} between ${out} and ${last}, t.${column} + i * ${stride}, t.${column})`
  const other = (column: string, ids: number[]) =>
    `iif(t.${column} = ${ids[0]}, ${ids[0]} + i % ${ids.length} * ${(ids[1] ?? 0) - (ids[0] ?? 0)}, t.${column})`
  // Spreads any count over the 525,600 minutes of 365 days. It multiplies before it divides
  // because SQLite divides whole numbers without a remainder: 525600 / 200000 alone would be 2
  // minutes instead of 2.6.
  const copyOf = (count: number) => {
    const moment = `datetime('now', '+8 hours', '-' || ((${count} - i) * 525600 / ${count}) || ' minutes')`
    // Copies wrap around after 100,000 plans: copy 100,001 belongs to the same plan as copy 1.
    return copier(db, {
      ...Object.fromEntries(['id', 'billId', 'recordId', 'bundleId'].map(it => [it, copied(it)])),
      ...Object.fromEntries(['billTime', 'createdDate', 'updatedDate', 'time', 'at'].map(it => [it, moment])),
      producePlanId: `t.producePlanId + i % 100000 * ${planStride}`,
      processVuzavadId: other('processVuzavadId', factories),
      workerId: other('workerId', workers),
      billNo: `t.billNo || '-' || i`,
    })
  }
  db.transaction(() => {
    db.exec(countTo(workCount))
    const copy = copyOf(workCount)
    copy('processOutBill', `id = ${out}`, {receiptFlag: `iif(i < ${workCount - 500}, 2, 0)`})
    copy('processOutBill_details', `billId = ${out}`)
    copy('processReceiveBill', `id = ${back}`)
    copy('processReceiveBill_details', `billId = ${back}`)
    copy('bill', `id in (${out}, ${back})`)
    // A copy is made for every number in the counter, so the bundles need a longer one under the
    // same name.
    db.exec('drop table counter')
    db.exec(countTo(bundleCount))
    const more = copyOf(bundleCount)
    more('bundle', `id = ${bundle}`)
    more('bundleLog', `id = ${log}`)
    more('wageLine', `id = ${wage}`, {total: '1200', price: '6000'})
    // Counts with the bundles, the larger number, which covers the ids of the outsourcing bills
    // too.
    db.exec(`update last_id set id = ${last + (bundleCount + 1) * stride}; drop table counter`)
  })
  return {processId, worker: workers[7], bundle}
}
