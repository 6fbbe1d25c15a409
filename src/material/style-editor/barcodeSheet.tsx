import {observer} from 'mobx-react-lite'
import {useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {Footer} from '@/component/basics/footer'
import {PrimaryButton} from '@/component/basics/primary-button'
import {Screen} from '@/component/basics/theme'
import {busy} from '@/component/dialogs/busy'
import {openLayer} from '@/component/dialogs/overlay/layers'
import {SheetHeader, sheetFrame} from '@/component/dialogs/sheet-header'
import type {ColorsAndSizes} from '@/component/quantities/quantity-grid'
import {SkuQuantityGridView, SkuQuantityStore} from '@/component/quantities/sku-quantity'
import {useSheetGuard} from '@/component/screens/leave-guard'
import {ProductApi} from '@/core/api'
import {useLocalStore, withLocalStore} from '@/core/inject'
import type {Id} from '@/core/material/record'
import {store} from '@/core/store'
import {PrintStore} from '@/print/printStore'

export type PrintBarcodeSKUMap = ReadonlyMap<string, {skuId: Id; barcode?: string}>

type Given = {productInfo: ColorsAndSizes; skusMap: PrintBarcodeSKUMap}

/** How many labels each colour and size needs. */
@store
export class StyleBarcodePrintStore extends SkuQuantityStore {
  skusMap: PrintBarcodeSKUMap = new Map()

  constructor(
    private productApi: ProductApi,
    private printStore: PrintStore,
  ) {
    super()
  }
  setUp({productInfo, skusMap}: Given) {
    this.quantities.fill(productInfo)
    this.skusMap = skusMap
  }
  async print() {
    await this.printBarCode(this.printStore.PCConfig?.id)
  }
  async printBarCode(printConfigId?: string) {
    const details = this.quantities.toLines().flatMap(({key, num: printNum}) => {
      const {skuId} = this.skusMap.get(key) ?? {}
      if (!skuId) qxlog(`打印数据有误 ${key} 未获取到skuid`)
      return skuId ? [{skuId, printNum}] : []
    })
    if (!details.length) throw new Error('请输入需要打印的数量')
    await this.productApi.printBarCode({jsonParam: {printConfigId, details}})
  }
}

const Sheet = observer(({close, ...given}: Given & {close: () => void}) => {
  const store = useLocalStore<StyleBarcodePrintStore>()
  useState(() => store.setUp(given))
  useSheetGuard({hasChanged: store.quantities.hasChanged})
  async function print() {
    if (await busy(store.print, {success: '操作成功!', closes: true})) close()
  }
  return (
    <View role="dialog" aria-label="打印条码" style={styles.sheet}>
      <SheetHeader title="打印条码" onClose={close} />
      <SkuQuantityGridView store={store} />
      <Footer>
        <PrimaryButton title="打印" onPress={print} containerStyle={{flex: 1}} />
      </Footer>
    </View>
  )
})

const StyleBarcodePrintSheet = withLocalStore(Sheet, StyleBarcodePrintStore)

export const printBarcodes = (given: Given) => openLayer(close => <StyleBarcodePrintSheet {...given} close={close} />)

const styles = StyleSheet.create({sheet: {...sheetFrame, height: Screen.height - 181}})
