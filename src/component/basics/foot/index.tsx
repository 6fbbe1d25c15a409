import {createContext, type ReactNode, useContext, useMemo} from 'react'
import {SafeAreaInsetsContext} from 'react-native-safe-area-context'

const FootContext = createContext(0)

/** How high the phone's own buttons, or its strip for gestures, lie over the lower edge of the place that asks. */
export const useSystemFoot = () => useContext(SafeAreaInsetsContext)?.bottom ?? 0

type Props = {height?: number; covered?: number; children: ReactNode}

/**
 * Whoever frames a page, a sheet or a tab ends above the phone's own buttons: what stands in it need not ask for them.
 * `height` is the room that the frame has left free below it, `covered` what still lies over its lower edge.
 */
export function AboveSystemFoot({height = 0, covered = 0, children}: Props) {
  const insets = useContext(SafeAreaInsetsContext)
  const around = useContext(FootContext)
  const within = useMemo(() => insets && {...insets, bottom: covered}, [insets, covered])
  return (
    <FootContext value={height || around}>
      <SafeAreaInsetsContext value={within}>{children}</SafeAreaInsetsContext>
    </FootContext>
  )
}

/** For what ends a page with a ground of its own: that goes on below the phone's buttons. `padding` is its own at the foot. */
export function useGroundToEdge(padding = 0) {
  const [free, covered] = [useContext(FootContext), useSystemFoot()]
  return {marginBottom: -free, paddingBottom: padding + free + covered}
}
