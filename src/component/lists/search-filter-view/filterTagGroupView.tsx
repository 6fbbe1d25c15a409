import {observer} from 'mobx-react-lite'
import {type StyleProp, StyleSheet, View, type ViewStyle} from 'react-native'
import {Press} from '@/component/basics/press'
import {DefaultTheme, r} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {tickBySpace} from '@/component/lists/list-keys'

const {colors, chosen} = DefaultTheme

type Tag = {title: string; isSelected?: boolean}

type Props<T extends Tag> = {
  datas: readonly T[]
  /** Given the tapped one; the group itself changes nothing. */
  onSelectChanged: (tag: T) => void
  itemStyle?: StyleProp<ViewStyle>
  /** Whether several can be selected together. */
  multiple?: boolean
}

/** Options as tags that run on into further lines. */
export const FilterTagGroupView = observer(<T extends Tag>(props: Props<T>) => {
  const {datas, onSelectChanged, itemStyle, multiple} = props
  return (
    <View role={multiple ? 'group' : 'radiogroup'} style={styles.group}>
      {datas.map((tag, place) => (
        <Press
          key={place}
          role={multiple ? 'checkbox' : 'radio'}
          aria-checked={!!tag.isSelected}
          onPress={() => onSelectChanged(tag)}
          onKeyDown={tickBySpace}
          reach={{top: 4, bottom: 4}}
          style={[styles.tag, tag.isSelected && styles.selected, itemStyle]}
        >
          <Txt color={tag.isSelected ? chosen.textOnTint : colors.secondaryInfoColor}>{tag.title}</Txt>
        </Press>
      ))}
    </View>
  )
})

const styles = StyleSheet.create({
  group: {flexDirection: 'row', flexWrap: 'wrap', gap: r(8)},
  tag: {
    minWidth: r(86),
    minHeight: 36,
    paddingHorizontal: r(10),
    borderRadius: 18,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: colors.primaryGroupBackgroundColor,
  },
  selected: {backgroundColor: chosen.tint},
})
