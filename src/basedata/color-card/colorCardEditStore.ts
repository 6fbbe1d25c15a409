import {inputRow} from '@/component/forms/form-store'
import {EditStore, type Id, type SaveRequest} from '@/component/screens/edit-screen'
import {DictApi, FabricApi} from '@/core/api'
import {store} from '@/core/store'
import {type ColorNumber, colorNumberType, hexColorOf} from './entries'

export type ColorNumberParams = {
  /** The card's `codeValue`. */
  colorCardId?: number | string
  /** A fabric that is to come in the new colour too. */
  fabricId?: number | string
  /** Absent to add one. */
  dictItem?: ColorNumber
}

@store
export class ColorCardEditStore extends EditStore<'codeName' | 'hexColor', ColorNumber> {
  colorCardId = ''
  fabricId?: number | string

  constructor(
    private dictApi: DictApi,
    private fabricApi: FabricApi,
  ) {
    super()
  }

  setup({colorCardId = '', fabricId, dictItem}: ColorNumberParams) {
    this.colorCardId = String(colorCardId)
    this.fabricId = fabricId
    this.open({info: dictItem})
  }
  get inputColor(): string {
    return this.itemPropsForKey('codeName', 'value') ?? ''
  }
  /** Nothing until one is chosen, be it white. */
  get selectColor(): string {
    return this.itemPropsForKey('hexColor', 'value') ?? ''
  }
  setInputColor(value: string) {
    this.updateItemPropsForKey('codeName', {value})
  }
  setSelectColor(value: string) {
    this.updateItemPropsForKey('hexColor', {value})
  }

  protected rows(color?: ColorNumber) {
    return [
      inputRow('hexColor', '颜色', color && hexColorOf(color), {isRequired: true, missing: '请选择颜色'}),
      inputRow('codeName', '颜色代码', color?.codeName, {isRequired: true, missing: '请输入颜色代码'}),
    ]
  }
  protected read(id: Id) {
    return this.dictApi.fetchDictDetail({id})
  }
  protected content() {
    const {codeName, hexColor} = this.params
    return {typeId: colorNumberType, parentCode: this.colorCardId, codeName, props: {hexColor}}
  }
  protected write({jsonParam, hashKey}: SaveRequest) {
    const {fabricId} = this
    return fabricId
      ? this.fabricApi.appendFabricColor({jsonParam: {fabricId, colorNum: jsonParam}, hashKey})
      : this.dictApi.updateDict({jsonParam, hashKey})
  }
}
