import {LinearGradient} from 'expo-linear-gradient'
import Rocket from 'lucide-react-native/icons/rocket'
import X from 'lucide-react-native/icons/x'
import {observer} from 'mobx-react-lite'
import {useEffect} from 'react'
import {Platform, Pressable, ScrollView, StyleSheet, View} from 'react-native'
import {PrimaryButton} from '@/component/basics/primary-button'
import {DefaultTheme, Screen} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {useLocalStore, withLocalStore} from '@/core/inject'
import {isInstalled} from '@/platform/app-info'
import {UpgradeDownloadStore} from './upgradeDownloadStore'

const {colors, radius} = DefaultTheme

/** A newer version, as the server offers it. */
export type UpgradeBean = {
  /** What is new. */
  content?: string
  /** 1: the user may put it off; 2: forced. */
  noticemethod?: number | string
  androidupgradeurl?: string
  /** Its page in the store. */
  iosupgradeurl?: string
}

const appStorePage = process.env.EXPO_PUBLIC_APP_STORE_PAGE ?? ''

/** What can be had here: a page is always the newest, and a notice that names no store is none for an iPhone. */
export const upgradeHere = (bean?: UpgradeBean) =>
  isInstalled && (Platform.OS !== 'ios' || bean?.iosupgradeurl) ? bean : undefined

type Props = {bean: UpgradeBean; onClose?: () => void}

export const UpgradeView = withLocalStore(
  observer(({bean, onClose}: Props) => {
    const {isUpgrading, percent, upgrade, cancel} = useLocalStore<UpgradeDownloadStore>()
    useEffect(() => cancel, [cancel])
    const start = () => upgrade(Platform.OS === 'ios' ? appStorePage || bean.iosupgradeurl : bean.androidupgradeurl)
    return (
      <>
        <View style={styles.shade} />
        <View role="dialog" aria-label="更新内容" style={styles.card}>
          <LinearGradient {...colors.gradientColor} style={styles.picture}>
            <Rocket size={52} strokeWidth={1.25} color={colors.primaryBackgroundColor} />
          </LinearGradient>
          {onClose && (
            <Pressable role="button" aria-label="关闭" onPress={onClose} style={styles.close}>
              <X size={20} color={colors.primaryBackgroundColor} />
            </Pressable>
          )}
          <Txt size={17} bold role="heading" style={styles.title}>
            更新内容
          </Txt>
          <ScrollView style={styles.notes}>
            <Txt color={colors.secondaryInfoColor}>{bean.content || '当前已经有新版本，快来体验噢!'}</Txt>
          </ScrollView>
          <View style={styles.foot}>
            {isUpgrading ? <Progress percent={percent} /> : <PrimaryButton title="立即升级" onPress={start} />}
          </View>
        </View>
      </>
    )
  }),
  UpgradeDownloadStore,
)

const Progress = ({percent}: {percent: number}) => (
  <View role="progressbar" aria-label="下载进度" aria-valuenow={percent}>
    <Txt size={12} figures color={colors.secondaryInfoColor} style={{textAlign: 'right'}}>
      {percent}%
    </Txt>
    <View style={styles.bar}>
      <LinearGradient {...colors.gradientColor} style={{width: `${percent}%`, flex: 1}} />
    </View>
  </View>
)

const styles = StyleSheet.create({
  /** Darker than behind other dialogs; larger than the window, since the content grows while it comes. */
  shade: {position: 'absolute', inset: -60, pointerEvents: 'none', backgroundColor: 'rgba(0,0,0,0.6)'},
  card: {
    width: 295,
    overflow: 'hidden',
    borderRadius: radius.radiusCard,
    backgroundColor: colors.primaryBackgroundColor,
  },
  picture: {height: 112, alignItems: 'center', justifyContent: 'center'},
  close: {
    position: 'absolute',
    top: 0,
    right: 0,
    width: 44,
    height: 44,
    alignItems: 'center',
    justifyContent: 'center',
  },
  title: {marginTop: 16, textAlign: 'center'},
  notes: {flexGrow: 0, maxHeight: Screen.height * 0.35, marginTop: 8, marginHorizontal: 20},
  foot: {height: 40, justifyContent: 'center', margin: 20},
  bar: {height: 4, marginTop: 6, overflow: 'hidden', borderRadius: 2, backgroundColor: colors.divideLineColor},
})
