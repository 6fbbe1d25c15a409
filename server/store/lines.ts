import type {Books} from './books'
import type {Row} from './db'
import {nameOfAny} from './names'
import {Refusal} from './refusal'
import {seenBy} from './seen'
import {idFrom} from './sent'
import type {Column, TableInfo} from './tables'
import {fromWire, valueFrom} from './wire'
import {newIds} from './write'

/** The lines of a request. They keep their ids, since later bills point at them. */
export function mergeLines(
  books: Books,
  columns: Column[],
  sent: unknown,
  old: Row[],
  billId: number,
  keepsAll: boolean,
): Row[] {
  if (!Array.isArray(sent) || !sent.every(line => line && typeof line === 'object')) throw new Refusal('明细格式有误')
  const keys = columns.filter(column => column.key)
  const keyOf = (line: Row) => keys.map(({name}) => line[name]).join()
  const oldById = new Map(old.map(line => [line.id, line]))
  const oldByKey = new Map(keys.length ? old.map(line => [keyOf(line), line]) : [])
  const seen = new Set<number | string>()
  const changed = seenBy(books.who, columns)
  const nextId = newIds(books.db, sent.length)
  return sent
    .filter(line => keepsAll || hasAmount(columns, line))
    .map((line: Row): Row => {
      const sentId = idFrom(line.id)
      const isKnown = !sentId && keys.length
      const sentKey = isKnown ? Object.fromEntries(keys.map(key => [key.name, valueFrom(key, line[key.name])])) : {}
      const oldLine = isKnown ? oldByKey.get(keyOf(sentKey)) : oldById.get(sentId)
      if (sentId && !oldLine) throw new Refusal('明细已被修改，请刷新后再试', 'stale')
      const id = oldLine?.id ?? nextId()
      const merged = {...fromWire(oldLine ? changed : columns, line, oldLine, () => keepsAll), id, billId}
      if (seen.has(id) || (keys.length && seen.has(keyOf(merged)))) {
        const values = keys.map(key => ({value: (merged as Row)[key.name], ref: key.ref})).filter(({value}) => value)
        const names = values.map(({value, ref}) => (ref ? nameOfAny(books.db, value) : value))
        throw new Refusal(`${names.join(' ') || '明细'}重复`)
      }
      seen.add(id).add(keyOf(merged))
      return merged
    })
}

const amountsOf = (columns: Column[]) => columns.filter(column => column.amount)

/** Whether a line says anything. */
function hasAmount(columns: Column[], line: Row) {
  const amounts = amountsOf(columns)
  const isThere = (value: unknown, zero?: boolean) => (zero ? value !== null : !!value)
  return !amounts.length || amounts.some(column => isThere(valueFrom(column, line[column.name]), column.zero))
}

/** A bill without any amount would say nothing. */
export function refuseEmpty({own, lists}: TableInfo, record: Row, lines: Record<string, Row[]>) {
  for (const {name, amount, zero} of amountsOf(own)) if (!record[name] && !zero) throw new Refusal(`请输入${amount}`)
  const counting = lists.filter(({columns}) => amountsOf(columns).length)
  const [first] = counting.flatMap(({columns}) => amountsOf(columns))
  if (first && !counting.some(({list}) => lines[list]?.length)) throw new Refusal(`请输入${first.amount}`)
}
