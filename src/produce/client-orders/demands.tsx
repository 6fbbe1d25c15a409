/*
 * Shows clients' order lines on two screens that share a store base and a row. On the first, a
 * press on a line binds it to a garment of the factory through bindDemand. On the second, lines of
 * one style are ticked and handed together to the plan editor. A line has to be bound before it
 * can be ticked, since the plan is made from the factory's own style, colour and size ids. What is
 * ticked is kept as ids and looked up among the loaded rows.
 */
import type {ReactNode} from 'react'
import {StyleSheet, View} from 'react-native'
import {Card} from '@/component/basics/card'
import {TickCircle} from '@/component/basics/check-box'
import {Figures} from '@/component/basics/figures'
import {Press} from '@/component/basics/press'
import {PrimaryButton} from '@/component/basics/primary-button'
import {DefaultTheme} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {alert} from '@/component/dialogs/alert'
import {messageOf} from '@/component/dialogs/busy'
import {PagedStore} from '@/component/lists/paged-store'
import {filterOf, oneOfRow, openDaysRow, SearchType} from '@/component/lists/search-filter-store'
import {ProductLine} from '@/component/pictures/product-line'
import {type ListAt, listScreen} from '@/component/screens/list-screen'
import {type Answered, ProduceApi} from '@/core/api'
import {DateUtils} from '@/core/date'
import {DocSvc, type PictureAddresses} from '@/core/doc/docSvc'
import {permissionMap} from '@/core/permissionMap'
import {PermissionSvc} from '@/core/permissionSvc'
import {store} from '@/core/store'
import {sum} from '@/core/sum'
import {bindDemand} from './bindSheet'

const {colors} = DefaultTheme

/** What a client has ordered of one colour and size, under his own names. */
export type ClientOrderDemand = Answered<'orderDemand'> & {
  spuLinkFlag?: 0 | 1
  matProductImgIds?: string
  qzDocCaptions?: {matProductImgIds?: PictureAddresses[]}
}

const yesOrNo = [
  {title: '是', paramValue: '1'},
  {title: '否', paramValue: '0'},
]

/**
 * The two services are abstract here so that the shared methods can use them while each subclass
 * receives them in its own constructor.
 */
abstract class DemandStore extends PagedStore<ClientOrderDemand> {
  protected abstract produceApi: ProduceApi
  protected abstract docSvc: DocSvc

  protected request(query: object) {
    return this.produceApi.clientOrderList(query)
  }
  picturesOf({qzDocCaptions, matProductImgIds}: ClientOrderDemand) {
    return this.docSvc.getImageUrlsByArr(qzDocCaptions?.matProductImgIds, matProductImgIds)
  }
}

/** The factory's own garment that is meant. */
const ours = ({qzCaption}: ClientOrderDemand) =>
  [qzCaption?.localSpuId, qzCaption?.localSpec1Id, qzCaption?.localSpec2Id].join(' ')

type DemandProps = {demand: ClientOrderDemand; store: DemandStore; children?: ReactNode}

/**
 * Shows the client's names, not the factory's; children go below them, which the binding list uses
 * for the garment already bound.
 */
function Demand({demand, store, children}: DemandProps) {
  const {partnerSpuCode, partnerSpuName, partnerSpec1Name, partnerSpec2Name, partnerOrderDate, num, qzCaption} = demand
  const day = DateUtils.formatDateTimeToCustom(partnerOrderDate ?? '', 'YYYY-MM-DD')
  return (
    <ProductLine
      product={{code: partnerSpuCode ?? '', name: partnerSpuName ?? '', imageUrls: store.picturesOf(demand)}}
    >
      {!!qzCaption?.clientId && <Txt size={13}>客户：{qzCaption.clientId}</Txt>}
      <Txt size={13}>{`颜色：${partnerSpec1Name ?? ''}　尺码：${partnerSpec2Name ?? ''}`}</Txt>
      <Txt size={12} figures color={colors.secondaryInfoColor}>
        {`下单日期：${day}　数量：${num || 0}`}
      </Txt>
      {children}
    </ProductLine>
  )
}

