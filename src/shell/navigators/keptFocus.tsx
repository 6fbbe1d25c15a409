import {useIsFocused} from '@react-navigation/native'
import type {ReactNode} from 'react'
import {View} from 'react-native'
import {useInert} from '@/platform/inert'

/** The keyboard stays out of screens that are covered, and is where it was when one returns to them. */
export function KeptFocus({children}: {children: ReactNode}) {
  const view = useInert(!useIsFocused())
  return (
    <View ref={view} style={{flex: 1}}>
      {children}
    </View>
  )
}
