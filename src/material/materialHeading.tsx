import type {ReactNode} from 'react'
import {StyleSheet, View} from 'react-native'
import {DefaultTheme} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {ImageThumbView} from '@/component/pictures/image-thumb-view'
import type {ImageUrlItem} from '@/core/doc/docSvc'

type Props = {
  code?: string
  name?: string
  imageUrls?: ImageUrlItem[]
  /** At the right. */
  children?: ReactNode
}

/** Which material it is about. */
export const MaterialHeading = ({code, name, imageUrls, children}: Props) => (
  <View style={styles.line}>
    <ImageThumbView url={imageUrls} style={styles.picture} />
    <Txt bold numberOfLines={2} style={{flex: 1}}>
      {[code, name].filter(Boolean).join(' | ')}
    </Txt>
    {children}
  </View>
)

const styles = StyleSheet.create({
  line: {flexDirection: 'row', alignItems: 'center', gap: 8, paddingHorizontal: 12, paddingVertical: 8},
  picture: {width: 40, height: 40, borderRadius: DefaultTheme.radius.radiusXs},
})
