import {cellKey} from '@/core/cell'
import {permissionMap} from '@/core/permissionMap'
import {bundleState} from '../../kinds/cutting/bundle'
import {bundleLog, handling, voided} from '../../kinds/cutting/bundleLog'
import {finishedWork, leftFor, processCells} from '../../ledger/processProgress'
import {restingStock} from '../../ledger/stockedIn'
import type {Operations} from '../../request/operation'
import type {Books} from '../../store/books'
import {anyOf, name, type Row, sql} from '../../store/db'
import type {RecordOf} from '../../store/kind'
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
      staffName: workers.get(step.workerId)?.label,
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

/**
 * What of a bundle's colour and size later processes still have, below 0 where more went out than was there, and what is
 * in stock because it was finished.
 */
function goneOn({db}: Books, {producePlanId, spec1Id, spec2Id}: Bundle, processId: number | null) {
  const planId = producePlanId ?? 0
  const flow = db.all(sql`select processId from producePlan_processes where billId = ${planId} order by id`)
  const later = flow.slice(flow.findIndex(line => line.processId === processId) + 1)
  const isSame = (cell: {spec1Id: number; spec2Id: number}) => cell.spec1Id === spec1Id && cell.spec2Id === spec2Id
  const work = finishedWork(db, planId)
  const cell = cellKey(spec1Id, spec2Id)
  // What came back flawed from outside is still in its bundle, and went on with that.
  const flawed = db.get(sql`select ifnull(sum(received - qualified), 0) num from ${processCells(sql`= ${planId}`)}
    where spec1Id = ${spec1Id} and spec2Id = ${spec2Id}`)?.num
  const leftAt = (processId: number) => flawed + (leftFor(db, planId, processId).find(isSame)?.num ?? 0)
  return {
    left: new Map(later.map(line => [line.processId as number, leftAt(line.processId)])),
    finished: work?.cells.get(cell) ?? 0,
    inStock: (work && restingStock(db, planId, work.processId).get(cell)) ?? 0,
  }
}

/** Its pieces have gone on since: outside to a later process, or into stock. */
function refuseGoneOn(books: Books, bundle: Bundle, step: Step, before: ReturnType<typeof goneOn>) {
  const {producePlanId, spec1Id, spec2Id, packageNo} = bundle
  const now = goneOn(books, bundle, step.processId)
  const lastOf = (kind: 'processOutBill' | 'planStockIn', more = sql`true`): string | undefined =>
    books.db.get(sql`select billNo from ${name(kind)} bill join ${name(`${kind}_details`)} line on billId = bill.id
      where bill.producePlanId = ${producePlanId} and spec1Id = ${spec1Id} and spec2Id = ${spec2Id} and bill.flag > 0
        and bill.id > ${step.id} and ${more} order by bill.id desc`)?.billNo
  for (const [processId, left] of now.left) {
    const billNo =
      left < 0 && left < (before.left.get(processId) ?? 0) && lastOf('processOutBill', sql`processId = ${processId}`)
    if (billNo) throw new Refusal(`包${packageNo}的裁片已经外发，请先作废委外加工单${billNo}`, 'referred')
  }
  const stockIn = now.finished < Math.min(before.finished, before.inStock) && lastOf('planStockIn')
  if (stockIn) throw new Refusal(`包${packageNo}的成衣已经入库，请先作废生产入库单${stockIn}`, 'referred')
}

/**
 * The wage that came with a bundle. It was entered just before the step, maybe in the second before. Of several that are
 * alike any will do: they pay the same man for the same work.
 */
function takeWageBack(books: Books, {productId}: Bundle, {processId, workerId, qualityNum, at}: Step) {
  const wage = books.db.get(sql`select id from wageLine where factoryId = ${books.who.factoryId} and flag > 0
    and workerId = ${workerId} and productId = ${productId} and processId = ${processId} and num = ${qualityNum ?? 0}
    and at <= ${at} order by at desc, id desc limit 1`)
  if (!wage) throw new Error(`no wage for the bundle that was handed in at ${at}`)
  books.setFlag('wageLine', wage.id, -1)
}

/** A slip is taken back: the bundle is where it was before, and its track says both. */
function voidStep(sent: Sent, books: Books) {
  const step = books.find('bundleLog', sent.id('id'))
  const bundle = findBundle(books, step.bundleId)
  const steps = books.where('bundleLog', {bundleId: bundle.id, flag: 1})
  if (steps.pop()?.id !== step.id) throw new Refusal(`包${bundle.packageNo}刚刚有人处理过，请刷新后核对`, 'stale')
  const isBack = step.did === handling.back
  const before = isBack && goneOn(books, bundle, step.processId)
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
  if (before) refuseGoneOn(books, bundle, step, before)
}

export const lastStepOperations = {
  'qz-fact-erp-produce-plan-voidPackageStep': {
    right: (sent, books) => rights[books.find('bundleLog', sent.id('id')).did] ?? packReturn,
    run: voidStep,
  },
} satisfies Operations
