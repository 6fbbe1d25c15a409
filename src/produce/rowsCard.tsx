import {observer} from 'mobx-react-lite'
import type {ReactNode} from 'react'
import {StyleSheet, View} from 'react-native'
import {Card} from '@/component/basics/card'
import {DefaultTheme, r} from '@/component/basics/theme'
import {BillFilterBar, type Chip, periodChip} from '@/component/lists/bill-filter-bar'
import {EmptyView} from '@/component/lists/empty-view'
import {NotUpdated} from '@/component/lists/not-updated'
import {RefreshState} from '@/component/lists/refresh-list-view'
import {type ListAt, type ListStore, widening} from '@/component/screens/list-screen/body'

type Props = {
  at: ListAt<ListStore>
  title?: string
  /** In place of the title: what the rows are. */
  left?: ReactNode
  /** Leaves out the period, where it plays no part. */
  isWhole?: boolean
  /** Stands where there are no rows. */
  empty?: ReactNode
  /** Another period was chosen, or the rows are asked for again: what stands around them is read anew too. */
  onReload?: () => void
  children: ReactNode
}

/** The rows of a period in a card, within a screen that scrolls. Its head stays while they load, have failed or are none. */
export const RowsCard = observer(({at, title, left, isWhole, empty, onReload, children}: Props) => {
  const {store} = at
  const {source, refreshState, failure} = store
  const chips = isWhole ? [] : [periodChip(store)]
  const hasFailed = refreshState === RefreshState.Failure
  function reload() {
    onReload?.()
    at.reload()
  }
  const isLoading = refreshState === RefreshState.HeaderRefreshing
  return (
    <Card>
      <View style={styles.head}>
        {left}
        <BillFilterBar
          heading={title}
          filterItems={chips}
          filterItemSelectItem={chip => {
            ;(chip as Chip).onChoose(chip.value)
            reload()
          }}
          contianerStyle={styles.bar}
          filterContentStyle={{justifyContent: 'flex-end'}}
          filterItemStyle={{backgroundColor: DefaultTheme.colors.primaryGroupBackgroundColor}}
        />
      </View>
      {store.isOutdated && <NotUpdated isAbove onRetry={at.refresh} />}
      {hasFailed ? (
        <EmptyView
          emptyViewType="ERROR"
          desc={failure || '加载失败'}
          containReload
          onReloadHandler={reload}
          style={styles.state}
        />
      ) : source.length ? (
        children
      ) : isLoading ? (
        <View style={{height: 120}} />
      ) : (
        empty || <NoRows at={{store, reload}} isWhole={isWhole} />
      )}
    </Card>
  )
})

const styles = StyleSheet.create({
  head: {flexDirection: 'row', alignItems: 'center', paddingHorizontal: r(12)},
  bar: {flex: 1, paddingHorizontal: 0},
  state: {paddingTop: 60, paddingBottom: 40},
})

type NoRowsProps = Pick<Props, 'isWhole'> & {at: Pick<ListAt<ListStore>, 'store' | 'reload'>}

export const NoRows = observer(({at, isWhole}: NoRowsProps) => {
  const {daysName} = at.store
  const ofDays = !isWhole && daysName && {desc: `${daysName}没有数据`, way: widening(at)}
  return <EmptyView style={styles.state} {...ofDays} />
})
