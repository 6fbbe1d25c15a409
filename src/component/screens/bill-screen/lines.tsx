import {observer} from 'mobx-react-lite'
import {memo} from 'react'
import {StyleSheet, View} from 'react-native'
import {Card} from '@/component/basics/card'
import {DashedButton} from '@/component/basics/dashed-button'
import {DividerLineH} from '@/component/basics/divider-line'
import {LongList} from '@/component/basics/long-list'
import {DefaultTheme, r} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {alertConfirm} from '@/component/dialogs/alert'
import {SortableRows} from '@/component/lists/sortable-rows'
import {SwipeRow} from '@/component/lists/swipe-row'
import type {At, Drawn} from '@/component/screens/screen'
import type {BillLine, BillStore} from './billStore'

type LineOf<S> = S extends BillStore<any, infer L> ? L : never

export type LinesTable<S> = {
  title?: string
  /** Brings more lines, which `open` hands to the store; without it the lines are given and stay. */
  add?: {title: string; open: (at: At<S>) => unknown}
  row: (line: LineOf<S>, place: number, at: At<S>) => Drawn
  /** Asked before a line is removed, where it would be a loss: '确认删除吗?'. */
  removal?: (line: LineOf<S>) => string | undefined
  /** Which line that question means. */
  nameOf?: (line: LineOf<S>) => string | undefined
  /** Where the order counts: the lines, which then all have an id, are dragged. Tells a line's name. */
  sortedBy?: (line: LineOf<S>) => string
}

type Props = {table: LinesTable<any>; at: At<BillStore<any, any>>}

/** The lines of a bill in a card: one can be added, pushed aside to delete it, or put in order. */
export const Lines = observer(({table, at}: Props) => {
  const {title, add, sortedBy} = table
  const {lines, setLines, removeLine} = at.store
  return (
    <Card>
      {!!title && (
        <View style={styles.head}>
          <Txt size={15} bold role="heading">
            {title}
          </Txt>
          <Txt size={12} figures color={DefaultTheme.colors.secondaryInfoColor}>
            {lines.length || ''}
          </Txt>
        </View>
      )}
      {sortedBy ? (
        <View style={lines.length > 0 && {paddingTop: title ? 4 : 12}}>
          <SortableRows
            rows={lines.slice()}
            keyOf={line => String((line as {id?: unknown}).id)}
            nameOf={sortedBy}
            renderRow={(line, place) => <LineContent table={table} at={at} line={line} place={place} />}
            onSort={setLines}
            onRemove={removeLine}
          />
        </View>
      ) : (
        <PlainRows table={table} at={at} />
      )}
      {add && <DashedButton hasPlus title={add.title} onPress={() => add.open(at)} />}
    </Card>
  )
})

const PlainRows = observer(({table, at}: Props) => (
  <LongList>
    {at.store.lines.map((line, place) => (
      <LineRow key={keyOf(line)} table={table} at={at} line={line} place={place} />
    ))}
  </LongList>
))

const keys = new WeakMap<BillLine, number>()
let lastKey = 0

/** A line stays the same row when others before it go. */
function keyOf(line: BillLine) {
  const key = keys.get(line) ?? ++lastKey
  keys.set(line, key)
  return key
}

type LineProps = Props & {line: BillLine; place: number}

/** By itself, so that a key that is typed draws one line anew and not the whole bill. */
const LineContent = observer(({table, at, line, place}: LineProps) => table.row(line as never, place, at))

const LineRow = memo(({table, at, line, place}: LineProps) => {
  const {add, removal, nameOf} = table
  const {removeLine} = at.store
  async function remove() {
    const question = removal?.(line as never)
    const about = nameOf?.(line as never)
    if (!question || (await alertConfirm(question, undefined, undefined, {about})))
      removeLine(at.store.lines.indexOf(line))
  }
  return (
    <SwipeRow rightItems={add || removal ? [{text: '删除', type: 'delete', onPress: remove}] : []}>
      {place > 0 && <DividerLineH style={{marginLeft: r(12)}} />}
      <LineContent table={table} at={at} line={line} place={place} />
    </SwipeRow>
  )
})

const styles = StyleSheet.create({
  head: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    paddingHorizontal: r(12),
    paddingTop: 12,
    paddingBottom: 6,
  },
})
