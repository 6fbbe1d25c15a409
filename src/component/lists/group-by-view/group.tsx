import CirclePlus from 'lucide-react-native/icons/circle-plus'
import {observer} from 'mobx-react-lite'
import {Fragment} from 'react'
import {StyleSheet, View} from 'react-native'
import {DividerLineH, thinLine} from '@/component/basics/divider-line'
import {LongList} from '@/component/basics/long-list'
import {Press} from '@/component/basics/press'
import {DefaultTheme, withFixFontSize} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {balanced, linesOf} from '@/component/basics/txt/lines'
import {SwipeRow} from '@/component/lists/swipe-row'
import {textOf} from '@/component/quantities/data-table-view/cells'
import type {TableRow} from '@/component/quantities/data-table-view/column'
import type {TableScale} from '@/component/quantities/data-table-view/fit'
import {RowStrip} from '@/component/quantities/data-table-view/rowStrip'
import {Still} from '@/platform/sideways'
import {type CellHandlers, GroupByViewFabricColor, GroupCell, type RenderCustome} from './cells'
import type {GroupColumn, RowGroup} from './groupByViewStore'
import {type NearScreen, rowsNear} from './near'

const {colors, border} = DefaultTheme

export type RowHandlers = CellHandlers & {
  onSelectRow?: (index: number) => void
  /** Puts a plus beside each group, for a further row of it. */
  onAddBatch?: (index: number) => void
  onDelete?: (index: number) => void
}

/** Of a group, in points. */
const least = 36

export type Look = TableScale & {
  columns: readonly GroupColumn[]
  pageWidth: number
  groupRowMinHeight?: number
  rowHeight: number
  renderCustome?: RenderCustome
  /** Always the newest ones, so that new functions alone draw no row anew. */
  handlers: {current: RowHandlers}
  can: {select: boolean; add: boolean; delete: boolean}
}

type GroupProps = Look & {group: RowGroup}
/** Room before and after the name, in points: it stands beside the rows in sight. Of hundreds the middle is out of it. */
type NamePlace = {above: number; below: number; isStill?: boolean}
type Part = {first?: number; end?: number; name?: NamePlace}

/** Of its rows those from `first` up to `end` are drawn, where these are told. */
export const Group = observer(({group, first = 0, end, name, ...look}: GroupProps & Part) => {
  const {details, places} = group
  const [above, below] = [first, details.length - (end ?? details.length)].map(
    rows => rows * (look.rowHeight + thinLine),
  )
  const Rows = end === undefined ? LongList : View
  return (
    <View style={{flexDirection: 'row'}}>
      <GroupHead {...look} {...name} group={group} />
      <Rows style={{flexGrow: 1}}>
        {!!above && <View style={{height: above}} />}
        {details.slice(first, end).map((row, drawn) => {
          const place = first + drawn
          const index = places[place] ?? 0
          return (
            <Fragment key={row.id ?? `new ${index}`}>
              {place > 0 && <DividerLineH />}
              <GroupRow {...look} row={row} index={index} />
            </Fragment>
          )
        })}
        {!!below && <View style={{height: below}} />}
      </Rows>
    </View>
  )
})

/** In a long table only the groups near the screen are drawn, and the rest is room. */
export const GroupsNear = observer(({near, groups, ...look}: Look & {near: NearScreen; groups: RowGroup[]}) => {
  let top = 0
  const room = {above: 0, below: 0}
  const drawn = groups.flatMap(group => {
    const height = thinLine + heightOf(group, look)
    const at = {top, count: group.details.length, rowHeight: look.rowHeight}
    top += height
    if (top > near.from && at.top < near.to) {
      const free = height - thinLine - nameHeight(group, look)
      const above = Math.min(free, Math.max(0, near.inSight.from - at.top))
      const below = Math.min(free - above, Math.max(0, top - near.inSight.to))
      return [{group, ...rowsNear(at, near), name: {above, below, isStill: true}}]
    }
    room[top > near.from ? 'below' : 'above'] += height
    return []
  })
  return (
    <>
      <View style={{height: room.above}} />
      {drawn.map(({group, ...rows}) => (
        <Fragment key={keyOf(group)}>
          <DividerLineH />
          <Group {...look} group={group} {...rows} />
        </Fragment>
      ))}
      <View style={{height: room.below}} />
    </>
  )
})

export const keyOf = ({key}: RowGroup) => `${typeof key} ${key}`

function nameHeight({key}: RowGroup, {columns, scale, textScale, groupRowMinHeight = least}: Look) {
  const fontSize = withFixFontSize(13) * textScale
  const lines = linesOf(textOf(key), ((columns[0]?.width ?? 0) * scale - 8) / fontSize)
  return Math.max(groupRowMinHeight, lines * Math.round(fontSize * 1.4) + 8)
}

/** As high as its rows, or as the name beside them where that needs more. */
const heightOf = (group: RowGroup, look: Look) =>
  Math.max(group.details.length * (look.rowHeight + thinLine) - thinLine, nameHeight(group, look))

/** The value that the rows have in common. */
const GroupHead = observer((props: GroupProps & Partial<NamePlace>) => {
  const {
    above = 0,
    below = 0,
    isStill,
    group,
    columns,
    scale,
    handlers,
    can,
    groupRowMinHeight = least,
    renderCustome,
  } = props
  const [first] = columns
  const [row] = group.details
  const [index = 0] = group.places
  if (!first || !row) return null
  const width = first.width * scale
  const head = (
    <RowStrip
      onPress={can.select ? () => handlers.current.onSelectRow?.(index) : undefined}
      style={[
        styles.head,
        {width, minHeight: groupRowMinHeight, paddingTop: 4 + above, paddingBottom: 4 + below},
        isStill && styles.inStill,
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
  return isStill ? <Still style={styles.still}>{head}</Still> : head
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
  still: {backgroundColor: colors.primaryBackgroundColor},
  /** As high as the rows beside it. */
  inStill: {flexGrow: 1},
  head: {alignItems: 'center', justifyContent: 'center'},
  headLine: {borderRightWidth: border.borderWidth, borderRightColor: colors.divideLineColor},
  add: {position: 'absolute', right: 2},
  framed: {borderLeftWidth: 1, borderColor: colors.borderColor},
})
