import {DictCodes} from '@/core/enums'
import {permissionMap} from '@/core/permissionMap'

const {colorManger, sizeManger} = permissionMap.workbench.basic

/** A garment colour or size. */
export type ColorSize = {
  id: number
  codeValue: string
  codeName: string
  /** The user's own short code. */
  bizCode?: string
  flag: number
  ver?: number
  showOrder?: number
  /** The name's pinyin. */
  namepy?: string
}

const color = {noun: '颜色', typeId: DictCodes.Color, rights: colorManger}
const size = {noun: '尺码', typeId: DictCodes.Size, rights: sizeManger}

/** Both are kept in the same way. */
export const kindOf = (isSize?: boolean) => (isSize ? size : color)
