/*
 * Lists, opens, saves and voids the bills with which goods move out. Answers get the shop's name
 * as JSON text in extProps, with totals in the list and goods captions on a full bill. A save
 * first settles who receives the goods and then runs the common save with the changed header.
 */
import {permissionMap} from '@/core/permissionMap'
import {totalText} from '../../figures/billTotals'
import {addGoodsFacts, addUnitNames} from '../../figures/goodsFacts'
import {toShop} from '../../kinds/inventory/invMove'
import type {Operations} from '../../request/operation'
import type {Books} from '../../store/books'
import {telling} from '../../store/captions'
import type {Row} from '../../store/db'
import type {FullAnswered} from '../../store/kind'
import {Sent} from '../../store/sent'
import {getFull, invalidate, list, save} from '../common'
import {shopFor} from '../mine/shopLink'
import {linesOfGoods} from '../process/facts'

const {moveout} = permissionMap.workbench.inv

/** Screens read the shop's name from a text of its own. */
const addShop = <R extends Row>(bills: R[]) =>
  telling(bills, ({remoteInvName = ''}) => ({extProps: JSON.stringify({remoteInvName})}))

/**
 * The lines of all bills are fetched together and found again by bill id.
 */
function addFacts<R extends Row>(bills: R[], books: Books) {
  const lines = linesOfGoods(books, 'invMove', bills, addUnitNames)
  return telling(addShop(bills), ({id}) => ({
    totalText: totalText(lines.get(id)?.map(({unitName: unit, num}) => ({unit, num}))),
  }))
}

/** The names of measures are plain texts here. */
const nameGoods = ({mainBean, details}: FullAnswered<'invMove'>, books: Books) => ({
  mainBean: addShop([mainBean])[0],
  details: telling(addGoodsFacts(details, mainBean.matType, books), ({matId, matCode, matName, qzCaption}: Row) => {
    // Object() turns a missing caption into an empty object, so a line without a colour doesn't
    // throw here. A caption {name: 'Red', colorNumHex: '#f00'} becomes the text 'Red' with the
    // swatch beside it; one without a name stays as it was.
    const {name, colorNumHex} = Object(qzCaption.spec1Id)
    const color = name === undefined ? {} : {spec1Id: name, fabricColorNumHex: colorNumHex}
    return {matProductId: Number(matId), qzCaption: {...qzCaption, matCode, matName, ...color}}
  }),
})

const saving = save('invMove', {add: moveout.add})

export const moveOperations = {
  'qz-fact-erp-inv-move-out-list': list('invMove', {right: moveout, more: addFacts}),
  'qz-fact-erp-inv-move-out-getFull': getFull('invMove', {right: moveout, more: nameGoods}),
  'qz-fact-erp-inv-move-out-saveFull': {
    ...saving,
    /** Whatever takes the goods in is sent under both names. */
    run(sent, books) {
      // Both receiver fields are taken out of the header, so that just the one chosen below goes
      // back in; the shop's name is dropped.
      const {remoteInvId, remoteInvName: _, targetInvId, ...header} = sent.part('mainBean').fields
      const target = Number(header.moveType) === toShop ? shopFor(books, String(remoteInvId)) : {targetInvId}
      return saving.run(new Sent({...sent.fields, mainBean: {...header, ...target}}), books)
    },
  },
  'qz-fact-erp-inv-move-out-delete': invalidate('invMove', moveout.invaild),
} satisfies Operations
