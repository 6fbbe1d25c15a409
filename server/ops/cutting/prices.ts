import {permissionMap} from '@/core/permissionMap'
import {planState} from '../../kinds/produce/planState'
import {noRows, type Operations} from '../../request/operation'
import type {Books} from '../../store/books'
import {addPictures} from '../../store/captions'
import {type Row, sql} from '../../store/db'
import type {RecordOf} from '../../store/kind'
import {fromInt} from '../../store/num'
import {Refusal} from '../../store/refusal'
import type {Sent} from '../../store/sent'
import {list} from '../common'
import {linesByBill} from '../process/facts'

const {matProcessPrice} = permissionMap.workbench.fin

/** The sets with the names and pictures of their styles, and what each process pays. */
function addStyles(sets: Row[], books: Books) {
  const styles = books.referred('style', sets, 'matProductId')
  const lines = linesByBill(books, 'piecePrice', sets)
  for (const set of sets) {
    const {code, name, imgIds} = styles.get(set.matProductId) ?? {}
    set.details = (lines.get(set.id) ?? []).map(line => ({...line, processName: line.qzCaption.processId}))
    Object.assign(set, {matProductCode: code ?? '', matProductName: name, matProductImgs: imgIds ?? ''})
    if (imgIds) addPictures(set, 'matProductImgs', books.who)
  }
}

/** The new set takes the place of the old, for work from some day on; the first prices all that was done so far. */
function setPrices(sent: Sent, books: Books) {
  const {matProductId, salaryRerunStartDate} = sent.fields
  const [old] = books.where('piecePrice', {matProductId: sent.id('matProductId'), flag: 1})
  // 0 where there were none.
  if (sent.has('seen') && sent.id('seen') !== (old?.id ?? 0))
    throw new Refusal('刚刚有人修改了这个款式的工价，请重新打开后再修改', 'stale')
  if (old && !sent.has('salaryRerunStartDate')) throw new Refusal('请选择开始按新工价计价的时间')
  if (old) books.setFlag('piecePrice', old.id, 0)
  const mainBean = {matProductId, ...(old && {salaryRerunStartDate})}
  const lines = sent.list('details')
  const named = lines.map(line => line.id('processId'))
  const unnamed = old ? pricesLost(books, old).filter(({processId}) => !named.includes(processId)) : []
  const priced = lines.filter(line => Number(line.text('price')) !== 0).map(line => line.fields)
  return books.save('piecePrice', {mainBean, details: [...priced, ...unnamed]})
}

/** Of processes that the style no longer has: only who names them changes these. */
function pricesLost(books: Books, {id, matProductId}: RecordOf<'piecePrice'>) {
  const present = new Set(books.lines('style', 'processes', matProductId).map(line => line.processId))
  const lines = books.lines('piecePrice', 'details', id).filter(line => !present.has(line.processId))
  return lines.map(({processId, price}) => ({processId, price: fromInt(price, 4)}))
}

/** Processes that the style has lost, and for which workers are still paid: running plans have them, or old prices. */
const lostProcesses = ({db}: Books, styleId: number, setId = 0) =>
  db.all(sql`select id processId, name processName from process
    where id in (select processId from piecePrice_details where billId = ${setId} and price > 0
      union select processId from producePlan_processes line join producePlan plan on plan.id = line.billId
        where productId = ${styleId} and plan.flag = ${planState.producing})
      and id not in (select processId from style_processes where billId = ${styleId} and processId > 0)
    order by id`)

export const priceOperations = {
  'qz-fact-erp-fin-mat-process-price-findProcessPrice': list('piecePrice', {
    right: matProcessPrice,
    others: noRows,
    where: () => [sql`flag = 1`],
    more: addStyles,
  }),
  'qz-fact-erp-fin-mat-process-price-getByProductId': {
    right: matProcessPrice,
    run(sent, books) {
      const styleId = sent.id('matProductId')
      const [set] = books.where('piecePrice', {matProductId: styleId, flag: 1})
      const lost = lostProcesses(books, styleId, set?.id)
      if (!set) return lost.length ? {details: [], lost} : null
      const {mainBean, details} = books.get('piecePrice', set.id, sent)
      return {...mainBean, details, lost}
    },
  },
  'qz-fact-erp-fin-mat-process-price-set': {right: matProcessPrice.add, run: setPrices},
} satisfies Operations
