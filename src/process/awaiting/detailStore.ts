import {type ColorsAndSizes, sumByCell} from '@/component/quantities/quantity-grid'
import {DetailStore, type Id} from '@/component/screens/detail-screen'
import {ProduceApi} from '@/core/api'
import type {BillType} from '@/core/enums'
import {PermissionSvc} from '@/core/permissionSvc'
import {store} from '@/core/store'
import {type AwaitedBill, type AwaitedLine, awaitedKind, type Come} from './kinds'

export type AwaitedStyle = ColorsAndSizes & {matProductId?: number; matProductCode?: string; matProductName?: string}

/** What has come at one time; its quantities are read when it is first opened. */
export type PurInRecord = {
  id: Id
  flag: number
  ver?: number
  createdDate?: string
  totalNum?: number
  isOpen: boolean
  cells?: ReadonlyMap<string, string>
}

/** A bill whose goods are awaited, with the records of what has come. */
@store
export class WattingForPurInDetailStore extends DetailStore<AwaitedBill['mainBean'], AwaitedLine> {
  billType?: BillType
  matProductInfo?: AwaitedStyle
  purInList: PurInRecord[] = []

  constructor(
    private produceApi: ProduceApi,
    private permissionSvc: PermissionSvc,
  ) {
    super()
  }
  setType(billType?: BillType) {
    this.billType = billType
  }
  get kind() {
    return awaitedKind(this.billType, this.produceApi)
  }
  get canAdd() {
    return Number(this.record?.flag) === 1 && this.permissionSvc.hasPermission(this.kind.rights.add.id)
  }
  get canInvaild() {
    return this.permissionSvc.hasPermission(this.kind.rights.invaild.id)
  }

  protected async read(id: Id) {
    const {bill, records} = this.kind.api
    const answer = await bill({id, wrapper: true})
    const {data} = await records({relBillId: id, pageSize: 0, wrapper: true})
    return {...answer, data: answer.data && {...answer.data, records: data?.rows ?? []}}
  }
  protected partsOf(data?: AwaitedBill & {records?: Come[]}) {
    this.matProductInfo = data?.matProductInfo
    // What the user has opened stays open.
    const known = new Map(this.purInList.map(({id, isOpen, cells}) => [id, {isOpen, cells}]))
    this.purInList = (data?.records ?? []).map(record => ({...record, ...(known.get(record.id) ?? {isOpen: false})}))
    return super.partsOf(data)
  }

  async toggle(record: PurInRecord) {
    if (!record.cells) {
      const {data} = await this.kind.api.record({id: record.id})
      this.setCells(record, sumByCell(data?.details ?? []))
    }
    this.flip(record)
  }
  private setCells(record: PurInRecord, cells: PurInRecord['cells']) {
    record.cells = cells
  }
  private flip(record: PurInRecord) {
    record.isOpen = !record.isOpen
  }
  async invalidatePurinBill({id, ver}: PurInRecord, sure: string) {
    await this.kind.api.invalidate({id, ver, sure})
  }
}
