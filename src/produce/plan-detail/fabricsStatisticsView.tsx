/*
 * Shows five figures on a plan's material as tiles: once for each unit when byUnit has entries,
 * otherwise once for the totals. statisticsItems turns the raw amounts into titled values, and
 * Tiles adds the unit and lays them out. The loss comes as a fraction and is shown times 100, so
 * 0.05 reads 5.
 */
import {StyleSheet, View} from 'react-native'
import {Card} from '@/component/basics/card'
import {Figures} from '@/component/basics/figures'
import {r} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {numberUtil} from '@/core/numberUtil'

type Amount = number | string

export type FabricsStatistics = {
  estimateNum?: Amount
  sendNum?: Amount
  replenishNum?: Amount
  refundNum?: Amount
  /** A fraction. */
  attritionNum?: Amount
  /** Metres and kilograms add up to nothing. */
  byUnit?: (FabricsStatistics & {unit: string})[]
}

/**
 * A falsy result, such as the number 0, becomes undefined, as for an unset value.
 */
const quantity = (num?: Amount) => numberUtil.ceilToFixed(num, 2) || undefined

/** Nothing is a dash. */
export const statisticsItems = (data: FabricsStatistics = {}) => [
  {title: '预估', value: quantity(data.estimateNum)},
  {title: '发料', value: quantity(data.sendNum)},
  {title: '补料', value: quantity(data.replenishNum)},
  {title: '退料', value: quantity(data.refundNum)},
  {title: '损耗率(%)', value: numberUtil.accMul(data.attritionNum || 0, 100) || undefined},
]

/** How much main material a plan was to take, was given and has lost. */
export function FabricsStatisticsView({statisticsData}: {statisticsData?: FabricsStatistics}) {
  const {byUnit = []} = statisticsData ?? {}
  return (
    <Card style={{padding: r(12)}}>
      <Txt size={15} bold role="heading">
        用料统计
      </Txt>
      {byUnit.length ? byUnit.map(own => <Tiles key={own.unit} {...own} />) : <Tiles {...statisticsData} />}
    </Card>
  )
}

/** Three to a row, all of one size. */
function Tiles({unit, ...data}: FabricsStatistics & {unit?: string}) {
  // The percentage is recognised by the end of its title; a title changed to end otherwise would
  // get the unit of the material.
  const figures = statisticsItems(data).map(item => ({...item, unit: item.title.endsWith('(%)') ? '' : unit}))
  // Five figures make rows of three and two. Each tile gets both rows through among, though it
  // shows one figure itself.
  const rows = [figures.slice(0, 3), figures.slice(3)]
  return (
    <View style={styles.tiles}>
      {figures.map(figure => (
        <Figures key={figure.title} figures={[figure]} among={rows} style={styles.tile} />
      ))}
    </View>
  )
}

const styles = StyleSheet.create({
  tiles: {flexDirection: 'row', flexWrap: 'wrap', rowGap: 10, marginTop: 8},
  tile: {width: `${100 / 3}%`, paddingRight: 8},
})
