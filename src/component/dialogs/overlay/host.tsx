import {observer} from 'mobx-react-lite'
import {type ReactNode, useEffect} from 'react'
import {StyleSheet, View} from 'react-native'
import {onBack} from '@/platform/back'
import {useInert} from '@/platform/inert'
import {closeByBack, dropLayers, layers, topLayer} from './layers'
import {LayerView} from './layerView'
import {NoticeView} from './noticeView'

/** Frames the whole app, so that what floats also covers headers and tab bars. */
export const OverlayHost = observer(({children}: {children: ReactNode}) => {
  const isOpen = !!topLayer()
  // The keyboard and screen readers must not wander behind a dialog.
  const behind = useInert(layers.some(layer => !layer.keepsFocus && !layer.isAside))

  useEffect(() => {
    if (!isOpen) return
    return onBack(() => {
      closeByBack()
      return true
    })
  }, [isOpen])

  // Android ends the app's window and may let its code live on. Whoever opens the app again begins at home.
  useEffect(() => dropLayers, [])

  return (
    <View style={{flex: 1}}>
      <View ref={behind} style={{flex: 1}}>
        {children}
      </View>
      <View style={[StyleSheet.absoluteFill, styles.letThrough]}>
        {layers.map((layer, place) => (
          <LayerView
            key={layer.id}
            layer={layer}
            isTop={layers.slice(place + 1).every(above => above.keepsFocus || above.isAside)}
          />
        ))}
        <NoticeView />
      </View>
    </View>
  )
})

// react-native-web understands 'box-none' only in a StyleSheet, not in a plain object.
const styles = StyleSheet.create({letThrough: {pointerEvents: 'box-none'}})
