import {observer} from 'mobx-react-lite'
import {useEffect} from 'react'
import {StyleSheet, View} from 'react-native'
import {Footer} from '@/component/basics/footer'
import {PrimaryButton} from '@/component/basics/primary-button'
import {DefaultTheme, r, Screen} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {busy} from '@/component/dialogs/busy'
import {openLayer} from '@/component/dialogs/overlay/layers'
import {SheetHeader, sheetFrame} from '@/component/dialogs/sheet-header'
import {NumberField} from '@/component/forms/number-field'
import {ProductLine} from '@/component/pictures/product-line'
import type {Cells} from '@/component/quantities/quantity-grid'
import {useSheetGuard} from '@/component/screens/leave-guard'
import {useReading} from '@/component/screens/screen/useReading'
import {yuan} from '@/core/numberUtil'
import {sum} from '@/core/sum'
import {KeyboardScroll} from '@/platform/keyboard-scroll'
import type {OrderedStyle} from './orderedStyle'
import {SkuTable} from './skuTable'

const {colors} = DefaultTheme

type Props = {
  style: OrderedStyle
  /** What is there of each colour and size. */
  readStock: () => Promise<Cells>
  close: (chosen?: OrderedStyle) => void
}

const OrderSkuNumView = observer(({style, readStock, close}: Props) => {
  const {quantities, count, total, ordered} = style
  const had = sum([...ordered.values()])
  const read = useReading()
  useEffect(() => {
    if (!style.skus.length)
      qxlog(`款号信息有误 ${JSON.stringify({id: style.id, code: style.code, ...quantities.style})}`)
    const showStock = async () => {
      const stock = await readStock()
      quantities.setHints(new Map(style.skus.map(({id}) => [id, stock.get(id) ?? '0'])))
    }
    read(showStock, {letsTouch: true})
  }, [style])
  useSheetGuard({hasChanged: quantities.hasChanged})
  async function choose() {
    if (!style.toLines().length) throw new Error('请输入数量')
    close(style)
  }
  return (
    <View role="dialog" aria-label="数量" style={styles.panel}>
      <SheetHeader title="数量" onClose={() => close()} />
      <KeyboardScroll bottomOffset={100} keyboardShouldPersistTaps="handled" style={{flex: 1}}>
        <View style={styles.body}>
          <ProductLine product={{code: style.code, name: style.name, imageUrls: style.pictures}}>
            <Txt size={12} color={colors.secondaryInfoColor}>
              单位：{style.unit}
            </Txt>
            {had > 0 && (
              <Txt size={12} figures color={colors.priceColor}>
                订单中已有{had}
                {style.unit}，这里填要增加的数量
              </Txt>
            )}
          </ProductLine>
          <NumberField title="销售价 ¥" placeholder="请输入" value={style.price} onChange={style.setPrice} />
          <SkuTable style={style} hasStock />
        </View>
      </KeyboardScroll>
      <Footer>
        <View>
          <Txt size={13} figures color={colors.secondaryInfoColor}>
            总数 {count}
          </Txt>
          <Txt size={15} bold figures color={colors.priceColor}>
            {yuan(total)}
          </Txt>
        </View>
        <PrimaryButton title="确认" containerStyle={{flex: 1}} onPress={() => busy(choose, {quiet: true})} />
      </Footer>
    </View>
  )
})

/** Asks how much of a style is ordered, and at which price. */
export const askQuantities = (style: OrderedStyle, readStock: Props['readStock']) =>
  openLayer<OrderedStyle>(close => <OrderSkuNumView style={style} readStock={readStock} close={close} />, {
    maskClosable: true,
  })

const styles = StyleSheet.create({
  panel: {...sheetFrame, height: Screen.height * 0.8},
  body: {padding: r(12), gap: 12},
})
