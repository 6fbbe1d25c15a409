import ChevronDown from 'lucide-react-native/icons/chevron-down'
import ChevronUp from 'lucide-react-native/icons/chevron-up'
import {StyleSheet, View} from 'react-native'
import {Press} from '@/component/basics/press'
import {DefaultTheme, r} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {inGroups} from '@/core/numberUtil'
import type {WarehouseStock} from './warehouses'

const {colors} = DefaultTheme

type Props = {
  stock: WarehouseStock
  unit?: string
  /** Where its rows can be folded away. */
  isOpen?: boolean
  onFold?: () => void
}

/** Over the stock of one warehouse. */
export function WarehouseHeading({stock: {name, total}, unit = '', isOpen, onFold}: Props) {
  const [Arrow, action] = isOpen ? [ChevronUp, '收起'] : [ChevronDown, '展开']
  return (
    <View style={styles.heading}>
      <Txt size={15} bold role="heading" numberOfLines={2} style={{flex: 1}}>
        {name}
      </Txt>
      <Txt size={13} color={colors.secondaryInfoColor}>
        {onFold ? '库存 ' : '总数 '}
        <Txt size={15} bold figures color={colors.primaryInfoColor}>
          {inGroups(total)}
        </Txt>
        {unit}
      </Txt>
      {onFold && (
        <Press label={`${action} ${name ?? ''}`} reach={10} onPress={onFold} style={styles.fold}>
          <Txt size={13} color={colors.tertiaryInfoColor}>
            {action}
          </Txt>
          <Arrow size={16} color={colors.tertiaryInfoColor} />
        </Press>
      )}
    </View>
  )
}

const styles = StyleSheet.create({
  heading: {flexDirection: 'row', alignItems: 'center', gap: 12, paddingHorizontal: r(12)},
  fold: {flexDirection: 'row', alignItems: 'center'},
})
