import ChevronRight from 'lucide-react-native/icons/chevron-right'
import CircleX from 'lucide-react-native/icons/circle-x'
import type {ReactNode} from 'react'
import {StyleSheet, View} from 'react-native'
import {Press} from '@/component/basics/press'
import {DefaultTheme, r} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'

const {colors, radius} = DefaultTheme

type Props = {
  label: string
  value?: string
  placeholder?: string
  onPress: () => void
  onClear: () => void
}

/** Shows what was chosen, with a cross to clear it, and opens where it is chosen. */
export const FilterBox = ({label, value, placeholder = '请选择', onPress, onClear}: Props) => (
  <View style={fieldStyles.field}>
    <Press label={`${label} ${value || placeholder}`} onPress={onPress} style={{flex: 1}}>
      <BoxText value={value} placeholder={placeholder} />
    </Press>
    {!!value && <ClearButton label={label} onPress={onClear} />}
  </View>
)

/** A text that opens something, with an arrow while it is empty. */
export const BoxText = ({value, placeholder = '请选择'}: {value?: string; placeholder?: string}) => (
  <View style={styles.text}>
    <Txt numberOfLines={1} color={value ? undefined : colors.placeholderColor} style={{flex: 1}}>
      {value || placeholder}
    </Txt>
    {!value && <ChevronRight size={16} color={colors.arrowBackgroundColor} />}
  </View>
)

export const ClearButton = ({label, onPress}: {label: string; onPress: () => void}) => (
  <Press label={`清空${label}`} reach={10} onPress={onPress}>
    <CircleX size={16} color={colors.arrowBackgroundColor} />
  </Press>
)

/** Two of something, from and to. */
export const FromTo = ({from, to}: {from: ReactNode; to: ReactNode}) => (
  <View style={styles.fromTo}>
    {from}
    <View style={styles.dash} />
    {to}
  </View>
)

/** The grey ground of every field in the panel. */
export const fieldStyles = StyleSheet.create({
  field: {
    height: 44,
    flexDirection: 'row',
    alignItems: 'center',
    paddingHorizontal: r(12),
    borderRadius: radius.radiusSm,
    backgroundColor: colors.primaryGroupBackgroundColor,
  },
})

const styles = StyleSheet.create({
  text: {height: 44, flexDirection: 'row', alignItems: 'center', gap: 4},
  fromTo: {flexDirection: 'row', alignItems: 'center', gap: r(6)},
  dash: {width: r(8), height: 1, backgroundColor: colors.arrowBackgroundColor},
})
