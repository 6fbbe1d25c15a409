import Check from 'lucide-react-native/icons/check'
import {observer} from 'mobx-react-lite'
import {useEffect, useState} from 'react'
import {Pressable, StyleSheet, View} from 'react-native'
import {DividerLineH} from '@/component/basics/divider-line'
import {Footer} from '@/component/basics/footer'
import {PrimaryButton} from '@/component/basics/primary-button'
import {Tabs} from '@/component/basics/tabs'
import {Chips} from '@/component/basics/tag'
import {DefaultTheme, r, Screen} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {busy} from '@/component/dialogs/busy'
import {SheetHeader, sheetFrame} from '@/component/dialogs/sheet-header'
import {RefreshListView} from '@/component/lists/refresh-list-view'
import {SearchBar} from '@/component/lists/search-bar'
import {useLocalStore, withLocalStore} from '@/core/inject'
import {openProviderFormView} from '../provider'
import {type Processor, ProcessorChooseStore, ProcessorType} from './processorChooseStore'

const {colors} = DefaultTheme

export type ProcessorChooseProps = {
  /** Whose doers are listed; without it everybody. */
  processId?: string
  /** The caller's record of that process; a factory added here begins with its name. */
  processItem?: {processName?: string}
  /** Closes the sheet. */
  selectHandler?: (processor: Processor) => void
  /** Marks the row that is tapped. */
  canChoose?: boolean
  /** Who is left out: he has the work already. */
  excludeId?: number | string
  /** The row that is marked at first. */
  initialValue?: number | string
  /** Leaves out the tabs: only factories are offered then. */
  hideHeader?: boolean
  /** Leaves out 新增加工厂, for who may only look. */
  isRead?: boolean
  /** Offers disabled ones too, so marked: where something is looked up, not entered. */
  hasDisabled?: boolean
}

/** Who does a process: a processing factory, or a worker of one's own. A sheet from below. */
const ProcessorChoose = observer((props: ProcessorChooseProps) => {
  const {processId, processItem, selectHandler, canChoose, excludeId, initialValue, hideHeader, isRead} = props
  const store = useLocalStore<ProcessorChooseStore>()
  const marked = canChoose && initialValue ? String(initialValue) : undefined
  useState(() => store.setUp({processId, marked, hasDisabled: props.hasDisabled}))
  const reload = () => void busy(() => store.fetchData())
  useEffect(reload, [])

  function press(row: Processor) {
    if (canChoose) store.singleSelect(String(row.id))
    selectHandler?.(row)
  }
  async function add() {
    const factory = await openProviderFormView({
      providerListType: 'ProcessingVuzavad',
      processItem: {id: store.processId, name: processItem?.processName},
    })
    if (factory) selectHandler?.({...factory, processorTypeId: ProcessorType.processingVuzavad})
  }
  function showTab(index: number) {
    store.setTabIndex(index)
    reload()
  }
  return (
    <View style={styles.sheet}>
      {!hideHeader && (
        <SheetHeader
          titleView={
            <Tabs
              items={store.tabs}
              activeItemIndex={store.tabIndex}
              onTabItemClick={showTab}
              tabContainerStyle={{borderBottomWidth: 0, backgroundColor: 'transparent'}}
              underlineStyle={{width: 30}}
            />
          }
        />
      )}
      <SearchBar
        filterHidden
        placeholder={store.placeholder}
        value={store.searchText}
        onChangeText={store.setSearchText}
        onSearch={reload}
      />
      <RefreshListView
        data={store.source.filter(({id}) => String(id) !== String(excludeId))}
        refreshState={store.refreshState}
        onHeaderRefresh={reload}
        onFooterRefresh={() => void busy(() => store.fetchData(false), {quiet: true})}
        keyExtractor={({id}) => String(id)}
        keyboardShouldPersistTaps="handled"
        renderItem={({item}) => (
          <ProcessorRow
            name={item.name}
            needleTypes={store.processId && item.qzCaption?.needleTypes}
            isMarked={store.selectIds.includes(String(item.id))}
            onPress={() => press(item)}
          />
        )}
      />
      {store.isFactories && !isRead && (
        <Footer>
          <PrimaryButton title="新增加工厂" onPress={add} containerStyle={{flex: 1}} />
        </Footer>
      )}
    </View>
  )
})

export const ProcessorChooseView = withLocalStore(ProcessorChoose, ProcessorChooseStore)

type RowProps = {name: string; needleTypes?: string; isMarked: boolean; onPress: () => void}

const ProcessorRow = ({name, needleTypes, isMarked, onPress}: RowProps) => (
  <>
    <Pressable
      role="button"
      onPress={onPress}
      style={({pressed}) => [styles.row, pressed && {backgroundColor: colors.cardBackgroundColor}]}
    >
      <View style={{flex: 1}}>
        <Txt size={15} bold numberOfLines={2}>
          {name}
        </Txt>
        {!!needleTypes && <Chips names={needleTypes} />}
      </View>
      {isMarked && <Check size={18} color={colors.primaryThemeColor} />}
    </Pressable>
    <DividerLineH style={{marginLeft: r(12)}} />
  </>
)

const styles = StyleSheet.create({
  sheet: {...sheetFrame, height: Screen.height - 280},
  row: {
    minHeight: 62,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    paddingVertical: 10,
    paddingHorizontal: r(12),
  },
})
