import {View} from 'react-native'
import type Animated from 'react-native-reanimated'
import type {AnimatedRef} from 'react-native-reanimated'
import Sortable from 'react-native-sortables'
import type {Tile} from './index'

export type Scroller = AnimatedRef<Animated.ScrollView>

type Props = {
  tiles: Tile[]
  gap: number
  onSort: (keys: Tile['key'][]) => void
  scroller?: Scroller
  renderTile: (tile: Tile) => React.ReactNode
}

/** Tiles that are put in order by holding and dragging them. */
export const SortableTiles = ({tiles, gap, onSort, scroller, renderTile}: Props) => (
  <View testID="sortableTiles" style={{paddingBottom: gap}}>
    <Sortable.Grid
      columns={4}
      columnGap={gap}
      rowGap={gap}
      overDrag="none"
      scrollableRef={scroller}
      data={tiles}
      keyExtractor={({key}) => String(key)}
      onDragEnd={({data}) => onSort(data.map(({key}) => key))}
      renderItem={({item}) => <View>{renderTile(item)}</View>}
    />
  </View>
)
