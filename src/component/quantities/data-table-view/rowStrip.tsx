import type {ReactNode} from 'react'
import {Pressable, type StyleProp, View, type ViewStyle} from 'react-native'
import {DefaultTheme} from '@/component/basics/theme'
import {isJustDragged} from '@/platform/sideways'

type Props = {
  onPress?: () => void
  style: StyleProp<ViewStyle>
  /** Told whether a finger is on it. */
  children: ReactNode | ((isPressed: boolean) => ReactNode)
}

/** A row of a table. Only one that can be pressed is a Pressable: in a disabled one the fields count as disabled too. */
export function RowStrip({onPress, style, children}: Props) {
  const drawn = (isPressed: boolean) => (typeof children === 'function' ? children(isPressed) : children)
  if (!onPress) return <View style={style}>{drawn(false)}</View>
  return (
    <Pressable
      onPress={() => isJustDragged() || onPress()}
      style={({pressed}) => [style, pressed && {backgroundColor: DefaultTheme.colors.cardBackgroundColor}]}
    >
      {({pressed}) => drawn(pressed)}
    </Pressable>
  )
}
