import Sortable from 'react-native-sortables'
import type {CellsProps} from './stillCells'

/** Cells that are put in order by holding and dragging them. */
export const SortableCells = ({columns, gap, cells, onMove}: CellsProps) => (
  <Sortable.Grid
    customHandle
    columns={columns}
    rowGap={gap}
    columnGap={gap}
    data={cells}
    keyExtractor={({key}) => key}
    onDragEnd={({fromIndex, toIndex}) => fromIndex !== toIndex && onMove(fromIndex, toIndex)}
    renderItem={({item: {content, isLast}}) => (
      <Sortable.Handle mode={isLast ? 'fixed-order' : 'draggable'}>{content}</Sortable.Handle>
    )}
  />
)
