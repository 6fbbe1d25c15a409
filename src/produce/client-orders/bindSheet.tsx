/*
 * Links one line of a client's order to a garment of the factory. bindDemand opens the style
 * picker; the style picked there goes to a sheet in which a colour and a size are chosen, and
 * BindSKUStore sends the three ids together with the order line's id. The answer travels back
 * through close: true makes bindDemand leave the picker and call onBound, while closing without a
 * value leaves the picker where it is. setup has to run before the store's getters have anything
 * to show.
 */
import {observer} from 'mobx-react-lite'
import {useState} from 'react'
import {ScrollView, StyleSheet, View} from 'react-native'
import {Footer} from '@/component/basics/footer'
import {PrimaryButton} from '@/component/basics/primary-button'
import {DefaultTheme, Screen} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {ChipSelectView} from '@/component/choosers/chip-select-view'
import {busy} from '@/component/dialogs/busy'
import {openLayer} from '@/component/dialogs/overlay/layers'
import {SheetHeader, sheetFrame} from '@/component/dialogs/sheet-header'
import {ProductLine} from '@/component/pictures/product-line'
import type {ScreenNavigation} from '@/component/screens/screen'
import {UserApi} from '@/core/api'
import {DocSvc} from '@/core/doc/docSvc'
import {useLocalStore, withLocalStore} from '@/core/inject'
import {specsOf} from '@/core/material/specs'
import {store} from '@/core/store'
import type {ProductListRow} from '@/material'

/** Says which of the factory's garments a client means by his own. */
@store
export class BindSKUStore {
  productInfo?: ProductListRow = undefined
  orderDemandId = ''
  /** To what it is bound by now. */
  bound?: string = undefined
  selectedSpec1Index?: number = undefined
  selectedSpec2Index?: number = undefined

  constructor(
    private docSvc: DocSvc,
    private userApi: UserApi,
  ) {}

  /**
   * Has to precede bindSKU, which refuses to send without productInfo. The selected indexes are
   * left as they were.
   */
  setup(productInfo: ProductListRow, orderDemandId: string, bound?: string) {
    Object.assign(this, {productInfo, orderDemandId, bound})
  }
  get imageUrls() {
    const {qzDocCaptions, imgIds} = this.productInfo ?? {}
    return this.docSvc.getImageUrlsByArr(qzDocCaptions?.imgIds, imgIds)
  }
  get spec1s() {
    return specsOf(this.productInfo?.spec1Ids, this.productInfo?.qzCaption?.spec1Ids)
  }
  get spec2s() {
    return specsOf(this.productInfo?.spec2Ids, this.productInfo?.qzCaption?.spec2Ids)
  }
  chooseColor(place: number) {
    this.selectedSpec1Index = place
  }
  chooseSize(place: number) {
    this.selectedSpec2Index = place
  }
  async bindSKU() {
    // An unset index becomes -1, which no array has, so the lookup gives undefined and the check
    // below throws. Place 0 is a valid choice and survives because of ?? rather than ||.
    const [color, size] = [this.spec1s[this.selectedSpec1Index ?? -1], this.spec2s[this.selectedSpec2Index ?? -1]]
    if (!this.productInfo || !color || !size) throw new Error('请选择要关联的颜色尺码!')
    await this.userApi.skuLink({
      orderDemandId: this.orderDemandId,
      localSpuId: this.productInfo.id,
      localSpec1Id: String(color.id),
      localSpec2Id: String(size.id),
      ...(this.bound && {seen: this.bound}),
    })
  }
}

type Props = {
  productInfo: ProductListRow
  orderDemandId: string
  bound?: string
  /** What the client calls it. */
  theirs?: string
  close: (isBound?: boolean) => void
}

const Sheet = observer(({productInfo, orderDemandId, bound, theirs, close}: Props) => {
  const store = useLocalStore<BindSKUStore>()
  // The initialiser of useState runs on the first render only, before the store is read below.
  // Props that change later don't reach the store.
  useState(() => store.setup(productInfo, orderDemandId, bound))
  const {spec1s, spec2s, selectedSpec1Index, selectedSpec2Index} = store
  // Chips carry no id, only a name and a mark by place: with chosen 1 the second one is marked,
  // with undefined none is.
  const chips = (specs: typeof spec1s, chosen?: number) =>
    specs.map(({name}, place) => ({name, selected: place === chosen}))
  async function bind() {
    // A truthy result of busy closes with true; otherwise this function doesn't close the sheet,
    // and the choice can be changed.
    if (await busy(store.bindSKU, {success: '操作成功!', closes: true})) close(true)
  }
  return (
    <View role="dialog" aria-label="选择规格" style={styles.sheet}>
      <SheetHeader title="选择规格" onClose={() => close()} />
      <View style={{padding: 12}}>
        <ProductLine product={{code: productInfo.code, name: productInfo.name, imageUrls: store.imageUrls}}>
          {!!theirs && (
            <Txt size={12} color={DefaultTheme.colors.secondaryInfoColor}>
              客户订单：{theirs}
            </Txt>
          )}
        </ProductLine>
      </View>
      <ScrollView style={{flex: 1}}>
        <ChipSelectView
          title="颜色"
          showSearch={false}
          source={chips(spec1s, selectedSpec1Index)}
          onSelect={store.chooseColor}
        />
        <ChipSelectView
          title="尺码"
          showSearch={false}
          source={chips(spec2s, selectedSpec2Index)}
          onSelect={store.chooseSize}
        />
      </ScrollView>
      <Footer>
        <PrimaryButton title="确认选择" onPress={bind} containerStyle={{flex: 1}} />
      </Footer>
    </View>
  )
})

export const BindSKUView = withLocalStore(Sheet, BindSKUStore)

type Demand = {
  id: number | string
  qzCaption?: {clientId?: string}
  partnerSpuCode?: string
  partnerSpec1Name?: string
  partnerSpec2Name?: string
  localSpuId?: number
  localSpec1Id?: number
  localSpec2Id?: number
}

/** Has a style picked, and its colour and size. The picker stays open until something was bound or its user leaves. */
export function bindDemand(navigation: ScreenNavigation, demand: Demand, onBound: () => void) {
  const {id, partnerSpuCode, partnerSpec1Name, partnerSpec2Name, qzCaption} = demand
  // For style 12, colour 3 and size 4 this is '12_3_4'. Without a style id, or with 0, it is
  // undefined, and bindSKU then sends no seen.
  const bound = demand.localSpuId ? [demand.localSpuId, demand.localSpec1Id, demand.localSpec2Id].join('_') : undefined
  // Empty parts are dropped before joining, so no double spaces arise; if all are missing, the
  // sheet leaves the line out.
  const theirs = [qzCaption?.clientId, partnerSpuCode, partnerSpec1Name, partnerSpec2Name].filter(Boolean).join(' ')
  navigation.push('MatManageScreen', {
    async selectedHandler(productInfo: ProductListRow) {
      const isBound = await openLayer<boolean>(
        close => <BindSKUView {...{productInfo, orderDemandId: String(id), bound, theirs, close}} />,
        {maskClosable: false},
      )
      if (!isBound) return
      navigation.goBack()
      onBound()
    },
  })
}

/**
 * The fixed height gives the ScrollView's flex: 1 room to fill, which keeps the footer at the
 * bottom.
 */
const styles = StyleSheet.create({sheet: {...sheetFrame, height: Screen.height - 181}})
