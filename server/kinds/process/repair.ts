/*
 * Moves defective garments from a warehouse to a repairer and back, with two mirrored bills that
 * share their fields and rules. Whoever repairs is a holder of stock like a warehouse, so pieces
 * that are out stay on the books under him until `repairIn` takes them off. Neither bill has a
 * field that names the other: they meet only in the repairer's stock.
 */
import {ServerBillType} from '@/core/enums'
import {permissionMap} from '@/core/permissionMap'
import {defective, qualified, warehouses} from '../../fixed/goods'
import type {StockMove} from '../../ledger/post'
import {code, pieces, qty, ref} from '../../store/fields'
import {bill, type ListsOf, type RecordOf, type Rules} from '../../store/kind'
import {sum} from '../../store/num'
import {garments} from '../inventory/goods'
import {garmentCell} from '../material/cell'
import {processorTypes, typeOfProcessor} from './work'

/** Both bills look alike. What is to be given back may come from somebody, or leave a warehouse, disabled since. */
const shape = (isBack: boolean) => ({
  fields: {
    repairerId: ref('processor', {need: '加工厂/工厂', search: true, retired: () => isBack}),
    repairerTypeId: code(processorTypes, {computed: true}),
    invId: ref('inventory', {need: '仓库', of: warehouses[garments].typeId, retired: () => !isBack}),
    staffId: ref('staff', {computed: true}),
    totalNum: qty({computed: true}),
  },
  lines: {
    details: {
      matProductId: ref('style', {need: '款号', search: true, specs: ['spec1Id', 'spec2Id'], retired: true}),
      ...garmentCell(),
      num: pieces({amount: '数量'}),
    },
  },
  ignores: ['srcType', 'seen'],
  takenBy: [permissionMap.workbench.inv.repair],
})

/**
 * Both bills are typed by `repairOut`, which holds because `shape` gives them the same fields and
 * lines.
 */
type Bill = RecordOf<'repairOut'>
type Lines = ListsOf<'repairOut'>

/** Where the goods leave, and where they arrive as what. */
const rules = (from: (bill: Bill) => number, to: (bill: Bill) => number, quality: 1 | 2): Rules<any, any> => ({
  work(bill: Bill, {details}: Lines, books) {
    bill.repairerTypeId = typeOfProcessor(books.db, bill.repairerId)
    // Set anew each time `work` runs, so it names whoever saved last.
    bill.staffId = books.who.userId
    bill.totalNum = sum(details.map(line => line.num))
  },
  post(bill: Bill, {details}: Lines) {
    // One side of the transfer. Its `quality` hides the outer one, which applies only on arrival.
    const move = (holder: number, quality: 1 | 2, sign: 1 | -1): StockMove[] =>
      details.map(({matProductId, spec1Id, spec2Id, num}) => ({
        matType: garments,
        matId: matProductId,
        spec1: spec1Id,
        spec2: spec2Id,
        ...{holder, quality, num: sign * num},
      }))
    // Both sides come from the same lines, so the count stays level. What leaves is defective in
    // either direction; only the arriving quality differs.
    return {stock: [...move(from(bill), defective, -1), ...move(to(bill), quality, 1)]}
  },
})

/** Defective garments go to whoever repairs them. */
export const repairOut = bill({
  title: '返修出库',
  type: ServerBillType.BILL_TYPE_DEFECTIVE_REPAIR_BILL,
  moves: {[garments]: [ServerBillType.BILL_TYPE_DEFECTIVE_REPAIR_BILL]},
  prefix: 'FC',
  isFinal: true,
  ...shape(false),
})
// For 5 pieces: 5 defective fewer in the warehouse, 5 defective more with the repairer.
repairOut.rules = rules(
  bill => bill.invId,
  bill => bill.repairerId,
  defective,
)

/** And come back as good ones. */
export const repairIn = bill({
  title: '返修入库',
  type: ServerBillType.BILL_TYPE_DEFECTIVE_REPAIR_RECEIVE_BILL,
  moves: {[garments]: [ServerBillType.BILL_TYPE_DEFECTIVE_REPAIR_RECEIVE_BILL]},
  prefix: 'FX',
  isFinal: true,
  ...shape(true),
})
// For 5 pieces: 5 defective fewer with the repairer, 5 qualified more in the warehouse.
repairIn.rules = rules(
  bill => bill.repairerId,
  bill => bill.invId,
  qualified,
)
