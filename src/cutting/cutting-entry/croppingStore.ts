import type {ChipItem} from '@/component/choosers/chip-select-view'
import {imageRow, inputRow} from '@/component/forms/form-store'
import {type ColorsAndSizes, specsOf} from '@/component/quantities/quantity-grid'
import {named} from '@/component/quantities/size-table-input/templates'
import {EditStore, type Id, newQuantities, type SaveRequest} from '@/component/screens/edit-screen'
import {type AnswerOf, ProduceApi} from '@/core/api'
import {cellKey} from '@/core/cell'
import {grouped} from '@/core/grouped'
import {numberUtil} from '@/core/numberUtil'
import {store} from '@/core/store'
import {sum} from '@/core/sum'
import {plainNumber} from '@/core/typedNumber'
import {farTooMuch} from '../cutSheet'

type Spec = ChipItem & {id: string}

/** One lay: so many layers of one colour in one size, made into so many bundles. */
export type Lay = {spec1Id: string; spec1: string; num: string; pack: string}

/** Of a colour in a size; `rest` is still to be cut, or waits for its tickets. */
type Planned = {ordered: number; cut: number; rest: number}

const specs = (ids?: string, names?: string): Spec[] => named(ids, names).map(spec => ({...spec, selected: false}))

/** "M码", but never "均码码". */
export const titleOfSize = ({name}: {name: string}) => (name.endsWith('码') ? name : `${name}码`)

const numberOf = (text: string) => Number(plainNumber(text) ?? 0)
const isCount = (text: string) => Number.isInteger(numberOf(text)) && numberOf(text) > 0

const piecesOf = (lay?: Lay) => (lay ? numberUtil.accMul(numberOf(lay.num), numberOf(lay.pack)) : 0)

type Line = AnswerOf<ProduceApi['cutSheetDetail']>['details'][number]
type Sheet = {
  mainBean?: {planNo?: string}
  matProductInfo?: {matProductCode?: string}
  details?: Line[]
}

/** A new cutting record. Its lays stand by size, in the order in which the sizes were chosen. */
@store
export class CutSheetsCroppingStore extends EditStore<'remark' | 'attachmentDocId'> {
  protected hasDefaults = true
  protected isFinal = true
  sheetId?: Id
  /** By style and plan. */
  about = ''
  spec1s: Spec[] = []
  spec2s: Spec[] = []
  source = new Map<string, Lay[]>()
  /** The colours and sizes that the plan makes: nothing else can be cut for it. */
  private cells = new Map<string, Planned>()

  constructor(readonly produceApi: ProduceApi) {
    super()
  }
  setup(sheetId: Id, productInfo?: ColorsAndSizes) {
    const {spec1Ids, spec1Names, spec2Ids, spec2Names} = specsOf(productInfo) ?? {}
    this.sheetId = sheetId
    this.spec1s = specs(spec1Ids, spec1Names)
    this.spec2s = specs(spec2Ids, spec2Names)
  }
  protected async read() {
    return this.produceApi.cutSheetDetail({id: this.sheetId, wrapper: true})
  }
  protected show({mainBean, matProductInfo, details = []}: Sheet = {}) {
    this.about = [matProductInfo?.matProductCode, mainBean?.planNo].filter(Boolean).join(' · ')
    this.takeCells(details)
    super.show()
  }
  private takeCells(details: Line[] = []) {
    const made = details.filter(({num}) => Number(num) > 0)
    this.cells = new Map(
      made.map(({spec1Id, spec2Id, num, croppedNum, diffNum}) => [
        cellKey(spec1Id, spec2Id),
        {ordered: Number(num), cut: Number(croppedNum ?? 0), rest: Number(diffNum ?? 0)},
      ]),
    )
  }
  protected get basis() {
    return [...this.cells]
  }
  /** Somebody else has entered what was cut, perhaps the same, or less was ordered. */
  protected async renew() {
    this.takeCells((await this.read()).data?.details)
    return newQuantities
  }
  /** What is still to be cut of a colour in a size. */
  restOf(size: string, color: string) {
    return this.cells.get(cellKey(color, size))?.rest ?? 0
  }
  get farTooMuch() {
    const lays = [...this.source].flatMap(([size, lays]) =>
      lays.map(lay => ({...lay, key: cellKey(lay.spec1Id, size)})),
    )
    return farTooMuch(
      [...grouped(lays, ({key}) => key)].map(([key, same]) => {
        const {ordered = 0, cut = 0} = this.cells.get(key) ?? {}
        const size = this.spec2s.find(({id}) => key.endsWith(`_${id}`))
        return {name: `${same[0]?.spec1} ${size?.name}`, num: sum(same.map(piecesOf)), ordered, cut}
      }),
    )
  }
  /** Of the chosen colours those in which a size is made. */
  colorsOf(size: string) {
    return this.selectedSpec1Items.filter(({id}) => this.cells.has(cellKey(id, size)))
  }
  protected rows() {
    return [
      inputRow('remark' as const, '备注'),
      imageRow('attachmentDocId' as const, '附件', undefined, {maxNumberOFImage: 6, numberOFCol: 4, group: '附件'}),
    ]
  }

