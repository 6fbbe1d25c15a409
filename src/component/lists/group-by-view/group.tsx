import CirclePlus from 'lucide-react-native/icons/circle-plus'
import {observer} from 'mobx-react-lite'
import {Fragment} from 'react'
import {StyleSheet, View} from 'react-native'
import {DividerLineH} from '@/component/basics/divider-line'
import {LongList} from '@/component/basics/long-list'
import {Press} from '@/component/basics/press'
import {DefaultTheme} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {balanced} from '@/component/basics/txt/lines'
import {SwipeRow} from '@/component/lists/swipe-row'
import {textOf} from '@/component/quantities/data-table-view/cells'
import type {TableRow} from '@/component/quantities/data-table-view/column'
import {RowStrip} from '@/component/quantities/data-table-view/rowStrip'
import {type CellHandlers, GroupByViewFabricColor, GroupCell, type RenderCustome} from './cells'
import type {GroupColumn, RowGroup} from './groupByViewStore'

const {colors, border} = DefaultTheme

export type RowHandlers = CellHandlers & {
  onSelectRow?: (index: number) => void
  /** Puts a plus beside each group, for a further row of it. */
  onAddBatch?: (index: number) => void
  onDelete?: (index: number) => void
}

export type Look = {
  columns: readonly GroupColumn[]
  scale: number
  pageWidth: number
  groupRowMinHeight?: number
  rowHeight: number
  renderCustome?: RenderCustome
  /** Always the newest ones, so that new functions alone draw no row anew. */
  handlers: {current: RowHandlers}
  can: {select: boolean; add: boolean; delete: boolean}
}

type GroupProps = Look & {group: RowGroup}

export const Group = observer(({group, ...look}: GroupProps) => (
  <View style={{flexDirection: 'row'}}>
    <GroupHead {...look} group={group} />
    <LongList style={{flexGrow: 1}}>
      {group.details.map((row, place) => {
        const index = group.places[place] ?? 0
        return (
          <Fragment key={row.id ?? `new ${index}`}>
            {place > 0 && <DividerLineH />}
            <GroupRow {...look} row={row} index={index} />
          </Fragment>
        )
      })}
    </LongList>
  </View>
))

/** The value that the rows have in common. */
const GroupHead = observer((props: GroupProps) => {
  const {group, columns, scale, handlers, can, groupRowMinHeight = 36, renderCustome} = props
  const [first] = columns
  const [row] = group.details
  const [index = 0] = group.places
  if (!first || !row) return null
  const width = first.width * scale
  return (
    <RowStrip
      onPress={can.select ? () => handlers.current.onSelectRow?.(index) : undefined}
      style={[
        styles.head,
        {width, minHeight: groupRowMinHeight},
        width > 0 && styles.headLine,
        width > 0 && {paddingLeft: 4, paddingRight: can.add ? 20 : 4},
      ]}
    >
      {width === 0 ? null : first.type === 'custome' ? (
        renderCustome?.(first, group, index)
      ) : first.type === 'fabricColor' ? (
        <GroupByViewFabricColor config={first} data={row} />
      ) : (
        <Txt size={13} style={[balanced, {textAlign: 'center'}]}>
          {textOf(group.key)}
        </Txt>
      )}
      {can.add && (
        <Press
          label={`${textOf(group.key)} 添加`}
          reach={20}
          onPress={() => handlers.current.onAddBatch?.(index)}
          style={styles.add}
        >
          <CirclePlus size={16} color={colors.tertiaryInfoColor} />
        </Press>
      )}
    </RowStrip>
  )
})

type RowProps = Look & {row: TableRow; index: number}

const GroupRow = observer((props: RowProps) => {
  const {row, index, columns, scale, pageWidth, handlers, can, rowHeight, renderCustome} = props
  const shown = columns.slice(1).filter(({width}) => width !== 0)
  const firstWidth = (columns[0]?.width ?? 0) * scale
  const content = (
    <RowStrip
      onPress={can.select ? () => handlers.current.onSelectRow?.(index) : undefined}
      // Fills the frame of a table in a card.
      style={{minWidth: pageWidth - firstWidth - 42 * scale, flexDirection: 'row'}}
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
            <GroupCell config={column} data={row} index={index} handlers={handlers} renderCustome={renderCustome} />
          </View>
        )
      })}
    </RowStrip>
  )
  if (!can.delete) return content
  return <SwipeRow rightItems={[{text: '删除', onPress: () => handlers.current.onDelete?.(index)}]}>{content}</SwipeRow>
})

const styles = StyleSheet.create({
  head: {alignItems: 'center', justifyContent: 'center', paddingVertical: 4},
  headLine: {borderRightWidth: border.borderWidth, borderRightColor: colors.divideLineColor},
  add: {position: 'absolute', right: 2},
  framed: {borderLeftWidth: 1, borderColor: colors.borderColor},
})
