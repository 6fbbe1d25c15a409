import type {ReactNode} from 'react'
import {Animated, StyleSheet, View, type ViewStyle} from 'react-native'
import {LiveText} from '@/component/basics/live-text'
import {DefaultTheme, withFixListHeight} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {Figure} from '@/component/quantities/number-pad'
import type {Size} from './grid'
import {Heading} from './heading'

const {colors, border} = DefaultTheme

export const stripHeight = withFixListHeight(34)

type Props = {nameWidth: number; name: ReactNode; follow: Animated.WithAnimatedValue<ViewStyle>; children: ReactNode}

/** Stands still above or below the rows, and follows them sideways. */
export const Strip = ({nameWidth, name, follow, children}: Props) => (
  <View style={styles.strip}>
    <Figure style={{width: nameWidth, height: stripHeight}}>{name}</Figure>
    <View style={{flex: 1, overflow: 'hidden'}}>
      <Animated.View style={[{flexDirection: 'row'}, follow]}>{children}</Animated.View>
    </View>
  </View>
)

type SizeNamesProps = {sizes: readonly Size[]; onPress?: (sizeId: string) => void}

export const SizeNames = ({sizes, onPress}: SizeNamesProps) =>
  sizes.map(({key, title, width}) => (
    <Heading key={key} of={key} title={title} style={{width, height: stripHeight}} onPress={onPress} />
  ))

export const SizeTotal = ({total, width}: {total: () => number | ''; width: number}) => (
  <Figure style={{width, height: stripHeight}}>
    <LiveText figures read={total} size={13} bold />
  </Figure>
)

export const GrandTotal = ({total}: {total: () => number}) => (
  <>
    <Txt size={10} color={colors.secondaryInfoColor} style={styles.caption}>
      合计
    </Txt>
    <LiveText figures read={total} size={13} bold style={styles.caption} />
  </>
)

const styles = StyleSheet.create({
  // Two lines in the height of one.
  caption: {marginVertical: -1},
  strip: {
    height: stripHeight,
    flexDirection: 'row',
    alignItems: 'center',
    backgroundColor: colors.cardBackgroundColor,
    borderTopWidth: border.borderWidth,
    borderTopColor: colors.divideLineColor,
  },
})
