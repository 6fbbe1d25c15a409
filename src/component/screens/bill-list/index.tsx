import {
  type ListAt,
  type ListScreenTable,
  type ListTable,
  listScreen,
  listView,
  type RowOf,
  type StoreClass,
} from '@/component/screens/list-screen'
import {BillCard, type BillCardTable, type BillStoreLike} from './card'

export {BillListStore, type BillRow, type Seen} from './billListStore'
export type {BillCardTable} from './card'

export type BillListTable<S> = Omit<ListTable<S>, 'row'> & BillCardTable<S>

/**
 * A list of bills as cards: a tap opens one, pushed aside it can be voided. The store is a `BillListStore`, or a
 * `PagedStore` where nothing can be voided.
 */
export const billListScreen = <S extends BillStoreLike>(
  Store: StoreClass<S>,
  table: BillListTable<S> & Omit<ListScreenTable<S>, 'row'>,
) => listScreen<S>(Store, {...table, row: asCard(table)})

/** The same as a part of another screen, whose own head may scroll along as its `header`. */
export const billListView = <S extends BillStoreLike, More = object>(Store: StoreClass<S>, table: BillListTable<S>) =>
  listView<S, More>(Store, {...table, row: asCard(table)})

const asCard =
  <S extends BillStoreLike>(table: BillCardTable<S>) =>
  (bill: RowOf<S>, at: ListAt<S>) => <BillCard table={table} bill={bill} at={at} />
