import {Pressable, StyleSheet, View} from 'react-native'
import {widthOf} from '@/component/basics/figures'
import {DefaultTheme, r, usePageWidth} from '@/component/basics/theme'
import {OneLine, Txt} from '@/component/basics/txt'
import {useAppNavigation} from '@/component/screens/navigation'
import {inGroups} from '@/core/numberUtil'
import {useTextScale} from '@/platform/text-scale'
import {ifAllowed} from '@/shell/ifAllowed'
import type {HomeStore} from './homeStore'

const {colors, radius} = DefaultTheme

const numSizes = [16, 15, 14, 13, 12, 11, 10] as const
type Items = HomeStore['invItems']

/** All have one size, so that the larger stock is also the longer number. */
function useNumSize(items: Items) {
  const room = ((usePageWidth() - 2 * r(8) - 16) / 3 - 2 * r(10) - 3) / useTextScale()
  const fitting = items.flatMap(({show, values}) =>
    show ? values.map(({num, unit = ''}) => (room - 11 * unit.length) / widthOf(inGroups(num))) : [],
  )
  return numSizes.find(size => size <= Math.min(...fitting)) ?? 9
}

export function StockTiles({items}: {items: Items}) {
  const navigation = useAppNavigation()
  const numSize = useNumSize(items)
  return (
    <View style={styles.row}>
      {items.map(({key, title, values, show, icon: Icon, color, screen, param}) => (
        <Pressable
          key={key}
          role="button"
          aria-label={title}
          onPress={ifAllowed(show, () => navigation.push(screen, param))}
          style={({pressed}) => [styles.tile, pressed && {backgroundColor: colors.cardBackgroundColor}]}
        >
          <View style={{flexDirection: 'row', alignItems: 'center', gap: 4}}>
            <View style={{flexShrink: 0}}>
              <Icon size={14} strokeWidth={1.75} color={color} />
            </View>
            <OneLine size={12} color={colors.secondaryInfoColor} style={{flexShrink: 1}}>
              {title}
            </OneLine>
          </View>
          {(show ? values : [{num: '***'}]).map(({num, unit}: {num: string | number; unit?: string}, place) => (
            <View key={place} style={{flexDirection: 'row', alignItems: 'baseline', gap: 3, marginTop: 4}}>
              <OneLine size={numSize} bold figures style={{flexShrink: 1}}>
                {inGroups(num)}
              </OneLine>
              {!!unit && (
                <Txt size={11} color={colors.secondaryInfoColor}>
                  {unit}
                </Txt>
              )}
            </View>
          ))}
        </Pressable>
      ))}
    </View>
  )
}

const styles = StyleSheet.create({
  row: {flexDirection: 'row', gap: 8, marginTop: 8, marginHorizontal: r(8)},
  tile: {
    flex: 1,
    paddingVertical: 12,
    paddingHorizontal: r(10),
    borderRadius: radius.radiusSm,
    backgroundColor: colors.primaryBackgroundColor,
  },
})
