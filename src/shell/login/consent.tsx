import Check from 'lucide-react-native/icons/check'
import {observer} from 'mobx-react-lite'
import {StyleSheet, View} from 'react-native'
import {Press} from '@/component/basics/press'
import {DefaultTheme} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {useAppNavigation} from '@/component/screens/navigation'
import {useLocalStore} from '@/core/inject'
import {hostedPage} from '@/core/session/hostedPages'
import type {LoginStore} from './loginStore'

const {colors, chosen} = DefaultTheme

export const Consent = observer(() => {
  const {serviceIsRead, change} = useLocalStore<LoginStore>()
  return (
    <View style={styles.line}>
      <Press
        role="checkbox"
        aria-checked={serviceIsRead}
        reach={{top: 20, bottom: 20, left: 20}}
        onPress={() => change({serviceIsRead: !serviceIsRead})}
        style={styles.box}
      >
        <View style={[styles.mark, serviceIsRead && styles.checked]}>
          {serviceIsRead && <Check size={11} strokeWidth={3} color={colors.navNormalInfoColor} />}
        </View>
        <Txt size={12} color={colors.secondaryInfoColor}>
          我已阅读并同意
        </Txt>
      </Press>
      <PageLink to="agreement" />
      <Txt size={12} color={colors.secondaryInfoColor}>
        与
      </Txt>
      <PageLink to="privacy" />
    </View>
  )
})

function PageLink({to}: {to: 'agreement' | 'privacy'}) {
  const navigation = useAppNavigation()
  return (
    <Press role="link" reach={{top: 12, bottom: 12}} onPress={() => navigation.push('WebViewScreen', hostedPage(to))}>
      <Txt size={12} color={colors.primaryThemeColor}>
        《{hostedPage(to).title}》
      </Txt>
    </Press>
  )
}

const styles = StyleSheet.create({
  line: {flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', justifyContent: 'center'},
  box: {height: 32, flexDirection: 'row', alignItems: 'center', gap: 6},
  mark: {
    width: 16,
    height: 16,
    borderWidth: 1,
    borderRadius: 8,
    borderColor: colors.arrowBackgroundColor,
    alignItems: 'center',
    justifyContent: 'center',
  },
  checked: {borderColor: chosen.fill, backgroundColor: chosen.fill},
})
