import CalendarDays from 'lucide-react-native/icons/calendar-days'
import {type StyleProp, StyleSheet, View, type ViewStyle} from 'react-native'
import {Press} from '@/component/basics/press'
import {DefaultTheme, r} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {DateFilterViewRangeType} from './countedDays'

const {colors, chosen} = DefaultTheme

type ItemProps = {
  title: string
  isSelected?: boolean
  itemClick?: () => void
  /** The calendar in front of the title. */
  showImg?: boolean
  style?: StyleProp<ViewStyle>
}

export function DateItem({title, isSelected = false, itemClick, showImg, style}: ItemProps) {
  return (
    <Press
      aria-pressed={isSelected}
      reach={{top: 8, bottom: 8, left: 4, right: 4}}
      onPress={itemClick}
      style={[styles.chip, isSelected && {backgroundColor: chosen.tint}, style]}
    >
      {showImg && (
        <CalendarDays size={16} strokeWidth={1.75} color={isSelected ? chosen.textOnTint : colors.tertiaryInfoColor} />
      )}
      <Txt size={12} figures color={isSelected ? chosen.textOnTint : colors.secondaryInfoColor}>
        {title}
      </Txt>
    </Press>
  )
}

type Props = {
  dateArray: {title: string; isSelected: boolean}[]
  /** Of the custom range, at the right. */
  dateTitle: string
  dateRangeSelected?: boolean
  itemClick: (place: DateFilterViewRangeType) => void
}

export const TopDateView = ({dateArray, dateTitle, dateRangeSelected, itemClick}: Props) => (
  <View style={styles.bar}>
    {dateArray.map(({title, isSelected}, place) => (
      <DateItem key={title} title={title} isSelected={isSelected} itemClick={() => itemClick(place)} />
    ))}
    <DateItem
      showImg
      style={{marginLeft: 'auto'}}
      title={dateTitle}
      isSelected={dateRangeSelected}
      itemClick={() => itemClick(DateFilterViewRangeType.Custome)}
    />
  </View>
)

const styles = StyleSheet.create({
  bar: {
    minHeight: 50,
    // With larger texts the last one stands below the others.
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    gap: 8,
    paddingHorizontal: r(12),
    paddingVertical: 10,
    backgroundColor: colors.primaryBackgroundColor,
  },
  chip: {
    minHeight: 30,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 4,
    paddingHorizontal: 8,
    borderRadius: 8,
    backgroundColor: colors.cardBackgroundColor,
  },
})
