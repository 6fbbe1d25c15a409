import {type StyleProp, StyleSheet, type TextStyle, View, type ViewStyle} from 'react-native'
import {DefaultTheme} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {cellText} from '@/component/basics/txt/lines'
import {ImageThumbView} from '@/component/pictures/image-thumb-view'
import {DocSvc, type ImageUrlItem} from '@/core/doc/docSvc'
import {useGlobalData} from '@/core/inject'
import type {ChartRow} from '../charts/axis'

/** The pictures that an answer brings for one of its fields. */
export const picturesOf = (row: ChartRow | undefined, field: string): ImageUrlItem[] =>
  useGlobalData(DocSvc).getImageUrlsByArr(row?.qzDocCaptions?.[field])

type Props = {
  productInfo: {imageUrl: ImageUrlItem[]; productCode?: string; productName?: string}
  codeStyle?: StyleProp<TextStyle>
  nameStyle?: StyleProp<TextStyle>
  style?: StyleProp<ViewStyle>
}

/** A style as a chart's row names it: its picture and two short lines. */
export const ProductInfoView = ({productInfo, codeStyle, nameStyle, style}: Props) => (
  <View style={[styles.row, style]}>
    <ImageThumbView url={productInfo.imageUrl} style={styles.picture} />
    <View style={{flex: 1}}>
      <Txt size={12} bold style={[cellText(12), codeStyle]}>
        {productInfo.productCode}
      </Txt>
      <Txt size={11} numberOfLines={1} color={DefaultTheme.colors.secondaryInfoColor} style={[cellText(11), nameStyle]}>
        {productInfo.productName}
      </Txt>
    </View>
  </View>
)

const styles = StyleSheet.create({
  row: {flexDirection: 'row', alignItems: 'center', gap: 6},
  picture: {width: 32, height: 32, borderRadius: 4},
})
