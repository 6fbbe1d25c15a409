import {numberUtil} from '@/core/numberUtil'
import {cellsOf} from '../ledger/planProgress'
import {gramsOf} from '../ledger/usage'
import {needsOf} from '../ops/produce/needs'
import type {Books} from '../store/books'
import {namesOf} from '../store/captions'
import {type Row, sql} from '../store/db'
import {idsIn} from '../store/fields'
import {fromInt, sum} from '../store/num'
import {companyName, type Sheet, type Table} from './document'

const shown = (num: number) => (num ? String(fromInt(num, 4)) : '')

const {ceilToFixed, toPercent} = numberUtil

/** What there must be for all of the plan's garments. Of yarn one garment takes a share of its weight. */
function materials(title: string, needs: Row[], isYarn = false): Table[] {
  if (!needs.length) return []
  const rows = needs.map(({qzCaption: {colorId, spec1Id, spec2Id, numUnit}, ...need}) => {
    const dosage = need.fabricDosage ?? need.accessoriesDosage
    return [
      [need.fabricCode ?? need.accessoriesCode, need.fabricName ?? need.accessoriesName].filter(Boolean).join(' '),
      [colorId, spec2Id, spec1Id].filter(Boolean).join(' '),
      isYarn ? toPercent(dosage) : String(dosage),
      `${ceilToFixed(need.stdDosage, 2)} ${numUnit}`,
    ]
  })
  return [{title, head: ['名称', '色号规格', '单件用量', '需要（含损耗）'], rows, texts: 2, widths: [3, 2, 1.2, 1.8]}]
}

/** What the workshop gets of a production plan. */
export function planSheet(books: Books, id: number): Sheet {
  const stored = books.find('producePlan', id)
  const {mainBean: plan} = books.get('producePlan', id)
  const style = books.find('style', stored.productId)
  const lines = cellsOf(books.db, id)
  const caption = (field: string): string => plan.qzCaption[field] ?? ''

  const used = (ids: string, field: 'spec1Id' | 'spec2Id') =>
    idsIn(ids).filter(id => lines.some(line => line[field] === id))
  const [colors, sizes] = [used(style.spec1Ids, 'spec1Id'), used(style.spec2Ids, 'spec2Id')]
  const total = (color?: number, size?: number) =>
    sum(lines.map(line => ((!color || line.spec1Id === color) && (!size || line.spec2Id === size) ? line.ordered : 0)))
  const row = (title: string, color?: number) => [
    title,
    ...sizes.map(size => shown(total(color, size))),
    shown(total(color)),
  ]
  const names = namesOf(books.db, 'dict', [...colors, ...sizes])
  const nameOf = (id: number) => names.get(id) ?? ''

  const processes = books.db.all(sql`select name from producePlan_processes line join process on process.id = processId
    where billId = ${id} order by line.id`)
  return {
    kind: 'sheet',
    company: companyName(books),
    title: '生产计划单',
    no: plan.billNo,
    picture: style.imgIds?.split(',')[0],
    facts: [
      ['款号', style.code ?? ''],
      ['款名', style.name],
      ['客户', caption('clientId')],
      ['交货日期', plan.plannedDeliveryDate],
      ['紧急程度', caption('urgencyFlag')],
      ['下单时间', plan.billTime.slice(0, 16)],
      ['下单人', caption('createdBy')],
      ['裁床单号', plan.outCroppingBillNo ?? ''],
      ['备注', plan.remark ?? ''],
    ],
    tables: [
      {
        title: '下单数量',
        texts: 1,
        widths: [2, ...sizes.map(() => 1), 1.2],
        head: ['颜色', ...sizes.map(nameOf), '合计'],
        rows: colors.map(color => row(nameOf(color), color)),
        total: row('合计'),
      },
      ...materials('面料', needsOf(books, 'fabric', stored).fabrics, !!gramsOf(books, style)),
      ...materials('辅料', needsOf(books, 'accessories', stored).accessories),
      {
        title: '工序',
        texts: 4,
        widths: [2, 2, 1.5, 1.5],
        head: ['工序', '加工厂或工人', '完成日期', '签字'],
        rows: processes.map((process, i) => [`${i + 1}. ${process.name}`, '', '', '']),
      },
    ],
  }
}
