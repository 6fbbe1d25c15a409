import type {ScreenNavigation} from '@/component/screens/screen'
import {DateUtils} from '@/core/date'
import {EventTypes, emitter} from '@/core/events'
import {valueAtPath} from '@/core/fieldPath'
import {Gone} from '@/core/gone'
import {useGlobalData} from '@/core/inject'
import {specsOf} from '@/core/material/specs'
import {byId, merged} from '@/core/merged'
import {PermissionSvc} from '@/core/permissionSvc'
import type {ApiResult} from '@/core/request/client'
import {type Asked, refusalOf} from '@/core/request/errors'
import {SaveKey} from '@/core/saveKey'
import {Entered, textOf} from '@/core/textOf'
import {type FormItem, type FormItemFields, GoodsFormItemType} from './formItem'
import {comparable, FormStore, isSame} from './formStore'
import {type News, newsOf, newsOfLines, type Said, told} from './news'
import {joined} from './rows'

export type Id = number | string

/** `hashKey` makes the save count once. */
export type SaveRequest = {jsonParam: any; hashKey?: string}

/** What a form's route brings. Nothing for a new record. */
export type RecordParams = {
  id?: Id
  /** The record itself, as the list has it. */
  info?: {id: Id; ver?: number; [field: string]: any}
  /** What a new record begins with, in the form in which one is read. */
  start?: object
}

type Form = {rows: ReturnType<FormStore['snapshot']>; entered: Entered}

/**
 * Of which records the server needn't ask: the user has said that he means it, or what he has chosen. That holds for what
 * the form then held, which `of` tells; without it for all that is entered.
 */
type Meant = {of?: string; ids: number[]; answer?: object}

const isVoid = (record?: {flag?: number}) => record?.flag === -1

/** What `renew` answers where quantities stand in the form as they are now. */
export const newQuantities = '别人刚刚动过这些数量，现在是最新的，您填写的还在，请核对后再保存'

/** Those where others have changed, taken or removed what a new record rests on. */
const moved: unknown[] = ['stale', 'gone', 'no_stock', 'too_much']

/**
 * One record that is entered or changed. A store names its rows, and how its record is read and saved; a record opened
 * by its id can be saved only after it has come. Subclasses carry `@store`.
 */
export abstract class EditStore<Key extends string, R extends object = any, Answer = R> extends FormStore<Key> {
  /** Nothing for a new one. */
  id?: Id
  /** As the server gave it. */
  record?: R
  isReady = false
  isSaving = false
  protected rights?: {update: {id: string}}
  /** For rows whose value is chosen on a screen of its own. */
  protected navigation?: ScreenNavigation
  /** A new record begins with what the server proposes: it is asked for the record 0. */
  protected hasDefaults = false
  /** The form is also where a void bill is read, or a record is only disabled by what makes a bill void. */
  protected readonly showsVoid: boolean = false
  /** What was saved can't be changed, as a payment. */
  protected isFinal = false
  /** The part of what is sent that holds the record's own fields, where its lines stand beside it. */
  protected headerName = ''
  /** The version that the user has seen: the server refuses to save over a newer one. */
  private ver?: number
  /** What of a row its user can change. */
  protected readonly snapshotPaths: string[] = ['value', 'paramValue']
  private saveKey = new SaveKey()
  protected meant: Meant[] = []
  private atStart = new Entered()

  /** The form's rows, filled from the record where there is one. */
  protected abstract rows(record?: R): FormItemFields<Key>[]
  /** Where that is more than the record, as an `Answer` of another form, `show` takes it apart. */
  protected read?(id: Id): Promise<ApiResult<NoInfer<Answer> | undefined>>
  protected abstract write(request: SaveRequest): Promise<ApiResult>

  /**
   * What is sent: as a rule the rows' values. The record's `id` and `ver` are added to it. `time` is that of the press.
   * Fails with the message for the user.
   */
  protected content(_time: string): object {
    return this.params
  }
  protected request(content: object, hashKey: string): SaveRequest {
    return {jsonParam: content, hashKey}
  }
  protected withHeader(content: any, fields: object): object {
    const {headerName} = this
    // An empty row has no value, but its field has a place in this form.
    const rows = Object.fromEntries(this.mainItems.map(({key, propShowKey = key}) => [propShowKey, undefined]))
    return headerName
      ? {...content, [headerName]: {...rows, ...content[headerName], ...fields}}
      : {...rows, ...content, ...fields}
  }
  /** What is entered outside the rows; a change there is one of the record too. */
  protected get entered(): unknown {
    return undefined
  }
  protected setEntered?(entered: any): void
  /** What was entered there, line by line: what others have made of it is told by these words. */
  protected said?(entered: any): Said[]
  /** What tells its lines apart where two people have changed them. */
  protected readonly lineKeys = byId
  /**
   * Reads again what a new record rests on, such as what is still awaited, where others have been quicker. What was typed
   * stays. Answers what the user is told; nothing where all is as it was.
   */
  protected renew?(): Promise<string | undefined>
  /** The figures of it that the user sees: he is told of others only where these are new. */
  protected get basis(): unknown {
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
    return !!this.changedItems || this.atStart.differsFrom(this.entered)
  }
  /** A save was never answered: it may have been done. */
  get mayBeSaved(): boolean {
    return this.saveKey.isUnsure
  }

