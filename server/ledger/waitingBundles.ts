import {bundleState} from '../fixed/states'
import {anyOf, type Db, type Row, sql} from '../store/db'
import {
  type Booked,
  type Cell,
  type CellFlow,
  isCutting,
  isDoneHere,
  type PlanProcess,
  planOf,
  type WorkFlow,
} from './flow'
import {processCells} from './processProgress'
import {type Followed, followBookings} from './storedSteps'

type Bundle = Cell & {producePlanId: number | null; currentProcessId: number | null; num: number; defectNum: number}

const {waiting, done} = bundleState

/** The processes that a worker of the plan's factory does. */
const doneHere = (db: Db, planId: number): ReadonlySet<number> => {
  const factoryId = db.get(sql`select factoryId from producePlan where id = ${planId}`)?.factoryId
  return db.recall(
    `done here ${factoryId}`,
    () =>
      new Set(
        db
          .all(sql`select id from process where factoryId = ${factoryId} and ${isDoneHere}`)
          .map(({id}) => id as number),
      ),
  )
}

/** From a bundle's own process on. Whoever has it has cut pieces: cutting that nobody here does is behind it. */
const aheadOf = (works: WorkFlow[], processId: number | null, here: ReadonlySet<number>) =>
  works
    .slice(works.findIndex(work => work.processId === processId))
    .filter(work => !work.isCutting || here.has(work.processId))

const isEnough = (num: number, good: number) => 2 * num >= good

export type Process = {id: number; name: string}
type Outside = {processId: number; processName: string; name: string; num: number}
export type Open = {
  /** For these it can be handed out, the nearest first. */
  open: Process[]
  /** These, and what is next if it is back from outside and the receipt isn't entered yet. Where none is open, all that were asked. */
  possible: Process[]
  /** All processes from its own on. */
  ahead: Process[]
}

const asProcess = ({processId: id, processName: name}: PlanProcess): Process => ({id, name})

/**
 * For what a waiting bundle can be handed out. Outsourced work names colours and sizes but no bundles: past each process for
 * which some of these were sent out the next one is asked too, and open is where enough pieces wait.
 */
export function openTo(
  db: Db,
  {producePlanId, currentProcessId, num, defectNum, ...cell}: Bundle,
  plan = planOf(db, producePlanId ?? 0, cell),
): Open {
  const here = doneHere(db, producePlanId ?? 0)
  const {works} = plan.figures(cell, here)
  const ahead = aheadOf(works, currentProcessId, here)
  const last = ahead.findIndex(work => !work.isSent)
  const asked = last < 0 ? ahead : ahead.slice(0, last + 1)
  const areThere = (pieces: number) => pieces > 0 && isEnough(pieces, num - defectNum)
  const isHere = ({processId}: WorkFlow) => here.has(processId)
  const open = asked.filter(work => (!work.isSent || isHere(work)) && areThere(work.waiting))
  const mayBeNext = (work: WorkFlow, place: number) =>
    isHere(work) && (!open.length || asked.slice(0, place).some(({outside}) => areThere(outside)))
  const possible = asked.filter((work, place) => open.includes(work) || mayBeNext(work, place))
  const next = possible.length ? possible : [ahead.find(isHere) ?? ahead[0]].filter(work => !!work)
  return {open: open.map(asProcess), possible: next.map(asProcess), ahead: ahead.map(asProcess)}
}

/** Who has pieces of a bundle's colour and size outside, and for what. */
export const stillOutside = (db: Db, {producePlanId, spec1Id, spec2Id}: Bundle, processes: Process[]) =>
  db.all<Outside>(sql`select processId, process.name processName, processor.name, awaited num
    from ${processCells(sql`= ${producePlanId}`)} join process on process.id = processId
      join processor on processor.id = processorId
    where spec1Id = ${spec1Id} and spec2Id = ${spec2Id} and awaited > 0 and processId ${anyOf(processes.map(({id}) => id))}
    order by processId, processorId`)

/** Where lists show a waiting bundle: at the first process for which its pieces are still here, or still outside. */
function placeOf({works}: CellFlow, {currentProcessId, good}: Row, here: ReadonlySet<number>) {
  const isThere = ({isSent, waiting, outside}: WorkFlow) => !isSent || isEnough(waiting + outside, good)
  // A plan may have no processes yet.
  if (!currentProcessId) return {shownProcessId: 0, shownFlag: waiting}
  const at = aheadOf(works, currentProcessId, here).find(isThere)
  return at
    ? {shownProcessId: at.processId, shownFlag: waiting}
    : {shownProcessId: works.at(-1)?.processId ?? 0, shownFlag: done}
}

/** After anything of a plan's pieces was entered, taken back or put right: what follows for later bookings, and for lists. */
export const follow = (db: Db, planId: number, followed: Followed) =>
  showBundles(db, planId, undefined, followBookings(db, planId, followed))

/** Where somebody is the first who does the cutting, or was the last, lists show what waits for it elsewhere. */
export function showUncut(db: Db, factoryId: number) {
  const plans = db.all(sql`select distinct producePlanId id
    from producePlan plan join bundle on producePlanId = plan.id join process on process.id = currentProcessId
    where plan.factoryId = ${factoryId} and plan.flag = 1 and bundle.flag > 0 and produceFlag = ${waiting} and ${isCutting}
      and (shownProcessId = currentProcessId) <> ${isDoneHere}`)
  for (const {id} of plans) showBundles(db, id)
}

/** Sets anew where lists show the bundles of a plan, or of one colour and size of it. */
export function showBundles(db: Db, planId: number, cell?: Cell, known?: Booked) {
  const which = sql`producePlanId = ${planId} and flag > 0
    ${cell ? sql`and spec1Id = ${cell.spec1Id} and spec2Id = ${cell.spec2Id}` : sql``}`
  db.run(sql`update bundle set shownProcessId = ifnull(currentProcessId, 0), shownFlag = produceFlag
    where ${which} and produceFlag > ${waiting} and (shownFlag <> produceFlag or shownProcessId <> ifnull(currentProcessId, 0))`)
  const alike = db.all(sql`select spec1Id, spec2Id, currentProcessId, num - defectNum good, shownProcessId, shownFlag
    from bundle where ${which} and produceFlag = ${waiting} group by 1, 2, 3, 4, 5, 6`)
  if (!alike.length) return
  const here = doneHere(db, planId)
  const plan = known ?? planOf(db, planId, cell)
  for (const bundles of alike) {
    const {spec1Id, spec2Id, currentProcessId, good} = bundles
    const {shownProcessId, shownFlag} = placeOf(plan.figures({spec1Id, spec2Id}), bundles, here)
    if (shownProcessId === bundles.shownProcessId && shownFlag === bundles.shownFlag) continue
    db.run(sql`update bundle set shownProcessId = ${shownProcessId}, shownFlag = ${shownFlag}
      where producePlanId = ${planId} and flag > 0 and spec1Id = ${spec1Id} and spec2Id = ${spec2Id} and produceFlag = ${waiting}
        and currentProcessId is ${currentProcessId} and num - defectNum = ${good}`)
  }
}
