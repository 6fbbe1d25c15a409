import {observer} from 'mobx-react-lite'
import type {ReactNode} from 'react'
import {Pressable, ScrollView, StyleSheet, View} from 'react-native'
import {Ring, ringSize} from '@/component/basics/ring'
import {DefaultTheme, r, usePageWidth} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {numberUtil} from '@/core/numberUtil'
import {hasMouse} from '@/platform/mouse'
import type {PlanContext} from './actions'
import {nameOfPlan, type ProcessProgress, ProducePlanFlag} from './planRow'
import {planSheets} from './sheets'

const {colors} = DefaultTheme
const madeInHouse = 2

/** How far each process of the plan has got, by factories and workers of the house alike. */
export const ProcessPanel = observer(({item, store, onItemClick}: PlanContext) => {
  const {flag, processProgress, produceMethod} = item
  const pageWidth = usePageWidth()
  if (flag <= ProducePlanFlag.notEffective || !processProgress?.length) return null
  function open(place: number) {
    const processItem = processProgress?.[place]
    if (!processItem || produceMethod === madeInHouse) return
    const next = processProgress[place + 1]
    onItemClick?.(item.id)
    planSheets.ProcessBillView({
      processItem,
      about: nameOfPlan(item, processItem.processName),
      nextAbout: nameOfPlan(item, next?.processName),
      producePlanId: item.id,
      processId: processItem.processId,
      nextProcessId: next?.processId ?? 0,
      isLastItem: !next,
      // What is still outside comes back; nothing goes out any more.
      ...(flag === ProducePlanFlag.finished && {type: 'receive', nextProcessId: 0}),
    })
  }
  return (
    <Across isLong={processProgress.length * processWidth > pageWidth - 2 * r(20)}>
      {processProgress.map((process, place) => {
        const percent = percentOf(process)
        return (
          <View key={process.processId} style={{flexDirection: 'row'}}>
            {place > 0 && (
              <View style={[styles.connector, percent === undefined && {backgroundColor: colors.divideLineColor}]} />
            )}
            <Pressable
              role="button"
              aria-label={process.processName}
              disabled={!store.canOpenProcess(item)}
              onPress={() => open(place)}
              style={styles.process}
            >
              <Ring percent={percent} />
              <Txt size={12} numberOfLines={2} style={{marginTop: 4, textAlign: 'center'}}>
                {process.processName}
              </Txt>
              <Txt size={10} figures color={colors.secondaryInfoColor} style={{textAlign: 'center'}}>
                {percent === undefined ? '未开始' : countsOf(process)}
              </Txt>
            </Pressable>
          </View>
        )
      })}
    </Across>
  )
})

/** Most plans have room for all their processes, and a list of cards that scroll is slow to draw. */
const Across = ({isLong, children}: {isLong: boolean; children: ReactNode}) =>
  isLong ? (
    <ScrollView horizontal showsHorizontalScrollIndicator={hasMouse} contentContainerStyle={styles.panel}>
      {children}
    </ScrollView>
  ) : (
    <View style={[styles.panel, {flexDirection: 'row'}]}>{children}</View>
  )

/** Nothing while nobody has begun. */
function percentOf({outNum, actualNum}: ProcessProgress) {
  const out = Number(outNum)
  return out > 0 ? Math.min(100, numberUtil.toFixed(numberUtil.accMul(actualNum, 100) / out, 0)) : undefined
}

/** Long ones would run into the next process: they stand in two lines. */
function countsOf({actualNum, outNum}: ProcessProgress) {
  const counts = `${actualNum || 0}/${outNum}`
  return counts.length > 10 ? counts.replace('/', '/\n') : counts
}

const processWidth = Math.max(r(57), ringSize + 8)
const betweenRings = processWidth - ringSize

const styles = StyleSheet.create({
  // The first ring begins where the card's text does.
  panel: {
    paddingHorizontal: r(12) - betweenRings / 2,
    paddingBottom: 12,
    flexGrow: 1,
    backgroundColor: colors.primaryBackgroundColor,
  },
  process: {width: processWidth, alignItems: 'center'},
  connector: {
    width: betweenRings,
    height: 2,
    marginTop: ringSize / 2 - 1,
    marginHorizontal: -betweenRings / 2,
    backgroundColor: '#FFC9C2',
  },
})
