import type {Material} from '../../fixed/goods'
import type {Books} from '../../store/books'
import {namesOf} from '../../store/captions'
import {join, name, type Row, type Sql, sql} from '../../store/db'
import {someOf} from '../../store/names'
import {Refusal} from '../../store/refusal'
import {infoOf, referrers} from '../../store/tables'

/** What tells the SKUs of a material apart, as bills name it; the ledger calls it `spec1` and `spec2`. */
export const skuFields = {fabric: ['colorId'], accessories: ['spec1Id', 'spec2Id']} as const

/** Those that a save leaves out although they are in stock or on a bill. */
export function usedSkus(books: Books, material: Material, materialId: number, skus: Row[]): Row[] {
  const keyOf = (sku: Row) => skuFields[material].map(field => sku[field]).join()
  const left = new Set(skus.map(keyOf))
  const gone = books.linesOf(material, 'details', materialId).filter(sku => !left.has(keyOf(sku)))
  return gone.filter(
    sku => isUsed(books, material, materialId, sku) || stylesWith(books, material, materialId, sku).length,
  )
}

/** What is in stock, on a bill or in a style goes on coming in its colour and measure: garments need it, and nobody could buy it. */
export function refuseRemoval(books: Books, material: Material, materialId: number, skus: Row[]) {
  const [used] = usedSkus(books, material, materialId, skus)
  if (!used) return
  const ids = skuFields[material].map(field => used[field])
  const names = namesOf(books.db, 'dict', ids)
  const name = ids.map(id => names.get(id)).join(' ')
  const styles = stylesWith(books, material, materialId, used)
  throw new Refusal(
    styles.length ? `款号${someOf(styles)}使用“${name}”，不能去掉` : `“${name}”已有库存或单据，不能去掉`,
  )
}

/** Whose garments take it. */
const stylesWith = ({db}: Books, material: Material, materialId: number, sku: Row): string[] =>
  db
    .all(
      sql`select distinct label from ${name(`style_${material === 'fabric' ? 'fabrics' : 'accessories'}`)} line
      join style on style.id = billId where ${name(`${material}Id`)} = ${materialId}
        and ${isSku(material, sku, skuFields[material])} order by style.id desc`,
    )
    .map(({label}) => label)

const isSku = (material: Material, sku: Row, columns: readonly string[]) =>
  join(
    columns.map((column, i) => sql`${name(column)} = ${sku[skuFields[material][i] ?? '']}`),
    ' and ',
  )

function isUsed({db}: Books, material: Material, materialId: number, sku: Row): boolean {
  const fields = skuFields[material]
  const isSame = (columns: readonly string[]) => isSku(material, sku, columns)
  const booked = sql`select 1 from stock_move where matId = ${materialId} and ${isSame(['spec1', 'spec2'].slice(0, fields.length))}
    group by billId having sum(num) <> 0`
  const listed = referrers(material).flatMap(({owner, place, isLine, column}): Sql[] => {
    const {kind, lists} = infoOf(owner)
    const columns = lists.find(list => list.table === place)?.columns.map(column => column.name) ?? []
    if (!kind.bill || !isLine || !fields.every(field => columns.includes(field))) return []
    return [
      sql`select 1 from ${name(place)} line join ${name(owner)} owner on owner.id = line.billId
        where ${name(column)} = ${materialId} and ${isSame(fields)} and owner.flag >= 0`,
    ]
  })
  return [booked, ...listed].some(query => db.get(sql`${query} limit 1`))
}
