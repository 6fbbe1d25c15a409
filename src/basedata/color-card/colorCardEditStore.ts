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
  /** Which colour number it is, and as which version the user has seen it. */
  record?: {id: string; ver?: number}
  inputColor = ''
  /** At first that on which the wheel stands. */
  selectColor = '#ffffff'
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
    this.setRecord(dictItem)
    this.inputColor = dictItem.codeName
    this.selectColor = hexColorOf(dictItem) ?? this.selectColor
  }
  setInputColor(code: string) {
    this.inputColor = code
  }
  setSelectColor(hex: string) {
    this.selectColor = hex
  }

  /** Answers the colour number's ids. */
  async save(): Promise<{val: number; codeValue: string}> {
    const {colorCardId: parentCode, inputColor: codeName, selectColor: hexColor, fabricId} = this
    if (!codeName) throw new Error('请输入颜色代码')
    const {data} = await this.saveKey.send({
      content: () => ({typeId: colorNumberType, parentCode, codeName, props: {hexColor}, ...this.record}),
      post: (colorNum, hashKey) =>
        fabricId
          ? this.fabricApi.appendFabricColor({jsonParam: {fabricId, colorNum}, hashKey})
          : this.dictApi.updateDict({jsonParam: colorNum, hashKey}),
      change: ({data}) => this.setRecord({id: data.val, ver: data.ver}),
    })
    return data
  }
  private setRecord({id, ver}: {id: number; ver?: number}) {
    this.record = {id: String(id), ver}
  }
}
