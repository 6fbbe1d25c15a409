import {messageOf} from '@/component/dialogs/busy'
import {chooseRow, digits, type FormItemFields, inputRow} from '@/component/forms/form-store'
import {EditStore, type SaveRequest} from '@/component/screens/edit-screen'
import {UserApi} from '@/core/api'
import {refusalOf} from '@/core/request/errors'
import {SavedBefore} from '@/core/saveKey'
import {store} from '@/core/store'

type AccountSet = {id: string; name: string}
type Link = {id?: number; clientPhone?: string; bizSn?: string; bizUnitId?: string; bizUnitName?: string}
type Key = 'mobile' | 'hfnSN' | 'account'

const syncFlag = 'sync_data_from_hfn_flag'

/** The account set of the shop edition to which the factory is linked, once and for good. */
@store
export class HFNBindStore extends EditStore<Key, Link> {
  accountsetsMap = new Map<string, AccountSet[]>()
  searchToken = ''
  isSynced = false
  protected hasDefaults = true
  protected readonly isFinal = true

  constructor(private userApi: UserApi) {
    super()
  }
  protected rows(link?: Link): FormItemFields<Key>[] {
    const disabled = !!link?.id
    const account = {id: link?.bizUnitId, name: link?.bizUnitName}
    return [
      inputRow('mobile', '手机号', link?.clientPhone, {keyboardType: 'phone-pad', disabled}),
      inputRow('hfnSN', '禾帆编号', link?.bizSn, {...digits, disabled}),
      chooseRow('account', '账套', account, {disabled, arrowHidden: disabled, handler: () => this.onChoose?.()}),
    ]
  }
  /** Asks for the account set, in a sheet that the screen shows. */
  onChoose?: () => void
  setChooser(choose: () => void) {
    this.onChoose = choose
  }

  protected async read() {
    const answer = await this.userApi.hfnLinkList()
    const [first] = answer.data?.rows ?? []
    if (!first) return {...answer, data: {}}
    await this.fetchSyncFlag()
    return {...answer, data: {...JSON.parse(first.linkProps), id: first.id, clientPhone: first.clientPhone}}
  }
  private async fetchSyncFlag() {
    const {data} = await this.userApi.sysParamVal({codes: syncFlag, domainKind: 'business', ownerKind: '7'})
    this.setSynced(String(data?.[syncFlag]) === '1')
  }
  private setSynced(isSynced: boolean) {
    this.isSynced = isSynced
  }
  get isLinked() {
    return !!this.record?.id
  }
  get canSave() {
    return !this.isLinked
  }

  get hfnSN(): string {
    return this.params.hfnSN ?? ''
  }
  get accountsLoad() {
    return this.accountsetsMap.has(this.hfnSN)
  }
  get accounts() {
    return (this.accountsetsMap.get(this.hfnSN) ?? []).filter(({name}) => name.includes(this.searchToken))
  }
  setSearchToken(text: string) {
    this.searchToken = text
  }
  async fetchAccountsets() {
    const {hfnSN} = this
    if (hfnSN.length < 8) throw new Error('请输入正确的禾帆编号!')
    const {data} = await this.userApi.hfnAccountSet({bizSn: hfnSN})
    if (data?.rows) this.keepAccounts(hfnSN, data.rows)
  }
  private keepAccounts(hfnSN: string, rows: AccountSet[]) {
    this.accountsetsMap.set(hfnSN, rows)
  }
  chooseAccount({id, name}: {id?: unknown; name?: string}) {
    this.updateItemPropsForKey('account', {value: name, paramValue: id})
  }
  /** An account set belongs to its customer number. */
  updateItemPropsForKey(key: Key, props: Partial<FormItemFields<Key>>) {
    const {hfnSN} = this
    super.updateItemPropsForKey(key, props)
    if (key === 'hfnSN' && this.hfnSN !== hfnSN) this.chooseAccount({id: '', name: ''})
  }

  get accountName() {
    return this.itemPropsForKey<string>('account', 'value')
  }
  protected content() {
    const {mobile, account} = this.params
    if (!this.hfnSN || !account) throw new Error('请选选择要绑定的账套')
    return {bizSn: this.hfnSN, bizUnitId: account, bizUnitName: this.accountName, clientPhone: mobile}
  }
  protected write({jsonParam, hashKey}: SaveRequest) {
    return this.userApi.hfnLink({...jsonParam, hashKey})
  }
  /** What is bound already, by a press whose answer was lost or by somebody else, is shown in place of what isn't. */
  async save() {
    try {
      return await super.save()
    } catch (error) {
      if (!(error instanceof SavedBefore) && refusalOf(error) !== 'exists') throw error
      await this.open()
      throw new Error(messageOf(error), {cause: error})
    }
  }
  async syncHFNData() {
    await this.userApi.syncHFNData()
  }
}
