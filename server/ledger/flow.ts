import {cellKey} from '@/core/cell'
import {ServerBillType} from '@/core/enums'
import {handling} from '../fixed/states'
import {anyOf, type Db, type Row, type Sql, sql} from '../store/db'
import {sum} from '../store/num'

/**
 * How the pieces of a plan go through its processes, by colour and size. It adds up what is booked, whatever the order in
 * which that was; what can't be told from sums is stored with the booking that knows it (`storedSteps.ts`).
 */
type Flow = {processes: PlanProcess[]; cells: CellFlow[]}

export type PlanProcess = {
  processId: number
  processName: string
  /** The first, where cloth becomes pieces. A plan may have none. */
  isCutting: boolean
  /** A worker of the house knits them: he gets their tickets before he begins. */
  isKnitting: boolean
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
  /** Went out once more, to be mended. */
  again: number
  /** Cut by whoever was only sent this work. */
  begun: number
  scrap: number
  /** Can begin with it now; below 0 where more has begun than there was. */
  waiting: number
  toSend: number
  isSent: boolean
  /** Still with factories and others to whom it was sent. */
  outside: number
  of: (holder: number) => ReturnType<typeof standing>
  /** In workers' hands; of knitting also what waits for them. */
  inHands: number
}

const nothingDone = (process: PlanProcess) => ({
  ...process,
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
  broughtBack: 0,
  spoilt: 0,
  /** As they were counted when they were handed in, with what was defective before. */
  handedIn: 0,
  flawedIn: 0,
})
type Work = ReturnType<typeof nothingDone>

/** What is booked of a colour and size. */
type Facts = ReturnType<typeof nothingBooked>
const nothingBooked = ({spec1Id, spec2Id}: Cell, processes: PlanProcess[]) => ({
  ...{spec1Id, spec2Id},
  ...{ordered: 0, cut: 0, begun: 0, early: 0},
  stockedIn: [0, 0, 0, 0],
  /** Whole garments that somebody has made elsewhere. */
  madeElsewhere: 0,
  works: processes.map(nothingDone),
})

/** A plan with what is booked of it. */
export class Booked {
  readonly cells = new Map<string, Facts>()
  isCut = false
  constructor(readonly processes: PlanProcess[]) {}

  private of(cell: Cell): Facts {
    const key = cellKey(cell.spec1Id, cell.spec2Id)
    const facts = this.cells.get(key) ?? nothingBooked(cell, this.processes)
    this.cells.set(key, facts)
    return facts
  }

  /** A row of the ledger, or a step of a bundle. */
  add(row: Row) {
    const facts = this.of({spec1Id: row.spec1, spec2Id: row.spec2})
    const work = facts.works.find(({processId}) => processId === row.part)
    if (!row.did) this.addMove(facts, work, row)
    else if (work) addHandling(work, row)
  }

  /** A step that is done with a bundle now, or taken back (`sign` -1). */
  handle(step: Row, sign = 1) {
    const {did, processId: part, spec1Id: spec1, spec2Id: spec2, begun, qualityNum = 0, defectNum = 0} = step
    const nums = {begun: sign * begun, qualityNum: sign * qualityNum, defectNum: sign * defectNum}
    this.add({did, part, spec1, spec2, ...nums, spoilt: sign * atLeast0(begun - qualityNum)})
  }

  private addMove(facts: Facts, work: Work | undefined, {step, part, holder, quality, num, billType}: Row) {
    if (step === 'stockedIn') facts.stockedIn[quality] += num
    else if (step === 'ordered' || step === 'cut' || step === 'early') facts[step as 'cut'] += num
    else if (step === 'begun' && !part) facts.begun += num
    if (step === 'cut' && num > 0) this.isCut = true
    if (billType === wholeGarments) facts.madeElsewhere += num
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
    return figuresOf(this.of(cell), this.isCut, doneHere)
  }
}

const wholeGarments = ServerBillType.BILL_TYPE_MAT_PRODUCT_PUR_BILL

