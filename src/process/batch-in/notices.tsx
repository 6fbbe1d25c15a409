import {ScrollView, StyleSheet, View} from 'react-native'
import {Card} from '@/component/basics/card'
import {Footer} from '@/component/basics/footer'
import {PrimaryButton} from '@/component/basics/primary-button'
import {DefaultTheme, r, Screen} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {openLayer} from '@/component/dialogs/overlay/layers'
import {sheetFrame} from '@/component/dialogs/sheet-header'
import {GroupByView, type GroupColumn} from '@/component/lists/group-by-view'
import {ProductLine} from '@/component/pictures/product-line'
import {DocSvc, type PictureAddresses} from '@/core/doc/docSvc'
import {grouped} from '@/core/grouped'
import {useGlobalData} from '@/core/inject'

const {colors} = DefaultTheme

/** Asks to let goods come in before their plans are through; answers whether that is wanted. */
export const askForUnlimited = () =>
  openLayer<boolean>(
    close => (
      <View role="alertdialog" aria-label="温馨提示" style={{...sheetFrame}}>
        <View style={{padding: r(16), gap: 12}}>
          <Txt size={17} bold style={{textAlign: 'center'}}>
            温馨提示
          </Txt>
          <Txt>
            本次操作需开启<Txt bold>“未完成工序可直接入库”</Txt>功能。
          </Txt>
          <Txt color={colors.secondaryInfoColor}>
            开启后，系统将根据生产计划的未入库数量自动分配给各个计划单，入库单的总数量若超过生产计划的总数量，超出部分不会入库
          </Txt>
        </View>
        <Footer>
          <PrimaryButton plain title="取消" onPress={() => close(false)} containerStyle={{flex: 1}} />
          <PrimaryButton title="开启" onPress={() => close(true)} containerStyle={{flex: 2}} />
        </Footer>
      </View>
    ),
    {maskClosable: false},
  )

/** A colour and size of which more came than was ordered. */
export type OverQuantity = {
  productId: number
  productCode?: string
  productName?: string
  qzDocCaptions?: {productImgIds?: PictureAddresses[]}
  spec1Name?: string
  spec2Name?: string
  num: number
}

const columns: GroupColumn<OverQuantity>[] = [
  {title: '颜色', key: 'spec1Name', width: 100},
  {title: '尺码', key: 'spec2Name', width: 100},
  {title: '数量', key: 'num', width: 100},
]

/** Says what was too much, and is in no warehouse yet. */
export const tellOverQuantity = (source: readonly OverQuantity[]) =>
  openLayer(
    close => (
      <View role="dialog" aria-label="超出提醒" style={styles.notice}>
        <View style={{padding: r(16), gap: 8}}>
          <Txt size={17} bold style={{textAlign: 'center'}}>
            超出提醒
          </Txt>
          <Txt color={colors.secondaryInfoColor}>以下款式入库数量超过下单数量，超出部分请手动选择计划单入库</Txt>
        </View>
        <ScrollView style={{flex: 1}}>
          {[...grouped(source, ({productId}) => productId)].map(([productId, rows]) => (
            <StyleCard key={productId} rows={rows} />
          ))}
        </ScrollView>
        <Footer>
          <PrimaryButton title="好的" onPress={() => close()} containerStyle={{flex: 1}} />
        </Footer>
      </View>
    ),
    {maskClosable: false},
  )

function StyleCard({rows}: {rows: OverQuantity[]}) {
  const {productCode: code, productName: name, qzDocCaptions} = rows[0] ?? {}
  const imageUrls = useGlobalData(DocSvc).getImageUrlsByArr(qzDocCaptions?.productImgIds)
  return (
    <Card style={{padding: r(12), gap: 12}}>
      <ProductLine product={{code, name, imageUrls}} />
      <GroupByView manageKeyBoard={false} config={{uiConfig: columns, rows}} />
    </Card>
  )
}

const styles = StyleSheet.create({
  notice: {...sheetFrame, height: Screen.height - 181, backgroundColor: colors.primaryGroupBackgroundColor},
})
