import {LinearGradient} from 'expo-linear-gradient'
import Building2 from 'lucide-react-native/icons/building-2'
import {observer} from 'mobx-react-lite'
import {StyleSheet, View} from 'react-native'
import {Press} from '@/component/basics/press'
import {DefaultTheme, r} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {ImageThumbView} from '@/component/pictures/image-thumb-view'
import {useAppNavigation} from '@/component/screens/navigation'
import {NavigationHeader} from '@/component/screens/navigation-header'
import {useLocalStore} from '@/core/inject'
import type {MineStore} from './mineStore'

const {colors} = DefaultTheme
const white = colors.navNormalInfoColor

/** Who is signed in, on the one coloured ground of the app. */
export const ProfileBand = observer(({onCompanyChanged}: {onCompanyChanged: () => void}) => {
  const {userStore, headImageUrls, canCompleteCompany} = useLocalStore<MineStore>()
  const {roleNames, loginName = '', mobile = ''} = userStore.user
  const navigation = useAppNavigation()
  return (
    <LinearGradient
      colors={[colors.balanceNavColor, '#F9CAC7', colors.primaryGroupBackgroundColor]}
      locations={[0.75, 0.94, 1]}
      style={styles.band}
    >
      <NavigationHeader
        titleItem="我的"
        backgroundColor="transparent"
        statusBarStyle="light-content"
        focusAwareBarStyle="light-content"
      />
      <View style={styles.profile}>
        {headImageUrls.length ? (
          <ImageThumbView url={headImageUrls} style={styles.picture} />
        ) : (
          <View style={styles.picture}>
            <Building2 size={22} strokeWidth={1.5} color={white} />
          </View>
        )}
        <View style={{flex: 1}}>
          <Txt size={16} bold numberOfLines={1} color={white}>
            {roleNames}
          </Txt>
          <Txt size={12} figures color={white} style={{marginTop: 2}}>
            工号{loginName} | 手机号{mobile}
          </Txt>
        </View>
        {canCompleteCompany && (
          <Press
            reach={10}
            onPress={() => navigation.push('CompanyInfoScreen', {completionHandler: onCompanyChanged})}
            style={styles.company}
          >
            <Txt size={12} color={white}>
              完善企业信息
            </Txt>
          </Press>
        )}
      </View>
    </LinearGradient>
  )
})

const styles = StyleSheet.create({
  band: {minHeight: 176, paddingBottom: 56},
  profile: {flexDirection: 'row', alignItems: 'center', gap: r(10), paddingHorizontal: r(16), paddingTop: 12},
  picture: {
    width: 44,
    height: 44,
    borderRadius: 22,
    overflow: 'hidden',
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: 'rgba(255,255,255,0.25)',
  },
  company: {
    minHeight: 28,
    justifyContent: 'center',
    paddingHorizontal: 10,
    borderRadius: 14,
    borderWidth: 1,
    borderColor: white,
  },
})