  async open({id, info, start}: RecordParams = {}) {
    this.begin(info?.id ?? id)
    const record = info ?? (id === undefined ? (start ?? (await this.defaults())) : (await this.read?.(id))?.data)
    if (id !== undefined && !record) throw new Error('没有找到这条记录，可能已被删除')
    this.show(record)
    if (!this.showsVoid && isVoid(this.record)) this.refuseVoid()
  }
  /** Somebody else has made it void while its list was open: nothing is typed for nothing. */
  protected refuseVoid(): never {
    this.isReady = false
    // What is behind still shows it as it was.
    emitter.emit(EventTypes.PerhapsOutdatedEvent)
    throw new Gone('已作废，不能再修改')
  }
  private begin(id?: Id) {
    this.id = id
    this.isReady = false
    this.meant = []
  }
  private async defaults() {
    return this.hasDefaults ? (await this.read?.('0'))?.data : undefined
  }
  protected show(record?: any) {
    this.record = record
    this.ver = record?.ver
    this.mainItems = this.rows(record).map(row => this.getFormItem(row))
    this.keepAsSaved()
    this.isReady = true
  }
  /** A choice that nobody has made yet. It counts as the user's own only once he changes it. */
  protected proposeOnly(key: Key, record?: {id: unknown; name?: string}) {
    const row = this.itemForKey(key)
    if (!record || !row || row.paramValue) return
    Object.assign(row, {value: record.name, paramValue: record.id})
    this.keepAsSaved()
  }
  protected keepAsSaved() {
    this.initialedAndCache(this.snapshotPaths)
    this.atStart = new Entered(this.entered)
  }
  /** The form is that of a saved record from now on, which the next save changes. */
  protected becomes({data}: ApiResult) {
    this.id = data.val ?? data.id
    this.ver = data.ver
  }

  /** Fails as the save would, with the message for the user: nobody is asked about what can't be saved yet. */
  check() {
    this.content(DateUtils.currentTime())
  }
  async save(): Promise<ApiResult> {
    if (!this.isReady) throw new Error('数据还没有加载完成，请稍后再试')
    try {
      return await this.send()
    } catch (error) {
      const refusal = refusalOf(error)
      if (this.isNew && this.renew && moved.includes(refusal)) {
        const before = textOf(this.basis)
        const {hasChanged} = this
        const told = await this.renew()
        // Only what was proposed is another now.
        if (!hasChanged) this.keepAsSaved()
        const news = before && before === textOf(this.basis) ? undefined : told
        if (!news && refusal === 'stale') return this.send()
        if (!news) throw error
        // What is short or gone the server has named.
        throw new Error(refusal === 'stale' ? news : `${(error as Error).message}\n${news}`, {cause: error})
      }
      if (refusal !== 'stale' || !this.canCatchUp) throw error
      const news = await this.catchUp()
      if (!news.length) return this.send()
      throw new Error(told('别人刚刚修改了这条记录：', news, '您的修改还在，请核对后再保存'))
    }
  }
  private async send() {
    const answer = await this.saveKey.send({
      content: time => {
        const content = {...this.content(time), ...this.answers}
        return this.isNew ? content : this.withHeader(content, this.seen)
      },
      post: (content, hashKey) => this.write(this.request(content, hashKey)),
      // Who may only add can't correct what was saved, and is told that it was.
      change: this.isFinal || !this.canUpdate ? undefined : this.becomesSaved,
      form: this.form,
    })
    this.keepAsSaved()
    return answer
  }
  /** What it holds by now. */
  private get form(): Form {
    return {rows: this.snapshot(this.snapshotPaths), entered: new Entered(this.entered)}
  }
  /** Its answer was lost: what was changed since then, by whomever, is another than what had been sent. */
  private becomesSaved(answer: ApiResult, {rows, entered}: Form) {
    this.becomes(answer)
    this.cacheMap.merge(rows)
    this.atStart = entered
  }
  private get seen() {
    return {id: this.id, ver: this.ver}
  }
  /** Voids or ends the record as the form shows it: where others have changed it, theirs is shown first. */
  protected async end(work: (seen: {id?: Id; ver?: number; sure: string}) => Promise<unknown>, sure = '') {
    try {
      await work({...this.seen, sure})
    } catch (error) {
      if (refusalOf(error) !== 'stale' || !this.canCatchUp) throw error
      throw new Error(told('别人刚刚修改了这条记录：', await this.catchUp(), '请核对后再试'))
    }
  }
  insist({ids}: Pick<Asked, 'ids'>, answer?: object) {
    this.meant.push({of: this.text, ids, answer})
  }
  private get answers(): object {
    const {text} = this
    const meant = this.meant.filter(({of = text}) => of === text)
    return Object.assign({sure: meant.flatMap(({ids}) => ids).join()}, ...meant.map(({answer}) => answer))
  }
  /** All that its user sees. */
  private get text() {
    const rows = this.mainItems.map(row => this.snapshotPaths.map(path => comparable(valueAtPath(row, path))))
    return textOf({rows, entered: this.entered, basis: this.basis})
  }
  setSaving(isSaving: boolean) {
    this.isSaving = isSaving
  }

