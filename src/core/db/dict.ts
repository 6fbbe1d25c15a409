/** An entry of the server's dictionary, as the table `dict` keeps it. */
export type Dict = {
  id: string
  codeName?: string
  codeValue: number
  createDate: string
  /** The name's pinyin initials. */
  namepy?: string
  /** 0: in use. */
  flag: number
  parentCode: number
  rem?: string
  showOrder: number
  /** The kind of entry, a number of `DictCodes`. */
  typeId: number
  unitId: number
  updatedDate?: string
}

export const dictColumns = [
  'id',
  'codeName',
  'codeValue',
  'createDate',
  'namepy',
  'flag',
  'parentCode',
  'rem',
  'showOrder',
  'typeId',
  'unitId',
  'updatedDate',
] as const satisfies (keyof Dict)[]
