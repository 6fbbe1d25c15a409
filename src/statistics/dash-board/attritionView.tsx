/*
 * Lists production plans with the fabric taken, used and lost as bars on one common axis. The
 * store keeps the chosen days and the paged rows; this view loads on mounting and when the days
 * change, and turns the measured width into a step from label to label. Labels, lines and rows all
 * build on that step and on the fixed width of the product column. Pressing a row opens the
 * details of that plan for the same days.
 */
import {observer} from 'mobx-react-lite'
import {useEffect, useState} from 'react'
import {Pressable, StyleSheet, View} from 'react-native'
import {DefaultTheme} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {NotUpdated} from '@/component/lists/not-updated'
import {RefreshListView, RefreshState} from '@/component/lists/refresh-list-view'
import {useFresh} from '@/component/screens/screen/useFresh'
import {localizeKey} from '@/core/i18n'
import {useLocalStore, withLocalStore} from '@/core/inject'
import {numberUtil} from '@/core/numberUtil'
import {useTextScale} from '@/platform/text-scale'
import type {ChartRow} from '../charts/axis'
import {AxisLabels, AxisLines, ChartHead} from '../charts/frame'
import {LoadingRows, outdated, useChartLoading} from '../charts/states'
import {NothingInDays} from '../reports/nothingInDays'
import {showAttrition} from './attritionDetail'
import {DashAttritionStore} from './attritionStore'
import {DashDateRangeView, timesOf} from './dateRangeView'
import {ProductInfoView, picturesOf} from './productInfoView'

const {colors, radius} = DefaultTheme

/**
 * The rows use this width and the gap as well, so that their bars begin where the axis does.
 */
const nameWidth = 100
const gap = 12
/** Room for half a label and for "12.5%" behind the longest bar. */
const roomForRate = 44

/** The fabric that got lost, plan by plan. */
export const DashAttritionView = withLocalStore(
  observer(() => {
    const store = useLocalStore<DashAttritionStore>()
    const [width, setWidth] = useState(0)
    // Called without an argument it loads from the start, with false it goes on to the next page.
    const load = useChartLoading(store)
    useEffect(() => {
      load()
    }, [store])
    useFresh(store.refresh)
    // A load from the start dims the rows that are there; with no rows yet, placeholders are drawn
    // instead.
    const isLoading = store.refreshState === RefreshState.HeaderRefreshing
    const {axisTitles: labels, data} = store.chartDatas
    // At a width of 336 and normal text size 180 points remain, and five labels make four steps of
    // 45. Larger text widens the room for the rate, smaller text never narrows it. Until the width
    // is measured the result is held at 0 instead of going negative. The text scale is a hook, so
    // this line has to run on every render.
    const step =
      Math.max(0, width - nameWidth - gap - roomForRate * Math.max(1, useTextScale())) / Math.max(1, labels.length - 1)
    // The first label, and with it 0, stands right behind the product column.
    const axis = {labels, step, x: nameWidth + gap}
    return (
      <View style={{flex: 1}}>
        <DashDateRangeView days={store.days} onChange={load} />
        <View style={styles.card}>
          <ChartHead title={localizeKey('productAttrition')} legends={store.titleArray} />
          {store.isOutdated && <NotUpdated isAbove onRetry={store.refresh} style={styles.line} />}
          <View
            style={[{flex: 1}, isLoading && data.length > 0 && outdated]}
            onLayout={({nativeEvent}) => setWidth(nativeEvent.layout.width)}
          >
            {data.length > 0 && (
              <>
                <View>
                  <Txt size={12} color={colors.secondaryInfoColor} style={styles.mat}>
                    {localizeKey('mat')}
                  </Txt>
                  <AxisLabels {...axis} />
                </View>
                <AxisLines {...axis} top={18} />
              </>
            )}
            {isLoading && !data.length && <LoadingRows start={axis.x} />}
            <RefreshListView
              data={data}
              ListEmptyComponent={<NothingInDays days={store.days} onWiden={load} />}
              renderItem={({item}) => <AttritionRow row={item} full={step * (labels.length - 1)} store={store} />}
              refreshState={store.refreshState}
              failure={store.failure}
              onHeaderRefresh={() => load()}
              onFooterRefresh={() => load(false)}
              footerNoMoreDataText=""
            />
          </View>
        </View>
      </View>
    )
  }),
  DashAttritionStore,
)

/**
 * `full` is the distance from the first label to the last, the length of a bar whose fraction is
 * 1.
 */
type RowProps = {row: ChartRow /** The length of the whole axis. */; full: number; store: DashAttritionStore}

function AttritionRow({row, full, store}: RowProps) {
  // Without a fraction, as when the axis ends at 0, the length is 0.
  const taken = full * (row.totalNum_progress || 0)
  const used = full * (row.totalDosage_progress || 0)
  // What lies ready for pieces that are still to be made isn't lost.
  const lost = row.diffRate === undefined ? 0 : taken - used - 1
  // The details get the list's days under the name planTime, whereas the list itself is queried
  // with billTime.
  return (
    <Pressable
      onPress={() => showAttrition({producePlanItem: row, dateParams: timesOf(store.days, 'planTime')})}
      style={({pressed}) => [styles.row, pressed && {backgroundColor: colors.cardBackgroundColor}]}
    >
      <ProductInfoView
        style={{width: nameWidth, marginRight: gap}}
        productInfo={{
          imageUrl: picturesOf(row, 'matProductImgIds'),
          // The other way round than elsewhere: here the name stands first, and the number below it.
          productCode: row.matProductName,
          productName: row.matProductCode,
        }}
      />
      <View style={{gap: 2}}>
        {store.isRepeated(row) && (
          <Txt size={10} figures color={colors.secondaryInfoColor}>
            {row.producePlanNo}
          </Txt>
        )}
        <View style={[styles.bar, styles.round, {width: taken, backgroundColor: '#FFC598'}]} />
        <View style={{flexDirection: 'row', gap: 1}}>
          {used > 0 && <View style={[styles.bar, {width: used, backgroundColor: '#CDD3FF'}]} />}
          {lost > 0 && <View style={[styles.bar, styles.round, {width: lost, backgroundColor: '#677AFF'}]} />}
        </View>
      </View>
      <Txt size={12} bold figures style={{marginLeft: 5}}>
        {row.diffRate === undefined ? '-' : numberUtil.toPercent(row.diffRate)}
      </Txt>
    </Pressable>
  )
}

/**
 * `mat` is taken out of the flow so that it shares one line with the axis labels. Of the bars,
 * `round` shapes the right end alone, as the left one sits on the line of 0 or against the used
 * part.
 */
const styles = StyleSheet.create({
  line: {marginHorizontal: -12},
  card: {
    flex: 1,
    marginHorizontal: 12,
    marginBottom: 8,
    padding: 12,
    paddingBottom: 0,
    borderRadius: radius.radiusSm,
    backgroundColor: colors.primaryBackgroundColor,
  },
  mat: {position: 'absolute', left: 0, top: 0},
  row: {minHeight: 50, paddingVertical: 4, flexDirection: 'row', alignItems: 'center'},
  bar: {height: 8},
  round: {borderTopRightRadius: 4, borderBottomRightRadius: 4},
})
