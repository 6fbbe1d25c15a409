import {StyleSheet, View} from 'react-native'
import {ChoiceChip} from '@/component/basics/choice-chip'
import {onTabKey} from '@/component/basics/tabs/arrowKeys'
import type {DateRangeViewCompletionProps} from './period'

type Mode = DateRangeViewCompletionProps['mode']

const modes: [Mode, string][] = [
  ['range', '按日'],
  ['yearmonth', '按月'],
  ['year', '按年'],
]

export const ModeSwitch = ({mode, onChoose}: {mode: Mode; onChoose: (mode: Mode) => void}) => (
  <View role="tablist" onKeyDown={onTabKey} style={styles.row}>
    {modes.map(([key, title]) => (
      <ChoiceChip
        key={key}
        role="tab"
        title={title}
        isChosen={key === mode}
        onPress={() => onChoose(key)}
        style={{width: 88}}
      />
    ))}
  </View>
)

const styles = StyleSheet.create({
  row: {flexDirection: 'row', alignSelf: 'center', gap: 12, paddingTop: 12, paddingHorizontal: 12},
})
