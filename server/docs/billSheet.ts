import type {Books} from '../store/books'
import type {Row} from '../store/db'
import type {ListsOf, RecordOf, Table} from '../store/kind'
import {type Column, infoOf} from '../store/tables'
import {companyName, type Sheet} from './document'

type Titles<Field extends string> = Partial<Record<Field, string>>

/** What of a bill is printed, and under which titles. */
export type Layout<T extends Table> = {
  /** Where the kind's own doesn't say enough. */
  title?: (bill: Row) => string
  facts: Titles<keyof RecordOf<T> & string>
  /** The first `texts` columns hold texts, the others numbers. */
  columns: ListsOf<T> extends {details: (infer Line)[]} ? Titles<(keyof Line & string) | 'unitName'> : never
  texts: number
  /** Which field of the bill is the sum of which column. */
  totals: Record<string, keyof RecordOf<T> & string>
  /** Adds what the lines don't hold themselves, such as their `unitName`. */
  more?: (bill: Row, lines: Row[], books: Books) => void
}

/** Names where there are any, money to the cent, else the value itself. */
function shown(columns: Column[], row: Row, field: string): string {
  const value = row.qzCaption?.[field] ?? row[field] ?? ''
  const isMoney = typeof value === 'number' && columns.find(column => column.name === field)?.digits === 2
  return isMoney ? value.toFixed(2) : String(value)
}

export function billSheet<T extends Table>(books: Books, table: T, id: number, layout: Layout<T>): Sheet {
  const {mainBean, details} = books.get(table, id)
  const facts = Object.entries(layout.facts) as [string, string][]
  const {kind, own, lists} = infoOf(table)
  const lines: Row[] = details
  layout.more?.(mainBean, lines, books)
  const ofLine = (line: Row, field: string) => shown(lists[0]?.columns ?? [], line, field)
  // A phone has no room for texts that nobody has written.
  const columns = (Object.entries(layout.columns) as [string, string][]).filter(
    ([field], place) => !place || place >= layout.texts || lines.some(line => ofLine(line, field)),
  )
  const ofBill = (field = '') => shown(own, mainBean, field)
  return {
    kind: 'sheet',
    company: companyName(books),
    title: layout.title?.(mainBean) ?? kind.title,
    no: mainBean.billNo,
    facts: facts.map(([field, title]) => [title, ofBill(field)]),
    tables: [
      {
        texts: layout.texts - (Object.keys(layout.columns).length - columns.length),
        widths: columns.map((_, i) => (i ? 1 : 2)),
        head: columns.map(([, title]) => title),
        rows: lines.map(line => columns.map(([field]) => ofLine(line, field))),
        total: columns.map(([field], i) => (i ? ofBill(layout.totals[field]) : '合计')),
      },
    ],
  }
}
