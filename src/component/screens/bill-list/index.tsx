import {ifSure} from '@/component/dialogs/busy'
import {BillListItemView, type BillRowConfig} from '@/component/lists/bill-list-item-view'
import {voidedMark} from '@/component/lists/bill-list-item-view/rowConfig'
import {type ListAt, type ListScreenTable, listScreen, type RowOf} from '@/component/screens/list-screen'
import type {ScreenNames} from '@/component/screens/screen'
import type {BillListStore} from './billListStore'

export {BillListStore, type BillRow} from './billListStore'

export type BillListTable<S> = Omit<ListScreenTable<S>, 'row'> & {
  /** The lines of a bill's card. */
  card: (at: ListAt<S>) => BillRowConfig[]
  /** What a tap opens, with the bill's `id` as text. */
  screen: (at: ListAt<S>) => keyof ScreenNames
  /** What is told beside it. */
  params?: (bill: RowOf<S>, at: ListAt<S>) => object
  /** In the card's corner; as a rule only a voided bill says so. */
  state?: (bill: RowOf<S>) => string | undefined
  /** Asked before a bill is voided. */
  question?: string
  /** Said when it is. */
  invalidated?: string
}

/** A list of bills as cards: a tap opens one, pushed aside it can be voided. */
export function billListScreen<S extends BillListStore<any>>(
  Store: new (...args: any[]) => S,
  {card, screen, params, question = '确认作废吗?', invalidated, state = voidedMark, ...list}: BillListTable<S>,
) {
  return listScreen<S>(Store, {
    ...list,
    row(bill, at) {
      const {store, navigation} = at
      const text = state(bill)
      const invalidate = () => ifSure(question, () => store.invalidateBill(bill), {success: invalidated})
      return (
        <BillListItemView
          data={bill}
          rowConfigs={card(at)}
          billStateInfo={text ? {text} : undefined}
          swipeItems={store.canInvalid && bill.flag !== -1 ? [{text: '作废', type: 'delete', onPress: invalidate}] : []}
          onItemClick={() => navigation.push(screen(at), {id: String(bill.id), ...params?.(bill, at)})}
        />
      )
    },
  })
}
