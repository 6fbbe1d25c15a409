/*
 * Lays out, stores and reads back the bills that adjust stock. A new sheet starts in prepare,
 * which turns the chosen goods into one line for each SKU; the filled sheet then goes through the
 * shared save. Both prepare and getFull pass their lines through addGoodsFacts and show '0' for a
 * missing batch number, so a fresh sheet and a stored one read alike.
 */
import {permissionMap} from '@/core/permissionMap'
import {addGoodsFacts} from '../../figures/goodsFacts'
import {garments, goodsTypes} from '../../kinds/inventory/goods'
import type {Operations} from '../../request/operation'
import type {Books} from '../../store/books'
import {telling} from '../../store/captions'
import {anyOf, type Row, sql} from '../../store/db'
import {idsIn} from '../../store/fields'
import {Refusal} from '../../store/refusal'
import type {Sent} from '../../store/sent'
import {addMaker, getFull, invalidate, list, save} from '../common'

const {invAdjust} = permissionMap.workbench.inv

/** What a style no longer comes in stands last. */
const placeIn = (ids: number[], id: number) => (ids.includes(id) ? ids.indexOf(id) : ids.length)

/** Every SKU of what was chosen, in that order; garments by their colours and sizes. */
function prepare(sent: Sent, books: Books) {
  const [matIds, matType] = [sent.ids('matIds'), sent.int('matType')]
  if (!Object.hasOwn(goodsTypes, matType)) throw new Refusal('请选择货品')
  const skus = books.db.all(sql`select id skuId, matId, spec1 spec1Id, spec2 spec2Id from sku
    where matId ${anyOf(matIds)} order by id`)
  const styles = matType === garments ? books.referred('style', skus, 'matId') : undefined
  const placeOf = ({matId, spec1Id, spec2Id}: Row) => {
    const {spec1Ids, spec2Ids} = styles?.get(matId) ?? {}
    return [matIds.indexOf(matId), placeIn(idsIn(spec1Ids), spec1Id), placeIn(idsIn(spec2Ids), spec2Id)]
  }
  const placed = skus.map(sku => ({sku, place: placeOf(sku)}))
  // Places are compared part by part, and the first difference decides: [0, 1, 2] against [0, 2,
  // 0] gives -1, whatever the sizes say. Where the places are equal the stable sort keeps the
  // order of ids from the query.
  placed.sort((a, b) => a.place.map((at, i) => at - (b.place[i] ?? 0)).find(Boolean) ?? 0)
  const details: Row[] = placed.map(({sku}) => ({...sku, batchNo: '0'}))
  addGoodsFacts(details, matType, books)
  // The query doesn't check that the chosen ids are of matType; a SKU that got no name from
  // addGoodsFacts is dropped here.
  return {details: details.filter(line => line.matName)}
}

export const adjustmentOperations = {
  'qz-fact-erp-inv-adjust-prepareFormData': {right: invAdjust, run: prepare},
  'qz-fact-erp-inv-adjust-findBill': list('invAdjust', {right: invAdjust, more: addMaker('staffId')}),
  'qz-fact-erp-inv-adjust-getFull': getFull('invAdjust', {
    right: invAdjust,
    more: ({mainBean, details}, books) => ({
      mainBean: addMaker('staffId')([mainBean])[0],
      details: telling(addGoodsFacts(details, mainBean.matType, books), ({batchNo}) => ({batchNo: batchNo ?? '0'})),
    }),
  }),
  'qz-fact-erp-inv-adjust-saveFull': save('invAdjust', {add: invAdjust.add}),
  'qz-fact-erp-inv-adjust-deleteBill': invalidate('invAdjust', invAdjust.invaild),
} satisfies Operations
