import {type FormItemFields, inputRow, quickRow, readRow} from '@/component/forms/form-store'
import {EditStore, type Id, type SaveRequest} from '@/component/screens/edit-screen'
import {MasterStore} from '@/component/screens/master-list'
import {type Answered, FinApi} from '@/core/api'
import {yuan} from '@/core/numberUtil'
import {permissionMap} from '@/core/permissionMap'
import {store} from '@/core/store'

const {balanceAccount} = permissionMap.workbench.fin
const rights = {...balanceAccount, disable: balanceAccount.invaild}

export enum AccountType {
  Cash = 0,
  Wechat = 1,
  Alipay = 2,
  BankCard = 3,
}

export const accountTypes = [
  {id: String(AccountType.BankCard), title: '银行卡'},
  {id: String(AccountType.Alipay), title: '支付宝'},
  {id: String(AccountType.Wechat), title: '微信'},
  {id: String(AccountType.Cash), title: '现金'},
]

/** Where the factory keeps its money. */
export type FinAccount = Answered<'finAccount'> & {balMoney?: number; hasMoved?: 0 | 1}

export const accountName = ({name, acctNo}: {name?: string; acctNo?: string | null}) =>
  [name, acctNo].filter(Boolean).join(' ')

@store
export class BalanceAccountStore extends MasterStore<FinAccount> {
  protected rights = rights
  constructor(private finApi: FinApi) {
    super()
  }
  protected get operations() {
    const {finAccountList: list, enableFinAccount: enable, disableFinAccount: disable} = this.finApi
    return {list, enable, disable}
  }
  /** It stays in sight until the next load. */
  protected get isByFlag() {
    return false
  }
}

type Key = 'typeId' | 'name' | 'bankName' | 'acctNo' | 'money' | 'balMoney'

@store
export class BalanceAccountDetailStore extends EditStore<Key, FinAccount> {
  protected rights = rights
  /** One that is disabled. */
  protected readonly showsVoid = true

  constructor(private finApi: FinApi) {
    super()
  }
  /** Whoever may not change an account can't enter one either. */
  get canSave() {
    return this.canUpdate
  }
  protected rows(account?: FinAccount): FormItemFields<Key>[] {
    const isBank = account?.typeId === AccountType.BankCard
    const typeId = account?.typeId === undefined ? undefined : String(account.typeId)
    return [
      quickRow('typeId', '账户类型', typeId, accountTypes, {isRequired: true}),
      inputRow('name', '账户名称', account?.name, {isRequired: true}),
      inputRow('bankName', '开户行', account?.bankName, {hidden: !isBank}),
      inputRow('acctNo', '账号', account?.acctNo, {isRequired: true}),
      // What was typed wrong can be corrected until money has gone through the account.
      ...(account?.hasMoved
        ? []
        : [inputRow<Key>('money', '初始金额', account?.money, {group: '2', keyboardType: 'numbers-and-punctuation'})]),
      ...(account ? [readRow<Key>('balMoney', '余额', yuan(account.balMoney), {group: '2'})] : []),
    ]
  }
  updateItemPropsForKey(key: Key, props: Partial<FormItemFields<Key>>) {
    super.updateItemPropsForKey(key, props)
    if (key === 'typeId' && props.paramValue !== undefined)
      super.updateItemPropsForKey('bankName', {hidden: props.paramValue !== String(AccountType.BankCard)})
  }
  /** What is in it follows from its payments: nobody types it. */
  protected content() {
    const {balMoney, ...account} = this.params
    return account
  }
  protected read(id: Id) {
    return this.finApi.finAccountDetail({id, wrapper: true})
  }
  protected write(request: SaveRequest) {
    return this.finApi.updateFinAccount(request)
  }
}
