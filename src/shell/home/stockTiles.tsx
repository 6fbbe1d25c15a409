import {Pressable, StyleSheet, View} from 'react-native'
import {DefaultTheme, r} from '@/component/basics/theme'
import {OneLine, Txt} from '@/component/basics/txt'
import {ifAllowed} from '@/shell/ifAllowed'
import {useAppNavigation} from '@/shell/navigation'
import type {HomeStore} from './homeStore'

const {colors, radius} = DefaultTheme

export function StockTiles({items}: {items: HomeStore['invItems']}) {
  const navigation = useAppNavigation()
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
            <Txt size={12} numberOfLines={1} color={colors.secondaryInfoColor} style={{flexShrink: 1}}>
              {title}
            </Txt>
          </View>
          {(show ? values : ['***']).map(value => (
            <OneLine key={value} size={values.length > 1 ? 14 : 18} bold figures style={{marginTop: 4}}>
              {value}
            </OneLine>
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
