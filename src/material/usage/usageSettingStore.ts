import type {GroupColumn} from '@/component/lists/group-by-view'
import {AccessoriesApi, FabricApi} from '@/core/api'
import {BizParamsStore} from '@/core/bizParamsStore'
import {DictCodes, MaterialType} from '@/core/enums'
import type {Id, MaterialFull} from '@/core/material/record'
import {hexColorIn, specToSpecItems} from '@/core/material/specs'
import {SaveKey} from '@/core/saveKey'
import {store} from '@/core/store'
import {sum} from '@/core/sum'
import {MatEditModuleStore} from '../bill-of-materials/matEditModuleStore'
import {
  type ChosenMaterial,
  materialKey,
  typedUsage,
  type UsageDetail,
  type UsedMaterial,
  usageDecimals,
} from '../bill-of-materials/usageEntry'
import {CodeTableStore, type Entry} from '../names/codeTableStore'

/** Something that the material comes in. */
type Chip = {id: string; name: string; selected: boolean; swatch?: string}

/** One colour number, or one colour and measure. Its usages are read from the store when they are drawn. */
type UsageRow = {key: string; spec1Id: string; spec1: string; spec2Id?: string; spec2?: string; color?: string}

/** … under `num`, or the id of each size. */
type BySize = {[size: string]: string | undefined}

const isAmong = (types: readonly Pick<Entry, 'codeValue'>[], {codeValue}: Pick<Entry, 'codeValue'>) =>
  types.some(type => String(type.codeValue) === String(codeValue))

const typed = (title: string, key: string, width: number): GroupColumn => ({
  title,
  key,
  width,
  type: 'input',
  keyboardType: 'numeric',
  placeholder: '输入数量',
  batchEdit: true,
})

/** How much of one material garments of one colour take. */
@store
export class UsageSettingStore {
  materialType: UsedMaterial = MaterialType.Fabric
  /** As it was chosen, or as the bill has it. */
  materialInfo: ChosenMaterial = {}
  colorCardId?: Id
  /** Of fabric its colour numbers, of accessories their colours. */
  spec1s: Chip[] = []
  /** Of accessories their measures. */
  spec2s: Chip[] = []
  /** What was typed, by what it is for. It comes back when a chip is chosen again. */
  skus = new Map<string, string>()
  /** The losses that stored lines have of their own, by the same. */
  private losses = new Map<string, UsageDetail['attrition']>()
  /** What a usage is counted in: a price may be for another one. */
  unit = ''
  materialsSelectedId?: string
  /** What the bill says that the fabric is used for: that may have been disabled since. */
  private ownType?: Pick<Entry, 'codeValue' | 'codeName'>
  hasChanged = false
  private saveKey = new SaveKey()

  /** The colour of the garment that takes it. */
  get garment() {
    const {productSpec1s, curProductSpec1} = this.matEditModuleStore
    return productSpec1s.find(({id}) => id === curProductSpec1)?.name
  }

  constructor(
    readonly matEditModuleStore: MatEditModuleStore,
    private fabricApi: FabricApi,
    private accessoriesApi: AccessoriesApi,
    /** What fabrics are used for: main fabric, lining … */
    private types: CodeTableStore,
    private bizParamsStore: BizParamsStore,
  ) {
    types.setTable(DictCodes.FabricDosageArea)
  }

  open(materialType: UsedMaterial, materialInfo: ChosenMaterial) {
    this.materialType = materialType
    this.materialInfo = materialInfo
  }
  get isFabric() {
    return this.materialType === MaterialType.Fabric
  }
  /** Those that can be managed. */
  get enabledTypes() {
    return this.types.source
  }
  get materials() {
    const {enabledTypes, ownType} = this
    return ownType && !isAmong(enabledTypes, ownType) ? [...enabledTypes, ownType] : enabledTypes
  }
  get selectedMaterial() {
    return this.materials.find(({codeValue}) => String(codeValue) === this.materialsSelectedId)
  }
  get materialId() {
    return materialKey(this.materialInfo)
  }

  /** The sizes that have a usage each, if they have. */
  private get sizes() {
    const {useageBySpec, productSpec2s} = this.matEditModuleStore
    return !this.isFabric && useageBySpec ? productSpec2s : undefined
  }

