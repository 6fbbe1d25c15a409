import {observer} from 'mobx-react-lite'
import {type ReactNode, useEffect} from 'react'
import {busy} from '@/component/busy'
import {Footer} from '@/component/footer'
import type {PagedStore} from '@/component/paged-store'
import {PrimaryButton} from '@/component/primary-button'
import {RefreshListView} from '@/component/refresh-list-view'
import {type At, useAt} from '@/component/screen'
import {SearchBar} from '@/component/search-bar'

export type ListAt<S> = At<S> & {
  /** Loads the list anew, as after a save in a screen above it. */
  reload: () => void
}

export type ListStore = PagedStore<any>
export type RowOf<S> = S extends PagedStore<infer R> ? R : never

export type ListTable<S> = {
  /** Tells the store what the route brought, before anything is loaded. */
  setUp?: (at: At<S>) => void
  /** Of the search field; without it there is none. */
  placeholder?: string
  /** Above the search. */
  top?: (at: ListAt<S>) => ReactNode
  /** Between the search and the rows: tabs, chips, totals. */
  head?: (at: ListAt<S>) => ReactNode
  row: (row: RowOf<S>, at: ListAt<S>, place: number) => ReactNode
  /** The button at the foot; `undefined` where the role may not add. */
  add?: (at: ListAt<S>) => {title: string; open: () => void} | undefined
}

/** Loads the list when it opens. Only a fresh load shows the busy sign; the end of the rows tells of a further page. */
export function useList<S extends ListStore>({setUp}: ListTable<S>, given?: {searchToken?: string}): ListAt<S> {
  const at = useAt(setUp, given)
  const {store} = at
  const reload = () => void busy(() => store.fetchData())
  const {searchToken} = given ?? {}
  useEffect(() => {
    if (searchToken !== undefined) store.setSearchText(searchToken)
    reload()
  }, [store, searchToken])
  return {...at, reload}
}

type Props<S> = {table: ListTable<S>; at: ListAt<S>}

export const ListBody = observer(<S extends ListStore>({table, at}: Props<S>) => {
  const {store, reload} = at
  const add = table.add?.(at)
  return (
    <>
      {table.top?.(at)}
      {table.placeholder !== undefined && <Search placeholder={table.placeholder} at={at} />}
      {table.head?.(at)}
      <RefreshListView
        data={store.source as RowOf<S>[]}
        refreshState={store.refreshState}
        onHeaderRefresh={reload}
        onFooterRefresh={() => void busy(() => store.fetchData(false), {quiet: true})}
        keyExtractor={(row, place) => String((row as {id?: unknown}).id ?? place)}
        contentContainerStyle={{paddingBottom: 8}}
        renderItem={({item, index}) => table.row(item, at, index)}
      />
      {add && (
        <Footer>
          <PrimaryButton title={add.title} onPress={add.open} containerStyle={{flex: 1}} />
        </Footer>
      )}
    </>
  )
})

/** By itself, so that a letter that is typed draws no row anew. */
const Search = observer(({placeholder, at: {store, reload}}: {placeholder: string; at: ListAt<ListStore>}) => (
  <SearchBar
    filterHidden
    value={store.searchText}
    placeholder={placeholder}
    onChangeText={store.setSearchText}
    onSearch={reload}
  />
))
