/*
 * Lists, reads and saves styles, enables and disables them, and publishes their cost sheet.
 * `getFull` reads a style whole and adds material facts, costs and prices as far as the user's
 * rights go. Saving goes through `save`; for a user who may plan but not update, `asPlanner` first
 * rebuilds the request from the stored style. Lists that a request leaves out are filled from the
 * stored style or the chosen flow, so `save` reads the old style before it writes.
 */
import type {ProductAccessories, ProductFabric} from '@/core/material/record'
import {permissionMap} from '@/core/permissionMap'
import {costSheet} from '../../docs/costSheet'
import {publish} from '../../docs/document'
import {techSheetWord} from '../../docs/techSheet'
import {addMaterials} from '../../figures/materialFacts'
import {costsOf, skuPrices} from '../../figures/usage'
import {buyers} from '../../kinds/material/buyers'
import {sensitive} from '../../people/functions'
import {anyFunction, type Operations} from '../../request/operation'
import type {Books} from '../../store/books'
import {telling} from '../../store/captions'
import {type Row, type Sql, sql} from '../../store/db'
import {idsIn} from '../../store/fields'
import {fromInt, toInt} from '../../store/num'
import {Refusal} from '../../store/refusal'
import {Sent} from '../../store/sent'
import {planners} from '../basedata/dictRights'
import {disable, enable} from '../common'

const {matCode} = permissionMap.workbench.basic
/** What the plan editor sets of the style that it plans, beside its materials. */
const planned = [
  'processesFlowId',
  'productionType',
  'overallAttrition',
  'accessoriesOverallAttrition',
  'accessoriesSplitSpecs',
]
const plannedLists = ['fabrics', 'accessories', 'spec2FabricWeightMapping']

/** A page of styles; a category is searched with all that is in it. */
export function listStyles(sent: Sent, books: Books, where: Sql[] = []) {
  // `classId` is taken out of the fields passed on, because the condition below stands in for it.
  const {classId, ...fields} = sent.fields
  const category = sent.id('classId')
  // Whole-number division strips two digits at a time: a style of class 120305 is found under
  // 120305, 1203 and 12.
  const inCategory = sql`${category} in (classId, classId / 100, classId / 10000)`
  return books.list('style', new Sent(fields), {where: category ? [...where, inCategory] : where})
}

/** What it costs now, for those who may see that. */
function addCosts<R extends Row>(rows: R[], books: Books) {
  const mayRead = books.who.may(sensitive.costPrice)
  const costs = mayRead ? costsOf(books, [...books.referred('style', rows, 'id').values()]) : new Map()
  return telling(rows, ({id}): {costPrice?: number; unpriced?: string[]} => {
    // A style without costs gets 0 and an empty `unpriced`. A user without the right gets neither
    // field, rather than a zero that could be taken for a cost.
    const {cents = 0, unpriced = []} = costs.get(id) ?? {}
    return mayRead ? {costPrice: fromInt(cents, 2), unpriced} : {}
  })
}

type Process = {id: number; code?: string; name?: string; price?: number}

/** The processes of a style as the app knows a flow: each with its own name, and the style's price. */
function flowOf({processesFlowId, qzCaption}: Row, lines: Row[], books: Books) {
  const processes = books.referred('process', lines, 'processId')
  // A line whose process isn't found stays in the list with its id and price, but without code and
  // name.
  const processList = lines.map(({processId, price}): Process => {
    const process = processes.get(processId)
    return {id: processId, code: process?.code ?? undefined, name: process?.name, price}
  })
  return {id: processesFlowId, name: qzCaption.processesFlowId ?? '', processList}
}

