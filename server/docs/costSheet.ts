/*
 * Shows how the cost price of one style comes about, as a sheet with a table each for fabrics,
 * accessories, processes and other costs. `costsOf` supplies the quantities and prices, and this
 * code adds names and formats them. Each table goes through `part`, which adds its subtotal and
 * leaves it out when it has no lines. Money stays in whole cents until a cell is written, so
 * adding it up loses nothing.
 */
import {yuan} from '@/core/numberUtil'
import {type CostLine, costsOf} from '../figures/usage'
import {fabricName} from '../kinds/basedata/parameter'
import type {Books} from '../store/books'
import {namesOf} from '../store/captions'
import type {Row} from '../store/db'
import {amountOf, fromInt, inYuan, sum} from '../store/num'
import {centsCell, companyName, type Sheet, type Table} from './document'

/**
 * `cells` is either one shorter than the head, leaving the last column to `cents`, or as long as
 * the head, with a text of its own there.
 */
type Priced = {cells: string[]; cents: number}

/** Nothing for an empty part. The last column is the money, which is added up below. */
function part(title: string, head: string[], lines: Priced[], layout: Partial<Table> = {}): Table[] {
  if (!lines.length) return []
  // With five headings, four cells get the money as their fifth. Five cells stay as they are,
  // which is how a note can stand where the amount would.
  const rows = lines.map(({cells, cents}) => [...cells, ...(cells.length < head.length ? [centsCell(cents)] : [])])
  const total = head.map((_, i): string => (i ? '' : '小计'))
  total[head.length - 1] = centsCell(sum(lines.map(line => line.cents)))
  return [{title, head, rows, total, texts: 1, ...layout}]
}

/** What one garment of a style costs, line by line. Its total is the cost price that lists show. */
export function costSheet(books: Books, id: number): Sheet {
  const style = books.find('style', id)
  const cost = costsOf(books, [style]).get(id)
  // `costsOf` is asked for this very style, so a missing answer is an error of the program and not
  // something to tell the user.
  if (!cost) throw new Error(`no costs of style ${id}`)
  const nameOf = namesIn(books, [cost.color, cost.size, ...cost.otherCosts.map(other => other.costTypeId)])
  const processes = books.referred('process', cost.processes, 'processId')
  return {
    kind: 'sheet',
    company: companyName(books),
    title: '成本核算表',
    no: style.label,
    picture: style.imgIds?.split(',')[0],
    facts: [
      ['款号', style.code ?? ''],
      ['款名', style.name],
      ['颜色', nameOf(cost.color)],
      ['核算规格', nameOf(cost.size)],
      ['销售价', style.salePrice ? yuan(fromInt(style.salePrice, 4)) : ''],
      ...(cost.unpriced.length ? [['没有价格', cost.unpriced.join('、')] satisfies [string, string]] : []),
    ],
    sums: [['成本价', inYuan(cost.cents)]],
    tables: [
      ...materials(books, fabricName(books), cost.fabrics),
      ...materials(books, '辅料', cost.accessories),
      ...part(
        '工序',
        ['工序', '工价'],
        cost.processes.map(({processId, price}) => ({
          cells: [processes.get(processId)?.name ?? ''],
          cents: amountOf(10_000, price),
        })),
      ),
      ...part(
        '其他费用',
        ['费用', '金额'],
        cost.otherCosts.map(({costTypeId, money}) => ({cells: [nameOf(costTypeId)], cents: money ?? 0})),
      ),
    ],
  }
}

/**
 * All lines of one call must be of the same kind, fabrics or accessories. Both share the map
 * `known`, where an accessory with id 5 would replace a fabric with id 5.
 */
function materials(books: Books, title: string, lines: CostLine[]): Table[] {
  const used = lines.map(({line}): Row => line)
  const known = new Map<number, Row>([
    ...books.referred('fabric', used, 'fabricId'),
    ...books.referred('accessories', used, 'accessoriesId'),
  ])
  // Colours, sizes and units all come from the same dictionary, so one lookup serves them all.
  const nameOf = namesIn(books, [
    ...used.flatMap(line => [line.colorId, line.spec1Id, line.spec2Id]),
    ...lines.flatMap(({units}) => [units.stockUnit, units.purchaseUnit]),
  ])
  const priced = lines.map(({line, quantity, price, units, cents}): Priced => {
    const {fabricId, accessoriesId, colorId, spec1Id, spec2Id}: Row = line
    // A material that isn't found leaves its name empty, and the line keeps its quantity and
    // price.
    const {code, name} = known.get(fabricId ?? accessoriesId) ?? {}
    const cells = [
      [code, name].filter(Boolean).join(' '),
      [colorId, spec2Id, spec1Id].map(nameOf).filter(Boolean).join(' '),
      `${quantity} ${nameOf(units.stockUnit)}`,
      `${fromInt(price, 4)} / ${nameOf(units.purchaseUnit)}`,
    ]
    // Undefined `cents` mean that stock and purchase units can't be converted. The line then says
    // so in the money column and counts as 0 in the subtotal.
    return {cells: cents === undefined ? [...cells, '缺换算率'] : cells, cents: cents ?? 0}
  })
  const head = ['名称', '色号规格', '用量（含损耗）', '单价', '金额']
  // `widths` has one share for each of the five headings, so the two change together.
  return part(title, head, priced, {texts: 2, widths: [3, 2, 1.5, 1.5, 1.2]})
}

function namesIn({db}: Books, ids: unknown[]): (id: unknown) => string {
  // Missing ids become 0 or NaN and are dropped before the lookup. Asked for later, they give '',
  // which callers filter out or print as an empty cell.
  const names = namesOf(db, 'dict', ids.map(Number).filter(Boolean))
  return id => names.get(Number(id)) ?? ''
}
