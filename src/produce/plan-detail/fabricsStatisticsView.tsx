import {StyleSheet, View} from 'react-native'
import {Card} from '@/component/basics/card'
import {Figures} from '@/component/basics/figures'
import {DefaultTheme, r} from '@/component/basics/theme'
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
      {byUnit.length > 1 ? (
        byUnit.map(({unit, ...data}) => (
          <View key={unit} style={{marginTop: 8}}>
            <Txt size={12} color={DefaultTheme.colors.secondaryInfoColor}>
              {unit}
            </Txt>
            <Tiles data={data} />
          </View>
        ))
      ) : (
        <Tiles data={statisticsData} />
      )}
    </Card>
  )
}

const Tiles = ({data}: {data?: FabricsStatistics}) => (
  <View style={styles.tiles}>
    {statisticsItems(data).map(figure => (
      <Figures key={figure.title} figures={[figure]} style={styles.tile} />
    ))}
  </View>
)

const styles = StyleSheet.create({
  tiles: {flexDirection: 'row', flexWrap: 'wrap', rowGap: 10, marginTop: 8},
  tile: {width: `${100 / 3}%`},
})