/** The usage lines with their materials as these are today, prices only for those who may see them. */
function withFacts<F extends Row & {fabricId: number}, A extends Row & {accessoriesId: number}>(
  fabrics: F[],
  accessories: A[],
  books: Books,
): {fabrics: (F & ProductFabric)[]; accessories: (A & ProductAccessories)[]} {
  // Both calls are made for what they add to the lines themselves, so the early return below
  // carries it too.
  addMaterials(fabrics, 'fabric', books)
  addMaterials(accessories, 'accessories', books)
  for (const {qzCaption} of fabrics) {
    // The caption of `colorId` gives way to a pair of name and hex value.
    const {colorId: colorNumName, colorNumHex} = qzCaption
    qzCaption.colorId = {colorNumName, colorNumHex}
  }
  // One of the buyers' rights is enough. `may` is handed over without its object, so it has to
  // work without `this`.
  if (!buyers.some(books.who.may)) return {fabrics, accessories}
  // A fabric is priced by its own record, or 0 without one, an accessory line by line. The whole
  // numbers carry four decimals: 125000 is answered as 12.5.
  const prices = books.referred('fabric', fabrics, 'fabricId')
  const priceOf = skuPrices(books, accessories)
  return {
    fabrics: telling(fabrics, ({fabricId}) => ({price: fromInt(prices.get(fabricId)?.purPrice ?? 0, 4)})),
    accessories: telling(accessories, line => ({price: fromInt(priceOf(line), 4)})),
  }
}

/** Always with captions: the plan editor reads them without asking. */
function getFull(sent: Sent, books: Books) {
  const id = sent.id('id')
  const {mainBean, processes, otherCosts, skus, fabrics, accessories} = books.get('style', id)
  // The mapping is stored in the header but travels beside it; `save` puts it back.
  const {spec2FabricWeightMapping = {}, ...product} = mainBean
  // These decide which skus are answered: with colours 3 and 4 and size 7, a sku of colour 5 and
  // size 7 is left out.
  const [colors, sizes] = [idsIn(product.spec1Ids), idsIn(product.spec2Ids)]
  const processSheetDocId = id ? techSheetWord(books.find('style', id).processSheetDocId) : ''
  return {
    product: {
      ...product,
      ...addCosts([product], books)[0],
      qzCaption: {...product.qzCaption, processSheetDocId: `${books.who.address}style/${id}/${processSheetDocId}.xlsx`},
      processSheetDocId,
      processesFlowId: product.processesFlowId ?? 0,
    },
    ...withFacts(fabrics, accessories, books),
    processes,
    processesFlow: flowOf(product, processes, books),
    otherCosts,
    skus: skus.flatMap(({spec1Id = 0, spec2Id = 0, ...sku}) =>
      colors.includes(spec1Id) && sizes.includes(spec2Id) ? {...sku, spec1Id, spec2Id} : [],
    ),
    spec2FabricWeightMapping,
    workmanships: [],
  }
}

/**
 * The processes of a flow that was chosen without them, but for those that were disabled since. Those that the style had
 * already stay, with their prices.
 */
function processesOf(flowId: number, old: Row[], books: Books) {
  if (!flowId) return []
  // If the style had process 12 at 0.8 and the new flow has 11, 12 and 13, then 12 keeps 0.8 while
  // 11 and 13 start without a price.
  const prices = new Map(old.map(({processId, price}) => [processId, price]))
  const steps = books
    .lines('processFlow', 'details', flowId)
    .toSorted((a, b) => (a.showOrder ?? 0) - (b.showOrder ?? 0))
  const processes = books.referred('process', steps, 'processId')
  return steps
    .filter(({processId}) => processes.get(processId)?.flag === 1 || prices.has(processId))
    .map(({processId}) => ({processFlowId: flowId, processId, price: prices.get(processId)}))
}

/**
 * Goes by whether a name is present, not by its value: an empty value that was sent is taken over,
 * a missing name changes nothing.
 */
const picked = (row: Row, names: string[]): Row =>
  Object.fromEntries(names.flatMap(name => (name in row ? [[name, row[name]]] : [])))

