import {AlertModal} from '@/component/dialogs/alert'
import type {Id} from '@/component/screens/edit-screen'
import {useGlobalData} from '@/core/inject'
import {PrintApi} from '@/print/printApi'
import {PrintStore} from '@/print/printStore'

/** Bills are printed through the PC print program; without one nothing offers it. */
export const printConfigId = () => useGlobalData(PrintStore).PCConfig?.id

/** Asks in which form a bill of work sent out is wanted. Answers what prints it; nothing where it isn't wanted. */
export async function askOutBillPrint(id: Id, question: string) {
  let print: (() => Promise<unknown>) | undefined
  const bill = {printConfigId: printConfigId(), billId: id, id}
  const api = new PrintApi()
  await AlertModal.alert({
    title: question,
    maskClosable: false,
    buttons: [
      {text: '打印', onPress: () => (print = () => api.printProcessOutBill(bill))},
      {text: '打印PDF', onPress: () => (print = () => api.printProcessOutBillPDF(bill))},
      {text: '取消'},
    ],
  })
  return print
}

export const printReceiveBill = (id: Id) =>
  new PrintApi().printProcessReceiveBill({printConfigId: printConfigId(), billId: id})
