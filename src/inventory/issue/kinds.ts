import {type AnswerOf, type ApiMethod, ProduceApi} from '@/core/api'
import {MaterialType} from '@/core/enums'
import {container} from '@/core/inject'
import {PrintApi} from '@/print/printApi'

/** The bills by which material goes to production and comes back; those of accessories are kept apart. */
export type IssueDocument = {
  list: ApiMethod<AnswerOf<ProduceApi['fabricTakenBillList']>>
  read: ApiMethod<AnswerOf<ProduceApi['fabricTakenBillDetail']>>
  save: ApiMethod
  invalidate: ApiMethod
  invalidateReturn: ApiMethod
  print: ApiMethod
}

export function issueDocument(type: MaterialType): IssueDocument {
  const [produce, print] = [container.resolve(ProduceApi), container.resolve(PrintApi)]
  if (type === MaterialType.Accessories)
    return {
      list: produce.accessoriesTakenBillList,
      read: produce.accessoriesTakenBillDetail,
      save: produce.updateAccessoriesTakenBill,
      invalidate: produce.disableAccessoriesTakenBill,
      invalidateReturn: produce.disableAccessoriesTakenRefundBill,
      print: print.printAccessoriesTakenBill,
    }
  return {
    list: produce.fabricTakenBillList,
    read: produce.fabricTakenBillDetail,
    save: produce.updateFabricTakenBill,
    invalidate: produce.disableFabricTakenBill,
    invalidateReturn: produce.disableFabricTakenRefundBill,
    print: print.printFabricTakenBill,
  }
}

const names: Record<string, string> = {0: '发料', 1: '补料', 2: '退料'}
export const returned = 2

/** Whether a bill issues material, tops it up or brings it back. */
export const invInoutTypeName = (type: unknown) => names[String(type)] ?? ''
