import {ServerBillType} from '@/core/enums'
import {permissionMap} from '@/core/permissionMap'
import {needsOf} from '../../figures/needs'
import {gramsOfPlan, usageLists, usagesOf} from '../../figures/planMaterials'
import {countedBy} from '../../figures/proposals'
import {cloth, type Material} from '../../fixed/goods'
import {isFor} from '../../kinds/material/usageFields'
import {planFor, planState} from '../../kinds/produce/planState'
import {cellsOf, type PlanCell} from '../../ledger/planProgress'
import {anyFunction, type Operations, type SignedIn} from '../../request/operation'
import type {Books} from '../../store/books'
import type {Row} from '../../store/db'
import type {RecordOf} from '../../store/kind'
import {Sent} from '../../store/sent'

const {produce} = permissionMap.homePage
const {fabrics, accessorieser, order} = permissionMap.workbench
/** Whoever buys or issues material for plans. */
const users = {
  fabric: [produce.take, produce.fabricPuchase, fabrics.purchaseOrder.add, order.pickingout.add],
  accessories: [produce.take, produce.accessoriesPurchase, accessorieser.purchaseOrder.add, order.pickingout.add],
}

type Plan = RecordOf<'producePlan'>

/** Whether the plan would need something else if it were made of the style as that is now. */
function isChanged(books: Books, material: Material, plan: Plan): boolean {
  const cells = cellsOf(books.db, plan.id)
  const told = (table: 'producePlan' | 'style', id: number) =>
    (usagesOf(books, material, [id], table).get(id) ?? [])
      .filter(line => cells.some(cell => isFor(line, cell)))
      .map(line => JSON.stringify({...line, billId: 0}))
      .sort()
      .join()
  if (told('producePlan', plan.id) !== told('style', plan.productId)) return true
  const weights = (grams = gramsOfPlan(books, plan)) => cells.map(({spec2Id}: PlanCell) => grams?.(spec2Id)).join()
  const anew = {...plan, spec2FabricWeightMapping: null, productionType: 0}
  return material === 'fabric' && weights() !== weights(gramsOfPlan(books, anew))
}

const changed = (material: Material) =>
  ({
    right: anyFunction,
    run(sent, books) {
      const plan = books.find('producePlan', sent.id('producePlanId'))
      return {val: plan.flag === planState.producing && isChanged(books, material, plan) ? 1 : 0}
    },
  }) satisfies SignedIn

/** From now on the plan needs what its style says today, of materials that are disabled as well. */
const refresh = (material: Material) =>
  ({
    right: users[material],
    run(sent, books) {
      const {id, ver, productId} = planFor(books, sent.id('producePlanId'), ServerBillType.BILL_TYPE_FABRIC_PUR_ORDER)
      const list = usageLists[material]
      const lines: Row[] = books.get('style', productId, new Sent({}))[list]
      books.save('producePlan', {mainBean: {id, ver}, [list]: lines.map(line => ({...line, id: 0}))}, {keepsAll: true})
      const {spec2FabricWeightMapping, productionType} = books.find('style', productId)
      if (material === 'fabric')
        books.change('producePlan', id, {spec2FabricWeightMapping, productionType: productionType || cloth})
      return needsOf(books, material, books.find('producePlan', id))
    },
  }) satisfies SignedIn

export const usageOperations = {
  'qz-fact-erp-produce-plan-fabricChanged': changed('fabric'),
  'qz-fact-erp-produce-plan-accessoriesChanged': changed('accessories'),
  'qz-fact-erp-produce-plan-refreshFabricData': refresh('fabric'),
  'qz-fact-erp-produce-plan-refreshAccessoriesData': refresh('accessories'),
  'qz-fact-erp-produce-plan-prepareAccessoriesTakenData': {
    right: anyFunction,
    run(sent, books) {
      const plan = books.find('producePlan', sent.id('producePlanId'))
      return needsOf(books, 'accessories', plan, countedBy(sent))
    },
  },
} satisfies Operations
