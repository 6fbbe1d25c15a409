import {planProgress} from '../../ledger/planProgress'
import {processCells} from '../../ledger/processProgress'
import type {Books} from '../../store/books'
import {sql} from '../../store/db'
import type {RecordOf} from '../../store/kind'
import {hasAny} from '../../store/list'

type Ahead = {id: number; name: string; sent: number; received: number}

const isDoneHere = ({db, who}: Books, processId: number) =>
  !!db.get(sql`select 1 from staff
    where factoryId = ${who.factoryId} and staffType = 2 and flag = 1 and ${hasAny('processIds', [processId])} limit 1`)

/**
 * The processes for which a waiting bundle can be handed out, the nearest first. Outsourced work names colours and sizes
 * but no bundles: whoever has a bundle in his hands knows whether it was outside. So where a process was sent out, the next
 * one is open too once some of it came back; a process that no worker of the house does isn't offered at all, nor one from
 * which as many pieces came back as were cut: all bundles were there, and their work was paid.
 */
export function openProcesses(books: Books, bundle: RecordOf<'bundle'>): {id: number; name: string}[] {
  const {producePlanId, currentProcessId, spec1Id, spec2Id} = bundle
  const ahead = books.db.all<Ahead>(sql`
    select process.id, name, ifnull(sum(sent), 0) sent, ifnull(sum(received), 0) received
    from producePlan_processes line join process on process.id = line.processId
      left join ${processCells(sql`= ${producePlanId}`)} cell
        on cell.processId = process.id and spec1Id = ${spec1Id} and spec2Id = ${spec2Id}
    where billId = ${producePlanId} group by line.id order by line.id`)
  const cut = books.db.get(sql`select sum(cut) cut from ${planProgress(sql`= ${producePlanId}`)}
    where spec1Id = ${spec1Id} and spec2Id = ${spec2Id}`)?.cut
  const open = []
  for (const {id, name, sent, received} of ahead.slice(ahead.findIndex(({id}) => id === currentProcessId))) {
    const isHere = (!sent || isDoneHere(books, id)) && received < cut
    if (isHere) open.push({id, name})
    if (isHere && !received) break
  }
  return open
}
