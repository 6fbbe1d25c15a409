import type {Dayjs} from 'dayjs'
import {useState} from 'react'
import {Pressable, StyleSheet, View} from 'react-native'
import {DefaultTheme} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {useAtRest} from '@/component/forms/date-picker/atRest'
import {DateWheel} from '@/component/forms/date-picker/dateWheel'
import {kDayFormatter} from '@/core/date'

const {colors} = DefaultTheme

export type Days = {start: Dayjs; end: Dayjs}

type Props = {range: Days; onChange: (range: Days) => void; from: number; to: number}

const names = {start: '开始日期', end: '结束日期'}

/** Two days, one wheel: it turns the one that is framed. */
export function DayRange({range, onChange, ...years}: Props) {
  const [edited, setEdited] = useState<keyof Days>('start')
  const edit = {start: useAtRest(() => setEdited('start')), end: useAtRest(() => setEdited('end'))}
  const box = (side: keyof Days) => (
    <Pressable
      role="button"
      aria-label={`${names[side]} ${range[side].format(kDayFormatter)}`}
      aria-pressed={side === edited}
      onPress={edit[side]}
      style={[styles.box, side === edited && styles.edited]}
    >
      <Txt size={15} figures color={side === edited ? colors.redColor : undefined}>
        {range[side].format(kDayFormatter)}
      </Txt>
    </Pressable>
  )
  return (
    <>
      <View style={styles.boxes}>
        {box('start')}
        <Txt color={colors.tertiaryInfoColor}>至</Txt>
        {box('end')}
      </View>
      {/* Each day has wheels of its own: one that still turns must not change the other day. */}
      <DateWheel key={edited} value={range[edited]} onChange={day => onChange({...range, [edited]: day})} {...years} />
    </>
  )
}

const styles = StyleSheet.create({
  boxes: {flexDirection: 'row', alignItems: 'center', gap: 8, marginBottom: 12},
  box: {
    flex: 1,
    height: 40,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1,
    borderRadius: 8,
    borderColor: colors.primaryGroupBackgroundColor,
    backgroundColor: colors.primaryGroupBackgroundColor,
  },
  edited: {borderColor: colors.redColor, backgroundColor: colors.primaryBackgroundColor},
})
