import {orHolding, theOnly} from '@/component/choosers/common-choose-view'
import {chooseRow, toldNews} from '@/component/forms/form-store'
import type {Id, RecordParams, SaveRequest} from '@/component/screens/edit-screen'
import {InvApi} from '@/core/api'
import type {MaterialType} from '@/core/enums'
import type {MaterialSkuLine, SkuStock} from '@/core/material/skuLine'
import {numberUtil} from '@/core/numberUtil'
import {store} from '@/core/store'
import {nameOfLine} from '@/material'
import {GoodsBillStore} from '../goods/goodsBillStore'

/** What was counted in one warehouse becomes its stock. What is left empty was not counted; 0 means none left. */
@store
export class InvAdjustDetailStore extends GoodsBillStore<'invId'> {
  canReturn = true
  protected noLines = '请输入调整后的数量'
  protected noNums = this.noLines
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

  async open(params?: RecordParams) {
    await super.open(params)
    const only = await theOnly(this.kind.warehouses)
    if (!only) return
    this.proposeOnly('invId', only)
    await this.fetchInvData()
  }
  protected rows() {
    const {warehouses} = this.kind
    const placeholder = '请选择仓库'
    return [
      chooseRow(
        'invId' as const,
        '仓库',
        {},
        {isRequired: true, dataKey: warehouses, placeholder, queryCondition: orHolding},
      ),
    ]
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
    const invId = this.chosenId('invId')
    if (!invId) return
    this.materialLines.fill([])
    const rows = await this.readStock(invId)
    if (invId === this.chosenId('invId')) this.takeStock(rows)
  }
  private async readStock(invId: unknown): Promise<SkuStock[]> {
    const {data} = await this.kind.api.stock({matIds: this.matIds, wrapper: true, pageSize: 0, invId})
    return data?.rows ?? []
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
  /** Goods came or went while somebody was counting: what he has found stands beside what is there now. */
  protected async renew() {
    const counted = this.materialLines.toLines().filter(this.isTaken)
    this.takeStock(await this.readStock(this.chosenId('invId')))
    return toldNews('刚刚有货品进出', this.layCounted(counted))
  }
  private layCounted(counted: MaterialSkuLine[]) {
    const {materialLines} = this
    return counted.flatMap(line => {
      const {num, skuId, batchNo, invNum} = line
      const row = materialLines.rows.find(
        other => String(other.skuId) === String(skuId) && other.batchNo === batchNo && !other.num,
      )
      if (row) materialLines.set(row, 'num', num)
      // A batch that was added is still to be named; of one that was there nothing is left.
      else materialLines.add([{...line, invNum: invNum && '0'}])
      const [was, now] = [Number(invNum), Number(row?.invNum ?? 0)]
      const name = batchNo && batchNo !== '0' ? `${nameOfLine(line)} 批号${batchNo}` : nameOfLine(line)
      return was === now ? [] : `${name}：调整前 ${was} → ${now}`
    })
  }

  protected isTaken({num}: MaterialSkuLine) {
    return num !== ''
  }
  protected content(time: string) {
    for (const {num, code, name, spec1, spec2, batchNo} of this.materialLines.rows) {
      if (num && !numberUtil.isNumber(num)) throw new Error(`【${code || name} ${spec1} ${spec2}】数量输入有误!`)
      // It would be a count of all that has none.
      if (num && this.isEnableBatchNo && !batchNo.trim()) throw new Error(`请输入【${code || name} ${spec1}】的批号`)
    }
    return super.content(time)
  }
  protected lineToSend = (line: MaterialSkuLine) => ({
    ...this.skuOf(line),
    skuId: line.skuId,
    preInvNum: line.invNum || 0,
    expectInvNum: line.num,
  })
  protected write({jsonParam}: SaveRequest) {
    return this.invApi.saveInvAdjust({jsonParam})
  }
}
