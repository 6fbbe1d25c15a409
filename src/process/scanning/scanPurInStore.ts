import {byCell, type Cells, sumByCell} from '@/component/quantities/quantity-grid'
import {askedTogether} from '@/component/screens/scan-camera/askedTogether'
import type {ScanStore} from '@/component/screens/scan-camera/scanStore'
import {type Answered, ProcessApi, ProduceApi} from '@/core/api'
import {cellKey} from '@/core/cell'
import type {Doubt} from '@/core/doubts'
import {numberUtil} from '@/core/numberUtil'
import {refusedOf} from '@/core/request/errors'
import {SaveKey} from '@/core/saveKey'
import {store} from '@/core/store'
import {sum} from '@/core/sum'
import {textOf} from '@/core/textOf'
import {plainNumber, quantityProblem} from '@/core/typedNumber'
import {type Agreed, agreedFor, otherPrice, otherPrices} from '../process-bill/agreed'
import {moreThanAwaited, tooMany} from '../process-bill/tooMany'
import {withKey} from '../process-bill/work'

type Id = number | string

/** Goes with a bundle and comes back with it. */
type DistributionCard = {
  id: number
  /** As it is printed on the card: "第12扎". */
  bundleNo?: number
  producePlanId: number
  spec1Id: number
  spec2Id: number
  productSkuId?: number
  num: number
  /** Of one piece, in grams. */
  fabricWeight: number
  simpleProductInfo?: Style
  qzCaption?: {spec1Id?: string; spec2Id?: string}
}
type Style = {matProductId: number; matProductCode?: string; productionType?: Answered<'style'>['productionType']}

/** What a card brought, until some of it is found to be defective or scrap. */
export type ScanPurInItem = {
  bundleNo?: number
  spec1Id: Id
  spec2Id: Id
  spec1Name: string
  spec2Name: string
  skuId?: Id
  num: number
  qualified: number
  defective?: number
  scraps?: number
  fabricWeight: number
  cardId: number
  /** The card's own text. */
  shortKey: string
}

/** From whom it is, what he has done, and what he gets for a piece. */
export type ScanChoice = {
  processId: Id
  processName: string
  vuzavadId: Id
  vuzavadName: string
  price: string
  /** By cell, what he still had when he was chosen. */
  awaited?: Cells
  /** What was agreed with him by now. */
  agreed?: readonly Agreed[]
}

const {accMul, ceilToFixed, minus, plus} = numberUtil
const yarn = 2

export const titleOf = ({
  bundleNo,
  spec1Name,
  spec2Name,
}: Pick<ScanPurInItem, 'bundleNo' | 'spec1Name' | 'spec2Name'>) =>
  `${bundleNo ? `第${bundleNo}扎　` : ''}${spec1Name}，${spec2Name}`

/** In kilograms. */
export const weightOf = ({fabricWeight, num}: ScanPurInItem) => ceilToFixed(accMul(accMul(fabricWeight, num), 0.001), 3)

/** Cards of one plan that are scanned one after another, and received together. */
@store
export class ScanPurInStore {
  producePlanId?: number
  productInfo?: Style
  source: ScanPurInItem[] = []
  processInfo?: ScanChoice
  isSaving = false
  private saveKey = new SaveKey()
  private cardOf = askedTogether<DistributionCard | undefined>(
    shortLink => this.produceApi.fenfakaInfo({shortLink, ...this.asked}),
    shortLinks => this.produceApi.fenfakaInfos({shortLinks, ...this.asked}),
  )
  private sent?: ReturnType<ScanPurInStore['contentOf']>
  /** A bill that was saved though its answer was lost, and isn't what is meant any more: the next one takes its place. */
  private instead?: number
  /** What the cards of a save without an answer had brought: if it was done, a scan says what is still good in them. */
  private brought = new Map<number, number>()

  constructor(
    private produceApi: ProduceApi,
    private processApi: ProcessApi,
  ) {}

  setup() {
    this.producePlanId = undefined
    this.productInfo = undefined
    this.source = []
    this.processInfo = undefined
  }
  setProcessInfo(choice: ScanChoice) {
    this.processInfo = choice
  }
  setSaving(isSaving: boolean) {
    this.isSaving = isSaving
  }

