import {ScrollView, StyleSheet} from 'react-native'
import {Press} from '@/component/basics/press'
import {DefaultTheme} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'

const {colors} = DefaultTheme

type Props = {
  texts: readonly string[]
  columns: number
  chosen?: string
  onChoose: (place: number) => void
}

const gap = 12

/** Short texts to choose from, side by side in columns. */
export const TextGrid = ({texts, columns, chosen, onChoose}: Props) => (
  <ScrollView bounces={false} contentContainerStyle={styles.grid}>
    {texts.map((text, place) => {
      const isChosen = text === chosen
      return (
        <Press
          key={place}
          aria-pressed={isChosen}
          onPress={() => onChoose(place)}
          style={[
            styles.cell,
            // In parts of the line, so that it also fits a window that has changed.
            {width: `${100 / columns}%`},
          ]}
        >
          <Txt
            size={13}
            numberOfLines={1}
            color={isChosen ? colors.primaryThemeColor : colors.secondaryInfoColor}
            style={[styles.pill, isChosen && {backgroundColor: colors.lightOrangeBackgColor}]}
          >
            {text}
          </Txt>
        </Press>
      )
    })}
  </ScrollView>
)

const styles = StyleSheet.create({
  grid: {flexDirection: 'row', flexWrap: 'wrap', padding: gap / 2},
  cell: {padding: gap / 2},
  pill: {
    height: 32,
    lineHeight: 32,
    paddingHorizontal: 8,
    overflow: 'hidden',
    borderRadius: 16,
    textAlign: 'center',
    backgroundColor: colors.primaryGroupBackgroundColor,
  },
})
