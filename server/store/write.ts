import {now} from '../time'
import {anyOf, type Db, join, name, type Row, Sql, sql} from './db'
import {typeOf} from './kind'
import {Refusal} from './refusal'
import {captionOf, infoOf, lineTable, referrers, type TableInfo} from './tables'

/** One row of ids serves all tables, so an id alone says which record is meant. */
export const newId = (db: Db) => takeIds(db, 1)

const takeIds = (db: Db, count: number) =>
  db.get(sql`update last_id set id = id + ${count} returning id - ${count - 1} first`)?.first as number

/** New ids for at most so many rows, taken at once when the first is asked for. */
export function newIds(db: Db, most: number): () => number {
  let next = 0
  return () => {
    next ||= takeIds(db, most)
    return next++
  }
}

/** "RK2701310001": the letters, the day, a number that begins anew each day. */
export function newBillNo(db: Db, factoryId: number, letters: string): string {
  const prefix = letters + now().slice(2, 10).replaceAll('-', '')
  const number = db.get(sql`insert into last_number values(${factoryId}, ${prefix}, 1)
    on conflict do update set number = number + 1 returning number`)?.number as number
  return prefix + String(number).padStart(4, '0')
}

const stored = (value: unknown) =>
  (value !== null && typeof value === 'object' ? JSON.stringify(value) : value) as string

/** A bill has hundreds of rows with the same columns. */
const insertions = new Map<string, string>()

export function insert(db: Db, table: string, row: Row) {
  const columns = Object.keys(row)
  const key = `${table} ${columns.join()}`
  const text = insertions.get(key) ?? insertion(table, columns)
  insertions.set(key, text)
  db.run(new Sql(text, Object.values(row).map(stored)))
}

const insertion = (table: string, columns: string[]) =>
  `insert into ${name(table).text}(${join(columns.map(name), ', ').text}) values(${columns.map(() => '?').join()})`

export function update(db: Db, table: string, {id, ...row}: Row) {
  const changes = Object.entries(row).map(([column, value]) => sql`${name(column)} = ${stored(value)}`)
  db.run(sql`update ${name(table)} set ${join(changes, ', ')} where id = ${id}`)
}

/** Every bill also stands in the table `bill`, by which ledgers and payments find it whatever its kind. */
export function register(db: Db, {table, kind}: TableInfo, record: Row) {
  const {id, factoryId, billNo, partnerBillNo, billTime, flag, ver} = record
  if (kind.bill)
    db.run(sql`insert into bill values(${id}, ${factoryId}, ${typeOf(kind, record)}, ${table}, ${billNo},
      ${partnerBillNo ?? null}, ${billTime}, ${flag}, ${ver})
      on conflict do update set partnerBillNo = excluded.partnerBillNo, billTime = excluded.billTime, flag = excluded.flag, ver = excluded.ver`)
}

/** A bill on which a later valid one rests stays as it is, until that one is void. */
export function refuseIfReferred(db: Db, {table, lists}: TableInfo, id: number) {
  refuseReferrer(db, table, [id], id)
  refuseReferrer(db, 'bill', [id], id)
  for (const {list} of lists) {
    const lines = db.all(sql`select id from ${name(lineTable(table, list))} where billId = ${id}`).map(line => line.id)
    refuseReferrer(db, lineTable(table, list), lines, id)
  }
}

export function refuseReferrer(db: Db, table: string, ids: number[], self: number) {
  if (!ids.length) return
  for (const {owner, place, isLine, column, partOf, holds} of referrers(table)) {
    if (partOf) continue
    const line = isLine ? sql`join ${name(place)} line on line.billId = owner.id` : sql``
    const pointer = sql`${name(isLine ? 'line' : 'owner')}.${name(column)}`
    const found = db.get(sql`select owner.${name(captionOf(owner))} caption from ${name(owner)} owner ${line}
      where ${pointer} ${anyOf(ids)} and owner.flag >= 0 and owner.id <> ${self} limit 1`)
    if (!found) continue
    const {title, voids} = infoOf(owner).kind
    const why = voids
      ? `${title}${found.caption}以此为依据，请先作废它`
      : `${title}“${found.caption}”正在使用，不能去掉`
    throw new Refusal(holds ?? why, 'referred')
  }
}
