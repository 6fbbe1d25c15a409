import {type ComponentType, useEffect} from 'react'
import {Platform} from 'react-native'
import '@/core/i18n' // finds out the language before a screen asks for a text
import {ImageBrowserScreen} from '@/component/basics/gestures'
import {StrayTaps} from '@/component/basics/stray-taps'
import {fetchScreens, routes} from '@/routes'
import {addresses} from './address'
import {ScreenContainer} from './container'
import {KeptFocus} from './keptFocus'
import {pushed} from './pushed'
import {ScreenGuard} from './screenGuard'
import {oncePerTap, Stack} from './stack'

export {IndustryScreen} from '@/shell/industry'
export {UploadLogScreen} from '@/shell/upload-log-screen'
export {WebViewScreen} from '@/shell/web-view-screen'

export const AppMainPushStackScreen = () => (
  <Stack.Navigator
    initialRouteName="HomeScreen"
    screenOptions={pushed}
    screenLayout={({children}) => (
      <KeptFocus>
        <ScreenGuard>{children}</ScreenGuard>
        <StrayTaps />
      </KeptFocus>
    )}
    UNSTABLE_router={oncePerTap}
  >
    {Object.entries(routes).map(([name, getScreen]) => (
      <Stack.Screen key={name} name={name} getComponent={getScreen} />
    ))}
  </Stack.Navigator>
)

/** In milliseconds: by then home stands. A phone has all code already. */
const whenHomeStands = Platform.OS === 'web' ? 2000 : 0

/** Pictures open over every pushed screen. */
export function AppMain() {
  useEffect(() => {
    const fetchAll = () => fetchScreens().catch(error => qxlog(`screens: ${error}`))
    const timer = setTimeout(fetchAll, whenHomeStands)
    return () => clearTimeout(timer)
  }, [])
  return (
    <ScreenContainer linking={addresses}>
      <Stack.Navigator screenOptions={{...pushed, presentation: 'modal'}}>
        <Stack.Screen name="AppMainPushStack" component={AppMainPushStackScreen} />
        <Stack.Screen name="ImageBrowserScreen" getComponent={() => ImageBrowserScreen as ComponentType<any>} />
      </Stack.Navigator>
    </ScreenContainer>
  )
}
