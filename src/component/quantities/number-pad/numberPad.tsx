/*
 * Draws the on-screen number keys and sends each press to the grid that is being written to. A
 * grid calls `openNumberPad` with its callbacks; `bringUp` stores them together with `NumberPad`,
 * which the app's frame then draws. The keys hold no text and no grid of their own: they look up
 * the current typist at each press, so they go on working when another grid takes over.
 */
import Delete from 'lucide-react-native/icons/delete'
import {observer} from 'mobx-react-lite'
import type {ReactNode} from 'react'
import {Pressable, StyleSheet, View, type ViewStyle} from 'react-native'
import {TextButton} from '@/component/basics/text-button'
import {DefaultTheme} from '@/component/basics/theme'
import {OneLine, Txt} from '@/component/basics/txt'
import {localizeKey} from '@/core/i18n'
import {Figure} from './figure'
import {type PadKey, padHeight, size} from './keys'
import {bringUp, cellName, closeNumberPad, type PadProps, type Typist, typist} from './typist'

const {colors} = DefaultTheme

/**
 * Does nothing once the pad is closed, as while it still slides down. Whether the key had an
 * effect is not used here; only the real keyboard's Tab asks for that.
 */
const press = (key: PadKey) => typist.get()?.press(key)

/**
 * An observer by itself, so that a step to another cell redraws the name and not all the keys.
 */
const CellName = observer(() => (
  <Figure style={styles.name}>
    <OneLine size={13} color={colors.secondaryInfoColor} style={{maxWidth: '100%'}}>
      {cellName.get()}
    </OneLine>
  </Figure>
))

/** Always in the same place, so that the thumb finds them; the keys of a real keyboard do the same. */
const NumberPad = ({decimals, canFillRow}: PadProps) => (
  <View style={styles.pad}>
    <View style={styles.bar}>
      <TextButton
        title={localizeKey('inputPrev')}
        color={colors.secondaryInfoColor}
        onPress={() => press('previous')}
      />
      <CellName />
      <TextButton title="完成" onPress={() => closeNumberPad()} />
    </View>
    <View style={styles.row}>
      <Digit of="1" />
      <Digit of="2" />
      <Digit of="3" />
      <Key of="back" title="删除">
        <Delete size={22} strokeWidth={1.5} color={colors.primaryInfoColor} />
      </Key>
    </View>
    <View style={styles.row}>
      <Digit of="4" />
      <Digit of="5" />
      <Digit of="6" />
      {canFillRow ? <Key of="fillRow" title="整行同数" /> : <Key of="up" title="上一行" />}
    </View>
    <View style={styles.row}>
      <Digit of="7" />
      <Digit of="8" />
      <Digit of="9" />
      <Key of="down" title="下一行" />
    </View>
    <View style={styles.row}>
      <Digit of={decimals ? '.' : '00'} />
      <Digit of="0" />
      <Key of="next" title={localizeKey('inputNext')} style={styles.mainKey}>
        <Txt size={16} bold color={colors.depthBgInfoColor}>
          {localizeKey('inputNext')}
        </Txt>
      </Key>
    </View>
  </View>
)

/** Brings the keys up, or hands them to another grid. */
export const openNumberPad = (next: Omit<Typist, 'Pad'>) => bringUp({...next, Pad: NumberPad})

/**
 * The sign is key and label in one. "00" counts as a single key: `typed` makes 500 of 5, but just
 * 0 of an empty text.
 */
const Digit = ({of}: {of: PadKey}) => (
  <Key of={of} title={of} style={styles.digit}>
    <Txt size={20}>{of}</Txt>
  </Key>
)

type KeyProps = {of: PadKey; title: string; style?: ViewStyle; children?: ReactNode}

/**
 * With `children` given, `title` is only what a screen reader says.
 */
const Key = ({of, title, style, children = <Txt>{title}</Txt>}: KeyProps) => (
  <Pressable
    role="button"
    aria-label={title}
    // The Tab key belongs to the grid.
    tabIndex={-1}
    onPress={() => press(of)}
    style={({pressed}) => [styles.key, style, pressed && {opacity: 0.6}]}
  >
    {children}
  </Pressable>
)

/**
 * The bar, four rows and four gaps take 32 + 184 + 24 = 240 of the 246 in `padHeight`, which
 * leaves one gap below the last row. In a row 318 wide a key gets (318 - 18) / 4 = 75 and
 * `mainKey` 6 + 150 = 156, in line with the two keys above it.
 */
const styles = StyleSheet.create({
  pad: {
    width: '100%',
    maxWidth: 760,
    alignSelf: 'center',
    height: padHeight,
    paddingHorizontal: size.gap,
    gap: size.gap,
  },
  bar: {height: size.bar - size.gap, flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between'},
  name: {flex: 1, height: 20},
  row: {flexDirection: 'row', gap: size.gap},
  key: {
    flex: 1,
    height: size.key,
    borderRadius: 6,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: '#DEDEDE',
  },
  digit: {backgroundColor: colors.primaryBackgroundColor},
  // Two keys and the gap between them.
  mainKey: {flexGrow: 2, flexBasis: size.gap, backgroundColor: colors.redColor},
})