  private get canCatchUp() {
    return !!this.read && !this.isNew && (!!this.setEntered || !this.atStart.differsFrom(this.entered))
  }
  /** Reads anew what somebody else has saved, lays the user's changes on top, and tells what is new. */
  private async catchUp(): Promise<News[]> {
    const {data} = (await this.read?.(this.id as Id)) ?? {}
    if (!data) throw new Error('这条记录已被删除，不能保存')
    const before = textOf(this.basis)
    const news = this.layOver(data)
    return before === textOf(this.basis) ? news : [...news, {told: '与它有关的数量有改动'}]
  }
  private layOver(record: object) {
    const [mine, before] = [this.mainItems, this.mainItems.map(row => ({...row, ...this.cacheMap.get(row.key)}))]
    const [changed, enteredBefore, entered] = [this.changedItems ?? [], this.atStart.text, textOf(this.entered)]
    this.show(record)
    const news = newsOf(before, this.mainItems, mine)
    if (enteredBefore !== this.atStart.text) news.push(...this.newsOfEntered(enteredBefore, entered))
    for (const {key} of changed) {
      const [row, old] = [mine, before].map(rows => rows.findLast(row => row.key === key))
      const theirs = this.itemForKey(key as Key)
      // What can only be read is nobody's to change.
      if (row && old && theirs && theirs.type !== GoodsFormItemType.text)
        this.updateItemPropsForKey(key as Key, laidOver(old, theirs, row))
    }
    if (entered !== enteredBefore)
      this.setEntered?.(
        merged(JSON.parse(enteredBefore), JSON.parse(this.atStart.text), JSON.parse(entered), this.lineKeys),
      )
    return news
  }
  private newsOfEntered(...[before, mine]: string[]): News[] {
    if (!this.said) return [{told: '明细有改动'}]
    const [old, theirs, own] = [before, this.atStart.text, mine].map(
      text => this.said?.(JSON.parse(text || '[]')) ?? [],
    )
    return newsOfLines(old, theirs, own, this.lineKeys)
  }
}

/**
 * What the user has made of a row, over what others have made of it. A choice, its lines and how these are meant belong
 * together; what stands beside them (`paramSubValue`) is a thing of its own.
 */
function laidOver<Key extends string>(old: FormItem<Key>, theirs: FormItem<Key>, mine: FormItem<Key>) {
  const choice = ['value', 'paramValue', 'subValue', 'addtionValue'] as const
  const isMine = choice.some(field => !isSame(old[field], mine[field]))
  const {value, paramValue, chosen, subValue} = isMine ? mine : theirs
  return {
    ...{paramValue, chosen, subValue},
    value: mine.type === GoodsFormItemType.image ? mergedPictures(old, theirs, mine) : value,
    paramSubValue: merged(old.paramSubValue, theirs.paramSubValue, mine.paramSubValue),
    addtionValue: (mine.merge ?? merged)(old.addtionValue, theirs.addtionValue, mine.addtionValue),
    // Sizes of two groups are never mixed.
    ...(mine.isMultiple && isSame(theirs.subValue, mine.subValue) && mergedChoice(old, theirs, mine)),
  }
}

/** Each may have chosen some more. */
function mergedChoice(...rows: [before: FormItem, theirs: FormItem, mine: FormItem]) {
  const [before, theirs, mine] = rows.map(({paramValue, value}) => specsOf(String(paramValue ?? ''), value as string))
  const chosen = merged(before, theirs, mine) ?? []
  const names = rows.some(({addtionValue}) => addtionValue) && {addtionValue: chosen.map(({name}) => name)}
  return {...joined(chosen), ...names}
}

type Picture = {fileid?: string}

/** Both may have added some. */
function mergedPictures(...rows: [before: FormItem, theirs: FormItem, mine: FormItem]) {
  const [before, theirs, mine] = rows.map(({value}) =>
    (value as Picture[]).map(picture => ({...picture, id: picture.fileid})),
  )
  return merged(before, theirs, mine)?.map(({id: _id, ...picture}) => picture)
}
