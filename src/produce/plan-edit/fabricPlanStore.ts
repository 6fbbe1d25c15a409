import type {ProduceApi} from '@/core/api'
import type {PlanNeed} from '@/core/material/skuLine'
import type {ProductFull} from '@/material'
import {type FabricAtHand, fabricsOf, type Makeable, type SizeRate} from './fromFabric'
import type {PlanStart} from './planRows'
import {StylePlanStore} from './stylePlanStore'

/** What can be made of the fabric at hand: how much there is, what share of each size is wanted, and what that makes. */
export abstract class FabricPlanStore extends StylePlanStore {
  fabrics: FabricAtHand[] = []
  typedRatio: Record<string, string> = {}
  sizeRates: SizeRate[] = []
  makeable: Makeable[] = []
  /** What the plan that is added to was made with. */
  protected needs?: PlanNeed[]
  abstract plan: PlanStart['plan']

  protected abstract readonly produceApi: ProduceApi

  protected takeStyle(style?: ProductFull) {
    super.takeStyle(style)
    this.fabrics = style ? fabricsOf(style, this.needs) : []
    this.typedRatio = {}
    this.makeable = []
  }

  /** Asks the server what can be made. An older answer never stands beside newer fabric. */
  async fetchProduceNumByFabricList(fabrics: FabricAtHand[], sizeRates: SizeRate[], ratio: Record<string, string>) {
    this.takeFabrics(fabrics, sizeRates, ratio)
    const {data} = await this.produceApi.produceNumByFabricListWithSizeRate({
      jsonParam: {sizeRate: sizeRates, fabrics: fabrics.filter(({num}) => Number(num) > 0)},
      matProductId: this.product?.id,
      producePlanId: this.plan?.id,
      wrapper: true,
    })
    if (!data?.rows) qxlog('计算用量为空')
    else if (!data.rows.length) qxlog(`尺码信息有误 ${JSON.stringify(this.sizes)}`)
    if (!data?.rows?.length)
      throw new Error([`${this.bizParamsStore.mainMaterialName}不足，无法生产`, ...(data?.lacking ?? [])].join('\n'))
    this.takeMakeable(data.rows)
  }
  private takeFabrics(fabrics: FabricAtHand[], sizeRates: SizeRate[], ratio: Record<string, string>) {
    Object.assign(this, {fabrics, sizeRates, typedRatio: ratio, makeable: []})
  }
  private takeMakeable(rows: Makeable[]) {
    this.makeable = rows
  }
}
