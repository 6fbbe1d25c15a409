import type {LucideIcon} from 'lucide-react-native'
import Ellipsis from 'lucide-react-native/icons/ellipsis'
import {ScrollView, StyleSheet, View} from 'react-native'
import {Press} from '@/component/basics/press'
import {useMenuKeys} from '@/component/basics/tabs/arrowKeys'
import {DefaultTheme, r} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {openLayer} from '@/component/dialogs/overlay/layers'
import {SheetHeader, sheetFrame} from '@/component/dialogs/sheet-header'

const {colors} = DefaultTheme

export type OperItem = {title: string; key: string; icon?: LucideIcon}

export type Opers = {
  /** The record's name, and what else tells it from its neighbours: the menu covers its card. */
  title?: string
  about?: string
  items: readonly OperItem[]
  /** Given the key of the chosen one. */
  handler(key: string): unknown
}

/** What else can be done with a record, behind three dots: tiles in a sheet, five side by side. */
export const renderOperView = (opers: Opers) => (
  <Press label="更多" aria-haspopup="menu" reach={4} onPress={() => choose(opers)} style={styles.button}>
    <Ellipsis size={20} strokeWidth={1.75} color={colors.secondaryInfoColor} />
  </Press>
)

async function choose({handler, ...menu}: Opers) {
  const chosen = await openLayer<string>(close => <OperSheet {...menu} close={close} />)
  if (chosen !== undefined) handler(chosen)
}

type Props = Omit<Opers, 'handler'> & {close: (key?: string) => void}

function OperSheet({title, about, items, close}: Props) {
  return (
    <View role="dialog" aria-label={title} style={styles.sheet}>
      <SheetHeader title={title} about={about} onClose={close} />
      <ScrollView style={{flexGrow: 0}} contentContainerStyle={{paddingBottom: 12}}>
        <View role="menu" {...useMenuKeys()} style={styles.tiles}>
          {items.map(({key, title, icon: Icon}) => (
            <Press key={key} role="menuitem" onPress={() => close(key)} style={styles.tile}>
              <View style={styles.icon}>
                {Icon && <Icon size={r(22)} strokeWidth={1.75} color={colors.primaryInfoColor} />}
              </View>
              <Txt size={12} style={{textAlign: 'center'}}>
                {title}
              </Txt>
            </Press>
          ))}
        </View>
      </ScrollView>
    </View>
  )
}

const styles = StyleSheet.create({
  button: {width: 40, height: 40, alignItems: 'flex-end', justifyContent: 'center'},
  sheet: sheetFrame,
  tiles: {flexDirection: 'row', flexWrap: 'wrap', paddingHorizontal: r(4), paddingTop: 12, rowGap: 4},
  tile: {width: '20%', alignItems: 'center', gap: 6, paddingVertical: 8},
  icon: {
    width: r(44),
    height: r(44),
    borderRadius: r(14),
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: colors.primaryGroupBackgroundColor,
  },
})
