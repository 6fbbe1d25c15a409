import {sum} from '@/core/sum'
import {inItsWords} from '../kinds/basedata/parameter'
import {finished} from '../kinds/purchase/order'
import type {Books} from '../store/books'
import type {Row} from '../store/db'
import type {ListsOf, RecordOf, Table} from '../store/kind'
import {type Column, infoOf} from '../store/tables'
import {companyName, moneyCell, type Sheet, type Table as SheetTable} from './document'
import {garmentTables} from './garments'

type Titles<Field extends string, Title = string> = Partial<Record<Field, Title>>

type Head<T extends Table> = {
  /** Where the kind's own doesn't say enough. */
  title?: (bill: Row) => string
  facts: Titles<
    (keyof RecordOf<T> & string) | 'phone' | 'addressDetail' | 'orderNos' | 'styleName',
    string | ((bill: Row) => string)
  >
  /** Adds what bill and lines don't hold themselves, such as their `unitName`. */
  more?: (bill: Row, lines: Row[], books: Books) => void
  /** What stands below the sum of all garments. */
  sums?: (bill: Row, books: Books) => [name: string, value: string][]
  /** Who signs it. */
  sign?: string
}

type Columns<T extends Table> = {
  /** The first `texts` columns hold texts, the others numbers. One that is empty in all lines is left out. */
  columns: ListsOf<T> extends {details: (infer Line)[]} ? Titles<(keyof Line & string) | 'unitName' | 'stocked'> : never
  texts: number
}

/** What of a bill is printed, and under which titles: its lines, or a grid for each style where they are garments. */
export type Layout<T extends Table> = LineLayout<T> | (Head<T> & {garments: {isPriced: boolean}})
export type LineLayout<T extends Table> = Head<T> & Columns<T>
/** What several layouts of lines have in common. */
export type PartialLayout<T extends Table> = Head<T>

/** Names where there are any, money to the cent, times to the minute, else the value itself. */
function shown(columns: Column[], row: Row, field: string): string {
  // Without a price there is no amount, not even 0.
  if (field === 'total' && row.price === undefined) return ''
  const value = row.qzCaption?.[field] ?? row[field] ?? ''
  const column = columns.find(column => column.name === field)
  if (column?.type === 'time') return String(value).slice(0, 16)
  return typeof value === 'number' && column?.digits === 2 ? moneyCell(value) : String(value)
}

export function billSheet<T extends Table>(books: Books, table: T, id: number, layout: Layout<T>): Sheet {
  const {mainBean, details: lines}: Row = books.get(table, id)
  const {kind, own, lists} = infoOf(table)
  layout.more?.(mainBean, lines, books)
  const named = (text: string) => inItsWords(books, text)
  const content =
    'garments' in layout
      ? garmentTables(books, lines, layout.garments)
      : {tables: [tableOf(layout, lines, lists[0]?.columns ?? [], mainBean, named)], sums: []}
  return {
    kind: 'sheet',
    company: companyName(books),
    title: named(layout.title?.(mainBean) ?? kind.title.replace(/单?$/, '单')),
    no: mainBean.billNo,
    facts: Object.entries(layout.facts as Record<string, string | ((bill: Row) => string)>).map(([field, title]) => [
      typeof title === 'string' ? title : title(mainBean),
      shown(own, mainBean, field),
    ]),
    tables: content.tables,
    sums: [...content.sums, ...(layout.sums?.(mainBean, books) ?? [])],
    ...(layout.sign && {sign: {title: layout.sign}}),
    ...(mainBean.flag < 0 ? {isVoid: true} : mainBean.receiptFlag === finished && {isFinished: true}),
  }
}

function tableOf<T extends Table>(
  layout: Columns<T>,
  lines: Row[],
  known: Column[],
  bill: Row,
  named: (title: string) => string,
): SheetTable {
  const all = Object.entries(layout.columns) as [string, string][]
  const isUsed = ([field]: [string, string], place: number) => !place || lines.some(line => shown(known, line, field))
  const columns = all.filter(isUsed)
  // Metres and kilograms have no sum together.
  const byUnit = [...Map.groupBy(lines, line => String(line.unitName))]
  const totals: Record<string, () => string> = {
    unitName: () => byUnit.map(([unit]) => unit).join('\n'),
    total: () => moneyCell(bill.totalSum),
    stocked: () => bill.stocked,
  }
  const quantityOf = (field: string) => byUnit.map(([, lines]) => sum(lines.map(line => line[field]))).join('\n')
  return {
    texts: all.slice(0, layout.texts).filter(isUsed).length,
    head: columns.map(([, title]) => named(title)),
    rows: lines.map(line => columns.map(([field]) => shown(known, line, field))),
    remarks: lines.map(line => line.remark ?? ''),
    total: columns.map(([field], place) => {
      if (!place) return '合计'
      return totals[field]?.() ?? (['num', 'originalNum'].includes(field) ? quantityOf(field) : '')
    }),
  }
}
