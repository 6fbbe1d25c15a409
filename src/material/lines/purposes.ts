import {MaterialType} from '@/core/enums'

/** What material lines are filled in for. */
export type LinePurpose = 'usage' | 'order' | 'purchaseIn' | 'out' | 'in' | 'move'

export type ColumnName =
  'batchNo' | 'price' | 'num' | 'stockNum' | 'total' | 'invNum' | 'purchaseNum' | 'dosage' | 'attrition'

type Purpose = {
  columns: ColumnName[]
  /** In which a line must have something to be taken. */
  amount: 'num' | 'dosage'
  /** What of the supplier's prices is offered. */
  lastPrice?: 'lastPurOrderPrice' | 'lastPurInPrice'
  /** Where batches are kept: typed for what comes, or one line for each that is there. */
  batches?: 'typed' | 'stocked'
  /** Beside what is there, a quantity is typed. */
  showsStock?: true
}

export const purposes: Record<LinePurpose, Purpose> = {
  usage: {columns: ['dosage', 'attrition'], amount: 'dosage'},
  order: {columns: ['price', 'num', 'total'], amount: 'num', lastPrice: 'lastPurOrderPrice'},
  purchaseIn: {
    columns: ['batchNo', 'price', 'num', 'stockNum', 'total'],
    amount: 'num',
    lastPrice: 'lastPurInPrice',
    batches: 'typed',
  },
  out: {columns: ['batchNo', 'invNum', 'num'], amount: 'num', batches: 'stocked', showsStock: true},
  in: {columns: ['batchNo', 'invNum', 'num'], amount: 'num', batches: 'typed', showsStock: true},
  move: {columns: ['batchNo', 'invNum', 'purchaseNum', 'num'], amount: 'num', batches: 'stocked', showsStock: true},
}

/** What has a price is counted as it is bought, anything else as it is kept. */
export const unitIn = (purpose: LinePurpose) => (purposes[purpose].lastPrice ? 'purchaseUnitName' : 'stockUnitName')

export type LineSetting = {
  purpose: LinePurpose
  materialType: MaterialType
  /** The factory keeps fabric by batch. */
  keepsBatches: boolean
}

/** How these lines' batches are said, if at all. */
export const batchesOf = ({purpose, materialType, keepsBatches}: LineSetting) =>
  keepsBatches && materialType === MaterialType.Fabric ? purposes[purpose].batches : undefined
