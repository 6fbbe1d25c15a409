import {chooseRow, imageRow, inputRow, plannedRow} from '@/component/forms/form-store'
import {EditStore, type Id, type SaveRequest} from '@/component/screens/edit-screen'
import {editSheet} from '@/component/screens/edit-sheet'
import {type Answered, ProduceApi} from '@/core/api'
import {BizParamsStore} from '@/core/bizParamsStore'
import {DateUtils} from '@/core/date'
import {store} from '@/core/store'
import {canAddClient} from '@/partner'

type Plan = Answered<'producePlan'>
type Key = 'clientId' | 'plannedDeliveryDate' | 'remark' | 'outCroppingBillNo' | 'attachmentDocId'

/** What of a plan can still change after it was made. */
@store
export class ProductionPlanModifyStore extends EditStore<Key, Plan> {
  constructor(
    private produceApi: ProduceApi,
    private bizParamsStore: BizParamsStore,
  ) {
    super()
  }
  protected rows(plan?: Plan) {
    const {clientId, plannedDeliveryDate, remark, outCroppingBillNo, qzCaption} = plan ?? {}
    const day = plannedDeliveryDate ? DateUtils.stringFromDate(plannedDeliveryDate) : DateUtils.currentDate()
    return [
      chooseRow(
        'clientId',
        '客户',
        {id: clientId, name: qzCaption?.clientId},
        {dataKey: 'client', showClear: true, ...canAddClient()},
      ),
      plannedRow('plannedDeliveryDate', '交货日期', day, {isRequired: true}),
      inputRow('remark', '备注', remark),
      // Sent as it is where it isn't shown.
      inputRow('outCroppingBillNo', '裁床单号', outCroppingBillNo, {hidden: this.bizParamsStore.productionByProduct}),
      imageRow('attachmentDocId', '附件详情', plan),
    ]
  }
  protected async read(id: Id) {
    const answer = await this.produceApi.producePlanDetail({id, partBit: 1, wrapper: true})
    return {...answer, data: answer.data?.producePlan}
  }
  protected write(request: SaveRequest) {
    return this.produceApi.modifyProducePlan(request)
  }
}

export const ProductionPlanModifyView = editSheet(ProductionPlanModifyStore, {
  title: '编辑',
  save: '确认',
  saved: '保存成功',
  maskClosable: false,
})
