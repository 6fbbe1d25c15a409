import {observer} from 'mobx-react-lite'
import {type ReactNode, useCallback, useEffect, useMemo} from 'react'
import {View} from 'react-native'
import {Footer} from '@/component/basics/footer'
import {PrimaryButton} from '@/component/basics/primary-button'
import {TextButton} from '@/component/basics/text-button'
import {r} from '@/component/basics/theme'
import {BillFilterBar, type Chip} from '@/component/lists/bill-filter-bar'
import {longDay} from '@/component/lists/date-filter-sheet/period'
import {EmptyView, type Nothing} from '@/component/lists/empty-view'
import {NotUpdated} from '@/component/lists/not-updated'
import type {PagedStore} from '@/component/lists/paged-store'
import {RefreshListView} from '@/component/lists/refresh-list-view'
import {RefreshState} from '@/component/lists/refresh-list-view/refreshState'
import {SearchBar} from '@/component/lists/search-bar'
import type {SearchFilterStore} from '@/component/lists/search-filter-store'
import {openFilter} from '@/component/lists/search-filter-view'
import type {DataTableColumn} from '@/component/quantities/data-table-view'
import {type At, type Drawn, type Told, told, useAt} from '@/component/screens/screen'
import {useFresh} from '@/component/screens/screen/useFresh'
import {TableRows} from './tableRows'
import {useRowLoading} from './useRowLoading'

export type ListAt<S> = At<S> & {
  /** Loads the list from its beginning, as for another search or a new record. */
  reload: () => void
  /** Loads it anew where it stands, as it does by itself after each change. Until then no old row can be touched. */
  refresh: () => void
}

export type ListStore = PagedStore<any, any>
export type RowOf<S> = S extends {source: (infer R)[]} ? R : never

export type ListTable<S> = {
  /** Tells the store what the route brought, before anything is loaded. */
  setUp?: (at: At<S>) => void
  /** Of the search field; without it there is none. */
  placeholder?: Told<string, S>
  /** Puts 筛选 behind the search field, where this answers true, and not into the header. */
  filtersBySearch?: (at: ListAt<S>) => boolean
  /** Above the search. */
  top?: (at: ListAt<S>) => Drawn
  /** Chips that narrow the list, each with what a choice does; the list then loads anew. */
  chips?: (at: ListAt<S>) => Chip[]
  /** Before the chips, over what follows. */
  heading?: Told<string, S>
  /** The chips' line has the search as well, behind a button. */
  searchesInChips?: boolean
  /** Between the search and the rows: tabs, totals. */
  head?: (at: ListAt<S>) => Drawn
  /** All that stands above the rows scrolls away with them. */
  headScrolls?: boolean
  row?: (row: RowOf<S>, at: ListAt<S>, place: number) => Drawn
  /** What the list holds: 还没有 and this is said where there is none. */
  noun?: Told<string, S>
  /** Said in its place: what to do. */
  empty?: string
  /** Said below the last row. */
  end?: (at: ListAt<S>) => string
  /** Where the days above the list hold: what is still open on older ones. */
  unfinished?: Told<string, S>
  /** Where nobody adds to the list, or not here: how something comes into it, and the way there. */
  nothing?: (at: ListAt<S>) => Nothing | false
  /** Few of its rows fill a screen, and each takes long to draw: they are drawn two at a time. */
  hasTallRows?: boolean
  /** Several rows beside each other, as tiles: how many, which is asked at each drawing. */
  useTiles?: () => number
  /** A table in place of rows that are drawn one by one. */
  columns?: (at: ListAt<S>) => DataTableColumn<RowOf<S>>[]
  /** What a tap on a row of the table does. */
  onRow?: (row: RowOf<S>, at: ListAt<S>) => unknown
  /** Where only some roles may open a row: an arrow then says that a tap does something. */
  opensRows?: (at: ListAt<S>) => boolean
  /** The button at the foot; `undefined` where the role may not add. */
  add?: (at: ListAt<S>) => {title: string; open: () => void} | undefined
  /** A further page shows the busy sign too. */
  busyPages?: boolean
  /** Other buttons beside it. */
  foot?: (at: ListAt<S>) => Drawn
}

/**
 * Loads the list when it opens. Only a fresh load shows the busy sign, under which all but what acts upon the rows can be
 * used; the end of the rows tells of a further page.
 */
export function useList<S extends ListStore>(table: ListTable<S>, given?: {searchToken?: string}): ListAt<S> {
  const at = useAt(table.setUp, given)
  const {store} = at
  const load = useRowLoading(store)
  const listAt = useMemo(
    () => ({...at, reload: () => load(store.fetchData, {letsTouch: true}), refresh: () => load(() => store.refresh())}),
    [at, store, load],
  )
  const {searchToken} = given ?? {}
  useEffect(() => {
    if (searchToken !== undefined) store.setSearchText(searchToken)
    listAt.reload()
  }, [store, searchToken])
  useFresh(store.refresh)
  return listAt
}

type Props<S> = {
  table: ListTable<S>
  at: ListAt<S>
  /** Of the screen around the list; scrolls away with the rows. */
  header?: ReactNode
}

