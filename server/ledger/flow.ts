import {cellKey} from '@/core/cell'
import {bundleState, handling} from '../fixed/states'
import {anyOf, type Db, type Row, type Sql, sql} from '../store/db'
import {sum} from '../store/num'

/**
 * How the pieces of a plan go through its processes, by colour and size. It adds up what is booked, whatever the order in
 * which that was; what can't be told from sums is stored with the booking that knows it (`storedSteps.ts`).
 */
export type Flow = {processes: PlanProcess[]; cells: CellFlow[]}

export type PlanProcess = {
  processId: number
  processName: string
  /** The first, where cloth becomes pieces. A plan may have none. */
  isCutting: boolean
}

export type Cell = {spec1Id: number; spec2Id: number}

export type CellFlow = Cell & {
  ordered: number
  /** Here. */
  cut: number
  /** All that anybody has begun to cut, here or outside. */
  inWork: number
  /** Came back well from whoever cut it, and neither went on nor has a ticket yet. */
  withoutTickets: number
  toCut: number
  /** So many can come into stock, as far as they were ordered. Below 0 where more did than were finished. */
  room: number
  stockedIn: number
  /** What a stock-in proposes, by quality: `done` of what is finished, `free` where unfinished garments may come in. */
  proposed: Record<'done' | 'free', {good: number; defective: number; scrap: number}>
  works: WorkFlow[]
}

/** One process of a colour and size. */
export type WorkFlow = PlanProcess & {
  into: number
  flawed: number
  scrap: number
  /** Can begin with it now; below 0 where more has begun than there was. */
  waiting: number
  toSend: number
  isSent: boolean
  /** Still with factories and others to whom it was sent. */
  outside: number
  stillWith: (holder: number) => number
  /** In workers' hands. */
  inHands: number
}

const [defective, scrap] = [2, 3]
const {handedOut, done} = bundleState

const nothingDone = () => ({
  /** To whom it was sent. `kept`: of that he had cut so many himself, and never brought them. */
  holders: new Map<number, {sent: number; received: number; kept: number}>(),
  /** Came back, by quality. */
  received: [0, 0, 0, 0],
  // See `storedSteps.ts`.
  begun: 0,
  again: 0,
  loose: 0,
  /** In bundles: without what was defective already, and what became defective here. */
  taken: 0,
  inHands: 0,
  handedIn: 0,
  spoilt: 0,
})
type Work = ReturnType<typeof nothingDone>

/** What is booked of a colour and size. */
type Facts = ReturnType<typeof nothingBooked>
const nothingBooked = (cell: Cell, processes: unknown[]) => ({
  ...{spec1Id: cell.spec1Id, spec2Id: cell.spec2Id},
  ...{ordered: 0, cut: 0, begun: 0, early: 0},
  stockedIn: [0, 0, 0, 0],
  /** Whole garments that somebody has made elsewhere. */
  madeElsewhere: 0,
  /** Bundles that went through the last process. */
  inBundles: 0,
  flawedInBundles: 0,
  works: processes.map(nothingDone),
})

/** A plan with what is booked of it. */
export class Booked {
  readonly cells = new Map<string, Facts>()
  isCut = false
  constructor(readonly processes: PlanProcess[]) {}

  of(cell: Cell): Facts {
    const key = cellKey(cell.spec1Id, cell.spec2Id)
    const facts = this.cells.get(key) ?? nothingBooked(cell, this.processes)
    this.cells.set(key, facts)
    return facts
  }
  at(cell: Cell, processId: number): Work | undefined {
    return this.of(cell).works[this.processes.findIndex(process => process.processId === processId)]
  }

  /** A row of the ledger. */
  add({step, part, spec1: spec1Id, spec2: spec2Id, holder, quality, num}: Row) {
    const facts = this.of({spec1Id, spec2Id})
    const work = part ? this.at(facts, part) : undefined
    if (step === 'stockedIn') facts.stockedIn[quality] += num
    else if (step === 'ordered' || step === 'cut' || step === 'early') facts[step as 'cut'] += num
    else if (step === 'begun' && !part) facts.begun += num
    if (step === 'cut' && num > 0) this.isCut = true
    if (!work) return
    if (step === 'begun' || step === 'again' || step === 'loose') work[step as 'again'] += num
    if (!holder) return
    const place = work.holders.get(holder) ?? {sent: 0, received: 0, kept: 0}
    work.holders.set(holder, place)
    if (step === 'kept') place.kept += num
    if (step === 'received') {
      place.received += num
      work.received[quality] = (work.received[quality] ?? 0) + num
    }
    if (step === 'sent') place.sent += num
    if (step === 'handedOn') place.sent -= num
  }

