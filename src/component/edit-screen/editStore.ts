import {type FormItemFields, FormStore} from '@/component/form-store'
import {useGlobalData} from '@/core/inject'
import {PermissionSvc} from '@/core/permissionSvc'
import {SaveKey} from '@/core/saveKey'
import {store} from '@/core/store'

export type Id = number | string

/**
 * One record that is entered or changed. A store names its rows, and how its record is read and saved; a record opened
 * by its id can be saved only after it has come.
 */
@store
export class EditStore<Key extends string = string, R extends object = any> extends FormStore<Key> {
  id?: Id
  /** As the server gave it; nothing for a new one. */
  record?: R
  isReady = false
  private saveKey = new SaveKey()

  /** The form's rows, filled from the record where there is one. */
  protected rows(_record?: R): FormItemFields<Key>[] {
    return []
  }
  protected async read(_id: Id): Promise<R | undefined> {
    return undefined
  }
  /** What is sent: as a rule the rows' values, with the record's id. Fails with the message for the user. */
  protected content(): object {
    return {...(this.id !== undefined && {id: this.id}), ...this.params}
  }
  protected async write(_content: object, _hashKey: string): Promise<any> {}

  /** What the role needs to change a record; a new one is allowed where its list offers it. */
  protected updateRight?: {id: string}
  get canSave() {
    return this.id === undefined || !this.updateRight || useGlobalData(PermissionSvc).hasPermission(this.updateRight.id)
  }
  get hasChanged() {
    return !!this.changedItems
  }

  async open(id?: Id) {
    this.begin(id)
    const record = id === undefined ? undefined : await this.read(id)
    if (id !== undefined && !record) throw new Error('没有找到这条记录，可能已被删除')
    this.show(record)
  }
  private begin(id?: Id) {
    this.id = id
    this.isReady = false
  }
  protected show(record?: R) {
    this.record = record
    this.mainItems = this.rows(record).map(row => this.getFormItem(row))
    this.initialedAndCache()
    this.isReady = true
  }

  /** Answers what the server answered. */
  async save() {
    if (!this.isReady) throw new Error('数据还没有加载完成，请稍后再试')
    const content = this.content()
    const answer = await this.saveKey.send(content, hashKey => this.write(content, hashKey))
    this.initialedAndCache()
    return answer
  }
}
