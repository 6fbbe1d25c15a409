import type {ReactNode} from 'react'
import {GestureHandlerRootView} from 'react-native-gesture-handler'
import {KeyboardProvider} from 'react-native-keyboard-controller'
import {SafeAreaProvider} from 'react-native-safe-area-context'
import {NumberPadFrame} from '@/component/number-pad'
import {OverlayHost} from '@/component/overlay'

/** What every screen stands in. */
export const AppFrame = ({children}: {children: ReactNode}) => (
  <GestureHandlerRootView style={{flex: 1}}>
    <KeyboardProvider>
      <SafeAreaProvider>
        <NumberPadFrame>
          <OverlayHost>{children}</OverlayHost>
        </NumberPadFrame>
      </SafeAreaProvider>
    </KeyboardProvider>
  </GestureHandlerRootView>
)
