import ListFilter from 'lucide-react-native/icons/list-filter'
import {Press, type PressProps} from '@/component/basics/press'
import {DefaultTheme} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'

const {colors} = DefaultTheme

type Props = Pick<PressProps, 'onPress' | 'reach' | 'style'> & {
  /** Whether a filter is set: rows may be missing because of it. */
  isSet?: boolean
}

/** Opens what a list is filtered by: in its header, behind its search field or in the bar above it. */
export function FilterButton({isSet, style, ...press}: Props) {
  const color = isSet ? colors.primaryThemeColor : colors.secondaryInfoColor
  return (
    <Press {...press} style={[{flexDirection: 'row', alignItems: 'center', gap: 4}, style]}>
      <ListFilter size={16} strokeWidth={1.75} color={color} />
      <Txt color={color}>筛选</Txt>
    </Press>
  )
}
