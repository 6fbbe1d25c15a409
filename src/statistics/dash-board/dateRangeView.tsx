import dayjs from 'dayjs'
import Calendar from 'lucide-react-native/icons/calendar'
import ChevronDown from 'lucide-react-native/icons/chevron-down'
import {observer} from 'mobx-react-lite'
import {useState} from 'react'
import {type StyleProp, StyleSheet, type ViewStyle} from 'react-native'
import {Press} from '@/component/basics/press'
import {DefaultTheme} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {type DateRangeViewCompletionProps, pickPeriod} from '@/component/lists/date-filter-sheet'
import type {CountedDays} from '@/component/lists/date-filter-view'
import {kDayFormatter} from '@/core/date'

export type Days = {start: string; end: string}

/** As a range of times, under the names that a request has for them. */
export const timesOf = ({start, end}: Days, name: 'billTime' | 'planTime') => ({
  [`${name}Gte`]: `${start} 00:00:00`,
  [`${name}Lte`]: `${end} 23:59:59`,
})

type Props = {days: CountedDays; onChange: () => void; style?: StyleProp<ViewStyle>}

/** The days whose figures a page of the dashboard shows. */
export const DashDateRangeView = observer(({days, onChange, style}: Props) => {
  const [chosen, setChosen] = useState<DateRangeViewCompletionProps>()

  async function choose() {
    const period = await pickPeriod({defaultData: chosen})
    const {start, end} = period?.data ?? {}
    if (!start || !end) return
    const [first, last] = [start, end].map(day => dayjs(day).format(kDayFormatter)) as [string, string]
    setChosen(period)
    days.choose(first, last)
    onChange()
  }

  const shown = (day: string) => day.replaceAll('-', '/')
  return (
    <Press onPress={choose} style={[styles.box, style]}>
      <Calendar size={16} strokeWidth={1.75} color={DefaultTheme.colors.depthBgInfoColor} />
      <Txt color={DefaultTheme.colors.depthBgInfoColor} figures>
        {days.areAll ? '全部时间' : `${shown(days.start)} - ${shown(days.end)}`}
      </Txt>
      <ChevronDown size={16} color={DefaultTheme.colors.depthBgInfoColor} />
    </Press>
  )
})

const styles = StyleSheet.create({
  box: {
    height: 40,
    marginHorizontal: 12,
    marginTop: 4,
    marginBottom: 8,
    borderRadius: 20,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 8,
    backgroundColor: 'rgba(255,255,255,0.2)',
  },
})
