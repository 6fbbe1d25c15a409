import {observer} from 'mobx-react-lite'
import {View} from 'react-native'
import {DefaultTheme, r} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import type {LineRow} from './lines/materialLines'

/** Under a material's name: how much of what is there is kept for other plans, and for which. */
export const HeldStock = observer(({rows}: {rows: LineRow[]}) => {
  const skus = [...new Map(rows.map(row => [String(row.skuId), row])).values()]
  const held = skus.filter(row => row.held)
  if (!held.length) return null
  return (
    <View style={{paddingHorizontal: r(12), paddingBottom: 6, gap: 2}}>
      {held.map(row => (
        <Txt key={String(row.skuId)} size={12} figures color={DefaultTheme.colors.secondaryInfoColor}>
          {skus.length > 1 && `${[row.spec2, row.spec1].filter(Boolean).join(' ')}：`}
          {row.held}
        </Txt>
      ))}
    </View>
  )
})
