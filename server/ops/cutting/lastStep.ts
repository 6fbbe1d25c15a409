/*
 * Shows the last valid step of each bundle and takes such steps back. A bundle's state isn't kept
 * from before a step, so undoing one works it out again from the steps that remain in `bundleLog`.
 * Only the newest valid step can be undone, and a hand-in only while its pieces haven't gone on.
 * The plan's figures are shared by all steps of a request and kept up to date between them.
 */
import {permissionMap} from '@/core/permissionMap'
import {bundleState, handling} from '../../fixed/states'
import {bundleLog, voided} from '../../kinds/cutting/bundleLog'
import type {CellFlow} from '../../ledger/flow'
import {lastStockIn} from '../../ledger/stockedIn'
import {follow} from '../../ledger/waitingBundles'
import type {Operations} from '../../request/operation'
import type {Books} from '../../store/books'
import {telling} from '../../store/captions'
import {anyOf, type Db, type Row, sql} from '../../store/db'
import type {RecordOf} from '../../store/kind'
import {fromInt} from '../../store/num'
import {Refusal} from '../../store/refusal'
import {now} from '../../time'
import {findBundle, nextOf, plansOnce, withBundles} from './handling'

type Bundle = RecordOf<'bundle'>
type Step = RecordOf<'bundleLog'>

const {pack, packScan, packReturn} = permissionMap.workbench.selfProduce

/** Whoever may do a step may take it back. */
const rights = {[handling.out]: packScan, [handling.over]: pack.transfer, [handling.back]: packReturn}

/** What became of each of these bundles last, so that it can be made void. */
export function addLastSteps<R extends Row>(bundles: R[], books: Books) {
  // Undone steps and the entries that undid them have a negative flag, so the highest id left is
  // the step that counts now.
  const ids = books.db.all(sql`select max(id) id from bundleLog
    where bundleId ${anyOf(bundles.map(({id}) => id))} and flag > 0 group by bundleId`)
  const steps = new Map([...books.referred('bundleLog', ids, 'id').values()].map(step => [step.bundleId, step]))
  const [workers, processes] = [
    books.referred('staff', [...steps.values()], 'workerId'),
    books.referred('process', [...steps.values()], 'processId'),
  ]
  const told = ({id, ver, did, at, workerId, processId, qualityNum, defectNum}: Step) => ({
    ...{id, ver, did, at, opName: bundleLog.fields.did.names?.[did] ?? ''},
    staffName: workers.get(workerId)?.label,
    processName: processes.get(processId ?? 0)?.name,
    ...(did === handling.back && {qualityNum: fromInt(qualityNum ?? 0, 4), defectNum: fromInt(defectNum ?? 0, 4)}),
  })
  // A bundle without a valid step gets an undefined `lastStep`.
  return telling(bundles, ({id}) => {
    const step = steps.get(id)
    return {lastStep: step && told(step)}
  })
}

/** Where a bundle is after these steps, which is what it was before a later one. */
function stateAfter(books: Books, bundle: Bundle, steps: Step[]): Partial<Bundle> {
  // `steps` runs from oldest to newest. After out at 8:00 and over at 9:00, the bundle is handed
  // out to the second worker, taken at 9:00.
  const last = steps.at(-1)
  // Counts outlast a later hand-out: undoing the one for process 6 still leaves the good and
  // defective pieces counted at process 5.
  const handedIn = steps.findLast(({did}) => did === handling.back)
  const counted = {qualityNum: handedIn?.qualityNum ?? 0, defectNum: handedIn?.defectNum ?? 0}
  if (!last) {
    const [first] = books.lines('producePlan', 'processes', bundle.producePlanId ?? 0)
    const free = {workerId: null, takenTime: '', handInTime: ''}
    return {produceFlag: bundleState.waiting, currentProcessId: first?.processId ?? null, ...free, ...counted}
  }
  const taken = steps.findLast(({did}) => did !== handling.back)
  const at = {currentProcessId: last.processId, workerId: last.workerId, takenTime: taken?.at ?? '', ...counted}
  if (last !== handedIn) return {...at, produceFlag: bundleState.handedOut, handInTime: ''}
  // `nextOf` must start from the process of that last hand-in, not from where the bundle stands
  // now. Its `currentProcessId` then overrides the one in `at`; after the last process there is
  // none, and the old one stays.
  return {...at, handInTime: last.at, ...nextOf(books, {...bundle, ...at})}
}

/**
 * Its pieces have gone on since: into stock, or to the next process in which any of them were. That one may lack less than
 * half a bundle: then others were meant.
 */
