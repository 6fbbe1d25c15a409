import type {ReactNode} from 'react'
import {View} from 'react-native'

export type CellsProps = {
  columns: number
  gap: number
  /** `isLast`: it stays behind all others. */
  cells: {key: string; content: ReactNode; isLast?: boolean}[]
  onMove: (from: number, to: number) => void
}

/** One picture has no order: to make it movable would take a slow phone half a second. */
export const StillCells = ({columns, gap, cells}: CellsProps) => (
  <View style={{flexDirection: 'row', flexWrap: 'wrap', rowGap: gap, marginHorizontal: -gap / 2}}>
    {cells.map(({key, content}) => (
      <View key={key} style={{width: `${100 / columns}%`, paddingHorizontal: gap / 2}}>
        {content}
      </View>
    ))}
  </View>
)
