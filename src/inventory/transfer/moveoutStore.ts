import {orHolding} from '@/component/choosers/common-choose-view'
import {chooseRow, inputRow} from '@/component/forms/form-store'
import type {SaveRequest} from '@/component/screens/edit-screen'
import {ProductApi} from '@/core/api'
import {MaterialType} from '@/core/enums'
import type {MaterialSkuLine} from '@/core/material/skuLine'
import {store} from '@/core/store'
import {GoodsBillStore} from '../goods/goodsBillStore'

const [toWarehouse, toShop] = [1, 2]

/** Fabric and accessories go from one warehouse to another, garments to a shop. */
@store
export class MoveoutStore extends GoodsBillStore<'fromInvId' | 'targetInvId' | 'recordId' | 'remark'> {
  protected noLines = '请选择需要调拨的款号'
  protected isFinal = true

  constructor(private productApi: ProductApi) {
    super()
  }

  get isInvMove() {
    return this.materialType !== MaterialType.Product
  }
  get outInv() {
    return this.chosenId('fromInvId')
  }
  protected rows() {
    const {warehouses} = this.kind
    const place = this.isInvMove ? '仓库' : '门店'
    const required = {isRequired: true, maskClosable: false}
    return [
      chooseRow(
        'fromInvId',
        '调拨出库',
        {},
        {
          ...required,
          dataKey: warehouses,
          queryCondition: orHolding,
          chooserTitle: '请选择仓库',
          placeholder: '请选择仓库',
          missing: '请选择调出仓库',
        },
      ),
      chooseRow(
        'targetInvId',
        '调拨入库',
        {},
        {
          ...required,
          dataKey: this.isInvMove ? warehouses : 'HFNShop',
          noun: place,
          placeholder: `请选择${place}`,
          missing: `请选择入库${place}`,
        },
      ),
      chooseRow('recordId', '调拨人', {}, {dataKey: 'staff'}),
      inputRow('remark', '备注'),
    ]
  }

  protected header(time: string) {
    const {targetInvId} = this.params
    return {
      ...super.header(time),
      moveType: this.isInvMove ? toWarehouse : toShop,
      remoteInvId: targetInvId,
      remoteInvName: this.itemPropsForKey('targetInvId', 'value'),
    }
  }
  protected content(time: string) {
    const content = super.content(time)
    const {fromInvId, targetInvId} = this.params
    // A shop has its id from somewhere else.
    if (this.isInvMove && String(fromInvId) === String(targetInvId))
      throw new Error('调拨出库仓库不能和调拨入库仓库相同')
    return content
  }
  protected lineToSend = (line: MaterialSkuLine) => ({...this.skuOf(line), num: line.num})
  protected write({jsonParam}: SaveRequest) {
    return this.productApi.updateMoveOut({jsonParam})
  }
}
