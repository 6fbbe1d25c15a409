import CirclePlus from 'lucide-react-native/icons/circle-plus'
import {observer} from 'mobx-react-lite'
import {Fragment} from 'react'
import {StyleSheet, View} from 'react-native'
import {DividerLineH} from '@/component/basics/divider-line'
import {Press} from '@/component/basics/press'
import {DefaultTheme, Screen} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {SwipeRow} from '@/component/lists/swipe-row'
import {textOf} from '@/component/quantities/data-table-view/cells'
import type {TableRow} from '@/component/quantities/data-table-view/column'
import {RowStrip} from '@/component/quantities/data-table-view/rowStrip'
import {type CellHandlers, GroupByViewFabricColor, GroupCell} from './cells'
import type {GroupColumn, RowGroup} from './groupByViewStore'

const {colors, border} = DefaultTheme

export type TableProps = CellHandlers & {
  onSelectRow?: (index: number) => void
  /** Puts a plus beside each group, for a further row of it. */
  onAddBatch?: (index: number) => void
  onDelete?: (index: number) => void
  groupRowMinHeight?: number
  rowHeight?: number
}

type Columns = {columns: GroupColumn[]; scale: number}

type GroupProps = TableProps & Columns & {group: RowGroup}

export const Group = observer(({group, ...table}: GroupProps) => (
  <View style={{flexDirection: 'row'}}>
    <GroupHead {...table} group={group} />
    <View style={{flexGrow: 1}}>
      {group.details.map((row, place) => (
        <Fragment key={row.id ?? `new ${row.index}`}>
          {place > 0 && <DividerLineH />}
          <GroupRow {...table} row={row} />
        </Fragment>
      ))}
    </View>
  </View>
))

/** The value that the rows have in common. */
const GroupHead = observer(({group, columns, scale, onAddBatch, groupRowMinHeight = 36, renderCustome}: GroupProps) => {
  const [first] = columns
  const [row] = group.details
  if (!first || !row) return null
  const width = first.width * scale
  return (
    <View
      style={[
        styles.head,
        {width, minHeight: groupRowMinHeight},
        width > 0 && styles.headLine,
        width > 0 && {paddingLeft: 4, paddingRight: onAddBatch ? 20 : 4},
      ]}
    >
      {first.type === 'custome' ? (
        renderCustome?.(first, group)
      ) : first.type === 'fabricColor' ? (
        <GroupByViewFabricColor config={first} data={row} />
      ) : (
        <Txt size={13}>{textOf(group.key)}</Txt>
      )}
      {onAddBatch && (
        <Press label={`${textOf(group.key)} 添加`} reach={20} onPress={() => onAddBatch(row.index)} style={styles.add}>
          <CirclePlus size={16} color={colors.tertiaryInfoColor} />
        </Press>
      )}
    </View>
  )
})

type RowProps = TableProps & Columns & {row: TableRow}

const GroupRow = observer(({row, columns, scale, onSelectRow, onDelete, rowHeight = 36, ...handlers}: RowProps) => {
  const shown = columns.slice(1).filter(({width}) => width !== 0)
  const firstWidth = (columns[0]?.width ?? 0) * scale
  const content = (
    <RowStrip
      onPress={onSelectRow && (() => onSelectRow(row.index))}
      style={{minWidth: Screen.width - firstWidth - 26 * scale, flexDirection: 'row'}}
    >
      {shown.map((column, place) => {
        const isFramed = column.type === 'input' && place > 0 && !column.valueTextStyle
        return (
          <View
            key={column.key}
            style={[
              {width: column.width * scale, height: rowHeight, justifyContent: 'center'},
              column.type === 'product' && {paddingLeft: 4},
              isFramed && styles.framed,
              isFramed && column !== columns.at(-1) && {borderRightWidth: 1},
            ]}
          >
            <GroupCell {...handlers} config={column} data={row} />
          </View>
        )
      })}
    </RowStrip>
  )
  if (!onDelete) return content
  return <SwipeRow rightItems={[{text: '删除', onPress: () => onDelete(row.index)}]}>{content}</SwipeRow>
})

const styles = StyleSheet.create({
  head: {alignItems: 'center', justifyContent: 'center'},
  headLine: {borderRightWidth: border.borderWidth, borderRightColor: colors.divideLineColor},
  add: {position: 'absolute', right: 2},
  framed: {borderLeftWidth: 1, borderColor: colors.borderColor},
})
