import ChevronRight from 'lucide-react-native/icons/chevron-right'
import {Fragment} from 'react'
import {StyleSheet, View} from 'react-native'
import {DefaultTheme} from '@/component/theme'
import {Txt} from '@/component/txt'

const {colors, radius} = DefaultTheme

/** The processes of a flow, one step after the other. */
export const ProcessChips = ({processes}: {processes: {id: number; name?: string}[]}) => (
  <View style={styles.chips}>
    {processes.map(({id, name}, place) => (
      <Fragment key={id}>
        {place > 0 && <ChevronRight size={12} color={colors.arrowBackgroundColor} />}
        <View style={styles.chip}>
          <Txt size={12} color={colors.secondaryInfoColor}>
            {name}
          </Txt>
        </View>
      </Fragment>
    ))}
  </View>
)

const styles = StyleSheet.create({
  chips: {flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 4, marginTop: 6},
  chip: {
    maxWidth: '100%',
    paddingHorizontal: 6,
    paddingVertical: 1,
    borderWidth: 1,
    borderStyle: 'dashed',
    borderColor: colors.arrowBackgroundColor,
    borderRadius: radius.radiusSm,
  },
})
