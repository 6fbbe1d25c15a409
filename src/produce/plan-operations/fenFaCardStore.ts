import {chooseMany, chooseOne} from '@/component/choosers/common-choose-view'
import {alert} from '@/component/dialogs/alert'
import {chooseRow} from '@/component/forms/form-store'
import {byCell, type Cells, Quantities} from '@/component/quantities/quantity-grid'
import {EditStore, newQuantities, type SaveRequest} from '@/component/screens/edit-screen'
import {appNavigation} from '@/component/screens/screen/appNavigation'
import {type AnswerOf, ProduceApi, ProductApi} from '@/core/api'
import {BizParamsStore} from '@/core/bizParamsStore'
import {titleOf} from '@/core/names'
import {appStorage} from '@/core/storage'
import {store} from '@/core/store'
import {PrintStore} from '@/print/printStore'
import {hasPrinter} from '../plan-item/actions'

/** A process that the card goes through, and who does it. */
export type ProcessBlock = {processId?: number; processName?: string; vuzavadId?: number; vuzavadName?: string}

type Fabric = {id: number; name: string; codeValue: string}

type Rest = AnswerOf<ProduceApi['prepareFenFaCard']>['details']
type Start = {style: AnswerOf<ProductApi['productDetail']>; rest: Rest; num: number}

const restOf = (rows?: Rest) => byCell(rows, row => row.remainPrintNum || undefined)

const numKey = 'vuzavad-fenfacard-num'
const usualNum = 10

const lastNum = async () => {
  const kept = Number(await appStorage.load({key: numKey}).catch(() => usualNum))
  return kept > 0 ? kept : usualNum
}

/** What is printed on the cards that go with a plan's bundles. Each print is new, and can't be changed. */
@store
export class PrintFenFaCardStore extends EditStore<'fabricIds', Start> {
  readonly quantities = new Quantities()
  /** Pieces to a bundle. */
  num = usualNum
  processes: ProcessBlock[] = [{}]
  fabrics: Fabric[] = []
  protected readonly hasDefaults = true
  protected readonly isFinal = true
  private rest: Cells = new Map()
  private plan: {producePlanId?: number; productId?: number} = {}

  constructor(
    private productApi: ProductApi,
    private produceApi: ProduceApi,
    private printStore: PrintStore,
    private bizParamsStore: BizParamsStore,
  ) {
    super()
  }
  setPlan(plan: {producePlanId?: number; productId?: number}) {
    this.plan = plan
  }

  /** The style, and what of each colour and size no card was printed for yet. */
  protected async read() {
    const {producePlanId, productId} = this.plan
    const [style, rest, num] = await Promise.all([
      this.productApi.productDetail({id: productId}),
      this.produceApi.prepareFenFaCard({producePlanId}),
      lastNum(),
    ])
    return {code: 0, data: {style: style.data, rest: rest.data?.details, num}}
  }
  /** Other cards were printed meanwhile. */
  protected async renew() {
    const {data} = await this.produceApi.prepareFenFaCard({producePlanId: this.plan.producePlanId})
    this.takeRest(restOf(data?.details))
    return newQuantities
  }
  private takeRest(rest: Cells) {
    this.quantities.proposeAnew(rest, this.rest)
    this.rest = rest
  }
  protected get basis() {
    return [...this.rest]
  }
  protected show(data: Start) {
    const {style, rest, num} = data
    this.rest = restOf(rest)
    this.quantities.fill(style.product, this.rest, {open: rest})
    this.num = num
    const fabrics = (style.fabrics ?? []).map(({fabricId, fabricCode, fabricName = ''}): [number, Fabric] => [
      fabricId,
      {id: fabricId, name: titleOf({code: fabricCode, name: fabricName}, ','), codeValue: fabricName},
    ])
    this.fabrics = [...new Map(fabrics).values()]
    super.show(data)
  }
  protected rows() {
    const {mainMaterialName} = this.bizParamsStore
    return [
      chooseRow(
        'fabricIds',
        mainMaterialName,
        {},
        {placeholder: `请选择${mainMaterialName}`, handler: this.chooseFabrics},
      ),
    ]
  }
  async chooseFabrics() {
    const {fabrics} = this
    const options = {title: '选择面料', data: fabrics, initialValue: this.itemPropsForKey('fabricIds', 'paramValue')}
    const one = fabrics.length === 1 ? await chooseOne(options) : undefined
    const chosen = fabrics.length === 1 ? one && [one] : await chooseMany(options)
    if (!chosen) return
    this.updateItemPropsForKey('fabricIds', {
      value: chosen.map(({name}) => name).join(';'),
      paramValue: chosen.map(({id}) => id).join(','),
    })
  }

