import {observer} from 'mobx-react-lite'
import {StyleSheet, View} from 'react-native'
import {TextButton} from '@/component/basics/text-button'
import {Txt} from '@/component/basics/txt'
import {ColorSizeGrid} from '@/component/quantities/size-table-input/colorSizeGrid'
import {layoutOf} from '@/component/quantities/size-table-input/grid'
import type {Quantities} from './quantities'
import {useColumns} from './useColumns'

type Props = {
  quantities: Quantities
  /** Stands above the grid. */
  title?: string
  /** Beside the title: empties all cells. */
  clear?: string
  /** Colours and sizes are plain labels, and no quantity is given to several cells at once. */
  cellByCell?: boolean
}

/** The grid of a store's `Quantities`, as wide as its place. */
export const QuantityGrid = observer(({quantities, title, clear, cellByCell}: Props) => {
  const {style, colors, open, hints, decimals} = quantities
  // Quantities are a little larger than the names.
  const {header, textScale, onLayout} = useColumns(style, quantities.longest * 1.1)
  const grid = {header, values: colors.map(({id, name}) => ({color: id, size: name}))}
  const layout = layoutOf({...grid, enableKeys: open, placeholder: hints}, textScale)
  return (
    <View onLayout={onLayout}>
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
  head: {minHeight: 44, flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', marginRight: -12},
})
