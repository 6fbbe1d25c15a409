import {chooseRow, inputRow} from '@/component/forms/form-store'
import {EditStore, type Id, type SaveRequest} from '@/component/screens/edit-screen'
import {DictApi} from '@/core/api'
import {DictCodes} from '@/core/enums'
import {store} from '@/core/store'
import type {CodeEntry} from './commonFormStore'

const units: string[] = [DictCodes.FabricUnit, DictCodes.AccessoriesUnit, DictCodes.ProductUnit]

/** The entry, where there is one already, and its table. */
type Given = Partial<CodeEntry> & {typeId?: number | string; canUpdate?: boolean}

/** An entry of any code table. */
@store
export class CommonFormEditStore extends EditStore<'name' | 'vuzavadId', CodeEntry & {countedIn?: string}> {
  typeId = ''
  private mayUpdate = false

  constructor(private dictApi: DictApi) {
    super()
  }
  /** The list has the whole entry: nothing is left to be read, but for what is counted in a unit. */
  async open(given: Given = {}) {
    this.setTable(given)
    if (given.codeName === undefined) await super.open()
    else await super.open(units.includes(this.typeId) ? {id: given.id} : {info: given as CodeEntry})
  }
  private setTable({typeId = '', canUpdate = false}: Given) {
    this.typeId = String(typeId)
    this.mayUpdate = canUpdate
  }
  get canUpdate() {
    return this.mayUpdate
  }

  protected rows(entry?: CodeEntry) {
    const factory = {id: entry?.vuzavadId, name: entry?.qzCaption?.vuzavadId}
    return [
      inputRow('name', '名称', entry?.codeName, {isRequired: true}),
      ...(this.typeId === DictCodes.SpecialProcess
        ? [
            chooseRow('vuzavadId', '加工厂', factory, {
              isRequired: true,
              dataKey: 'processVuzavad',
              maskClosable: false,
            }),
          ]
        : []),
    ]
  }
  /** Asked before a unit gets another name: what is counted in it isn't converted. */
  get renaming(): string {
    const {codeName, countedIn} = this.record ?? {}
    const name = String(this.itemPropsForKey('name', 'value') ?? '').trim()
    if (!countedIn || !name || name === codeName) return ''
    return `${countedIn}按“${codeName}”计数。改名不换算数量：原来的10${codeName}会变成10${name}。确认改名吗？`
  }

  protected content() {
    const {name: codeName, vuzavadId} = this.params
    return {
      typeId: this.typeId,
      codeName,
      ...(this.typeId === DictCodes.AccessoriesColor && {parentCode: '1'}),
      ...(vuzavadId && {props: {vuzavadId}}),
    }
  }
  protected read(id: Id) {
    return this.dictApi.fetchDictDetail({id, wrapper: 'true'})
  }
  protected write(request: SaveRequest) {
    return this.dictApi.updateDict(request)
  }
}