  private get asked() {
    return {...(!this.productInfo && {includeMatProduct: 1}), wrapper: true}
  }
  get scanedFenFaCard() {
    return this.source.map(({shortKey}) => shortKey)
  }
  /** A save was never answered. */
  get mayBeSaved() {
    return this.saveKey.isUnsure
  }
  get isYarn() {
    return Number(this.productInfo?.productionType) === yarn
  }
  get qualifiedCount() {
    return sum(this.source.map(({qualified}) => qualified))
  }
  get defectiveCount() {
    return sum(this.source.map(({defective}) => defective))
  }
  get scrapsCount() {
    return sum(this.source.map(({scraps}) => scraps))
  }
  get qualifiedWeightCount() {
    return sum(this.source.map(weightOf))
  }

  /** All qualities together. */
  get scanned() {
    const nameOf = (key: string) => {
      const row = this.source.find(({spec1Id, spec2Id}) => cellKey(spec1Id, spec2Id) === key)
      return `${row?.spec1Name} ${row?.spec2Name}`
    }
    return {cells: sumByCell(this.source), total: sum(this.source.map(({num}) => num)), nameOf}
  }

  /** Somebody may have received from him since he was chosen. What a lost answer has done itself is no news. */
  async renewAwaited() {
    const {processInfo, producePlanId, source} = this
    if (!processInfo || !source.length || this.mayBeSaved || this.instead) return
    const {processId, vuzavadId: processingVuzavadId} = processInfo
    const {data} = await this.produceApi.prepareForReceive({producePlanId, processId, processingVuzavadId})
    const agreed: Agreed[] = data?.details ?? []
    this.setProcessInfo({...processInfo, agreed, awaited: byCell(agreed)})
  }

  /** What was scanned beyond what he still has, as far as that is known. */
  get tooMany() {
    const {scanned, processInfo} = this
    const {awaited} = processInfo ?? {}
    return awaited ? tooMany({...scanned, awaited}) : []
  }

  /** What comes in and is mostly a slip of the finger. */
  get doubts(): Doubt[] {
    const {scanned, processInfo: {price, agreed} = {}} = this
    const known = agreedFor(agreed, scanned.cells)
    return [moreThanAwaited(this.tooMany), otherPrice(price, known), otherPrices(price, known, scanned)]
  }

  /** Answers the card; nothing for one that is there already. */
  async parseShortKey(shortLink: string, inTurn?: () => Promise<void>): Promise<DistributionCard | undefined> {
    const data = await this.cardOf(shortLink)
    // The first one says of which plan the others have to be.
    await inTurn?.()
    if (!data) throw new Error('没有找到这张分发卡')
    // Those whose plan was known when this one was asked for have been taken away.
    if (!this.productInfo && !data.simpleProductInfo) return this.parseShortKey(shortLink, inTurn)
    // Typed by hand, its code may be written in another way.
    if (this.source.some(({cardId}) => cardId === data.id)) return
    this.add(data, shortLink)
    return data
  }
  private add(card: DistributionCard, shortKey: string) {
    const {id: cardId, bundleNo, producePlanId, spec1Id, spec2Id, productSkuId: skuId, fabricWeight} = card
    const num = this.brought.get(cardId) ?? card.num
    if (this.producePlanId && this.producePlanId !== producePlanId) throw new Error('一次只能接收一个计划单')
    this.producePlanId = producePlanId
    this.productInfo ??= card.simpleProductInfo
    const {spec1Id: spec1Name = '', spec2Id: spec2Name = ''} = card.qzCaption ?? {}
    const cell = {spec1Id, spec2Id, spec1Name, spec2Name, skuId}
    this.source = [...this.source, {...cell, bundleNo, num, qualified: num, fabricWeight, cardId, shortKey}]
  }
  remove({shortKey}: ScanPurInItem) {
    this.source = this.source.filter(row => row.shortKey !== shortKey)
    this.beginAnew()
  }
  /** The bill that has them stays as it is. */
  private drop(rows: ScanPurInItem[]) {
    for (const row of rows) {
      this.remove(row)
      this.brought.delete(row.cardId)
    }
    if (rows.length) this.instead = undefined
  }
  /** With the last card its plan has gone, too. */
  private beginAnew() {
    if (!this.source.length) this.setup()
  }

