import {StyleSheet, View} from 'react-native'
import {DefaultTheme, r} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {TypedInput} from '@/component/forms/typed-input'
import {useTextScale} from '@/platform/text-scale'

type Props = {text: string; onChangeText: (text: string) => void}

/** How much of the rolls is cloth, in percent. */
export const AirGapField = ({text, onChangeText}: Props) => (
  <View style={[styles.box, {width: r(100) * Math.max(1, useTextScale())}]}>
    <Txt size={12} color={DefaultTheme.colors.secondaryInfoColor}>
      空差
    </Txt>
    <TypedInput
      label="空差"
      placeholder="100"
      keyboardType="numeric"
      text={text}
      onChangeText={onChangeText}
      style={styles.field}
    />
    <Txt color={DefaultTheme.colors.secondaryInfoColor}>%</Txt>
  </View>
)

const styles = StyleSheet.create({
  box: {
    height: r(32),
    flexDirection: 'row',
    alignItems: 'center',
    gap: 4,
    paddingHorizontal: 8,
    borderRadius: r(16),
    backgroundColor: DefaultTheme.colors.primaryGroupBackgroundColor,
  },
  // In a browser a field is else as wide as it likes.
  field: {flex: 1, textAlign: 'right'},
})
