/*
 * Turns the lines sent with a record into rows in stored form, and refuses a bill without amounts.
 * Each sent line is matched to an old one by its id or, lacking one, by the key columns if there
 * are any. A line that matches neither way gets a new id, yet may still take over fields from an
 * old line that names the same things.
 */
import type {Books} from './books'
import type {Row} from './db'
import {nameOfAny} from './names'
import {Refusal} from './refusal'
import {seenBy} from './seen'
import {idFrom} from './sent'
import type {Column, TableInfo} from './tables'
import {fromWire, valueFrom} from './wire'
import {newIds} from './write'

type Merging = {old: Row[]; billId: number; keeps: (name: string) => boolean; keepsAll: boolean}

/** The lines of a request. They keep their ids, since later bills point at them. */
export function mergeLines(books: Books, columns: Column[], sent: unknown, {old, billId, keeps, keepsAll}: Merging) {
  if (!Array.isArray(sent) || !sent.every(line => line && typeof line === 'object')) throw new Refusal('明细格式有误')
  const keys = columns.filter(column => column.key)
  const keyOf = (line: Row) => keys.map(({name}) => line[name]).join()
  const oldById = new Map(old.map(line => [line.id, line]))
  const oldByKey = new Map(keys.length ? old.map(line => [keyOf(line), line]) : [])
  // Ids go in as numbers and joined keys as strings, so id 5 and key "5" don't collide.
  const seen = new Set<number | string>()
  const changed = seenBy(books.who, columns)
  const nextId = newIds(books.db, sent.length)
  const alike = likeness(columns, sent, old)
  return sent
    .filter(line => keepsAll || hasAmount(columns, line))
    .map((line: Row): Row => {
      const sentId = idFrom(line.id)
      const isKnown = !sentId && keys.length
      const sentKey = isKnown ? Object.fromEntries(keys.map(key => [key.name, valueFrom(key, line[key.name])])) : {}
      const oldLine = isKnown ? oldByKey.get(keyOf(sentKey)) : oldById.get(sentId)
      if (sentId && !oldLine) throw new Refusal('明细已被修改，请刷新后再试', 'stale')
      const id = oldLine?.id ?? nextId()
      const merged: Row = {...fromWire(oldLine ? changed : columns, line, oldLine, keeps), id, billId}
      // Likeness only lends values: the line already has its new id. It is asked after `fromWire`,
      // so that refs are compared in stored form.
      const before = oldLine ? undefined : alike(merged)
      // Only a field absent from the request is filled; one sent as null stays empty.
      for (const {name, computed} of before ? columns : [])
        if (!computed && line[name] === undefined && keeps(name)) merged[name] = before?.[name]
      // The key is read from the merged row, since an edit by id can give a line the key of
      // another.
      if (seen.has(id) || (keys.length && seen.has(keyOf(merged)))) {
        const values = keys.map(key => ({value: merged[key.name], ref: key.ref})).filter(({value}) => value)
        const names = values.map(({value, ref}) => (ref ? nameOfAny(books.db, value) : value))
        throw new Refusal(`${names.join(' ') || '明细'}重复`)
      }
      seen.add(id).add(keyOf(merged))
      return merged
    })
}

/** Some forms send lines without ids. One that names the same things as an old one is that: what its form lacks stays. */
function likeness(columns: Column[], sent: Row[], old: Row[]) {
  const ids = new Set(sent.map(line => idFrom(line.id)))
  const left = old.filter(line => !ids.has(line.id))
  const refs = columns.filter(({type, computed}) => type === 'ref' && !computed)
  return (line: Row): Row | undefined => {
    const place = left.findIndex(other => refs.every(({name}) => line[name] === null || line[name] === other[name]))
    // Taking the match out lets it serve once: two sent lines for goods 7 get the first and the
    // second old line for 7, in that order.
    return place < 0 ? undefined : left.splice(place, 1)[0]
  }
}

const amountsOf = (columns: Column[]) => columns.filter(column => column.amount)

/** Whether a line says anything. */
function hasAmount(columns: Column[], line: Row) {
  const amounts = amountsOf(columns)
  // With `zero`, 0 counts as an amount and only null is empty; without it, a line whose amounts
  // are all 0 is dropped by `mergeLines`.
  const isThere = (value: unknown, zero?: boolean) => (zero ? value !== null : !!value)
  return !amounts.length || amounts.some(column => isThere(valueFrom(column, line[column.name]), column.zero))
}

/** A bill without any amount would say nothing. */
export function refuseEmpty({own, lists}: TableInfo, record: Row, lines: Record<string, Row[]>) {
  for (const {name, amount, zero} of amountsOf(own)) if (!record[name] && !zero) throw new Refusal(`请输入${amount}`)
  const counting = lists.filter(({columns}) => amountsOf(columns).length)
  const [first] = counting.flatMap(({columns}) => amountsOf(columns))
  // One line in one of these lists is enough, and a table whose lists have no amount columns
  // passes.
  if (first && !counting.some(({list}) => lines[list]?.length)) throw new Refusal(`请输入${first.amount}`)
}