/** A worker has taken bundles, or handed them in. */
function addHandling(work: Work, {did, begun, spoilt, qualityNum, defectNum}: Row) {
  if (did === handling.out) {
    work.taken += begun
    return
  }
  work.broughtBack += begun
  work.spoilt += spoilt
  work.handedIn += qualityNum
  work.flawedIn += defectNum
}

export const atLeast0 = (num: number) => Math.max(num, 0)
const stillWith = (work: Work | undefined, holder: number) => {
  const {sent = 0, received = 0} = work?.holders.get(holder) ?? {}
  return atLeast0(sent - received)
}

/** How somebody stands before he is sent more. */
function standing(work: Work, before: Work | undefined, holder: number) {
  const {sent = 0, received = 0, kept = 0} = work.holders.get(holder) ?? {}
  const told = before?.holders.get(holder)?.received ?? 0
  return {
    /** Came back from him before anybody entered that he was sent it. */
    unsent: atLeast0(received - sent),
    /** He is to cut them, and wasn't sent them for sewing yet. What he keeps of others he may have told of already. */
    canKeep: atLeast0(stillWith(before, holder) - atLeast0(kept - told)),
  }
}

/** With what is booked of a process added up over all who do it. */
function withSums(work: Work) {
  const [, goodOutside = 0, flawedOutside = 0, scrap = 0] = work.received
  const outside = sum([...work.holders.keys()].map(holder => stillWith(work, holder)))
  // What was sent out, or came back where that is more.
  const went = outside + sum(work.received)
  return {
    ...{...work, outside, went, goodOutside, flawedOutside, scrap},
    into: went - work.again + work.taken,
    flawed: atLeast0(flawedOutside + work.spoilt - work.again),
  }
}
type Sums = ReturnType<typeof withSums>

/** How much of a colour and size was cut or knitted, and by whom. */
function cuttingOf({ordered, cut, begun}: Facts, works: Sums[]) {
  const [cutting, later] = works[0]?.isCutting ? [works[0], works.slice(1)] : [undefined, works]

  // Sent out to be cut, or for a later process to a factory that has cut it itself.
  const cutOutside = (cutting?.went ?? 0) + sum(later.map(work => work.begun))
  // Of new cloth: with what was cut outside no more than was ordered, unless there are tickets for more.
  const cutHere = Math.min(begun, atLeast0(Math.max(ordered, cut) - cutOutside))
  // What is sewn was cut, whoever did that.
  const inWork = Math.max(cutOutside + cutHere, ...later.map(({into}) => into))
  // Tickets are made of pieces, but for what is still to be knitted.
  const knitted = cutOutside + (cutting?.broughtBack ?? 0)
  const made = cutting?.isKnitting ? Math.min(knitted, inWork) : inWork

  // Whoever sews what he has cut doesn't bring it in between, though a receipt says so.
  const kept = [...(later[0]?.holders ?? [])].map(([holder, {kept}]) =>
    Math.min(kept, cutting?.holders.get(holder)?.received ?? 0),
  )
  const wentOn = sum(kept) + (later[0]?.loose ?? 0)
  const withoutTickets = atLeast0((cutting?.goodOutside ?? 0) - wentOn - (cut - cutHere))
  return {cutHere, inWork, made, withoutTickets}
}

