import {clearGlobalData, useGlobalData} from '@/core/inject'
import {UserStore} from './userStore'

/**
 * The one way out, whatever led to it: everything that the session has loaded is forgotten, then who it was. The next
 * person at this phone may belong to another factory.
 */
export function signOut() {
  const userStore = useGlobalData(UserStore)
  clearGlobalData()
  userStore.logout()
}