function refuseGoneOn({db}: Books, bundle: Bundle, {processId}: Step, [before, now]: [CellFlow, CellFlow]) {
  const {producePlanId, packageNo} = bundle
  const planId = producePlanId ?? 0
  // Only a shortage that this undoing made or deepened counts: room going from 0 to -30 does,
  // staying at -30 doesn't.
  const stockIn = now.room < Math.min(before.room, 0) && lastStockIn(db, planId, bundle)
  if (stockIn) throw new Refusal(`包${packageNo}的成衣已经入库，请先作废生产入库单${stockIn}`, 'referred')
  const place = now.works.findIndex(work => work.processId === processId)
  const next = now.works.findIndex((work, i) => i > place && work.into > 0)
  const {waiting = 0, processId: nextId = 0, processName} = now.works[next] ?? {}
  // Passes unless fewer are waiting than before and the lack is at least half of the good pieces.
  // With 100 good ones, -40 passes (-80 > -100), while -50 and -60 are refused. Without a later
  // process that has pieces, both sides of the first test are 0, which passes too.
  if (waiting >= (before.works[next]?.waiting ?? 0) || 2 * waiting > bundle.defectNum - bundle.num) return
  const out = lastSent(db, planId, bundle, nextId)
  const first = out ? `已经外发，请先作废委外加工单${out}` : `已经在做${processName}，请先作废那道工序的领包`
  throw new Refusal(`包${packageNo}的裁片${first}`, 'referred')
}

const lastSent = (db: Db, planId: number, {spec1Id, spec2Id}: Bundle, processId: number): string | undefined =>
  db.get(sql`select billNo from processOutBill bill join processOutBill_details line on billId = bill.id
    where producePlanId = ${planId} and processId = ${processId} and spec1Id = ${spec1Id} and spec2Id = ${spec2Id}
      and bill.flag > 0 order by bill.id desc limit 1`)?.billNo

/** Slips are taken back: each bundle is where it was before, and its track says both. */
export function voidSteps(books: Books, steps: Step[]) {
  // One reader for all steps, so that bundles of the same colour and size see what was undone
  // before them.
  const planAt = plansOnce(books)
  withBundles(
    books,
    steps,
    ({bundleId}) => bundleId,
    step => voidStep(books, step, planAt),
  )
  for (const [planId, ofPlan] of Map.groupBy(steps, step => step.producePlanId ?? 0))
    follow(books.db, planId, {since: Math.min(...ofPlan.map(({id}) => id))})
}

function voidStep(books: Books, step: Step, planAt: ReturnType<typeof plansOnce>) {
  const bundle = findBundle(books, step.bundleId)
  const steps = books.where('bundleLog', {bundleId: bundle.id, flag: 1})
  // `pop` also takes the step off the list, which leaves `stateAfter` just the steps before it. A
  // step that is already void isn't in the list and is refused here.
  if (steps.pop()?.id !== step.id) throw new Refusal(`包${bundle.packageNo}刚刚有人处理过，请刷新后核对`, 'stale')
  const isBack = step.did === handling.back
  const plan = planAt(bundle)
  // Read before `plan.handle` changes the figures, for the comparison at the end.
  const before = plan.figures(bundle)
  if (isBack) for (const wage of books.where('wageLine', {stepId: step.id})) books.setFlag('wageLine', wage.id, -1)
  const {id: logId} = books.enter('bundleLog', {
    mainBean: {
      bundleId: bundle.id,
      did: voided(step.did),
      processId: step.processId,
      workerId: step.workerId,
      at: now(),
    },
  })
  // With both set to -1, the step before becomes the newest valid one. `handInTimeOf` looks for
  // such a pair when the bundle is handed in again.
  for (const id of [step.id, logId]) books.setFlag('bundleLog', id, -1)
  books.change('bundle', bundle.id, stateAfter(books, bundle, steps))
  // Handing over changes the worker but no quantities, so there is nothing to subtract.
  if (step.did !== handling.over) plan.handle(step, -1)
  if (isBack) refuseGoneOn(books, bundle, step, [before, plan.figures(bundle)])
}

export const lastStepOperations = {
  'qz-fact-erp-produce-plan-voidPackageStep': {
    // Goes by the stored step, not by what the request says of it; a kind without an entry in
    // `rights` needs `packReturn`.
    right: (sent, books) => rights[books.find('bundleLog', sent.id('id')).did] ?? packReturn,
    run: (sent, books) => voidSteps(books, [books.find('bundleLog', sent.id('id'))]),
  },
} satisfies Operations
