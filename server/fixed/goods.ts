/** What stands in stock: 1 fabric, 2 accessories, 3 finished goods. */
export type MatType = 1 | 2 | 3

/** A warehouse takes in only the goods that it is for: by what these are, its type. */
export const warehouses: Record<MatType, {typeId: number; name: string}> = {
  1: {typeId: 1, name: '面料仓'},
  2: {typeId: 2, name: '辅料仓'},
  3: {typeId: 4, name: '成品仓'},
}
