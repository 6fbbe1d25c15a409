import Check from 'lucide-react-native/icons/check'
import {observer} from 'mobx-react-lite'
import {StyleSheet, View} from 'react-native'
import {PrimaryButton} from '@/component/basics/primary-button'
import {TextButton} from '@/component/basics/text-button'
import {DefaultTheme, r} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import type {ProductionPlanEditStore} from './planEditStore'
import {ProductionPlanSaveState} from './styleUpkeep'

const {colors} = DefaultTheme

/** What the style lacks: to be maintained now, or done without. */
export const ProductionPlanCheckView = observer(({store}: {store: ProductionPlanEditStore}) => {
  const {saveState, processFlow, ignoreMaterial, productionMode, bizParamsStore, canMaintain, isStyleSaving} = store
  const main = bizParamsStore.mainMaterialName
  // Nothing can be made from the fabric at hand of a style that has none.
  const canIgnore = productionMode === '1'
  const isIgnored = canIgnore && ignoreMaterial
  return (
    <View style={styles.panel}>
      {!!(saveState & ProductionPlanSaveState.NoProcessFlow) && (
        <Lack
          title="工序流"
          text={processFlow ? `已选：${processFlow.name}` : '工序流未维护，无法外发'}
          // What the server has refused isn't in the style.
          settled={processFlow && isStyleSaving ? '已维护' : undefined}
          onEdit={canMaintain ? store.editProcessFlow : undefined}
        />
      )}
      {!!(saveState & ProductionPlanSaveState.NoMaterials) && (
        <Lack
          title={main}
          text={`${main}未维护，无法采购及领料`}
          settled={isIgnored ? '已忽略' : undefined}
          onEdit={canMaintain && !isIgnored ? store.editMaterials : undefined}
          onIgnore={canIgnore ? () => store.ignoreMaterials(true) : undefined}
          onUndo={isIgnored ? () => store.ignoreMaterials(false) : undefined}
        />
      )}
    </View>
  )
})

/** Below the quantities: they stay in their place while they are typed. */
export const ColorsWithoutFabric = observer(({store}: {store: ProductionPlanEditStore}) => {
  const {colorsWithoutFabric, canMaintain, bizParamsStore} = store
  const main = bizParamsStore.mainMaterialName
  return (
    <Lack
      title={main}
      text={`${colorsWithoutFabric.map(color => `【${color}】`).join('')}没有${main}信息`}
      onEdit={canMaintain ? store.editMaterials : undefined}
    />
  )
})

type LackProps = {
  title: string
  text: string
  settled?: string
  onEdit?: () => void
  onIgnore?: () => void
  /** Takes back that it was ignored. */
  onUndo?: () => void
}

const Lack = ({title, text, settled, onEdit, onIgnore, onUndo}: LackProps) => (
  <View style={styles.lack}>
    <View style={{flex: 1, gap: 2}}>
      <Txt size={15}>{title}</Txt>
      <Txt size={12} color={colors.secondaryInfoColor}>
        {text}
      </Txt>
    </View>
    {settled ? (
      <>
        {onEdit && <TextButton title="修改" onPress={onEdit} />}
        <Check size={14} color={colors.tertiaryInfoColor} />
        <Txt size={13} color={colors.secondaryInfoColor}>
          {settled}
        </Txt>
        {onUndo && <TextButton title="撤销" onPress={onUndo} />}
      </>
    ) : (
      <>
        {onIgnore && <PrimaryButton plain title="忽略" onPress={onIgnore} containerStyle={styles.button} />}
        {onEdit && <PrimaryButton title="去维护" onPress={onEdit} containerStyle={styles.button} />}
      </>
    )}
  </View>
)

const styles = StyleSheet.create({
  panel: {paddingVertical: 4},
  lack: {
    minHeight: 56,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    paddingHorizontal: r(12),
    paddingVertical: 8,
  },
  button: {height: 32, paddingHorizontal: 14},
})
