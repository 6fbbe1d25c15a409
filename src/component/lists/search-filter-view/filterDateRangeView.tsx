import {observer} from 'mobx-react-lite'
import {StyleSheet, View} from 'react-native'
import {Press} from '@/component/basics/press'
import {DefaultTheme, r} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {Toast} from '@/component/dialogs/toast'
import {pickDate} from '@/component/forms/date-picker'
import {daysOf} from '@/component/lists/search-filter-store'
import {DateUtils} from '@/core/date'
import {FromTo, fieldStyles} from './filterBox'
import {FilterTagGroupView} from './filterTagGroupView'

/** `start` and `end` in days before today. */
const quickDates = [
  {title: '今天', start: 0, end: 0},
  {title: '昨天', start: 1, end: 1},
  {title: '近7天', start: 6, end: 0},
  {title: '近30天', start: 29, end: 0},
]

type QuickDate = (typeof quickDates)[number] & {isSelected: boolean}

const {transferDaySinceToday} = DateUtils

export const quickDatesOf = (start?: string, end?: string): QuickDate[] =>
  quickDates.map(quick => ({
    ...quick,
    isSelected: start === transferDaySinceToday(quick.start) && end === transferDaySinceToday(quick.end),
  }))

/** Days as "YYYY-MM-DD"; of a quick date also its days before today, and the first of them as `date`. */
type DateRangeChange = {start: string; end: string; date?: number; daysBack?: readonly [number, number]}

type Props = {
  datas: readonly QuickDate[]
  dateStart?: string
  dateEnd?: string
  onDateSelectChanged: (change: DateRangeChange) => void
}

export const FilterDateRangeView = observer(({datas, dateStart = '', dateEnd = '', onDateSelectChanged}: Props) => {
  async function pickStart() {
    const start = await pickDay('开始日期', dateStart, 1999)
    if (!start) return
    if (dateEnd && start > dateEnd) return Toast.show('起始时间要小于结束时间')
    onDateSelectChanged({start, end: dateEnd})
  }
  async function pickEnd() {
    const end = await pickDay('结束日期', dateEnd, 1970)
    if (!end) return
    if (dateStart && end < dateStart) return Toast.show('结束时间要大于起始时间')
    onDateSelectChanged({start: dateStart, end})
  }
  const pickQuick = ({start, end}: QuickDate) =>
    onDateSelectChanged({...daysOf([start, end]), daysBack: [start, end], date: start})

  return (
    <View style={{gap: r(8)}}>
      <FilterTagGroupView datas={datas} onSelectChanged={pickQuick} itemStyle={{height: 34}} />
      <FromTo
        from={<DayBox label="开始日期" day={dateStart} onPress={pickStart} />}
        to={<DayBox label="结束日期" day={dateEnd} onPress={pickEnd} />}
      />
    </View>
  )
})

async function pickDay(title: string, day: string, firstYear: number) {
  const date = await pickDate(title, day, 'day', firstYear)
  return date && DateUtils.stringFromDate(date)
}

const DayBox = ({label, day, onPress}: {label: string; day: string; onPress: () => void}) => (
  <Press label={`${label} ${day}`} onPress={onPress} style={[fieldStyles.field, styles.day]}>
    <Txt figures color={day ? undefined : DefaultTheme.colors.placeholderColor}>
      {day || label}
    </Txt>
  </Press>
)

const styles = StyleSheet.create({day: {flex: 1, justifyContent: 'center', paddingHorizontal: 0}})
