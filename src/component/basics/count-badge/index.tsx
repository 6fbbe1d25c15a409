import {type StyleProp, View, type ViewStyle} from 'react-native'
import {DefaultTheme} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'

/** How many wait; nothing when none do. */
export function CountBadge({count, style}: {count: number; style?: StyleProp<ViewStyle>}) {
  if (!(count > 0)) return null
  return (
    <View
      style={[
        {
          minWidth: 18,
          height: 18,
          paddingHorizontal: 5,
          borderRadius: 9,
          alignItems: 'center',
          justifyContent: 'center',
        },
        {backgroundColor: DefaultTheme.colors.redColor},
        style,
      ]}
    >
      <Txt size={11} bold figures color={DefaultTheme.colors.depthBgInfoColor}>
        {count > 99 ? '99+' : count}
      </Txt>
    </View>
  )
}
