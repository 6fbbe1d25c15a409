import {Pressable, StyleSheet, View} from 'react-native'
import {onTabKey} from '@/component/basics/tabs/arrowKeys'
import {DefaultTheme} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import type {DateRangeViewCompletionProps} from './period'

const {colors} = DefaultTheme

type Mode = DateRangeViewCompletionProps['mode']

const modes: [Mode, string][] = [
  ['range', '按日'],
  ['yearmonth', '按月'],
  ['year', '按年'],
]

export const ModeSwitch = ({mode, onChoose}: {mode: Mode; onChoose: (mode: Mode) => void}) => (
  <View role="tablist" onKeyDown={onTabKey} style={styles.row}>
    {modes.map(([key, title]) => {
      const isOn = key === mode
      return (
        <Pressable
          key={key}
          role="tab"
          aria-selected={isOn}
          tabIndex={isOn ? 0 : -1}
          onPress={() => onChoose(key)}
          style={[styles.button, isOn && {backgroundColor: colors.selectedRedBackgroundColor}]}
        >
          <Txt bold={isOn} color={isOn ? colors.redColor : colors.secondaryInfoColor}>
            {title}
          </Txt>
        </Pressable>
      )
    })}
  </View>
)

const styles = StyleSheet.create({
  row: {flexDirection: 'row', alignSelf: 'center', gap: 12, paddingTop: 12, paddingHorizontal: 12},
  button: {
    width: 88,
    height: 32,
    borderRadius: 16,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: colors.primaryGroupBackgroundColor,
  },
})
