/*
 * Lists the styles that clients have ordered and, for one style, the clients waiting for it, and
 * turns one client's order into a production plan. Pressing a style passes its row as productInfo
 * to the detail screen, whose store needs it before its first request. There plan reads the chosen
 * client's quantities from the store and pushes the plan editor. Completion handlers carry the
 * news back: a saved plan reloads the detail screen and then calls the handler of the screen that
 * opened it.
 */
import {StyleSheet, View} from 'react-native'
import {Card} from '@/component/basics/card'
import {TickCircle} from '@/component/basics/check-box'
import {Press} from '@/component/basics/press'
import {PrimaryButton} from '@/component/basics/primary-button'
import {SectionHeading} from '@/component/basics/section-heading'
import {TextButton} from '@/component/basics/text-button'
import {DefaultTheme, r} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {alert} from '@/component/dialogs/alert'
import {PagedStore} from '@/component/lists/paged-store'
import {ProductLine} from '@/component/pictures/product-line'
import {type ListAt, listScreen} from '@/component/screens/list-screen'
import {needing} from '@/component/screens/screen/needing'
import {OrderApi, ProduceApi} from '@/core/api'
import {BizParamsStore} from '@/core/bizParamsStore'
import {DocSvc, type PictureAddresses} from '@/core/doc/docSvc'
import {useGlobalData} from '@/core/inject'
import {permissionMap} from '@/core/permissionMap'
import {PermissionSvc} from '@/core/permissionSvc'
import {store} from '@/core/store'
import {sum} from '@/core/sum'

const {colors} = DefaultTheme

/** How much clients wait for of a style. */
type StyleOrder = {
  productId: number
  productCode?: string
  productName?: string
  num: number
  matProductImgIds?: string
  qzDocCaptions?: {matProductImgIds?: PictureAddresses[]}
}

/**
 * Calls useGlobalData, so it belongs in rendering, where StyleLine uses it, and not in event
 * handlers.
 */
const picturesOf = ({qzDocCaptions, matProductImgIds}: StyleOrder) =>
  useGlobalData(DocSvc).getImageUrlsByArr(qzDocCaptions?.matProductImgIds, matProductImgIds)

/**
 * num is separate from style because the detail screen shows the sum over its clients, not the
 * number the row came with. 0 is shown as 0; only a missing number leaves the place blank.
 */
const StyleLine = ({style, num}: {style: StyleOrder; num?: number}) => (
  <ProductLine product={{code: style.productCode, name: style.productName, imageUrls: picturesOf(style)}}>
    <Txt size={13} color={colors.secondaryInfoColor}>
      待下单{' '}
      <Txt size={13} bold figures color={colors.redColor}>
        {num ?? ''}
      </Txt>
    </Txt>
  </ProductLine>
)

@store
export class OrderByProductStore extends PagedStore<StyleOrder> {
  noBindSpuCount = 0

  constructor(private produceApi: ProduceApi) {
    super()
  }
  /**
   * Each request for the list also starts the count for the banner without awaiting it, so a slow
   * count holds up no rows and a failed one doesn't fail the list.
   */
  protected async request(query: object) {
    // The banner keeps its last number where this fails.
    this.fetchClientOrderNoLinkSpuCount().catch(() => {})
    return this.produceApi.clientOrderListBySpu(query)
  }
  async fetchClientOrderNoLinkSpuCount() {
    this.setCount((await this.produceApi.clientOrderNoLinkSpuCount({})).data?.val)
  }
  /**
   * After an await, MobX code is outside the action that began it, so the write goes through this
   * method. A missing val arrives as undefined and becomes 0, which hides the banner.
   */
  private setCount(count = 0) {
    this.noBindSpuCount = count
  }
}

const bind = ({navigation, refresh}: ListAt<OrderByProductStore>) =>
  navigation.push('UnBindSKUListScreen', {completionHandler: refresh})

export const OrderByProductScreen = listScreen(OrderByProductStore, {
  title: '款式订单',
  // Also while nothing waits to be bound: what was bound wrongly is mended there.
  right: at => <TextButton title="绑定款号" onPress={() => bind(at)} />,
  noun: '款式订单',
  nothing: () => ({hint: '绑定禾帆的门店下单后，会出现在这里'}),
  placeholder: '请输入款号名称搜索',
  top: at =>
    at.store.noBindSpuCount > 0 && (
      <Press onPress={() => bind(at)} style={styles.banner}>
        <Txt size={13} color={colors.redColor}>
          {`存在未绑定的款式订单(${at.store.noBindSpuCount})，请先绑定后下单`}
        </Txt>
      </Press>
    ),
  row: (style, {navigation, refresh}) => (
    <Card>
      <Press
        label={style.productCode}
        onPress={() =>
          navigation.push('OrderByProductDetailScreen', {
            productInfo: {...style},
            completionHandler: refresh,
          })
        }
        style={{padding: 12}}
      >
        <StyleLine style={style} num={style.num} />
      </Press>
    </Card>
  ),
})

