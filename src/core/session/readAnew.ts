import {useGlobalData} from '@/core/inject'
import {UserStore} from './userStore'

/** For what another phone may have changed meanwhile. Without a network the old holds; nobody signed in has none. */
export async function readAnew(what: string, read: () => Promise<unknown>) {
  if (!useGlobalData(UserStore).user.sessionId) return
  try {
    await read()
  } catch (error) {
    qxlog(`refresh of ${what}: ${error instanceof Error ? error.message : error}`)
  }
}
