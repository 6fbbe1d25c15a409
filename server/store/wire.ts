import {now, today} from '../time'
import type {Row} from './db'
import {fromInt, short, toInt} from './num'
import {Refusal} from './refusal'
import {idFrom, idsFrom} from './sent'
import type {Column} from './tables'

/** A record as the app gets it. Empty fields are absent. */
export function toWire(columns: Column[], row: Row): Row {
  const result: Row = {}
  for (const {name, type, digits, asText, hidden} of columns) {
    const value = row[name]
    if (value == null || hidden) continue
    result[name] = digits ? fromInt(value, digits) : type === 'json' && asText ? JSON.stringify(value) : value
  }
  if (row.qzCaption) result.qzCaption = row.qzCaption
  if (row.qzDocCaptions) result.qzDocCaptions = row.qzDocCaptions
  return result
}

/** The described fields of a request, checked. Absent ones keep their old value where `keeps` says so, some always. */
export function fromWire(columns: Column[], sent: Row, old: Row | undefined, keeps: (name: string) => boolean): Row {
  const result: Row = {...old}
  for (const column of columns) {
    const {name, need, computed, once, amount} = column
    if (computed) result[name] ??= emptyOf(column)
    else if (!(old && (once || (sent[name] === undefined && keeps(name))))) {
      result[name] = valueFrom(column, sent[name]) ?? (amount ? 0 : null)
      if (column.type === 'day' || column.type === 'time') refuseOddYear(column, result[name])
      if (need && result[name] === null) throw new Refusal(`请填写${need}`)
    }
  }
  return result
}

/** What is entered lies within a lifetime: 0207 and 2072 are slips. */
const lifetime = 40 * 365

function refuseOddYear(column: Column, date: string | null) {
  if (date && (date < today(-lifetime) || date > now(lifetime)))
    throw new Refusal(`${titleOf(column)}的年份有误：${date.slice(0, 10)}`)
}

const emptyOf = ({type}: Column) =>
  type === 'ref' || type === 'json' ? null : type === 'number' || type === 'code' ? 0 : ''

/** Of fields that nearly every record has. */
const usualTitles: Record<string, string> = {remark: '备注', rem: '备注'}

/** For messages. */
export const titleOf = ({title, need, amount, name}: Column) => title ?? need ?? amount ?? usualTitles[name] ?? name

/** What is stored for a value from outside; null when it is empty. */
export function valueFrom(column: Column, value: unknown): string | number | object | null {
  const title = titleOf(column)
  if (column.type === 'ids') return idsFrom(value).join(',') || null
  if (column.type === 'json') return jsonFrom(value, title)
  if (column.type === 'ref') return idFrom(value) || null
  if (value == null || value === '') return null
  if (typeof value === 'object' && !(column.type === 'files' && Array.isArray(value)))
    throw new Refusal(`${title}格式有误`)
  switch (column.type) {
    case 'number': {
      const int = toInt(value, column.digits, title)
      if (int < 0 && !column.signed) throw new Refusal(`${title}不能小于0`)
      if (column.whole && int % 10 ** column.digits) throw new Refusal(`${title}应为整数：${short(value)}`)
      return int
    }
    case 'code': {
      const int = toInt(value, 0, title)
      if (!column.names?.[int]) throw new Refusal(`${title}不是可选的值：${short(value)}`)
      return int
    }
    case 'day':
      return dateFrom(value, title).slice(0, 10)
    case 'time': {
      const date = dateFrom(value, title)
      return date.length === 10 ? `${date} 00:00:00` : date.padEnd(19, ':00')
    }
    default:
      return textFrom(value, title) || null
  }
}

/** Longer than any remark, and short enough for every list that shows it. */
const longestText = 1000
const longestJson = 100_000

export function textFrom(value: unknown, title: string): string {
  const text = String(value).trim()
  if (text.length > longestText) throw new Refusal(`${title}最多${longestText}个字`)
  return text
}

/** Only objects and lists; some of the app's records send them as text. */
function jsonFrom(value: unknown, title: string): object | null {
  if (value == null || value === '') return null
  try {
    const json = typeof value === 'string' ? JSON.parse(value) : value
    if (typeof json === 'object' && JSON.stringify(json).length <= longestJson) return json
  } catch {
    // Falls through to the refusal.
  }
  throw new Refusal(`${title}格式有误`)
}

/** "2027-01-31" or with a time, as it was sent but for the T between them. */
export function dateFrom(value: unknown, title: string): string {
  const text = String(value).trim().replace('T', ' ')
  const [found, date] = /^(\d{4}-\d\d-\d\d)(?: (?:[01]\d|2[0-3]):[0-5]\d(?::[0-5]\d)?)?$/.exec(text) ?? []
  const time = Date.parse(`${date}T00:00:00Z`)
  if (!found || Number.isNaN(time) || new Date(time).toISOString().slice(0, 10) !== date)
    throw new Refusal(`${title}不是有效的日期：${short(value)}`)
  return found
}
