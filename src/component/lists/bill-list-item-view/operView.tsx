import type {LucideIcon} from 'lucide-react-native'
import Ellipsis from 'lucide-react-native/icons/ellipsis'
import {useRef} from 'react'
import {Pressable, StyleSheet, View, type ViewInstance} from 'react-native'
import {useMenuKeys} from '@/component/basics/tabs/arrowKeys'
import {DefaultTheme, layoutMetrics} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {openLayer} from '@/component/dialogs/overlay/layers'
import {placeOf} from '@/component/dialogs/popover-menu'

const {colors, radius} = DefaultTheme

export type OperItem = {title: string; key: string; icon?: LucideIcon}

export type Opers = {
  items: OperItem[]
  /** Given the key of the chosen one. */
  handler: (key: string) => void
  /** The most items side by side. */
  rowCount?: number
}

/** What else can be done with a record, behind three dots. */
export const renderOperView = (opers: Opers) => <OperButton {...opers} />

function OperButton({items, handler, rowCount}: Opers) {
  const button = useRef<ViewInstance>(null)
  async function open() {
    const anchor = await placeOf(button)
    const chosen = await openLayer<string>(close => <OperMenu items={items} rowCount={rowCount} onChoose={close} />, {
      edge: 'center',
      anchor,
    })
    if (chosen !== undefined) handler(chosen)
  }
  return (
    <Pressable ref={button} role="button" aria-label="更多" aria-haspopup="menu" onPress={open} style={styles.button}>
      <Ellipsis size={20} strokeWidth={1.75} color={colors.secondaryInfoColor} />
    </Pressable>
  )
}

const itemHeight = 70

export function operMenuSize(items: number, rowCount = 4) {
  const [most, each] = layoutMetrics.isPadSize() ? [80, 80] : [65, 64]
  return {width: Math.min(most * rowCount, each * items), height: itemHeight * Math.ceil(items / rowCount)}
}

type MenuProps = {items: OperItem[]; rowCount?: number; onChoose: (key: string) => void}

function OperMenu({items, rowCount = 4, onChoose}: MenuProps) {
  const size = operMenuSize(items.length, rowCount)
  const width = size.width / Math.min(items.length, rowCount)
  return (
    <View role="menu" {...useMenuKeys()} style={[styles.menu, size]}>
      {items.map(({key, title, icon: Icon}) => (
        <Pressable
          key={key}
          role="menuitem"
          onPress={() => onChoose(key)}
          style={({pressed}) => [styles.item, {width}, pressed && {opacity: 0.6}]}
        >
          {Icon && <Icon size={20} strokeWidth={1.75} color={colors.primaryBackgroundColor} />}
          <Txt size={13} color={colors.primaryBackgroundColor}>
            {title}
          </Txt>
        </Pressable>
      ))}
    </View>
  )
}

const styles = StyleSheet.create({
  button: {width: 40, height: 40, alignItems: 'flex-end', justifyContent: 'center'},
  menu: {flexDirection: 'row', flexWrap: 'wrap', borderRadius: radius.radiusSm, backgroundColor: 'rgb(36,36,36)'},
  item: {height: itemHeight, alignItems: 'center', justifyContent: 'center', gap: 6},
})
