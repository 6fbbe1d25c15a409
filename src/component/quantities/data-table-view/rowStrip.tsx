import type {ReactNode} from 'react'
import {Pressable, type StyleProp, View, type ViewStyle} from 'react-native'
import {DefaultTheme} from '@/component/basics/theme'

type Props = {onPress?: () => void; style: StyleProp<ViewStyle>; children: ReactNode}

/** A row of a table. Only one that can be pressed is a Pressable: in a disabled one the fields count as disabled too. */
export const RowStrip = ({onPress, style, children}: Props) =>
  onPress ? (
    <Pressable
      onPress={onPress}
      style={({pressed}) => [style, pressed && {backgroundColor: DefaultTheme.colors.cardBackgroundColor}]}
    >
      {children}
    </Pressable>
  ) : (
    <View style={style}>{children}</View>
  )
