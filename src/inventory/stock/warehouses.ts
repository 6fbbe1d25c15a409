import type {FabricApi, ProductApi, RowFrom} from '@/core/api'
import {grouped} from '@/core/grouped'
import {sum} from '@/core/sum'

type MaterialStock = RowFrom<FabricApi['fabricInv']>
type GarmentStock = RowFrom<ProductApi['productInv']>
/** How much there is of one SKU in one warehouse; `purchaseNum` is ordered, and still to come. */
export type StockRow = Pick<MaterialStock, 'spec1Id' | 'spec2Id'> &
  Partial<Pick<MaterialStock, 'skuId' | 'invId' | 'invNum' | 'purchaseNum' | 'batchInvNum'>> &
  Partial<Pick<GarmentStock, 'defectNum' | 'scrapNum'>> & {
    /** Garments. */
    invName?: string
    batchNo?: string
    qzCaption?: {invId?: string; spec1Id?: string | {name?: string; colorNumHex?: string}; spec2Id?: string}
  }

/** Of garments each quality has a figure of its own. */
export type StockField = 'invNum' | 'defectNum' | 'scrapNum'

export type WarehouseStock = {id: number; name?: string; total: number; rows: StockRow[]}

/** In the order in which each warehouse comes first. */
export const byWarehouse = (rows: readonly StockRow[], field: StockField = 'invNum'): WarehouseStock[] =>
  [...grouped(rows, ({invId = 0}) => invId)].map(([id, own]) => ({
    id,
    name: own[0]?.invName ?? own[0]?.qzCaption?.invId,
    total: sum(own.map(row => row[field])),
    rows: own,
  }))

/** A row for each batch; what is awaited and has none yet has a row of its own. */
export const byBatch = (rows: readonly StockRow[]): StockRow[] =>
  rows.flatMap(({batchInvNum = [], ...row}) => {
    if (!batchInvNum.length && Number(row.purchaseNum)) return [{...row, batchNo: '', invNum: 0}]
    return batchInvNum.map(batch => ({...row, ...batch}))
  })
