/*
 * Draws one ranking as a bar chart and fetches its rows through a store of its own. On mounting,
 * and whenever the request parameters are a new record, an effect first puts the settings into the
 * store and then loads. The store gives the rows back with axis labels and bar fractions, from
 * which the card works out one step in points. Labels, dashed lines and bars take their places
 * from that step, so they have to share the same offset and length. Folded, the card shows the
 * first page; alone, it is a scrolling list that loads further pages.
 */
import ChevronDown from 'lucide-react-native/icons/chevron-down'
import ChevronUp from 'lucide-react-native/icons/chevron-up'
import {observer} from 'mobx-react-lite'
import {type ReactNode, useEffect, useRef, useState} from 'react'
import {Pressable, type StyleProp, StyleSheet, View, type ViewStyle} from 'react-native'
import {useGroundToEdge} from '@/component/basics/foot'
import {DefaultTheme, hairline, r} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {cellText} from '@/component/basics/txt/lines'
import {EmptyView, type Nothing} from '@/component/lists/empty-view'
import {NotUpdated} from '@/component/lists/not-updated'
import {RefreshListView, RefreshState} from '@/component/lists/refresh-list-view'
import {useFresh} from '@/component/screens/screen/useFresh'
import type {ApiMethod} from '@/core/api'
import {valueAtPath} from '@/core/fieldPath'
import {localizeKey} from '@/core/i18n'
import {useLocalStore, withLocalStore} from '@/core/inject'
import {type ChartRow, chartUtil} from './axis'
import {ChartPageStore} from './chartPageStore'
import {AxisLabels, AxisLines, ChartHead, type Legend} from './frame'
import {ProgressBars} from './progressBars'
import {CardFailure, LoadingRows, outdated, useChartLoading} from './states'

const {colors, radius} = DefaultTheme

export type ChartCardProps = {
  title?: string
  /** The two series: what was given out, and what came back of it. `key` is the row's field that holds it. */
  legends: readonly (Legend & {key: string})[]
  /**
   * Called by the store with the query of each page. Loading without it throws in the store.
   */
  request?: ApiMethod
  /** Sent with every request. A new record, even with the same values, loads the card anew. */
  requestPrams?: Record<string, unknown>
  /** The row's field that names it. */
  typeKey?: string
  /**
   * Left out, the width follows from the longest name among the loaded rows.
   */
  typeWidth?: number
  /** Draws the row's name itself. */
  renderType?: (row: ChartRow) => ReactNode
  /**
   * How many labels the axis starts with, 7 if not given. One more is added when the last would
   * stay below the largest value: for 65 the step is 10, the seven labels end at 60, and 70 comes
   * on top.
   */
  splitNumber?: number
  onClickItem?: (row: ChartRow) => void
  /** The card stands alone and shows all rows. */
  canScroll?: boolean
  /**
   * Called for unfolding as well as for folding up; without it there is no bar to press.
   */
  onExpand?: () => void
  /** Said where there are no rows. */
  nothing?: Nothing
  style?: StyleProp<ViewStyle>
}

/**
 * Between the names and the start of the axis. The axis offset and the margin in each row both use
 * it, otherwise the bars would not begin at the line of 0.
 */
const gap = 16
/** Room for "100%" behind the longest bar. */
const roomForShare = 31

