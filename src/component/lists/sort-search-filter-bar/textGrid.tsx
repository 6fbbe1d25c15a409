import {ScrollView, StyleSheet, View} from 'react-native'
import {ChoiceChip} from '@/component/basics/choice-chip'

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
    {texts.map((text, place) => (
      // In parts of the line, so that it also fits a window that has changed.
      <View key={place} style={{width: `${100 / columns}%`, padding: gap / 2}}>
        <ChoiceChip role="button" title={text} isChosen={text === chosen} onPress={() => onChoose(place)} />
      </View>
    ))}
  </ScrollView>
)

const styles = StyleSheet.create({
  grid: {flexDirection: 'row', flexWrap: 'wrap', padding: gap / 2},
})