  /** `doneHere`: processes that workers of the house do. Whatever is here has been at the others if they were sent out. */
  figures(cell: Cell, doneHere?: ReadonlySet<number>): CellFlow {
    return figuresOf(this, this.of(cell), doneHere)
  }
}

export const atLeast0 = (num: number) => Math.max(num, 0)
const stillWith = (work: Work | undefined, holder: number) => {
  const {sent = 0, received = 0} = work?.holders.get(holder) ?? {}
  return atLeast0(sent - received)
}

/** With what is booked of a process added up over all who do it. */
function withSums(work: Work) {
  const [, goodOutside = 0, flawedOutside = 0, scrap = 0] = work.received
  const outside = sum([...work.holders.keys()].map(holder => stillWith(work, holder)))
  // What was sent out, or came back where that is more.
  const went = outside + sum(work.received)
  return {
    ...{...work, outside, went, scrap, goodOutside},
    into: went - work.again + work.taken,
    flawed: atLeast0(flawedOutside + work.spoilt - work.again),
  }
}

function figuresOf({processes, isCut}: Booked, facts: Facts, doneHere?: ReadonlySet<number>): CellFlow {
  const {ordered, cut} = facts
  const works = facts.works.map(withSums)
  const [cutting, later] = processes[0]?.isCutting ? [works[0], works.slice(1)] : [undefined, works]

  // Sent out to be cut, or for a later process to a factory that has cut it itself.
  const cutOutside = (cutting?.went ?? 0) + sum(later.map(({begun}) => begun))
  // Of new cloth: with what was cut outside no more than was ordered, unless there are tickets for more.
  const cutHere = Math.min(facts.begun, Math.max(ordered, cut, cutOutside) - cutOutside)
  // What is sewn was cut, whoever did that.
  const inWork = Math.max(cutOutside + cutHere, ...later.map(({into}) => into))

  // Whoever sews what he has cut doesn't bring it in between, though a receipt says so.
  const kept = [...(later[0]?.holders ?? [])].map(([holder, {kept}]) =>
    Math.min(kept, cutting?.holders.get(holder)?.received ?? 0),
  )
  const wentOn = sum(kept) + (later[0]?.loose ?? 0)
  const withoutTickets = atLeast0((cutting?.goodOutside ?? 0) - wentOn - (cut - facts.begun))

  const stockedIn = sum(facts.stockedIn)
  const last = works.at(-1)
  // In all qualities.
  const finished = sum([...(last?.received ?? []), facts.inBundles, facts.madeElsewhere])
  // For each process what is good of the nearest earlier one in which any pieces were.
  let ready = isCut ? inWork : ordered
  let before: Work | undefined
  const flows = works.map((work, place): WorkFlow => {
    const process = processes[place] as PlanProcess
    const {isCutting} = process
    const {into, outside, flawed, scrap, inHands} = work
    const isSent = work.went > 0
    // A bundle that is here has been with whoever does this outside: for it, all that was ready has come through.
    const isPassed = isSent && !!doneHere && !doneHere.has(process.processId)
    // Whoever does two processes in a row has the same pieces for both.
    const straightOn = [...work.holders.keys()].map(holder =>
      Math.min(stillWith(work, holder), stillWith(before, holder)),
    )
    const waiting = isCutting ? cutHere - work.taken : ready - into + sum(straightOn)
    const cameThrough = (isCutting ? inWork : ready) - (isPassed ? 0 : outside) - flawed - scrap
    const good = isCutting || isPassed ? cameThrough : work.goodOutside + work.handedIn
    if (isCutting ? cut > 0 || isSent : into > 0) ready = good
    before = isPassed ? undefined : work
    // What came into stock before it was finished isn't sent out any more.
    const early = work === last ? atLeast0(stockedIn - finished) : 0
    const toSend = atLeast0(isCutting ? ordered - inWork : waiting - early)
    return {
      ...{...process, into, flawed, scrap, waiting, toSend, isSent, outside, inHands},
      stillWith: holder => stillWith(work, holder),
    }
  })
  return {
    ...{spec1Id: facts.spec1Id, spec2Id: facts.spec2Id, ordered, cut, inWork, withoutTickets, stockedIn},
    toCut: atLeast0(ordered - inWork) + withoutTickets,
    room: last ? finished + facts.early - stockedIn : ordered - stockedIn,
    proposed: proposedOf(facts, flows, last ? finished - last.again : ordered),
    works: flows,
  }
}

