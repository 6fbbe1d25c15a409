import type {ReactNode} from 'react'
import {GestureHandlerRootView} from 'react-native-gesture-handler'
import {KeyboardProvider} from 'react-native-keyboard-controller'

/** What gestures and the keyboard's height need around the whole app. */
export const PhoneFrame = ({children}: {children: ReactNode}) => (
  <GestureHandlerRootView style={{flex: 1}}>
    <KeyboardProvider>{children}</KeyboardProvider>
  </GestureHandlerRootView>
)
