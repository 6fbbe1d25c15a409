import {View} from 'react-native'
import {layoutMetrics} from '@/component/basics/theme'
import {openLayer} from '@/component/dialogs/overlay/layers'
import {SheetHeader, sheetFrame} from '@/component/dialogs/sheet-header'
import {TextGrid} from '@/component/lists/sort-search-filter-bar/textGrid'

/** Asks for one of a few texts; undefined when the user takes none. */
export const pickText = (title: string, texts: readonly string[], chosen: string) =>
  openLayer<string>(close => <TextSheet title={title} texts={texts} chosen={chosen} onClose={close} />)

type Props = {title: string; texts: readonly string[]; chosen: string; onClose: (text?: string) => void}

function TextSheet({title, texts, chosen, onClose}: Props) {
  const columns = layoutMetrics.isPadSize() ? 6 : 3
  const height = Math.max(200, 50 * Math.ceil(texts.length / columns) + 100)
  return (
    <View role="dialog" aria-label={title} style={[sheetFrame, {height}]}>
      <SheetHeader title={title} onClose={() => onClose()} />
      <TextGrid texts={texts} columns={columns} chosen={chosen} onChoose={place => onClose(texts[place])} />
    </View>
  )
}