/** `finished` without what came through the last process twice. */
function proposedOf({ordered, stockedIn, flawedInBundles, works}: Facts, flows: WorkFlow[], finished: number) {
  const {received = [], again = 0} = works.at(-1) ?? {}
  const [, goodIn = 0, defectiveIn = 0, scrapIn = 0] = stockedIn
  const flaws = atLeast0((received[defective] ?? 0) + flawedInBundles - again - defectiveIn)
  const scraps = atLeast0((received[scrap] ?? 0) - scrapIn)
  const open = atLeast0(Math.min(finished, ordered) - sum(stockedIn))
  const scrapDone = Math.min(scraps, open)
  const defectiveDone = Math.min(flaws, open - scrapDone)
  const spoilt = Math.max(sum(flows.map(work => work.flawed + work.scrap)), defectiveIn + scrapIn)
  return {
    done: {good: open - scrapDone - defectiveDone, defective: defectiveDone, scrap: scrapDone},
    free: {good: atLeast0(ordered - goodIn - spoilt), defective: flaws, scrap: scraps},
  }
}

type Which = {
  /** Of one colour and size alone. */
  cell?: Cell
  /** As if this bill had booked nothing. */
  without?: number
}

const ownSteps = ['ordered', 'cut', 'begun', 'early', 'stockedIn']
const sentSteps = ['sent', 'handedOn', 'received', 'again', 'loose', 'kept']
export const flowSteps = [...ownSteps, ...sentSteps]

/** Of a plan's first process: cloth becomes pieces in it. */
export const isCutting = sql`(ifnull(consumerMatTypeBit, 0) & 1 or name glob '*[裁织]*')`

export function processesOf(db: Db, plans: Sql): Map<number, PlanProcess[]> {
  const rows = db.all(sql`select billId, processId, name processName, ${isCutting} isCutting
    from producePlan_processes line join process on process.id = processId where billId ${plans} order by billId, line.id`)
  const byPlan = Map.groupBy(rows, row => row.billId as number)
  return new Map(
    [...byPlan].map(([planId, processes]) => [
      planId,
      processes.map(({processId, processName, isCutting}, place) => ({
        ...{processId, processName},
        isCutting: !place && !!isCutting,
      })),
    ]),
  )
}

/** What bundles say: those that workers have or have finished, and what was handed in. */
function addBundles(db: Db, which: Sql, planOf: (row: Row) => Booked) {
  const there = db.all(sql`select producePlanId planId, spec1Id, spec2Id, currentProcessId, produceFlag, sum(num) num,
      sum(defectNum) flawed from bundle where producePlanId ${which} and flag > 0 and produceFlag in (${handedOut}, ${done})
    group by producePlanId, spec1Id, spec2Id, produceFlag, currentProcessId`)
  for (const {planId, currentProcessId, produceFlag, num, flawed, ...cell} of there) {
    const plan = planOf({planId})
    const [facts, work] = [plan.of(cell as Cell), plan.at(cell as Cell, currentProcessId)]
    if (produceFlag === done) {
      facts.inBundles += num
      facts.flawedInBundles += flawed
    } else if (work) {
      work.taken += num - flawed
      work.inHands += num - flawed
    }
  }
  const handedIn = db.all(sql`select producePlanId planId, spec1Id, spec2Id, processId, sum(begun) taken,
      sum(qualityNum) handedIn, sum(max(begun - qualityNum, 0)) spoilt
    from bundleLog where producePlanId ${which} and did = ${handling.back} and flag > 0
    group by producePlanId, spec1Id, spec2Id, processId`)
  for (const {planId, processId, taken, handedIn: good, spoilt, ...cell} of handedIn) {
    const work = planOf({planId}).at(cell as Cell, processId)
    if (!work) continue
    work.taken += taken
    work.handedIn += good
    work.spoilt += spoilt
  }
}

