import {observable, runInAction} from 'mobx'
import {observer} from 'mobx-react-lite'
import {useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {DividerLineH} from '@/component/basics/divider-line'
import {Footer} from '@/component/basics/footer'
import {PrimaryButton} from '@/component/basics/primary-button'
import {Swatch} from '@/component/basics/swatch'
import {DefaultTheme, r, Screen} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {alert} from '@/component/dialogs/alert'
import {messageOf} from '@/component/dialogs/busy'
import {openLayer} from '@/component/dialogs/overlay/layers'
import {SheetHeader, sheetFrame} from '@/component/dialogs/sheet-header'
import {TypedInput} from '@/component/forms/typed-input'
import {QuantityGrid} from '@/component/quantities/quantity-grid'
import {useSheetGuard} from '@/component/screens/leave-guard'
import {BizParamsStore} from '@/core/bizParamsStore'
import {useGlobalData} from '@/core/inject'
import {textOf} from '@/core/textOf'
import {quantityProblem} from '@/core/typedNumber'
import type {ProductFull} from '@/material'
import {KeyboardScroll} from '@/platform/keyboard-scroll'
import {checked, type FabricAtHand, ratioOf, type SizeRate, sizeRates, toTwoDecimals, unitOf} from './fromFabric'

const {colors} = DefaultTheme

type Given = {style: ProductFull; fabrics: readonly FabricAtHand[]; ratio: Record<string, string>; main: string}
type Entered = {fabrics: FabricAtHand[]; sizeRates: SizeRate[]; typedRatio: Record<string, string>}

/** Asks how much there is of each fabric, and how many of each size are wanted to one of another. */
export const askFabrics = (given: Given) =>
  openLayer<Entered>(close => <ProduceByFabricView {...given} close={close} />)

const ProduceByFabricView = observer(
  ({style, fabrics, ratio, main, close}: Given & {close: (entered?: Entered) => void}) => {
    const settings = useGlobalData(BizParamsStore).conversionSettings
    const [sizes] = useState(() => ratioOf(style, ratio))
    const [rows] = useState(() => observable(fabrics.map(fabric => ({...fabric}))))
    const isRatioNew = textOf(sizes.entered) !== textOf(ratio)
    useSheetGuard({hasChanged: isRatioNew || rows.some(({num}, place) => num !== fabrics[place]?.num)})

    function save() {
      try {
        close({fabrics: checked(rows), sizeRates: sizeRates(style, sizes), typedRatio: sizes.entered})
      } catch (error) {
        alert(messageOf(error))
      }
    }
    return (
      <View role="dialog" aria-label="按料生产" style={styles.sheet}>
        <SheetHeader title="按料生产" onClose={close} />
        <KeyboardScroll style={{flex: 1}} bottomOffset={16} keyboardShouldPersistTaps="handled">
          {sizes.sizes.length > 1 && (
            <View style={styles.part}>
              <Txt bold style={styles.title}>
                设置成衣尺码生产比例{' '}
                <Txt size={12} color={colors.secondaryInfoColor}>
                  (不填则平均分配)
                </Txt>
              </Txt>
              <QuantityGrid quantities={sizes} cellByCell />
            </View>
          )}
          <Txt bold style={[styles.title, {paddingHorizontal: r(12)}]}>
            设置{main}数量
          </Txt>
          <View style={[styles.fabric, styles.head]}>
            {['名称', '色号', '数量'].map((head, place) => (
              <Txt
                key={head}
                size={12}
                color={colors.secondaryInfoColor}
                style={[styles.name, styles.color, styles.num][place]}
              >
                {head}
              </Txt>
            ))}
          </View>
          {rows.map((fabric, place) => (
            <View key={`${fabric.fabricId}_${fabric.colorId}`}>
              {place > 0 && <DividerLineH style={{marginLeft: r(12)}} />}
              <Fabric fabric={fabric} unit={unitOf(style, fabric, settings)} />
            </View>
          ))}
        </KeyboardScroll>
        <Footer>
          <PrimaryButton title="保存" onPress={save} containerStyle={{flex: 1}} />
        </Footer>
      </View>
    )
  },
)

const Fabric = observer(({fabric, unit}: {fabric: FabricAtHand; unit: string}) => {
  const {code, name, provider, color, colorName, num} = fabric
  return (
    <View style={styles.fabric}>
      <View style={[styles.name, {gap: 2}]}>
        <Txt>{[code, name].filter(Boolean).join(' | ')}</Txt>
        <Txt size={12} numberOfLines={2} color={colors.secondaryInfoColor}>
          {provider}
        </Txt>
      </View>
      <View style={[styles.color, {flexDirection: 'row', alignItems: 'center', gap: 4}]}>
        {!!color && <Swatch color={color} size={12} style={{borderRadius: 3}} />}
        <Txt size={13} style={{flexShrink: 1}}>
          {colorName}
        </Txt>
      </View>
      <View style={styles.num}>
        <TypedInput
          label={`${name} ${colorName ?? ''}`}
          text={num}
          placeholder="输入数量"
          keyboardType="numeric"
          onChangeText={typed =>
            runInAction(() => {
              fabric.num = toTwoDecimals(typed)
              if (!quantityProblem(typed)) qxlog(`modify fabric num ${[code, colorName, fabric.num].join(' ')}`)
            })
          }
          style={styles.input}
        />
        <Txt size={12} color={colors.secondaryInfoColor}>
          {unit}
        </Txt>
      </View>
    </View>
  )
})

const styles = StyleSheet.create({
  sheet: {...sheetFrame, height: Screen.height * 0.8},
  part: {paddingHorizontal: r(12)},
  title: {paddingVertical: 12},
  fabric: {
    minHeight: 56,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingHorizontal: r(12),
    paddingVertical: 8,
  },
  head: {minHeight: 0, paddingVertical: 4},
  name: {flex: 1},
  color: {width: r(88)},
  num: {width: r(112), flexDirection: 'row', alignItems: 'center', gap: 4},
  input: {
    width: r(82),
    height: 36,
    paddingHorizontal: 8,
    borderRadius: DefaultTheme.radius.radiusXs,
    fontVariant: ['tabular-nums'],
    backgroundColor: colors.primaryGroupBackgroundColor,
  },
})