  get selectedSpec1Items() {
    return this.spec1s.filter(({selected}) => selected)
  }
  get selectedSpec2Items() {
    return this.spec2s.filter(({selected}) => selected)
  }
  private get lays() {
    return [...this.source.values()].flat()
  }
  get totalPack() {
    return sum(this.lays.filter(({num}) => numberOf(num) > 0).map(({pack}) => plainNumber(pack)))
  }
  get totalNum() {
    return sum(this.lays.map(piecesOf))
  }

  onChooseSpecItem(isColor: boolean, place: number) {
    const spec = (isColor ? this.spec1s : this.spec2s)[place]
    if (!spec) return
    spec.selected = !spec.selected
    if (!isColor) {
      if (spec.selected) this.source.set(spec.id, this.colorsOf(spec.id).map(newLay))
      else this.source.delete(spec.id)
      return
    }
    for (const [size, lays] of this.source) {
      const others = lays.filter(({spec1Id}) => spec1Id !== spec.id)
      this.source.set(size, this.colorsOf(size).some(({id}) => id === spec.id) ? [...lays, newLay(spec)] : others)
    }
  }
  /** The same colour may be laid several times. */
  addLay(size: string, color: Spec) {
    this.source.set(size, [...(this.source.get(size) ?? []), newLay(color)])
  }
  removeLay(size: string, place: number) {
    this.source.set(size, this.source.get(size)?.filter((_, at) => at !== place) ?? [])
  }
  changeLay(size: string, place: number, fields: Partial<Lay>) {
    Object.assign(this.source.get(size)?.[place] ?? {}, fields)
  }
  changeAll(size: string, fields: Partial<Lay>) {
    for (const lay of this.source.get(size) ?? []) Object.assign(lay, fields)
  }

  /** Chips alone are quickly chosen again. */
  protected get entered() {
    return this.lays.filter(({num}) => num)
  }

  /** Lays without layers are left out. What has layers must be right: none is lost without a word. */
  private linesOf(size: string, lays: Lay[]) {
    const [title] = this.spec2s.filter(({id}) => id === size).map(titleOfSize)
    return lays.flatMap(({spec1Id, spec1, num, pack}) => {
      if (!num.trim() || plainNumber(num) === '0') return []
      if (!isCount(num)) throw new Error(`${title} ${spec1}：层数应为大于0的整数`)
      if (!isCount(pack)) throw new Error(`${title} ${spec1}：包数应为大于0的整数`)
      const {cut = 0, rest = 0} = this.cells.get(cellKey(spec1Id, size)) ?? {}
      // Once nothing is left, what was cut tells whether somebody else has entered more.
      const seen = rest || -cut
      return [{spec1Id, spec2Id: size, packageCount: plainNumber(pack), num: plainNumber(num), seen}]
    })
  }
  protected content() {
    const preDetails = [...this.source].flatMap(([size, lays]) => this.linesOf(size, lays))
    if (!preDetails.length) throw new Error('请录入裁床明细!')
    return {mainBean: {relBillId: this.sheetId, ...this.params}, preDetails}
  }
  protected write(request: SaveRequest) {
    return this.produceApi.updateCutSheetRecord(request)
  }
}

const newLay = ({id, name}: Spec): Lay => ({spec1Id: id, spec1: name, num: '', pack: '1'})
