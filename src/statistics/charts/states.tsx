import {StyleSheet, View} from 'react-native'
import {TextButton} from '@/component/basics/text-button'
import {DefaultTheme} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import type {PagedStore} from '@/component/lists/paged-store'
import {useRowLoading} from '@/component/screens/list-screen/useRowLoading'
import type {ChartRow} from './axis'

const {colors} = DefaultTheme

/** A card that is empty says itself what went wrong; rows that stay, as when their next page has failed, can't. */
export function useChartLoading(store: PagedStore<ChartRow>) {
  const load = useRowLoading(store)
  return (isHeader = true) => load(() => store.fetchData(isHeader), {quiet: true})
}

const widths = ['70%', '56%', '80%', '44%', '28%', '18%'] as const

/** Stands where the rows will stand, so that nothing jumps when they come. */
export const LoadingRows = ({start}: {start: number}) => (
  <View aria-label="加载中" style={{paddingLeft: start, paddingBottom: 18}}>
    {widths.map(width => (
      <View key={width} style={[styles.bone, {width}]} />
    ))}
  </View>
)

/** A card that failed says so in its own place. */
export const CardFailure = ({message, onRetry}: {message?: string; onRetry: () => void}) => (
  <View style={styles.failure}>
    <Txt color={colors.secondaryInfoColor} style={{textAlign: 'center'}}>
      {message || '加载失败'}
    </Txt>
    <TextButton title="重试" onPress={onRetry} />
  </View>
)

const styles = StyleSheet.create({
  outdated: {opacity: 0.35, pointerEvents: 'none'},
  bone: {height: 12, marginVertical: 12, borderRadius: 6, backgroundColor: colors.primaryGroupBackgroundColor},
  failure: {minHeight: 150, alignItems: 'center', justifyContent: 'center', gap: 10},
})

/** Rows of the days before, while those of the chosen ones are on their way. */
export const {outdated} = styles
