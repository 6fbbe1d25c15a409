import {chooseRow, inputRow} from '@/component/forms/form-store'
import {EditStore, type Id, type SaveRequest} from '@/component/screens/edit-screen'
import {DictApi} from '@/core/api'
import {DictCodes} from '@/core/enums'
import {store} from '@/core/store'
import type {CodeEntry} from './commonFormStore'

/** The entry, where there is one already, and its table. */
type Given = Partial<CodeEntry> & {typeId?: number | string; canUpdate?: boolean}

/** An entry of any code table. */
@store
export class CommonFormEditStore extends EditStore<'name' | 'vuzavadId', CodeEntry> {
  typeId = ''
  private mayUpdate = false

  constructor(private dictApi: DictApi) {
    super()
  }
  /** The list has the whole entry: nothing is left to be read. */
  async open(given: Given = {}) {
    this.setTable(given)
    await super.open(given.codeName === undefined ? {} : {info: given as CodeEntry})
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