  async fetchData() {
    const api = this.isFabric ? this.fabricApi.fabricDetail : this.accessoriesApi.accessoriesDetail
    const {data} = await api({id: this.materialId, wrapper: true})
    if (data) this.setup(data)
  }
  async fetchFabricDosageArea() {
    if (!this.isFabric) return
    const before = this.enabledTypes
    await this.types.fetchData()
    this.dropRemoved(before)
  }
  /** Whoever removes it here doesn't want it for this style either. */
  private dropRemoved(before: readonly Entry[]) {
    if (this.ownType && isAmong(before, this.ownType) && !isAmong(this.enabledTypes, this.ownType))
      this.ownType = undefined
  }

  /** What the material comes in, and what the garments' colour takes of it already. */
  private setup({mainBean, details = []}: MaterialFull) {
    const {spec1Ids, spec2Ids, colorCardId, qzCaption}: {[field: string]: any} = mainBean
    const chip = {selected: false}
    this.colorCardId = colorCardId
    this.unit = this.isFabric ? this.bizParamsStore.fabricStockUnit(mainBean) : (qzCaption?.numUnitIds ?? '')
    this.spec1s = this.isFabric
      ? details.map(({colorId, colorProps, qzCaption}) => ({
          ...chip,
          id: String(colorId),
          name: qzCaption?.colorId ?? '',
          swatch: hexColorIn(colorProps),
        }))
      : specToSpecItems(spec2Ids, qzCaption?.spec2Ids).map(color => ({...color, ...chip}))
    this.spec2s = this.isFabric ? [] : specToSpecItems(spec1Ids, qzCaption?.spec1Ids).map(spec => ({...spec, ...chip}))
    const {curProductSpec1 = '', usagesOf} = this.matEditModuleStore
    const used = usagesOf(this.materialType).get(curProductSpec1)?.get(this.materialId)
    this.skus.clear()
    for (const detail of used?.details ?? []) this.take(detail)
  }
  private take({spec1Id, spec1, spec2Id, spec2, colorHex, num, nums, attrition, ...detail}: UsageDetail) {
    if (this.isFabric) {
      const {dosageArea, dosageAreaName = ''} = detail
      if (dosageArea) {
        this.materialsSelectedId = String(dosageArea)
        this.ownType = {codeValue: String(dosageArea), codeName: dosageAreaName}
      }
      this.tick(this.spec1s, spec1Id, spec1, colorHex)
      const key = String(spec1Id)
      // Body and pocket may be of the same cloth: here it has one usage, which is that of both.
      const before = this.skus.get(key)
      this.skus.set(key, before ? String(sum([before, num])) : (num ?? ''))
      this.losses.set(key, attrition)
      return
    }
    this.tick(this.spec1s, spec2Id, spec2)
    this.tick(this.spec2s, spec1Id, spec1)
    const key = `${spec2Id}_${spec1Id}`
    this.losses.set(key, attrition)
    this.skus.set(key, num ?? nums?.at(-1)?.num ?? '')
    for (const size of nums ?? []) this.skus.set(`${key}_${size.id}`, size.num ?? '')
  }
  /** What the bill uses stays to be seen, also where the material no longer comes in it. */
  private tick(chips: Chip[], id: Id | undefined, name = '', swatch?: string) {
    if (!id) return
    const chip = chips.find(chip => chip.id === String(id))
    if (chip) chip.selected = true
    else chips.push({id: String(id), name, swatch, selected: true})
  }

  toggle(chips: Chip[], place: number) {
    const chip = chips[place]
    if (!chip) return
    chip.selected = !chip.selected
    this.hasChanged = true
  }
  toggleType(place: number) {
    const code = String(this.materials[place]?.codeValue)
    this.materialsSelectedId = code === this.materialsSelectedId ? undefined : code
    this.hasChanged = true
  }

  /** It is the material's from then on, whatever becomes of the usage. */
  async addAccessoriesSpec(codeName: string, isSpec: boolean) {
    const typeId = isSpec ? DictCodes.AccessoriesSpec : DictCodes.AccessoriesColor
    const {appendAccessoriesSpec1, appendAccessoriesColor} = this.accessoriesApi
    const {data} = await this.saveKey.send({
      content: () => ({accessoriesId: this.materialId, dict: {typeId, codeName}}),
      post: (jsonParam, hashKey) => (isSpec ? appendAccessoriesSpec1 : appendAccessoriesColor)({jsonParam, hashKey}),
    })
    this.addChip(isSpec ? this.spec2s : this.spec1s, {id: String(data.codeValue), name: codeName})
  }
  addChip(chips: Chip[], {id, name, swatch}: Omit<Chip, 'selected'>) {
    this.tick(chips, id, name, swatch)
    this.hasChanged = true
  }

