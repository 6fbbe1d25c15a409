import type {MaterialSkuLine, SkuStock} from './skuLine'

/**
 * With what the chosen warehouse has: a line for each batch where fabric is kept by them. What is wanted is proposed for the
 * one of which there is most.
 */
export function withStock<Line extends MaterialSkuLine>(lines: Line[], stock: SkuStock[], isByBatch: boolean): Line[] {
  const bySku = new Map(stock.map(row => [String(row.skuId), row]))
  return lines.flatMap(line => {
    const {invNum = '0', purchaseNum = '0', batchInvNum = []} = bySku.get(String(line.skuId)) ?? {}
    if (!isByBatch) return [{...line, invNum, purchaseNum}]
    const batches = batchInvNum.length ? batchInvNum : [{batchNo: '0', invNum: '0'}]
    const [most] = [...batches].sort((a, b) => Number(b.invNum) - Number(a.invNum))
    return batches.map(batch => ({...line, ...batch, num: batch === most ? line.num : ''}))
  })
}