function figuresOf(facts: Facts, isCut: boolean, doneHere?: ReadonlySet<number>): CellFlow {
  const {ordered, cut} = facts
  const works = facts.works.map(withSums)
  const {cutHere, inWork, made, withoutTickets} = cuttingOf(facts, works)
  const stockedIn = sum(facts.stockedIn)
  const last = works.at(-1)
  // In all qualities.
  const finished = (last ? sum(last.received) + last.handedIn + last.flawedIn : 0) + facts.madeElsewhere

  // For each process what is good of the nearest earlier one in which any pieces were.
  let ready = isCut ? made : ordered
  let before: Work | undefined
  const flows = works.map((work, place): WorkFlow => {
    const {processId, isCutting, into, outside, flawed, scrap} = work
    const isSent = work.went > 0
    // A bundle that is here has been with whoever does this outside: for it, all that was ready has come through.
    const isPassed = isSent && !!doneHere && !doneHere.has(processId)
    // Whoever does two processes in a row has the same pieces for both.
    const straightOn = [...work.holders.keys()].map(holder =>
      Math.min(stillWith(work, holder), stillWith(before, holder)),
    )
    const waiting = isCutting ? cutHere - work.taken : ready - into + sum(straightOn)
    const cameThrough = (isCutting ? made : ready) - (isPassed ? 0 : outside) - flawed - scrap
    const good = isCutting || isPassed ? cameThrough : work.goodOutside + work.handedIn
    if (isCutting ? cut > 0 || isSent : into > 0) ready = good
    before = isPassed ? undefined : work
    // What came into stock before it was finished isn't sent out any more.
    const early = work === last ? atLeast0(stockedIn - finished) : 0
    const toSend = atLeast0(isCutting ? ordered - inWork : waiting - early)
    const inHands = work.isKnitting ? inWork - made : work.taken - work.broughtBack
    const of = (holder: number) => standing(work, works[place - 1], holder)
    return {...work, waiting, toSend, isSent, inHands, of}
  })
  return {
    ...{spec1Id: facts.spec1Id, spec2Id: facts.spec2Id, ordered, cut, inWork, withoutTickets, stockedIn},
    toCut: atLeast0(ordered - inWork) + withoutTickets,
    room: last ? finished + facts.early - stockedIn : ordered - stockedIn,
    proposed: proposedOf(facts, works, last ? finished - last.again : ordered),
    works: flows,
  }
}

/** `finished` without what came through the last process twice. */
function proposedOf({ordered, stockedIn}: Facts, works: Sums[], finished: number) {
  const {flawedOutside = 0, flawedIn = 0, again = 0, scrap = 0} = works.at(-1) ?? {}
  const [, goodIn = 0, defectiveIn = 0, scrapIn = 0] = stockedIn
  const flaws = atLeast0(flawedOutside + flawedIn - again - defectiveIn)
  const scraps = atLeast0(scrap - scrapIn)
  const open = atLeast0(Math.min(finished, ordered) - sum(stockedIn))
  const scrapDone = Math.min(scraps, open)
  const defectiveDone = Math.min(flaws, open - scrapDone)
  const spoilt = Math.max(sum(works.map(work => work.flawed + work.scrap)), defectiveIn + scrapIn)
  const goodDone = open - scrapDone - defectiveDone
  return {
    done: {good: goodDone, defective: defectiveDone, scrap: scrapDone},
    // Others may have been cut for those that were spoilt.
    free: {good: Math.max(ordered - goodIn - spoilt, goodDone), defective: flaws, scrap: scraps},
  }
}

export const flowSteps = 'ordered cut begun early stockedIn sent handedOn received again loose kept'.split(' ')

/** Of a plan's first process: cloth becomes pieces in it. */
export const isCutting = sql`(ifnull(consumerMatTypeBit, 0) & 1 or name glob '*[裁织]*')`

/** Whether a worker of the house does a process. */
export const isDoneHere = sql`exists (select 1 from staff where factoryId = process.factoryId
  and staffType = 2 and flag = 1 and instr(',' || processIds || ',', ',' || process.id || ','))`

/**
 * Whether a worker of the house knits: his pieces are there when he hands them in, and their tickets before. So it stays with
 * what was knitted of a plan (`billId`) once he has left.
 */
export const isKnitting = sql`iif(name glob '*织*', ${isDoneHere} or exists (select 1 from bundleLog
  where producePlanId = billId and did = ${handling.out} and flag > 0 and bundleLog.processId = process.id), 0)`