@store
export class UnBindSKUListStore extends DemandStore {
  // Of all days at first: so many are waiting, says the banner that leads here. What was bound wrongly is found here too.
  readonly filterStore = filterOf(() => [
    {key: 'partnerOrderDate', title: '时间范围', type: SearchType.SearchTypeDate},
    oneOfRow('spuLinkFlag', '已绑定', yesOrNo),
  ])
  constructor(
    protected produceApi: ProduceApi,
    protected docSvc: DocSvc,
  ) {
    super()
  }
  /**
   * The defaults come first, so a flag or spuLinkFlag from super.params() replaces them. That way
   * lines already bound can be asked for, although the start is 0.
   */
  protected params() {
    return {flag: 0, spuLinkFlag: 0, ...super.params()}
  }
}

/** Clients' orders of which nobody has said yet which style is meant. */
export const UnBindSKUListScreen = listScreen(UnBindSKUListStore, {
  title: '绑定款号',
  noun: '待绑定的款号',
  placeholder: '请输入款号名称搜索',
  // A line already bound can be pressed as well: bindDemand then passes its present binding along.
  row: (demand, {store, navigation, params, refresh}) => (
    <Card>
      <Press
        label={`绑定 ${demand.partnerSpuCode ?? ''}`}
        onPress={() =>
          bindDemand(navigation, demand, () => {
            refresh()
            params.completionHandler?.()
          })
        }
        style={styles.row}
      >
        <Demand demand={demand} store={store}>
          {demand.spuLinkFlag === 1 && <Txt size={12}>{`已绑定：${ours(demand)}`}</Txt>}
        </Demand>
      </Press>
    </Card>
  ),
})

@store
export class ShopOrderStore extends DemandStore {
  /**
   * The choice 否 of 已下单 is a copy made with spread, because isSelected must not end up in yesOrNo,
   * which the next row shares. It is selected at first, so the list opens on lines not yet
   * planned.
   */
  readonly filterStore = filterOf(() => [
    openDaysRow('partnerOrderDate'),
    oneOfRow('flag', '已下单', [yesOrNo[0] as {title: string}, {...yesOrNo[1], title: '否', isSelected: true}]),
    oneOfRow('spuLinkFlag', '已绑定', yesOrNo),
  ])
  /**
   * Can hold ids whose rows have gone or been planned. Read checkedItems instead, which leaves
   * those out.
   */
  private checkedIds: number[] = []

