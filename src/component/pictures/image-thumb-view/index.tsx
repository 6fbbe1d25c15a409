import type {ComponentProps} from 'react'
import {Pressable, type StyleProp, StyleSheet, type ViewStyle} from 'react-native'
import {Press} from '@/component/basics/press'
import {browseImages} from '@/component/pictures/image-browser'
import {ImageView} from '@/component/pictures/image-view'
import type {ImageUrlItem} from '@/core/doc/docSvc'
import {images} from '@/resource/img'

type Props = Omit<ComponentProps<typeof ImageView>, 'source'> & {
  url?: ImageUrlItem[]
  /** Which picture of the list. */
  showIndex?: number
  /** Leaves a tap to what the picture stands in. */
  disableBrowser?: boolean
}

/** The small picture of a record; a tap shows all its pictures full screen. */
export function ImageThumbView({url = [], showIndex = 0, disableBrowser, style, ...picture}: Props) {
  const uri = url[showIndex]?.uri
  const shown = {defaultSource: images.placeholder, ...picture, source: uri ? {uri} : undefined}
  if (disableBrowser) return <ImageView {...shown} style={style} />
  const frame = [style as StyleProp<ViewStyle>, {overflow: 'hidden'} as const]
  // Without a picture a tap does nothing: it must not open the card behind it either.
  if (!url.length)
    return (
      <Pressable accessible={false} tabIndex={-1} onPress={() => {}} style={frame}>
        <ImageView {...shown} style={StyleSheet.absoluteFill} />
      </Pressable>
    )
  return (
    <Press label="查看图片" onPress={() => browseImages(url, showIndex)} style={frame}>
      <ImageView {...shown} style={StyleSheet.absoluteFill} />
    </Press>
  )
}
