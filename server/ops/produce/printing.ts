/*
 * Prints wash labels and bundle cards for plans, tells how much still lacks a card, and reads a
 * card back when it is scanned. `unprinted` is the common ground: the statistic shows its `rest`,
 * and `printedBefore` measures a print request against it. `printCards` checks the request, splits
 * its lines into ordinary and extra pieces, saves the cards and prints labels from the saved bill.
 * `readCard` starts from a card's short link and answers with what can still be received of it.
 * Stored amounts go through `fromInt` before they are shown or compared with the pieces typed in.
 */
import {cellKey} from '@/core/cell'
import {permissionMap} from '@/core/permissionMap'
import {publishBill} from '../../docs/bills'
import {disCardLabels} from '../../docs/disCards'
import {washLabels} from '../../docs/styleLabels'
import {styleInfo} from '../../figures/styleInfo'
import {offeredBy} from '../../kinds/process/receivedCards'
import {bundleNos, cardWith} from '../../kinds/produce/disCard'
import {cellsOf} from '../../ledger/planProgress'
import {anyFunction, type Operations} from '../../request/operation'
import type {Books} from '../../store/books'
import {namesOf} from '../../store/captions'
import {sql} from '../../store/db'
import {fromInt} from '../../store/num'
import {refuseLessInLines} from '../../store/proposed'
import {Refusal} from '../../store/refusal'
import type {Sent} from '../../store/sent'
import {ofEachCode} from '../common'
import {mostLabels, printLabels} from '../shell/printing'

const {produce} = permissionMap.homePage
const {production} = permissionMap.workbench

/** One is sewn into each garment of a plan, however many it has. */
const mostWashLabels = 20_000

/** What of each colour and size no card was printed for yet. */
function unprinted({db}: Books, planId: number) {
  // Extra cards don't count as printed, since they replace or exceed what the plan orders; `is not
  // 1` also keeps rows where `isExtra` is null. The text built for `cell` must have the same form
  // as `cellKey` gives, or the lookup below finds nothing and the whole order looks unprinted.
  const printed = new Map(
    db
      .all(sql`select spec1Id || '_' || spec2Id cell, sum(num) num from disCard_cards
        join disCard on disCard.id = billId where producePlanId = ${planId} and flag > 0 and isExtra is not 1 group by 1`)
      .map(({cell, num}) => [cell, num as number]),
  )
  // With 100 ordered and 30 on cards, 70 are left. Where the order has shrunk below what was
  // printed, `rest` stays at 0 instead of going negative.
  return cellsOf(db, planId).map(cell => ({
    ...cell,
    rest: Math.max(cell.ordered - (printed.get(cellKey(cell.spec1Id, cell.spec2Id)) ?? 0), 0),
  }))
}

/**
 * How many pieces of each line have a card already. Two phones may propose the same ones: more than what is left is only
 * printed for who has said that he wants it, as where a card was lost.
 */
function printedBefore(sent: Sent, nums: number[], books: Books) {
  const left = unprinted(books, sent.id('producePlanId'))
  const cellOf = (line: Sent) =>
    left.find(cell => cell.spec1Id === line.id('spec1Id') && cell.spec2Id === line.id('spec2Id'))
  const lines = sent.list('details')
  // One entry per line, in the order of `nums`, which `printCards` reads from the same list. If 50
  // are asked for and 30 are left, the extra is 20: this is refused unless `isExtra` was sent, and
  // otherwise returned so that the caller can mark these pieces.
  const extras = lines.map((line, place) => {
    const [spec1Id, spec2Id] = [line.id('spec1Id'), line.id('spec2Id')]
    const cell = cellOf(line)
    const rest = fromInt(cell?.rest ?? 0, 4)
    const extra = Math.max((nums[place] ?? 0) - rest, 0)
    if (!cell || !extra || sent.is('isExtra')) return extra
    const names = [...namesOf(books.db, 'dict', [spec1Id, spec2Id]).values()].join(' ')
    throw new Refusal(`${names} 还可以打印${rest}件的分发卡，请核对`, 'too_much')
  })
  refuseLessInLines(lines, line => cellOf(line)?.rest ?? 0, '没有分发卡的数量刚刚有变动，请重新打开后核对数量')
  return extras
}

/** As many pieces in bundles of so many; the last one has what is left. */
const bundlesOf = (num: number, size: number) =>
  Array.from({length: Math.ceil(num / size)}, (_, i) => Math.min(size, num - i * size))

