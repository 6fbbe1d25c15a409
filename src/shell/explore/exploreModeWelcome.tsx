import {LinearGradient} from 'expo-linear-gradient'
import Shirt from 'lucide-react-native/icons/shirt'
import X from 'lucide-react-native/icons/x'
import {StyleSheet, View} from 'react-native'
import {Press} from '@/component/basics/press'
import {PrimaryButton} from '@/component/basics/primary-button'
import {DefaultTheme, hFactor} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {busy} from '@/component/dialogs/busy'
import {ModalManager} from '@/component/dialogs/overlay/layers'
import {UserApi} from '@/core/api'
import {container, useGlobalData} from '@/core/inject'
import {UserStore} from '@/core/session/userStore'

const {colors, radius} = DefaultTheme
const white = colors.navNormalInfoColor

/** Offers a new factory to look around with example data. Shown by ModalManager. */
export function ExploreModeWelcome() {
  async function explore() {
    const work = () => container.resolve(UserApi).switchToExploreModel({})
    if (!(await busy(work, {success: '切换成功!', closes: true}))) return
    await ModalManager.hide()
    useGlobalData(UserStore).setExploreMode(true)
  }
  return (
    <View role="dialog" aria-label="体验模式" style={styles.group}>
      <Press label="关闭" reach={10} onPress={() => ModalManager.hide()} style={styles.close}>
        <X size={24} color={white} />
      </Press>
      <LinearGradient {...colors.gradientColor} style={styles.picture}>
        <Shirt size={72} strokeWidth={1.25} color={white} />
        <Txt size={20} bold color={white} style={{marginTop: 16}}>
          欢迎体验
        </Txt>
        <Txt color={white} style={styles.text}>
          {'用示例数据看看工厂的一天\n随时可以切换回来'}
        </Txt>
        <PrimaryButton plain title="进入体验模式" onPress={explore} containerStyle={styles.enter} />
      </LinearGradient>
    </View>
  )
}

const styles = StyleSheet.create({
  group: {width: 300, bottom: 100 * hFactor},
  close: {alignSelf: 'flex-end', marginBottom: 12},
  picture: {alignItems: 'center', padding: 20, paddingTop: 40, borderRadius: radius.radiusCard},
  text: {marginTop: 8, textAlign: 'center'},
  enter: {alignSelf: 'stretch', height: 44, marginTop: 32},
})
