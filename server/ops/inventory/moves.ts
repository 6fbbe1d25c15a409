import {permissionMap} from '@/core/permissionMap'
import {addTotals, type Totalled} from '../../figures/billTotals'
import {addGoodsFacts, addUnitNames, type GoodsFacts} from '../../figures/goodsFacts'
import {toShop} from '../../kinds/inventory/invMove'
import type {Operations} from '../../request/operation'
import type {Books} from '../../store/books'
import type {Row} from '../../store/db'
import {Sent} from '../../store/sent'
import {type FullOf, getFull, invalidate, type ListOf, list, save} from '../common'
import {shopFor} from '../mine/shopLink'
import {linesByBill} from '../process/facts'

const {moveout} = permissionMap.workbench.inv

/** Screens read the shop's name from a text of its own. */
type Move = {extProps: string}
function addShop(bills: Row[]) {
  for (const bill of bills) bill.extProps = JSON.stringify({remoteInvName: bill.remoteInvName ?? ''})
}

function addFacts(bills: Row[], books: Books) {
  addShop(bills)
  const linesOf = linesByBill(books, 'invMove', bills)
  for (const [matType, alike] of Map.groupBy(bills, bill => bill.matType)) {
    const lines = alike.flatMap(({id: billId}) => (linesOf.get(billId) ?? []).map((line): Row => ({...line, billId})))
    addUnitNames(lines, matType, books)
    addTotals(
      alike,
      lines.map(({billId, unitName: unit, num}) => ({billId, unit, num})),
    )
  }
}

/** The names of measures are plain texts here. */
function nameGoods({mainBean, details}: Row & {mainBean: Row}, books: Books) {
  addShop([mainBean])
  addGoodsFacts(details, mainBean.matType, books)
  for (const line of details) {
    const {matId, matCode, matName, qzCaption} = line
    line.matProductId = matId
    Object.assign(qzCaption, {matCode, matName})
    if (typeof qzCaption.spec1Id !== 'object') continue
    const {name, colorNumHex} = qzCaption.spec1Id
    Object.assign(qzCaption, {spec1Id: name, fabricColorNumHex: colorNumHex})
  }
}

const saving = save('invMove', {add: moveout.add})

export const moveOperations = {
  'qz-fact-erp-inv-move-out-list': list('invMove', {right: moveout, more: addFacts}) as ListOf<
    'invMove',
    Move & Totalled
  >,
  'qz-fact-erp-inv-move-out-getFull': getFull('invMove', {right: moveout, more: nameGoods}) as unknown as FullOf<
    'invMove',
    Move,
    {matProductId: number} & GoodsFacts
  >,
  'qz-fact-erp-inv-move-out-saveFull': {
    ...saving,
    /** Whatever takes the goods in is sent under both names. */
    run(sent, books) {
      const {remoteInvId, remoteInvName: _, targetInvId, ...header} = sent.part('mainBean').fields
      const target = Number(header.moveType) === toShop ? shopFor(books, String(remoteInvId)) : {targetInvId}
      return saving.run(new Sent({...sent.fields, mainBean: {...header, ...target}}), books)
    },
  },
  'qz-fact-erp-inv-move-out-delete': invalidate('invMove', moveout.invaild),
} satisfies Operations
