import {permissionMap} from '@/core/permissionMap'
import {bundleState, handling} from '../../fixed/states'
import {recountBundle} from '../../kinds/cutting/bundle'
import {voided} from '../../kinds/cutting/bundleLog'
import {planFor} from '../../kinds/produce/planState'
import {type Booked, planOf} from '../../ledger/flow'
import {openTo, type Process, showBundles, stillOutside} from '../../ledger/waitingBundles'
import type {Operations} from '../../request/operation'
import type {Books} from '../../store/books'
import {sql} from '../../store/db'
import type {RecordOf} from '../../store/kind'
import {fromInt, sum} from '../../store/num'
import {Refusal, withEach} from '../../store/refusal'
import type {Sent} from '../../store/sent'
import {now, today} from '../../time'

const {pack, cutSheet} = permissionMap.workbench.selfProduce

type Bundle = RecordOf<'bundle'>

/** One that is still worked on. */
export function findBundle(books: Books, id: number): Bundle {
  const bundle = books.find('bundle', id)
  if (bundle.flag < 0) throw new Refusal(`包${bundle.packageNo}已作废，请取下菲票`)
  planFor(books, bundle.producePlanId ?? 0, 'bundle')
  return bundle
}

const cellOf = ({producePlanId, spec1Id, spec2Id}: Bundle) => [producePlanId, spec1Id, spec2Id].join()

/** Reads each colour and size that a request has to do with once: what it does itself is added to that. */
export function plansOnce({db}: Books) {
  const plans = new Map<string, Booked>()
  return (bundle: Bundle): Booked => {
    const plan = plans.get(cellOf(bundle)) ?? planOf(db, bundle.producePlanId ?? 0, bundle)
    plans.set(cellOf(bundle), plan)
    return plan
  }
}

/**
 * Two plans both have a bundle 1-1: where both are meant, a refusal says of which plan and style it speaks. The app sets
 * those aside that are refused. Where lists show them is told once for each colour and size.
 */
export function withBundles<T>(books: Books, items: T[], idOf: (item: T) => number, work: (item: T) => void) {
  const bundles = books.referred(
    'bundle',
    items.map(item => ({id: idOf(item)})),
    'id',
  )
  const isAlone = ({id, packageNo}: Bundle) =>
    ![...bundles.values()].some(other => other.id !== id && other.packageNo === packageNo)
  withEach(items, item => {
    try {
      work(item)
    } catch (error) {
      const bundle = bundles.get(idOf(item))
      if (!(error instanceof Refusal) || !bundle) throw error
      const data = {refused: {[bundle.id]: error.message}}
      if (isAlone(bundle)) throw new Refusal(error.message, error.msgId, data)
      const {label} = books.find('style', bundle.productId ?? 0)
      const {billNo} = books.find('producePlan', bundle.producePlanId ?? 0)
      throw new Refusal(`${label} ${billNo}：${error.message}`, error.msgId, data)
    }
  })
  for (const [bundle] of Map.groupBy(bundles.values(), cellOf).values())
    if (bundle) showBundles(books.db, bundle.producePlanId ?? 0, bundle)
}

const holderOf = (books: Books, {workerId}: Bundle) => books.find('staff', workerId ?? 0).label

/** A bundle that nobody has. Whoever holds its ticket is told why it isn't free. */
function findWaiting(books: Books, id: number): Bundle {
  const bundle = findBundle(books, id)
  const {packageNo, produceFlag} = bundle
  if (produceFlag === bundleState.done) throw new Refusal(`包${packageNo}已完成全部工序`)
  if (produceFlag === bundleState.handedOut)
    throw new Refusal(`包${packageNo}已由${holderOf(books, bundle)}领走，请先交包，或者转包`)
  return bundle
}

/**
 * A bundle that somebody has, for the process and from the hands (`workerId`) in which it was seen: another phone may
 * have taken it back since, and what is done next is another's work.
 */
function findHandedOut(books: Books, sent: Sent, seenWorker: string): Bundle {
  const bundle = findBundle(books, sent.id('packageId'))
  const {packageNo, produceFlag, currentProcessId, workerId} = bundle
  if (produceFlag !== bundleState.handedOut)
    throw new Refusal(
      books.where('bundleLog', {bundleId: bundle.id, flag: 1}).length
        ? `包${packageNo}已经交包`
        : `包${packageNo}还没有分给工人，请先扫码分包`,
    )
  const isSeen = (field: string, id: number | null) => !sent.has(field) || sent.id(field) === id
  const holder = holderOf(books, bundle)
  if (!isSeen('processId', currentProcessId)) {
    const process = books.find('process', currentProcessId ?? 0).name
    throw new Refusal(`包${packageNo}已经交包，现在由${holder}做${process}，请重新扫码`)
  }
  if (!isSeen(seenWorker, workerId)) throw new Refusal(`包${packageNo}已经转给${holder}，请核对后重新操作`)
  return bundle
}

/** Answers the step of its track. */
function change(books: Books, bundle: Bundle, did: number, changes: Partial<Bundle>) {
  const {id, currentProcessId: processId} = bundle
  const {workerId, handInTime, qualityNum = 0, defectNum = 0} = changes
  const counted = did === handling.back ? {qualityNum, defectNum} : {}
  const at = handInTime || now()
  const step = books.enter('bundleLog', {mainBean: {bundleId: id, did, processId, workerId, at, ...counted}})
  books.change('bundle', id, changes)
  return step
}

/**
 * All of them to one worker, for one process. `anyway`: who has them in his hands knows better than the bills where their
 * pieces are.
 */
