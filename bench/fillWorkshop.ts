/*
 * Builds a heavy case for one workshop: 300 plans with 50 cloths each, or 15,300 ledger moves.
 * Nothing is copied here; each plan is saved through `books` and then gets one posting that gives
 * out its cloths and cuts garments.
 */
import {ServerBillType} from '@/core/enums'
import {type Posting, post} from '../server/ledger/post'
import type {Books} from '../server/store/books'
import {newId} from '../server/store/write'
import {today} from '../server/time'

const [planCount, clothCount] = [300, 50]

/** Many plans that take many cloths each, all of which one workshop was given; half of the garments are cut. */
export function fillWorkshop(books: Books, fabrics: number[], [colorId]: number[]) {
  const {db, who} = books
  const entry = (typeId: string) => books.save('dict', {mainBean: {typeId, codeName: `车间${typeId}`}}).id
  const [color, size] = [entry('601'), entry('605')]
  // The last cloths of the list, whereas `fillPlans` uses the first.
  const cloths = fabrics.slice(-clothCount)
  const productId = books.save('style', {
    mainBean: {code: 'W', name: '拼布', spec1Ids: String(color), spec2Ids: String(size)},
    fabrics: cloths.map(fabricId => ({fabricId, colorId, productSpec1Id: color, dosage: 0.1, attrition: 0.04})),
  }).id
  const holder = books.save('processingFactory', {mainBean: {name: '车间', typeId: 2}}).id
  for (let i = 0; i < planCount; i++) {
    const forBill = books.save('producePlan', {mainBean: {productId, plannedDeliveryDate: today(30)}}).id
    const cell = {spec1Id: color, spec2Id: size, num: 100}
    books.save('planRecord', {mainBean: {planId: forBill}, details: [cell]})
    books.setFlag('producePlan', forBill, 1)
    // In ten-thousandths: 100 garments * 0.1 * 1.04 are 10.4 of each cloth, and 50 garments are
    // cut. `spec1` is the cloth's colour in the first moves, the garment's in the last.
    const progress: Posting['progress'] = [
      ...cloths.map(part => ({forBill, step: 'issued' as const, part, spec1: colorId, holder, num: 104_000})),
      {forBill, step: 'cut', spec1: color, spec2: size, num: 500_000},
    ]
    const type = ServerBillType.BILL_TYPE_FABRIC_TAKEN_BILL
    post(db, {id: newId(db), factoryId: who.factoryId, type, time: today()}, {progress}, String)
  }
  return {workshop: holder, cloths}
}
