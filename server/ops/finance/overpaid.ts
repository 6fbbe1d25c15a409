import {invoiceOf} from '../../ledger/settlement'
import type {Books} from '../../store/books'
import {inYuan} from '../../store/num'
import {Question} from '../../store/refusal'
import {readerOf} from './traders'

/** By how much more was paid and given up than a bill comes to. */
function overpaid({db}: Books, id: number) {
  const {traded = 0, rest = 0} = invoiceOf(db, id) ?? {}
  return Math.max(traded < 0 ? rest : -rest, 0)
}

/**
 * A price is put right, or a piece will never come: where a bill then comes to less than was paid, its editor is asked
 * once, and the rest is owed back.
 */
export function unlessOverpaid<T>(id: number, books: Books, save: () => T): T {
  if (!id || !books.sure || books.sure.includes(id)) return save()
  const before = overpaid(books, id)
  const answer = save()
  const over = overpaid(books, id)
  if (over <= before) return answer
  const {billNo} = books.bill(id)
  const {owner = 0} = invoiceOf(books.db, id) ?? {}
  // Who may not see accounts could work out a price from it.
  const sum = books.who.may(readerOf(owner, books)) ? inYuan(over) : ''
  throw new Question(`${billNo} 已结算的金额比修改后的多${sum}，多出的将记为应退，以后可以抵扣或退回`, {
    ids: [id],
    first: {id, billNo, type: 'overpaid'},
  })
}
