import {observer} from 'mobx-react-lite'
import {type ReactNode, useEffect} from 'react'
import {Footer} from '@/component/basics/footer'
import {PrimaryButton} from '@/component/basics/primary-button'
import {busy} from '@/component/dialogs/busy'
import type {PagedStore} from '@/component/lists/paged-store'
import {RefreshListView} from '@/component/lists/refresh-list-view'
import {SearchBar} from '@/component/lists/search-bar'
import type {SearchFilterStore} from '@/component/lists/search-filter-store'
import {openFilter} from '@/component/lists/search-filter-view'
import {type At, useAt} from '@/component/screens/screen'

export type ListAt<S> = At<S> & {
  /** Loads the list from its beginning, as for another search or a new record. */
  reload: () => void
  /** Loads it anew where it stands, as after a record in it was changed. */
  refresh: () => void
}

export type ListStore = PagedStore<any>
export type RowOf<S> = S extends PagedStore<infer R> ? R : never

export type ListTable<S> = {
  /** Tells the store what the route brought, before anything is loaded. */
  setUp?: (at: At<S>) => void
  /** Of the search field; without it there is none. */
  placeholder?: string
  /** Puts 筛选 behind the search field, where this answers true, and not into the header. */
  filtersBySearch?: (at: ListAt<S>) => boolean
  /** Above the search. */
  top?: (at: ListAt<S>) => ReactNode
  /** Between the search and the rows: tabs, chips, totals. */
  head?: (at: ListAt<S>) => ReactNode
  row: (row: RowOf<S>, at: ListAt<S>, place: number) => ReactNode
  /** The button at the foot; `undefined` where the role may not add. */
  add?: (at: ListAt<S>) => {title: string; open: () => void} | undefined
  /** A further page shows the busy sign too. */
  busyPages?: boolean
  /** Other buttons beside it. */
  foot?: (at: ListAt<S>) => ReactNode
}

/** Loads the list when it opens. Only a fresh load shows the busy sign; the end of the rows tells of a further page. */
export function useList<S extends ListStore>({setUp}: ListTable<S>, given?: {searchToken?: string}): ListAt<S> {
  const at = useAt(setUp, given)
  const {store} = at
  const reload = () => void busy(() => store.fetchData())
  const refresh = () => void busy(store.refresh)
  const {searchToken} = given ?? {}
  useEffect(() => {
    if (searchToken !== undefined) store.setSearchText(searchToken)
    reload()
  }, [store, searchToken])
  return {...at, reload, refresh}
}

type Props<S> = {table: ListTable<S>; at: ListAt<S>}

export const ListBody = observer(<S extends ListStore>({table, at}: Props<S>) => {
  const {store, reload} = at
  const add = table.add?.(at)
  const foot = table.foot?.(at)
  return (
    <>
      {table.top?.(at)}
      {table.placeholder !== undefined && (
        <Search placeholder={table.placeholder} hasFilter={table.filtersBySearch?.(at)} at={at} />
      )}
      {table.head?.(at)}
      <RefreshListView
        data={store.source as RowOf<S>[]}
        refreshState={store.refreshState}
        onHeaderRefresh={reload}
        onFooterRefresh={() => void busy(() => store.fetchData(false), {quiet: !table.busyPages})}
        keyExtractor={(row, place) => String((row as {id?: unknown}).id ?? place)}
        contentContainerStyle={{paddingBottom: 8}}
        renderItem={({item, index}) => table.row(item, at, index)}
      />
      {(add || foot) && (
        <Footer>
          {add && (
            <PrimaryButton title={add.title} onPress={add.open} containerStyle={foot ? {width: 100} : {flex: 1}} />
          )}
          {foot}
        </Footer>
      )}
    </>
  )
})

/** By itself, so that a letter that is typed draws no row anew. */
const Search = observer(({placeholder, hasFilter, at}: SearchProps) => (
  <SearchBar
    filterHidden={!hasFilter}
    isFilterSet={isFilterSet(at)}
    onFilterClick={() => filter(at)}
    value={at.store.searchText}
    placeholder={placeholder}
    onChangeText={at.store.setSearchText}
    onSearch={at.reload}
  />
))

type SearchProps = {placeholder: string; hasFilter?: boolean; at: ListAt<ListStore>}

const filterOf = ({store}: ListAt<ListStore>) => store.filterStore as SearchFilterStore | undefined
export const isFilterSet = (at: ListAt<ListStore>) => !!filterOf(at)?.isSet

export async function filter(at: ListAt<ListStore>) {
  const store = filterOf(at)
  if (store && (await openFilter(store))) at.reload()
}
