import {observer} from 'mobx-react-lite'
import {type ComponentProps, useMemo} from 'react'
import {r} from '@/component/basics/theme'
import {type DataTableColumn, DataTableView} from '@/component/quantities/data-table-view'
import type {ListAt, ListStore, ListTable, RowOf} from './body'

type Props<S> = Partial<ComponentProps<typeof DataTableView>> & {table: ListTable<S>; at: ListAt<S>}

/** A list's rows as a table over the whole width of the screen. */
export const TableRows = observer(
  <S extends ListStore>({table: {columns, onRow, opensRows}, at, ...paging}: Props<S>) => {
    const rows: RowOf<S>[] = at.store.source
    const opens = opensRows?.(at)
    const header = columns?.(at)
    const shown = useMemo(() => belowHeading(header), [header])
    return (
      <DataTableView
        {...paging}
        item={{header: shown, addtionValue: rows}}
        rowStyle={rowStyle}
        containerStyle={{padding: 0}}
        containerWidthMinus={-26}
        showArrow={opens}
        selectRowHandler={onRow && opens !== false ? place => onRow(rows[place] as RowOf<S>, at) : undefined}
      />
    )
  },
)

/** The first column begins where the screen's headings do. */
const belowHeading = ([first, ...others]: readonly DataTableColumn[] = []) =>
  first ? [{marginLeft: r(12), ...first}, ...others] : []

const rowStyle = {height: 50}
