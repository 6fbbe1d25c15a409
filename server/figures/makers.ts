import type {Material} from '../fixed/goods'
import {isFor} from '../kinds/material/usageFields'
import {allProgress} from '../ledger/planProgress'
import type {Books} from '../store/books'
import {anyOf, type Db, name, type Row, sql} from '../store/db'
import {fromInt} from '../store/num'
import {allDone, type Done, type MadeCell, processesOfUse} from './made'
import {netTaken, type Taking, type Usage} from './planMaterials'
import type {Cell} from './usage'

/** Also of parts of a piece: several may share it. */
export const total = (nums: number[]): number => nums.reduce((all, num) => all + num, 0)

/** Pieces of one colour and size that came back from somebody, in ten-thousandths; of them `again` after they were mended. */
type Back = Record<'planId' | 'processId' | 'holder' | 'spec1Id' | 'spec2Id' | 'num' | 'again', number>

/**
 * In which garments those who were given a material have used it, by holder. Asked with all that were given the same SKU for
 * one plan, and with its usages there.
 *
 * Who had the material has used it:
 * - a factory that was given some, in what came back from it, at most in what neither the house has cut nor others who were
 *   given none: these have cloth of their own;
 * - the house in the rest of what was made, but for what those others have cut. Where it was given none, what it cut stands
 *   under the factories that were.
 *
 * What a plan took for a while only is in what was `made` in `all` of that time; `part` is one of it.
 */
export function makersOf(
  books: Books,
  material: Material,
  made: ReadonlyMap<number, MadeCell[]>,
  part: Done,
  all = allDone,
): (sharing: Taking[], usages: Usage[]) => ReadonlyMap<number, Cell[]> {
  const {db} = books
  const planIds = [...made.keys()]
  const processes = processesOfUse(db, material, planIds)
  const ever = cameBack(db, planIds, all, true)
  const inPart = part === all ? ever : cameBack(db, planIds, part)
  const usersIn = handedOn(db, planIds)
  const outside = outsideFactories(books)
  // Whatever of the material it was, also if only some of it is asked for.
  const atHome = new Set(
    db
      .all(sql`select distinct forBill from ${all.moves} join ${name(material)} material on material.id = part
        where forBill ${anyOf(planIds)} and step in ('issued', 'toppedUp') and num > 0
          and holder not ${anyOf(outside)}`)
      .map(({forBill}) => forBill as number),
  )

  return (sharing, usages) => {
    const planId = sharing[0]?.planId ?? 0
    const {order = [], cutting = 0} = processes.get(planId) ?? {}
    const isMeant = (cell: Back | MadeCell) => usages.some(line => isFor(line, cell))
    const house = sharing.filter(({holder}) => !outside.has(holder))
    // What was only topped up has replaced what was spoilt.
    const factories = sharing.filter(({holder, issued}) => outside.has(holder) && issued)

    const usersOf = usersIn(planId, factories)
    const toldIn = (rows: typeof ever) => (rows.get(planId) ?? []).filter(isMeant).flatMap(usersOf)
    const told = toldIn(ever)
    /** Each tells in one process: the one that uses the material, or the next that he did. */
    const tellsIn = new Map(
      [...Map.groupBy(told, row => row.holder)].map(([holder, rows]) => [
        holder,
        order.find(id => rows.some(({processId}) => processId === id)),
      ]),
    )
    const byCell = (rows: Back[], of: (row: Back) => number) => {
      const ofPlace = Map.groupBy(
        rows.filter(row => tellsIn.get(row.holder) === row.processId),
        placeOf,
      )
      return (cell: MadeCell) => (holder: number) => total((ofPlace.get(placeOf({...cell, holder})) ?? []).map(of))
    }
    const cameOf = byCell(told, ({num, again}) => num - again)
    // How much of that was in the part of the time: bills of these days don't say what had come back before.
    const [allOf, partOf] = [byCell(told, ({num}) => num), byCell(toldIn(inPart), ({num}) => num)]

    const cutters = [...tellsIn.keys()].filter(holder => tellsIn.get(holder) === cutting)
    const workshops = cutters.filter(holder => !outside.has(holder))
    const others = cutters.filter(id => outside.has(id) && !factories.some(({holder}) => holder === id))
    const isKnown = !house.length && factories.some(({holder}) => tellsIn.get(holder))
    // Nobody tells who of several has used what is left: they share it by what they were given.
    const sharers = house.length || atHome.has(planId) ? house : factories
    const given = ({issued, toppedUp}: Taking) => issued + toppedUp

    const cells = new Map<number, Cell[]>(sharing.map(({holder}) => [holder, []]))
    function add(holder: number, {spec1Id, spec2Id}: MadeCell, num: number) {
      if (num) cells.get(holder)?.push({spec1Id, spec2Id, pieces: fromInt(num, 4)})
    }

    for (const cell of made.get(planId)?.filter(isMeant) ?? []) {
      const [came, all, part] = [cameOf(cell), allOf(cell), partOf(cell)]
      /** Made of this material, and not of cloth that others have. */
      const ours = cell.made - total(others.map(came))
      const cut = house.length ? cell.cut + total(workshops.map(came)) : 0
      const room = Math.max(ours - cut, 0)
      // Whoever was given some may sew for the house, too: then each has used as much of the room as of what was issued.
      const isMore = total(factories.map(({holder}) => came(holder))) > room
      const issued = total(factories.map(factory => factory.issued))
      let theirs = 0
      for (const factory of factories) {
        const {holder} = factory
        const used = isMore ? Math.min(came(holder), (room * factory.issued) / issued) : came(holder)
        if (used) add(holder, cell, (used * part(holder)) / all(holder))
        theirs += used
      }
      const rest = Math.max((isKnown ? cell.cut : ours) - theirs, 0)
      const restInPart = rest && (rest * cell.num) / cell.made
      for (const taking of sharers) add(taking.holder, cell, (restInPart * given(taking)) / total(sharers.map(given)))
    }
    return cells
  }
}

