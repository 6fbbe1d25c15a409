import {shareBill} from '../../docs/bills'
import type {Material} from '../../fixed/goods'
import {orderTable} from '../../kinds/purchase/goods'
import {finished} from '../../kinds/purchase/order'
import {lastOrderFor} from '../../ledger/purchases'
import type {SignedIn} from '../../request/operation'
import type {Books} from '../../store/books'
import {Refusal} from '../../store/refusal'
import type {Sent} from '../../store/sent'

type Reading = Pick<SignedIn, 'right'>

/** Whoever buys for a plan buys what it lacked when he looked. */
export function refuseBought(sent: Sent, material: Material, planId: number, {db}: Books) {
  if (sent.has('seen') && sent.int('seen') !== lastOrderFor(db, material, planId))
    throw new Refusal('刚刚有人为这张计划采购过，请重新打开后核对数量', 'stale')
}

/** Nothing more is awaited of it, whatever is still open. */
export const finishOrder = (material: Material, {right}: Reading): SignedIn => ({
  right,
  run(sent, books) {
    const {id, flag, receiptFlag} = books.find(orderTable(material), sent.id('id'))
    if (flag < 0 || receiptFlag === finished) throw new Refusal('订货单已终结或已作废，请刷新后再试')
    books.change(orderTable(material), id, {receiptFlag: finished})
  },
})

/** The supplier reads the order on a page that asks for no login. */
export const shareOrder = (material: Material, {right}: Reading): SignedIn => ({
  right,
  run: (sent, books) => ({share: shareBill(books, orderTable(material), sent.id('id')).share}),
})
