import {DictCodes} from '@/core/enums'
import {colorNumberType} from '../../fixed/dictTypes'
import {int, rate, ref} from '../../store/fields'

/**
 * What garments of a colour take: of cloth an amount in its stock unit, of yarn its share of their weight. Colours,
 * sizes and measures are those of style and material: disabled since, they stay in use.
 */
export const fabricUsage = {
  fabricId: ref('fabric', {need: '面料'}),
  colorId: ref('dict', {of: colorNumberType, title: '色号', retired: true}),
  dosage: rate({title: '面料用量'}),
  attrition: rate({title: '面料损耗'}),
  productSpec1Id: ref('dict', {of: DictCodes.Color, title: '成衣颜色', retired: true}),
  showOrder: int(),
  dosageArea: ref('dict', {of: DictCodes.FabricDosageArea, title: '用料类型'}),
}

/** The same by colour and size. */
export const accessoryUsage = {
  accessoriesId: ref('accessories', {need: '辅料'}),
  spec1Id: ref('dict', {of: DictCodes.AccessoriesSpec, title: '辅料规格', retired: true}),
  spec2Id: ref('dict', {of: DictCodes.AccessoriesColor, title: '辅料颜色', retired: true}),
  dosage: rate({title: '辅料用量'}),
  attrition: rate({title: '辅料损耗'}),
  productSpec1Id: ref('dict', {of: DictCodes.Color, title: '成衣颜色', retired: true}),
  productSpec2Id: ref('dict', {of: DictCodes.Size, title: '成衣尺码', retired: true}),
}

/**
 * A plan that went over to other materials keeps the lines of those it had, for what was made by then: the ids say between
 * which such turns a line counts. 0 is since ever, and until today.
 */
export const usedBetween = {cameAt: int({computed: true, hidden: true}), wentAt: int({computed: true, hidden: true})}
export type Span = {cameAt: number; wentAt: number}
/** What garments take from now on. */
export const isInUse = ({wentAt}: Span) => !wentAt

/** A usage line as a style or a plan keeps it. Without a colour or size it is for all of them. */
export type UsageLine = {
  productSpec1Id: number | null
  productSpec2Id?: number | null
  dosage: number | null
  attrition: number | null
}

/** Whether garments of this colour and size take what the line says. */
export const isFor = (line: UsageLine, cell: {spec1Id: number; spec2Id: number}) =>
  (!line.productSpec1Id || cell.spec1Id === line.productSpec1Id) &&
  (!line.productSpec2Id || cell.spec2Id === line.productSpec2Id)
