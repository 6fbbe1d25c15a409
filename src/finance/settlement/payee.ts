import {digits, inputRow} from '@/component/forms/form-store'
import {EditStore, type SaveRequest} from '@/component/screens/edit-screen'
import {editSheet} from '@/component/screens/edit-sheet'
import {store} from '@/core/store'

export type Payee = {card?: string; bank?: string}

/** Where the money goes to; kept by whoever has asked. */
@store
export class PayeeAccountSheetStore extends EditStore<keyof Payee, Payee> {
  protected rows(payee?: Payee) {
    return [
      inputRow<keyof Payee>('card', '银行卡号', payee?.card, {...digits, autoFocus: true}),
      inputRow<keyof Payee>('bank', '开户行', payee?.bank),
    ]
  }
  protected async write({jsonParam}: SaveRequest) {
    return {data: jsonParam} as any
  }
}

export const enterPayee = editSheet<PayeeAccountSheetStore, Payee>(PayeeAccountSheetStore, {
  title: '添加收款账户',
  maskClosable: false,
  result: ({data: {card, bank}}) => ({card, bank}),
})
