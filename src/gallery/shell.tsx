import {View} from 'react-native'
import {DefaultTheme} from '@/component/basics/theme'
import {hostedPage} from '@/core/session/hostedPages'
import {IndustryScreen} from '@/shell/industry'
import {LoginScreen} from '@/shell/login'
import {AppMarketModal} from '@/shell/web-event'
import {WebViewScreen} from '@/shell/web-view-screen'
import type {Examples} from './frame'

export const shell: Examples = {
  登录: LoginScreen,
  生产类型: IndustryScreen,
  网页: () => <WebViewScreen route={{params: hostedPage('help')}} />,
  应用市场: () => (
    <View
      style={{
        flex: 1,
        alignItems: 'center',
        justifyContent: 'center',
        backgroundColor: DefaultTheme.colors.coverBackgroundColor,
      }}
    >
      <AppMarketModal
        marketUrl={`${hostedPage('help').url}?shopName=南口制衣厂`}
        dialogName="云单据"
        dialogWitdh={700}
        dialogHeight={450}
      />
    </View>
  ),
}