  setNum(num: number) {
    this.num = num
  }
  addProcess() {
    this.processes.push({})
  }
  removeProcess(place: number) {
    this.processes.splice(place, 1)
  }
  private setProcess(place: number, block: ProcessBlock) {
    this.processes[place] = block
  }
  /** Another process is done by others. */
  async chooseProcess(place: number) {
    const chosen = await chooseOne({
      type: 'process',
      title: '选择工序',
      initialValue: this.processes[place]?.processId,
    })
    if (chosen) this.setProcess(place, {processId: chosen.id, processName: chosen.name})
  }
  async chooseFactory(place: number) {
    const {processId, processName, vuzavadId} = this.processes[place] ?? {}
    if (!processId) return alert('请先选择工序!')
    const chosen = await chooseOne({
      type: 'processVuzavadRelevance',
      queryCondition: {processId},
      title: '选择加工厂',
      initialValue: vuzavadId,
    })
    if (chosen) this.setProcess(place, {processId, processName, vuzavadId: chosen.id, vuzavadName: chosen.name})
  }

  /** Cells for which more is to be printed than has no card yet: one was lost, or more was cut. */
  private get extra() {
    return [...this.quantities.cells].filter(([key, num]) => Number(num) > Number(this.rest.get(key) ?? 0))
  }
  get extraQuestion() {
    const names = this.extra.map(([key]) => this.quantities.nameOf(key)).join('、')
    const message = names && `${names} 的分发卡已打印过，确定再打印吗？丢失的旧卡找到后请撕掉，以免重复接收。`
    return {message, confirmTitle: '再打印'}
  }

  protected get entered() {
    return [this.num, this.quantities.entered, this.processes]
  }
  protected content() {
    const {PCConfig} = this.printStore
    if (!PCConfig) {
      // It is gone since the card found it. The question says so itself.
      void hasPrinter(false, appNavigation)
      throw new Error('')
    }
    const missing = this.processes.findIndex(({processId, vuzavadId}) => !processId || !vuzavadId)
    if (missing >= 0) throw new Error(`请先选择工序${missing + 1}的工序以及加工厂!`)
    const chosen = String(this.itemForKey('fabricIds')?.paramValue ?? '').split(',')
    const names = this.fabrics.filter(({id}) => chosen.includes(String(id))).map(({codeValue}) => codeValue)
    return {
      producePlanId: this.plan.producePlanId,
      boundNum: this.num,
      processInfoList: this.processes.map(({processId, vuzavadId}) => ({processId, processingVuzavadId: vuzavadId})),
      details: this.quantities.toLines().map(({key, ...line}) => ({...line, seen: this.rest.get(key) ?? 0})),
      printConfigId: PCConfig.id,
      ...(names.length && {fabricName: names.join(',')}),
      ...(this.extra.length && {isExtra: 1}),
    }
  }
  protected async write(request: SaveRequest) {
    const answer = await this.produceApi.printFenFaCard(request)
    // Printed is printed, whether this is kept or not.
    appStorage.save({key: numKey, data: request.jsonParam.boundNum}).catch(error => qxlog(`${numKey}: ${error}`))
    return answer
  }
}
