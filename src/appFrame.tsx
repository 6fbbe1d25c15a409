import type {ReactNode} from 'react'
import {initialWindowMetrics, SafeAreaProvider} from 'react-native-safe-area-context'
import {Screen, windowWidth} from '@/component/basics/theme'
import {OverlayHost} from '@/component/dialogs/overlay'
import {NumberPadFrame} from '@/component/quantities/number-pad/frame'
import {PhoneFrame} from '@/platform/frame'

/** Nothing waits until the edges have been measured: those of a browser's window are hardly ever covered. */
const atStart = initialWindowMetrics ?? {
  frame: {x: 0, y: 0, width: windowWidth, height: Screen.height},
  insets: {top: 0, right: 0, bottom: 0, left: 0},
}

/** What every screen stands in. */
export const AppFrame = ({children}: {children: ReactNode}) => (
  <PhoneFrame>
    <SafeAreaProvider initialMetrics={atStart}>
      <NumberPadFrame>
        <OverlayHost>{children}</OverlayHost>
      </NumberPadFrame>
    </SafeAreaProvider>
  </PhoneFrame>
)
