/*
 * Puts into words what form rows keep beside their plain value. The exported functions each take
 * one row, and styleRows hands them over as that row's `said`. Fabrics and accessories give an
 * entry for the overall loss and then one per usage line, flattened over the colours; processes,
 * costs and weights give a single entry whose texts are keyed by title.
 */
import type {FormItem, Said} from '@/component/forms/form-store'
import {percentOf} from '@/core/material/arithmetic'
import {specsOf} from '@/core/material/specs'
import type {AccessoriesUsageLine, FabricUsageLine} from '@/core/material/usageLines'
import type {OtherCostLine, StyleFlow} from './record'

/** What stands in a style's rows beside their values, as people say it. */
type SaidBy = (row: FormItem) => Said[]

/**
 * Empty parts drop out, so a line without a colour code leaves no gap; a `false` from a condition
 * goes the same way.
 */
const named = (...words: unknown[]) => words.filter(Boolean).join(' ')
const byName = (texts: (readonly [title: string, text: unknown])[]): Said[] => [{says: Object.fromEntries(texts)}]

/**
 * A line's loss gets its sign as it stands, so 5 reads 5%, while the overall loss below goes
 * through percentOf first. A loss of 0 or none gives an empty text.
 */
const usage = ({dosage, attrition}: FabricUsageLine | AccessoriesUsageLine) => ({
  用量: dosage && Number(dosage),
  损耗: Number(attrition) ? `${attrition}%` : '',
})
const overall = (title: string, {paramSubValue: loss}: FormItem): Said => ({
  name: title,
  says: {整体损耗: Number(loss) ? `${percentOf(loss)}%` : ''},
})

export const fabricsSaid: SaidBy = row => [
  overall(row.title ?? '', row),
  ...((row.addtionValue ?? []) as FabricUsageLine[][]).flat().map(line => ({
    name: named(line.productColorName, line.name, line.colorCode, line.dosageAreaName),
    says: usage(line),
  })),
]

/**
 * The size is named only where the row's subValue is set, that is, where usage is kept for each
 * size.
 */
export const accessoriesSaid: SaidBy = row => [
  overall(row.title ?? '', row),
  ...((row.addtionValue ?? []) as AccessoriesUsageLine[][]).flat().map(line => ({
    name: named(line.productColorName, row.subValue && line.productSpec2Name, line.name, line.spec2, line.spec1),
    says: usage(line),
  })),
]

export const processesSaid: SaidBy = ({addtionValue}) => {
  const {data = []} = (addtionValue ?? {}) as Partial<StyleFlow>
  const prices = data.map(({name, price}) => [`${name} 加工价`, price && Number(price)] as const)
  return byName([['工序', data.map(({name}) => name).join('、')], ...prices])
}

export const costsSaid: SaidBy = ({addtionValue}) =>
  byName(((addtionValue ?? []) as OtherCostLine[]).map(({name, cost}) => [name, cost && Number(cost)]))

/** What one garment of each size weighs. */
export const weightsSaid: SaidBy = ({paramValue, addtionValue, paramSubValue}) => {
  // An empty text would make JSON.parse throw, hence the '{}'.
  const weights = JSON.parse(paramSubValue || '{}')
  const sizes = specsOf(String(paramValue ?? ''), ((addtionValue ?? []) as string[]).join())
  // Going by the chosen sizes leaves out weights still stored for sizes that were taken out.
  return byName(sizes.map(({id, name}) => [`${name} 克重`, weights[id]]))
}
