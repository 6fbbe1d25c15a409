import type {MaterialTitle} from '@/core/bizParamsStore'
import {DictCodes} from '@/core/enums'
import {permissionMap} from '@/core/permissionMap'

const {basic} = permissionMap.workbench

export type CodeTable = {name: MaterialTitle; typeId: DictCodes; rights: typeof basic.unit}

/** The factory's short lists of names, by the key under which they are opened. */
export const codeTables = {
  unit: {name: '成衣单位', typeId: DictCodes.ProductUnit, rights: basic.unit},
  standard: {name: '执行标准', typeId: DictCodes.ExecutiveStandards, rights: basic.executiveStandard},
  safeclass: {name: '安全类别', typeId: DictCodes.SecurityCategory, rights: basic.safeClass},
  specialprocess: {name: '特殊工艺', typeId: DictCodes.SpecialProcess, rights: basic.specialprocess},
  spec: {name: '辅料规格', typeId: DictCodes.AccessoriesSpec, rights: basic.accessoriesSpec},
  fabricClass: {name: main => `${main}类别`, typeId: DictCodes.FabricClass, rights: basic.fabricClass},
  fabricUnit: {name: main => `${main}单位`, typeId: DictCodes.FabricUnit, rights: basic.fabricUnit},
  accessoriesClass: {name: '辅料类别', typeId: DictCodes.AccessoriesClass, rights: basic.accessoriesClass},
  accessoriesUnit: {name: '辅料单位', typeId: DictCodes.AccessoriesUnit, rights: basic.accessoriesUnit},
  ingredient: {name: main => `${main}成分`, typeId: DictCodes.Ingredient, rights: basic.fabricSpec},
  pinType: {name: '针型管理', typeId: DictCodes.PinType, rights: basic.pinType},
  accessoriesColor: {name: '辅料颜色', typeId: DictCodes.AccessoriesColor, rights: basic.accessoriesColor},
} satisfies Record<string, CodeTable>

export type CodeTableKey = keyof typeof codeTables
