/*
 * Fills the books from the bottom up: dictionary entries, processes, their flow and the fabric go
 * in first, because the style is saved with the ids those saves return. No plan exists until a
 * test calls the returned `newPlan`, which keeps hold of the style and can be called repeatedly.
 */
import type {Row} from '../../server/store/db'
import {today} from '../../server/time'
import type {Phone} from '../shell/openScreens'

/** A style in two colours and two sizes with its processes and one fabric, and how plans of it are made. `lines` take the place of its own. */
export function styleToPlan({books, house}: Phone, product: Row = {}, lines: Row = {}) {
  const entry = (typeId: string, codeName: string): number => books.save('dict', {mainBean: {typeId, codeName}}).id
  const colors = ['黑色', '本白'].map(name => entry('601', name))
  const sizes = ['S', 'M'].map(name => entry('605', name))
  const processes = ['裁剪', '车缝'].map(name => books.save('process', {mainBean: {name}}).id)
  const flow: number = books.save('processFlow', {
    mainBean: {name: '全流程'},
    details: processes.map(processId => ({processId})),
  }).id
  const cloth = entry('13002', '142#')
  const fabric: number = books.save('fabric', {
    mainBean: {code: 'F1', name: '卫衣布', typeId: 1},
    details: [{colorId: cloth}],
  }).id
  const productId: number = books.save('style', {
    mainBean: {
      code: 'A1',
      name: '卫衣',
      spec1Ids: colors.join(),
      spec2Ids: sizes.join(),
      processesFlowId: flow,
      ...product,
    },
    processes: processes.map(processId => ({processFlowId: flow, processId})),
    fabrics: colors.map(productSpec1Id => ({fabricId: fabric, colorId: cloth, productSpec1Id, dosage: 2})),
    ...lines,
  }).id
  // The plan itself holds no quantity; `num` goes into a separate order record for the first
  // colour and size. `newPlan(10)` thus needs 10 × 2 = 20 of the fabric. `more` is spread last and
  // can override the plan's own fields.
  const newPlan = (num = 10, more: Row = {}): number => {
    const {id} = books.save('producePlan', {mainBean: {productId, plannedDeliveryDate: today(3), ...more}})
    books.save('planRecord', {mainBean: {planId: id}, details: [{spec1Id: colors[0], spec2Id: sizes[0], num}]})
    return id
  }
  return {colors, sizes, flow, fabric, cloth, productId, newPlan, house}
}
