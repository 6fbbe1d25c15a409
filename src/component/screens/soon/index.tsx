import {type ReactNode, useDeferredValue} from 'react'

/**
 * Drawn right after what stands around it, which can be touched meanwhile: a slow phone needs a quarter of a second for
 * a whole screen, and is deaf as long as it draws in one go.
 */
export const Soon = ({children}: {children: ReactNode}) => (useDeferredValue(true, false) ? children : null)
