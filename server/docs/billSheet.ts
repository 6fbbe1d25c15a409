import {finished} from '../kinds/purchase/order'
import type {Books} from '../store/books'
import type {Row} from '../store/db'
import type {ListsOf, RecordOf, Table} from '../store/kind'
import {type Column, infoOf} from '../store/tables'
import {companyName, type Sheet, type Table as SheetTable} from './document'
import {garmentTables} from './garments'

type Titles<Field extends string> = Partial<Record<Field, string>>

type Head<T extends Table> = {
  /** Where the kind's own doesn't say enough. */
  title?: (bill: Row) => string
  facts: Titles<(keyof RecordOf<T> & string) | 'phone' | 'addressDetail'>
  /** Adds what bill and lines don't hold themselves, such as their `unitName`. */
  more?: (bill: Row, lines: Row[], books: Books) => void
  /** Who signs it. */
  sign?: string
}

type Columns<T extends Table> = {
  /** The first `texts` columns hold texts, the others numbers. */
  columns: ListsOf<T> extends {details: (infer Line)[]} ? Titles<(keyof Line & string) | 'unitName'> : never
  texts: number
  /** Which field of the bill is the sum of which column. */
  totals: Record<string, keyof RecordOf<T> & string>
}

/** What of a bill is printed, and under which titles: its lines, or a grid for each style where they are garments. */
export type Layout<T extends Table> = LineLayout<T> | (Head<T> & {garments: {isPriced: boolean}})
export type LineLayout<T extends Table> = Head<T> & Columns<T>
/** What several layouts of lines have in common. */
export type PartialLayout<T extends Table> = Head<T> & Pick<Columns<T>, 'totals'>

/** Names where there are any, money to the cent, times to the minute, else the value itself. */
function shown(columns: Column[], row: Row, field: string): string {
  const value = row.qzCaption?.[field] ?? row[field] ?? ''
  const column = columns.find(column => column.name === field)
  if (column?.type === 'time') return String(value).slice(0, 16)
  return typeof value === 'number' && column?.digits === 2 ? value.toFixed(2) : String(value)
}

export function billSheet<T extends Table>(books: Books, table: T, id: number, layout: Layout<T>): Sheet {
  const {mainBean, details} = books.get(table, id)
  const {kind, own, lists} = infoOf(table)
  const lines: Row[] = details
  layout.more?.(mainBean, lines, books)
  const ofBill = (field = '') => shown(own, mainBean, field)
  return {
    kind: 'sheet',
    company: companyName(books),
    title: layout.title?.(mainBean) ?? kind.title,
    no: mainBean.billNo,
    facts: (Object.entries(layout.facts) as [string, string][]).map(([field, title]) => [title, ofBill(field)]),
    ...('garments' in layout
      ? garmentTables(books, lines, layout.garments)
      : {tables: [tableOf(layout, lines, lists[0]?.columns ?? [], ofBill)]}),
    ...(layout.sign && {sign: {title: layout.sign}}),
    ...(mainBean.flag < 0 ? {isVoid: true} : mainBean.receiptFlag === finished && {isFinished: true}),
  }
}

function tableOf<T extends Table>(
  layout: Columns<T>,
  lines: Row[],
  known: Column[],
  ofBill: (field?: string) => string,
): SheetTable {
  // Metres and kilograms have no sum.
  const isMixed = new Set(lines.map(line => line.unitName ?? line.qzCaption?.originalNumUnitId)).size > 1
  // A phone has no room for texts that nobody has written.
  const columns = (Object.entries(layout.columns) as [string, string][]).filter(
    ([field], place) => !place || place >= layout.texts || lines.some(line => shown(known, line, field)),
  )
  return {
    texts: layout.texts - (Object.keys(layout.columns).length - columns.length),
    head: columns.map(([, title]) => title),
    rows: lines.map(line => columns.map(([field]) => shown(known, line, field))),
    total: columns.map(([field], i) => {
      if (!i) return '合计'
      const total = layout.totals[field]
      return total === 'totalNum' && isMixed ? '' : ofBill(total)
    }),
  }
}
