import {observer} from 'mobx-react-lite'
import {ActivityIndicator, StyleSheet, View} from 'react-native'
import {DefaultTheme} from '@/component/basics/theme'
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
    <View style={[StyleSheet.absoluteFill, place, {pointerEvents: shown.holds ? 'auto' : 'none'}]}>
      <View role="status" aria-live="polite" style={styles.notice}>
        {shown.busy && <ActivityIndicator color="#fff" style={{marginBottom: 8}} />}
        <Txt color="#fff" style={{textAlign: 'center'}}>
          {shown.text}
        </Txt>
      </View>
    </View>
  )
})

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
