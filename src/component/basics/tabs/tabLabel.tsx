import type {LucideIcon} from 'lucide-react-native'
import type {StyleProp, TextStyle} from 'react-native'
import {DefaultTheme} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'

const {colors, chosen} = DefaultTheme

export type TabContent = {title: string; icon?: LucideIcon}

type Props = {
  item: TabContent
  index: number
  isActive: boolean
  textStyle?: StyleProp<TextStyle>
  activeTextStyle?: StyleProp<TextStyle>
}

export function TabLabel({item: {title, icon: Icon}, index, isActive, textStyle, activeTextStyle}: Props) {
  const color = isActive ? chosen.text : colors.secondaryInfoColor
  return (
    <>
      {Icon && (
        <Icon size={16} strokeWidth={1.75} color={color} testID={`tab-item__image_${index}`} style={{marginRight: 5}} />
      )}
      {!!title && (
        <Txt
          size={15}
          bold={isActive}
          numberOfLines={1}
          testID={`tab-item__text_${index}`}
          color={color}
          style={isActive ? activeTextStyle : textStyle}
        >
          {title}
        </Txt>
      )}
    </>
  )
}
