import {toJS} from 'mobx'
import {observer} from 'mobx-react-lite'
import {type ReactNode, useEffect, useRef} from 'react'
import {StyleSheet, View, type ViewStyle} from 'react-native'
import {Footer} from '@/component/basics/footer'
import {PrimaryButton} from '@/component/basics/primary-button'
import {DefaultTheme, Screen} from '@/component/basics/theme'
import {ModalManager} from '@/component/dialogs/overlay/layers'
import {SheetHeader, sheetFrame} from '@/component/dialogs/sheet-header'
import {EmptyView} from '@/component/lists/empty-view'
import {useListKeys} from '@/component/lists/list-keys'
import {RefreshListView, RefreshState} from '@/component/lists/refresh-list-view'
import {SearchBar} from '@/component/lists/search-bar'
import {useLocalStore, withLocalStore} from '@/core/inject'
import {markedName} from '@/core/names'
import {type ChooseMode, ChooseRow} from './chooseRow'
import {ChooseSelectionStore} from './chooseSelectionStore'
import {type ChosenRecord, idsOf} from './commonChooseStore'

const {colors, list} = DefaultTheme

export type ChooseListOptions = {
  title?: string
  hideHeader?: boolean
  /** Rows are ticked and reported together. */
  multipleSelect?: boolean
  /** A tap moves the tick and reports the row at once; the sheet stays open. */
  singleSelect?: boolean
  /** The id that is chosen already, or several with commas between them. */
  initialValue?: string | number
  /** Sizes itself as a sheet from below; otherwise it fills what it stands in. */
  selfSize?: boolean
  /** Shows "新增"; given what is ticked. */
  addHandler?: (ticked: ChosenRecord[]) => void
  /** Given the record; with `multipleSelect` the list of records. */
  completionHandler?: (chosen: any) => void
  /** Closes the sheet, which may hand on the answer. Without it the sheet that was opened last goes. */
  onClose?: (chosen?: any) => unknown
}

type Props = ChooseListOptions & {
  data: readonly ChosenRecord[]
  /** Chosen before, and disabled since. */
  isDisabled?: (row: ChosenRecord) => boolean
  /** Stands there to be seen alone. */
  isFixed?: (row: ChosenRecord) => boolean
  /** In place of 暂无数据. */
  nothing?: string
  refreshState?: RefreshState
  onHeaderRefresh?: () => void
  onFooterRefresh?: () => void
  /** Shows a search box; given its text when that is submitted. */
  onSubmitEditing?: (text: string) => void
}

/** Rows to choose from, by their names. */
const ChooseList = observer((props: Props) => {
  const {data, multipleSelect, singleSelect, initialValue, onClose = ModalManager.hide, completionHandler} = props
  const selection = useLocalStore<ChooseSelectionStore>()
  const mode: ChooseMode = multipleSelect ? 'multiple' : singleSelect ? 'single' : 'pick'
  const keys = useListKeys({takesFocus: props.selfSize})
  const hasButtons = !!(multipleSelect || props.addHandler)
  const room = useRoom(props)

  // Only what was chosen when the list opened; afterwards the ticks are the user's.
  useEffect(() => selection.setSelectIds(idsOf(initialValue)), [])
  useEffect(() => selection.see(data), [data, selection])

  async function answer(chosen: ChosenRecord | ChosenRecord[]) {
    const copy = toJS(chosen)
    await onClose(copy)
    completionHandler?.(copy)
  }

  function press(row: ChosenRecord) {
    const id = String(row.id)
    if (mode === 'multiple') return selection.toggleSelect(id)
    if (mode === 'pick') return answer(row)
    selection.singleSelect(id)
    completionHandler?.(toJS(row))
  }

  return (
    <View {...keys} style={[keys.style, props.selfSize ? styles.sheet : styles.page]}>
      {!props.hideHeader && <SheetHeader title={props.title} onClose={() => onClose()} />}
      {props.onSubmitEditing && <Search onSubmit={props.onSubmitEditing} />}
      <RefreshListView
        role="list"
        aria-label={props.title}
        data={data}
        ListEmptyComponent={<EmptyView desc={props.nothing} />}
        keyExtractor={(row, place) => `${row.id ?? place}`}
        refreshState={props.refreshState}
        onHeaderRefresh={props.onHeaderRefresh}
        onFooterRefresh={props.onFooterRefresh}
        footerNoMoreDataText={data.length < 10 ? '' : undefined}
        keyboardShouldPersistTaps="handled"
        style={room}
        renderItem={({item, index}) => (
          <ChooseRow
            name={markedName(item.name, props.isDisabled?.(item))}
            mode={mode}
            isTicked={selection.selectIds.includes(String(item.id))}
            isLast={index === data.length - 1}
            isFixed={props.isFixed?.(item)}
            onPress={() => press(item)}
          />
        )}
      />
      {hasButtons && (
        <Buttons
          isReady={hasCome(props)}
          onAdd={props.addHandler && (() => props.addHandler?.(selection.ticked(data)))}
          onConfirm={multipleSelect ? () => answer(selection.ticked(data)) : undefined}
        />
      )}
    </View>
  )
})

export const ChooseListView = withLocalStore(ChooseList, ChooseSelectionStore)

/** Without its rows a list would hand over that nothing is chosen, whatever was before. */
const hasCome = ({data, refreshState}: Props) =>
  data.length > 0 || (refreshState !== RefreshState.HeaderRefreshing && refreshState !== RefreshState.Failure)

/** A few rows make a low sheet. It grows with them, and keeps its height when a search finds fewer. */
function useRoom({selfSize, data, refreshState}: Props): ViewStyle | undefined {
  const most = useRef(4)
  if (!selfSize) return undefined
  const isWaiting = refreshState === RefreshState.HeaderRefreshing
  const forPicture = data.length || isWaiting ? 0 : 5
  most.current = Math.max(most.current, data.length, forPicture)
  return {flexGrow: 0, flexShrink: 1, flexBasis: most.current * (list.listHeightLg + 1)}
}

const Search = observer(({onSubmit}: {onSubmit: (text: string) => void}): ReactNode => {
  const selection = useLocalStore<ChooseSelectionStore>()
  return (
    <SearchBar
      filterHidden
      placeholder="输入名称搜索"
      value={selection.searchText}
      onChangeText={selection.setSearchText}
      onSearch={() => onSubmit(selection.searchText ?? '')}
    />
  )
})

type ButtonsProps = {isReady: boolean; onAdd?: () => void; onConfirm?: () => void}

function Buttons({isReady, onAdd, onConfirm}: ButtonsProps) {
  const beside = onConfirm ? {width: 96, backgroundColor: colors.yellowColor} : {flex: 1}
  return (
    <Footer>
      {onAdd && (
        <PrimaryButton title="新增" disabled={!!onConfirm && !isReady} onPress={onAdd} containerStyle={beside} />
      )}
      {onConfirm && (
        <PrimaryButton
          title="确定"
          disabled={!isReady}
          onPress={onConfirm}
          containerStyle={[{flex: 1}, !isReady && {opacity: 0.5}]}
        />
      )}
    </Footer>
  )
}

const styles = StyleSheet.create({
  page: {flex: 1, backgroundColor: colors.primaryBackgroundColor},
  sheet: {...sheetFrame, maxHeight: Screen.height * 0.6},
})
