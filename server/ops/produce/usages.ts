/*
 * Tells whether a plan in production would need other fabric or accessories under its style as
 * that stands today, brings the plan's usages up to date on request, and answers what the plan
 * needs. The check turns both sides into text and compares it. The refresh renews the usages first
 * and then works out the needs from the plan as stored. Either material goes through the same two
 * functions, and the table at the end ties them to operation names.
 */
import {ServerBillType} from '@/core/enums'
import {permissionMap} from '@/core/permissionMap'
import {needsOf} from '../../figures/needs'
import {gramsOfPlan, keyOf, usageLists, usagesOf} from '../../figures/planMaterials'
import {countedBy} from '../../figures/proposals'
import type {Material} from '../../fixed/goods'
import {isFor, isInUse} from '../../kinds/material/usageFields'
import {renewUsages} from '../../kinds/produce/planCopies'
import {planFor, planState} from '../../kinds/produce/planState'
import {cellsOf, type PlanCell} from '../../ledger/planProgress'
import {anyFunction, type Operations, type SignedIn} from '../../request/operation'
import type {Books} from '../../store/books'
import type {RecordOf} from '../../store/kind'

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
  // What every cell takes, as text that can be compared. A line with key K, dosage 2 and attrition
  // 3 gives "K,2,3", so a new dosage, a line gone or a line added makes the texts differ.
  const told = (table: 'producePlan' | 'style', id: number) => {
    const lines = (usagesOf(books, material, [id], table).get(id) ?? []).filter(isInUse)
    // Sorted, so that the same lines in another order are no change.
    const taken = (cell: PlanCell) =>
      lines.flatMap(line => (isFor(line, cell) ? [[keyOf(line), line.dosage, line.attrition].join()] : [])).sort()
    return JSON.stringify(cells.map(taken))
  }
  if (told('producePlan', plan.id) !== told('style', plan.productId)) return true
  // The default is worked out at each call without an argument, so weights() speaks of the plan
  // itself.
  const weights = (grams = gramsOfPlan(books, plan)) => cells.map(({spec2Id}: PlanCell) => grams?.(spec2Id)).join()
  // A copy in memory only; the stored plan keeps its mapping and type.
  const anew = {...plan, spec2FabricWeightMapping: null, productionType: 0}
  return material === 'fabric' && weights() !== weights(gramsOfPlan(books, anew))
}

const changed = (material: Material) =>
  ({
    right: anyFunction,
    run(sent, books) {
      const plan = books.find('producePlan', sent.id('producePlanId'))
      // A plan in another state answers 0 before its usages are compared.
      return {val: plan.flag === planState.producing && isChanged(books, material, plan) ? 1 : 0}
    },
  }) satisfies SignedIn

/** From now on the plan needs what its style says today, of materials that are disabled as well. */
const refresh = (material: Material) =>
  ({
    right: users[material],
    run(sent, books) {
      const plan = planFor(books, sent.id('producePlanId'), ServerBillType.BILL_TYPE_FABRIC_PUR_ORDER)
      renewUsages(books, plan, usageLists[material])
      // Read again, because the plan fetched above dates from before the renewal.
      return needsOf(books, material, books.find('producePlan', plan.id))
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
