/*
 * Turns the state of the edit store into the data for saving a plan. planToSave first refuses what
 * is incomplete, then gets the lines from linesOf and shapes them in one of two ways: details for
 * a plan that exists, or a whole plan with its products.
 */
import {byCell} from '@/component/quantities/quantity-grid'
import {cellKey} from '@/core/cell'
import type {ProductionPlanEditStore} from './planEditStore'

/**
 * Mode '1' takes the entered quantities, other modes what the material yields. There, lines of 0
 * or without a number are dropped.
 */
function linesOf({productionMode, quantities, makeable, bizParamsStore}: ProductionPlanEditStore) {
  if (productionMode === '1') return quantities.toLines().map(({spec1Id, spec2Id, num}) => ({spec1Id, spec2Id, num}))
  if (!makeable.length) throw new Error(`请先设置${bizParamsStore.mainMaterialName}数量`)
  return makeable.filter(({num}) => Number(num) > 0)
}

/** A new plan, or what is added to one. Fails with the message for the user. */
export function planToSave(store: ProductionPlanEditStore) {
  const {style, product, plan, orderDemandIds, productionMode} = store
  if (!style || !product) throw new Error('请先选择要生产的款号!')
  const {params} = store
  if (!store.isProductCanProduce) throw new Error('请先维护款号缺少的资料')
  const lines = linesOf(store)
  const demands = orderDemandIds.length ? {orderDemandIds} : {}
  if (plan) {
    // Finds the SKU's id by its pair of specs; a pair that the style has no SKU for gets
    // `undefined`.
    const skuIds = byCell(style.skus, 'id')
    const details = lines.map(({spec1Id, spec2Id, num}) => ({
      spec1Id,
      spec2Id,
      num,
      productSkuId: skuIds.get(cellKey(spec1Id, spec2Id)),
    }))
    const {remark, clientId} = params
    return {mainBean: {planId: plan.id, remark, clientId, seen: plan.recordSeq}, details, ...demands}
  }
  // The params come first, so the keys below override them. A flow chosen here wins over the
  // style's, and a stored flow id of 0 is left out.
  return {
    producePlan: {
      ...params,
      productId: product.id,
      processPrice: product.processPrice,
      processesFlowId: store.processFlow?.id ?? (product.processesFlowId || undefined),
      produceMethod: '1',
      inputType: productionMode,
      // No plan to which it could be added.
      seen: 0,
    },
    products: lines,
    ...demands,
    ...(productionMode === '2' && {
      inputFabrics: store.fabrics.filter(({num}) => Number(num) > 0),
      sizeRates: store.sizeRates,
    }),
  }
}
