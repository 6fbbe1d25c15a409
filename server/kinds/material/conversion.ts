import type {StockMove} from '../../ledger/post'
import type {Books} from '../../store/books'
import {anyOf, name, type Row, sql} from '../../store/db'
import {fromInt, toInt} from '../../store/num'
import {Refusal} from '../../store/refusal'
import {newId} from '../../store/write'
import {fabricBaseUnit} from '../basedata/parameter'
import {usagesOf} from './units'

/** Cloth that is bought in another unit than the factory's own: whether that is converted decides what it is kept in. */
const clothInOtherUnits = (books: Books) =>
  books.db.all(sql`select id, name, stockConversionRate from fabric where factoryId = ${books.who.factoryId}
    and ifnull(typeId, 1) = 1 and numUnit <> ${Number(fabricBaseUnit(books).codeValue)}`)

/** What speaks against keeping cloth in another unit from now on: where some lies, or which plan has taken some. */
export function clothInTheWay(books: Books): string | undefined {
  const {db} = books
  const ids = anyOf(clothInOtherUnits(books).map(cloth => cloth.id))
  const lying = db.get(sql`select fabric.name, inventory.name place from stock join fabric on fabric.id = matId
    join inventory on inventory.id = holder where matId ${ids} and num <> 0`)
  if (lying) return `“${lying.place}”还有“${lying.name}”，按现在的单位计数，不能更改换算设置。请先用完它，或调整为0`
  const taken = db.get(sql`select fabric.name, billNo from progress join producePlan plan on plan.id = forBill
    join fabric on fabric.id = part
    where part ${ids} and step in ('issued', 'toppedUp') and num <> 0 and plan.flag in (0, 1)`)
  if (taken) return `生产计划${taken.billNo}已领用“${taken.name}”，按现在的单位计数，不能更改换算设置。请先结束它`
}

/** From now on these are kept in another unit. */
export const countAnew = ({db}: Books, cloths: number[]) =>
  db.run(sql`update fabric set countedSince = ${newId(db)} where id ${anyOf(cloths)}`)

/**
 * Garments go on taking the same cloth: 0.25 kg are 1 m where a kilogram gives four. Answers what that makes of the cloth
 * that lies at factories.
 */
export function convertCloth(books: Books, isOn: boolean): StockMove[] {
  const {db} = books
  const cloths = new Map(clothInOtherUnits(books).map(cloth => [cloth.id, cloth]))
  const converted = (amount: number, {stockConversionRate}: Row, digits: number) => {
    const rate = fromInt(stockConversionRate, 6)
    return toInt((fromInt(amount, digits) * (isOn ? rate : 1 / rate)).toFixed(digits), digits)
  }
  const usages = db.all(sql`select * from ${usagesOf(books, 'fabric', anyOf(cloths.keys()))}`)
  const unknown = usages.find(({matId}) => !cloths.get(matId)?.stockConversionRate)
  if (unknown)
    throw new Refusal(
      `${unknown.label}使用的“${cloths.get(unknown.matId)?.name}”没有换算率，用量无法换算。请先在它的详情里填写换算率`,
    )
  for (const {id, owner, matId, dosage} of usages)
    db.run(sql`update ${name(`${owner}_fabrics`)} set dosage = ${converted(dosage, cloths.get(matId) ?? {}, 6)}
      where id = ${id}`)
  // Whoever has one of them open would save the old amounts.
  for (const [id, [usage]] of Map.groupBy(usages, usage => usage.ownerId)) books.change(usage?.owner, id, {})

  countAnew(books, [...cloths.keys()])
  const away = db.all(sql`select matType, matId, spec1, holder, num from stock
    where matId ${anyOf(cloths.keys())} and num <> 0`)
  return away.flatMap(({num, ...key}) => {
    const cloth = cloths.get(key.matId)
    return cloth?.stockConversionRate ? [{...key, num: converted(num, cloth, 4) - num} as StockMove] : []
  })
}
