import type {LucideIcon} from 'lucide-react-native'
import {observer} from 'mobx-react-lite'
import {ifSure} from '@/component/dialogs/busy'
import {BillListItemView, type BillRowConfig} from '@/component/lists/bill-list-item-view'
import {linesOf} from '@/component/lists/bill-list-item-view/rowConfig'
import {type BillState, faded, isVoided, markOf, voidedMark} from '@/component/lists/bill-list-item-view/state'
import type {PagedStore} from '@/component/lists/paged-store'
import type {ListAt, RowOf} from '@/component/screens/list-screen'
import type {ScreenNames} from '@/component/screens/screen'
import type {BillListStore} from './billListStore'

export type BillStoreLike = PagedStore<any, any> & Partial<Pick<BillListStore<any>, 'mayInvalidate' | 'invalidateBill'>>

type MenuItem = {title: string; icon?: LucideIcon; onPress: () => unknown}

export type BillCardTable<S> = {
  /** The lines of a bill's card. */
  card: (bill: RowOf<S>, at: ListAt<S>) => BillRowConfig<RowOf<S>>[]
  /** What a tap opens, with the bill's `id` as text and a `completionHandler` that loads the list anew in its place. */
  screen?: (bill: RowOf<S>, at: ListAt<S>) => keyof ScreenNames | undefined
  /** What is told beside them, or in their place. */
  params?: (bill: RowOf<S>, at: ListAt<S>) => object
  /** In the card's corner; as a rule only a voided bill says so. */
  state?: (bill: RowOf<S>, at: ListAt<S>) => BillState | undefined
  /** Without the small mark at the cards' left edge. */
  hideLine?: boolean
  /** A voided one is paler than the others. */
  fadesVoided?: boolean
  /** What else can be done, behind three dots in the card's foot (a line of type "bottom"). Not asked of voided ones. */
  menu?: (bill: RowOf<S>, at: ListAt<S>) => (MenuItem | false | undefined)[]
  /** What tells a bill from others where it has no number: the question before it is voided names it so. */
  nameOf?: (bill: RowOf<S>, at: ListAt<S>) => string
  /** Asked before a bill is voided. */
  question?: string | ((bill: RowOf<S>, at: ListAt<S>) => string)
  /** Said when it is. */
  invalidated?: string
  /** What a voided bill changes beside its list. */
  afterInvalid?: (bill: RowOf<S>, at: ListAt<S>) => unknown
}

type Props<S> = {table: BillCardTable<S>; bill: RowOf<S>; at: ListAt<S>}

export const BillCard = observer(<S extends BillStoreLike>({table, bill, at}: Props<S>) => {
  const {store, navigation} = at
  const {params, state = voidedMark} = table
  const screen = table.screen?.(bill, at)
  const open = () =>
    screen && navigation.push(screen, {id: String(bill.id), completionHandler: at.refresh, ...params?.(bill, at)})
  const items = (isVoided(bill) ? [] : (table.menu?.(bill, at) ?? [])).filter(item => !!item)
  return (
    <BillListItemView
      data={bill}
      rowConfigs={table.card(bill, at)}
      billStateInfo={markOf(state(bill, at))}
      hideLine={table.hideLine}
      contianerStyle={table.fadesVoided && isVoided(bill) ? faded : undefined}
      swipeItems={
        store.mayInvalidate?.(bill)
          ? [{text: '作废', type: 'delete', onPress: () => invalidate({table, bill, at})}]
          : []
      }
      opers={{
        title: items.length ? nameOf({table, bill, at}) : undefined,
        items: items.map(({title, icon}) => ({title, icon, key: title})),
        handler: chosen => items.find(({title}) => title === chosen)?.onPress(),
      }}
      onItemClick={screen && open}
    />
  )
})

/**
 * By what the user knows it: its number, else the first thing that its card says. Where the card has several numbers, those
 * of what the bill belongs to stand first.
 */
function nameOf<S extends BillStoreLike>({table, bill, at}: Props<S>) {
  if (table.nameOf) return table.nameOf(bill, at)
  const lines = linesOf(table.card(bill, at), bill).filter(({row}) => row.key)
  const line = lines.findLast(({row}) => row.type === 'billno') ?? lines[0]
  return line?.entries[0]?.value
}

function invalidate<S extends BillStoreLike>({table, bill, at}: Props<S>) {
  const {question = '确认作废吗?', invalidated: success} = table
  const about = nameOf({table, bill, at})
  async function work(sure: string) {
    await at.store.invalidateBill?.(bill, sure)
    table.afterInvalid?.(bill, at)
  }
  return ifSure(typeof question === 'function' ? question(bill, at) : question, work, {success, about})
}
