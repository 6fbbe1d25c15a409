import {cellsOf} from '../ledger/planProgress'
import type {Books} from '../store/books'
import {anyOf, sql} from '../store/db'
import {fromInt} from '../store/num'
import type {Label} from './document'

const skus = sql`(select sku.*, style.factoryId, style.code, style.name, color.codeName color, size.codeName size,
    fabricIngredient, standard.codeName standard, safety.codeName safety
  from style_skus sku join style on style.id = sku.billId
    join dict color on color.id = sku.spec1Id join dict size on size.id = sku.spec2Id
    left join dict standard on standard.id = execStdId left join dict safety on safety.id = securityCatId)`

/** For the shelf: which garment it is. */
export function barcodeLabels({db, who}: Books, wanted: {skuId: number; copies: number}[]): Label[] {
  return wanted.flatMap(({skuId, copies}) => {
    const sku = db.get(sql`select * from ${skus} where id = ${skuId} and factoryId = ${who.factoryId}`)
    return sku ? {title: sku.code, lines: [sku.name, `${sku.color}　${sku.size}`], barcode: sku.barcode, copies} : []
  })
}

/** Sewn into each garment of a plan: what it is made of. */
export function washLabels({db}: Books, planId: number): Label[] {
  const copies = new Map(cellsOf(db, planId).map(({id, ordered}) => [id, Math.ceil(fromInt(ordered, 4))]))
  const rows = db.all(sql`select * from ${skus} where id ${anyOf(copies.keys())}`)
  return rows.map(({id, code, color, size, fabricIngredient, standard, safety, barcode}) => ({
    title: `${code}　${color}　${size}`,
    lines: [fabricIngredient && `成分：${fabricIngredient}`, standard, safety].filter(Boolean),
    barcode,
    copies: copies.get(id) ?? 0,
  }))
}
