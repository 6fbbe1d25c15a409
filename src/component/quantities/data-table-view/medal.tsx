/*
 * Shows a rank as a number on a small round disc, coloured by its position in the ranking.
 */
import {StyleSheet, View} from 'react-native'
import {DefaultTheme} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'

/**
 * Read at rank - 1: rank 1 takes the first colour and rank 3 the last, while rank 4 would find
 * none.
 */
const metals = ['#F2B134', '#AEB8C4', '#D39A6A']

/** For the first three of a ranking. */
export const Medal = ({rank}: {rank: number}) => (
  <View style={[styles.medal, {backgroundColor: metals[rank - 1]}]}>
    <Txt size={12} bold figures color={DefaultTheme.colors.depthBgInfoColor}>
      {rank}
    </Txt>
  </View>
)

const styles = StyleSheet.create({
  medal: {
    width: 22,
    height: 22,
    alignSelf: 'center',
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 11,
    borderWidth: 2,
    borderColor: 'rgba(255, 255, 255, 0.6)',
  },
})
