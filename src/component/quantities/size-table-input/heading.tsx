import type {ReactNode} from 'react'
import {type StyleProp, StyleSheet, View, type ViewStyle} from 'react-native'
import {LiveText} from '@/component/basics/live-text'
import {Press} from '@/component/basics/press'
import {DefaultTheme} from '@/component/basics/theme'
import {OneLine, Txt} from '@/component/basics/txt'
import {balanced} from '@/component/basics/txt/lines'
import {Figure} from '@/component/quantities/number-pad'
import {nameMargin} from './grid'

const {colors, border} = DefaultTheme

type Props = {
  title: string
  /** The id that is handed back. */
  of: string
  style?: StyleProp<ViewStyle>
  /** Asks for one quantity for the whole row or column. */
  onPress?: (of: string) => void
  /** Below a colour: its total. Its name may need several lines; that of a size gets smaller. */
  children?: ReactNode
}

/** The name of a size or a colour. One that can be pressed is red and underlined. */
export function Heading({title, of, style, onPress, children}: Props) {
  const Label = children ? Txt : OneLine
  const label = (
    <Label size={13} bold={!onPress} color={onPress ? colors.redColor : colors.secondaryInfoColor} style={styles.label}>
      {title}
    </Label>
  )
  if (!onPress)
    return (
      <View style={[styles.heading, style]}>
        {label}
        {children}
      </View>
    )
  return (
    <Press label={`${title} 批量输入`} onPress={() => onPress(of)} style={[styles.heading, style]}>
      {label}
      {children ?? <View style={styles.underline} />}
    </Press>
  )
}

type RowNameProps = {name: string; color: string; total: () => number; width: number; height: number}

export const RowName = ({name, color, total, width, height, onPress}: RowNameProps & Pick<Props, 'onPress'>) => (
  <Heading title={name} of={color} onPress={onPress} style={[styles.rowName, {width, height}]}>
    <Figure style={styles.total}>
      <LiveText figures read={total} size={10} color={colors.secondaryInfoColor} />
    </Figure>
  </Heading>
)

const styles = StyleSheet.create({
  heading: {alignItems: 'center', justifyContent: 'center', paddingHorizontal: nameMargin / 2},
  label: {maxWidth: '100%', textAlign: 'center', ...balanced},
  underline: {width: 20, height: 1, marginTop: 1, backgroundColor: colors.redColor},
  rowName: {
    borderTopWidth: border.borderWidth,
    borderColor: colors.divideLineColor,
  },
  total: {alignSelf: 'stretch', height: 13},
})
