import {nativeApplicationVersion, nativeBuildVersion} from 'expo-application'
import app from '../../../app.json'

/** In a browser there is no installed app to ask. */
export const appVersion = nativeApplicationVersion ?? app.expo.version
export const appBuild = nativeBuildVersion ?? ''
/** What a browser shows is always the newest. */
export const isInstalled = !!nativeApplicationVersion
