import {permissionMap} from '@/core/permissionMap'
import {addTotals, type Totalled} from '../../figures/billTotals'
import {addGoodsFacts, type GoodsFacts} from '../../figures/goodsFacts'
import {into, isOut, out} from '../../kinds/inventory/invInOut'
import type {Who} from '../../people/sessions'
import type {Operations} from '../../request/operation'
import type {Books} from '../../store/books'
import {anyOf, type Row, sql} from '../../store/db'
import {Sent} from '../../store/sent'
import {addMaker, type FullOf, getFull, invalidate, type ListOf, list, type Maker, save} from '../common'
import {linesByBill} from '../process/facts'

const {invInOut} = permissionMap.workbench.inv
const rightsFor = (header: {inOutType?: number}) => invInOut[isOut(header) ? 'out' : 'in']

type Goods = GoodsFacts & {matId: number}
type Pictured = Maker<'staffId'> & {details: Goods[]}

/** The cards of the list show pictures of the goods. */
function addLines(bills: Row[], books: Books) {
  addMaker('staffId')(bills)
  const lines = linesByBill(books, 'invInOut', bills)
  for (const bill of bills) bill.details = lines.get(bill.id) ?? []
  for (const [matType, alike] of Map.groupBy(bills, bill => bill.matType))
    addGoodsFacts(
      alike.flatMap(bill => bill.details),
      matType,
      books,
    )
  addTotals(
    bills,
    bills.flatMap(({id: billId, details}) => details.map(({matUnitName: unit, num}: Row) => ({billId, unit, num}))),
  )
}

/** Whoever stocks in reads nothing of what goes out, and the other way round. */
const readable = (who: Who) => [into, out].filter(inOutType => who.may(rightsFor({inOutType})))

const one = getFull('invInOut', {
  right: (sent, books) => (sent.id('id') ? rightsFor(books.find('invInOut', sent.id('id'))) : invInOut),
  more({mainBean, details}, books) {
    addMaker('staffId')([mainBean])
    addGoodsFacts(details, mainBean.matType, books)
  },
})

export const inOutOperations = {
  // All of these bills are entered directly: the source that the screen names is always the same.
  'qz-fact-erp-inv-in-out-adjust-findBill': list('invInOut', {
    right: invInOut,
    where: (_sent, {who}) => [sql`inOutType ${anyOf(readable(who))}`],
    also: ['srcType'],
    more: addLines,
  }) as ListOf<'invInOut', Pictured & Totalled>,
  /** The screen reads captions without asking for them. */
  'qz-fact-erp-inv-in-out-adjust-getFull': {
    ...one,
    run: (sent: Sent, books: Books) => one.run(new Sent({...sent.fields, wrapper: true}), books),
  } as unknown as FullOf<'invInOut', Maker<'staffId'>, Goods>,
  'qz-fact-erp-inv-in-out-adjust-saveFull': save('invInOut', {
    add: header => rightsFor({inOutType: header.int('inOutType')}).add,
    update: bill => rightsFor(bill).add,
  }),
  'qz-fact-erp-inv-in-out-adjust-deleteBill': invalidate('invInOut', bill => rightsFor(bill).invaild),
} satisfies Operations