/** One ranking as a bar chart: the first rows, or on its own all of them. */
export const ChartCardView = withLocalStore(
  observer((props: ChartCardProps) => {
    const {title, legends, request, requestPrams, splitNumber = 7, canScroll = false} = props
    const store = useLocalStore<ChartPageStore>()
    const [width, setWidth] = useState(0)
    const load = useChartLoading(store)
    // The effect below calls through this ref, so it gets the `load` of the latest render without
    // listing it as a dependency. `load` is a new function on each render, and listed there it
    // would fetch after each of them.
    const loader = useRef(load)
    loader.current = load
    // Callers have to keep `requestPrams` stable between renders: a literal written in their
    // render is a new record each time and would load again and again. Changed legends, a changed
    // request or splitNumber reach the store with the next run of this effect, not before.
    useEffect(() => {
      const numKeys = legends.map(({key}) => key)
      store.setUp({numKeys, splitNumber, request, requestPrams, pageSize: canScroll ? 20 : 6})
      // Comes after setUp, because the store builds its query and its call from what setUp has put
      // down.
      loader.current()
    }, [store, requestPrams])

    useFresh(store.refresh)

    const {axisTitles: labels, data} = store.chartDatas
    // Each character counts 12, held between 36 and 84 before `r` is applied: a longest name of
    // five characters gives 60, one of nine gives 84 instead of 108 and wraps.
    const typeWidth = props.typeWidth ?? widthOfNames(data, props.typeKey)
    // Whole points from label to label. With a width of 351 and names of 60, 244 points remain,
    // and seven labels have six spaces between them: 40 each, so the axis is 240 long. The lower
    // bound of 1 keeps a single label from dividing by zero. Before the layout is known the step
    // is negative, but then the loading rows are drawn, which need just the offset.
    const step = Math.floor((width - typeWidth - gap - roomForShare) / Math.max(1, labels.length - 1))
    const axis = {labels, step, x: typeWidth + gap}
    // The computed typeWidth stands after the spread and so wins over the one in the props. `full`
    // reaches from the first label to the last, which makes a fraction of 1 end exactly at the
    // last line.
    const row = (item: ChartRow) => (
      <ChartRowView {...props} typeWidth={typeWidth} row={item} full={step * (labels.length - 1)} />
    )
    const isLoading = store.refreshState === RefreshState.HeaderRefreshing
    const hasFailed = store.refreshState === RefreshState.Failure
    // An unmeasured card counts as loading too, even if its rows are there already, since no bar
    // has a length yet.
    const isFirstLoad = !width || (!data.length && isLoading)
    // The order matters: a retry on an empty card shows the loading rows instead of the old
    // failure, and a failure is not passed off as an empty result. Rows that are there stay drawn
    // whether loading or failed, and are dimmed while they are loaded anew.
    const content = () => {
      if (isFirstLoad) return <LoadingRows start={axis.x} />
      if (!data.length && hasFailed) return <CardFailure message={store.failure} onRetry={() => load()} />
      if (!canScroll && !data.length) return <EmptyView {...props.nothing} style={styles.empty} />
      return (
        <View style={[canScroll && {flex: 1}, isLoading && outdated]}>
          <View style={canScroll && {flex: 1}}>
            {data.length > 0 && <AxisLines {...axis} />}
            {canScroll ? (
              <RefreshListView
                data={data}
                renderItem={({item}) => row(item)}
                refreshState={store.refreshState}
                onHeaderRefresh={() => load()}
                onFooterRefresh={() => load(false)}
                footerNoMoreDataText=""
              />
            ) : (
              data.map((item, place) => <View key={place}>{row(item)}</View>)
            )}
          </View>
          {data.length > 0 && <AxisLabels {...axis} />}
        </View>
      )
    }

    // Folded, the bar to expand lies inside the card, already during the first load and later as
    // long as the store has more. Alone, it stands below the card, however many rows have come.
    return (
      <View style={canScroll && {flex: 1}}>
        <View style={[styles.card, canScroll && styles.alone, props.style]}>
          <ChartHead title={title} legends={legends} />
          {store.isOutdated && <NotUpdated isAbove onRetry={store.refresh} style={styles.line} />}
          <View style={canScroll && {flex: 1}} onLayout={({nativeEvent}) => setWidth(nativeEvent.layout.width)}>
            {content()}
          </View>
          {!canScroll && (isFirstLoad || store.hasMoreData) && <ExpandBar {...props} store={store} />}
        </View>
        {canScroll && <ExpandBar {...props} store={store} />}
      </View>
    )
  }),
  ChartPageStore,
)

/** Room for the longest name in one line, as far as the bars can spare it. */
const widthOfNames = (rows: readonly ChartRow[], typeKey = '') =>
  r(Math.min(84, Math.max(36, ...rows.map(row => 12 * String(valueAtPath(row, typeKey) ?? '').length))))

