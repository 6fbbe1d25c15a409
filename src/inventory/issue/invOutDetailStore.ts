import {chooseRow, type Named, type RecordParams} from '@/component/forms/form-store'
import type {Id, SaveRequest} from '@/component/screens/edit-screen'
import {MaterialType} from '@/core/enums'
import type {MaterialSkuLine} from '@/core/material/skuLine'
import {permissionMap} from '@/core/permissionMap'
import {PermissionSvc} from '@/core/permissionSvc'
import {UserStore} from '@/core/session/userStore'
import {store} from '@/core/store'
import {PrintStore} from '@/print/printStore'
import {GoodsBillStore} from '../goods/goodsBillStore'
import {issueDocument} from './kinds'

const {pickingout} = permissionMap.workbench.order
const forPlan = '1'

type Header = {invId?: number; qzCaption?: {invId?: string}}

/** Material leaves a warehouse for one plan: as much as the plan still needs is proposed. */
@store
export class InvOutDetailStore extends GoodsBillStore<'invId' | 'receiverId'> {
  protected hasDefaults = true
  protected isFinal = true
  private producePlanId?: Id
  private skus: MaterialSkuLine[] = []
  /** Has what the plan needs. */
  private inventory?: Named

  constructor(
    private userStore: UserStore,
    private permissionSvc: PermissionSvc,
    private printStore: PrintStore,
  ) {
    super()
  }
  setUp(type: MaterialType, producePlanId: Id, skus: MaterialSkuLine[] = [], inventory?: Named) {
    this.inventory = inventory
    this.setMaterialType(type)
    this.producePlanId = producePlanId
    this.skus = skus
  }
  get canSave() {
    return [pickingout.add, pickingout.update].some(({id}) => this.permissionSvc.hasPermission(id))
  }
  get canPrint() {
    return !!this.printStore.PCConfig
  }
  private get document() {
    return issueDocument(this.materialType)
  }

  protected rows(bill?: Header) {
    const {userId: id, userName: name} = this.userStore.user
    const inv = this.inventory ?? {id: bill?.invId, name: bill?.qzCaption?.invId}
    return [
      chooseRow('invId', '仓库', inv, {isRequired: true, dataKey: this.kind.warehouses, maskClosable: false}),
      chooseRow('receiverId', '领料人', {id, name}, {dataKey: 'staff', maskClosable: false}),
    ]
  }
  protected read(id: Id) {
    return this.document.read({id, wrapper: true})
  }
  protected show(data?: object) {
    super.show(data)
    this.materialLines.fill(this.skus)
  }
  async open(params?: RecordParams) {
    await super.open(params)
    await this.refreshStock()
  }
  async refreshStock() {
    await this.fetchStock(this.chosenId('invId'))
  }

  protected header(billTime: string) {
    return {...this.params, billTime, producePlanId: this.producePlanId, srcType: forPlan}
  }
  protected lineToSend = (line: MaterialSkuLine) => {
    const {matId, spec1Id, spec2Id, num, price, units, batchNo} = line
    if (this.materialType === MaterialType.Accessories)
      return {accessoriesId: matId, spec1Id, spec2Id, numUnit: units.stockUnit, num, price}
    return {fabricId: matId, colorId: spec1Id, num, price, ...(this.isEnableBatchNo && {batchNo})}
  }
  protected write({jsonParam}: SaveRequest) {
    return this.document.save({jsonParam})
  }
  async printBills(billId: Id) {
    await this.document.print({printConfigId: this.printStore.PCConfig?.id, billId})
  }
}
