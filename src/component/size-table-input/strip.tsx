import {memo, type ReactNode} from 'react'
import {Animated, StyleSheet, View, type ViewStyle} from 'react-native'
import {Figure} from '@/component/number-pad'
import {DefaultTheme} from '@/component/theme'
import {Txt} from '@/component/txt'
import {areSame, type Size} from './grid'
import {Heading} from './heading'

export const stripHeight = 34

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

export const SizeNames = memo(
  ({sizes, onPress}: SizeNamesProps) =>
    sizes.map(({key, title, width}) => (
      <Heading key={key} of={key} title={title} style={{width, height: stripHeight}} onPress={onPress} />
    )),
  (before, after) => areSame(before.sizes, after.sizes) && before.onPress === after.onPress,
)

/** Nothing stands under an empty column. */
export const SizeTotal = memo(({total, width}: {total: number; width: number}) => (
  <Figure style={{width, height: stripHeight}}>
    <Txt size={13} bold figures>
      {total || ''}
    </Txt>
  </Figure>
))

export const GrandTotal = memo(({total}: {total: number}) => (
  <Txt size={13} bold figures numberOfLines={1}>
    合计 {total}
  </Txt>
))

const styles = StyleSheet.create({
  strip: {
    height: stripHeight,
    flexDirection: 'row',
    alignItems: 'center',
    backgroundColor: DefaultTheme.colors.cardBackgroundColor,
  },
})
