import {observer} from 'mobx-react-lite'
import {type ComponentType, useEffect, useLayoutEffect, useState} from 'react'
import {AppState} from 'react-native'
import {AppFrame} from '@/appFrame'
import {EStyleSheet, layoutMetrics} from '@/component/basics/theme'
import {fixAndoridTextCutOff} from '@/component/basics/txt'
import {BizParamsStore} from '@/core/bizParamsStore'
import {DocSvc} from '@/core/doc/docSvc'
import {getCodePushKey} from '@/core/env'
import {useGlobalData} from '@/core/inject'
import {PermissionSvc} from '@/core/permissionSvc'
import {AppLaunchState, kLoginDataKey, UserStore} from '@/core/session/userStore'
import {withCodeUpdate} from '@/platform/code-update'
import {surelyEmpty} from '@/platform/surely-empty'
import {AppPrintSvc} from '@/print/appPrintSvc'
import {LaunchScreen} from '@/shell/launch'
import {AppMain, IndustryView, LoginView} from '@/shell/navigators'
import {ScreenContainer} from '@/shell/navigators/container'
import {readSession} from '@/shell/readSession'
import {setUpRequests} from '@/shell/requestSetUp'

EStyleSheet.build({$rem: layoutMetrics.getUsedRemValue()})
fixAndoridTextCutOff()

const Root = () => (
  <AppFrame>
    <LaunchSwitch />
  </AppFrame>
)

export const App = withCodeUpdate(Root, {
  lookFor: 'onResume',
  install: 'onNextRestart',
  deploymentKey: getCodePushKey(),
})

const faces: Partial<Record<AppLaunchState, ComponentType>> = {
  [AppLaunchState.AppLaunchStateLogOut]: LoginView,
  [AppLaunchState.AppLaunchStateIndustry]: IndustryView,
}

/** Shows the face of the app that the session asks for. After a sign-out the session store is a new one. */
const LaunchSwitch = observer(() => {
  const userStore = useGlobalData(UserStore)
  // Where no login was kept there is nothing to check.
  const [atStart] = useState(() => (surelyEmpty(kLoginDataKey) ? AppLaunchState.AppLaunchStateLogOut : undefined))
  const {launchState = atStart} = userStore
  useSession(userStore, launchState)
  useForeground()
  if (launchState === AppLaunchState.AppLaunchStateLogIn) return <AppMain />
  const Face = launchState && faces[launchState]
  // It opens no other screen. To make a navigator for it alone would take a slow phone a tenth of a second.
  if (!Face) return <LaunchScreen />
  return (
    // Another face begins with screens of its own.
    <ScreenContainer key={launchState}>
      <Face />
    </ScreenContainer>
  )
})

/** Hands the session on to those who send requests and fetch pictures, before the screens' own effects ask for any. */
function useSession(userStore: UserStore, launchState?: AppLaunchState) {
  useLayoutEffect(() => {
    setUpRequests(userStore)
    const {epid, sessionId, uniCode, unitId} = userStore.user
    useGlobalData(DocSvc).setParam({epid, sessionid: sessionId, bizCrmSn: uniCode, bizUnitId: unitId})
  }, [userStore, launchState])
}

/**
 * In the background printers are left to others. Phones are seldom restarted: what was switched on or off meanwhile, who
 * the user is and what he may do, holds when the app is seen again.
 */
function useForeground() {
  useEffect(() => {
    const listener = AppState.addEventListener('change', state => {
      const isActive = state === 'active'
      qxlog(isActive ? 'App has come to the foreground!' : 'App has come to the enterBack!')
      const printSvc = useGlobalData(AppPrintSvc)
      if (!isActive) return printSvc.disConnectInBackground()
      printSvc.connectInForeground()
      useGlobalData(BizParamsStore).refresh()
      useGlobalData(PermissionSvc).refresh()
      readSession()
    })
    return () => listener.remove()
  }, [])
}
