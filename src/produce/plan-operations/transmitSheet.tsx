import {observer} from 'mobx-react-lite'
import {ScrollView, StyleSheet, View} from 'react-native'
import {Card} from '@/component/basics/card'
import {Press} from '@/component/basics/press'
import {DefaultTheme, r} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {ActionSheet} from '@/component/dialogs/action-sheet'
import {alert} from '@/component/dialogs/alert'
import {busy} from '@/component/dialogs/busy'
import {RowTitle} from '@/component/forms/form-edit-cell/rowTitle'
import {chooseRow, dateRow, inputRow, panelRow} from '@/component/forms/form-store'
import {byCell, type ColorsAndSizes, Quantities, QuantityGrid, type SkuRow} from '@/component/quantities/quantity-grid'
import {EditStore, type SaveRequest} from '@/component/screens/edit-screen'
import {editSheet} from '@/component/screens/edit-sheet'
import {ProcessApi, ProduceApi} from '@/core/api'
import {DateUtils} from '@/core/date'
import {EventTypes, emitter} from '@/core/events'
import {store} from '@/core/store'
import {pickProcessor} from '@/partner/processor'
import type {PlanRow} from '../plan-item/planRow'

const {colors, radius} = DefaultTheme

/** Who has the process, and how much of it he still owes. */
type Holder = {
  processingVuzavadId: number
  processingVuzavadName: string
  processorTypeId: number
  outSum: number
  receiveSum: number
  diffNum: number
}
type Work = NonNullable<PlanRow['processProgress']>[number]
type Key = 'process' | 'source' | 'target' | 'deliveryDate' | 'price' | 'remark'
const inhouse = 1

