import type {StockChange} from '../ledger/counts'
import type {Who} from '../people/sessions'
import type {House} from '../request/operation'
import {now} from '../time'
import {addCaptions} from './captions'
import {anyOf, type Db, join, name, type Row, type Sql, sql} from './db'
import type {Answered, Common, Draft, Entry, FullAnswered, ListsOf, RecordOf, Table} from './kind'
import {type Beside, besideDays, conditionsOf, orderOfKind, pageOf} from './list'
import {fromInt} from './num'
import {Refusal} from './refusal'
import {book, type Saved, save, savedAs, seenRow} from './save'
import {seenTable} from './seen'
import {Sent} from './sent'
import {type Column, daysIn, infoOf, lineTable, referrers, type TableInfo} from './tables'
import {toWire} from './wire'
import {refuseIfReferred, register, update} from './write'

export type BillEntry = {
  id: number
  kind: Table
  type: number
  billNo: string
  billTime: string
  flag: number
  ver: number
}

type ListOptions<T extends Table> = {
  /** Conditions beyond those that follow from the description. */
  where?: Sql[]
  /** What is unfinished: days that nobody has chosen leave none of it out. */
  open?: Sql
  /** The field whose days stand above the list and hold: the answer says on which day before them the oldest is open. */
  daysInSight?: string
  /** Fields whose sums over the whole filtered list are answered as `sum`. */
  sum?: (keyof RecordOf<T> & string)[]
}

/** The factory's books, as one user may see and change them. Everything inside one request is one transaction. */
export class Books {
  readonly db: Db
  /** What its bills have changed in stock. */
  readonly stockChanges: StockChange[] = []
  constructor(
    readonly house: House,
    readonly who: Who,
    /** The ids of what the user was asked about and means. Nothing where nobody can be asked. */
    readonly sure?: readonly number[],
    /** Whoever saves has said which fields he has before him: see `olderApps.ts`. */
    readonly namesFields = false,
  ) {
    this.db = house.db
  }

  /** A record of the user's factory; refused if there is none. */
  find<T extends Table>(table: T, id: number): RecordOf<T> {
    return this.row(table, id) as RecordOf<T>
  }
  /** The records, by id, at which a field of these rows points: one query for a whole page. */
  referred<T extends Table>(table: T, rows: Row[], field: string): Map<number, RecordOf<T>> {
    const found = this.db.all(sql`select * from ${name(table)}
      where +factoryId = ${this.who.factoryId} and id ${anyOf(rows.map(row => row[field]))}`)
    return new Map(found.map(row => [row.id, parseJson(infoOf(table).own, row) as RecordOf<T>]))
  }
  /** All records with these values. */
  where<T extends Table>(table: T, values: Partial<RecordOf<T>>): RecordOf<T>[] {
    const same = Object.entries(values).map(([column, value]) => sql`${name(column)} is ${value as string}`)
    const rows = this.db.all(sql`select * from ${name(table)}
      where ${join([sql`factoryId = ${this.who.factoryId}`, ...same], ' and ')} order by id`)
    return rows.map(row => parseJson(infoOf(table).own, row)) as RecordOf<T>[]
  }
  lines<T extends Table, L extends keyof ListsOf<T> & string>(table: T, list: L, billId: number): ListsOf<T>[L] {
    return this.linesOf(table, list, billId) as ListsOf<T>[L]
  }
  /** A bill of any kind. */
  bill(id: number): BillEntry {
    const found = this.db.get<BillEntry>(sql`select * from bill where id = ${id} and factoryId = ${this.who.factoryId}`)
    if (!found) throw new Refusal('单据不存在')
    return found
  }

