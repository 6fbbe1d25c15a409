import {cellKey} from '@/core/cell'
import type {Material} from '../fixed/goods'
import {allProgress, planProgress} from '../ledger/planProgress'
import {processCells} from '../ledger/processProgress'
import {anyOf, type Db, type Row, type Sql, sql} from '../store/db'
import {fromInt, sum} from '../store/num'
import type {Cell} from './usage'

/** What a process uses, as it is marked. */
export const materialBits = {fabric: 1, accessories: 2}

type Done = {planId: number; spec1Id: number; spec2Id: number; step: string; num: number}

/** What has been done of each colour and size: cut, come back from a process (its id is the step), stocked in. */
const doneSteps = (db: Db, which: Sql, from: Sql) =>
  db.all<Done>(sql`
    select planId, spec1Id, spec2Id, 'cut' step, cut num from ${planProgress(which, from)} where cut <> 0
    union all select planId, spec1Id, spec2Id, 'stockedIn', stockedIn from ${planProgress(which, from)}
      where stockedIn <> 0
    union all select planId, spec1Id, spec2Id, cast(processId as text), sum(received) from ${processCells(which, from)}
      where received <> 0 group by planId, processId, spec1Id, spec2Id`)

/**
 * The garments of some plans in which a material was used: of each colour and size the most of what was cut, came back
 * from the process that uses it or a later one, and was stocked in. Not everybody tells of each step.
 */
export function madeOf(db: Db, material: Material, planIds: Iterable<number>, from = allProgress): Map<number, Cell[]> {
  const which = anyOf(planIds)
  const processes = db.all(sql`select billId planId, processId,
      ifnull(consumerMatTypeBit, 0) & ${materialBits[material]} isMarked
    from producePlan_processes line join process on process.id = processId where billId ${which} order by line.id`)
  const ever = doneSteps(db, which, allProgress)
  const inDays = from === allProgress ? ever : doneSteps(db, which, from)
  const keyOf = ({planId, spec1Id, spec2Id, step}: Done) => [planId, spec1Id, spec2Id, step].join()
  const nums = new Map(inDays.map(done => [keyOf(done), done.num]))

  const flows = Map.groupBy(processes, process => process.planId as number)
  return new Map(
    [...Map.groupBy(ever, done => done.planId)].map(([planId, steps]) => {
      const counted = ['cut', ...stepsFrom(flows.get(planId) ?? [], steps), 'stockedIn']
      const cells = Map.groupBy(steps, ({spec1Id, spec2Id}) => cellKey(spec1Id, spec2Id))
      const made = [...cells.values()].flatMap(done => {
        // By all that was ever done, so that weeks add up to their month.
        const [most] = counted.flatMap(step => done.filter(own => own.step === step)).sort((a, b) => b.num - a.num)
        const num = most && nums.get(keyOf(most))
        return num ? [{spec1Id: most.spec1Id, spec2Id: most.spec2Id, pieces: fromInt(num, 4)}] : []
      })
      return [planId, made]
    }),
  )
}

/** The process that uses the material, and those after it. */
function stepsFrom(flow: Row[], done: Done[]): string[] {
  const pieces = ({processId}: Row) => sum(done.map(({step, num}) => (step === String(processId) ? num : 0)))
  const first = usingProcess(flow, pieces)
  return flow.slice(first ? flow.indexOf(first) : 0).map(process => String(process.processId))
}

/** Which process uses a material: of several that are marked so, or if none is, the one with the most pieces. */
export function usingProcess(processes: Row[], pieces: (process: Row) => number): Row | undefined {
  const marked = processes.filter(process => process.isMarked)
  return (marked.length ? marked : processes).toSorted((a, b) => pieces(b) - pieces(a))[0]
}
