import {MaterialType} from '@/core/enums'
import type {MaterialInfo} from '@/core/material/usageLines'
import {numberUtil} from '@/core/numberUtil'
import {store} from '@/core/store'
import {noNumber, plainNumber, refuseFiner} from '@/core/typedNumber'
import {checkGrams} from '../bill-of-materials/flatten'
import {AccessoriesCopy, MatEditModuleStore} from '../bill-of-materials/matEditModuleStore'

const {accMul, isNumber, plus, toFixed} = numberUtil

/** The garments' sizes: names and ids in the same order. */
export type WeightsSource = {data: string[]; value: string[]}

export const accessorCopyItems = [
  {title: '使用辅料款式信息', state: AccessoriesCopy.materials},
  {title: '使用辅料规格信息', state: AccessoriesCopy.usages},
  {title: '不使用', state: AccessoriesCopy.none},
]

/** Two steps, first the fabrics and then the accessories, and for knitwear what a garment weighs. */
@store
export class MatMaterialSettingStore {
  step: 1 | 2 = 1
  /** The result has been handed over. */
  isSave = false
  /** Neighbouring sizes differ by `grading` grams. */
  enableGrading = false
  grading = ''
  /** Grams of one garment, by size id. */
  weights = new Map<string, string>()
  weightsSource: WeightsSource = {data: [], value: []}

  constructor(readonly matEditModuleStore: MatEditModuleStore) {}

  setUp(weightsSource?: WeightsSource, weights?: string) {
    if (weightsSource) this.weightsSource = weightsSource
    const stored = JSON.parse(weights || '{}')
    for (const id of this.weightsSource.value) if (stored[id]) this.weights.set(id, String(stored[id]))
    this.matEditModuleStore.fillNewColors()
  }
  get materialType() {
    return this.step === 1 ? MaterialType.Fabric : MaterialType.Accessories
  }

  setEnableGrading(isOn: boolean) {
    this.enableGrading = isOn
  }
  setGrading(grams: string) {
    if (!grams || isNumber(grams)) this.grading = grams
  }
  updateWeight(sizeId: string, typed: string) {
    if (typed && !isNumber(typed)) return
    this.matEditModuleStore.hasChanged = true
    this.weights.set(sizeId, typed)
    if (!this.enableGrading || !isNumber(this.grading)) return
    const sizes = this.weightsSource.value
    const from = sizes.indexOf(sizeId)
    for (const [place, id] of sizes.entries()) {
      const grams = plus(typed, accMul(this.grading, place - from))
      this.weights.set(id, typed && String(Math.max(0, toFixed(grams, 2))))
    }
  }

  /** As JSON, by size id. Fails with the message for the user where knitwear lacks one. */
  get weightsString(): string {
    const {weights, weightsSource, matEditModuleStore} = this
    if (!matEditModuleStore.isKnit) return '{}'
    const all = weightsSource.value.map((id, place) => {
      const grams = weights.get(id)
      checkGrams(weightsSource.data[place], grams)
      return [id, grams]
    })
    return JSON.stringify(Object.fromEntries(all))
  }

  toFabrics() {
    this.step = 1
  }
  /** Only once the fabrics are right. */
  toAccessories() {
    this.result(false)
    this.step = 2
  }
  /** What is handed over. Fails with the message for the user. */
  save(): [info: MaterialInfo, weights: string] {
    return [this.result(true), this.weightsString]
  }
  markSaved() {
    this.isSave = true
  }
  private result(isFinal: boolean) {
    const {fabriAttrition, accessoriesAttrition, choosedData} = this.matEditModuleStore
    for (const percent of [fabriAttrition, accessoriesAttrition]) {
      const loss = percent && plainNumber(percent)
      if (loss === undefined) throw new Error(`整体损耗：${noNumber}`)
      if (Number(loss) < 0) throw new Error('整体损耗不能小于0')
      refuseFiner(loss, 4, '整体损耗')
    }
    return choosedData(isFinal)
  }
}
