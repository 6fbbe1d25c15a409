import {orHolding} from '@/component/choosers/common-choose-view'
import {chooseRow} from '@/component/forms/form-store'
import type {Id, SaveRequest} from '@/component/screens/edit-screen'
import {InvApi} from '@/core/api'
import {InvInoutType} from '@/core/enums'
import type {MaterialSkuLine} from '@/core/material/skuLine'
import {store} from '@/core/store'
import {GoodsBillStore} from '../goods/goodsBillStore'
import {pickReason} from './reasonSheet'

type Header = {invId?: number; qzCaption?: {invId?: string}}

/** Entered by itself, not for another bill. */
const srcType = 2

/** Fabric that comes in or goes out for a reason that no other bill knows. */
@store
export class FabricProcessStore extends GoodsBillStore<'inOutReason' | 'invId'> {
  invInOutType = InvInoutType.Out
  protected hasDefaults = true
  protected isFinal = true

  constructor(private invApi: InvApi) {
    super()
  }
  setInvInOutType(type: InvInoutType | string = InvInoutType.Out) {
    this.invInOutType = Number(type)
  }
  get isOut() {
    return this.invInOutType === InvInoutType.Out
  }
  get word() {
    return this.isOut ? '出库' : '入库'
  }
  get invId() {
    return this.chosenId('invId')
  }

  protected rows(bill?: Header) {
    const {warehouses} = this.kind
    return [
      chooseRow('inOutReason', `${this.word}原因`, {}, {handler: this.chooseReason}),
      chooseRow(
        'invId',
        '仓库',
        {id: bill?.invId, name: bill?.qzCaption?.invId},
        {isRequired: true, dataKey: warehouses, ...(this.isOut && {queryCondition: orHolding})},
      ),
    ]
  }
  private async chooseReason() {
    const reason = await pickReason()
    if (reason) this.updateItemPropsForKey('inOutReason', {value: reason.codeName, paramValue: reason.codeValue})
  }
  protected read(id: Id) {
    const template = {id, wrapper: true, matType: this.kind.matType}
    return this.invApi.invInOutDetail(template)
  }
  async refreshStock() {
    await this.fetchStock(this.invId)
  }

  protected header(time: string) {
    return {...super.header(time), inOutType: this.invInOutType, srcType}
  }
  protected lineToSend = (line: MaterialSkuLine) => ({
    ...this.skuOf(line),
    spec2Id: 0,
    skuId: line.skuId,
    num: line.num,
  })
  protected write({jsonParam}: SaveRequest) {
    return this.invApi.saveInvInOut({jsonParam})
  }
}
