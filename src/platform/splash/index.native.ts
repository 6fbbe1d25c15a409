import * as SplashScreen from 'expo-splash-screen'

SplashScreen.preventAutoHideAsync()

/** The first screen that can be used takes the splash picture away. */
export function hideSplash() {
  SplashScreen.setOptions({fade: true})
  SplashScreen.hide()
}
