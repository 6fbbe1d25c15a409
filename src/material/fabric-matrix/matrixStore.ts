import {FabricApi} from '@/core/api'
import {BizParamsStore} from '@/core/bizParamsStore'
import {DocSvc} from '@/core/doc/docSvc'
import {figure, fractionOf, sumOfShares} from '@/core/material/arithmetic'
import type {Id, MaterialFull} from '@/core/material/record'
import {hexColorIn, type SpecItem, specToSpecItems} from '@/core/material/specs'
import type {FabricUsageLine} from '@/core/material/usageLines'
import {numberUtil} from '@/core/numberUtil'
import {store} from '@/core/store'
import {factsOf} from '../bill-of-materials/flatten'
import {type ChosenMaterial, materialKey} from '../bill-of-materials/usageEntry'

export type ColorNumChoice = {colorId: Id; name: string; hexColor?: string}

/** A fabric that the style uses, in a colour number for each colour of the garments. */
export type FabricSlot = {
  /** As typed; the loss in percent. */
  dosage: string
  attrition: string
  fabricInfo?: ChosenMaterial
  /** In which the fabric comes; missing until it was asked for. */
  colorCardInfo?: ColorNumChoice[]
  /** By garment colour. */
  chosen: Map<string, ColorNumChoice>
}

export type MatrixParams = {
  spec1Infos?: {ids?: string; names?: string}
  /** A list for each garment colour. */
  fabrics?: FabricUsageLine[][]
  /** In percent. */
  overallAttrition?: string
}

/** One that the fabric has already isn't there twice. */
export const withNumber = (numbers: readonly ColorNumChoice[] = [], number: ColorNumChoice) =>
  numbers.some(({colorId}) => String(colorId) === String(number.colorId)) ? [...numbers] : [...numbers, number]

/** A, B, C … */
export const getSymbol = (place: number) => String.fromCharCode(65 + place)

@store
export class MatFabricEditStore {
  fabrics: FabricSlot[] = []
  colors: SpecItem[] = []
  overallAttrition = ''
  hasChanged = false

  constructor(
    private docSvc: DocSvc,
    private fabricApi: FabricApi,
    readonly bizParamStore: BizParamsStore,
  ) {}

  setup({spec1Infos, fabrics, overallAttrition = ''}: MatrixParams) {
    this.colors = specToSpecItems(spec1Infos?.ids, spec1Infos?.names)
    if (!this.colors.length) return
    this.overallAttrition = overallAttrition
    for (const line of fabrics?.flat() ?? []) this.take(line)
    if (!fabrics) this.addSlot()
  }
  /** Colours share a fabric's slot; one colour that takes the fabric twice needs two. */
  private take(line: FabricUsageLine) {
    const {colorId, colorCode = '', colorHex, productSpec1Id, productColorName = '', dosage, attrition} = line
    const color = String(productSpec1Id)
    if (!this.colors.some(({id}) => id === color)) this.colors.push({id: color, name: productColorName})
    const isFree = ({fabricInfo, chosen}: FabricSlot) =>
      String(fabricInfo?.fabricId) === String(line.fabricId) && !chosen.has(color)
    const slot = this.fabrics.find(isFree) ?? this.addSlot()
    if (!slot.fabricInfo)
      Object.assign(slot, {fabricInfo: line, dosage: String(dosage ?? ''), attrition: String(attrition ?? '')})
    slot.chosen.set(color, {colorId: colorId ?? '', name: colorCode, hexColor: colorHex})
  }

  addSlot(): FabricSlot {
    this.fabrics.push({dosage: '', attrition: '', chosen: new Map()})
    return this.fabrics.at(-1) as FabricSlot
  }
  removeSlot(slot: FabricSlot) {
    this.hasChanged = true
    this.fabrics = this.fabrics.filter(other => other !== slot)
  }
  /** What is no number is not taken. */
  set(slot: FabricSlot, field: 'dosage' | 'attrition', typed: string) {
    if (typed && !numberUtil.isNumber(typed)) return
    this.hasChanged = true
    slot[field] = typed
  }
  setOverallAttrition(typed: string) {
    if (typed && !numberUtil.isNumber(typed)) return
    this.hasChanged = true
    this.overallAttrition = typed
  }
  choose(slot: FabricSlot, color: SpecItem, number: ColorNumChoice) {
    this.hasChanged = true
    slot.chosen.set(color.id, number)
  }
  addColorNumber(slot: FabricSlot, number: ColorNumChoice) {
    slot.colorCardInfo = withNumber(slot.colorCardInfo, number)
  }

  get hasSelectFabric() {
    return this.fabrics.some(({fabricInfo}) => fabricInfo)
  }

  /** Another fabric comes in other colour numbers; the same one is only asked in which. */
  async load(slot: FabricSlot, id: string) {
    const {data} = await this.fabricApi.fabricDetail({id, wrapper: true})
    if (data) this.setFabric(slot, data)
  }
  private setFabric(slot: FabricSlot, {mainBean, purchaseProperties, details = []}: MaterialFull) {
    const isSame = !!slot.fabricInfo && materialKey(slot.fabricInfo) === String(mainBean.id)
    const [supplier] = purchaseProperties ?? []
    slot.colorCardInfo = details.map(({colorId = '', colorProps, qzCaption}) => ({
      colorId,
      name: qzCaption?.colorId ?? '',
      hexColor: hexColorIn(colorProps),
    }))
    const {colorCardId, price, qzCaption} = supplier ?? {}
    if (isSame) {
      Object.assign(slot.fabricInfo ?? {}, {colorCardId})
      return
    }
    this.hasChanged = true
    slot.fabricInfo = {colorCardId, price, provider: qzCaption?.providerId, ...mainBean}
    slot.chosen = new Map()
  }

  /** A list for each garment colour. Fails with the message for the user. */
  get selectedData(): FabricUsageLine[][] {
    const {fabrics, colors, bizParamStore} = this
    const empty = fabrics.findIndex(({dosage}) => !((figure(dosage) ?? 0) > 0))
    if (empty >= 0) throw new Error(`请填写【${getSymbol(empty)}】的用量`)
    const sum = numberUtil.toFixed(sumOfShares(fabrics.map(({dosage}) => dosage)), 2)
    if (bizParamStore.isKnit && sum !== 100) {
      qxlog(`纱线合计用量 ${sum}`)
      throw new Error('纱线用量合计不为100%，请确认输入是否正确')
    }
    return colors.map(({id, name}) =>
      fabrics.flatMap(({fabricInfo, chosen, dosage, attrition}, showOrder) => {
        if (!fabricInfo) return []
        const number = chosen.get(id)
        if (!number) throw new Error(`请先选择【${name}】【${getSymbol(showOrder)}】需要的色号`)
        const {colorId, name: colorCode, hexColor: colorHex} = number
        const place = {productSpec1Id: id, productColorName: name, showOrder}
        const fabric = {fabricId: materialKey(fabricInfo), ...factsOf(fabricInfo, 'numUnit', this.docSvc)}
        return [{...place, ...fabric, colorId, colorCode, colorHex, dosage, attrition}]
      }),
    )
  }
  /** As a fraction. */
  get overallLoss() {
    return String(fractionOf(this.overallAttrition))
  }
}
