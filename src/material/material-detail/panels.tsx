import {observer} from 'mobx-react-lite'
import {View} from 'react-native'
import {DashedButton} from '@/component/basics/dashed-button'
import {r} from '@/component/basics/theme'
import {TileGrid} from '@/component/choosers/tile-grid'
import {enterPrices} from '../names/priceSheet'
import type {MaterialDetailStore} from './materialDetailStore'

type Props = {store: MaterialDetailStore}

const inset = {paddingHorizontal: r(12), paddingBottom: 12, gap: 10}

/** The colours in which a fabric comes. */
export const ColorNumbers = observer(({store: {colors}}: Props) =>
  colors.length ? (
    <View style={inset}>
      <TileGrid tiles={colors.map(({id, name, hexColor}) => ({key: id, name, swatch: hexColor}))} />
    </View>
  ) : null,
)

/** What an accessory costs in each measure. */
export const SpecPrices = observer(({store}: Props) => {
  const {specs} = store
  if (!specs.length) return null
  async function change() {
    const prices = await enterPrices(specs, '规格')
    if (prices) store.setPrices(prices)
  }
  return (
    <View style={inset}>
      <TileGrid tiles={specs.map(({id, name, price}) => ({key: id, name, note: `¥${price || 0}`}))} />
      <DashedButton title="设置价格" onPress={change} />
    </View>
  )
})
