import {clearGlobalData, useGlobalData} from '@/core/inject'
import {AppLaunchState, UserStore} from './userStore'

/**
 * The one way out, whatever led to it: everything that the session has loaded is forgotten, then who it was. The next
 * person at this phone may belong to another factory.
 */
export function signOut() {
  const userStore = useGlobalData(UserStore)
  clearGlobalData()
  // In a browser somebody else may have signed in since, in another window: this one doesn't go on as him.
  useGlobalData(UserStore).setLaunchState(AppLaunchState.AppLaunchStateLogOut)
  userStore.logout()
}
