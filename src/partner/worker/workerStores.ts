import {chooseRow, digits, inputRow, joined, type Named} from '@/component/forms/form-store'
import {EditStore, type Id, type SaveRequest} from '@/component/screens/edit-screen'
import {MasterStore} from '@/component/screens/master-list'
import {type Answered, StaffApi} from '@/core/api'
import {permissionMap} from '@/core/permissionMap'
import {store} from '@/core/store'

const {worker: rights} = permissionMap.mine
const staffType = 2

const digitsOf = (phone?: unknown) => String(phone ?? '').replace(/\D/g, '')

/** Somebody who is paid by the piece, with what he can do and where his wages go. */
export type Worker = Answered<'staff'> & {
  /** Joined by commas. */
  processNames?: string
}

@store
export class WorkerListStore extends MasterStore<Worker> {
  protected rights = rights
  readonly hasDisabledSwitch = true

  constructor(private staffApi: StaffApi) {
    super()
  }
  protected params() {
    return {...super.params(), staffType}
  }
  protected get operations() {
    const {fetchStaffList: list, enableStaff: enable, disableStaff: disable} = this.staffApi
    return {list, enable, disable}
  }
  /** The address of a picture: who scans it joins the factory. */
  async createInviteCode(): Promise<string> {
    return (await this.staffApi.createInviteCode()).data?.val ?? ''
  }
  shareParam() {
    return this.staffApi.inviteWorkerShareParam()
  }
}

@store
export class WorkerDetailStore extends EditStore<keyof Worker, Worker> {
  protected rights = rights
  private sentPhone = ''
  /** The process that a chooser of workers asks for. */
  private wantedFor?: Named

  constructor(private staffApi: StaffApi) {
    super()
  }
  setUp({processItem}: {processItem?: Named}) {
    this.wantedFor = processItem
  }
  private chooseProcesses({paramValue}: {paramValue?: string}) {
    this.navigation?.push('ChooseProcessScreen', {
      flowFlag: 'noflow',
      selectedIds: paramValue ? String(paramValue).split(',') : undefined,
      completionHandler: ({data}: {data: Named[]}) => this.updateItemPropsForKey('processIds', joined(data)),
    })
  }
  get canSave() {
    return this.canUpdate
  }
  protected rows(worker?: Worker) {
    const processes = worker ? {id: worker.processIds, name: worker.processNames} : (this.wantedFor ?? {})
    return [
      inputRow('name', '姓名', worker?.name, {isRequired: true}),
      inputRow('phone', '手机号', worker?.phone, {isRequired: true, keyboardType: 'phone-pad'}),
      chooseRow('processIds', '可加工工序', processes, {
        isRequired: true,
        isMultiple: true,
        handler: this.chooseProcesses,
      }),
      inputRow('bankCard', '银行卡', worker?.bankCard, digits),
      inputRow('bankName', '开户行', worker?.bankName),
    ]
  }
  /** One man who is entered twice is paid as two. After a lost answer the one who has his number may be himself. */
  async namesake(): Promise<string> {
    const phone = digitsOf(this.itemPropsForKey('phone', 'value'))
    if (!phone || phone === digitsOf(this.record?.phone) || (this.mayBeSaved && phone === this.sentPhone)) return ''
    const {data} = await this.staffApi.fetchStaffList({staffType, searchToken: phone, pageSize: 0})
    const same = (data?.rows ?? []).find(other => digitsOf(other.phone) === phone && other.id !== this.id)
    if (!same) return ''
    return `${same.name}${same.flag === 1 ? '' : '（已停用）'}也是这个手机号，仍然保存吗？`
  }
  protected read(id: Id) {
    return this.staffApi.fetchStaffDetail({id, wrapper: 'true'})
  }
  protected content() {
    return {staffType, ...this.params}
  }
  protected write(request: SaveRequest) {
    this.sentPhone = digitsOf(request.jsonParam.phone)
    return this.staffApi.updateStaff(request)
  }
}
