import {permissionMap} from '@/core/permissionMap'
import {planState} from '../../kinds/produce/planState'
import {reprice} from '../../ledger/wages'
import {noRows, type Operations} from '../../request/operation'
import type {Books} from '../../store/books'
import {pictured, telling} from '../../store/captions'
import {anyOf, type Row, sql} from '../../store/db'
import {fromInt, toInt} from '../../store/num'
import {Refusal} from '../../store/refusal'
import {idFrom, type Sent} from '../../store/sent'
import {today} from '../../time'
import {list} from '../common'
import {linesByBill} from '../process/facts'

const {matProcessPrice} = permissionMap.workbench.fin

type Line = {processId: number; startDate?: string | null; price: number}
type Present<T> = T & {laterPrice?: number; laterDate?: string}

const inOrder = <T extends {startDate?: string | null}>(lines: T[]) =>
  lines.toSorted((a, b) => ((a.startDate ?? '') < (b.startDate ?? '') ? -1 : 1))

/** What each process pays today, and what from some later day on. */
function presentPrices<T extends Line>(lines: T[]): Present<T>[] {
  return [...Map.groupBy(lines, line => line.processId).values()].map(ofProcess => {
    const byDay = inOrder(ofProcess)
    const held = byDay.findLast(line => (line.startDate ?? '') <= today())
    const next = byDay.find(line => (line.startDate ?? '') > today())
    const shown = held ?? {...(next as T), price: 0}
    return {...shown, ...(next && {laterPrice: next.price, laterDate: next.startDate ?? ''})}
  })
}

/** The sets with the names and pictures of their styles, and what each process pays. */
function addStyles<R extends Row>(sets: R[], books: Books) {
  const styles = books.referred('style', sets, 'matProductId')
  const lines = linesByBill(books, 'piecePrice', sets)
  const processes = books.db.all<{billId: number; processId: number}>(
    sql`select billId, processId from style_processes where billId ${anyOf(styles.keys())} order by id`,
  )
  return telling(sets, set => {
    const {code, name, imgIds} = styles.get(set.matProductId) ?? {}
    const flow = processes.flatMap(line => (line.billId === set.matProductId ? line.processId : []))
    const placeOf = ({processId}: Line) => flow.indexOf(processId)
    const details = presentPrices(lines.get(set.id) ?? [])
      .filter(({price, laterPrice}) => price || laterPrice)
      .sort((a, b) => placeOf(a) - placeOf(b))
      .map(line => ({...line, processName: line.qzCaption?.processId ?? ''}))
    const style = {matProductCode: code ?? '', matProductName: name}
    return {...style, details, ...pictured(set, 'matProductImgs', imgIds, books.who)}
  })
}

/**
 * Older versions of the app send the prices of all processes: those that are as they were shown nobody has typed, and one
 * that is missing was taken away. Without any change all are meant, from another day on.
 */
function typedPrices(sent: Sent, books: Books, setId = 0) {
  const lines = sent.list('details').map(({fields: {processId, price}}) => ({processId, price}))
  if (!setId || !sent.has('seen') || sent.is('onlyTyped')) return lines
  const shown = new Map(
    presentPrices(books.lines('piecePrice', 'details', setId)).map(({processId, price}) => [processId, price]),
  )
  const sentFor = new Map(lines.map(line => [idFrom(line.processId), line]))
  const changed = lines.filter(({processId, price}) => toInt(price, 4, '价格') !== (shown.get(idFrom(processId)) ?? 0))
  const gone = [...shown].flatMap(([processId, price]) =>
    price && !sentFor.has(processId) ? [{processId, price: '0'}] : [],
  )
  return changed.length + gone.length ? [...changed, ...gone] : lines
}

/**
 * The processes that are named get another price, for work from some day on; what is to hold after today stays. What held
 * before that day needs no price of its own: it would hold against those that are set since. But who says for a later day
 * what holds today has decided it, unless he takes back what he had said of that day. The first prices of a style pay for all
 * that was done so far.
 */
function setPrices(sent: Sent, books: Books) {
  const {matProductId} = sent.fields
  const [old] = books.where('piecePrice', {matProductId: sent.id('matProductId'), flag: 1})
  // 0 where there were none.
  if (sent.has('seen') && sent.id('seen') !== (old?.id ?? 0))
    throw new Refusal('刚刚有人修改了这个款式的工价，请重新打开后再修改', 'stale')
  const named = typedPrices(sent, books, old?.id)
  if (!named.length) throw new Refusal('请输入工价')
  if (!old) return books.save('piecePrice', {mainBean: {matProductId}, details: named})
  if (!sent.has('salaryRerunStartDate')) throw new Refusal('请选择开始按新工价计价的时间')
  books.setFlag('piecePrice', old.id, 0)
  const from = sent.text('salaryRerunStartDate').slice(0, 10)
  const changed = new Set(named.map(line => idFrom(line.processId)))
  const isReplaced = (startDate: string) => startDate === from || (startDate > from && startDate <= today())
  const lines = books.lines('piecePrice', 'details', old.id)
  const others = lines.filter(({processId, startDate}) => !changed.has(processId) || !isReplaced(startDate ?? ''))
  const before = inOrder(others.filter(({startDate}) => (startDate ?? '') < from))
  const isTakenBack = (line: (typeof named)[number]) => {
    const [processId, price] = [idFrom(line.processId), toInt(line.price, 4, '价格')]
    const ofThatDay = lines.find(line => line.processId === processId && line.startDate === from)
    const isAsBefore = price === (before.findLast(line => line.processId === processId)?.price ?? 0)
    return isAsBefore && (from <= today() || (!!ofThatDay && ofThatDay.price !== price))
  }
  const details = [
    ...others.map(({processId, startDate, price}) => ({processId, startDate, price: fromInt(price, 4)})),
    ...named.filter(line => !isTakenBack(line)).map(line => ({...line, startDate: from})),
  ]
  const saved = books.save('piecePrice', {mainBean: {matProductId, salaryRerunStartDate: from}, details})
  const takenBack = named.filter(isTakenBack).map(({processId}) => idFrom(processId))
  reprice(books.db, old.matProductId, takenBack, from)
  return saved
}

/** Processes that the style has lost, and for which workers are paid: they have done them, running plans have them, or old prices. */
const lostProcesses = ({db}: Books, styleId: number, setId = 0) =>
  db.all(sql`select id processId, name processName from process
    where id in (select processId from piecePrice_details where billId = ${setId} and price > 0
      union select processId from producePlan_processes line join producePlan plan on plan.id = line.billId
        where productId = ${styleId} and plan.flag = ${planState.producing}
      union select processId from wageLine where productId = ${styleId} and flag > 0)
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
      return {...mainBean, details: presentPrices(details), lost}
    },
  },
  'qz-fact-erp-fin-mat-process-price-set': {right: matProcessPrice.add, run: setPrices},
} satisfies Operations
