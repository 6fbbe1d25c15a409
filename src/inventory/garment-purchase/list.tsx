import {dateRangeRow, filterOf, isVoidRow} from '@/component/lists/search-filter-store'
import {BillListStore, billListScreen, type Seen} from '@/component/screens/bill-list'
import {type Answered, ProductApi} from '@/core/api'
import {permissionMap} from '@/core/permissionMap'
import {store} from '@/core/store'

const {productPurIn} = permissionMap.workbench.order

/** Entered by itself, not for garments that were awaited. */
const srcType = 0

@store
export class ProductPurInListStore extends BillListStore<Answered<'garmentPurBill'>> {
  pageSize = 15
  readonly filterStore = filterOf(() => [dateRangeRow('purTime'), isVoidRow()])
  protected readonly rights = productPurIn

  constructor(private productApi: ProductApi) {
    super()
  }
  protected params() {
    return {srcType, ...super.params()}
  }
  protected request(query: object) {
    return this.productApi.productPurInList(query)
  }
  protected invalidate(seen: Seen) {
    return this.productApi.invalidateProductPurIn(seen)
  }
}

/** Garments that were bought. */
export const ProductPurInListScreen = billListScreen(ProductPurInListStore, {
  title: '成衣入库',
  noun: '入库单',
  placeholder: '请输入',
  screen: () => 'ProductPurInScreen',
  card: () => [
    {type: 'billno', title: '批次', key: 'billNo'},
    {type: 'normal', title: '供应商', key: 'qzCaption.providerId'},
    {
      type: 'boldValue',
      seperate: true,
      title: [
        {title: '入库数', type: 'boldValue'},
        {title: '金额', type: 'boldValue', valuePrefix: '¥'},
      ],
      key: ['totalNum', 'totalSum'],
    },
    {type: 'normal', title: '日期', key: 'purTime', dateFormat: 'YYYY-MM-DD'},
    {
      type: 'bottom',
      title: [{title: '入库人'}, {title: '操作日期', dateFormat: 'YYYY-MM-DD HH:mm'}],
      key: ['qzCaption.recorderId', 'createdDate'],
    },
  ],
  add: ({store, navigation, reload}) =>
    store.canAdd
      ? {title: '新增入库', open: () => navigation.push('ProductPurInScreen', {completionHandler: reload})}
      : undefined,
})
