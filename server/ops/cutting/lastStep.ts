import {permissionMap} from '@/core/permissionMap'
import {bundleState} from '../../kinds/cutting/bundle'
import {bundleLog, handling, voided} from '../../kinds/cutting/bundleLog'
import {leftFor} from '../../ledger/processProgress'
import {refuseStockedIn} from '../../ledger/stockedIn'
import type {Operations} from '../../request/operation'
import type {Books} from '../../store/books'
import {anyOf, type Row, sql} from '../../store/db'
import type {RecordOf} from '../../store/kind'
import {nameOfAny} from '../../store/names'
import {fromInt} from '../../store/num'
import {Refusal} from '../../store/refusal'
import type {Sent} from '../../store/sent'
import {now} from '../../time'
import {findBundle, nextOf} from './handling'

type Bundle = RecordOf<'bundle'>
type Step = RecordOf<'bundleLog'>

const {pack, packScan, packReturn} = permissionMap.workbench.selfProduce

/** Whoever may do a step may take it back. */
const rights = {[handling.out]: packScan, [handling.over]: pack.transfer, [handling.back]: packReturn}

/** What became of each of these bundles last, so that it can be made void. */
export function addLastSteps(bundles: Row[], books: Books) {
  const ids = books.db.all(sql`select max(id) id from bundleLog
    where bundleId ${anyOf(bundles.map(({id}) => id))} and flag > 0 group by bundleId`)
  const steps = new Map([...books.referred('bundleLog', ids, 'id').values()].map(step => [step.bundleId, step]))
  const [workers, processes] = [
    books.referred('staff', [...steps.values()], 'workerId'),
    books.referred('process', [...steps.values()], 'processId'),
  ]
  for (const bundle of bundles) {
    const step = steps.get(bundle.id)
    if (!step) continue
    const {id, did, at, qualityNum, defectNum} = step
    bundle.lastStep = {
      ...{id, did, at, opName: bundleLog.fields.did.names?.[did]},
      staffName: workers.get(step.workerId)?.name,
      processName: processes.get(step.processId ?? 0)?.name,
      ...(did === handling.back && {qualityNum: fromInt(qualityNum ?? 0, 4), defectNum: fromInt(defectNum ?? 0, 4)}),
    }
  }
}

/** Where a bundle is after these steps, which is what it was before a later one. */
function stateAfter(books: Books, bundle: Bundle, steps: Step[]): Partial<Bundle> {
  const last = steps.at(-1)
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
  return {...at, handInTime: last.at, ...nextOf(books, {...bundle, ...at})}
}

/** What later processes of its plan still have of its colour and size; below 0 where more went out than was there. */
function leftAfter({db}: Books, {producePlanId, spec1Id, spec2Id}: Bundle, processId: number | null) {
  const flow = db.all(sql`select processId from producePlan_processes where billId = ${producePlanId} order by id`)
  const later = flow
    .slice(flow.findIndex(line => line.processId === processId) + 1)
    .map(line => line.processId as number)
  return new Map(
    later.map(id => {
      const cells = leftFor(db, producePlanId ?? 0, id)
      return [id, cells.find(cell => cell.spec1Id === spec1Id && cell.spec2Id === spec2Id)?.num ?? 0]
    }),
  )
}

/** Its pieces have gone on since: outside to a later process, or into stock. */
function refuseGoneOn(books: Books, bundle: Bundle, step: Step, before: Map<number, number>) {
  const {producePlanId, spec1Id: spec1, spec2Id: spec2, num} = bundle
  for (const [processId, left] of leftAfter(books, bundle, step.processId)) {
    if (left >= 0 || left >= (before.get(processId) ?? 0)) continue
    const later =
      books.db.get(sql`select billNo from processOutBill bill join processOutBill_details on billId = bill.id
      where producePlanId = ${producePlanId} and processId = ${processId} and spec1Id = ${spec1} and spec2Id = ${spec2}
        and bill.flag > 0 and bill.id > ${step.id} order by bill.id desc`)
    if (later) throw new Refusal(`包${bundle.packageNo}的裁片已经外发，请先作废委外加工单${later.billNo}`, 'referred')
  }
  const taken = {step: 'received', forBill: producePlanId, part: step.processId, spec1, spec2, num: -num}
  refuseStockedIn(books.db, step.id, [taken], id => nameOfAny(books.db, id))
}

/** The wage that came with a bundle. Of several that are alike any will do: they pay the same man for the same work. */
function takeWageBack(books: Books, {workerId, productId, handInTime}: Bundle, {processId, qualityNum}: Step) {
  const paid = {workerId: workerId ?? 0, productId: productId ?? 0, processId: processId ?? 0, flag: 1}
  const [wage] = books.where('wageLine', {...paid, at: handInTime ?? '', num: qualityNum ?? 0})
  if (!wage) throw new Error(`no wage for the bundle that was handed in at ${handInTime}`)
  books.setFlag('wageLine', wage.id, -1)
}

/** A slip is taken back: the bundle is where it was before, and its track says both. */
function voidStep(sent: Sent, books: Books) {
  const step = books.find('bundleLog', sent.id('id'))
  const bundle = findBundle(books, step.bundleId)
  const steps = books.where('bundleLog', {bundleId: bundle.id, flag: 1})
  if (steps.pop()?.id !== step.id) throw new Refusal(`包${bundle.packageNo}刚刚有人处理过，请刷新后核对`, 'stale')
  const isBack = step.did === handling.back
  const before = isBack ? leftAfter(books, bundle, step.processId) : new Map()
  if (isBack) takeWageBack(books, bundle, step)
  const {id: logId} = books.enter('bundleLog', {
    mainBean: {
      bundleId: bundle.id,
      did: voided(step.did),
      processId: step.processId,
      workerId: step.workerId,
      at: now(),
    },
  })
  for (const id of [step.id, logId]) books.setFlag('bundleLog', id, -1)
  books.change('bundle', bundle.id, stateAfter(books, bundle, steps))
  if (isBack) refuseGoneOn(books, bundle, step, before)
}

export const lastStepOperations = {
  'qz-fact-erp-produce-plan-voidPackageStep': {
    right: (sent, books) => rights[books.find('bundleLog', sent.id('id')).did] ?? packReturn,
    run: voidStep,
  },
} satisfies Operations