type ClientGroup = {
  clientId: number
  num: number
  products: {spec1Id: number; spec2Id: number; num: number; orderDemandId: number}[]
  qzCaption?: {clientId?: string}
}

@store
export class OrderByProductDetailStore extends PagedStore<ClientGroup> {
  pageSize = 0
  /**
   * Empty until setStyle has run; before that, params would send an undefined productId.
   */
  productInfo = {} as StyleOrder
  chosenId?: number = undefined

  constructor(
    private orderApi: OrderApi,
    private permissionSvc: PermissionSvc,
    private bizParamsStore: BizParamsStore,
  ) {
    super()
  }
  /**
   * One of the rights is enough. The replenish right counts only where productionByProduct is set.
   */
  get canPlan() {
    const {productorder, shoporder} = permissionMap.workbench.order
    // Where a style has one plan for good, orders are added to it.
    const {replenish} = permissionMap.homePage.produce
    const rights = [
      productorder.add,
      shoporder.transformPlan,
      ...(this.bizParamsStore.productionByProduct ? [replenish] : []),
    ]
    return rights.some(({id}) => this.permissionSvc.hasPermission(id))
  }
  setStyle(productInfo: StyleOrder) {
    this.productInfo = productInfo
  }
  protected params() {
    return {productId: this.productInfo.productId}
  }
  protected request(query: object) {
    return this.orderApi.clientOrderByProduct(query)
  }
  /** Once a plan is saved nobody is chosen: of what it has left a second press would make another. */
  async fetchData(isHeader = true) {
    // Runs before the await, so the choice is gone while the list still loads. With isHeader false
    // the choice stays.
    if (isHeader) this.chosenId = undefined
    await super.fetchData(isHeader)
  }
  /** One client at a time; tapped again he is not chosen. */
  toggle({clientId}: ClientGroup) {
    this.chosenId = this.chosenId === clientId ? undefined : clientId
  }
  /**
   * Looked up in the loaded rows, so it is undefined when nobody is chosen and also when the
   * chosen client is no longer in the list.
   */
  get clientInfo() {
    return this.source.find(({clientId}) => clientId === this.chosenId)
  }
  /**
   * Counts all loaded clients, chosen or not: one with 3 and 4 pieces and another with 5 give 12.
   */
  get totalNum() {
    return sum(this.source.flatMap(({products}) => products.map(({num}) => num)))
  }
  /**
   * Empty when no client is chosen, which plan uses as its test. A product {spec1Id: 2, spec2Id:
   * 7, num: 5, orderDemandId: 40} becomes {colorId: 2, spec: 7, num: '5', id: '40'}.
   */
  get skus() {
    return (this.clientInfo?.products ?? []).map(({spec1Id, spec2Id, num, orderDemandId}) => ({
      colorId: spec1Id,
      spec: spec2Id,
      num: String(num),
      id: String(orderDemandId),
    }))
  }
}

function plan({store, navigation, params, reload}: ListAt<OrderByProductDetailStore>) {
  const {skus, clientInfo, productInfo} = store
  // A chosen client without products also ends here, since the test is on skus and not on the
  // client.
  if (!skus.length) return alert('请选择要发货的客户')
  if (!store.canPlan) return alert('您没有生成计划单的权限')
  navigation.push('ProductionPlanEditScreen', {
    orderInfo: {
      productId: productInfo.productId,
      skus,
      clientId: clientInfo?.clientId,
      clientName: clientInfo?.qzCaption?.clientId,
    },
    completionHandler() {
      reload()
      params.completionHandler?.()
    },
  })
}

/** Who waits for a style; one client's orders become a plan. */
export const OrderByProductDetailScreen = needing(
  ['productInfo'],
  listScreen(OrderByProductDetailStore, {
    title: '款式订单详情',
    setUp: ({store, params}) => store.setStyle(params.productInfo),
    top: ({store}) => (
      <>
        <Card style={{padding: 12}}>
          <StyleLine style={store.productInfo} num={store.totalNum} />
        </Card>
        <SectionHeading title="选择客户" />
      </>
    ),
    row: (client, {store}) => (
      <Card>
        <Press
          label={client.qzCaption?.clientId}
          aria-selected={client.clientId === store.chosenId}
          onPress={() => store.toggle(client)}
          style={styles.client}
        >
          <TickCircle isTicked={client.clientId === store.chosenId} />
          <View style={{flex: 1}}>
            <Txt size={15}>{client.qzCaption?.clientId}</Txt>
          </View>
          <Txt size={16} bold figures color={colors.redColor}>
            {client.num}
          </Txt>
        </Press>
      </Card>
    ),
    // Shown without the right too; plan checks it on the press and says so.
    foot: at => <PrimaryButton title="确认生成计划单" onPress={() => plan(at)} containerStyle={{flex: 1}} />,
  }),
)

const styles = StyleSheet.create({
  banner: {
    marginHorizontal: r(8),
    marginTop: 8,
    padding: 12,
    borderRadius: 8,
    backgroundColor: 'rgba(255, 80, 80, 0.1)',
  },
  client: {flexDirection: 'row', alignItems: 'center', gap: 10, padding: 12},
})
