/** What stands in stock: 1 fabric, 2 accessories, 3 finished goods. */
export type MatType = 1 | 2 | 3

/** What garments are made of, as its tables are called. */
export type Material = 'fabric' | 'accessories'
export const matTypes = {fabric: 1, accessories: 2} as const

/** What fabrics are, and what a style is made of. */
export const [cloth, yarn] = [1, 2] as const

/** Of garments that come back and lie in stock. */
export const [qualified, defective, scrap] = [1, 2, 3] as const
export const qualities = {[qualified]: '合格品', [defective]: '次品', [scrap]: '残品'}

/** A warehouse takes in only the goods that it is for: by what these are, its type. */
export const warehouses: Record<MatType, {typeId: number; name: string}> = {
  1: {typeId: 1, name: '面料仓'},
  2: {typeId: 2, name: '辅料仓'},
  3: {typeId: 4, name: '成品仓'},
}
