import {Card} from '@/component/basics/card'
import {r} from '@/component/basics/theme'
import {ActionSheet} from '@/component/dialogs/action-sheet'
import {alert} from '@/component/dialogs/alert'
import {busy} from '@/component/dialogs/busy'
import {chooseRow, inputRow, panelRow, plannedRow} from '@/component/forms/form-store'
import {byCell, type ColorsAndSizes, Quantities, QuantityGrid, type SkuRow} from '@/component/quantities/quantity-grid'
import {EditStore, newQuantities, type SaveRequest} from '@/component/screens/edit-screen'
import {editSheet} from '@/component/screens/edit-sheet'
import {ProcessApi, ProduceApi} from '@/core/api'
import {DateUtils} from '@/core/date'
import {store} from '@/core/store'
import {type Processor, pickProcessor} from '@/partner'
import {nameOfPlan, type PlanRow} from '../plan-item/planRow'
import {type Holder, Holders, inhouse} from './holders'

type Work = NonNullable<PlanRow['processProgress']>[number]
/** What he still has, by colour and size. */
type Held = {
  simpleProductInfo: ColorsAndSizes & {matProductId: number}
  details?: (SkuRow & {num: number; price?: number})[]
  planedSkuList: SkuRow[]
  priceNow?: number
  seen: string
}
type Key = 'process' | 'source' | 'target' | 'deliveryDate' | 'price' | 'remark'

/** Also of a sheet in which nothing was chosen yet. */
const noTarget = '请先选择转交的加工厂/工人'

/** Work that one factory or worker has not done goes on to another. */
@store
export class ProductionPlanTransmitStore extends EditStore<Key> {
  protected readonly isFinal = true
  planItem = {} as PlanRow
  processItem?: Work = undefined
  factorys: Holder[] = []
  source?: Holder = undefined
  quantities = new Quantities()
  private held?: Held
  private targetType?: number
  private proposedPrice = ''

  constructor(
    private processApi: ProcessApi,
    private produceApi: ProduceApi,
  ) {
    super()
  }
  setPlan(planItem: PlanRow) {
    this.planItem = planItem
  }
  protected rows() {
    return [
      chooseRow<Key>(
        'process',
        '工序',
        {},
        {isRequired: true, missing: noTarget, placeholder: '请选择', handler: () => this.askProcess()},
      ),
      panelRow<Key>('source', () => <Holders store={this} />, {hidden: true}),
      chooseRow<Key>(
        'target',
        '转交加工厂/工人',
        {},
        {
          isRequired: true,
          missing: noTarget,
          placeholder: '请选择',
          handler: () => this.askTarget(),
        },
      ),
      plannedRow<Key>('deliveryDate', '预计交期', DateUtils.currentDate()),
      inputRow<Key>('price', '单价', '', {keyboardType: 'numeric'}),
      inputRow<Key>('remark', '备注'),
    ]
  }
  protected get entered() {
    return this.quantities.entered
  }

