/*
 * Makes the contents of two kinds of garment label: one for the shelf with a barcode, and one sewn
 * in that tells materials and standards. Both read colour, size and style from the same subquery,
 * and both pass over a wanted variant that isn't found, so fewer labels than requests may come
 * back.
 */
import type {Books} from '../store/books'
import {sql} from '../store/db'
import {fromInt} from '../store/num'
import type {Label} from './document'

/**
 * Stands in brackets so that it can follow `from` like a table. Colour and size are inner joins,
 * so a variant without either gives no row, while a style without standard or safety category
 * still gives one, with null there. `sku.billId` holds the id of the style.
 */
const skus = sql`(select sku.*, style.factoryId, style.code, style.name, color.codeName color, size.codeName size,
    fabricIngredient, liningIngredient, fillerIngredient, standard.codeName standard, safety.codeName safety
  from style_skus sku join style on style.id = sku.billId
    join dict color on color.id = sku.spec1Id join dict size on size.id = sku.spec2Id
    left join dict standard on standard.id = execStdId left join dict safety on safety.id = securityCatId)`

/** What a label is about: a number is never cut, a name may be. */
export const headOf = (style?: {code?: string | null; name: string}) =>
  style?.code ? {title: style.code, name: style.name} : {title: style?.name ?? ''}

/** For the shelf: which garment it is. */
export function barcodeLabels({db, who}: Books, wanted: {skuId: number; copies: number}[]): Label[] {
  // With `flatMap` an empty array drops the entry and a single label is taken as it is. The name
  // moves up to be the title if there is no code, and then isn't repeated below.
  return wanted.flatMap(({skuId, copies}) => {
    const sku = db.get(sql`select * from ${skus} where id = ${skuId} and factoryId = ${who.factoryId}`)
    if (!sku) return []
    const {code, name, color, size, barcode} = sku
    return {title: code ?? name, marks: [`${size}　${color}`], lines: code ? [name] : [], barcode, copies}
  })
}

type Cell = {spec1Id: number; spec2Id: number; num: number}

/** Sewn into each of these garments: what it is made of. */
export function washLabels({db}: Books, styleId: number, cells: Cell[]): Label[] {
  // Read once for the whole style; the cells are then matched in memory.
  const rows = db.all(sql`select * from ${skus} where billId = ${styleId}`)
  return cells.flatMap(({spec1Id, spec2Id, num}) => {
    // Only colour and size together name a variant. A cell without a number gets no label either.
    const sku = rows.find(row => row.spec1Id === spec1Id && row.spec2Id === spec2Id)
    if (!sku || !num) return []
    const {code, name, color, size, fabricIngredient, liningIngredient, fillerIngredient, standard, safety} = sku
    // A part that has no contents disappears together with its heading, so no line ends in a bare
    // colon.
    const made = [
      ['面料成分', fabricIngredient],
      ['里料成分', liningIngredient],
      ['填充物', fillerIngredient],
    ].flatMap(([part, what]) => (what ? `${part}：${what}` : []))
    return {
      title: code ?? name,
      marks: [`${size}　${color}`],
      lines: [...made, ...[standard, safety].filter(Boolean)],
      barcode: sku.barcode,
      copies: fromInt(num, 4),
    }
  })
}