const placeOf = ({holder, spec1Id, spec2Id}: Pick<Back, 'holder' | 'spec1Id' | 'spec2Id'>) =>
  [holder, spec1Id, spec2Id].join()

const ownWorkshop = 2

/** Who isn't of the house. Material that left the warehouse for nobody in particular is used there, too, as by its workers. */
function outsideFactories({db, who}: Books): Set<number> {
  const outside = db.all(sql`select id from processingFactory where factoryId = ${who.factoryId}
    and typeId is not ${ownWorkshop}`)
  return new Set(outside.map(({id}) => id as number))
}

/** By plan. */
function cameBack(db: Db, planIds: number[], {moves}: Done, isAll = false) {
  const which = anyOf(planIds)
  const mended = isAll
    ? sql`union all select forBill, part, processVuzavadId, spec1, spec2, 0, num
          from ${moves === allProgress ? sql`progress_move` : moves} move join processOutBill bill on bill.id = billId
          where forBill ${which} and step = 'again'`
    : sql``
  const rows = db.all<Back>(sql`
    select planId, processId, holder, spec1 spec1Id, spec2 spec2Id, sum(num) num, sum(again) again from (
      select forBill planId, part processId, holder, spec1, spec2, num, 0 again from ${moves}
        where forBill ${which} and step = 'received' ${mended})
    group by planId, processId, holder, spec1, spec2 having sum(num) <> 0`)
  return Map.groupBy(rows, row => row.planId)
}

/** What of a factory's work is done, and how much it had to do. */
type Work = Omit<Back, 'num' | 'again'> & {giver: number; done: number; num: number}

/** Parts garments that came back by who had handed their work on, and so up to somebody who had the material for it. */
function handedOn(db: Db, planIds: number[]) {
  const works = db.all<Work>(sql`select producePlanId planId, processId, processVuzavadId holder,
      ifnull(fromProcessVuzavadId, 0) giver, spec1Id, spec2Id, receiptNum + handedOnNum done, num - handedOnNum num
    from processOutBill bill join processOutBill_details line on billId = bill.id
    where flag > 0 and producePlanId in
      (select producePlanId from processOutBill where producePlanId ${anyOf(planIds)} and fromProcessVuzavadId > 0)`)
  const byPlan = Map.groupBy(works, work => work.planId)

  return (planId: number, given: Taking[]) => {
    const here = byPlan.get(planId)
    if (!here) return (row: Back) => [row]
    const lineOf = ({processId, ...row}: Row) => `${processId} ${placeOf(row as Back)}`
    const byLine = Map.groupBy(here, lineOf)
    const workOf = (holder: number, from?: number) =>
      total(here.map(({num, giver, ...work}) => (work.holder === holder && (from ?? giver) === giver ? num : 0)))
    /** Both may have had some for it: whoever has more for each of his pieces, were half of these his. */
    function isOwn(holder: number, giver: number) {
      const had = (id: number) => total(given.map(taking => (taking.holder === id ? netTaken(taking) : 0)))
      const half = workOf(holder, giver) / 2
      return had(holder) / (workOf(holder) - half) > had(giver) / (workOf(giver) + half)
    }
    function partsOf(row: Back, passed: number[]): Back[] {
      const own = byLine.get(lineOf(row)) ?? []
      const all = total(own.map(({done}) => done))
      if (!all || !own.some(({giver}) => giver)) return [row]
      return own.flatMap(({giver, done}) => {
        const some = {...row, num: (row.num * done) / all, again: (row.again * done) / all}
        const isHis = !giver || passed.includes(giver) || isOwn(row.holder, giver)
        return isHis ? some : partsOf({...some, holder: giver}, [...passed, row.holder])
      })
    }
    return (row: Back) => partsOf(row, [])
  }
}
