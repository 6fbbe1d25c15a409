import CircleX from 'lucide-react-native/icons/circle-x'
import {StyleSheet, View} from 'react-native'
import {Press} from '@/component/basics/press'
import {DefaultTheme} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {openLayer} from '@/component/dialogs/overlay/layers'
import {ImageThumbView} from '@/component/pictures/image-thumb-view'

const {colors} = DefaultTheme

/** The code that a worker scans to join. It is closed by its cross. */
export const showJoinCode = (uri: string) =>
  openLayer(
    close => (
      <View role="dialog" aria-label="扫描小程序码加入" style={{alignItems: 'center', gap: 20}}>
        <View style={styles.card}>
          <Txt size={17} bold color={colors.depthBgInfoColor} style={{marginTop: 20}}>
            扫描小程序码加入
          </Txt>
          <View style={styles.frame}>
            <ImageThumbView url={uri ? [{uri, org: uri}] : []} style={styles.code} />
          </View>
        </View>
        <Press label="关闭" reach={12} onPress={() => close()}>
          <CircleX size={32} strokeWidth={1.25} color={colors.depthBgInfoColor} />
        </Press>
      </View>
    ),
    {edge: 'center', maskClosable: false},
  )

const styles = StyleSheet.create({
  card: {width: 275, height: 344, alignItems: 'center', borderRadius: 12, backgroundColor: colors.primaryThemeColor},
  frame: {marginTop: 40, padding: 12, borderRadius: 8, backgroundColor: colors.primaryBackgroundColor},
  code: {width: 200, height: 200},
})
