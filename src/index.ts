import '@/platform/missing' // before libraries look for it
import 'expo' // lets code be fetched when it is first needed
import 'reflect-metadata'
import '@/core/log/start'
import '@/platform/back' // hears of the browser's back before the navigation does
import type {ComponentType} from 'react'
import {AppRegistry} from 'react-native'
import {App} from '@/app'
import {later} from '@/component/screens/later'
import {kLoginDataKey} from '@/core/session/userStore'
import {surelyEmpty} from '@/platform/surely-empty'
import {fetchRest} from '@/shell/navigators'

const isBrowser = typeof document !== 'undefined'
// Whoever is signed in needs the rest next: it comes while this code runs.
if (isBrowser && !surelyEmpty(kLoginDataKey)) fetchRest()

const name = 'Zivizuz'
let Root: ComponentType = App

// The components with all their states, at an address of their own. A release is built without them.
if (process.env.EXPO_PUBLIC_PRODUCT_ENVIRONMENT === 'test' || __DEV__) {
  if (globalThis.location?.pathname?.startsWith('/gallery'))
    Root = later(async () => (await import('@/gallery')).GalleryApp)
}

AppRegistry.registerComponent(name, () => Root)
if (isBrowser) AppRegistry.runApplication(name, {rootTag: document.getElementById('root')} as never)
