import {UserApi} from '@/core/api'
import {permissionMap} from '@/core/permissionMap'
import {PermissionSvc} from '@/core/permissionSvc'
import {PermissionCtrlBitOptions} from '@/core/sensitiveSvc'
import {store} from '@/core/store'

const {None, READ, ADD_WRITE, EDIT_WRITE} = PermissionCtrlBitOptions
const all = READ | ADD_WRITE | EDIT_WRITE

/** A column that not everybody may see, with a role's rights to it. */
export type ColumnRight = {
  columnName: string
  columnLabel: string
  ctrlBit: number | string
  /** 0 where the user may not give it, since he hasn't got it himself. */
  editable?: number
}

/** What of the sensitive columns a role may use: all, or nothing. */
@store
export class SensitiveSettingStore {
  id = ''
  source: ColumnRight[] = []

  constructor(
    private userApi: UserApi,
    private permissionSvc: PermissionSvc,
  ) {}

  setId(id: number | string) {
    this.id = String(id)
  }
  canChange({editable}: ColumnRight) {
    return editable !== 0 && this.permissionSvc.hasPermission(permissionMap.mine.roleManger.update.id)
  }
  isOn({ctrlBit}: ColumnRight) {
    return Number(ctrlBit) === all
  }

  async fetchData() {
    const {data} = await this.userApi.getRoleColumnConfig({roleId: this.id})
    this.show(data?.rows ?? [])
  }
  private show(rows: ColumnRight[]) {
    this.source = rows
  }
  /** The server takes the role's whole list. */
  async save(columnName: string, isOn: boolean) {
    const ctrlBit = isOn ? all : None
    const columns = this.source.map(column => (column.columnName === columnName ? {...column, ctrlBit} : column))
    await this.userApi.saveRoleColumnConfig({jsonParam: {roleId: this.id, columns}})
    this.show(columns)
  }
}
