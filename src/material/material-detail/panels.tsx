import ChevronDown from 'lucide-react-native/icons/chevron-down'
import {observer} from 'mobx-react-lite'
import {StyleSheet, View} from 'react-native'
import {DashedButton} from '@/component/basics/dashed-button'
import {Press} from '@/component/basics/press'
import {DefaultTheme, r} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {TileGrid} from '@/component/choosers/tile-grid'
import {FormEditCell} from '@/component/forms/form-edit-cell'
import {TypedInput} from '@/component/forms/typed-input'
import {yuan} from '@/core/numberUtil'
import {enterPrices} from '../names/priceSheet'
import type {MaterialDetailStore} from './materialDetailStore'

const {colors, radius} = DefaultTheme

type Props = {store: MaterialDetailStore}

const inset = {paddingHorizontal: r(12), paddingTop: 10, paddingBottom: 2}

/** The colours in which a fabric comes. */
export const ColorNumbers = observer(({store: {colors}}: Props) =>
  colors.length ? (
    <View style={inset}>
      <TileGrid tiles={colors.map(({id, name, hexColor}) => ({key: id, name, swatch: hexColor}))} />
    </View>
  ) : null,
)

/** What an accessory costs in each measure; who may not see prices sees only the measures. */
export const SpecPrices = observer(({store}: Props) => {
  const {specs} = store
  if (!specs.length) return null
  async function change() {
    const prices = await enterPrices(specs, '规格', store.priceUnit)
    if (prices) store.setPrices(prices)
  }
  return (
    <View>
      <View style={inset}>
        <TileGrid tiles={specs.map(({id, name, price}) => ({key: id, name, note: price ? yuan(price) : undefined}))} />
      </View>
      <DashedButton title="设置价格" onPress={change} />
    </View>
  )
})

export const AccessoryColors = observer(({store}: Props) => {
  const {accessoryColors} = store
  return accessoryColors.length ? (
    <View style={inset}>
      <TileGrid tiles={accessoryColors.map(name => ({key: name, name}))} />
    </View>
  ) : null
})

type UnitProps = {label: string; before?: string; name?: string; onPress: () => void}

const UnitButton = ({label, before = '', name, onPress}: UnitProps) => (
  <Press label={`${label}${name ?? ''}`} reach={8} onPress={onPress} style={styles.unit}>
    <Txt size={15} color={name ? undefined : colors.placeholderColor}>
      {name ? `${before}${name}` : label}
    </Txt>
    <ChevronDown size={16} color={colors.tertiaryInfoColor} />
  </Press>
)

/** "1包 = 1000个" */
export const UnitConversion = observer(({store}: Props) => {
  const nameOf = (key: 'purchaseNumUnitId' | 'numUnitIds') => store.itemPropsForKey(key, 'value')
  const setRate = (text: string) => store.updateItemPropsForKey('stockConversionRate', {value: text, paramValue: text})
  return (
    <FormEditCell
      title="单位"
      isRequired
      value={
        <View style={styles.conversion}>
          <UnitButton
            label="采购单位"
            before="1"
            name={nameOf('purchaseNumUnitId')}
            onPress={() => store.chooseUnit('purchaseNumUnitId')}
          />
          <Txt size={15}>=</Txt>
          <TypedInput
            label="换算率"
            placeholder="输入数量"
            keyboardType="numeric"
            text={String(store.itemPropsForKey('stockConversionRate', 'value') ?? '')}
            onChangeText={setRate}
            style={styles.rate}
          />
          <UnitButton label="库存单位" name={nameOf('numUnitIds')} onPress={() => store.chooseUnit('numUnitIds')} />
        </View>
      }
    />
  )
})

const styles = StyleSheet.create({
  conversion: {flexShrink: 1, flexDirection: 'row', alignItems: 'center', justifyContent: 'flex-end', gap: 8},
  unit: {flexDirection: 'row', alignItems: 'center', gap: 2},
  rate: {
    width: 84,
    height: 32,
    paddingHorizontal: 8,
    textAlign: 'center',
    borderRadius: radius.radiusSm,
    backgroundColor: colors.primaryGroupBackgroundColor,
  },
})
