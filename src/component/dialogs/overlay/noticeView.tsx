import {observer} from 'mobx-react-lite'
import {ActivityIndicator, StyleSheet, useWindowDimensions, View, type ViewStyle} from 'react-native'
import {useSafeAreaInsets} from 'react-native-safe-area-context'
import {DefaultTheme, widestPage} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {notice} from '@/component/dialogs/toast'
import {topLayer} from './layers'

/** A message lets touches through to the screen; so does a busy sign under which nothing is changed. */
export const NoticeView = observer(() => {
  const shown = notice.get()
  if (!shown) return null
  // A dialog's own words stay legible.
  const place = !shown.busy && topLayer()?.edge === 'center' ? styles.low : styles.middle
  return (
    <>
      {!shown.letsTouch && <Hold style={StyleSheet.absoluteFill} />}
      {shown.letsTouch === 'back' && <HoldButBack />}
      <View style={[StyleSheet.absoluteFill, place, {pointerEvents: 'none'}]}>
        <View role="status" aria-live="polite" style={styles.notice}>
          {shown.busy && <ActivityIndicator color={DefaultTheme.colors.depthBgInfoColor} style={{marginBottom: 8}} />}
          <Txt color={DefaultTheme.colors.depthBgInfoColor} style={{textAlign: 'center'}}>
            {shown.text}
          </Txt>
        </View>
      </View>
    </>
  )
})

/** Takes the touches there. Without a handler a phone leaves out a view that draws nothing, and they would pass. */
const Hold = ({style}: {style: ViewStyle}) => (
  <View onStartShouldSetResponder={() => true} style={[{position: 'absolute'}, style]} />
)

/** A header's height, and the width of its buttons 返回 and 首页. */
const [headerHeight, wayBack] = [44, 84]

function HoldButBack() {
  const {top} = useSafeAreaInsets()
  const {width} = useWindowDimensions()
  const height = top + headerHeight
  const left = Math.max(0, (width - widestPage) / 2) + wayBack
  return (
    <>
      <Hold style={{top: 0, height, left, right: 0}} />
      <Hold style={{top: height, bottom: 0, left: 0, right: 0}} />
    </>
  )
}

const styles = StyleSheet.create({
  middle: {alignItems: 'center', justifyContent: 'center'},
  low: {alignItems: 'center', justifyContent: 'flex-end', paddingBottom: 96},
  notice: {
    maxWidth: 260,
    alignItems: 'center',
    paddingHorizontal: 18,
    paddingVertical: 12,
    borderRadius: 8,
    backgroundColor: DefaultTheme.colors.coverDeepBackgroundColor,
  },
})