/** What somebody who only plans may change of a style; all else stays as it is. */
function asPlanner(sent: Sent, books: Books) {
  const {id, ver, ...product} = sent.part('product').fields
  const {mainBean} = books.get('style', sent.part('product').id('id'), new Sent({}))
  // Later entries win: the stored header, then the planned fields, then `id` and `ver` as they
  // were sent, so `ver` is not the one just read.
  const header = {...mainBean, ...picked(product, planned), id, ver}
  return new Sent({...picked(sent.fields, plannedLists), product: header})
}

/** The style editor sends all lists, the plan editor only those that it has changed: the others stay. */
function save(sent: Sent, books: Books) {
  const product = sent.part('product')
  const id = product.id('id')
  const flowId = product.id('processesFlowId')
  const old = id ? books.get('style', id, new Sent({})) : undefined
  const oldFlow = old?.mainBean.processesFlowId ?? 0
  // A list that was sent replaces the old one even when it is empty. Only a missing key falls
  // back, for a new style to an empty list.
  const listOf = (key: string, other: Row[] = (old as Row | undefined)?.[key] ?? []) =>
    sent.has(key) ? sent.list(key).map(line => line.fields) : other
  const weights = (
    sent.has('spec2FabricWeightMapping') ? sent.part('spec2FabricWeightMapping').fields : undefined
  ) as Row
  // This only checks: the weights are saved as they were sent. An empty text means no weight and
  // is passed over.
  for (const grams of Object.values(weights ?? {}))
    if (grams !== '' && toInt(grams, 4, '克重') < 0) throw new Refusal('克重不能小于0')
  // An empty mapping that was sent clears the old one, since only a missing one falls through to
  // it.
  const mainBean = {
    ...product.fields,
    processesFlowId: flowId,
    sampleFlag: product.is('sampleFlag') ? 1 : 0,
    spec2FabricWeightMapping: weights ?? old?.mainBean.spec2FabricWeightMapping ?? {},
  }
  // Processes that were sent win. Otherwise an existing style with the same flow keeps its lines,
  // and a new style or another flow takes them from the flow.
  return books.save('style', {
    mainBean,
    fabrics: listOf('fabrics'),
    accessories: listOf('accessories'),
    processes: listOf(
      'processes',
      old && oldFlow === flowId ? old.processes : processesOf(flowId, old?.processes ?? [], books),
    ),
    otherCosts: listOf('otherCosts'),
  })
}

export const styleOperations = {
  'qz-fact-erp-mat-product-list': {
    right: anyFunction,
    run(sent, books) {
      const {rows, ...answer} = listStyles(sent, books)
      return {...answer, rows: addCosts(rows, books)}
    },
  },
  'qz-fact-erp-mat-product-getFull': {right: anyFunction, run: getFull},
  'qz-fact-erp-mat-product-saveFull': {
    // Planners are let in for an existing style only; what they may change there is narrowed in
    // `run`.
    right: sent => (sent.part('product').id('id') ? [matCode.update, ...planners] : matCode.add),
    run(sent, books) {
      // For a new style the right to add was already asked for, so nothing needs narrowing.
      const isWhole = !sent.part('product').id('id') || books.who.may(matCode.update)
      return save(isWhole ? sent : asPlanner(sent, books), books)
    },
  },
  'qz-fact-erp-mat-product-enable': enable('style', matCode.disabled),
  'qz-fact-erp-mat-product-disable': disable('style', matCode.disabled),
  'qz-fact-erp-mat-product-batchEnable': enable('style', matCode.disabled),
  'qz-fact-erp-mat-product-batchDisable': disable('style', matCode.disabled),
  'qz-fact-erp-mat-product-exportCostPdf': {
    right: anyFunction,
    run(sent, books) {
      // Asked here and not in `right`, so that the refusal can say which right is lacking.
      if (!books.who.may(sensitive.costPrice)) throw new Refusal('您没有查看成本价的权限，请联系管理员', 'no_right')
      return {val: publish(books, costSheet(books, sent.id('id')))}
    },
  },
} satisfies Operations
