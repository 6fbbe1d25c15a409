/*
 * Describes the form for a production plan as a list of rows, and decides separately which of them
 * are hidden. planRows builds the rows from what the form begins with: a plan, an order or
 * neither. The panels among them draw on the store. hiddenRows answers from the store alone, with
 * a flag by row key. Both work out whether the header of a new plan is asked for, and these two
 * conditions have to stay opposites, or a hidden urgency would be required.
 */
import {View} from 'react-native'
import {r} from '@/component/basics/theme'
import {chooseRow, type FormItemFields, imageRow, inputRow, panelRow, plannedRow} from '@/component/forms/form-store'
import {QuantityGrid} from '@/component/quantities/quantity-grid'
import {DateUtils} from '@/core/date'
import {canAddClient} from '@/partner'
import {ColorsWithoutFabric, ProductionPlanCheckView} from './checkPanel'
import {ByMaterial, ModeRow} from './modes'
import type {ProductionPlanEditStore} from './planEditStore'
import type {PlanStart} from './planStart'
import {StyleRow} from './styleRow'
import {ProductionPlanSaveState} from './styleUpkeep'
import {UrgencyRow} from './urgencySheet'

/** An urgency as the dictionary has it; `props` is JSON with its `rgbCode`. */
export type Urgency = {codeValue: string; codeName: string; props?: string}

/**
 * These names are used beyond the rows: planToSave takes `remark` and `clientId` out of the
 * store's params, and UrgencyRow looks up `urgencyFlag`. A key that is renamed has to change there
 * too.
 */
export type PlanKey =
  | 'style'
  | 'clientId'
  | 'mode'
  | 'check'
  | 'byMaterial'
  | 'plannedDeliveryDate'
  | 'quantities'
  | 'noFabric'
  | 'urgencyFlag'
  | 'remark'
  | 'outCroppingBillNo'
  | 'attachmentDocId'

export function planRows(store: ProductionPlanEditStore, {plan, order}: PlanStart = {}): FormItemFields<PlanKey>[] {
  // Orders of several clients are for none of them alone, and least of all for the one who began the plan.
  const client = order
    ? {id: order.clientId, name: order.clientName}
    : {id: plan?.clientId, name: plan?.qzCaption?.clientId}
  // Only an order with a client of its own locks the row. Where the order has no `clientId`, the
  // row starts without one and the user can still choose.
  const isFixed = !!order?.clientId
  // What stands in the plan is neither asked nor sent anew.
  const hasHeader = !plan && !store.productionByProduct
  return [
    panelRow('style', () => <StyleRow store={store} />, {group: '1'}),
    chooseRow('clientId', '客户', client, {
      ...{dataKey: 'client', showClear: true, disabled: isFixed, arrowHidden: isFixed, group: '1'},
      ...canAddClient(),
    }),
    panelRow('mode', () => <ModeRow store={store} />, {group: '1'}),
    panelRow('check', () => <ProductionPlanCheckView store={store} />, {group: '2'}),
    panelRow('byMaterial', () => <ByMaterial store={store} />, {group: '3'}),
    plannedRow('plannedDeliveryDate', '计划交期', hasHeader ? DateUtils.currentDate() : '', {group: '4'}),
    panelRow(
      'quantities',
      () => (
        <View style={{paddingHorizontal: r(12), paddingBottom: 12}}>
          <QuantityGrid quantities={store.quantities} title="生产数量" />
        </View>
      ),
      {group: '4'},
    ),
    panelRow('noFabric', () => <ColorsWithoutFabric store={store} />, {group: '4'}),
    panelRow('urgencyFlag', () => <UrgencyRow store={store} />, {
      title: '紧急程度',
      isRequired: hasHeader,
      missing: '请选择紧急程度',
      group: '4',
    }),
    inputRow('remark', '备注', '', {group: '4'}),
    inputRow('outCroppingBillNo', '裁床单号', '', {group: '4'}),
    imageRow('attachmentDocId', '附件详情', undefined, {maxNumberOFImage: 6, group: '4'}),
  ]
}

/** Rows that say nothing for the style, the way of production or the plan that is added to. */
export function hiddenRows(store: ProductionPlanEditStore): Partial<Record<PlanKey, boolean>> {
  // `style` and `remark` have no flag here. Until the product can be produced, both `byMaterial`
  // and `quantities` are hidden; after that mode '1' leaves the quantities and mode '2' the
  // material. With a plan the client is shown only if production is by product.
  const {plan, order, style, productionByProduct, isProductCanProduce, productionMode, bizParamsStore} = store
  const noHeader = !!plan || productionByProduct
  return {
    clientId: !!plan && !productionByProduct,
    mode: !style || !!plan || !!order || !bizParamsStore.enableProduceByFabric,
    check: store.saveState === ProductionPlanSaveState.Done,
    noFabric: !store.colorsWithoutFabric.length,
    byMaterial: !isProductCanProduce || productionMode === '1',
    quantities: !isProductCanProduce || productionMode === '2',
    plannedDeliveryDate: noHeader,
    urgencyFlag: noHeader,
    outCroppingBillNo: noHeader,
    attachmentDocId: !!plan,
  }
}
