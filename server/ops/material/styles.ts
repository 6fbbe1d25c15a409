import {permissionMap} from '@/core/permissionMap'
import {anyFunction, type Operations} from '../../operation'
import type {Sent} from '../../sent'
import type {Books} from '../../store/books'
import {anyOf, type Row, sql} from '../../store/db'
import {idsIn} from '../../store/fields'
import {Refusal} from '../../store/refusal'
import {idOf, qty, report} from '../../store/report'
import {disable, enable, list} from '../common'

const {basic, inv, order, deliver} = permissionMap.workbench
const {matCode} = basic
/** Whoever looks after garments, moves or sells them. */
const stockReaders = [
  permissionMap.homePage.stock.clothing,
  matCode,
  inv.moveout,
  inv.invAdjust,
  inv.invInOut,
  inv.repair,
  order.saleOrder,
  deliver.deliver,
]

/** The processes of a style as the app knows a flow: each with its own name, and the style's price. */
function flowOf({processesFlowId, qzCaption}: Row, lines: Row[], books: Books) {
  const processes = books.referred('process', lines, 'processId')
  const processList = lines.map(({processId, price}) => {
    const process = processes.get(processId)
    return {id: processId, code: process?.code, name: process?.name, price}
  })
  return {id: processesFlowId, name: qzCaption?.processesFlowId ?? '', processList}
}

function getFull(sent: Sent, books: Books) {
  const {mainBean, processes, otherCosts, skus} = books.get('style', sent.id('id'), sent)
  const {spec2FabricWeightMapping, ...product} = mainBean
  const [colors, sizes] = [idsIn(product.spec1Ids), idsIn(product.spec2Ids)]
  return {
    product: {...product, processesFlowId: product.processesFlowId ?? 0},
    processes,
    processesFlow: flowOf(product, processes, books),
    otherCosts,
    skus: skus.filter((sku: Row) => colors.includes(sku.spec1Id) && sizes.includes(sku.spec2Id)),
    spec2FabricWeightMapping,
    fabrics: [],
    accessories: [],
    workmanships: [],
  }
}

function save(sent: Sent, books: Books) {
  if (sent.list('fabrics').length || sent.list('accessories').length) throw new Refusal('款号的用料尚未开放')
  const product = sent.part('product')
  const id = product.id('id')
  // The plan editor saves a style too, without the lists that it doesn't show.
  const old = id ? books.get('style', id) : undefined
  const keepsFlow = old && (old.mainBean.processesFlowId ?? 0) === product.id('processesFlowId')
  const {
    processes = keepsFlow ? old.processes : [],
    otherCosts = old?.otherCosts ?? [],
    spec2FabricWeightMapping = old?.mainBean.spec2FabricWeightMapping,
  } = sent.fields as Row
  const mainBean = {
    ...product.fields,
    processesFlowId: product.id('processesFlowId'),
    sampleFlag: product.is('sampleFlag') ? 1 : 0,
    spec2FabricWeightMapping,
  }
  return books.save('style', {mainBean, processes, otherCosts})
}

export const styleOperations = {
  'qz-fact-erp-mat-product-list': list('style', {right: anyFunction}),
  'qz-fact-erp-mat-product-getFull': {right: anyFunction, run: getFull},
  'qz-fact-erp-mat-product-saveFull': {
    right: sent => (sent.part('product').id('id') ? matCode.update : matCode.add),
    run: save,
  },
  'qz-fact-erp-mat-product-enable': enable('style', matCode.disabled),
  'qz-fact-erp-mat-product-disable': disable('style', matCode.disabled),
  'qz-fact-erp-mat-product-batchEnable': enable('style', matCode.disabled),
  'qz-fact-erp-mat-product-batchDisable': disable('style', matCode.disabled),

  /** By warehouse, colour and size. */
  'qz-fact-erp-inv-matProductInvSkuRealTime': {
    right: stockReaders,
    run(sent, books) {
      const styles = sent.has('matIds') ? sent.ids('matIds') : [sent.id('matId')]
      return report(books, sent, {
        columns: {
          matId: sql`matId`,
          invId: idOf('inventory')`holder`,
          spec1Id: idOf('dict')`spec1`,
          spec2Id: idOf('dict')`spec2`,
          invNum: qty`sum(iif(quality = 1, num, 0))`,
          defectNum: qty`sum(iif(quality = 2, num, 0))`,
          scrapNum: qty`sum(iif(quality = 3, num, 0))`,
          purchaseNum: sql`0`,
        },
        from: sql`stock join inventory on inventory.id = holder`,
        where: [sql`stock.factoryId = ${books.who.factoryId} and matId ${anyOf(styles)} and matType = 3`],
        filters: {invId: sql`holder`},
        group: sql`matId, holder, spec1, spec2`,
        order: sql`matId, holder, spec1, spec2`,
      })
    },
  },
} satisfies Operations