export function processesOf(db: Db, plans: Sql): Map<number, PlanProcess[]> {
  const rows = db.all(sql`select billId, processId, name processName, ${isCutting} isCutting, ${isKnitting} isKnitting
    from producePlan_processes line join process on process.id = processId where billId ${plans} order by billId, line.id`)
  const byPlan = Map.groupBy(rows, row => row.billId as number)
  return new Map(
    [...byPlan].map(([planId, processes]) => [
      planId,
      processes.map(({processId, processName, isCutting, isKnitting}, place) => ({
        ...{processId, processName},
        isCutting: !place && !!isCutting,
        isKnitting: !place && !!isKnitting,
      })),
    ]),
  )
}

/** What workers did with the bundles of some plans; of each step from one on it is said which that was. */
export const handlings = (db: Db, which: Sql, since = Number.MAX_SAFE_INTEGER) =>
  db.all(sql`select producePlanId forBill, iif(id < ${since}, 0, id) billId, did, processId part, spec1Id spec1, spec2Id spec2,
      sum(begun) begun, sum(max(begun - qualityNum, 0)) spoilt, sum(qualityNum) qualityNum, sum(defectNum) defectNum
    from bundleLog where producePlanId ${which} and did in (${handling.out}, ${handling.back}) and flag > 0
    group by producePlanId, did, spec1Id, spec2Id, processId, 2`)

/** What is booked of some plans, or of one colour and size of them. */
function bookedOf(db: Db, planIds: number[], cell?: Cell): Map<number, Booked> {
  const plans = planIds.length === 1 ? sql`= ${planIds[0] as number}` : anyOf(planIds)
  const ofCell = (spec1: Sql, spec2: Sql) =>
    cell ? sql`and ${spec1} = ${cell.spec1Id} and ${spec2} = ${cell.spec2Id}` : sql``
  const processes = processesOf(db, plans)
  const booked = new Map(planIds.map(id => [id, new Booked(processes.get(id) ?? [])]))
  // By the process, too, the ledger finds one cell among hundreds.
  const parts = [0, ...[...processes.values()].flat().map(({processId}) => processId)]
  const moves = db.all(sql`select forBill, step, part, spec1, spec2, holder, quality, num
    from progress where forBill ${plans} and step ${anyOf(flowSteps)} and part ${anyOf(parts)}
      ${ofCell(sql`spec1`, sql`spec2`)}`)
  const elsewhere = db.all(sql`select producePlanId forBill, spec1, spec2, num, ${wholeGarments} billType
    from outsourceProduceBill bill join progress on progress.forBill = bill.id and step = 'stockedIn'
    where producePlanId ${plans} ${ofCell(sql`spec1`, sql`spec2`)}`)
  const steps = handlings(db, sql`${plans} ${ofCell(sql`spec1Id`, sql`spec2Id`)}`)
  for (const row of [...moves, ...elsewhere, ...steps]) booked.get(row.forBill)?.add(row)
  if (cell)
    for (const [planId, plan] of booked)
      plan.isCut ||= !!db.get(
        sql`select 1 from progress where forBill = ${planId} and step = 'cut' and num > 0 limit 1`,
      )
  return booked
}

export const planOf = (db: Db, planId: number, cell?: Cell) => bookedOf(db, [planId], cell).get(planId) as Booked

const bySpecs = (a: Cell, b: Cell) => a.spec1Id - b.spec1Id || a.spec2Id - b.spec2Id

/** All figures of some plans by process, colour and size. */
export const flowsOf = (db: Db, planIds: number[]): Map<number, Flow> =>
  new Map(
    [...bookedOf(db, planIds)].map(([planId, plan]) => [
      planId,
      {processes: plan.processes, cells: [...plan.cells.values()].sort(bySpecs).map(cell => plan.figures(cell))},
    ]),
  )

export const flow = (db: Db, planId: number) => flowsOf(db, [planId]).get(planId) as Flow

/** Of one colour and size, also where nothing is booked of it. */
export const cellFlow = (db: Db, planId: number, cell: Cell): CellFlow => planOf(db, planId, cell).figures(cell)

type Ring = PlanProcess & {into: number; through: number}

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
