import {observer} from 'mobx-react-lite'
import {useState} from 'react'
import {ScrollView, StyleSheet, View} from 'react-native'
import type {ProcessDetail} from '@/basedata/process'
import {EmptyView} from '@/component/empty-view'
import {Footer} from '@/component/footer'
import {openLayer} from '@/component/overlay/layers'
import {PrimaryButton} from '@/component/primary-button'
import {useLoading} from '@/component/screen/useLoading'
import {SheetHeader, sheetFrame} from '@/component/sheet-header'
import {r, Screen} from '@/component/theme'
import {TileGrid} from '@/component/tile-grid'
import {ProcessApi} from '@/core/api'
import {useLocalStore, withLocalStore} from '@/core/inject'
import {store} from '@/core/store'

@store
export class OrderedProcessSheetStore {
  process?: ProcessDetail[]
  /** In the order in which they were chosen. */
  selectedIds: number[] = []

  constructor(private produceApi: ProcessApi) {}

  async load() {
    const {data} = await this.produceApi.processList({pageSize: 0, flag: 1})
    this.show(data?.rows ?? [])
  }
  private show(processes: ProcessDetail[]) {
    this.process = processes
  }
  setSelectedIds(ids: number[]) {
    this.selectedIds = [...ids]
  }
  toggle(id: number) {
    const {selectedIds} = this
    this.selectedIds = selectedIds.includes(id) ? selectedIds.filter(other => other !== id) : [...selectedIds, id]
  }
  /** Without those that are no longer offered. */
  get selectedItems() {
    return this.selectedIds.flatMap(id => this.process?.find(process => process.id === id) ?? [])
  }
}

type Props = {
  selectedIds?: number[]
  onCompletion: (processes: ProcessDetail[]) => void
  onAddHandler?: () => void
  onClose: () => void
}

const Sheet = observer(({selectedIds = [], onCompletion, onAddHandler, onClose}: Props) => {
  const store = useLocalStore<OrderedProcessSheetStore>()
  useState(() => store.setSelectedIds(selectedIds))
  const {process, selectedItems} = store
  const {failure} = useLoading(store.load)
  return (
    <View role="dialog" aria-label="请按顺序选择工序" style={styles.sheet}>
      <SheetHeader title="请按顺序选择工序" onClose={onClose} />
      <ScrollView style={{flex: 1}} contentContainerStyle={styles.tiles}>
        {failure}
        {process?.length === 0 && <EmptyView />}
        <TileGrid
          tiles={(process ?? []).map(item => {
            const place = selectedItems.indexOf(item) + 1
            return {
              key: item.id,
              name: item.name,
              badge: item.templateId ? '内置' : undefined,
              isChosen: place > 0,
              place: place || undefined,
              onPress: () => store.toggle(item.id),
            }
          })}
        />
      </ScrollView>
      <Footer>
        {onAddHandler && <PrimaryButton title="新增" plain onPress={onAddHandler} containerStyle={{width: 100}} />}
        <PrimaryButton
          title="确认选择"
          // Before the processes have come none of them seems to be chosen.
          disabled={!process}
          onPress={() => onCompletion(selectedItems)}
          containerStyle={{flex: 1}}
        />
      </Footer>
    </View>
  )
})

export const OrderedProcessSheet = withLocalStore(Sheet, OrderedProcessSheetStore)

/** Asks for processes in their order. Undefined when the sheet is closed, `add` when the user wants a new process. */
export const pickProcesses = (selectedIds: number[]) =>
  openLayer<ProcessDetail[] | 'add'>(
    close => (
      <OrderedProcessSheet
        selectedIds={selectedIds}
        onCompletion={close}
        onAddHandler={() => close('add')}
        onClose={close}
      />
    ),
    {maskClosable: false},
  )

const styles = StyleSheet.create({
  sheet: {...sheetFrame, height: Screen.height * 0.8},
  tiles: {paddingHorizontal: r(12), paddingTop: 14, paddingBottom: 4},
})
