import type {ReactNode} from 'react'
import {SafeAreaProvider} from 'react-native-safe-area-context'
import {NumberPadFrame} from '@/component/number-pad/frame'
import {OverlayHost} from '@/component/overlay'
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