type RowProps = ChartCardProps & {row: ChartRow /** The length of the whole axis. */; full: number}

const ChartRowView = ({row, full, legends, typeKey, typeWidth, renderType, onClickItem}: RowProps) => {
  // The fractions are missing when the axis ends at 0, and NaN where a row lacks the value; both
  // become 0, and so no bar. Anything but two legends draws no bars either.
  const [whole = 0, done = 0] = legends.length === 2 ? legends.map(({key}) => row[`${key}_progress`] || 0) : []
  const [first, second] = legends
  // Taken from the row's own values, not from the rounded bars. With 60 given out and 45 back on
  // an axis of 240 points that ends at 60, the bars are 240 and 180 long and the share is 75%.
  const share = first && second && legends.length === 2 ? chartUtil.share(row[first.key], row[second.key]) : 0
  return (
    <Pressable
      // One that holds a picture to press is no button itself.
      role={onClickItem && !renderType ? 'button' : undefined}
      disabled={!onClickItem}
      onPress={() => onClickItem?.(row)}
      style={({pressed}) => [styles.row, pressed && {backgroundColor: colors.cardBackgroundColor}]}
    >
      <View style={{width: typeWidth, marginRight: gap}}>
        {renderType?.(row)}
        {!!typeKey && (
          <Txt size={12} numberOfLines={3} style={cellText(12)}>
            {valueAtPath(row, typeKey)}
          </Txt>
        )}
      </View>
      <ProgressBars
        whole={Math.ceil(full * whole)}
        done={Math.ceil(full * done)}
        colors={[first?.color ?? '', second?.color ?? '']}
      />
      <Txt size={12} bold figures style={{marginLeft: 2}}>{`${share}%`}</Txt>
    </Pressable>
  )
}

/** Under a folded card, or at the foot of the screen below one that stands alone. */
function ExpandBar({canScroll, onExpand, store}: ChartCardProps & {store: ChartPageStore}) {
  // A hook, so it has to run before the early return below.
  const ground = useGroundToEdge()
  if (!onExpand) return null
  const Icon = canScroll ? ChevronUp : ChevronDown
  // Unfolding hides the bottom bar and folding up brings it back; this is set before the caller is
  // told.
  function turn() {
    store.userStore.setHideBottomBar(!canScroll)
    onExpand?.()
  }
  return (
    <Pressable
      role="button"
      onPress={turn}
      hitSlop={{bottom: canScroll ? 20 : 0}}
      style={({pressed}) => [
        styles.more,
        canScroll ? [styles.foot, {height: 44 + ground.paddingBottom, ...ground}] : styles.inCard,
        pressed && {backgroundColor: colors.cardBackgroundColor},
      ]}
    >
      <Txt size={13} color={colors.secondaryInfoColor}>
        {localizeKey(canScroll ? 'foldUp' : 'loadMore')}
      </Txt>
      <Icon size={14} color={colors.tertiaryInfoColor} />
    </Pressable>
  )
}

/**
 * The margins of -12 undo the padding of the card, so that those lines reach its edges.
 */
const styles = StyleSheet.create({
  line: {marginHorizontal: -12},
  card: {
    marginHorizontal: 12,
    marginBottom: 8,
    padding: 12,
    paddingBottom: 0,
    overflow: 'hidden',
    borderRadius: radius.radiusSm,
    backgroundColor: colors.primaryBackgroundColor,
  },
  alone: {flex: 1, marginBottom: 0, borderBottomLeftRadius: 0, borderBottomRightRadius: 0},
  row: {minHeight: 36, paddingVertical: 3, flexDirection: 'row', alignItems: 'center'},
  empty: {paddingTop: 16, paddingBottom: 24},
  more: {height: 40, flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: 4},
  inCard: {marginHorizontal: -12, borderTopWidth: hairline, borderTopColor: colors.divideLineColor},
  foot: {
    borderTopWidth: hairline,
    borderTopColor: colors.divideLineColor,
    backgroundColor: colors.primaryBackgroundColor,
  },
})
