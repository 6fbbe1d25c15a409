import {observer} from 'mobx-react-lite'
import {useMemo, useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {openColorNumber} from '@/basedata'
import {Card} from '@/component/basics/card'
import {Footer} from '@/component/basics/footer'
import {PrimaryButton} from '@/component/basics/primary-button'
import {DefaultTheme, r, Screen} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {ChipSelectView} from '@/component/choosers/chip-select-view'
import {busy} from '@/component/dialogs/busy'
import {enterName} from '@/component/dialogs/name-sheet'
import {openLayer} from '@/component/dialogs/overlay/layers'
import {SheetHeader, sheetFrame} from '@/component/dialogs/sheet-header'
import {Toast} from '@/component/dialogs/toast'
import {GroupByView} from '@/component/lists/group-by-view'
import {useSheetGuard} from '@/component/screens/leave-guard'
import {useLoading} from '@/component/screens/screen/useLoading'
import {useLocalStore, withLocalStore, withModuleStore} from '@/core/inject'
import {KeyboardScroll} from '@/platform/keyboard-scroll'
import {changeFabric} from '../bill-of-materials/followers'
import {MatEditModuleStore} from '../bill-of-materials/matEditModuleStore'
import type {ChosenMaterial, UsedMaterial} from '../bill-of-materials/usageEntry'
import {picturesOf} from '../chosenPictures'
import {MaterialHeading} from '../materialHeading'
import {openUsageTypes} from '../names/usageTypeSheet'
import {UsageSettingStore} from './usageSettingStore'

type Given = {materialType: UsedMaterial; materialInfo: ChosenMaterial}

const Sheet = observer(({materialType, materialInfo, close}: Given & {close: (isSet?: boolean) => void}) => {
  const store = useLocalStore<UsageSettingStore>()
  useState(() => store.open(materialType, materialInfo))
  const {failure, isLoading} = useLoading(() => Promise.all([store.fetchData(), store.fetchFabricDosageArea()]))
  useSheetGuard({hasChanged: store.hasChanged})

  async function confirm() {
    const set = () => busy(async () => store.confirm(), {quiet: true})
    const {matEditModuleStore: bill, materialId} = store
    if (!(store.isFabric ? await changeFabric(bill, bill.curProductSpec1, materialId, set) : await set())) return
    Toast.success('设置成功', 1)
    close(true)
  }
  return (
    <View role="dialog" aria-label="设置用量" style={styles.sheet}>
      <SheetHeader
        title="设置用量"
        about={store.garment && `成衣颜色：${store.garment}`}
        onClose={close}
        style={styles.white}
      />
      <View style={styles.white}>
        <MaterialHeading {...materialInfo} imageUrls={picturesOf(materialInfo)} />
      </View>
      <KeyboardScroll style={{flex: 1}} bottomOffset={16} keyboardShouldPersistTaps="handled">
        {failure || (!isLoading && <Choices store={store} />)}
      </KeyboardScroll>
      <Footer>
        <PrimaryButton
          title="确认选择"
          disabled={isLoading || !!failure}
          onPress={confirm}
          containerStyle={{flex: 1}}
        />
      </Footer>
    </View>
  )
})

const Choices = observer(({store}: {store: UsageSettingStore}) => {
  const {isFabric, spec1s, spec2s, materials, selectedMaterial} = store
  const manage = () =>
    openUsageTypes({sources: store.enabledTypes, onCompletion: () => busy(store.fetchFabricDosageArea, {quiet: true})})
  const addName = (isSpec: boolean) => {
    const noun = `辅料${isSpec ? '规格' : '色号'}`
    enterName({
      title: `新增${noun}`,
      noun,
      missing: `请输入${noun}名称!`,
      save: name => store.addAccessoriesSpec(name, isSpec),
    })
  }
  const addColorNumber = () =>
    openColorNumber({
      fabricId: store.materialId,
      colorCardId: store.colorCardId,
      confirmHandler: (swatch, {codeValue, codeName}) =>
        store.addChip(spec1s, {id: String(codeValue), name: codeName, swatch}),
    })
  return (
    <View style={{paddingBottom: 12}}>
      {isFabric && (
        <ChipSelectView
          title="用料类型(如：主料、里布)"
          showSearch={false}
          source={materials.map(type => ({name: type.codeName, selected: type === selectedMaterial}))}
          onSelect={store.toggleType}
          onAdd={manage}
          addTitle="管理"
        />
      )}
      <ChipSelectView
        title={isFabric ? '色号' : '颜色'}
        source={spec1s}
        onSelect={place => store.toggle(spec1s, place)}
        onAdd={isFabric ? addColorNumber : () => addName(false)}
      />
      {!isFabric && (
        <ChipSelectView
          title="规格"
          source={spec2s}
          onSelect={place => store.toggle(spec2s, place)}
          onAdd={() => addName(true)}
        />
      )}
      <Usages store={store} />
    </View>
  )
})

const Usages = observer(({store}: {store: UsageSettingStore}) => {
  const {rows, uiConfigs: uiConfig, isFabric} = store
  const config = useMemo(() => ({uiConfig, rows}), [uiConfig, rows])
  if (!rows.length) return null
  return (
    <Card>
      {!isFabric && (
        <Txt size={15} bold role="heading" style={styles.title}>
          用量
        </Txt>
      )}
      <GroupByView
        config={config}
        rowHeight={44}
        groupRowMinHeight={44}
        manageKeyBoard={false}
        onChangeText={store.updateSkuNum}
        tableName={store.materialInfo.name}
        onBatchValueChange={store.setAll}
      />
    </Card>
  )
})

const UsageSettingSheet = withModuleStore(withLocalStore(Sheet, UsageSettingStore), MatEditModuleStore)

/**
 * Sets what the current colour of the bill of materials (`curProductSpec1`) takes of a material. Answers whether that
 * was done.
 */
export const setUsage = (given: Given) => openLayer<boolean>(close => <UsageSettingSheet {...given} close={close} />)

const styles = StyleSheet.create({
  sheet: {
    ...sheetFrame,
    height: Screen.height - 181,
    backgroundColor: DefaultTheme.colors.primaryGroupBackgroundColor,
  },
  white: {backgroundColor: DefaultTheme.colors.primaryBackgroundColor},
  title: {paddingHorizontal: r(12), paddingTop: 12},
})
