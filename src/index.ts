import 'reflect-metadata'
import '@/core/log/start'
import {AppRegistry} from 'react-native'
import {App} from '@/app'

const name = 'Zivizuz'
let Root = App

// The components with all their states, at an address of their own. A release is built without them.
if (process.env.EXPO_PUBLIC_PRODUCT_ENVIRONMENT === 'test' || __DEV__) {
  if (globalThis.location?.pathname?.startsWith('/gallery')) Root = require('@/gallery').GalleryApp
}

AppRegistry.registerComponent(name, () => Root)
if (typeof document !== 'undefined')
  AppRegistry.runApplication(name, {rootTag: document.getElementById('root')} as never)
