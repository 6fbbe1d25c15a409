/*
 * Edits the list of usage types in a sheet with three states. `normal` shows the types and a tile
 * for a new one, `add` opens a name field with a save button, and `edit` makes the types
 * removable. The store takes its list and server calls from `CodeTableStore` and adds the state
 * and the typed name. Each change is sent at once, so closing the sheet takes back nothing that
 * was already added or removed.
 */
import {observer} from 'mobx-react-lite'
import {useState} from 'react'
import {Keyboard, ScrollView, StyleSheet, View} from 'react-native'
import {Footer} from '@/component/basics/footer'
import {PrimaryButton} from '@/component/basics/primary-button'
import {TextButton} from '@/component/basics/text-button'
import {r} from '@/component/basics/theme'
import {type Tile, TileGrid} from '@/component/choosers/tile-grid'
import {busy} from '@/component/dialogs/busy'
import {openLayer} from '@/component/dialogs/overlay/layers'
import {SheetHeader, sheetField, sheetFrame} from '@/component/dialogs/sheet-header'
import {Input} from '@/component/forms/input'
import {DictCodes} from '@/core/enums'
import {useLocalStore, withLocalStore} from '@/core/inject'
import {store} from '@/core/store'
import {CodeTableStore, type Entry} from './codeTableStore'

@store
export class UsageTypeStore extends CodeTableStore {
  /**
   * `edit` leads to `add` only by way of `normal`, as the tile that begins adding is missing while
   * types are removed. From `add` the header's button goes straight to `edit`.
   */
  state: 'normal' | 'add' | 'edit' = 'normal'
  /** The name of a new one; it stays while others are removed. */
  inputItem = ''

  /**
   * Ties the inherited list to one code table, whose id `add` then sends along.
   */
  setup(sources: readonly Entry[]) {
    this.setTable(DictCodes.FabricDosageArea, sources)
  }
  setState(state: UsageTypeStore['state']) {
    this.state = state
  }
  setInputItem(name: string) {
    this.inputItem = name
  }
  /**
   * Clears the name and returns to `normal` only after `add` has succeeded. If the request fails,
   * the name and the field stay, so saving can be tried again without typing it anew.
   */
  async addTyped() {
    await this.add(this.inputItem)
    this.setInputItem('')
    this.setState('normal')
  }
}

type Props = {
  /**
   * Read once, for the first render. After that the sheet shows its store's list, even if the
   * caller passes other entries following `onCompletion`.
   */
  sources: readonly Entry[]
  /** After each change. */
  onCompletion: () => void
  onClose: () => void
}

const Sheet = observer(({sources, onCompletion, onClose}: Props) => {
  const store = useLocalStore<UsageTypeStore>()
  useState(() => store.setup(sources))
  const {state, source, inputItem} = store
  // Takes the work as a function, so that the request starts inside `busy`. Neither `disable` nor
  // `addTyped` resolves to a value; the check is on what `busy` itself answers, and without that
  // the caller isn't told of a change.
  async function change(work: () => Promise<unknown>) {
    Keyboard.dismiss()
    if (await busy(work)) onCompletion()
  }
  // The types have no `onPress`: this sheet changes the list and chooses nothing from it.
  const tiles: Tile[] = source.map(entry => ({
    key: entry.id,
    name: entry.codeName,
    onRemove: state === 'edit' ? () => change(() => store.disable(entry)) : undefined,
  }))
  if (state !== 'edit')
    tiles.push({key: 'add', name: '自定义类型', isChosen: state === 'add', onPress: () => store.setState('add')})
  return (
    <View role="dialog" aria-label="用料类型" style={styles.sheet}>
      <SheetHeader
        title="用料类型"
        leftItem={state !== 'edit' && <TextButton title="编辑" onPress={() => store.setState('edit')} />}
        onClose={onClose}
      />
      <ScrollView keyboardShouldPersistTaps="handled" style={{flex: 1}} contentContainerStyle={styles.content}>
        <TileGrid tiles={tiles} />
        {state === 'add' && (
          <Input
            autoFocus
            aria-label="类型名称"
            placeholder="输入类型名称"
            value={inputItem}
            onChangeText={store.setInputItem}
            style={sheetField}
          />
        )}
      </ScrollView>
      {state === 'add' && (
        <Footer>
          <PrimaryButton title="保存" onPress={() => change(store.addTyped)} containerStyle={{flex: 1}} />
        </Footer>
      )}
      {state === 'edit' && (
        <Footer>
          <PrimaryButton title="确认" onPress={() => store.setState('normal')} containerStyle={{flex: 1}} />
        </Footer>
      )}
    </View>
  )
})

export const UsageTypeSheet = withLocalStore(Sheet, UsageTypeStore)

/** Adds and removes what a fabric can be used for: main fabric, lining … */
export const openUsageTypes = (props: Omit<Props, 'onClose'>) =>
  openLayer(close => <UsageTypeSheet {...props} onClose={close} />)

const styles = StyleSheet.create({
  sheet: {...sheetFrame, height: 290},
  content: {paddingHorizontal: r(12), paddingTop: 14, paddingBottom: 12},
})
