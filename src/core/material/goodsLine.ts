import {MaterialType} from '@/core/enums'
import type {Numeric} from '@/core/numberUtil'
import {type Id, type Pictures, text} from './record'
import {type LineContext, type MaterialSkuLine, untyped} from './skuLine'
import type {Units} from './units'

/** A line of a bill that can be about fabric, accessories or garments: the server names them all alike. */
export type GoodsRow = {
  id?: Id
  matId: Id
  skuId?: Id
  matCode?: string
  matName?: string
  matImgIds?: string
  matUnitName?: string
  spec1Id?: Id
  spec2Id?: Id
  batchNo?: string
  num?: Numeric
  price?: Numeric
  invNum?: Numeric
  qzCaption?: {
    /** That of a colour number may come with its swatch. */
    spec1Id?: string | {name?: string; colorNumHex?: string}
    spec2Id?: string
    fabricColorNumHex?: string
  }
  qzDocCaptions?: {matImgIds?: Pictures}
}

/** In warehouses everything is counted in its stock unit. */
const stockUnits: Units = {purchaseUnit: undefined, stockUnit: undefined, isConverted: false, rate: 1}

export function lineOfGoods(row: GoodsRow, {materialType, picturesOf}: Omit<LineContext, 'settings'>): MaterialSkuLine {
  const {spec1Id: spec1, spec2Id: spec2, fabricColorNumHex} = row.qzCaption ?? {}
  const isNamed = typeof spec1 === 'object'
  return {
    ...untyped,
    materialType,
    id: row.id,
    matId: row.matId,
    skuId: row.skuId,
    code: text(row.matCode),
    name: text(row.matName),
    imageUrls: picturesOf(row.qzDocCaptions?.matImgIds, row.matImgIds),
    spec1Id: row.spec1Id,
    spec1: text(isNamed ? spec1.name : spec1),
    spec2Id: row.spec2Id,
    spec2: materialType === MaterialType.Fabric ? '' : text(spec2),
    hexColor: isNamed ? spec1.colorNumHex : fabricColorNumHex,
    units: stockUnits,
    purchaseUnitName: text(row.matUnitName),
    stockUnitName: text(row.matUnitName),
    num: text(row.num),
    price: text(row.price),
    batchNo: text(row.batchNo),
    invNum: row.invNum ?? '0',
    purchaseNum: '0',
  }
}
