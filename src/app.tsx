import {NavigationContainer, type NavigationContainerRef} from '@react-navigation/native'
import {observer} from 'mobx-react-lite'
import {useEffect, useLayoutEffect, useRef} from 'react'
import {AppState, Platform} from 'react-native'
import {AppFrame} from '@/appFrame'
import {EStyleSheet, layoutMetrics} from '@/component/theme'
import {DocSvc} from '@/core/doc/docSvc'
import {useGlobalData} from '@/core/inject'
import {NavigationSvc} from '@/core/navigationSvc'
import {AppLaunchState, UserStore} from '@/core/session/userStore'
import {AppPrintSvc} from '@/print/appPrintSvc'
import {AppMain, IndustryView, LaunchView, LoginView} from '@/shell/navigators'
import {addresses} from '@/shell/navigators/address'
import {setUpRequests} from '@/shell/requestSetUp'

EStyleSheet.build({$rem: layoutMetrics.getUsedRemValue()})

export const App = () => (
  <AppFrame>
    <LaunchSwitch />
  </AppFrame>
)

const faces = {
  [AppLaunchState.AppLaunchStateLaunch]: LaunchView,
  [AppLaunchState.AppLaunchStateLogOut]: LoginView,
  [AppLaunchState.AppLaunchStateLogIn]: AppMain,
  [AppLaunchState.AppLaunchStateIndustry]: IndustryView,
}

/** Shows the face of the app that the session asks for. After a sign-out the session store is a new one. */
const LaunchSwitch = observer(() => {
  const userStore = useGlobalData(UserStore)
  const state = userStore.launchState ?? AppLaunchState.AppLaunchStateLaunch
  const Face = faces[state] ?? LaunchView
  const navigation = useScreenLog()
  useSession(userStore, state)
  usePrintingInForeground()
  return (
    // Another face begins with screens of its own; only the main app's have addresses.
    <NavigationContainer
      key={state}
      {...navigation}
      linking={{...addresses, enabled: Platform.OS === 'web' && state === AppLaunchState.AppLaunchStateLogIn}}
      documentTitle={{formatter: () => '服装工厂'}}
    >
      <Face />
    </NavigationContainer>
  )
})

/** Hands the session on to those who send requests and fetch pictures, before the screens' own effects ask for any. */
function useSession(userStore: UserStore, state: AppLaunchState) {
  useLayoutEffect(() => {
    setUpRequests(userStore)
    const {epid, sessionId, uniCode, unitId} = userStore.user
    useGlobalData(DocSvc).setParam({epid, sessionid: sessionId, bizCrmSn: uniCode, bizUnitId: unitId})
  }, [userStore, state])
}

function usePrintingInForeground() {
  useEffect(() => {
    const listener = AppState.addEventListener('change', state => {
      const isActive = state === 'active'
      qxlog(isActive ? 'App has come to the foreground!' : 'App has come to the enterBack!')
      const printSvc = useGlobalData(AppPrintSvc)
      if (isActive) printSvc.connectInForeground()
      else printSvc.disConnectInBackground()
    })
    return () => listener.remove()
  }, [])
}

/** Notes every change of screen, and lends the navigator to code that has no screen. */
function useScreenLog() {
  const navigator = useRef<NavigationContainerRef<any>>(null)
  const shown = useRef<string>(undefined)
  function note(action: 'init' | 'enter') {
    const name = navigator.current?.getCurrentRoute()?.name
    if (!name || (action === 'enter' && name === shown.current)) return
    shown.current = name
    qxuilog(`--- ${action} screen: ${name} ---`)
  }
  return {
    ref(container: NavigationContainerRef<any> | null) {
      navigator.current = container
      useGlobalData(NavigationSvc).setNavigator(container)
    },
    onReady: () => note('init'),
    onStateChange: () => note('enter'),
  }
}
