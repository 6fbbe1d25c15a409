import type {NavigationAction, NavigationState, Router} from '@react-navigation/native'
import {createNativeStackNavigator, type NativeStackNavigationOptions} from '@react-navigation/native-stack'

export const Stack = createNativeStackNavigator()

/** Every screen draws its own header, comes from the right and can be pushed back by a swipe. */
export const pushed: NativeStackNavigationOptions = {
  headerShown: false,
  animation: 'slide_from_right',
  gestureEnabled: true,
}

const doubleTap = 500

/** While a slow phone still draws the screen that a tap has opened, the same entry can be tapped again. */
export function oncePerTap<State extends NavigationState, Action extends NavigationAction>({
  getStateForAction,
}: Router<State, Action>): Partial<Router<State, Action>> {
  let last = {opened: '', at: 0}
  return {
    getStateForAction(state, action, options) {
      if (action.type === 'PUSH') {
        const {name} = action.payload as {name: string}
        const next = {opened: `${name} from ${action.source}`, at: Date.now()}
        if (next.opened === last.opened && next.at - last.at < doubleTap) return state
        last = next
      }
      return getStateForAction(state, action, options)
    },
  }
}
