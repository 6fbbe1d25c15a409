import type {NavigationAction, NavigationState, Router} from '@react-navigation/native'
import {createStack} from '@/platform/stack'

export const Stack = createStack()

/** In milliseconds: a slow phone needs as long to draw a screen and bring it in. */
const comingIn = 1000

type Route = {key?: string; state?: {routes: readonly Route[]}}

const holds = ({key, state}: Route, source: string): boolean =>
  key === source || !!state?.routes.some(route => holds(route, source))

/** While a screen is still coming in, the one that has opened it can be tapped again: that opens nothing more. */
export function oncePerTap<State extends NavigationState, Action extends NavigationAction>({
  getStateForAction,
}: Router<State, Action>): Partial<Router<State, Action>> {
  const last = {source: '', at: 0}
  return {
    getStateForAction(state, action, options) {
      if (action.type === 'PUSH') {
        const {source = ''} = action
        const isCovered = !holds(state.routes[state.index] as Route, source)
        if (source && isCovered && source === last.source && Date.now() - last.at < comingIn) return state
        Object.assign(last, {source, at: Date.now()})
      }
      return getStateForAction(state, action, options)
    },
  }
}
