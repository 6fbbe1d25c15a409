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
 * Under a material's name, in one line: that what the plan lacks is in stock, but kept for other plans. How much, and for
 * which, is told when asked for: the table below is what the user has come for.
 */
export const HeldStock = observer(({rows}: {rows: LineRow[]}) => {
  const [isOpen, setOpen] = useState(false)
  const skus = [...new Map(rows.map(row => [String(row.skuId), row])).values()]
  const held = skus.filter(row => row.held)
  if (!held.length) return null
  const [first] = held
  const what = held.length > 1 ? `${held.length}项` : first && nameOfSku(first)
  const Arrow = isOpen ? ChevronUp : ChevronDown
  return (
    <View style={styles.held}>
      <Press aria-expanded={isOpen} reach={8} onPress={() => setOpen(!isOpen)} style={styles.line}>
        <Txt size={12} figures color={secondaryInfoColor} style={{flexShrink: 1}}>
          {what}不够，有库存留给了其他计划
        </Txt>
        <Arrow size={14} strokeWidth={1.75} color={secondaryInfoColor} />
      </Press>
      {isOpen &&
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
