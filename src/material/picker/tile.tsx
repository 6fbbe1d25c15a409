import Image from 'lucide-react-native/icons/image'
import {observer} from 'mobx-react-lite'
import {Pressable, StyleSheet, View} from 'react-native'
import {TickCircle} from '@/component/basics/check-box'
import {Tag} from '@/component/basics/tag'
import {DefaultTheme, useIsWide, usePageWidth} from '@/component/basics/theme'
import {OneLine, Txt} from '@/component/basics/txt'
import {cellText} from '@/component/basics/txt/lines'
import {alert} from '@/component/dialogs/alert'
import {ImageThumbView} from '@/component/pictures/image-thumb-view'
import type {ImageUrlItem} from '@/core/doc/docSvc'
import type {Numeric} from '@/core/numberUtil'

const {colors, radius} = DefaultTheme

/** How many stand beside each other. */
export const useTileColumns = () => (useIsWide() ? 5 : 3)
const gap = 12

/**
 * How much of each record its caller has taken already, by id. A picker stays open meanwhile: as a function of the
 * caller's store it is always up to date.
 */
export type Taken = ReadonlyMap<string, Numeric> | (() => ReadonlyMap<string, Numeric>)
const allTaken = (taken?: Taken) => (typeof taken === 'function' ? taken() : taken)
export const takenOf = (taken: Taken | undefined, id: number | string) => allTaken(taken)?.get(String(id))
/** Also where the caller doesn't say. */
export const hasTaken = (taken?: Taken) => allTaken(taken)?.size !== 0

/**
 * A search also finds what is disabled, or it would be entered once more. What lies in stock or was made can be counted,
 * moved and looked up all the same: `takesDisabled` of the route says so.
 */
export function pick(row: {flag?: number; code?: string}, params: {takesDisabled?: boolean}, work: () => unknown) {
  if (row.flag === 0 && !params.takesDisabled) return alert(`${row.code ?? ''}已停用，如需使用请先启用`)
  return work()
}

export type Shown = {
  code?: string
  name?: string
  pictures: ImageUrlItem[]
  /** Along the picture's foot. */
  band?: string
  /** The band says that it is taken. */
  isTaken?: boolean
  isDisabled?: boolean
  /** Whether it is ticked, where records are being ticked. */
  isTicked?: boolean
}

/** A style or a material to pick: its picture, its code, its name. */
export const Tile = observer(({shown, onPress}: {shown: Shown; onPress: () => void}) => {
  const {code, name, pictures, band, isTaken, isDisabled, isTicked} = shown
  const columns = useTileColumns()
  const width = (usePageWidth() - gap * (columns + 1)) / columns
  return (
    <Pressable
      role={isTicked === undefined ? 'button' : 'checkbox'}
      aria-checked={isTicked}
      onPress={onPress}
      style={({pressed}) => [styles.tile, {width}, pressed && {opacity: 0.6}]}
    >
      <View style={[styles.picture, {height: width}, isDisabled && {opacity: 0.5}]}>
        {pictures.length > 0 ? (
          <ImageThumbView disableBrowser url={pictures} style={StyleSheet.absoluteFill} />
        ) : (
          <Image size={width * 0.3} strokeWidth={1.25} color={colors.placeholderColor} />
        )}
        {!!band && (
          <View style={[styles.band, isTaken && {backgroundColor: colors.redColor}]}>
            <OneLine size={11} figures color={colors.depthBgInfoColor}>
              {band}
            </OneLine>
          </View>
        )}
      </View>
      {isDisabled && (
        <View style={styles.off}>
          <Tag text="已停用" tone="off" />
        </View>
      )}
      <View style={styles.text}>
        <View style={{flex: 1}}>
          <Txt size={13} bold style={cellText(13)}>
            {code}
          </Txt>
          <Txt size={12} numberOfLines={2} color={colors.secondaryInfoColor} style={cellText(12)}>
            {name}
          </Txt>
        </View>
        {isTicked !== undefined && <TickCircle isTicked={isTicked} />}
      </View>
    </Pressable>
  )
})

const styles = StyleSheet.create({
  tile: {marginLeft: gap, marginTop: gap},
  picture: {
    overflow: 'hidden',
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radius.radiusSm,
    backgroundColor: colors.primaryBackgroundColor,
  },
  band: {
    position: 'absolute',
    left: 0,
    right: 0,
    bottom: 0,
    height: 20,
    paddingHorizontal: 4,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: 'rgba(0, 0, 0, 0.45)',
  },
  off: {position: 'absolute', top: 4, left: 4},
  text: {minHeight: 40, paddingTop: 4, flexDirection: 'row', alignItems: 'center', gap: 4},
})