  /** What the app asks for with paging, filters, search and order; `rows` and `total`. */
  list<T extends Table>(
    table: T,
    sent: Sent,
    {where = [], open, daysInSight, sum}: ListOptions<T> = {},
  ): {rows: Answered<T>[]; total: number; sum?: Row} & Beside {
    const info = seenTable(this.who, infoOf(table))
    const own = sql`factoryId = ${this.who.factoryId}`
    const filters = conditionsOf(info, sent, this.who, open)
    const conditions = join([own, ...filters, ...where], ' and ')
    const order = orderOfKind(info, sent.text('orderBy'))
    const {size, offset} = pageOf(sent)
    // First the ids, from the narrow index alone; then only the rows of this page.
    const ids = sql`select id from ${name(table)} where ${conditions} order by ${order} limit ${size} offset ${offset}`
    const rows = size ? this.db.all(sql`select * from ${name(table)} where id in (${ids}) order by ${order}`) : []
    for (const row of rows) parseJson(info.own, row)
    const isLast = size !== 0 && (size < 0 || rows.length < size) && (offset === 0 || rows.length > 0)
    const total = isLast ? offset + rows.length : this.countOf(info, sent, [...filters, ...where])
    const beside = daysInSight && this.besideDays(info, sent, daysInSight, [own, ...where], open)
    return {
      rows: this.answer(table, rows, sent),
      total,
      ...beside,
      // What is void counts only where it is asked for.
      ...(sum && {sum: this.sums(info, sum, sent.has('flag') ? conditions : sql`${conditions} and flag > 0`)}),
    }
  }

  /** `mainBean` and its lists of lines; with the id 0 the defaults of a new record. */
  get<T extends Table>(table: T, id: number, sent = new Sent({wrapper: true})): FullAnswered<T> {
    const {kind, lists} = seenTable(this.who, infoOf(table))
    const row = id ? this.row(table, id) : {...kind.rules.start?.(this, sent)}
    const [mainBean = {}] = this.answer(table, [row], sent)
    const lines = lists.map(({list, columns}) => {
      const rows = id ? this.linesOf(table, list, id) : []
      if (sent.is('wrapper')) addCaptions(this.db, columns, rows, this.who)
      return [list, rows.map(line => ({id: line.id, ...toWire(columns, line)}))]
    })
    return {mainBean, ...Object.fromEntries(lines)} as FullAnswered<T>
  }

  /** New without `id`. Every write that follows from it happens in the same transaction, or not at all. */
  save<T extends Table>(table: T, draft: Draft<T>, {keepsAll = false} = {}): Saved {
    return this.db.transaction(() => save(this, infoOf(table), draft, keepsAll))
  }

  /** A new record that the server itself enters: `save` takes what comes from outside, in other units. */
  enter<T extends Table>(table: T, {mainBean, ...lines}: Entry<T>): Saved {
    const {own, lists} = infoOf(table)
    const sent = lists.map(({list, columns}) => [
      list,
      ((lines as Row)[list] ?? []).map((line: Row) => asSent(columns, line)),
    ])
    return this.save(table, {mainBean: asSent(own, mainBean), ...Object.fromEntries(sent)} as Draft<T>)
  }

  /** Changes fields from within the server, and `ver` with them, so that an older view of the record can't be saved. */
  change<T extends Table>(table: T, id: number, changes: Partial<RecordOf<T>>) {
    const info = infoOf(table)
    const {ver, ...old} = this.row(table, id)
    const changed = {...changes, id, ver: ver + 1, updatedDate: now()}
    update(this.db, table, changed)
    register(this.db, info, {...old, ...changed})
  }

  /**
   * Raises the `ver` of a bill of any kind: whoever still sees its older state must load it again. `state` is what follows
   * for it from a later bill. Nobody has edited it: its time stays.
   */
  touch(billId: number, state: {receiptFlag?: number} = {}) {
    const {kind, ver} = this.bill(billId)
    update(this.db, kind, {id: billId, ver: ver + 1, ...state})
    update(this.db, 'bill', {id: billId, ver: ver + 1})
  }

