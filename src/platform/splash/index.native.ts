import * as SplashScreen from 'expo-splash-screen'
import {useEffect} from 'react'

SplashScreen.preventAutoHideAsync()

/** The first screen that can be used takes the splash picture away. */
export function hideSplash() {
  SplashScreen.setOptions({fade: true})
  SplashScreen.hide()
}

/** For what stands once it is drawn. */
export const useSplashEnd = () => useEffect(hideSplash, [])