export function handOut(sent: Sent, books: Books) {
  const [ids, workerId, processId] = [sent.ids('packageIds'), sent.id('workerId'), sent.id('processId')]
  if (!ids.length) throw new Refusal('请先扫描需要分包的菲票!')
  if (!workerId) throw new Refusal('请选择需要分配给的工人!')
  const planAt = plansOnce(books)
  withBundles(books, ids, Number, id => {
    const bundle = findWaiting(books, id)
    if (!bundle.currentProcessId) throw new Refusal('这个生产计划没有工序，不能分包')
    const plan = planAt(bundle)
    const {open, ahead} = openTo(books.db, bundle, plan)
    const allowed = sent.is('anyway') ? ahead : open
    const isAllowed = allowed.some(process => process.id === processId)
    if (!isAllowed && !open.length) throw new Refusal(`包${bundle.packageNo}${whereOf(books, bundle, ahead)}`)
    if (!isAllowed)
      throw new Refusal(`包${bundle.packageNo}现在的工序是${open.map(({name}) => name).join('或')}，请重新扫码`)
    const at = {currentProcessId: processId}
    const begun = {produceFlag: bundleState.handedOut, workerId, takenTime: now(), handInTime: ''}
    change(books, {...bundle, ...at}, handling.out, {...at, ...begun})
    plan.handle({...bundle, did: handling.out, processId, begun: bundle.num - bundle.defectNum})
  })
}

/** Why nobody here can be given a bundle, by the bills. */
function whereOf(books: Books, bundle: Bundle, ahead: Process[]) {
  const outside = stillOutside(books.db, bundle, ahead)
  const places = outside.map(({name, processName, num}) => `${name}（${processName}${fromInt(num, 4)}件）`)
  return places.length ? `的裁片还在外面：${places.join('、')}` : '剩下的工序都已完成'
}

function handOver(sent: Sent, books: Books) {
  const [bundle, workerId] = [findHandedOut(books, sent, 'fromWorkerId'), sent.id('workerId')]
  if (!workerId) throw new Refusal('请选择工人')
  if (bundle.workerId === workerId) throw new Refusal(`包${bundle.packageNo}已经在这位工人手里`)
  change(books, bundle, handling.over, {workerId, takenTime: now()})
}

/** Where a bundle goes once its process is done: to the plan's next one, or nowhere. */
export function nextOf(books: Books, {producePlanId, currentProcessId}: Bundle): Partial<Bundle> {
  const processes = books.lines('producePlan', 'processes', producePlanId ?? 0).map(line => line.processId)
  const next = processes[processes.indexOf(currentProcessId) + 1]
  return next ? {produceFlag: bundleState.waiting, currentProcessId: next} : {produceFlag: bundleState.done}
}

/**
 * A hand-in that is put right stays in its month, and at the price of its day: handed in again for the same process on the day
 * on which it was made void, a bundle keeps its time.
 */
const handInTimeOf = ({db}: Books, {id, currentProcessId}: Bundle): string =>
  db.get(sql`select back.at from bundleLog back join bundleLog undone using (bundleId, processId)
    where bundleId = ${id} and processId = ${currentProcessId} and back.did = ${handling.back} and back.flag < 0
      and undone.did = ${voided(handling.back)} and substr(undone.at, 1, 10) = ${today()}
    order by back.id desc limit 1`)?.at ?? now()

/** The worker is paid for the good pieces. What was defective before stays so, unless somebody has counted anew. */
export function takeBack(sent: Sent, books: Books) {
  const lines = sent.list('jsonParam')
  if (!lines.length) throw new Refusal('请先扫描需要交包的菲票!')
  if (new Set(lines.map(line => line.id('packageId'))).size < lines.length)
    throw new Refusal('有菲票重复，请删除后重试')
  withBundles(
    books,
    lines,
    line => line.id('packageId'),
    line => {
      const bundle = findHandedOut(books, line, 'workerId')
      const qualityNum = line.int('qualityNum') * 10_000
      const defectNum = line.has('defectNum') ? line.int('defectNum') * 10_000 : bundle.defectNum
      const flaws = bundle.defectNum ? `，其中次品${fromInt(bundle.defectNum, 4)}件` : ''
      if (qualityNum < 0 || defectNum < 0 || sum([qualityNum, defectNum]) !== bundle.num)
        throw new Refusal(`包${bundle.packageNo}有${fromInt(bundle.num, 4)}件${flaws}，请核对合格品和次品的数量`)
      const {workerId, productId, currentProcessId: processId} = bundle
      const at = handInTimeOf(books, bundle)
      // By then he had it.
      const takenTime = bundle.takenTime && bundle.takenTime > at ? at : bundle.takenTime
      const handedIn = {workerId, qualityNum, defectNum, takenTime, handInTime: at, ...nextOf(books, bundle)}
      const {id: stepId} = change(books, bundle, handling.back, handedIn)
      books.enter('wageLine', {mainBean: {at, workerId, productId, processId, num: qualityNum, stepId}})
    },
  )
}

export const handlingOperations = {
  'qz-fact-erp-produce-plan-changeWorker': {right: pack.transfer, run: handOver},
  'qz-fact-erp-produce-cropping-record-changeDetailNum': {
    right: [pack.edit, cutSheet.add],
    run(sent, books) {
      const [id, num] = [sent.id('id'), sent.text('num')]
      const newest = fromInt(books.find('bundle', id).num, 4)
      if (sent.has('seen') && sent.int('seen') !== newest && Number(num) !== newest)
        throw new Refusal(`别人刚刚把这一包的数量改为${newest}，请核对后再保存`, 'stale', {newest})
      recountBundle(books, id, num)
      return {newest: Number(num)}
    },
  },
} satisfies Operations
