import {observer} from 'mobx-react-lite'
import {View} from 'react-native'
import {PrimaryButton} from '@/component/basics/primary-button'
import {DefaultTheme, r} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {busy} from '@/component/dialogs/busy'
import {renderQuickChoose} from '@/component/forms/form-edit-view'
import {getFormItem} from '@/component/forms/form-store'
import {byCell, QuantityTable} from '@/component/quantities/quantity-grid'
import {sum} from '@/core/sum'
import {askFabrics} from './fabricSheet'
import type {ProductionPlanEditStore} from './planEditStore'

const {colors} = DefaultTheme

type Props = {store: ProductionPlanEditStore}

const modes = [
  {id: '1', title: '按量生产'},
  {id: '2', title: '按料生产'},
]

export const ModeRow = observer(({store}: Props) =>
  renderQuickChoose({
    item: getFormItem({key: 'mode', title: '生产模式', paramValue: store.productionMode, quickChooseData: modes}),
    onChoose: ({id}) => store.setMode(id),
    showSeperateLine: false,
  }),
)

/** What can be made of the fabric at hand. */
export const ByMaterial = observer(({store}: Props) => {
  const {style, makeable, product} = store
  const main = store.bizParamsStore.mainMaterialName
  async function enter() {
    const entered = style && (await askFabrics({style, fabrics: store.fabrics, ratio: store.typedRatio, main}))
    if (entered)
      await busy(() => store.fetchProduceNumByFabricList(entered.fabrics, entered.sizeRates, entered.typedRatio))
  }
  return (
    <View style={{padding: r(12), gap: 10}}>
      <View style={{flexDirection: 'row', alignItems: 'center', gap: 8}}>
        <View style={{flex: 1, gap: 2}}>
          <Txt size={15} bold>
            按料生产
          </Txt>
          <Txt size={12} color={colors.secondaryInfoColor}>
            按{main}数量自动计算加工成品数量
          </Txt>
        </View>
        <PrimaryButton
          plain={makeable.length > 0}
          title={makeable.length ? '修改数量' : `设置${main}`}
          onPress={enter}
          containerStyle={{height: 32, paddingHorizontal: 14}}
        />
      </View>
      {makeable.length > 0 && (
        <>
          <View style={{flexDirection: 'row', justifyContent: 'space-between'}}>
            <Txt size={13} color={colors.secondaryInfoColor}>
              根据以上物料数量可生产量如下
            </Txt>
            <Txt size={13} color={colors.secondaryInfoColor}>
              合计{' '}
              <Txt size={15} bold figures>
                {sum(makeable.map(({num}) => num))}
              </Txt>
            </Txt>
          </View>
          <QuantityTable style={product} cells={byCell(makeable)} />
        </>
      )}
    </View>
  )
})
