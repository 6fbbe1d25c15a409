import type {ComponentType} from 'react'
import '@/core/i18n' // finds out the language before a screen asks for a text
import {StrayTaps} from '@/component/basics/stray-taps'
import {ImageBrowserScreen} from '@/component/pictures/image-browser'
import {routes} from '@/routes'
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

/** Pictures open over every pushed screen. */
export const AppMain = () => (
  <ScreenContainer linking={addresses}>
    <Stack.Navigator screenOptions={{...pushed, presentation: 'modal'}}>
      <Stack.Screen name="AppMainPushStack" component={AppMainPushStackScreen} />
      <Stack.Screen name="ImageBrowserScreen" component={ImageBrowserScreen as ComponentType<any>} />
    </Stack.Navigator>
  </ScreenContainer>
)
