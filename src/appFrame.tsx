import type {ReactNode} from 'react'
import {SafeAreaProvider} from 'react-native-safe-area-context'
import {OverlayHost} from '@/component/dialogs/overlay'
import {NumberPadFrame} from '@/component/quantities/number-pad/frame'
import {PhoneFrame} from '@/platform/frame'

/** What every screen stands in. */
export const AppFrame = ({children}: {children: ReactNode}) => (
  <PhoneFrame>
    <SafeAreaProvider>
      <NumberPadFrame>
        <OverlayHost>{children}</OverlayHost>
      </NumberPadFrame>
    </SafeAreaProvider>
  </PhoneFrame>
)
