import {StyleSheet, View} from 'react-native'
import {useSafeAreaInsets} from 'react-native-safe-area-context'
import {openLayer} from '@/component/overlay/layers'
import {SheetHeader} from '@/component/sheet-header'
import {TextGrid} from '@/component/sort-search-filter-bar/textGrid'
import {DefaultTheme, layoutMetrics} from '@/component/theme'

/** Asks for one of a few texts; undefined when the user takes none. */
export const pickText = (title: string, texts: readonly string[], chosen: string) =>
  openLayer<string>(close => <TextSheet title={title} texts={texts} chosen={chosen} onClose={close} />)

type Props = {title: string; texts: readonly string[]; chosen: string; onClose: (text?: string) => void}

function TextSheet({title, texts, chosen, onClose}: Props) {
  const {bottom} = useSafeAreaInsets()
  const columns = layoutMetrics.isPadSize() ? 6 : 3
  const height = Math.max(200, 50 * Math.ceil(texts.length / columns) + 100)
  return (
    <View role="dialog" aria-label={title} style={[styles.sheet, {height: height + bottom, paddingBottom: bottom}]}>
      <SheetHeader title={title} onClose={() => onClose()} />
      <TextGrid texts={texts} columns={columns} chosen={chosen} onChoose={place => onClose(texts[place])} />
    </View>
  )
}

const styles = StyleSheet.create({
  sheet: {
    maxHeight: '100%',
    borderTopLeftRadius: 12,
    borderTopRightRadius: 12,
    backgroundColor: DefaultTheme.colors.primaryBackgroundColor,
  },
})
