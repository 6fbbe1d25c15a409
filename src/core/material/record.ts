import type {ImageUrlItem} from '@/core/doc/docSvc'
import type {Numeric} from '@/core/numberUtil'
import type {UnitFields} from './units'

export type Id = number | string

type Captions = Record<string, string | undefined>
export type Pictures = Record<string, string[] | undefined>[]
export type PicturesOf = (pictures?: Pictures | null, fileIds?: string) => ImageUrlItem[]

/** A field as it is shown and typed: nothing is an empty text. */
export const text = (value: unknown) => (value == null ? '' : String(value))

/** A fabric or yarn that garments of one colour use, as a style holds it. */
export type ProductFabric = {
  id?: Id
  fabricId: Id
  fabricCode?: string
  fabricName?: string
  fabricImgIds?: string
  /** The colour number. */
  colorId?: Id
  /** An amount in the stock unit; of a yarn its share of the garment's weight. */
  dosage?: Numeric
  attrition?: Numeric
  price?: Numeric
  fabricUnit?: Id
  /** 1 cloth, 2 yarn. */
  fabricType?: Id
  productSpec1Id?: Id
  showOrder?: number
  /** Main fabric, lining … */
  dosageArea?: Id
  qzCaption?: Omit<Captions, 'colorId'> & {colorId?: {colorNumName?: string; colorNumHex?: string}}
  qzDocCaptions?: {fabricImgIds?: Pictures}
}

/** An accessory that garments of one colour and size use. Its own `spec1` is its measure, `spec2` its colour. */
export type ProductAccessories = {
  id?: Id
  accessoriesId: Id
  accessoriesCode?: string
  accessoriesName?: string
  accessoriesImgIds?: string
  spec1Id?: Id
  spec2Id?: Id
  productSpec1Id?: Id
  productSpec2Id?: Id
  dosage?: Numeric
  attrition?: Numeric
  price?: Numeric
  accessoriesUnit?: Id
  accessoriesPurchaseUnitName?: string
  qzCaption?: Captions
  qzDocCaptions?: {accessoriesImgIds?: Pictures}
}

/** What of a style's header its materials hang on. */
export type MaterialHeader = {
  spec1Ids?: string
  spec2Ids?: string
  productionType?: number | string
  /** Fractions. */
  overallAttrition?: Numeric
  accessoriesOverallAttrition?: Numeric
  /** 1: accessories have a usage for each size. */
  accessoriesSplitSpecs?: number | string
  qzCaption?: Captions
}

/** A style as it is read and saved, as far as its materials go. */
export type ProductMaterials = {
  product: MaterialHeader
  fabrics?: ProductFabric[]
  accessories?: ProductAccessories[]
  /** Grams of one garment, by size id. */
  spec2FabricWeightMapping?: Record<string, Numeric>
}

/** A supplier of a material. The first one is its main supplier and says its price, per purchase unit. */
export type PurchaseProperty = {
  providerId: Id
  price?: Numeric
  /** The supplier's colour card, by its code. */
  colorCardId?: Id
  qzCaption?: Captions
}

/** A fabric in one colour number, or an accessory in one measure and colour. */
export type MaterialSku = {
  id: Id
  colorId?: Id
  /** JSON text with the swatch's `hexColor`. */
  colorProps?: string
  spec1Id?: Id
  spec2Id?: Id
  price?: Numeric
  qzCaption?: Captions
}

/** A fabric or an accessory as it is read whole. */
export type MaterialFull = {
  mainBean: UnitFields & {
    id: Id
    code?: string
    name: string
    imgIds?: string
    /** Of fabric, in percent: what purchases begin with. */
    airGap?: Numeric
    /** Of fabric, where no supplier has one of his own. */
    price?: Numeric
    qzCaption?: Captions
    qzDocCaptions?: {imgIds?: Pictures}
  }
  purchaseProperties?: PurchaseProperty[]
  details?: MaterialSku[]
}
