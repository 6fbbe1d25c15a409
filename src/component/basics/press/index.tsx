import type {ComponentProps, ReactNode, Ref} from 'react'
import {Platform, Pressable, type StyleProp, View, type ViewInstance, type ViewStyle} from 'react-native'

type Reach = number | {top?: number; bottom?: number; left?: number; right?: number}

export type PressProps = Omit<ComponentProps<typeof Pressable>, 'children' | 'style' | 'hitSlop'> & {
  ref?: Ref<ViewInstance>
  /** What a screen reader says and tests press, where no text says it. */
  label?: string
  /** How far beside it a finger may land. */
  reach?: Reach
  style?: StyleProp<ViewStyle>
  children?: ReactNode
}

/** Anything small that can be pressed: it pales under the finger. Rows and cards turn grey instead, by their own style. */
export function Press({label, reach, style, children, ...rest}: PressProps) {
  return (
    <Pressable
      role="button"
      aria-label={label}
      hitSlop={reach}
      {...rest}
      style={({pressed}) => [style, pressed && {opacity: 0.5}]}
    >
      {Platform.OS === 'web' && reach !== undefined && <View style={around(reach)} />}
      {children}
    </Pressable>
  )
}

/** A browser knows no hitSlop: a part that can't be seen takes the touches beside it. */
function around(reach: Reach): ViewStyle {
  const {
    top = 0,
    bottom = 0,
    left = 0,
    right = 0,
  } = typeof reach === 'number' ? {top: reach, bottom: reach, left: reach, right: reach} : reach
  return {position: 'absolute', top: -top, bottom: -bottom, left: -left, right: -right}
}
