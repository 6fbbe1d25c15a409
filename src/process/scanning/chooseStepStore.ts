/*
 * Keeps what is chosen step by step for scanned garments: a process, the factory that did it and
 * the price. A later step depends on the earlier ones, so choosing again clears what was typed or
 * picked after it, and `goTo` refuses a step whose basis is missing. Once a factory is chosen,
 * `fetchPrice` looks up what it still has and proposes the agreed price. The second store loads
 * the holders among whom the factory is picked.
 */
import {byCell, type Cells} from '@/component/quantities/quantity-grid'
import {ProduceApi} from '@/core/api'
import {store} from '@/core/store'
import {type Agreed, agreedFor} from '../process-bill/agreed'
import type {Holder} from '../process-bill/receiveStore'
import type {ScanChoice} from './scanPurInStore'

type Id = number | string
type Named = {id: Id; name: string}

/**
 * The numbers rise in the order of the steps, and the view compares them to tell which steps are
 * reached.
 */
export const [processStep, vuzavadStep, priceStep] = [1, 2, 3] as const
type Step = typeof processStep | typeof vuzavadStep | typeof priceStep

/** Which process, done by whom, at what price: each follows from the one before. */
@store
export class ChooseStepStore {
  chooseProviderTypeId: Step = processStep
  selectProcessItem?: Named
  selectVuzavadItem?: Named
  processPrice = ''
  awaited?: Cells

  constructor(private produceApi: ProduceApi) {}

  /**
   * Takes over an earlier choice as a whole but stays on the first step, from where the others can
   * be entered at once. Without a choice nothing is touched.
   */
  begin(choice?: ScanChoice) {
    if (!choice) return
    const {processId, processName, vuzavadId, vuzavadName, price, awaited} = choice
    this.selectProcessItem = {id: processId, name: processName}
    this.selectVuzavadItem = {id: vuzavadId, name: vuzavadName}
    this.processPrice = price
    this.awaited = awaited
  }
  get chooseTypeList(): {id: Step; name: string}[] {
    return [
      {id: processStep, name: this.selectProcessItem?.name ?? '选工序'},
      {id: vuzavadStep, name: this.selectVuzavadItem?.name ?? '选加工厂'},
      {id: priceStep, name: '加工价'},
    ]
  }
  get canChooseVuzavad() {
    return !!this.selectProcessItem
  }
  get canInputPrice() {
    return this.canChooseVuzavad && !!this.selectVuzavadItem
  }

  /** Fails with the message for the user. */
  goTo(step: Step) {
    // Both checks come before the assignment, so a refused step leaves the current one in place.
    if (step === vuzavadStep && !this.canChooseVuzavad) throw new Error('请先选择工序!')
    if (step === priceStep && !this.canInputPrice) throw new Error('请先选择工序和加工厂!')
    this.chooseProviderTypeId = step
  }
  chooseProcess({id, name}: Named) {
    this.selectProcessItem = {id, name}
    // The factory was picked among the holders of the former process, so it goes together with its
    // price, even if the same process is tapped again.
    this.selectVuzavadItem = undefined
    this.processPrice = ''
    this.chooseProviderTypeId = vuzavadStep
  }
  chooseVuzavad(vuzavad: Named) {
    this.selectVuzavadItem = vuzavad
    this.processPrice = ''
    // Emptied at once, so that figures of the former factory cannot be handed on while the new
    // ones are being fetched.
    this.awaited = undefined
    this.chooseProviderTypeId = priceStep
  }
  setPrice(text: string) {
    this.processPrice = text
  }

  /** What was agreed with him for these colours and sizes, and what he still has. */
  async fetchPrice(producePlanId: Id, cells: Cells = new Map()) {
    // Both are held from before the request. Choosing another process clears the factory, so
    // comparing the factory alone afterwards covers that case as well.
    const {selectProcessItem: process, selectVuzavadItem: vuzavad} = this
    if (!process || !vuzavad) return
    const asked = {producePlanId, processId: process.id, processingVuzavadId: vuzavad.id, wrapper: true}
    const {data} = await this.produceApi.prepareForReceive(asked)
    // Another may have been chosen meanwhile.
    if (vuzavad === this.selectVuzavadItem) this.take(data?.details ?? [], cells)
  }
  private take(details: Agreed[], cells: Cells) {
    // What is awaited is replaced in any case, the price only where the field is empty. An agreed
    // price of 0 is filled in as "0"; where none was agreed the field stays empty.
    this.awaited = byCell(details)
    // A price may have been typed.
    this.processPrice ||= String(agreedFor(details, cells)[0]?.price ?? '')
  }
}

/** Who has a process of a plan, and how much of it. */
@store
export class VuzavadOutReceiveListStore {
  source: Holder[] = []

  constructor(private produceApi: ProduceApi) {}

  async fetchData(producePlanId: Id, processId: Id) {
    const {data} = await this.produceApi.vuzavadOutReceiveByProducePlan({producePlanId, processId, wrapper: true})
    this.show(data?.rows ?? [])
  }
  private show(rows: Holder[]) {
    this.source = rows
  }
}
