import Trash2 from 'lucide-react-native/icons/trash-2'
import {observer} from 'mobx-react-lite'
import {Keyboard, Pressable, StyleSheet, View} from 'react-native'
import {DashedButton} from '@/component/basics/dashed-button'
import {Press} from '@/component/basics/press'
import {StepChips} from '@/component/basics/step-chips'
import {DefaultTheme, r} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {FormEditCell} from '@/component/forms/form-edit-cell'
import {yuan} from '@/core/numberUtil'
import {enterPrices} from '../names/priceSheet'
import {enterOtherCosts} from './otherCostsSheet'
import type {StyleProcess} from './record'
import type {MatEditStore} from './styleStore'

const {colors, radius} = DefaultTheme

type Props = {store: MatEditStore}

/** Whoever may not see what a process costs sees which it is. */
export const processNames = (processes: readonly StyleProcess[]) =>
  processes.map(({name, price}) => (price === undefined ? name : `${name} ${yuan(price)}`))

/** What a garment is made by, one step after the other, and what that costs. */
export const Processes = observer(({store}: Props) => {
  const {name, data} = store.flow
  async function setPrices() {
    const processes = await enterPrices(data)
    if (processes) store.setFlow({...store.flow, data: processes})
  }
  return (
    <View>
      <FormEditCell
        isRequired
        title="工序"
        value={data.length ? `${data.length}道` : ''}
        onValueClick={store.chooseProcesses}
      />
      {data.length > 0 && (
        <>
          <View style={styles.flow}>
            <View style={styles.line}>
              <Txt size={13} color={colors.secondaryInfoColor} style={{flex: 1}}>
                {name}
              </Txt>
              <Txt bold figures color={colors.priceColor}>
                {yuan(store.totalFlowPrice)}
              </Txt>
            </View>
            <StepChips steps={processNames(data)} />
            {store.unpricedProcesses.length > 0 && (
              <Txt size={13} color={colors.redColor}>
                {`【${store.unpricedProcesses.join('、')}】没有价格，不算在成本价里`}
              </Txt>
            )}
          </View>
          <DashedButton title="设置价格" onPress={setPrices} />
        </>
      )}
    </View>
  )
})

/** What a garment costs beside its materials and processes. */
export const OtherCosts = observer(({store}: Props) => {
  const {otherCosts} = store
  async function enter() {
    Keyboard.dismiss()
    const costs = await enterOtherCosts(otherCosts)
    if (costs) store.setOtherCosts(costs)
  }
  return (
    <View>
      <FormEditCell type="text" title="其他成本费用" />
      {otherCosts.map(({id, name, cost}) => (
        <Pressable key={id} onPress={enter} style={({pressed}) => [styles.cost, pressed && {opacity: 0.6}]}>
          <Txt style={{flex: 1}}>{name}</Txt>
          <Txt figures>{yuan(cost)}</Txt>
          <Press
            label={`删除${name}`}
            reach={12}
            onPress={() => store.setOtherCosts(otherCosts.filter(other => other.id !== id))}
          >
            <Trash2 size={16} strokeWidth={1.75} color={colors.redColor} />
          </Press>
        </Pressable>
      ))}
      <DashedButton title="添加费用" onPress={enter} />
    </View>
  )
})

const styles = StyleSheet.create({
  flow: {gap: 8, paddingHorizontal: r(12)},
  line: {flexDirection: 'row', alignItems: 'center', gap: 8},
  cost: {
    height: 40,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    marginHorizontal: r(12),
    marginBottom: 8,
    paddingHorizontal: 12,
    borderRadius: radius.radiusSm,
    backgroundColor: colors.primaryGroupBackgroundColor,
  },
})
