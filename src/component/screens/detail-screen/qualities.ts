import type {Figure} from '@/component/basics/figures'
import {type ColorsAndSizes, type QualityRow, qualityKinds, sumByCell} from '@/component/quantities/quantity-grid'
import {ProductType} from '@/core/enums'
import type {TitledTable} from './quantityTables'

type Amount = string | number | undefined

/** As the headers of such bills have them. */
type Totals = {totalQualifiedNum?: Amount; totalDefectNum?: Amount; totalScrapNum?: Amount}

const totalsOf = (bill: Totals = {}) => ({
  [ProductType.qualified]: bill.totalQualifiedNum,
  [ProductType.defective]: bill.totalDefectNum,
  [ProductType.scraps]: bill.totalScrapNum,
})

/** How much came back or was stocked in of each quality. */
export const qualityFigures = (bill?: Totals): Figure[] =>
  qualityKinds.map(({type, title}) => ({title, value: totalsOf(bill)[type] ?? 0, unit: '件'}))

type Line = QualityRow & {qzCaption?: {spec1Id?: string; invId?: string}}

/** The same by colour and size, a table for each quality. Several lines of one cell count together. */
export const qualityTables = (style: ColorsAndSizes | undefined, lines: readonly Line[], bill?: Totals) =>
  qualityKinds.map(({type, title, qualityFlag}): TitledTable => {
    const own = lines.filter(line => Number(line.qualityFlag) === qualityFlag)
    return {
      title,
      style,
      sum: totalsOf(bill)[type] ?? 0,
      // As a rule one warehouse.
      note: [...new Set(own.map(line => line.qzCaption?.invId).filter(Boolean))].join('、') || undefined,
      cells: sumByCell(own),
    }
  })