  /** Fails with the message for the user. An empty text takes the quantity back. */
  updateUnQualifiedNum(row: ScanPurInItem, isDefective: boolean, text: string) {
    const typed = plainNumber(text)
    if (text && (quantityProblem(text) || typed?.includes('.'))) throw new Error('数量输入有误!')
    const changed = {...row, [isDefective ? 'defective' : 'scraps']: text ? Number(typed) : undefined}
    const qualified = minus(row.num, plus(changed.defective, changed.scraps))
    if (qualified < 0) throw new Error(`次品和残品数量不能大于总数【${row.num}】!`)
    this.source = this.source.map(shown => (shown.shortKey === row.shortKey ? {...changed, qualified} : shown))
  }

  /** `setAside` gets the cards that are refused. */
  async save(setAside?: ScanStore['setAside']) {
    if (!this.source.length) throw new Error('请扫描分发卡获取接收数据!')
    if (!this.processInfo) throw new Error('请先选择加工厂!')
    try {
      await this.saveKey.send({
        content: time => ({...this.contentOf(this.source, time), ...(this.instead && {instead: this.instead})}),
        post: this.post,
        change: this.settled,
      })
    } catch (error) {
      if (this.mayBeSaved) this.keepBrought()
      const refused = refusedOf(error)
      const rows = this.source.filter(({cardId}) => refused[cardId])
      this.drop(rows)
      setAside?.(
        rows.map(({cardId, shortKey, ...row}) => ({code: shortKey, title: titleOf(row), refusal: refused[cardId]})),
      )
      throw error
    }
    this.forget()
  }
  private keepBrought() {
    for (const {cardId, num} of this.source) this.brought.set(cardId, num)
  }
  private post({instead, ...sent}: ReturnType<ScanPurInStore['contentOf']> & {instead?: number}, hashKey: string) {
    this.sent = sent
    return this.processApi.updatePurInBill(withKey({...sent, mainBean: {...sent.mainBean, instead}}, hashKey))
  }
  private isSent({cardId}: ScanPurInItem) {
    return !!this.sent?.mainBean.cards.split(',').includes(String(cardId))
  }
  /** What was sent before the answer was lost has been received. */
  private settled({data}: {data: {id: number}}) {
    const before = this.source.filter(this.isSent)
    const isSame = textOf(this.contentOf(before, this.sent?.mainBean.billTime ?? '')) === textOf(this.sent)
    this.instead = isSame ? undefined : data.id
    if (isSame) this.source = this.source.filter(row => !before.includes(row))
  }
  private contentOf(source: ScanPurInItem[], billTime: string) {
    const {producePlanId, productInfo, processInfo} = this
    const {vuzavadId: processVuzavadId, processId, price} = processInfo ?? {}
    const lineOf = ({spec1Id, spec2Id, skuId}: ScanPurInItem, qualityFlag: number, num = 0) =>
      num > 0 ? [{qualityFlag, num, price, productId: productInfo?.matProductId, spec1Id, spec2Id, skuId}] : []
    return {
      // The server receives no card twice from one process, whoever has scanned it.
      mainBean: {
        ...{producePlanId, processVuzavadId, processId, billTime, price},
        cards: source.map(({cardId}) => cardId).join(),
        cardFlaws: Object.fromEntries(
          source.flatMap(({cardId, num, qualified}) => (num > qualified ? [[cardId, minus(num, qualified)]] : [])),
        ),
      },
      details: source.flatMap(row => [
        ...lineOf(row, 1, row.qualified),
        ...lineOf(row, 2, row.defective),
        ...lineOf(row, 3, row.scraps),
      ]),
    }
  }
  /** A card whose answer came while the bill was saved is in no bill yet: it stays, and with it the plan. */
  private forget() {
    this.source = this.source.filter(row => !this.isSent(row))
    this.instead = undefined
    this.brought.clear()
    this.beginAnew()
    if (this.processInfo) this.processInfo = {...this.processInfo, awaited: undefined}
  }
}