export const ListBody = observer(<S extends ListStore>({table, at, header}: Props<S>) => {
  const {store, reload} = at
  const load = useRowLoading(store)
  const add = table.add?.(at)
  const foot = table.foot?.(at)
  const head = <Head table={table} at={at} />
  const scrolls = table.headScrolls && !table.columns
  const other = otherDays(table, at)
  const wider = store.daysName ? (other ?? (store.canShowAllDays ? widening(at) : undefined)) : undefined
  const nothing = !isNarrowed(at) && table.nothing?.(at)
  const tiles = table.useTiles?.()
  // Below the header of the screen around it, which says the same of itself.
  const outdated = store.isOutdated && <NotUpdated isAbove onRetry={() => load(store.refresh)} />
  // The same as long as it draws the same: a further page then leaves the rows that stand as they are.
  const drawRow = useCallback(
    ({item, index}: {item: RowOf<S>; index: number}) => table.row?.(item, at, index),
    [table, at],
  )
  const paging = {
    ListEmptyComponent: (
      <EmptyView
        desc={nothingIn(table, at)}
        {...(wider ? {hint: nothing ? nothing.hint : undefined, way: wider} : nothing)}
      />
    ),
    end: table.end?.(at),
    refreshState: store.refreshState,
    failure: store.failure,
    onHeaderRefresh: reload,
    onFooterRefresh: () => load(() => store.fetchData(false), {quiet: !table.busyPages}),
  }
  return (
    <>
      {!scrolls && head}
      {other && store.source.length > 0 && (
        <View style={{alignItems: 'center'}}>
          <TextButton title={other.title} textStyle={{fontSize: 13}} onPress={other.open} />
        </View>
      )}
      {!header && outdated}
      {table.columns ? (
        <TableRows {...paging} table={table} at={at} />
      ) : (
        <RefreshListView
          {...paging}
          {...(table.hasTallRows && {initialNumToRender: 4, maxToRenderPerBatch: 2})}
          // The list can't lay out its rows anew.
          key={tiles}
          numColumns={tiles}
          data={store.source as RowOf<S>[]}
          keyExtractor={(row, place) => String((row as {id?: unknown}).id ?? place)}
          keyboardShouldPersistTaps="handled"
          contentContainerStyle={{paddingBottom: 8}}
          ListHeaderComponent={
            <>
              {header}
              {scrolls && head}
              {header && outdated}
            </>
          }
          renderItem={drawRow}
        />
      )}
      {(add || foot) && (
        <OfRows store={store} isFree={!foot}>
          <Footer>
            {foot}
            {add && <PrimaryButton title={add.title} onPress={add.open} containerStyle={{flex: 1}} />}
          </Footer>
        </OfRows>
      )}
    </>
  )
})

type OfRowsProps = {store: ListStore; isFree?: boolean; children: ReactNode}

/** What acts upon the rows waits until they have come: without them it would order, save or settle nothing. */
export const OfRows = observer(({store, isFree, children}: OfRowsProps) => (
  <View style={{pointerEvents: !isFree && store.refreshState === RefreshState.HeaderRefreshing ? 'none' : 'auto'}}>
    {children}
  </View>
))

/** By what the user has searched for or chosen beside the days: what it leaves out is there. */
const isNarrowed = <S extends ListStore>(at: ListAt<S>) => !!at.store.searchedText || !!filterOf(at)?.isNarrowed

/** Why there is nothing: because of what was searched, what was filtered, the days, or because there is none yet. */
function nothingIn<S extends ListStore>({noun, empty}: ListTable<S>, at: ListAt<S>) {
  const {searchedText, daysName = ''} = at.store
  if (searchedText) return `${daysName}没有找到“${searchedText}”`
  const name = noun ? told(noun, at) : '数据'
  const days = filterOf(at)?.isOfAllDays ? '' : daysName
  if (isNarrowed(at)) return `${days}没有符合条件的${name}`
  if (daysName) return `${days}没有${filterOf(at)?.isOfUnfinished ? '未完成的' : ''}${name}`
  if (!noun) return empty
  // What the list begins with is not of the user's choice, and may leave some out.
  return empty ?? `${isFilterSet(at) ? '暂无' : '还没有'}${name}`
}

/** The way to all days, or to those from one on. */
export const widening = (
  {store, reload}: Pick<ListAt<ListStore>, 'store' | 'reload'>,
  title = '查看全部时间',
  start?: string,
  end?: string,
) => ({
  title,
  open() {
    store.widen(start, end)
    reload()
  },
})

/** The days above the list hold: what is open before them, or lies after them, is told of below them, where it is seen before any row. */
function otherDays<S extends ListStore>({unfinished = '未完成的'}: ListTable<S>, at: ListAt<S>) {
  const {openSince, thereUntil, days} = at.store
  if (openSince) return widening(at, `${longDay(openSince)}起还有${told(unfinished, at)}，点此查看`, openSince)
  if (thereUntil) return widening(at, `往后到${longDay(thereUntil)}还有，点此查看`, days?.start, thereUntil)
}

/** A heading begins where the contents of the cards below it do, and the chips end where the cards do. */
const besideCards = {paddingLeft: r(20), paddingRight: r(8)}

/** What stands above the rows. By itself, so that its changes draw no row anew. */
const Head = observer(<S extends ListStore>({table, at}: Props<S>) => {
  const {searchesInChips, filtersBySearch, heading} = table
  const {store, reload} = at
  const placeholder = table.placeholder === undefined ? undefined : told(table.placeholder, at)
  const chips = table.chips?.(at)
  function search(text: string) {
    store.setSearchText(text)
    reload()
  }
  return (
    <>
      {table.top?.(at)}
      {placeholder !== undefined && !searchesInChips && (
        <Search placeholder={placeholder} hasFilter={filtersBySearch?.(at)} at={at} />
      )}
      {(chips || heading) && (
        <BillFilterBar
          heading={heading && told(heading, at)}
          filterItems={chips}
          filterItemSelectItem={chip => {
            ;(chip as Chip).onChoose(chip.value)
            reload()
          }}
          placeholder={placeholder}
          contianerStyle={heading ? besideCards : undefined}
          searchHandler={searchesInChips ? search : undefined}
        />
      )}
      {table.head?.(at)}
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