  /** 1 enables, 0 disables; -1 makes a bill void for good: what it has booked is taken back. */
  setFlag<T extends Table>(table: T, id: number, flag: number, ver?: unknown): Saved {
    return this.db.transaction(() => {
      const info = infoOf(table)
      const isVoided = info.kind.voids && flag < 0
      // A later bill that stands in the way has often changed this one, too: it says more than that somebody has.
      const row = seenRow(this, info, id, ver, () => isVoided && refuseIfReferred(this.db, info, id))
      if (isVoided) this.voidParts(table, id)
      this.change(table, id, {flag} as Partial<RecordOf<T>>)
      const lines = Object.fromEntries(info.lists.map(({list}) => [list, this.linesOf(table, list, id)]))
      const changed = {...row, flag, ver: row.ver + 1}
      book(this, info, changed, lines)
      return savedAs(changed)
    })
  }

  private voidParts(table: Table, id: number) {
    for (const {owner, column, isLine, partOf} of referrers(table)) {
      if (!partOf || isLine || !infoOf(owner).kind.voids) continue
      const parts = this.db.all(sql`select id from ${name(owner)} where ${name(column)} = ${id} and flag >= 0`)
      for (const part of parts) this.setFlag(owner, part.id, -1)
    }
  }

  /** Rows as the app gets them, with captions if it asked for them by `wrapper`. */
  answer<T extends Table>(table: T, rows: Row[], sent: Sent): Answered<T>[] {
    const {all, kind} = seenTable(this.who, infoOf(table))
    if (sent.is('wrapper')) addCaptions(this.db, all, rows, this.who, kind.flags)
    return rows.map(row => toWire(all, row) as Answered<T>)
  }

  row(table: string, id: number): Row & Common {
    const row = this.db.get(sql`select * from ${name(table)} where id = ${id} and factoryId = ${this.who.factoryId}`)
    if (!row) throw new Refusal(`${infoOf(table).kind.title}不存在`)
    return parseJson(infoOf(table).own, row) as Row & Common
  }
  linesOf(table: string, list: string, billId: number): Row[] {
    const rows = this.db.all(sql`select * from ${name(lineTable(table, list))} where billId = ${billId} order by id`)
    const columns = infoOf(table).lists.find(lines => lines.list === list)?.columns ?? []
    return rows.map(row => parseJson(columns, row))
  }

  private besideDays(info: TableInfo, sent: Sent, key: string, where: Sql[], open?: Sql) {
    const ofAllDays = new Sent({...sent.fields, [`${key}Gte`]: undefined, [`${key}Lte`]: undefined})
    const conditions = [...where, ...conditionsOf(info, ofAllDays, this.who)]
    return besideDays(this.db, sent, key, {day: name(key), from: name(info.table), where: conditions, open})
  }

  private countOf({table, own}: TableInfo, sent: Sent, conditions: Sql[]): number {
    const isOfDays = daysIn(own).some(({name}) => sent.has(`${name}Gte`))
    // The plus leaves the choice to the index of the days, which has only theirs to count.
    const ours = isOfDays ? sql`+factoryId` : sql`factoryId`
    const all = join([sql`${ours} = ${this.who.factoryId}`, ...conditions], ' and ')
    const count = sql`select count(*) n from ${name(table)} where ${all}`
    return this.db.recall(JSON.stringify(count), () => this.db.get(count)?.n as number)
  }

  private sums({table, all}: TableInfo, fields: string[], conditions: Sql): Row {
    const columns = all.filter(column => fields.includes(column.name))
    if (!columns.length) return {}
    const totals = join(
      columns.map(({name: column}) => sql`ifnull(sum(${name(column)}), 0) ${name(column)}`),
      ', ',
    )
    const sums = this.db.get(sql`select ${totals} from ${name(table)} where ${conditions}`) ?? {}
    return Object.fromEntries(columns.map(({name, digits}) => [name, fromInt(sums[name], digits)]))
  }
}

function parseJson(columns: Column[], row: Row): Row {
  for (const {name, type} of columns)
    if (type === 'json' && typeof row[name] === 'string') row[name] = JSON.parse(row[name])
  return row
}

const asSent = (columns: Column[], row: Row): Row => {
  const digits = new Map(columns.map(column => [column.name, column.digits]))
  return Object.fromEntries(
    Object.entries(row).map(([name, value]) => [
      name,
      typeof value === 'number' ? fromInt(value, digits.get(name) ?? 0) : value,
    ]),
  )
}
