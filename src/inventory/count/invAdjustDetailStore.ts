import {chooseRow} from '@/component/forms/form-store'
import type {Id, SaveRequest} from '@/component/screens/edit-screen'
import {InvApi} from '@/core/api'
import type {MaterialType} from '@/core/enums'
import type {MaterialSkuLine, SkuStock} from '@/core/material/skuLine'
import {numberUtil} from '@/core/numberUtil'
import {store} from '@/core/store'
import {GoodsBillStore} from '../goods/goodsBillStore'

/** What was counted in one warehouse becomes its stock. What is left empty was not counted; 0 means none left. */
@store
export class InvAdjustDetailStore extends GoodsBillStore<'invId'> {
  canReturn = true
  protected noLines = '请输入调整后的数量'
  protected hasDefaults = true
  protected isFinal = true
  private matIds = ''
  /** The lines of what was chosen, before anybody has said in which warehouse. */
  private prepared: MaterialSkuLine[] = []

  constructor(private invApi: InvApi) {
    super()
  }
  setUp(materialType: MaterialType, matIds: string) {
    this.setMaterialType(materialType)
    this.matIds = matIds
  }

  protected rows() {
    const {warehouses} = this.kind
    const placeholder = '请选择仓库'
    return [chooseRow('invId' as const, '仓库', {}, {isRequired: true, dataKey: warehouses, placeholder})]
  }
  protected read(_id: Id) {
    return this.invApi.invAdjustDataPrepare({matType: this.kind.matType, matIds: this.matIds, wrapper: true})
  }
  protected show(data?: {details?: object[]}) {
    this.prepared = (data?.details ?? []).map(this.lineOf)
    super.show()
  }

  /**
   * Begins anew with what is in the chosen warehouse. What was counted in another one goes first: where this one's stock
   * can't be read, it would be saved as this one's.
   */
  async fetchInvData() {
    const {matIds} = this
    const invId = this.chosenId('invId')
    if (!invId) return
    this.materialLines.fill([])
    const {data} = await this.kind.api.stock({matIds, wrapper: true, pageSize: 0, invId})
    if (invId === this.chosenId('invId')) this.takeStock(data?.rows ?? [])
  }
  /** A count is refused only where batches are kept, or no longer: it begins anew with what is there. */
  protected async refreshStock() {
    await this.fetchInvData()
  }
  private takeStock(rows: SkuStock[]) {
    const stock = new Map(rows.map(row => [String(row.skuId), row]))
    this.materialLines.fill(
      this.prepared.flatMap(line => {
        const {invNum, batchInvNum} = stock.get(String(line.skuId)) ?? {}
        if (this.isEnableBatchNo && batchInvNum) return batchInvNum.map(batch => ({...line, ...batch}))
        return [{...line, invNum: invNum || '0'}]
      }),
    )
  }

  protected isTaken({num}: MaterialSkuLine) {
    return num !== ''
  }
  protected content(time: string) {
    for (const {num, code, spec1, spec2} of this.materialLines.rows)
      if (num && !numberUtil.isNumber(num)) throw new Error(`【${code} ${spec1} ${spec2}】数量输入有误!`)
    return super.content(time)
  }
  protected lineToSend = (line: MaterialSkuLine) => ({
    ...this.skuOf(line),
    skuId: line.skuId,
    expectInvNum: line.num,
  })
  protected write({jsonParam}: SaveRequest) {
    return this.invApi.saveInvAdjust({jsonParam})
  }
}
