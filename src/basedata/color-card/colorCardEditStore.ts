import {DictApi, FabricApi} from '@/core/api'
import {SaveKey} from '@/core/saveKey'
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
export class ColorCardEditStore {
  colorCardId = ''
  id = ''
  inputColor = ''
  selectColor?: string
  fabricId?: number | string
  private saveKey = new SaveKey()

  constructor(
    private dictApi: DictApi,
    private fabricApi: FabricApi,
  ) {}

  setup({colorCardId = '', fabricId, dictItem}: ColorNumberParams) {
    this.colorCardId = String(colorCardId)
    this.fabricId = fabricId
    if (!dictItem) return
    this.id = String(dictItem.id)
    this.inputColor = dictItem.codeName
    this.selectColor = hexColorOf(dictItem)
  }
  setInputColor(code: string) {
    this.inputColor = code
  }
  setSelectColor(hex: string) {
    this.selectColor = hex
  }

  /** Answers the colour number's ids. */
  async save(): Promise<{val: number; codeValue: string}> {
    const {id, colorCardId: parentCode, inputColor: codeName, selectColor: hexColor, fabricId} = this
    if (!hexColor) throw new Error('请选择颜色')
    if (!codeName) throw new Error('请输入颜色代码')
    const colorNum = {typeId: colorNumberType, parentCode, codeName, props: {hexColor}, ...(id && {id})}
    const {data} = await this.saveKey.send(colorNum, hashKey =>
      fabricId
        ? this.fabricApi.appendFabricColor({jsonParam: {fabricId, colorNum}, hashKey})
        : this.dictApi.updateDict({jsonParam: colorNum, hashKey}),
    )
    return data
  }
}
