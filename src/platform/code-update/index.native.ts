import {checkForUpdateAsync, fetchUpdateAsync, isEnabled, setExtraParamAsync} from 'expo-updates'
import type {ComponentType} from 'react'
import {AppState} from 'react-native'
import type {UpdateOptions} from './options'

/** The first screen comes first. */
const afterStart = 10_000

/**
 * Fetches newer code when the app is seen again; the system starts the newest that it has. What the app's maker has not
 * signed is refused there: the certificate is part of the package.
 */
export function withCodeUpdate(App: ComponentType, {deploymentKey}: UpdateOptions) {
  async function look() {
    try {
      if (!isEnabled) return
      // The phone keeps it: a build without one forgets that of an earlier build.
      await setExtraParamAsync('deployment', deploymentKey || null)
      if ((await checkForUpdateAsync()).isAvailable) await fetchUpdateAsync()
    } catch (error) {
      // Nobody has asked for it: the next time will do.
      qxlog(`update: ${error instanceof Error ? error.message : error}`)
    }
  }
  setTimeout(look, afterStart)
  AppState.addEventListener('change', state => state === 'active' && look())
  return App
}
