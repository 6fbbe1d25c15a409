import {chooseRow, dateRow, type RowChange, switchRow} from '@/component/forms/form-store'
import {byCell, type SkuRow} from '@/component/quantities/quantity-grid'
import {BillStore} from '@/component/screens/bill-screen'
import {type Id, newQuantities, type SaveRequest} from '@/component/screens/edit-screen'
import {ProduceApi, ProductApi, UserApi} from '@/core/api'
import {BizParam, BizParamsStore} from '@/core/bizParamsStore'
import {UserStore} from '@/core/session/userStore'
import {store} from '@/core/store'
import {sum} from '@/core/sum'
import type {ProductListRow} from '@/material'
import {noShop, toShop} from '../stock-in/toShop'

type Key = 'recorderId' | 'purTime' | 'invId' | 'toHFN' | 'hfnInvId'

/**
 * One style, with its quantities by cell; an emptied one stays as an empty text. `open` is what was still to come of its
 * plans when they were entered.
 */
export type StyleLine = {product: ProductListRow; skus: Record<string, string>; open: Record<string, string>}

const totalOf = ({skus}: StyleLine) => sum(Object.values(skus))

/** Garments of several styles come into stock at once; the server finds their plans. */
@store
export class ProduceBatchPurInStore extends BillStore<Key, StyleLine> {
  protected readonly hasDefaults = true
  protected readonly isFinal = true

  constructor(
    private productApi: ProductApi,
    private produceApi: ProduceApi,
    private userApi: UserApi,
    private userStore: UserStore,
    readonly bizParamStore: BizParamsStore,
  ) {
    super()
  }

  protected read(id: Id) {
    return this.productApi.produceBatchPurInDetail({id, wrapper: true})
  }
  protected show({mainBean}: {mainBean?: object} = {}) {
    super.show({mainBean})
  }
  protected rows(bill?: {invId?: number; qzCaption?: {invId?: string}}) {
    return [
      chooseRow('recorderId', '入库人', {}, {dataKey: 'staff'}),
      dateRow('purTime', '入库日期'),
      chooseRow(
        'invId',
        '仓库',
        {id: bill?.invId, name: bill?.qzCaption?.invId},
        {dataKey: 'ProductInv', isRequired: true},
      ),
      switchRow('toHFN', '入库到禾帆', false),
      chooseRow('hfnInvId', '禾帆门店', {}, {dataKey: 'HFNShop', hidden: true}),
    ]
  }
  updateItemPropsForKey(key: Key, fields: RowChange) {
    super.updateItemPropsForKey(key, fields)
    if (key === 'toHFN') super.updateItemPropsForKey('hfnInvId', {hidden: !fields.paramValue})
  }

  lineOfStyle(id: Id) {
    return this.lines.find(({product}) => String(product.id) === String(id))
  }
  /** Without any quantity the style leaves the list. */
  setStyle(product: ProductListRow, {skus, open}: Omit<StyleLine, 'product'>) {
    const line = this.lineOfStyle(product.id)
    const hasAny = sum(Object.values(skus)) > 0
    if (line && hasAny) Object.assign(line, {skus, open})
    else if (line) this.removeLine(this.lines.indexOf(line))
    else if (hasAny) this.addLines([{product, skus, open}])
  }
  /** How much of each style, by its id. */
  get selectSKU() {
    return new Map(this.lines.map(line => [String(line.product.id), totalOf(line)]))
  }
  get totalNum() {
    return sum(this.lines.map(totalOf))
  }

  protected content() {
    const {hfnInvId, toHFN, ...mainBean} = this.params
    if (toHFN && !hfnInvId) throw new Error(noShop)
    const details = this.lines.flatMap(({product, skus, open}) =>
      Object.entries(skus).map(([key, num]) => {
        const [spec1Id, spec2Id] = key.split('_')
        return {invId: mainBean.invId, productId: product.id, spec1Id, spec2Id, num, seen: open[key]}
      }),
    )
    const shop = toHFN && toShop({id: hfnInvId, name: this.itemPropsForKey('hfnInvId', 'value') ?? ''})
    return {mainBean, details, ...shop}
  }
  protected get basis() {
    return this.lines.map(({open}) => open)
  }
  /** Somebody else has stocked in the same, or less was ordered. */
  protected async renew() {
    const answers = await Promise.all(
      this.lines.map(({product}) => this.produceApi.productPurInNumInProduce({productId: product.id})),
    )
    this.takeNews(answers.map(({data}) => Object.fromEntries(byCell(data?.rows as SkuRow[]))))
    return newQuantities
  }
  /** What was only proposed follows; what was typed stays. */
  private takeNews(opened: StyleLine['open'][]) {
    for (const [place, line] of this.lines.entries()) {
      const [before, open = {}] = [line.open, opened[place]]
      const numOf = ([key, num]: [string, string]) => [key, num && num === before[key] ? (open[key] ?? '') : num]
      Object.assign(line, {open, skus: Object.fromEntries(Object.entries(line.skus).map(numOf))})
    }
  }
  protected write(request: SaveRequest) {
    return this.productApi.produceBatchPurIn(request)
  }

  /** Without it goods can't come in before their plans have gone through all processes. */
  async enableCanInvByUnlimited() {
    const code = BizParam.invByUnlimited
    const {unitId: ownerId} = this.userStore.user
    await this.userApi.updateSysParam({
      jsonParam: {ownerKind: '7', data: [{code, domainKind: 'business', ownerId, val: '1'}]},
    })
    this.bizParamStore.updateParam(code, '1')
  }
}
