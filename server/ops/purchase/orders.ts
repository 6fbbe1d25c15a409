import {shareBill} from '../../docs/bills'
import {materialNeeds} from '../../figures/materialNeeds'
import {boughtKeys, countedBy, proposedToBuy} from '../../figures/proposals'
import type {Material} from '../../fixed/goods'
import {orderTable} from '../../kinds/purchase/goods'
import {finished} from '../../kinds/purchase/order'
import type {SignedIn} from '../../request/operation'
import type {Books} from '../../store/books'
import {refuseLess} from '../../store/proposed'
import {Refusal} from '../../store/refusal'
import {seenRow} from '../../store/save'
import type {Sent} from '../../store/sent'
import {infoOf} from '../../store/tables'

type ForPlan = {planId: number; lines: Sent[]}
type Reading = Pick<SignedIn, 'right'>

/** Whoever buys for a plan buys what it lacked when he looked: others may have ordered, or need less. */
export function refuseBought(sent: Sent, material: Material, {planId, lines}: ForPlan, books: Books) {
  const proposed = () => {
    const needs = materialNeeds(books, material, books.find('producePlan', planId), countedBy(sent))
    return proposedToBuy(books, material, planId, needs)
  }
  const skus = lines.map(line => ({
    matId: line.id(`${material}Id`),
    spec1: line.id(material === 'fabric' ? 'colorId' : 'spec1Id'),
    spec2: line.id('spec2Id'),
  }))
  refuseLess(sent, proposed, boughtKeys(skus), '这张计划的待采数量刚刚有变动，请重新打开后核对数量')
}

/** Nothing more is awaited of it, whatever is still open. */
export const finishOrder = (material: Material, {right}: Reading) =>
  ({
    right,
    run(sent, books) {
      const {id, receiptFlag} = seenRow(books, infoOf(orderTable(material)), sent.id('id'), sent.fields.ver)
      if (receiptFlag === finished) throw new Refusal('订货单已终结', 'closed')
      books.change(orderTable(material), id, {receiptFlag: finished})
    },
  }) satisfies SignedIn

/** The supplier reads the order on a page that asks for no login. */
export const shareOrder = (material: Material, {right}: Reading) =>
  ({
    right,
    run: (sent, books) => ({share: shareBill(books, orderTable(material), sent.id('id')).share}),
  }) satisfies SignedIn
