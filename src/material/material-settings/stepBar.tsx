import {StyleSheet, View} from 'react-native'
import {Press} from '@/component/basics/press'
import {DefaultTheme} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'

const {colors} = DefaultTheme

type Props = {titles: readonly string[]; step: number; onPress: (step: number) => void}

/** The steps of something that is set one after the other, from 1. */
export const StepBar = ({titles, step, onPress}: Props) => (
  <View role="tablist" style={styles.bar}>
    {titles.map((title, place) => {
      const isCurrent = place + 1 === step
      return (
        <View key={title} style={styles.step}>
          {place > 0 && <View style={styles.dashes} />}
          <Press role="tab" aria-selected={isCurrent} onPress={() => onPress(place + 1)} style={styles.title}>
            <View style={[styles.disc, isCurrent && {backgroundColor: colors.redColor}]}>
              <Txt size={12} bold figures color={colors.depthBgInfoColor}>
                {place + 1}
              </Txt>
            </View>
            <Txt bold={isCurrent} color={isCurrent ? undefined : colors.secondaryInfoColor}>
              {title}
            </Txt>
          </Press>
        </View>
      )
    })}
  </View>
)

const styles = StyleSheet.create({
  bar: {
    height: 44,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: colors.primaryBackgroundColor,
  },
  step: {flexDirection: 'row', alignItems: 'center'},
  title: {height: 44, flexDirection: 'row', alignItems: 'center', gap: 6, paddingHorizontal: 8},
  disc: {
    width: 18,
    height: 18,
    borderRadius: 9,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: colors.arrowBackgroundColor,
  },
  dashes: {width: 48, borderTopWidth: 1, borderStyle: 'dashed', borderColor: colors.arrowBackgroundColor},
})
