import {useNavigation} from '@react-navigation/native'
import type {RouteName} from '@/routes'

/** How one screen opens another: by its route's name, with what that screen expects. */
export type AppNavigation = {
  push: (screen: RouteName, params?: object) => void
  navigate: (screen: RouteName, params?: object) => void
  goBack: () => void
}

export const useAppNavigation = () => useNavigation() as unknown as AppNavigation
