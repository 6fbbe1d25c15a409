/*
 * Draws a thumbnail with a title and detail lines beside it. The picture lies outside the
 * pressable text, so tapping it doesn't call `onPress`.
 */
import type {ReactNode} from 'react'
import {Pressable, StyleSheet, View} from 'react-native'
import {DefaultTheme} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {ImageThumbView} from '@/component/pictures/image-thumb-view'
import type {ImageUrlItem} from '@/core/doc/docSvc'

const {colors, radius} = DefaultTheme

type Props = {
  pictures?: ImageUrlItem[]
  title: string
  /** Below the title, a line each. */
  details: string[]
  /** At the right of the last one. */
  corner?: ReactNode
  /**
   * Without it the text can't be pressed and has no button role, so the line is for reading only.
   */
  onPress?: () => void
}

/** A style or a material with its picture, which opens by itself. */
export const PictureLine = ({pictures, title, details, corner, onPress}: Props) => (
  <View style={styles.line}>
    <ImageThumbView url={pictures} style={styles.picture} />
    <Pressable
      disabled={!onPress}
      role={onPress && 'button'}
      onPress={onPress}
      style={({pressed}) => [styles.text, pressed && {opacity: 0.6}]}
    >
      <Txt bold numberOfLines={3}>
        {title}
      </Txt>
      {details.map((detail, place) => (
        <Txt key={place} size={12} figures numberOfLines={corner ? 1 : 2} color={colors.secondaryInfoColor}>
          {detail}
        </Txt>
      ))}
      {corner && <View style={styles.corner}>{corner}</View>}
    </Pressable>
  </View>
)

/**
 * The row stretches `text` to at least the picture's height, and `space-between` puts the title at
 * the top and the last detail at the bottom. The corner is positioned absolutely beside that last
 * detail and adds no height.
 */
const styles = StyleSheet.create({
  line: {flexDirection: 'row', gap: 12, paddingHorizontal: 12, paddingVertical: 10},
  picture: {width: 66, height: 66, borderRadius: radius.radiusXs},
  text: {flex: 1, justifyContent: 'space-between', paddingVertical: 2},
  corner: {position: 'absolute', right: 0, bottom: 2},
})
