import ChevronDown from 'lucide-react-native/icons/chevron-down'
import ChevronUp from 'lucide-react-native/icons/chevron-up'
import {observer} from 'mobx-react-lite'
import {useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {Press} from '@/component/basics/press'
import {DefaultTheme, r} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {type LineRow, nameOfSku} from './lines/materialLines'

const {secondaryInfoColor} = DefaultTheme.colors

/**
 * Under a material's name: how much of what the plan lacks is in stock, but kept for other plans, and for which. Of several
 * colours it is told when asked for: their table is what the user has come for.
 */
export const HeldStock = observer(({rows}: {rows: LineRow[]}) => {
  const [isOpen, setOpen] = useState(false)
  const skus = [...new Map(rows.map(row => [String(row.skuId), row])).values()]
  const held = skus.filter(row => row.held)
  if (!held.length) return null
  const Arrow = isOpen ? ChevronUp : ChevronDown
  return (
    <View style={styles.held}>
      {held.length > 1 && (
        <Press aria-expanded={isOpen} reach={8} onPress={() => setOpen(!isOpen)} style={styles.line}>
          <Txt size={12} figures color={secondaryInfoColor}>
            {held.length}项不够，有库存留给了其他计划
          </Txt>
          <Arrow size={14} strokeWidth={1.75} color={secondaryInfoColor} />
        </Press>
      )}
      {(isOpen || held.length === 1) &&
        held.map(row => (
          <Txt key={String(row.skuId)} size={12} figures color={secondaryInfoColor}>
            {skus.length > 1 && `${nameOfSku(row)}：`}
            {row.held}
          </Txt>
        ))}
    </View>
  )
})

const styles = StyleSheet.create({
  held: {paddingHorizontal: r(12), paddingBottom: 6, gap: 2},
  line: {flexDirection: 'row', alignItems: 'center', gap: 4},
})
