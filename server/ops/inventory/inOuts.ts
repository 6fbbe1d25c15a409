import {permissionMap} from '@/core/permissionMap'
import {totalText} from '../../figures/billTotals'
import {addGoodsFacts} from '../../figures/goodsFacts'
import {into, isOut, out} from '../../kinds/inventory/invInOut'
import type {Who} from '../../people/sessions'
import type {Operations} from '../../request/operation'
import type {Books} from '../../store/books'
import {telling} from '../../store/captions'
import {anyOf, type Row, sql} from '../../store/db'
import {Sent} from '../../store/sent'
import {addMaker, getFull, invalidate, list, save} from '../common'
import {linesOfGoods} from '../process/facts'

const {invInOut} = permissionMap.workbench.inv
const rightsFor = (header: {inOutType?: number}) => invInOut[isOut(header) ? 'out' : 'in']

/** The cards of the list show pictures of the goods. */
function addLines<R extends Row>(bills: R[], books: Books) {
  const lines = linesOfGoods(books, 'invInOut', bills, addGoodsFacts)
  return telling(addMaker('staffId')(bills), ({id}) => {
    const details = lines.get(id) ?? []
    return {details, totalText: totalText(details.map(({matUnitName: unit, num}) => ({unit, num})))}
  })
}

/** Whoever stocks in reads nothing of what goes out, and the other way round. */
const readable = (who: Who) => [into, out].filter(inOutType => who.may(rightsFor({inOutType})))

const one = getFull('invInOut', {
  right: (sent, books) => (sent.id('id') ? rightsFor(books.find('invInOut', sent.id('id'))) : invInOut),
  more: ({mainBean, details}, books) => ({
    mainBean: addMaker('staffId')([mainBean])[0],
    details: addGoodsFacts(details, mainBean.matType, books),
  }),
})

export const inOutOperations = {
  // All of these bills are entered directly: the source that the screen names is always the same.
  'qz-fact-erp-inv-in-out-adjust-findBill': list('invInOut', {
    right: invInOut,
    where: (_sent, {who}) => [sql`inOutType ${anyOf(readable(who))}`],
    also: ['srcType'],
    more: addLines,
  }),
  /** The screen reads captions without asking for them. */
  'qz-fact-erp-inv-in-out-adjust-getFull': {
    ...one,
    run: (sent: Sent, books: Books) => one.run(new Sent({...sent.fields, wrapper: true}), books),
  } satisfies typeof one,
  'qz-fact-erp-inv-in-out-adjust-saveFull': save('invInOut', {
    add: header => rightsFor({inOutType: header.int('inOutType')}).add,
    update: bill => rightsFor(bill).add,
  }),
  'qz-fact-erp-inv-in-out-adjust-deleteBill': invalidate('invInOut', bill => rightsFor(bill).invaild),
} satisfies Operations
