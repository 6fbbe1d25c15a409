import ChevronLeft from 'lucide-react-native/icons/chevron-left'
import {observer} from 'mobx-react-lite'
import {useCallback, useEffect, useId} from 'react'
import {StyleSheet, View} from 'react-native'
import {GestureViewer, useGestureViewerController, useGestureViewerState} from 'react-native-gesture-image-viewer'
import {useSafeAreaInsets} from 'react-native-safe-area-context'
import {IconButton} from '@/component/basics/icon-button'
import {DefaultTheme, r} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {ModalManager} from '@/component/dialogs/overlay/layers'
import {useLocalStore, withLocalStore} from '@/core/inject'
import {store} from '@/core/store'
import {useArrowKeys} from './arrowKeys'
import {BrowserPhoto} from './browserPhoto'

const {colors} = DefaultTheme

type Media = {photo: string}

@store
export class ImageBrowserStore {
  /** Which picture of how many. */
  title = ''

  setTitle(title: string) {
    this.title = title
  }
}

type Props = {
  route: {params: {medias: Media[]; initialIndex?: number}}
  /** Present when the screen was opened as a route. */
  navigation?: {pop: () => void}
  /** Closes the sheet that it stands in. */
  onClose?: () => void
}

/** The pictures of a record, full screen on black: swipe for the next one, pinch or tap twice to come closer. */
export const ImageBrowserScreen = withLocalStore(
  observer(({route, navigation, onClose = ModalManager.hide}: Props) => {
    const {medias, initialIndex = 0} = route.params
    const browser = useLocalStore<ImageBrowserStore>()
    const insets = useSafeAreaInsets()
    const id = useId()
    const {goToNext, goToPrevious} = useGestureViewerController(id)
    const {currentIndex, totalCount} = useGestureViewerState(id)
    useArrowKeys(goToPrevious, goToNext)
    useEffect(() => {
      browser.setTitle(totalCount > 1 ? `${currentIndex + 1}/${totalCount}` : '')
    }, [browser, currentIndex, totalCount])
    const back = () => (navigation ? navigation.pop() : onClose())
    const draw = useCallback(({photo}: Media) => <BrowserPhoto uri={photo} />, [])
    return (
      <View role="dialog" aria-label="图片" style={styles.screen}>
        <GestureViewer id={id} data={medias} initialIndex={initialIndex} renderItem={draw} onDismiss={back} />
        <View style={[styles.bar, {paddingTop: insets.top}]}>
          <IconButton icon={ChevronLeft} size={24} color={colors.navNormalInfoColor} label="返回" onPress={back} />
          <Txt size={15} figures color={colors.navNormalInfoColor}>
            {browser.title}
          </Txt>
          <View style={styles.asWideAsBack} />
        </View>
      </View>
    )
  }),
  ImageBrowserStore,
)

const styles = StyleSheet.create({
  screen: {flex: 1, backgroundColor: colors.blackColor},
  bar: {
    position: 'absolute',
    left: 0,
    right: 0,
    top: 0,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    paddingHorizontal: r(4),
    backgroundColor: colors.blackOpacityColorThree,
  },
  asWideAsBack: {width: 40},
})
