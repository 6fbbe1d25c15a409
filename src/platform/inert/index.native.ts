import {useRef} from 'react'
import type {ViewInstance} from 'react-native'

/** On a phone the view above has the touches, and `aria-modal` keeps the screen reader there. */
export const useInert = (_isInert: boolean) => useRef<ViewInstance>(null)
