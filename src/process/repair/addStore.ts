/*
 * Holds a repair bill while it is filled in and turns it into what is saved. `repairType` decides
 * through `repairKinds` which stock figure counts and which call saves the bill, so it has to be
 * set before lines are fetched for or sent. Lines enter through `add`; the two fetches then write
 * into them what the warehouse has and what the repairer still holds. On saving, `content` sees to
 * it that something is left to send, `lineToSend` shapes each line with the figure the user saw,
 * and `write` passes the bill on.
 */
import {orHolding, theOnly} from '@/component/choosers/common-choose-view'
import {chooseRow} from '@/component/forms/form-store'
import {sumByCell} from '@/component/quantities/quantity-grid'
import type {ChosenSku} from '@/component/quantities/sku-quantity-sheet'
import {BillStore} from '@/component/screens/bill-screen'
import {newQuantities, type RecordParams, type SaveRequest} from '@/component/screens/edit-screen'
import {ProductApi, RepairApi} from '@/core/api'
import {RepairType} from '@/core/enums'
import {grouped} from '@/core/grouped'
import {notKnown, numberUtil} from '@/core/numberUtil'
import {store} from '@/core/store'
import {piecesProblem} from '@/core/typedNumber'
import {type Processor, pickProcessor} from '@/partner'
import {repairKinds} from './kinds'

export type RepairRow = Omit<ChosenSku, 'key' | 'purchaseNum' | 'price' | 'total'>

type Place = {matId: unknown; spec1Id: unknown; spec2Id: unknown}
type Stock = Place & {invNum?: number; defectNum: number}

/**
 * Joined to text, so that an id matches whether it comes as a number or as a string: style 7,
 * colour 2, size 3 give "7_2_3" either way.
 */
const keyOf = ({matId, spec1Id, spec2Id}: Place) => [matId, spec1Id, spec2Id].join('_')
/**
 * A row calls the style `styleId` where stock calls it `matId`; both must end in the same key or
 * no figure finds its row.
 */
const keyOfRow = (row: RepairRow) => keyOf({...row, matId: row.styleId})

const pieces = (text: string) => ({errorMsg: piecesProblem(text)})

/** A new bill of garments that go to somebody who repairs them, or come back from him. */
@store
export class AddDefectiveRepairStore extends BillStore<'repairerId' | 'invId', RepairRow> {
  repairType = RepairType.repair
  protected readonly isFinal = true
  // Which of the two is missing is said below.
  protected noLines = ''
  protected numbers = {num: {title: '数量', check: pieces}}

  constructor(
    private repairApi: RepairApi,
    private productApi: ProductApi,
  ) {
    super()
  }
  setUp(type: RepairType) {
    this.repairType = type
  }
  get kind() {
    return repairKinds[this.repairType]
  }
  /** Who brings garments back; nobody while they go out. */
  get returnerId(): number | undefined {
    const isBack = this.repairType === RepairType.in
    return isBack ? Number(this.itemPropsForKey('repairerId', 'paramValue')) || undefined : undefined
  }
  /**
   * No choice gives NaN or 0, and `||` makes undefined of both, so callers have one value to test.
   * An id of 0 would count as none.
   */
  get invId(): number | undefined {
    return Number(this.itemPropsForKey('invId', 'paramValue')) || undefined
  }

  async open(params?: RecordParams) {
    await super.open(params)
    this.proposeOnly('invId', await theOnly('ProductInv'))
  }
  protected rows() {
    const isRequired = true
    // The direction changes both fields: `hasDisabled` is set for the repairer's picker when
    // garments come back, and the warehouses get their extra condition when they go out.
    const isBack = this.repairType === RepairType.in
    return [
      chooseRow(
        'repairerId',
        '加工厂/工厂',
        {},
        {
          isRequired,
          missing: '请先选择加工厂/工厂',
          handler: async () => {
            const chosen = await pickProcessor({hasDisabled: isBack})
            // The whole processor is kept beside its id because `header` needs its type later.
            // Leaving the picker without a choice changes nothing.
            if (chosen) this.updateItemPropsForKey('repairerId', {value: chosen.name, paramValue: chosen.id, chosen})
          },
        },
      ),
      chooseRow(
        'invId',
        '仓库',
        {},
        {
          ...{isRequired, missing: '请先选择仓库', dataKey: 'ProductInv', maskClosable: false},
          ...(!isBack && {queryCondition: orHolding}),
        },
      ),
    ]
  }

  /**
   * Each line becomes a new object without the listed fields, so the stock figures written into it
   * later do not reach the objects that came from the sheet.
   */
  add(skus: ChosenSku[]) {
    this.addLines(skus.map(({key, purchaseNum, price, total, taken, ...row}) => row))
  }
  /** By style, each row with its place among all of them. */
  get sections() {
    // Places are noted before the grouping, as they are lost in it: lines of styles A, B, A give
    // A's section the places 0 and 2, which are what changing or removing a line needs.
    const rows = this.lines.map((row, place) => ({row, place}))
    return [...grouped(rows, ({row}) => String(row.styleId)).values()]
  }
  /** How many of a style stand in the bill already, by cell. */
  takenOf(styleId: unknown) {
    return sumByCell(this.lines.filter(line => String(line.styleId) === String(styleId)))
  }
  /** By style: what the picker shows as taken. */
  get selectedProductCount() {
    const counts = new Map<string, number>()
    // Lines whose quantity is no number yet are passed over, and a style that has only such lines
    // is missing from the map. Two lines of 3 and 4 pieces give 7.
    for (const {styleId, num} of this.lines)
      if (numberUtil.isNumber(num)) counts.set(String(styleId), numberUtil.plus(counts.get(String(styleId)), num))
    return counts
  }