  constructor(
    protected produceApi: ProduceApi,
    protected docSvc: DocSvc,
    private permissionSvc: PermissionSvc,
  ) {
    super()
  }
  get canPlan() {
    return this.permissionSvc.hasPermission(permissionMap.workbench.order.shoporder.transformPlan.id)
  }
  async fetchData(isHeader = true) {
    // A load from the top drops the ticks; one with isHeader false keeps them.
    if (isHeader) this.untick()
    await super.fetchData(isHeader)
  }
  private untick() {
    this.checkedIds = []
  }
  /** As they are by now, in the order in which they were ticked; those that somebody has planned meanwhile have gone. */
  get checkedItems() {
    // flatMap drops what find misses: with ids 7, 3, 9 and flag 1 on 3, rows 7 and 9 remain, in
    // that order.
    return this.checkedIds.flatMap(id => this.source.find(demand => demand.id === id && !Number(demand.flag)) ?? [])
  }
  isChecked({id}: ClientOrderDemand) {
    return this.checkedItems.some(item => item.id === id)
  }
  /** Those of one style are made together. */
  checkItem(demand: ClientOrderDemand) {
    // The first ticked line sets the style for those after it. Both checks throw before checkedIds
    // is touched, so a refused line leaves the ticks as they were.
    const [first] = this.checkedItems
    if (!Number(demand.localSpuId)) throw new Error('请先进行绑定操作!')
    if (first && first.localSpuId !== demand.localSpuId)
      throw new Error(`请选择相同的款号 ${first.partnerSpuCode ?? ''},${first.partnerSpuName ?? ''}`)
    // Taken from checkedItems, so outdated ids are dropped on this occasion. From 7, 3 a press on
    // 7 leaves 3, and one on 9 gives 7, 3, 9.
    const ids = this.checkedItems.map(({id}) => id)
    this.checkedIds = this.isChecked(demand) ? ids.filter(id => id !== demand.id) : [...ids, demand.id]
  }
  get totalNum() {
    return sum(this.checkedItems.map(({num}) => num))
  }
  /**
   * The first line's style can stand for all because checkItem admits one style only. With nothing
   * ticked there is no style to give, but plan stops before that.
   */
  get produceOrderInfo() {
    return {
      productId: this.checkedItems[0]?.localSpuId ?? '',
      skus: this.checkedItems.map(({id, localSpec1Id, localSpec2Id, num}) => ({
        colorId: localSpec1Id,
        spec: localSpec2Id,
        num: String(num),
        id: String(id),
      })),
    }
  }
}

/**
 * checkItem refuses by throwing; here the message is shown to the user instead of escaping from
 * the press handler.
 */
function tick(store: ShopOrderStore, demand: ClientOrderDemand) {
  try {
    store.checkItem(demand)
  } catch (error) {
    alert(messageOf(error))
  }
}

/**
 * foot leaves the button out where canPlan is false, so only the empty choice is checked here.
 */
function plan({store, navigation, params, reload}: ListAt<ShopOrderStore>) {
  if (!store.checkedItems.length) return alert('请选择需要生产的订单!')
  navigation.push('ProductionPlanEditScreen', {
    orderInfo: store.produceOrderInfo,
    completionHandler() {
      reload()
      params.completionHandler?.()
    },
  })
}

/** Clients' orders line by line; those of one style become a plan. */
export const ShopOrderScreen = listScreen(ShopOrderStore, {
  title: '门店订单',
  noun: '门店订单',
  placeholder: '请输入',
  row: (demand, {store, navigation, reload}) => {
    // A planned line stays in view, but can't be ticked and has no circle.
    const isOpen = Number(demand.flag) === 0
    return (
      <Card>
        <Press
          label={`${demand.partnerSpuCode ?? ''} ${demand.partnerSpec1Name ?? ''} ${demand.partnerSpec2Name ?? ''}`}
          role="checkbox"
          aria-checked={store.isChecked(demand)}
          disabled={!isOpen}
          onPress={() => tick(store, demand)}
          style={styles.row}
        >
          {isOpen && <TickCircle isTicked={store.isChecked(demand)} />}
          <View style={{flex: 1}}>
            <Demand demand={demand} store={store} />
          </View>
          {demand.spuLinkFlag === 0 && (
            <Press reach={10} onPress={() => bindDemand(navigation, demand, reload)} style={styles.badge}>
              <Txt size={12} color="white">
                未绑定
              </Txt>
            </Press>
          )}
        </Press>
      </Card>
    )
  },
  foot: at => (
    <>
      <Figures
        isBeside
        figures={[
          {title: '共', value: at.store.checkedItems.length, unit: '条'},
          {title: '数量', value: at.store.totalNum},
        ]}
      />
      {at.store.canPlan && <PrimaryButton title="生成计划单" onPress={() => plan(at)} containerStyle={{flex: 1}} />}
    </>
  ),
})

const styles = StyleSheet.create({
  row: {flexDirection: 'row', alignItems: 'center', gap: 10, padding: 12},
  badge: {paddingHorizontal: 6, paddingVertical: 2, borderRadius: 4, backgroundColor: colors.redColor},
})
