import {runInAction} from 'mobx'
import {observer} from 'mobx-react-lite'
import {useLayoutEffect, useRef} from 'react'
import {ScrollView, StyleSheet, View} from 'react-native'
import {useSafeAreaInsets} from 'react-native-safe-area-context'
import {Footer} from '@/component/basics/footer'
import {PrimaryButton} from '@/component/basics/primary-button'
import {DefaultTheme, r} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {ModalManager} from '@/component/dialogs/overlay/layers'
import type {SearchFilterRow, SearchFilterStore} from '@/component/lists/search-filter-store'
import {type RowHandlers, rowWidgets} from './rowWidgets'

export type FilterOptions = RowHandlers & {
  onConfirm?: (sections: SearchFilterRow[]) => void
  /** In place of bringing back the rows of the first opening. */
  onReset?: () => void
  /** Each time the panel is shown. */
  chgParamAfterCache?: () => void
}

type Props = FilterOptions & {
  store: SearchFilterStore
  /** Closes the panel, given whether it was confirmed. Without it what was opened last goes. */
  onClose?: (isConfirmed: boolean) => unknown
}

/** The panel of a list's filter. What is changed in it stands in the filter at once. */
export const SearchFilterView = observer((props: Props) => {
  const {store, onConfirm, onReset = store.onRestDataFromCache, onClose = ModalManager.hide, ...handlers} = props
  const {top} = useSafeAreaInsets()

  const isConfirmed = useRef(false)

  // Only when it is shown, and before anything of it is seen.
  useLayoutEffect(() => {
    store.onPanelShow()
    handlers.chgParamAfterCache?.()
    return () => {
      if (!isConfirmed.current) store.onPanelLeave()
    }
  }, [store])

  async function confirm() {
    store.saveCacheData()
    isConfirmed.current = true
    await onClose(true)
    onConfirm?.(store.sections)
  }

  return (
    <View style={styles.panel}>
      <ScrollView
        keyboardShouldPersistTaps="handled"
        style={{flex: 1}}
        contentContainerStyle={{padding: r(12), paddingTop: r(12) + top, gap: r(16)}}
      >
        {store.sections.map(row => (
          <FilterRow key={row.key} row={row} store={store} handlers={handlers} />
        ))}
      </ScrollView>
      <Footer>
        <PrimaryButton plain title="重置" onPress={onReset} containerStyle={{flex: 1}} />
        <PrimaryButton title="确定" onPress={confirm} containerStyle={{flex: 2}} />
      </Footer>
    </View>
  )
})

type RowProps = {row: SearchFilterRow; store: SearchFilterStore; handlers: RowHandlers}

const FilterRow = observer(({row, store, handlers}: RowProps) => {
  const Widget = rowWidgets[row.type]
  const write = (changes?: Partial<SearchFilterRow>) => runInAction(() => Object.assign(row, changes))
  return (
    <View style={{gap: r(8)}}>
      <Txt bold>
        {row.title}
        {row.isProposed && !!row.proposal && (
          <Txt size={12} color={DefaultTheme.colors.secondaryInfoColor}>
            {`　${row.proposal}`}
          </Txt>
        )}
      </Txt>
      <Widget row={row} store={store} handlers={handlers} write={write} />
    </View>
  )
})

const styles = StyleSheet.create({panel: {flex: 1, backgroundColor: DefaultTheme.colors.primaryBackgroundColor}})