  /** Another place was chosen, and nobody knows yet what is there. */
  private forget(field: 'invnum' | 'repairing') {
    // The mark is not the same as 0: `defectiveOf` recognises it and sends no figure for the line.
    for (const row of this.lines) row[field] = notKnown
  }
  /** What whoever repairs them still has. */
  async fetchRepairing() {
    const {returnerId: repairerId} = this
    // A copy, so that lines added while the request runs are not set to 0 by an answer that was
    // never asked about them.
    const rows = this.lines.slice()
    if (!rows.length || !repairerId) return
    this.forget('repairing')
    // One request serves all lines, and each style is named once: rows of styles 5, 5 and 8 ask
    // for "5,8".
    const matId = [...new Set(rows.map(({styleId}) => styleId))].join()
    const {data} = await this.productApi.productInv({matId, repairerId, pageSize: 0})
    // The repairer is compared with the one asked about, since an answer for an earlier choice
    // would put his figures under another's name.
    if (repairerId === this.returnerId) this.showRepairing(rows, data?.rows ?? [])
  }
  private showRepairing(rows: RepairRow[], stock: Stock[]) {
    const nums = new Map(stock.map(line => [keyOf(line), line.defectNum]))
    // A garment that the answer does not mention counts as 0, no longer as unknown.
    for (const row of rows) row.repairing = String(nums.get(keyOfRow(row)) ?? 0)
  }
  /** What the chosen warehouse has of each row's garment. */
  async fetchInvNum() {
    const {invId} = this
    const rows = this.lines.slice()
    if (!rows.length || !invId) return
    this.forget('invnum')
    const matId = [...new Set(rows.map(({styleId}) => styleId))].join()
    // Where the answer has no rows at all, the figures stay unknown instead of turning to 0.
    const {data} = await this.productApi.productInv({matId, invId, wrapper: true, pageSize: 0})
    // Another warehouse may have been chosen meanwhile.
    if (data?.rows && invId === this.invId) this.showStock(rows, data.rows)
  }
  private showStock(rows: RepairRow[], stock: Stock[]) {
    const nums = new Map<string, number>()
    // Stock lines with the same key are added up: 2 and 5 show as 7. Which of their figures is
    // taken depends on the direction, `defectNum` going out and `invNum` coming back.
    for (const line of stock) nums.set(keyOf(line), numberUtil.plus(nums.get(keyOf(line)), line[this.kind.stock]))
    for (const row of rows) row.invnum = String(nums.get(keyOfRow(row)) ?? 0)
  }

  protected get basis() {
    return this.lines.map(({invnum, repairing}) => [invnum, repairing])
  }
  /** Somebody else has sent some of them out, or brought them back. */
  protected async renew() {
    // Neither waits for the other, as they fill different fields. While garments go out there is
    // no `returnerId`, and the second returns without a request.
    await Promise.all([this.fetchInvNum(), this.fetchRepairing()])
    return newQuantities
  }

  protected nameOf({code, color, size}: RepairRow) {
    return [code, color, size].join(' ')
  }
  protected lineToSend(row: RepairRow) {
    const {styleId: matProductId, spec1Id, spec2Id, num} = row
    // An empty quantity, a 0 or text that is no number fails the comparison, and the line then
    // yields nothing to send.
    return Number(num) > 0 ? {matProductId, spec1Id, spec2Id, num, seen: this.defectiveOf(row)} : undefined
  }
  /** What there is of it to be repaired, or to come back. */
  private defectiveOf({repairing, invnum}: RepairRow) {
    const num = this.repairType === RepairType.in ? repairing : invnum
    // The mark for an unknown figure must not go out as if it were a quantity, so `seen` is left
    // undefined instead.
    return num === notKnown ? undefined : num
  }
  protected header() {
    const repairer: Processor | undefined = this.itemPropsForKey('repairerId', 'chosen')
    // `params` is spread last, so a field of the same name in it wins over those written here.
    return {srcType: 0, repairerTypeId: repairer?.processorTypeId, ...this.params}
  }
  protected content(time: string) {
    const content = super.content(time)
    // The base has built the content by now, so an error of its own comes first. After that a bill
    // without lines and one whose lines all lack a quantity get different messages.
    if (!this.lines.length) throw new Error('请先选择款')
    if (!content.details.length) throw new Error('请输入数量')
    return content
  }
  protected write({jsonParam}: SaveRequest) {
    // `api` puts the calls into a plain object, so `save` does not run with RepairApi as its
    // `this` unless it is bound to it. The same holds wherever a kind's calls are used.
    return this.kind.api(this.repairApi).save({jsonParam})
  }
}
