import type {MaterialRow} from '@/core/material/skuLine'
import {hexColorIn} from '@/core/material/specs'
import {type Material, matTypes} from '../fixed/goods'
import type {Books} from '../store/books'
import {addPictures, captioned, namesOf, pictured, telling} from '../store/captions'
import {anyOf, type Row, sql} from '../store/db'
import {idsIn} from '../store/fields'
import {fromInt} from '../store/num'
import {stockUnitNames} from './goodsFacts'

/**
 * What lines with a `fabricId` or an `accessoriesId` say of it: code, name, pictures, units, supplier, and the swatch of
 * a colour number. None of this is ever copied into a line, so it is as it is today.
 */
export function addMaterials(lines: Row[], material: Material, books: Books) {
  const found: Map<number, Row> = books.referred(material, lines, `${material}Id`)
  const all = [...found.values()]
  const units = namesOf(
    books.db,
    'dict',
    all.flatMap(record => [record.numUnit, record.numUnitIds, record.purchaseNumUnitId].filter(Boolean)),
  )
  const suppliers = namesOf(
    books.db,
    'provider',
    all.flatMap(record => record.providerId ?? []),
  )
  const colors = material === 'fabric' ? books.referred('dict', lines, 'colorId') : undefined

  for (const line of lines) {
    const record = found.get(line[`${material}Id`])
    if (!record) continue
    const unitId = material === 'fabric' ? record.numUnit : record.numUnitIds
    const unit = units.get(unitId) ?? ''
    const captions: Row = {[`${material}Unit`]: unit, [`${material}ProviderId`]: suppliers.get(record.providerId) ?? ''}
    Object.assign(line, {
      [`${material}Code`]: record.code ?? '',
      [`${material}Name`]: record.name,
      [`${material}ImgIds`]: record.imgIds ?? '',
      [`${material}Unit`]: unitId ?? '',
      [`${material}UnitName`]: unit,
    })
    if (colors) {
      const color = colors.get(line.colorId)
      line.fabricType = record.typeId ?? 1
      Object.assign(captions, {colorId: color?.codeName ?? '', colorNumHex: hexColorIn(color?.props) ?? ''})
    } else {
      Object.assign(line, {
        numUnit: unitId ?? '',
        purchaseNumUnitId: record.purchaseNumUnitId ?? '',
        accessoriesPurchaseUnitName: units.get(record.purchaseNumUnitId) ?? '',
      })
      captions.numUnit = unit
    }
    line.qzCaption = {...line.qzCaption, ...captions}
    if (record.imgIds) addPictures(line, `${material}ImgIds`, books.who)
  }
}

/** What the lines of bills say of their material, with the SKU's id and how its units convert. */
export function addGoods<R extends Row>(material: Material, lines: R[], books: Books): (R & MaterialRow)[] {
  addMaterials(lines, material, books)
  const records: Map<number, Row> = books.referred(material, lines, `${material}Id`)
  const skus = books.db.all(sql`select * from sku where matId ${anyOf(records.keys())}`)
  const keyOf = (...parts: unknown[]) => parts.map(part => part ?? 0).join()
  const ids = new Map(skus.map(sku => [keyOf(sku.matId, sku.spec1, sku.spec2), sku.id]))
  const units = stockUnitNames(records, matTypes[material], books)
  for (const line of lines as Row[]) {
    const matId = line[`${material}Id`]
    line.stockUnitName = units.get(matId) ?? ''
    line[`${material}SkuId`] = ids.get(keyOf(matId, line.colorId ?? line.spec1Id, line.spec2Id))
    const {stockConversionRate: rate, airGap} = records.get(matId) ?? {}
    if (line.stockConversionRate === undefined && rate) line.stockConversionRate = fromInt(rate, 6)
    // What has come keeps the one that it came with.
    if (line.originalNum === undefined && airGap) line.airGap = fromInt(airGap, 6)
  }
  return lines
}

/** What lines of garments say of their style, at which `field` points: also all its colours and sizes, in its own order. */
export function addStyles<R extends Row>(lines: R[], books: Books, field = 'productId') {
  const styles = books.referred('style', lines, field)
  const names = namesOf(
    books.db,
    'dict',
    [...styles.values()].flatMap(style => [style.numUnitId ?? 0, ...idsIn(style.spec1Ids), ...idsIn(style.spec2Ids)]),
  )
  const namesIn = (ids?: string | null) =>
    idsIn(ids)
      .map(id => names.get(id) ?? '')
      .join()
  return telling(lines, line => {
    const {code, name, imgIds, numUnitId, spec1Ids, spec2Ids} = styles.get(line[field]) ?? {}
    return {
      productCode: code ?? '',
      productName: name ?? '',
      productUnitName: names.get(numUnitId ?? 0) ?? '',
      productSpec1Ids: spec1Ids ?? '',
      productSpec2Ids: spec2Ids ?? '',
      ...captioned(line, {productSpec1Ids: namesIn(spec1Ids), productSpec2Ids: namesIn(spec2Ids)}),
      ...pictured(line, 'productImgIds', imgIds, books.who),
    }
  })
}
