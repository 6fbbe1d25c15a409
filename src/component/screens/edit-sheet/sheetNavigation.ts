import type {NavigationState, PartialState} from '@react-navigation/native'
import {stepAside} from '@/component/dialogs/overlay/layers'
import type {ScreenNavigation} from '@/component/screens/screen'
import {useGlobalData} from '@/core/inject'
import {NavigationSvc} from '@/core/navigationSvc'

type State = NavigationState | PartialState<NavigationState>

const holds = ({routes}: State, key: string): boolean =>
  routes.some(route => route.key === key || (!!route.state && holds(route.state, key)))

/** Sheets float above the screens. One that opens a screen is out of its way until the user is back, or has gone home. */
export const sheetNavigation: ScreenNavigation = {
  push(screen, params) {
    const svc = useGlobalData(NavigationSvc)
    const {navigator} = svc
    const below = navigator?.getCurrentRoute()?.key
    if (!navigator || !below) return
    const layers = stepAside()
    const stop = navigator.addListener('state', () => {
      const isBack = navigator.getCurrentRoute()?.key === below
      const state = navigator.getRootState()
      if (!isBack && state && holds(state, below)) return
      stop()
      if (isBack) layers.comeBack()
      else layers.close()
    })
    svc.push(screen, params)
  },
  goBack: () => useGlobalData(NavigationSvc).navigator?.goBack(),
}