/** What is booked of some plans. */
export function bookedOf(db: Db, planIds: number[], {cell, without}: Which = {}): Map<number, Booked> {
  const plans = planIds.length === 1 ? sql`= ${planIds[0] as number}` : anyOf(planIds)
  const ofCell = (spec1: Sql, spec2: Sql) =>
    cell ? sql`and ${spec1} = ${cell.spec1Id} and ${spec2} = ${cell.spec2Id}` : sql``
  const processes = processesOf(db, plans)
  const booked = new Map(planIds.map(id => [id, new Booked(processes.get(id) ?? [])]))
  const planOf = ({planId}: Row) => booked.get(planId) as Booked
  // By the process, too, the ledger finds one cell among hundreds.
  const parts = [0, ...[...processes.values()].flat().map(({processId}) => processId)]
  const where = sql`forBill ${plans} and step ${anyOf(flowSteps)} and part ${anyOf(parts)} ${ofCell(sql`spec1`, sql`spec2`)}`
  const columns = sql`forBill planId, step, part, spec1, spec2, holder, quality`
  const own = without
    ? sql`union all select ${columns}, -num from progress_move where billId = ${without} and ${where}`
    : sql``
  for (const row of db.all(sql`select ${columns}, num from progress where ${where} ${own}`)) planOf(row).add(row)
  const elsewhere = db.all(sql`select producePlanId planId, spec1 spec1Id, spec2 spec2Id, num
    from outsourceProduceBill bill join progress on forBill = bill.id and step = 'stockedIn'
    where producePlanId ${plans} ${ofCell(sql`spec1`, sql`spec2`)}`)
  for (const {planId, num, ...at} of elsewhere) planOf({planId}).of(at as Cell).madeElsewhere += num
  addBundles(db, sql`${plans} ${ofCell(sql`spec1Id`, sql`spec2Id`)}`, planOf)
  if (cell)
    for (const [planId, plan] of booked)
      plan.isCut ||= !!db.get(
        sql`select 1 from progress where forBill = ${planId} and step = 'cut' and num > 0 limit 1`,
      )
  return booked
}

const bySpecs = (a: Cell, b: Cell) => a.spec1Id - b.spec1Id || a.spec2Id - b.spec2Id

/** All figures of some plans by process, colour and size. */
export const flowsOf = (db: Db, planIds: number[], which?: Which): Map<number, Flow> =>
  new Map(
    [...bookedOf(db, planIds, which)].map(([planId, plan]) => [
      planId,
      {processes: plan.processes, cells: [...plan.cells.values()].sort(bySpecs).map(cell => plan.figures(cell))},
    ]),
  )

export const flow = (db: Db, planId: number, which?: Which) => flowsOf(db, [planId], which).get(planId) as Flow

/** Of one colour and size, also where nothing is booked of it. */
export const cellFlow = (db: Db, planId: number, cell: Cell, doneHere?: ReadonlySet<number>): CellFlow =>
  (bookedOf(db, [planId], {cell}).get(planId) as Booked).figures(cell, doneHere)

export type Ring = PlanProcess & {into: number; through: number}

/**
 * How far the processes of some plans have got: a worker of the house who takes a bundle does them as a factory does. All
 * get the same list: nobody may change it.
 */
export const rings = (db: Db, planIds: number[]): ReadonlyMap<number, Ring[]> =>
  db.recall(
    `rings ${planIds}`,
    () => new Map([...flowsOf(db, planIds)].map(([planId, plan]) => [planId, ringsOf(plan)])),
  )

function ringsOf({processes, cells}: Flow): Ring[] {
  return processes.map((process, place) => {
    const ring = {...process, into: 0, through: 0}
    for (const {inWork, works} of cells) {
      const {into = 0, outside = 0, inHands = 0} = works[place] ?? {}
      const all = process.isCutting ? inWork : into
      ring.into += all
      ring.through += atLeast0(all - outside - inHands)
    }
    return ring
  })
}