/** Work that one factory or worker has not done goes on to another. */
@store
export class ProductionPlanTransmitStore extends EditStore<Key> {
  protected readonly isFinal = true
  planItem = {} as PlanRow
  processItem?: Work = undefined
  factorys: Holder[] = []
  source?: Holder = undefined
  quantities = new Quantities()
  private styleId?: number
  private lastMove?: number
  private targetType?: number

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
        {isRequired: true, placeholder: '请选择', handler: () => this.askProcess()},
      ),
      panelRow<Key>('source', () => <Holders store={this} />, {hidden: true}),
      chooseRow<Key>(
        'target',
        '转交加工厂/工人',
        {},
        {
          isRequired: true,
          missing: '请先选择转交的加工厂/工人',
          placeholder: '请选择',
          handler: () => this.askTarget(),
        },
      ),
      dateRow<Key>('deliveryDate', '预计交期', DateUtils.currentDate()),
      inputRow<Key>('price', '单价', '', {keyboardType: 'numeric'}),
      inputRow<Key>('remark', '备注'),
    ]
  }
  protected get entered() {
    return this.quantities.entered
  }

  private async askProcess() {
    const works = this.planItem.processProgress ?? []
    const names = works.map(({processName}) => processName ?? '')
    const place = await ActionSheet.showActionSheetWithOptions({title: '请先选择转单工序', options: names})
    const work = works[place ?? -1]
    if (work) await busy(() => this.chooseProcess(work))
  }
  /** What was chosen for another process doesn't hold. */
  async chooseProcess(work: Work) {
    this.startWith(work)
    const {data} = await this.produceApi.vuzavadOutReceiveByProducePlan({
      producePlanId: this.planItem.id,
      processId: work.processId,
      wrapper: true,
    })
    if (this.processItem?.processId !== work.processId) return
    this.setHolders(((data?.rows ?? []) as Holder[]).filter(({diffNum}) => diffNum > 0))
    if (this.factorys.length === 1) await this.chooseSource(this.factorys[0] as Holder)
  }
  private startWith(work: Work) {
    this.processItem = work
    this.setHolders([])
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
    const {data} = await this.produceApi.prepareForReceive({
      producePlanId: this.planItem.id,
      processId: this.processItem?.processId,
      processingVuzavadId: source.processingVuzavadId,
      processorTypeId: source.processorTypeId,
      wrapper: true,
    })
    this.take(source, data)
  }
  private take(source: Holder, data: any) {
    const style: ColorsAndSizes & {matProductId: number} = data.simpleProductInfo
    const details: (SkuRow & {num: number; price?: number})[] = data.details ?? []
    this.source = source
    this.styleId = style.matProductId
    this.lastMove = data.seen
    this.quantities.fill(
      style,
      byCell(details, ({num}) => Math.max(0, num)),
      {open: data.planedSkuList, hints: byCell(details)},
    )
    const price = String(details[0]?.price ?? '')
    this.updateItemPropsForKey('price', {value: price, paramValue: price})
  }
  private async askTarget() {
    const {processItem, source} = this
    if (!processItem) return void alert('请先选择工序')
    // Whoever has the work can't take it over.
    const target = await pickProcessor({
      processId: String(processItem.processId),
      excludeId: source?.processingVuzavadId,
    })
    if (target) this.setTarget(target)
  }
  private setTarget({id, name, processorTypeId}: {id?: unknown; name?: string; processorTypeId?: number}) {
    this.targetType = processorTypeId
    this.updateItemPropsForKey('target', {value: name, paramValue: id})
  }

  protected content() {
    const {process, target, ...others} = this.params
    const {source, styleId, planItem, lastMove: seen} = this
    if (String(target) === String(source?.processingVuzavadId)) throw new Error('请选择不同加工厂/工人')
    const details = this.quantities.toLines().map(({key, ...line}) => ({matProductId: styleId, ...line}))
    if (!source || !details.length) throw new Error('请先填写转交数量')
    return {
      details,
      processId: process,
      processorTypeId: this.targetType,
      processVuzavadId: target,
      producePlanId: planItem.id,
      fromProcessorTypeId: source.processorTypeId,
      fromProcessVuzavadId: source.processingVuzavadId,
      seen,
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

const Holders = observer(({store}: {store: ProductionPlanTransmitStore}) => (
  <View style={styles.holders}>
    <RowTitle title="被转交加工厂/工人(单选)" isRequired />
    <ScrollView horizontal showsHorizontalScrollIndicator={false} contentContainerStyle={{gap: 8}}>
      {store.factorys.map(holder => {
        const {processingVuzavadId, processingVuzavadName, processorTypeId, outSum, receiveSum, diffNum} = holder
        const isChosen = store.source?.processingVuzavadId === processingVuzavadId
        return (
          <Press
            key={`${processorTypeId}_${processingVuzavadId}`}
            label={processingVuzavadName}
            aria-selected={isChosen}
            onPress={() => isChosen || busy(() => store.chooseSource(holder))}
            style={[styles.holder, isChosen && {borderColor: colors.redColor}]}
          >
            <Txt bold>
              {processingVuzavadName}
              {processorTypeId === inhouse ? ' · 工人' : ''}
            </Txt>
            <Txt size={12} figures color={colors.secondaryInfoColor}>
              {`外发${outSum}/接收${receiveSum}/待入${diffNum}`}
            </Txt>
          </Press>
        )
      })}
    </ScrollView>
  </View>
))

const transmit = editSheet<ProductionPlanTransmitStore, {id: number}, {item: PlanRow}>(ProductionPlanTransmitStore, {
  title: '转单',
  maskClosable: false,
  setUp: ({store, params}) => store.setPlan(params.item),
  below: ({store}) =>
    !!store.source && (
      <Card style={{padding: 12}}>
        <QuantityGrid quantities={store.quantities} title="转交数量" clear="清空" cellByCell />
      </Card>
    ),
  save: '确认',
  saved: '保存成功',
})

export async function ProductionPlanTransmitView({item}: {item: PlanRow}) {
  if (await transmit({item})) emitter.emit(EventTypes.RefreshProducePlanListEvent)
}

const styles = StyleSheet.create({
  holders: {paddingHorizontal: r(12), paddingVertical: 12, gap: 8},
  holder: {
    padding: 10,
    gap: 2,
    borderWidth: 1,
    borderColor: colors.borderColor,
    borderRadius: radius.radiusXs,
    minWidth: r(120),
  },
})
