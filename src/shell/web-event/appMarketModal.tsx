import CircleX from 'lucide-react-native/icons/circle-x'
import {StyleSheet, useWindowDimensions, View} from 'react-native'
import {Press} from '@/component/basics/press'
import {DefaultTheme, layoutMetrics} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {ModalManager} from '@/component/dialogs/overlay/layers'
import {WebFrame} from '@/platform/web-frame'
import {marketPageAddress} from './appMarketSvc'
import {AppMarketEventType, type PageMessage} from './pageMessage'
import {hearPage, type Navigator} from './webEventSvc'

const {colors, fonts, radius} = DefaultTheme

type Props = {
  marketUrl: string
  /** On a tablet that is held sideways. */
  dialogWitdh: number
  dialogHeight: number
  dialogName?: string
  navigation?: Navigator
  onClose?: () => void
}

const closing = [AppMarketEventType.closeApp, AppMarketEventType.openFullScreenH5]

/** A page of the app market above the screens. The page itself can close it. */
export function AppMarketModal({marketUrl, dialogName, navigation, onClose = ModalManager.hide, ...sideways}: Props) {
  const size = usePageSize(sideways)
  const isPad = layoutMetrics.isPadSize()
  const closeWhenAsked = ({eventType}: PageMessage) => eventType && closing.includes(eventType) && onClose()
  return (
    <View style={{width: size.width}}>
      <Press label="关闭" reach={8} onPress={() => onClose()} style={styles.close}>
        <CircleX size={32} strokeWidth={1.25} color={colors.navNormalInfoColor} />
      </Press>
      {!!dialogName && (
        <View style={styles.title}>
          <Txt bold style={{margin: isPad ? 15 : 10, fontSize: isPad ? fonts.sizeHeading : fonts.sizeBase}}>
            {dialogName}
          </Txt>
        </View>
      )}
      <View style={[styles.page, size]}>
        <WebFrame
          uri={marketPageAddress(marketUrl)}
          title={dialogName ?? '应用市场'}
          onMessage={message => hearPage(message, closeWhenAsked, navigation)}
        />
      </View>
    </View>
  )
}

function usePageSize({dialogWitdh, dialogHeight}: Pick<Props, 'dialogWitdh' | 'dialogHeight'>) {
  const {width, height} = useWindowDimensions()
  if (!layoutMetrics.isPadSize()) return {width: 295, height: 400}
  return height >= width ? {width: 450, height: 610} : {width: dialogWitdh, height: dialogHeight}
}

const corner = radius.radiusCard

const styles = StyleSheet.create({
  close: {alignSelf: 'flex-end', marginBottom: 8},
  title: {
    alignItems: 'center',
    borderTopLeftRadius: corner,
    borderTopRightRadius: corner,
    backgroundColor: colors.primaryBackgroundColor,
  },
  page: {
    overflow: 'hidden',
    borderBottomLeftRadius: corner,
    borderBottomRightRadius: corner,
    backgroundColor: colors.primaryBackgroundColor,
  },
})
