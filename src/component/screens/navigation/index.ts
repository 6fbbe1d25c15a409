import {useNavigation} from '@react-navigation/native'
import type {ScreenNavigation} from '@/component/screens/screen'

/** How one screen opens another: by its route's name, with what that screen expects. */
export type AppNavigation = ScreenNavigation & {
  /** Like `push`, but a screen that is on top already isn't opened again. */
  navigate: ScreenNavigation['push']
}

export const useAppNavigation = () => useNavigation() as unknown as AppNavigation
