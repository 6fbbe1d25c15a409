import {observer} from 'mobx-react-lite'
import {useEffect} from 'react'
import {StyleSheet, View} from 'react-native'
import type {Figure} from '@/component/basics/figures'
import {Page} from '@/component/basics/page'
import {DefaultTheme, r} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {ListDays, RendItem} from '@/component/lists/date-filter-view'
import {NotUpdated} from '@/component/lists/not-updated'
import {SearchBar} from '@/component/lists/search-bar'
import {type DataTableColumn, DataTableView} from '@/component/quantities/data-table-view'
import type {RowOf} from '@/component/screens/list-screen'
import {NavigationHeader} from '@/component/screens/navigation-header'
import {type At, type Told, told, useAt} from '@/component/screens/screen'
import {useFresh} from '@/component/screens/screen/useFresh'
import {useReading} from '@/component/screens/screen/useReading'
import {useGlobalData, withLocalStore} from '@/core/inject'
import {PermissionSvc} from '@/core/permissionSvc'
import {NothingInDays} from './nothingInDays'
import type {ReportStore} from './reportStore'

export type ReportTable<S> = {
  title: Told<string, S>
  /** Tells the store what else the route brought. */
  setUp?: (at: At<S>) => void
  figures: (at: At<S>) => Figure[]
  /** Over the rows. */
  caption?: Told<string, S>
  /** Of the search field; without it there is none. */
  placeholder?: string
  columns: (at: At<S>) => DataTableColumn<RowOf<S>>[]
  /** Said at the end of the rows where there would be more. */
  end?: (at: At<S>) => string | undefined
  /** What a tap on a row opens; `undefined` where the role may not. */
  onRow?: (at: At<S>) => ((row: RowOf<S>) => void) | undefined
}

/** The figures of some days on top, and the rows behind them: opened from the overview, on the overview's days. */
export function reportScreen<S extends ReportStore<any, any>>(Store: new (...args: any[]) => S, table: ReportTable<S>) {
  const ReportScreen = observer(() => {
    const at = useAt<S>(opened => {
      opened.store.openOn(opened.params)
      table.setUp?.(opened)
    })
    const {store} = at
    const read = useReading()
    const load = () => read(store.load, {letsTouch: true})
    useEffect(() => {
      load()
    }, [store])
    useFresh(store.refresh)
    const onRow = table.onRow?.(at)
    const canSeeRows = useGlobalData(PermissionSvc).hasPermission(store.listRight.id)
    return (
      <Page>
        <NavigationHeader titleItem={told(table.title, at)} needHomeBackItem={false} />
        <ListDays days={store.days} onChoose={load} />
        <RendItem contentArray={table.figures(at).map(({title, value, sums}) => ({title, count: value, sums}))} />
        {store.isSummaryOld && <NotUpdated hasNone={!store.summary} isBetween={store.isOutdated} onRetry={load} />}
        {canSeeRows && (
          <View style={styles.rows}>
            {table.placeholder && (
              <SearchBar
                filterHidden
                placeholder={table.placeholder}
                value={store.searchText}
                onChangeText={store.setSearchText}
                onSearch={load}
              />
            )}
            {table.caption && (
              <Txt size={15} bold style={styles.caption}>
                {told(table.caption, at)}
              </Txt>
            )}
            {store.isOutdated && !store.isSummaryOld && <NotUpdated isAbove onRetry={load} />}
            <DataTableView
              item={{header: table.columns(at), addtionValue: store.source}}
              rowStyle={{height: 50}}
              showArrow={!!onRow}
              selectRowHandler={onRow && (place => onRow(store.source[place]))}
              ListEmptyComponent={<NothingInDays days={store.days} onWiden={load} />}
              refreshState={store.refreshState}
              failure={store.failure}
              end={table.end?.(at)}
              onHeaderRefresh={load}
              onFooterRefresh={() => read(() => store.fetchData(false), {letsTouch: true})}
            />
          </View>
        )}
      </Page>
    )
  })
  return withLocalStore(ReportScreen, Store)
}

const styles = StyleSheet.create({
  rows: {flex: 1, marginTop: 8, backgroundColor: DefaultTheme.colors.primaryBackgroundColor},
  caption: {padding: r(12), paddingBottom: 4},
})
