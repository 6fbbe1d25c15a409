import {observer} from 'mobx-react-lite'
import {useState} from 'react'
import {StyleSheet, useWindowDimensions, View} from 'react-native'
import {TextButton} from '@/component/basics/text-button'
import {Txt} from '@/component/basics/txt'
import {getHeaderTemplate} from '@/component/quantities/size-table-input'
import {ColorSizeGrid} from '@/component/quantities/size-table-input/colorSizeGrid'
import {layoutOf} from '@/component/quantities/size-table-input/grid'
import type {Quantities} from './quantities'

type Props = {
  quantities: Quantities
  /** Stands above the grid. */
  title?: string
  /** Beside the title: empties all cells. */
  clear?: string
  /** Colours and sizes are plain labels, and no quantity is given to several cells at once. */
  cellByCell?: boolean
}

const leastColumnWidth = 72

/** The grid of a store's `Quantities`, as wide as its place. */
export const QuantityGrid = observer(({quantities, title, clear, cellByCell}: Props) => {
  const window = useWindowDimensions()
  const [width, setWidth] = useState(window.width - 24)
  const {style, colors, sizes, open, hints, decimals} = quantities
  const columnWidth = Math.max(width / (sizes.length + 1), leastColumnWidth)
  const layout = layoutOf({
    header: getHeaderTemplate(style?.spec2Ids, style?.spec2Names, columnWidth),
    values: colors.map(({id, name}) => ({color: id, size: name})),
    enableKeys: open,
    placeholder: hints,
  })
  return (
    <View onLayout={({nativeEvent}) => setWidth(nativeEvent.layout.width)}>
      {!!title && (
        <View style={styles.head}>
          <Txt size={15} bold>
            {title}
          </Txt>
          {!!clear && <TextButton title={clear} onPress={quantities.clear} />}
        </View>
      )}
      <ColorSizeGrid
        layout={layout}
        texts={quantities}
        decimals={decimals}
        write={quantities.set}
        fill={cellByCell ? undefined : quantities.setAll}
      />
    </View>
  )
})

const styles = StyleSheet.create({
  head: {height: 44, flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', marginRight: -12},
})
