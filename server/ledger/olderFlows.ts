import {ServerBillType} from '@/core/enums'
import {bundleState, handling} from '../fixed/states'
import {anyOf, type Db, type Row, sql} from '../store/db'
import {insert} from '../store/write'
import {now} from '../time'
import {Booked, flowSteps, processesOf} from './flow'
import {asMoves, begunByCutting, begunBySending, earlyBy} from './storedSteps'
import {showBundles} from './waitingBundles'

const {out: taken, back: handedIn} = handling

/** Steps of bundles say whose they are and how many pieces were begun, and wages which step they pay. */
function completeSteps(db: Db) {
  db.exec(`
    update bundleLog set begun = num - flawed, producePlanId = planId, spec1Id = color, spec2Id = size from
      (select step.id stepId, bundle.num, bundle.producePlanId planId, bundle.spec1Id color, bundle.spec2Id size, ifnull((
        select before.defectNum from bundleLog before where before.bundleId = bundle.id and before.id < step.id
          and before.did = ${handedIn} and before.flag > 0 order by before.id desc limit 1), 0) flawed
      from bundleLog step join bundle on bundle.id = step.bundleId)
    where id = stepId;
    create temp table paidStep as
      select step.id stepId, step.flag > 0 isValid, step.workerId, productId, processId, step.qualityNum num, row_number() over (
        partition by step.flag > 0, step.workerId, productId, processId, step.qualityNum order by step.id) place
      from bundleLog step join bundle on bundle.id = bundleId where did = ${handedIn};
    create index temp.paidStep_work on paidStep(workerId, productId, processId, num, isValid, place);
    update wageLine set stepId = paid.stepId from
      (select id wageId, flag > 0 isValid, workerId, productId, processId, num, row_number() over (
        partition by flag > 0, workerId, productId, processId, num order by id) place from wageLine) wage
      join paidStep paid using (workerId, productId, processId, num, isValid, place)
    where id = wageId;
    drop table paidStep;
    update bundle set shownProcessId = ifnull(currentProcessId, 0), shownFlag = produceFlag`)
}

/** What a bill has booked, and how it stores what no sum can tell. */
function storedOf(plan: Booked, moves: Row[]) {
  const cells = Map.groupBy(moves, ({step, part, spec1, spec2}) => [step, part, spec1, spec2].join())
  return [...cells.values()].flatMap((same): Row[] => {
    const {step, part, spec1, spec2, holder, billType} = same[0] as Row
    const num = same.reduce((sum, move) => sum + move.num, 0)
    const figures = plan.figures({spec1Id: spec1, spec2Id: spec2})
    const cell = {part: step === 'sent' ? part : 0, spec1, spec2, holder: step === 'sent' ? holder : 0, quality: 0}
    if (step === 'cut') return asMoves(begunByCutting(figures, num), cell)
    if (step === 'sent' && !moves.some(move => move.step === 'handedOn'))
      return asMoves(begunBySending(figures, {processId: part, holder, num}), cell)
    const isOwn = step === 'stockedIn' && billType === ServerBillType.BILL_TYPE_PRODUCE_PLAN_INV_BILL
    return isOwn ? asMoves(earlyBy(figures, num), cell) : []
  })
}

/** A worker has taken a bundle, or handed it in. */
function addStep(plan: Booked, {did, processId, begun, qualityNum, defectNum, ...cell}: Row) {
  const [facts, work] = [plan.of(cell as never), plan.at(cell as never, processId)]
  if (!work) return
  if (did === taken) {
    work.taken += begun
    return
  }
  work.handedIn += qualityNum
  work.spoilt += Math.max(begun - qualityNum, 0)
  if (processId !== plan.processes.at(-1)?.processId) return
  facts.inBundles += qualityNum + defectNum
  facts.flawedInBundles += defectNum
}

/**
 * Bills once stored nothing of their moment. What is valid of each plan is gone through in the order in which it was entered,
 * and gets what it would have stored then.
 */
export function carryFlowsOver(db: Db) {
  completeSteps(db)
  const processes = processesOf(db, sql`> 0`)
  for (const {id, factoryId} of db.all(sql`select id, factoryId from producePlan order by id`)) {
    const plan = new Booked(processes.get(id) ?? [])
    const moves =
      db.all(sql`select billId, billType, max(time) time, step, part, spec1, spec2, holder, quality, sum(num) num
      from progress_move where forBill = ${id} and step ${anyOf(flowSteps)}
      group by billId, step, part, spec1, spec2, holder, quality having sum(num) <> 0`)
    const steps = db.all(sql`select id billId, did, processId, spec1Id, spec2Id, begun, qualityNum, defectNum
      from bundleLog where producePlanId = ${id} and did in (${taken}, ${handedIn}) and flag > 0`)
    const events = [...Map.groupBy([...moves, ...steps], event => event.billId as number)].sort(([a], [b]) => a - b)
    for (const [billId, [first = {}, ...others]] of events) {
      if (first.did) {
        addStep(plan, first)
        continue
      }
      const booked = [first, ...others]
      const stored = plan.processes.length || first.step === 'cut' ? storedOf(plan, booked) : []
      for (const move of [...booked, ...stored]) plan.add(move)
      // Whole garments came finished.
      if (first.billType === ServerBillType.BILL_TYPE_MAT_PRODUCT_PUR_BILL)
        for (const {spec1, spec2, num} of booked) plan.of({spec1Id: spec1, spec2Id: spec2}).madeElsewhere += num
      const {billType, time} = first
      for (const move of stored)
        insert(db, 'progress_move', {billId, billType, time, factoryId, forBill: id, ...move, at: now()})
    }
  }
  for (const {id} of db.all(
    sql`select distinct producePlanId id from bundle where flag > 0 and produceFlag = ${bundleState.waiting}`,
  ))
    showBundles(db, id)
}
