/*
 * Shows the closing dialog of a set-up, with two hints and, if an address is configured, a film.
 * `showGuide` opens it as a layer that a tap beside it doesn't close, so its button is what ends
 * it and lets the waiting caller go on. The film stays still under a cover until it is pressed.
 */
import {useVideoPlayer, VideoView} from 'expo-video'
import Play from 'lucide-react-native/icons/play'
import {useState} from 'react'
import {Image, StyleSheet, View} from 'react-native'
import {Press} from '@/component/basics/press'
import {PrimaryButton} from '@/component/basics/primary-button'
import {DefaultTheme} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {openLayer} from '@/component/dialogs/overlay/layers'

/**
 * Expo puts EXPO_PUBLIC_ variables into the bundle when it is built, so a change needs a new
 * build. Without a film the dialog has just its texts and the button.
 */
const film = process.env.EXPO_PUBLIC_PRINT_FILM
/**
 * Optional too: without it the play sign stands on the black background.
 */
const picture = process.env.EXPO_PUBLIC_PRINT_FILM_PICTURE

/** A set-up is complete: how to see that, and how the next phone gets there. Settles when it is closed. */
export const showGuide = () =>
  openLayer(close => <Guide onClose={() => close()} />, {edge: 'center', maskClosable: false})

const {colors, radius} = DefaultTheme

const Guide = ({onClose}: {onClose: () => void}) => (
  <View
    role="dialog"
    aria-label="设置完成"
    style={{
      width: 320,
      padding: 20,
      gap: 12,
      borderRadius: radius.radiusCard,
      backgroundColor: colors.primaryBackgroundColor,
    }}
  >
    <Txt size={17} bold style={{textAlign: 'center'}}>
      设置完成
    </Txt>
    <Txt size={14}>请检查打印机是否有”打印测试正常“内容</Txt>
    <Txt size={14}>如其他设备需绑定，请在设备该配置界面扫描打印助手二维码</Txt>
    {!!film && <Film address={film} />}
    <PrimaryButton title="完成" onPress={onClose} />
  </View>
)

/** Its picture first: it begins when somebody wants to see it. */
function Film({address}: {address: string}) {
  // A component of its own, because a hook can't be called conditionally: with no address it isn't
  // rendered and no player is made.
  const player = useVideoPlayer(address)
  // Never goes back to false, so the cover doesn't return when the film ends, and the native
  // controls take over from it.
  const [hasBegun, setBegun] = useState(false)
  function begin() {
    setBegun(true)
    player.play()
  }
  return (
    <View style={{height: 158, borderRadius: radius.radiusSm, overflow: 'hidden', backgroundColor: colors.blackColor}}>
      <VideoView
        player={player}
        nativeControls={hasBegun}
        contentFit="contain"
        fullscreenOptions={{enable: true, orientation: 'landscape'}}
        style={{flex: 1}}
      />
      {!hasBegun && (
        <Press label="播放" onPress={begin} style={[StyleSheet.absoluteFill, styles.middle]}>
          {!!picture && <Image source={{uri: picture}} style={StyleSheet.absoluteFill} />}
          <View style={[styles.middle, styles.play]}>
            <Play size={28} color={colors.depthBgInfoColor} fill={colors.depthBgInfoColor} />
          </View>
        </Press>
      )}
    </View>
  )
}

const styles = StyleSheet.create({
  middle: {alignItems: 'center', justifyContent: 'center'},
  play: {width: 56, height: 56, borderRadius: 28, backgroundColor: 'rgba(0, 0, 0, 0.4)'},
})
