import {planProgress} from '../../ledger/planProgress'
import {houseCells, processCells} from '../../ledger/processProgress'
import type {Books} from '../../store/books'
import {type Row, sql} from '../../store/db'
import type {RecordOf} from '../../store/kind'
import {hasAny} from '../../store/list'
import {fromInt} from '../../store/num'

type Process = {id: number; name: string}
type Ahead = Process & {sent: number; received: number; qualified: number}

const isDoneHere = ({db, who}: Books, processId: number) =>
  !!db.get(sql`select 1 from staff
    where factoryId = ${who.factoryId} and staffType = 2 and flag = 1 and ${hasAny('processIds', [processId])} limit 1`)

/**
 * The processes for which a waiting bundle can be handed out, the nearest first. Outsourced work names colours and sizes
 * but no bundles: whoever has a bundle in his hands knows whether it was outside. So where a process was sent out, the next
 * one is open too once some of it came back; a process that no worker of the house does isn't offered at all, nor one from
 * which as many pieces came back as were cut: all bundles were there, and their work was paid.
 *
 * Where part was done outside and part here, no more is paid than was cut: once less than half of the bundle is left to do
 * it was outside itself, or another one that was is taken for done here. `full` says so of the last such process. As long as
 * what was sent out and what was cut here are no more than was ordered, they may be different pieces; where more was sent
 * out than was cut, some are: a factory that cuts its share itself keeps nobody here from sewing the rest.
 */
export function openProcesses(books: Books, bundle: RecordOf<'bundle'>): {open: Process[]; full?: string} {
  const {producePlanId, currentProcessId, spec1Id, spec2Id, num} = bundle
  const ahead = books.db.all<Ahead>(sql`
    select process.id, name, ifnull(sum(sent), 0) sent, ifnull(sum(received), 0) received,
      ifnull(sum(qualified), 0) qualified
    from producePlan_processes line join process on process.id = line.processId
      left join ${processCells(sql`= ${producePlanId}`)} cell
        on cell.processId = process.id and spec1Id = ${spec1Id} and spec2Id = ${spec2Id}
    where billId = ${producePlanId} group by line.id order by line.id`)
  const {cut, ordered} =
    books.db.get(sql`select sum(cut) cut, sum(ordered) ordered from ${planProgress(sql`= ${producePlanId}`)}
    where spec1Id = ${spec1Id} and spec2Id = ${spec2Id}`) as Row
  const begunHere = (processId: number): number =>
    books.db.get(sql`select begun from
      ${houseCells(producePlanId ?? 0, sql`spec1Id = ${spec1Id} and spec2Id = ${spec2Id}`)}
      where processId = ${processId}`)?.begun ?? 0
  const open = []
  let full: string | undefined
  const rest = ahead.slice(ahead.findIndex(({id}) => id === currentProcessId))
  for (const {id, name, sent, received, qualified} of rest) {
    const isApart = sent + cut <= ordered
    const outside = isApart ? 0 : Math.min(qualified, sent + cut - ordered)
    const begun = outside && begunHere(id)
    const isLeft = 2 * (cut - outside - begun) >= num
    const isHere = (!sent || isDoneHere(books, id)) && (received < cut || (isApart && sent > cut))
    if (isHere && !isLeft && begun)
      full = `${name}已做满${fromInt(cut, 4)}件（外发接收${fromInt(qualified, 4)}件，厂内${fromInt(begun, 4)}件）`
    if (isHere && isLeft) open.push({id, name})
    if (isHere && !received) break
  }
  return {open, full}
}
