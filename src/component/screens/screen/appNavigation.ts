import {type NavigationState, type PartialState, StackActions} from '@react-navigation/native'
import {stepAside} from '@/component/dialogs/overlay/layers'
import {useGlobalData} from '@/core/inject'
import {NavigationSvc} from '@/core/navigationSvc'
import type {ScreenNavigation} from '.'

type State = NavigationState | PartialState<NavigationState>

const holds = ({routes}: State, key: string): boolean =>
  routes.some(route => route.key === key || (!!route.state && holds(route.state, key)))

/**
 * Opens screens from where there is no screen: sheets and dialogs float above them all. Those are out of the new
 * screen's way until the user is back, and close when he has gone home from there.
 */
export const appNavigation: ScreenNavigation = {
  push(screen, params) {
    const {navigator} = useGlobalData(NavigationSvc)
    const source = navigator?.getCurrentRoute()?.key
    if (!navigator || !source) return
    const layers = stepAside()
    const look = () => {
      const isBack = navigator.getCurrentRoute()?.key === source
      const state = navigator.getRootState()
      if (!isBack && state && holds(state, source)) return
      stop()
      if (isBack) layers.comeBack()
      else layers.close()
    }
    const stop = navigator.addListener('state', look)
    navigator.dispatch({...StackActions.push(screen, params), source})
    // The second tap of a double tap opens nothing.
    look()
  },
  goBack: () => useGlobalData(NavigationSvc).navigator?.goBack(),
}