  private async askProcess() {
    const works = this.planItem.processProgress ?? []
    if (!works.length) return alert('这张生产计划没有工序，不能转单')
    const names = works.map(({processName}) => processName ?? '')
    const place = await ActionSheet.showActionSheetWithOptions({title: '请先选择转单工序', options: names})
    const work = works[place ?? -1]
    if (work) await busy(() => this.chooseProcess(work))
  }
  /** What was chosen for another process doesn't hold. */
  async chooseProcess(work: Work) {
    this.startWith(work)
    const holders = await this.readHolders(work)
    if (this.processItem?.processId !== work.processId) return
    this.setHolders(holders)
    if (this.factorys.length === 1) await this.chooseSource(this.factorys[0] as Holder)
  }
  private async readHolders({processId}: Work): Promise<Holder[]> {
    const asked = {producePlanId: this.planItem.id, processId, wrapper: true}
    const {data} = await this.produceApi.vuzavadOutReceiveByProducePlan(asked)
    return (data?.rows ?? []).filter(({diffNum}) => diffNum > 0)
  }
  private startWith(work: Work) {
    this.processItem = work
    this.setHolders([])
    this.targetType = undefined
    this.source = undefined
    this.quantities.fill()
    this.updateItemPropsForKey('process', {value: work.processName, paramValue: work.processId})
    this.updateItemPropsForKey('target', {value: '', paramValue: ''})
  }
  private setHolders(holders: Holder[]) {
    this.factorys = holders
    this.updateItemPropsForKey('source', {hidden: !holders.length})
  }
  async chooseSource(source: Holder) {
    this.take(source, await this.readHeld(source))
    await this.followTarget()
  }
  private async readHeld({processingVuzavadId, processorTypeId}: Holder): Promise<Held> {
    const work = {producePlanId: this.planItem.id, processId: this.processItem?.processId}
    const asked = {...work, processingVuzavadId, processorTypeId, wrapper: true}
    return (await this.produceApi.prepareForReceive(asked)).data
  }
  private take(source: Holder, held: Held) {
    const {simpleProductInfo, details, planedSkuList} = held
    this.source = source
    this.held = held
    const proposed = byCell(details)
    this.quantities.fill(simpleProductInfo, proposed, {open: planedSkuList, hints: proposed})
    this.proposePrice(details?.[0]?.price)
  }
  private proposePrice(price?: number) {
    this.proposedPrice = String(price ?? '')
    this.updateItemPropsForKey('price', {value: this.proposedPrice, paramValue: this.proposedPrice})
  }
  protected get basis() {
    return [...byCell(this.held?.details)]
  }
  protected async renew() {
    const {processItem, source} = this
    if (!processItem || !source) return
    this.takeNews(...(await Promise.all([this.readHolders(processItem), this.readHeld(source)])))
    return newQuantities
  }
  private takeNews(holders: Holder[], held: Held) {
    this.setHolders(holders)
    this.held = held
    this.quantities.proposeAnew(byCell(held.details))
  }
  private async askTarget() {
    const {processItem, source} = this
    if (!processItem) return void alert('请先选择工序')
    // Whoever has the work can't take it over.
    const target = await pickProcessor({
      processId: String(processItem.processId),
      excludeId: source?.processingVuzavadId,
    })
    if (target) await busy(() => this.chooseTarget(target))
  }
  async chooseTarget(target: Processor) {
    this.setTarget(target)
    await this.followTarget()
  }
  private setTarget({id, name, processorTypeId}: Processor) {
    this.targetType = processorTypeId
    this.updateItemPropsForKey('target', {value: name, paramValue: id})
  }
  /**
   * He gets what the other got for a piece, among workers of the house what that pays by now; but these are paid in another
   * way than factories.
   */
  private async followTarget() {
    const {source, held, targetType, processItem} = this
    const processingVuzavadId = this.itemPropsForKey('target', 'paramValue')
    if (!source || !processingVuzavadId || !targetType) return
    const {matProductId} = held?.simpleProductInfo ?? {}
    const price =
      targetType === source.processorTypeId
        ? (targetType === inhouse && held?.priceNow) || held?.details?.[0]?.price
        : (
            await this.produceApi.getProcessLastOutPrice({
              processId: processItem?.processId,
              matProductId,
              processingVuzavadId,
            })
          ).data?.val
    const isWanted = source === this.source && processingVuzavadId === this.itemPropsForKey('target', 'paramValue')
    const isTyped = (this.itemPropsForKey('price', 'value') ?? '') !== this.proposedPrice
    if (isWanted && !isTyped) this.proposePrice(price)
  }

  protected content() {
    const {process, target, ...others} = this.params
    const {source, held, planItem} = this
    if (String(target) === String(source?.processingVuzavadId)) throw new Error('请选择不同加工厂/工人')
    const details = this.quantities.toLines().map(({key, ...line}) => ({
      matProductId: held?.simpleProductInfo.matProductId,
      ...line,
    }))
    if (!source || !details.length) throw new Error('请先填写转交数量')
    return {
      details,
      processId: process,
      processorTypeId: this.targetType,
      processVuzavadId: target,
      producePlanId: planItem.id,
      fromProcessorTypeId: source.processorTypeId,
      fromProcessVuzavadId: source.processingVuzavadId,
      seen: held?.seen,
      ...others,
    }
  }
  protected request(content: object, hashKey: string) {
    return {jsonParam: {...content, hashKey}}
  }
  protected write({jsonParam}: SaveRequest) {
    return this.processApi.processOutBillTransmit({jsonParam})
  }
}

const transmit = editSheet<ProductionPlanTransmitStore, {id: number}, {item: PlanRow}>(ProductionPlanTransmitStore, {
  title: '转单',
  maskClosable: false,
  setUp: ({store, params}) => store.setPlan(params.item),
  below: ({store}) =>
    !!store.source && (
      <Card style={{padding: r(12)}}>
        <QuantityGrid quantities={store.quantities} title="转交数量" clear="清空" cellByCell />
      </Card>
    ),
  save: '确认',
  saved: '保存成功',
})

export const ProductionPlanTransmitView = ({item}: {item: PlanRow}) => transmit({item, about: nameOfPlan(item)})
