import {observer} from 'mobx-react-lite'
import {useMemo, useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {Footer} from '@/component/basics/footer'
import {PrimaryButton} from '@/component/basics/primary-button'
import {TextButton} from '@/component/basics/text-button'
import {DefaultTheme, r, Screen} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {TileGrid} from '@/component/choosers/tile-grid'
import {busy} from '@/component/dialogs/busy'
import {enterName} from '@/component/dialogs/name-sheet'
import {openLayer} from '@/component/dialogs/overlay/layers'
import {SheetHeader, sheetFrame} from '@/component/dialogs/sheet-header'
import {GroupByView, type GroupColumn} from '@/component/lists/group-by-view'
import {useSheetGuard} from '@/component/screens/leave-guard'
import {useLoading} from '@/component/screens/screen/useLoading'
import {DictCodes} from '@/core/enums'
import {useLocalStore, withLocalStore} from '@/core/inject'
import {store} from '@/core/store'
import {noNumber, plainNumber, refuseFiner} from '@/core/typedNumber'
import {KeyboardScroll} from '@/platform/keyboard-scroll'
import {CodeTableStore, type Entry} from '../names/codeTableStore'
import type {OtherCostLine} from './record'

/** What a style costs beside materials and processes, by the factory's own kinds of cost. */
@store
export class OtherCostsSheetStore extends CodeTableStore {
  /** Kinds of cost are removed, not picked. */
  isEdit = false
  /** What was typed, by kind. It comes back when a kind is picked again. */
  private costs = new Map<string, string>()
  private selected = new Set<string>()
  /** What the style had: a kind that was disabled since then is still one of its costs. */
  private own: readonly OtherCostLine[] = []
  hasChanged = false

  setUp(costInfo: readonly OtherCostLine[] = []) {
    this.setTable(DictCodes.OtherCosts)
    this.own = costInfo
    for (const {id, cost} of costInfo) {
      this.selected.add(id)
      this.costs.set(id, cost)
    }
  }
  /** The kinds, those of the style that are disabled behind them. */
  get kinds(): {id: string; name: string}[] {
    const kinds = this.source.map(({codeValue, codeName}) => ({id: String(codeValue), name: codeName}))
    return [...kinds, ...this.own.filter(({id}) => !kinds.some(kind => kind.id === id))]
  }
  isSelected(id: string) {
    return this.selected.has(id)
  }
  /** As rows of a table; a key that is typed draws its own cell alone. */
  get selectedItems() {
    const {costs} = this
    return this.kinds
      .filter(({id}) => this.selected.has(id))
      .map(({id, name}) => ({
        id,
        codeName: name,
        get cost() {
          return costs.get(id) ?? ''
        },
      }))
  }
  /** Whoever removes a kind here doesn't want it for this style either. */
  async disable(entry: Entry) {
    await super.disable(entry)
    this.drop(String(entry.codeValue))
  }
  private drop(kind: string) {
    this.selected.delete(kind)
    this.own = this.own.filter(({id}) => id !== kind)
  }
  toggleEdit() {
    this.isEdit = !this.isEdit
  }
  toggle(id: string) {
    this.hasChanged = true
    if (!this.selected.delete(id)) this.selected.add(id)
  }
  setCost(text: string, place: number) {
    const {id} = this.selectedItems[place] ?? {}
    if (!id) return
    this.hasChanged = true
    this.costs.set(id, text)
  }
  setAll(text: string) {
    for (const place of this.selectedItems.keys()) this.setCost(text, place)
  }
  /** Fails with the message for the user. */
  get result(): OtherCostLine[] {
    const {selectedItems} = this
    if (!selectedItems.length) throw new Error('请选择费用类型!')
    const lines = selectedItems.flatMap(({id, codeName: name, cost: typed}) => {
      const cost = typed && plainNumber(typed)
      if (cost === undefined) throw new Error(`${name}：${noNumber}`)
      if (Number(cost) < 0) throw new Error(`${name}：金额不能小于0`)
      refuseFiner(cost, 2, name)
      return Number(cost) ? [{id, name, cost}] : []
    })
    if (!lines.length) throw new Error('请输入金额!')
    return lines
  }
}

type Props = {costInfo?: readonly OtherCostLine[]; close: (costs?: OtherCostLine[]) => void}

const Sheet = observer(({costInfo, close}: Props) => {
  const store = useLocalStore<OtherCostsSheetStore>()
  useState(() => store.setUp(costInfo))
  const {failure, isLoading} = useLoading(store.fetchData)
  const {isEdit, source, kinds, isSelected, toggle} = store
  useSheetGuard({hasChanged: store.hasChanged})
  const add = () =>
    enterName({title: '新增其他费用', noun: '名称', missing: '请输入费用名称!', save: name => store.add(name)})
  const save = () => busy(async () => close(store.result), {quiet: true})
  const tiles = isEdit
    ? source.map(entry => ({
        key: entry.id,
        name: entry.codeName,
        onRemove: () => void busy(() => store.disable(entry)),
      }))
    : kinds.map(({id, name}) => ({key: id, name, isChosen: isSelected(id), onPress: () => toggle(id)}))
  return (
    <View role="dialog" aria-label="其他成本费用" style={styles.sheet}>
      <SheetHeader
        title="其他成本费用"
        onClose={close}
        leftItem={<TextButton title={isEdit ? '取消' : '编辑'} onPress={store.toggleEdit} />}
      />
      <View style={styles.label}>
        <Txt color={DefaultTheme.colors.secondaryInfoColor}>费用类型</Txt>
        {!isEdit && !isLoading && <TextButton title="新增" onPress={add} />}
      </View>
      <KeyboardScroll style={{flex: 1}} bottomOffset={16} keyboardShouldPersistTaps="handled">
        {failure}
        <View style={{paddingHorizontal: r(12), paddingTop: 8}}>
          <TileGrid tiles={tiles} maxHeight={isEdit ? 300 : 120} />
          {!tiles.length && !failure && !isLoading && (
            <Txt size={13} color={DefaultTheme.colors.secondaryInfoColor}>
              还没有费用类型，请先新增
            </Txt>
          )}
        </View>
        {/* Its rows change places when the kinds come: what is being typed would go to another one. */}
        {!isEdit && !isLoading && <Costs store={store} />}
      </KeyboardScroll>
      {!isEdit && (
        <Footer>
          <PrimaryButton title="保存" onPress={save} containerStyle={{flex: 1}} />
        </Footer>
      )}
    </View>
  )
})

const uiConfig: GroupColumn<OtherCostsSheetStore['selectedItems'][number]>[] = [
  {key: 'codeName', title: '费用类型', width: 150},
  {
    key: 'cost',
    title: '金额',
    width: 150,
    type: 'input',
    keyboardType: 'numeric',
    placeholder: '输入金额',
    batchEdit: true,
  },
]

const Costs = observer(({store}: {store: OtherCostsSheetStore}) => {
  const {selectedItems: rows} = store
  const config = useMemo(() => ({uiConfig, rows}), [rows])
  return rows.length ? (
    <GroupByView
      config={config}
      rowHeight={44}
      groupRowMinHeight={44}
      manageKeyBoard={false}
      onChangeText={store.setCost}
      onBatchValueChange={store.setAll}
    />
  ) : null
})

const OtherCostsSheet = withLocalStore(Sheet, OtherCostsSheetStore)

/** Asks for a style's other costs. Undefined where the sheet is closed. */
export const enterOtherCosts = (costInfo?: readonly OtherCostLine[]) =>
  openLayer<OtherCostLine[]>(close => <OtherCostsSheet costInfo={costInfo} close={close} />, {maskClosable: false})

const styles = StyleSheet.create({
  sheet: {...sheetFrame, height: Math.max(444, Screen.height * 0.6)},
  label: {
    height: 44,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    paddingLeft: r(12),
  },
})