function printCards(sent: Sent, books: Books) {
  const bundle = sent.int('boundNum')
  // Has to come before the divisions by `bundle` below, where 0 would give no usable number of
  // cards.
  if (bundle < 1) throw new Refusal('请输入每扎数量')
  const lines = sent.list('details')
  const nums = lines.map(line => line.int('num'))
  // A negative line would also lower the sum of cards that is held against `mostLabels` next.
  if (nums.some(num => num < 0)) throw new Refusal('外发数量不能小于0')
  // Rounded up line by line, as a bundle never mixes two lines: 45 pieces and 5 pieces in bundles
  // of 20 count as 3 + 1 cards.
  if (nums.reduce((cards, num) => cards + Math.ceil(num / bundle), 0) > mostLabels)
    throw new Refusal(`一次最多打印${mostLabels}张分发卡，请减少数量或加大每扎数量`)
  const plan = books.find('producePlan', sent.id('producePlanId'))
  // Must run before the save below, or the new cards would themselves count as printed.
  const extras = printedBefore(sent, nums, books)
  // Ordinary and extra pieces are bundled apart, so that no card holds both. For 50 pieces with 20
  // extra in bundles of 20, the ordinary 30 become cards of 20 and 10, and the extra 20 become one
  // card with `isExtra` 1. A line of 0 gives no card.
  const cards = lines.flatMap(({fields: {spec1Id, spec2Id}}, line) => {
    const extra = extras[line] ?? 0
    const cardsOf = (num: number, isExtra: number) =>
      bundlesOf(num, bundle).map(num => ({spec1Id, spec2Id, num, isExtra}))
    return [...cardsOf((nums[line] ?? 0) - extra, 0), ...cardsOf(extra, 1)]
  })
  const {producePlanId, fabricName} = sent.fields
  const processes = sent
    .list('processInfoList')
    .map(({fields: {processId, processingVuzavadId}}) => ({processId, processingVuzavadId}))
  // The labels are made from the saved bill's `id`, so saving comes first.
  const {id} = books.save('disCard', {mainBean: {producePlanId, fabricName}, cards, processes})
  return printLabels(sent, books, `分发卡 ${plan.billNo}`, disCardLabels(books, id))
}

/** A scanned card says which garments come back with it, as far as they are still good, and what one of them weighs. */
function readCard(sent: Sent, books: Books) {
  const {id, producePlanId, spec1Id, spec2Id} = cardWith(books, sent.text('shortLink'))
  // Still in stored units: it is tested for zero here and converted in the answer.
  const num = offeredBy(books.db, producePlanId, {id, spec1Id, spec2Id})
  const bundleNo = bundleNos(books.db, producePlanId).get(id)
  if (!num) throw new Refusal(`第${bundleNo}扎都是次品或残品，没有可接收的`)
  const {productId, spec2FabricWeightMapping} = books.find('producePlan', producePlanId)
  // The sku is looked up by colour and size in the style's lines; where none matches,
  // `productSkuId` is undefined and the card is answered all the same. For the weight, `||` makes
  // a 0 in the plan fall back to the style's as a missing one does, and with neither the answer
  // says 0.
  const skus = books.lines('style', 'skus', productId)
  // A plan may be older than its style's weights.
  const grams =
    spec2FabricWeightMapping?.[spec2Id] || books.find('style', productId).spec2FabricWeightMapping?.[spec2Id]
  const names = namesOf(books.db, 'dict', [spec1Id, spec2Id])
  return {
    id,
    bundleNo,
    producePlanId,
    spec1Id,
    spec2Id,
    productSkuId: skus.find(sku => sku.spec1Id === spec1Id && sku.spec2Id === spec2Id)?.id,
    num: fromInt(num, 4),
    fabricWeight: Number(grams ?? 0),
    ...(sent.is('includeMatProduct') && {simpleProductInfo: styleInfo(books, productId, [{spec1Id, spec2Id}])}),
    qzCaption: {spec1Id: names.get(spec1Id), spec2Id: names.get(spec2Id)},
  }
}

export const planPrintingOperations = {
  'qz-fact-erp-produce-plan-createBoom': {
    right: produce.print,
    run: (sent, books) => ({val: publishBill(books, 'producePlan', sent.id('id')).url}),
  },
  'qz-fact-erp-produce-plan-printBarcode': {
    right: produce.printBarCode,
    run(sent, books) {
      const {id, billNo, productId, flag} = books.find('producePlan', sent.id('producePlanId'))
      if (flag < 0) throw new Refusal('生产计划已作废，不能打印')
      // `washLabels` is given `num` as the count per colour and size; here that is all that the
      // plan orders, whatever was printed earlier.
      const cells = cellsOf(books.db, id).map(cell => ({...cell, num: cell.ordered}))
      return printLabels(sent, books, `水洗唛 ${billNo}`, washLabels(books, productId, cells), mostWashLabels)
    },
  },
  /** Only of what one production record has ordered. */
  'qz-fact-erp-produce-plan-record-printBarcode': {
    right: anyFunction,
    run(sent, books) {
      const {id, planId, recordSeq} = books.find('planRecord', sent.id('recordId'))
      const {billNo, productId} = books.find('producePlan', planId)
      // The record's own lines are passed as they are, so a later order is labelled without
      // repeating the plan's earlier ones.
      const labels = washLabels(books, productId, books.lines('planRecord', 'details', id))
      return printLabels(sent, books, `水洗唛 ${billNo}-${recordSeq}`, labels, mostWashLabels)
    },
  },

  /** What of each colour and size no card was printed for yet. */
  'qz-fact-erp-produce-plan-dis-card-printed-num-statistic': {
    right: anyFunction,
    run(sent, books) {
      const {id} = books.find('producePlan', sent.id('producePlanId'))
      // `num` is what was ordered, not what was printed; the printed part is the difference to
      // `remainPrintNum`, unless more was printed than ordered.
      const details = unprinted(books, id).map(({spec1Id, spec2Id, ordered, rest}) => ({
        spec1Id,
        spec2Id,
        num: fromInt(ordered, 4),
        remainPrintNum: fromInt(rest, 4),
      }))
      return {details}
    },
  },
  'qz-fact-erp-produce-printDisCard': {right: produce.printcard, run: printCards},
  'qz-fact-erp-produce-dis-card-parseShortLink': {right: production.scanPurIn, run: readCard},
  'qz-fact-erp-produce-dis-card-parseShortLinks': {right: production.scanPurIn, run: ofEachCode(readCard)},
} satisfies Operations