  get rows(): (UsageRow & BySize)[] {
    const [firsts, seconds] = [this.spec1s, this.spec2s].map(chips => chips.filter(({selected}) => selected))
    if (this.isFabric)
      return (firsts ?? []).map(({id, name, swatch}) => this.rowOf({key: id, spec1Id: id, spec1: name, color: swatch}))
    return (firsts ?? []).flatMap(color =>
      (seconds ?? []).map(spec =>
        this.rowOf({
          key: `${color.id}_${spec.id}`,
          spec1Id: spec.id,
          spec1: spec.name,
          spec2Id: color.id,
          spec2: color.name,
        }),
      ),
    )
  }
  /** A key that is typed draws its own cell alone. */
  private rowOf(row: UsageRow): UsageRow {
    const {skus, sizes} = this
    const usage = (key: string) => ({get: () => skus.get(key) ?? '', enumerable: true, configurable: true})
    const usages = sizes ? sizes.map(({id}) => [id, usage(`${row.key}_${id}`)]) : [['num', usage(row.key)]]
    return Object.defineProperties({...row, id: row.key}, Object.fromEntries(usages))
  }

  get uiConfigs(): GroupColumn[] {
    const {isFabric, sizes} = this
    const unit = isFabric && this.matEditModuleStore.isKnit ? '%' : this.unit
    const usage = `用量${unit && `(${unit})`}`
    return [
      {title: isFabric ? '色号' : '颜色', key: isFabric ? 'spec1' : 'spec2', width: 80, type: 'fabricColor'},
      {title: '规格', key: 'spec1', width: isFabric ? 0 : 80},
      ...(sizes?.map(({id, name}) => typed(name, id, 80)) ?? [typed(usage, 'num', isFabric ? 230 : 180)]),
    ]
  }

  updateSkuNum(text: string, place: number, column: string) {
    const row = this.rows[place]
    if (!row) return
    this.hasChanged = true
    this.skus.set(this.sizes ? `${row.key}_${column}` : row.key, text)
  }
  setAll(text: string, column: string) {
    for (const place of this.rows.keys()) this.updateSkuNum(text, place, column)
  }

  /** Fails with the message for the user where something typed is no usage. */
  get selectedData(): UsageDetail[] {
    const {rows, sizes, isFabric, selectedMaterial, materialInfo} = this
    const {garment} = this
    const {isKnit} = this.matEditModuleStore
    const details = rows.flatMap(({key, color, spec1Id, spec1, spec2Id, spec2}): UsageDetail[] => {
      const name = [garment && `【${garment}】`, materialInfo.name, spec2, spec1].filter(Boolean).join(' ')
      const attrition = this.losses.get(key)
      if (isFabric) {
        const num = typedUsage(this.skus.get(key), name, usageDecimals(isKnit))
        if (!num) throw new Error(`${name}：请输入用量`)
        const {codeValue: dosageArea, codeName: dosageAreaName} = selectedMaterial ?? {}
        return [{spec1Id, spec1, num, attrition, colorHex: color, dosageArea, dosageAreaName}]
      }
      const specs = {spec1Id, spec1, spec2Id, spec2, attrition}
      if (!sizes) {
        const num = typedUsage(this.skus.get(key), name)
        return num ? [{...specs, num}] : []
      }
      const nums = sizes.flatMap(size => {
        const num = typedUsage(this.skus.get(`${key}_${size.id}`), `${name} ${size.name}`)
        return num ? [{...size, num}] : []
      })
      return nums.length ? [{...specs, nums}] : []
    })
    if (rows.length && !details.length) throw new Error('请输入用量')
    return details
  }

  /** Without anything ticked the material stands there without a usage. */
  confirm() {
    this.matEditModuleStore.addMaterial(this.materialInfo, this.selectedData, this.materialType)
  }
}
