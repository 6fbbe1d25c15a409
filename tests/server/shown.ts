import {expect, test} from 'vitest'
import {valueAtPath} from '@/core/fieldPath'
import type {Row} from '../../server/store/db'
import {today} from '../../server/time'
import type {Life} from './life'

export type Report = {
  asks: string
  with?: Row
  /** Where the rows stand, if not in the answer's list: "mainBean", "fabrics". */
  at?: string
  /** The fields, then a line for each row; "=" is the sum over all, "-" says nothing. What a "#" begins is the reckoning. */
  shows: string
}

/** The last month, under a request's name for its days. */
export const month = (name: string) => ({
  [`${name}Gte`]: `${today(-30)} 00:00:00`,
  [`${name}Lte`]: `${today()} 23:59:59`,
})

const linesOf = (shows: string) =>
  shows
    .trim()
    .split('\n')
    .map(line => line.replace(/#.*/, '').trim().split(/\s+/))

function answered({answer, sessionId, names}: Life, {asks, with: sent, at}: Report, fields: string[]) {
  const {code, msg, data} = answer({apiKey: asks, sessionId, ...sent})
  if (code < 0) throw new Error(`${asks}: ${msg}`)
  const part = at ? valueAtPath(data, at) : data
  const rows: Row[] = part.rows ?? part.details ?? part.results ?? [part].flat()
  const textOf = (value: unknown) => names.get(value as number) ?? (String(value ?? '') || '-')
  const lineOf = (row: Row) => fields.map(field => textOf(row[field]))
  return [...rows.map(lineOf), ...(part.sum ? [['=', ...lineOf(part.sum).slice(1)]] : [])]
}

/** One test for each area. */
export const testShown = (week: Life, areas: Record<string, Report[]>) =>
  test.each(Object.entries(areas))('%s', (_area, reports) => {
    for (const report of reports) {
      const [fields = [], ...lines] = linesOf(report.shows)
      const texts = (rows: string[][]) => [report.asks, ...rows.map(row => row.join(' ')).sort()]
      expect.soft(texts(answered(week, report, fields))).toEqual(texts(lines))
    }
  })
