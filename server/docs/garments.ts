/*
 * Sorts a bill's lines into one table for each product and adds sums for the whole bill. In a
 * table, lines are grouped by colour and price, and each group is spread over the sizes. The sums
 * come from the lines themselves, not from the tables' totals.
 */
import {titleOf} from '@/core/names'
import {yuan} from '@/core/numberUtil'
import {addStyles} from '../figures/materialFacts'
import type {Books} from '../store/books'
import {namesOf} from '../store/captions'
import type {Row} from '../store/db'
import {idsIn} from '../store/fields'
import {sum} from '../store/num'
import {moneyCell, type Sheet, type Table} from './document'

type Line = {spec1Id: number; spec2Id: number; num: number; price?: number; total?: number}

/** Those that are used, in the style's order; those that it has lost since stand last. */
const inOrder = (own: number[], used: number[]) => [
  ...own.filter(id => used.includes(id)),
  ...new Set(used.filter(id => !own.includes(id))),
]

/**
 * No pieces give an empty cell rather than 0, so a size nobody ordered stays blank.
 */
const piecesOf = (lines: Line[]) => {
  const num = sum(lines.map(line => line.num))
  return num ? String(num) : ''
}
/**
 * Each total is rounded to whole cents before adding, so 0.1 and 0.2 give 30 / 100 = 0.3 without a
 * float's tail. A missing total counts as 0.
 */
const moneyOf = (lines: Line[]) => sum(lines.map(line => Math.round((line.total ?? 0) * 100))) / 100

/** What a client or workshop gets of each style: a row for each colour, and price, a column for each size. */
export function garmentTables(
  books: Books,
  lines: Row[],
  layout: {isPriced: boolean},
): Required<Pick<Sheet, 'tables' | 'sums'>> {
  // Without any price there are no amounts, not even 0.
  const isPriced = layout.isPriced && lines.some(line => line.price !== undefined)
  addStyles(lines, books)
  const names = namesOf(
    books.db,
    'dict',
    lines.flatMap(line => [line.spec1Id, line.spec2Id]),
  )
  const styles = [...Map.groupBy(lines, line => line.productId as number).values()]
  const tables = styles.map((lines): Table => {
    const [{productCode, productName, productImgIds, productSpec1Ids, productSpec2Ids} = {} as Row] = lines
    // With own ids 3, 1, 2 and used ids 2, 9, 3, 9 the order is 3, 2, 9.
    const colors = inOrder(
      idsIn(productSpec1Ids),
      lines.map(line => line.spec1Id),
    )
    const sizes = inOrder(
      idsIn(productSpec2Ids),
      lines.map(line => line.spec2Id),
    )
    // Serves colour rows and the total alike; its cells must keep the order of the head below. An
    // amount stays blank where none of its lines has a price.
    const rowOf = (name: string, lines: Line[], price: string) => [
      name,
      ...sizes.map(size => piecesOf(lines.filter(line => line.spec2Id === size))),
      piecesOf(lines),
      ...(isPriced ? [price, lines.some(line => line.price !== undefined) ? moneyCell(moneyOf(lines)) : ''] : []),
    ]
    // A colour sold at 50 and at 60 gets two rows. Without prices the key is undefined for all, so
    // each colour keeps one row.
    const alike = colors.flatMap(color => [
      ...Map.groupBy(lines.filter(line => line.spec1Id === color) as Line[], line =>
        isPriced ? line.price : undefined,
      ).values(),
    ])
    return {
      title: titleOf({code: productCode, name: productName}),
      picture: productImgIds?.split(',')[0],
      texts: 1,
      head: ['颜色', ...sizes.map(size => names.get(size) ?? ''), '数量', ...(isPriced ? ['单价', '金额'] : [])],
      rows: alike.map(lines => rowOf(names.get(lines[0]?.spec1Id ?? 0) ?? '', lines, String(lines[0]?.price ?? ''))),
      total: rowOf('小计', lines as Line[], ''),
    }
  })
  const all = lines as Line[]
  const sums: [string, string][] = [['总数量', `${piecesOf(all)}件`]]
  if (isPriced) sums.push(['总金额', yuan(moneyOf(all))])
  return {tables, sums}
}
