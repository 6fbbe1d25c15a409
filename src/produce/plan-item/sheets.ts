import type {About} from '@/component/screens/edit-sheet'
import {openProcessBill, stockIn, takeMaterial} from '@/process'
import {ProductionPlanModifyView} from '../plan-operations/modifySheet'
import {ProductionPlanTransmitView} from '../plan-operations/transmitSheet'
import type {ProcessProgress} from './planRow'

type Sheet<Params> = (params: Params & About) => unknown

/** The sheets that a plan's card opens. Most belong to another folder. */
export const planSheets = {
  /** Sends one process of a plan out, and takes back what was done. */
  ProcessBillView: openProcessBill as Sheet<{
    processItem: ProcessProgress
    producePlanId: number
    processId: number
    /** 0 after the last process. */
    nextProcessId: number
    isLastItem: boolean
    /** What the sheet of the next process, or of the stocking in, says in its head. */
    nextAbout: string
    type?: 'receive'
  }>,
  /** Stocks finished garments in. */
  ProducePurinView: stockIn as Sheet<{producePlanId: number; productId: number}>,
  TakeMaterialView: takeMaterial as Sheet<{
    isBack: boolean
    producePlanId: string
    accessoriesTakenStrategy: number
    /** For what there is too little of. */
    onPurchase: (isAccessories: boolean, rule?: number) => void
  }>,
  ProductionPlanModifyView,
  /** Hands work that was sent out on to another factory or worker. */
  ProductionPlanTransmitView,
}
