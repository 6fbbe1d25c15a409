import {Card} from '@/component/basics/card'
import {Press} from '@/component/basics/press'
import {TextButton} from '@/component/basics/text-button'
import {DefaultTheme, r} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {ChoiceTabs} from '@/component/lists/choice-tabs'
import {CountedDays, DateFilterViewRangeType, ListDays} from '@/component/lists/date-filter-view'
import {PagedStore} from '@/component/lists/paged-store'
import {ProductLine} from '@/component/pictures/product-line'
import {type ListAt, listScreen} from '@/component/screens/list-screen'
import {type Either, OrderApi, type RowFrom} from '@/core/api'
import {DocSvc} from '@/core/doc/docSvc'
import {appStorage} from '@/core/storage'
import {store} from '@/core/store'
import {wayTo} from '@/entries/wayTo'
import {DeliverType} from '../delivery'

const {colors} = DefaultTheme

/** Of a style or a client: what was ordered, delivered, and is still open. */
type Waiting = Either<RowFrom<OrderApi['waitDeliverBySpu']>, RowFrom<OrderApi['waitDeliverByClient']>>

const key = 'DeliverSelectIndex'

@store
export class DeliverStore extends PagedStore<Waiting> {
  deliverType = DeliverType.byStyle
  readonly days = new CountedDays()
  private hasRead = false

  constructor(
    private orderApi: OrderApi,
    private docSvc: DocSvc,
  ) {
    super()
  }
  protected async prepare() {
    if (!this.hasRead) await this.readType()
  }
  /** The phone remembers how its user looks at them. */
  private async readType() {
    const type = await appStorage.load({key}).catch(() => undefined)
    this.showType(type === DeliverType.byCustomer ? type : DeliverType.byStyle)
  }
  private showType(type: DeliverType) {
    this.deliverType = type
    this.hasRead = true
  }
  setType(type: DeliverType) {
    this.showType(type)
    appStorage.save({key, data: type})
  }
  get isByStyle() {
    return this.deliverType === DeliverType.byStyle
  }
  /** Only open ones stand here: of those before days that end today the server tells. */
  get canShowAllDays() {
    return this.days.rangeType === DateFilterViewRangeType.Custome
  }
  protected params() {
    return this.days.query('orderTime')
  }
  protected request(query: object) {
    return this.isByStyle ? this.orderApi.waitDeliverBySpu(query) : this.orderApi.waitDeliverByClient(query)
  }
  picturesOf({qzDocCaptions, productImgIds}: Waiting) {
    return this.docSvc.getImageUrlsByArr(qzDocCaptions?.productImgIds, productImgIds)
  }
}

const modes = [
  {key: DeliverType.byStyle, title: '按款号'},
  {key: DeliverType.byCustomer, title: '按客户'},
]

const Nums = ({num, sendNum, restNum, backNum}: Waiting) => (
  <Txt size={13} figures color={colors.secondaryInfoColor}>
    {`下单 ${num} / 已发 ${sendNum} / 未发 `}
    <Txt size={13} bold figures color={colors.redColor}>
      {restNum}
    </Txt>
    {!!backNum && ` / 待退 ${backNum}`}
  </Txt>
)

const deliver = ({store, navigation, refresh}: ListAt<DeliverStore>, {productId, clientId, clientName}: Waiting) =>
  navigation.push('DeliverDetailScreen', {
    productId,
    clientId,
    clientName,
    deliverType: store.deliverType,
    orderTimeGte: store.days.start,
    orderTimeLte: store.days.end,
    completionHandler: refresh,
  })

/** What clients have ordered and not got yet; here a delivery begins. */
export const DeliverScreen = listScreen(DeliverStore, {
  title: ({store, reload}) => (
    <ChoiceTabs
      isTitle
      tabs={modes}
      chosen={store.deliverType}
      onChoose={type => {
        store.setType(type)
        reload()
      }}
    />
  ),
  noun: '待发货订单',
  nothing: ({navigation}) => ({hint: '客户订单保存后，会出现在这里', way: wayTo('order', navigation)}),
  hasNoHome: true,
  right: ({navigation, refresh}) => (
    <TextButton title="发货记录" onPress={() => navigation.push('DeliverRecordScreen', {completionHandler: refresh})} />
  ),
  placeholder: ({store}) => `请输入${store.isByStyle ? '款号' : '客户'}搜索`,
  head: ({store, reload}) => <ListDays isShort days={store.days} onChoose={reload} />,
  unfinished: '没发完的',
  row: (row, at) => (
    <Card>
      <Press
        label={row.matProductCode ?? row.clientName}
        onPress={() => deliver(at, row)}
        style={{padding: r(12), gap: 4}}
      >
        {at.store.isByStyle ? (
          <ProductLine
            product={{code: row.matProductCode, name: row.matProductName, imageUrls: at.store.picturesOf(row)}}
          >
            <Nums {...row} />
          </ProductLine>
        ) : (
          <>
            <Txt size={15} bold>
              {row.clientName}
            </Txt>
            <Nums {...row} />
          </>
        )}
      </Press>
    </Card>
  ),
})
