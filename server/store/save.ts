import type {Posting, StockMove} from '../ledger/post'
import {now} from '../time'
import type {Books} from './books'
import {anyOf, join, name, type Row, sql} from './db'
import {type Common, type Kind, typeOf} from './kind'
import {mergeLines, refuseEmpty} from './lines'
import {nameOfAny} from './names'
import {isEmptied} from './olderApps'
import {checkRefs, refuseDisabled} from './refs'
import {Refusal} from './refusal'
import {seenBy} from './seen'
import {idFrom} from './sent'
import {ledger, type TableInfo} from './tables'
import {tellUnknownFields} from './unknown'
import {fromWire} from './wire'
import {insert, newBillNo, newId, refuseReferrer, register, update} from './write'

type Stored = Row & Common
/** What the app gets for a save. Some of its screens read the id as `val`. */
export type Saved = {id: number; val: number; ver: number; billNo?: string}

export const savedAs = ({id, ver, billNo}: Row): Saved => ({id, val: id, ver, ...(billNo && {billNo})})

/** Writes a record with its lines, books what it says, and answers its id and new version. */
export function save(books: Books, info: TableInfo, draft: Row, keepsAll: boolean): Saved {
  const {db, who} = books
  const {table, kind, own} = info
  const sent: Row = draft.mainBean ?? {}
  const id = idFrom(sent.id)
  tellUnknownFields(info, draft)
  const old = id ? freshRow(books, info, id, sent.ver, !!kind.needsVer) : undefined
  if (old && (typeof kind.isFinal === 'function' ? kind.isFinal(old) : kind.isFinal))
    throw new Refusal(`${kind.title}不能修改，请作废后重新录入`)
  const keeps = (place: string) => (name: string) => keepsAll || books.namesFields || !isEmptied(place, name)
  const record = fromWire(old ? seenBy(who, own) : own, sent, old, keeps(table)) as Stored
  Object.assign(record, {ver: (old?.ver ?? 0) + 1, updatedDate: now()})
  if (!old)
    Object.assign(record, {
      id: newId(db),
      factoryId: who.factoryId,
      flag: 1,
      createdDate: now(),
      createdBy: who.userId,
      ...(kind.bill && {billNo: newBillNo(db, who.factoryId, kind.bill.prefix)}),
    })
  // A bill without a time is of now, or of when it was.
  if (kind.bill) record.billTime ??= old?.billTime ?? now()
  // A phone's clock may be wrong, and what is owed and earned goes by months. A day alone is one that was chosen.
  const isByClock = !old && !!who.sessionId && String(sent.billTime).length > 10
  if (kind.bill && isByClock) record.billTime = now()

  const before = new Map(info.lists.map(({list}) => [list, old ? books.linesOf(table, list, id) : []]))
  const lines = Object.fromEntries(
    info.lists.map(({list, columns}) => {
      const old = before.get(list) ?? []
      if (draft[list] === undefined && keeps(table)(list)) return [list, old]
      const merging = {old, billId: record.id, keeps: keeps(`${table}.${list}`), keepsAll}
      return [list, mergeLines(books, columns, draft[list] ?? [], merging)]
    }),
  ) as Record<string, any[]>
  refuseEmpty(info, record, lines)
  refuseDisabled([
    ...checkRefs(books, own, [record], old ? [old] : [], record, lines),
    ...info.lists.flatMap(({list, columns}) =>
      checkRefs(books, columns, lines[list] ?? [], before.get(list) ?? [], record, lines),
    ),
  ])
  kind.rules.work?.(record, lines, books, old)
  if (old && typeOf(kind, old) !== typeOf(kind, record)) throw new Refusal('不能改成另一种单据，请作废后重新录入')
  if (kind.unique) checkUnique(books, info, record)

  if (old) update(db, table, record)
  else insert(db, table, record)
  for (const {list, table: place} of info.lists)
    writeLines(books, place, lines[list] ?? [], before.get(list) ?? [], record.id)
  register(db, info, record)
  book(books, info, record, lines)
  return savedAs(record)
}

/** What a kind says of the goods that it moves decides more than its bookings: units, filters, and who reads the stock. */
function checkMoves({bill, title, moves, takenBy}: Kind, {stock = []}: Posting, type: number) {
  const isSaid = ({matType, billType = type}: StockMove) => moves?.[matType]?.includes(billType)
  if (bill && stock.some(move => !isSaid(move) || (move.num < 0 && !takenBy)))
    throw new Error(
      `${title}: say in \`moves\` which goods it moves under which types, in \`takenBy\` who takes them out`,
    )
}

/** Books what the record now says, nothing for a void bill, and lets its rules see the result. */
export function book(books: Books, {kind}: TableInfo, record: Stored, lines: Record<string, any[]>) {
  if (kind.rules.post) {
    const {id, factoryId, billTime: time = record.createdDate} = record
    const posting = kind.voids && record.flag < 0 ? {} : kind.rules.post(record, lines, books)
    const booked = {id, factoryId, type: typeOf(kind, record), time}
    checkMoves(kind, posting, booked.type)
    const changes = ledger.post(books.db, booked, posting, id => nameOfAny(books.db, id))
    if (changes.length) books.stockChanges.push({id, time, isVoid: record.flag < 0, changes})
  }
  kind.rules.after?.(record, lines, books)
}

/** The record, if it is still as the user saw it. */
function freshRow(books: Books, {table, kind}: TableInfo, id: number, ver: unknown, needsVer: boolean): Stored {
  const row = validRow(books, {table, kind}, id)
  if (isSent(ver) ? Number(ver) !== row.ver : needsVer) throw new Refusal('数据已被修改，请刷新后再试', 'stale')
  return row
}

/** The same for who voids or ends it: the app has read it anew when he hears of it. */
export function seenRow(books: Books, info: TableInfo, id: number, ver: unknown, refuseFirst = () => {}): Stored {
  const row = validRow(books, info, id)
  refuseFirst()
  if (isSent(ver) && Number(ver) !== row.ver) throw new Refusal('刚刚有人修改过，请核对后再试', 'stale')
  return row
}

const isSent = (ver: unknown) => ver != null && ver !== ''

function validRow(books: Books, {table, kind}: Pick<TableInfo, 'table' | 'kind'>, id: number): Stored {
  const row = books.row(table, id)
  if (kind.voids && row.flag < 0) throw new Refusal(`${kind.title}已作废`, 'void')
  return row
}

function writeLines({db}: Books, table: string, lines: Row[], old: Row[], self: number) {
  const left = new Set(old.map(line => line.id))
  for (const line of lines) {
    if (left.delete(line.id)) update(db, table, line)
    else insert(db, table, line)
  }
  if (!left.size) return
  refuseReferrer(db, table, [...left], self)
  db.run(sql`delete from ${name(table)} where id ${anyOf(left)}`)
}

function checkUnique({db, who}: Books, {table, kind}: TableInfo, record: Row) {
  const fields = kind.unique ?? []
  const last = record[fields.at(-1) ?? '']
  if (last == null || last === '') return
  const same = fields.map(field => sql`${name(field)} is ${record[field]}`)
  const found = db.get(sql`select flag from ${name(table)}
    where factoryId = ${who.factoryId} and ${join(same, ' and ')} and id <> ${record.id}`)
  if (found) throw new Refusal(found.flag > 0 ? `“${last}”已存在` : `“${last}”已存在但已停用，请启用它`, 'exists')
}
