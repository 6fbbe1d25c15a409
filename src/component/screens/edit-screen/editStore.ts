import {type FormItemFields, FormStore} from '@/component/forms/form-store'
import type {ScreenNavigation} from '@/component/screens/screen'
import {useGlobalData} from '@/core/inject'
import {PermissionSvc} from '@/core/permissionSvc'
import type {ApiResult} from '@/core/request/client'
import {SaveKey} from '@/core/saveKey'

export type Id = number | string

/** `hashKey` makes the save count once. */
export type SaveRequest = {jsonParam: any; hashKey?: string}

/** What a form's route brings: the record's id, or the record itself as the list has it. Neither for a new one. */
export type RecordParams = {id?: Id; info?: {id: Id; [field: string]: any}}

/**
 * One record that is entered or changed. A store names its rows, and how its record is read and saved; a record opened
 * by its id can be saved only after it has come. Subclasses carry `@store`.
 */
export abstract class EditStore<Key extends string = string, R extends object = any> extends FormStore<Key> {
  /** Nothing for a new one. */
  id?: Id
  /** As the server gave it. */
  record?: R
  isReady = false
  isSaving = false
  protected rights?: {update: {id: string}}
  /** For rows whose value is chosen on a screen of its own. */
  protected navigation?: ScreenNavigation
  private saveKey = new SaveKey()
  private enteredAtStart = ''

  /** The form's rows, filled from the record where there is one. */
  protected abstract rows(record?: R): FormItemFields<Key>[]
  protected read?(id: Id): Promise<ApiResult>
  protected abstract write(request: SaveRequest): Promise<ApiResult>

  /** What is sent: as a rule the rows' values, with the record's id. Fails with the message for the user. */
  protected content(): object {
    return {id: this.id, ...this.params}
  }
  protected request(content: object, hashKey: string): SaveRequest {
    return {jsonParam: content, hashKey}
  }
  /** What is entered outside the rows; a change there is one of the record too. */
  protected get entered(): unknown {
    return undefined
  }

  setNavigation(navigation: ScreenNavigation) {
    this.navigation = navigation
  }

  get isNew() {
    return this.id === undefined
  }
  get canUpdate(): boolean {
    return !this.rights || useGlobalData(PermissionSvc).hasPermission(this.rights.update.id)
  }
  /** Whoever gets to see the form of a new record may save it: its list offers it by right. */
  get canSave(): boolean {
    return this.isNew || this.canUpdate
  }
  get hasChanged(): boolean {
    return !!this.changedItems || textOf(this.entered) !== this.enteredAtStart
  }

  async open({id, info}: RecordParams = {}) {
    this.begin(info?.id ?? id)
    const record = info ?? (id === undefined ? undefined : (await this.read?.(id))?.data)
    if (id !== undefined && !record) throw new Error('没有找到这条记录，可能已被删除')
    this.show(record)
  }
  private begin(id?: Id) {
    this.id = id
    this.isReady = false
  }
  protected show(record?: any) {
    this.record = record
    this.mainItems = this.rows(record).map(row => this.getFormItem(row))
    this.keepAsSaved()
    this.isReady = true
  }
  private keepAsSaved() {
    this.initialedAndCache()
    this.enteredAtStart = textOf(this.entered)
  }

  async save() {
    if (!this.isReady) throw new Error('数据还没有加载完成，请稍后再试')
    const content = this.content()
    const answer = await this.saveKey.send(content, hashKey => this.write(this.request(content, hashKey)))
    this.keepAsSaved()
    return answer
  }
  setSaving(isSaving: boolean) {
    this.isSaving = isSaving
  }
}

const textOf = (entered: unknown) => JSON.stringify(entered) ?? ''
