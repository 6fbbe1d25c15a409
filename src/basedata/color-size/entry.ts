import type {Answered} from '@/core/api'
import {DictCodes} from '@/core/enums'
import {permissionMap} from '@/core/permissionMap'

const {colorManger, sizeManger} = permissionMap.workbench.basic

/** A garment colour or size. */
export type ColorSize = Answered<'dict'>

const color = {noun: '颜色', typeId: DictCodes.Color, rights: colorManger}
const size = {noun: '尺码', typeId: DictCodes.Size, rights: sizeManger}

/** Both are kept in the same way. */
export const kindOf = (isSize?: boolean) => (isSize ? size : color)
