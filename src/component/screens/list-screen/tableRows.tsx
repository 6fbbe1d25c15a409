import {observer} from 'mobx-react-lite'
import {type ComponentProps, useMemo} from 'react'
import {r} from '@/component/basics/theme'
import {DataTableView} from '@/component/quantities/data-table-view'
import type {ListAt, ListStore, ListTable, RowOf} from './body'

type Props<S> = Partial<ComponentProps<typeof DataTableView>> & {table: ListTable<S>; at: ListAt<S>}

/** A list's rows as a table over the whole width of the screen. */
export const TableRows = observer(
  <S extends ListStore>({table: {columns, onRow, opensRows}, at, ...paging}: Props<S>) => {
    const rows: RowOf<S>[] = at.store.source
    const opens = opensRows?.(at)
    const [first, ...others] = columns?.(at) ?? []
    // It begins where the screen's headings do.
    const start = useMemo(() => first && {marginLeft: r(12), ...first}, [first])
    return (
      <DataTableView
        {...paging}
        item={{header: start ? [start, ...others] : [], addtionValue: rows}}
        rowStyle={rowStyle}
        containerStyle={{padding: 0}}
        containerWidthMinus={-26}
        showArrow={opens}
        selectRowHandler={onRow && opens !== false ? place => onRow(rows[place] as RowOf<S>, at) : undefined}
      />
    )
  },
)

const rowStyle = {height: 50}
