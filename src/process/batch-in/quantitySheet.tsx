/*
 * Asks for the quantities of one style in a bottom layer and hands them back together with what
 * was in production at that moment. The sheet owns a Quantities object for as long as it is
 * mounted: fill loads the numbers into it, the grid edits it, and confirm reads the result out.
 * The grid appears only after loading has ended without a failure, and the confirm button stays
 * disabled until then. The answer travels through close to whoever called askQuantities.
 */
import {observer} from 'mobx-react-lite'
import {useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {Footer} from '@/component/basics/footer'
import {PrimaryButton} from '@/component/basics/primary-button'
import {DefaultTheme, r, Screen} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {busy} from '@/component/dialogs/busy'
import {openLayer} from '@/component/dialogs/overlay/layers'
import {SheetHeader, sheetFrame} from '@/component/dialogs/sheet-header'
import {ProductLine} from '@/component/pictures/product-line'
import {byCell, Quantities, QuantityGrid} from '@/component/quantities/quantity-grid'
import {useSheetGuard} from '@/component/screens/leave-guard'
import {useLoading} from '@/component/screens/screen/useLoading'
import {ProduceApi} from '@/core/api'
import {DocSvc} from '@/core/doc/docSvc'
import {container, useGlobalData} from '@/core/inject'
import {KeyboardScroll} from '@/platform/keyboard-scroll'
import type {StyleLine} from './store'

/** How much has come, and what was in production when that was entered. */
type Entered = Pick<StyleLine, 'skus' | 'open'>
type Props = {product: StyleLine['product']; skus?: StyleLine['skus']; close: (entered?: Entered) => void}

/** What is in production is proposed where nothing was entered yet, and stays in sight as a hint. */
async function fill(quantities: Quantities, {product, skus}: Props) {
  const {data} = await container.resolve(ProduceApi).productPurInNumInProduce({productId: product.id})
  // A style without open rows stops here, before the grid gets anything to show, so no quantity
  // can be confirmed for it.
  if (!data?.rows?.length) throw new Error('这个款式没有生产中的计划，不能入库')
  const inProduction = byCell(data.rows)
  // Later entries of a Map win, so what was entered before replaces the proposal cell by cell.
  // With 10 in production and '4' entered the cell starts at '4'; an emptied cell, kept as '',
  // stays empty instead of going back to 10.
  quantities.fill(product, new Map([...inProduction, ...Object.entries(skus ?? {})]), {
    open: data.rows,
    hints: inProduction,
  })
}

const QuantitySheet = observer((props: Props) => {
  const {product, close} = props
  // The initialiser runs once per mount; creating the object in the render body would lose the
  // typed numbers at each render.
  const [quantities] = useState(() => new Quantities())
  const {failure, isLoading} = useLoading(() => fill(quantities, props))
  useSheetGuard({hasChanged: quantities.hasChanged})
  async function confirm() {
    // This has to come before close: if it throws, the sheet stays open with its numbers.
    quantities.check()
    // The hints are the numbers loaded by fill, not the typed ones. The batch store later compares
    // them with fresh ones to tell a proposal from a typed number.
    close({skus: quantities.entered, open: Object.fromEntries(quantities.hints ?? [])})
  }
  return (
    <View role="dialog" aria-label="数量" style={styles.sheet}>
      <SheetHeader title="数量" onClose={close} />
      <View style={{padding: r(12)}}>
        <ProductLine product={{...product, imageUrls: useGlobalData(DocSvc).getImageUrlsBy(product)}}>
          <Txt size={12} color={DefaultTheme.colors.secondaryInfoColor}>
            单位：{product.qzCaption?.numUnitId}　总数{' '}
            <Txt size={15} bold figures color={DefaultTheme.colors.redColor}>
              {quantities.total}
            </Txt>
          </Txt>
        </ProductLine>
      </View>
      <KeyboardScroll bottomOffset={16} keyboardShouldPersistTaps="handled" style={{flex: 1}}>
        {failure}
        {!failure && !isLoading && (
          <View style={{paddingHorizontal: r(12), paddingBottom: 12}}>
            <QuantityGrid quantities={quantities} title="入库数量" clear="清空" />
          </View>
        )}
      </KeyboardScroll>
      <Footer>
        <PrimaryButton
          title="确认"
          disabled={!!failure || isLoading}
          onPress={() => busy(confirm, {quiet: true})}
          containerStyle={{flex: 1}}
        />
      </Footer>
    </View>
  )
})

/** Asks how much of a style has come. Undefined where the sheet is closed without an answer. */
export const askQuantities = (line: Pick<Props, 'product' | 'skus'>) =>
  openLayer<Entered>(close => <QuantitySheet {...line} close={close} />, {maskClosable: false})

const styles = StyleSheet.create({sheet: {...sheetFrame, height: Screen.height * 0.8}})
