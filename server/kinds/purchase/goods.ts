import {DictCodes} from '@/core/enums'
import {colorNumberType} from '../../fixed/dictTypes'
import {type Material, matTypes} from '../../fixed/goods'
import type {StockMove} from '../../ledger/post'
import type {Books} from '../../store/books'
import {name, type Row, sql} from '../../store/db'
import {ref} from '../../store/fields'
import type {Table} from '../../store/kind'
import {lineTable} from '../../store/tables'
import type * as kinds from '..'
import {skuFields} from '../material/skus'

/** The tables of both are alike but for the columns that name the goods: their rules read them as those of fabric. */
export const orderTable = (material: Material) => `${material}PurOrder` as 'fabricPurOrder'
export const billTable = (material: Material) => `${material}PurBill` as 'fabricPurBill'
export type RulesOf<T extends Table> = (typeof kinds)[T]['rules']

type Amounts = {num: number; originalNum?: number}

export const isReturn = (_bill: Row, {details = []}: Record<string, Row[]>) =>
  (details as Amounts[]).every(({num, originalNum}) => (originalNum || num) < 0)

/** What was ordered is received, and what is left over goes back, whoever and whatever was disabled since. */
export const isOwed = (bill: Row, lines: Record<string, Row[]>) => !!bill.relBillId || isReturn(bill, lines)

/** What a running plan takes is bought for it, too. */
const isKnown = (bill: Row, lines: Record<string, Row[]>) => !!bill.producePlanId || isOwed(bill, lines)

/** How the lines of bills name what they buy. In which colours and measures it comes was chosen with the material. */
export const goods = {
  fabric: {
    fabricId: ref('fabric', {need: '面料', specs: ['colorId'], retired: isKnown, search: true}),
    colorId: ref('dict', {of: colorNumberType, title: '色号', retired: true}),
  },
  accessories: {
    accessoriesId: ref('accessories', {need: '辅料', specs: ['spec1Id', 'spec2Id'], retired: isKnown, search: true}),
    spec1Id: ref('dict', {of: DictCodes.AccessoriesSpec, title: '规格', retired: true}),
    spec2Id: ref('dict', {of: DictCodes.AccessoriesColor, title: '颜色', retired: true}),
  },
}
export const unitTypes = {fabric: DictCodes.FabricUnit, accessories: DictCodes.AccessoriesUnit}
export const warehouseTypes = {fabric: 1, accessories: 2}

/** A line that names a material and its SKU. */
export type GoodsLine = {id?: number} & {
  [K in 'fabricId' | 'accessoriesId' | 'colorId' | 'spec1Id' | 'spec2Id']?: number | null
}

export const matIdOf = (material: Material, line: GoodsLine) => line[`${material}Id`] ?? 0

/** The same as the ledgers have it. */
export function skuOf(material: Material, line: GoodsLine): Pick<StockMove, 'matType' | 'matId' | 'spec1' | 'spec2'> {
  const [spec1 = 0, spec2 = 0] = skuFields[material].map(field => line[field] ?? 0)
  return {matType: matTypes[material], matId: matIdOf(material, line), spec1, spec2}
}

export const isSameSku = (material: Material, a: GoodsLine, b: GoodsLine) =>
  JSON.stringify(skuOf(material, a)) === JSON.stringify(skuOf(material, b))

/**
 * Where this user's last bill of the kind was for, among the warehouses of a type; else anybody's last one, so that the
 * first cloth of a new keeper doesn't land among the yarn; else the first of these.
 */
export const usualWarehouse = (books: Books, table: Table, typeId: number): number | undefined =>
  lastWarehouse(books, table, typeId) ??
  books.db.get(sql`select id from inventory where ${fitting(books, typeId)} order by id limit 1`)?.id

const fitting = ({who}: Books, typeId: number) =>
  sql`inventory.factoryId = ${who.factoryId} and inventory.flag = 1 and inventory.typeId = ${typeId}`

function lastWarehouse(books: Books, table: Table, typeId: number, isMeant = sql`true`): number | undefined {
  const {db, who} = books
  return db.get(sql`select invId from
      (select id, invId, createdBy from ${name(table)}
        where +factoryId = ${who.factoryId} and flag > 0 order by id desc limit 500) bill
    join inventory on inventory.id = invId
    where ${fitting(books, typeId)} and ${isMeant}
    order by bill.createdBy = ${who.userId} desc, bill.id desc limit 1`)?.invId
}

/** The same by what is bought: yarn and cloth lie apart. */
export function usualWarehouses(books: Books, table: 'fabricPurBill' | 'fabricPurOrder') {
  return [1, 2].flatMap(typeId => {
    const isOfType = sql`exists (select 1 from ${name(lineTable(table, 'details'))} line
      join fabric on fabric.id = fabricId where billId = bill.id and ifnull(fabric.typeId, 1) = ${typeId})`
    const id = lastWarehouse(books, table, warehouseTypes.fabric, isOfType)
    return id ? {typeId, id, name: books.find('inventory', id).name} : []
  })
}
