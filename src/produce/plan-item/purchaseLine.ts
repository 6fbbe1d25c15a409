import type {DocSvc} from '@/core/doc/docSvc'
import {numberUtil} from '@/core/numberUtil'

/** A fabric or accessory that a plan needs, as the server counts it. */
export type MaterialNeed = {actualDosage?: number | string; [field: string]: any}

const amountOf = ({purPrice, purchaseLackNum}: MaterialNeed) => {
  const total = numberUtil.accMul(Number(purPrice || 0), Number(purchaseLackNum || 0))
  return numberUtil.isNumber(total) ? numberUtil.stringValue(total, 2) : '0'
}

const common = (need: MaterialNeed, images: string, docSvc: DocSvc) => ({
  num: String(numberUtil.toFixed(need.purchaseLackNum || 0, 2)),
  invNum: need.invNum,
  price: need.purPrice,
  total: amountOf(need),
  imageUrls: docSvc.getImageUrlsByArr(need.qzDocCaptions?.[images]),
})

export const accessoriesLine = (need: MaterialNeed, docSvc: DocSvc) => ({
  ...common(need, 'accessoriesImgIds', docSvc),
  // The purchase screens know both materials' SKUs by this name.
  fabricSkuId: need.accessoriesSkuId,
  accessoriesId: need.accessoriesId,
  code: need.accessoriesCode,
  name: need.accessoriesName,
  unit: need.numUnit,
  unitName: need.qzCaption?.numUnit,
  purchaseNumUnitId: need.purchaseNumUnitId,
  purchaseNumUnitIdName: need.qzCaption?.purchaseNumUnitId,
  spec: need.spec1Id,
  specName: need.qzCaption?.spec1Id,
  spec2Id: need.spec2Id,
  spec2: need.qzCaption?.spec2Id,
  dosage: need.accessoriesDosage,
})

export const fabricLine = (need: MaterialNeed, docSvc: DocSvc) => ({
  ...common(need, 'fabricImgIds', docSvc),
  fabricSkuId: need.fabricSkuId,
  fabricId: need.fabricId,
  colorId: need.colorId,
  colorCode: need.qzCaption?.colorId,
  hexColor: need.hexColor,
  code: need.fabricCode,
  name: need.fabricName,
  unit: need.fabricUnit,
  unitName: need.qzCaption?.fabricUnit,
  dosage: need.stdDosage,
  providerId: need.fabricProviderId,
  provider: need.fabricProviderName,
  stockConversionRate: need.stockConversionRate,
  typeId: need.fabricType,
})
