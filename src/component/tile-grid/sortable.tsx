import {View} from 'react-native'
import Sortable from 'react-native-sortables'
import type {Tile} from './index'

type Props = {
  tiles: Tile[]
  gap: number
  onSort: (keys: Tile['key'][]) => void
  renderTile: (tile: Tile) => React.ReactNode
}

/** Tiles that are put in order by holding and dragging them. */
export const SortableTiles = ({tiles, gap, onSort, renderTile}: Props) => (
  <View style={{paddingBottom: gap}}>
    <Sortable.Grid
      columns={4}
      columnGap={gap}
      rowGap={gap}
      overDrag="none"
      data={tiles}
      keyExtractor={({key}) => String(key)}
      onDragEnd={({data}) => onSort(data.map(({key}) => key))}
      renderItem={({item}) => <View>{renderTile(item)}</View>}
    />
  </View>
)
