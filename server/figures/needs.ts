import type {PlanNeed} from '@/core/material/skuLine'
import {numberUtil} from '@/core/numberUtil'
import {type Material, matTypes} from '../fixed/goods'
import {buyers} from '../kinds/material/buyers'
import {conversionSettings, unitsOf} from '../kinds/material/units'
import {warehouseTypes} from '../kinds/purchase/goods'
import type {Books} from '../store/books'
import {namesOf} from '../store/captions'
import {anyOf, type Row, sql} from '../store/db'
import type {RecordOf} from '../store/kind'
import {fromInt, sum} from '../store/num'
import {seenOf} from '../store/proposed'
import {stockUnitNames} from './goodsFacts'
import {addGoods} from './materialFacts'
import {materialNeeds, type Need} from './materialNeeds'
import {attritionOf, materialUse, type Use} from './materialUse'
import {addTaken, netTaken} from './planMaterials'
import {proposedToBuy, proposedToTake} from './proposals'
import type {Rule} from './stillToIssue'
import {skuPrices} from './usage'

type Plan = RecordOf<'producePlan'>

/** What is lost of a quantity that includes it. */
const lostOf = (quantity: number, attrition: number) => numberUtil.toFixed((quantity * attrition) / (1 + attrition), 4)

const ownFields = {
  fabric: ({matId, spec1, dosage, attrition, needed}: Need) => ({
    fabricId: matId,
    colorId: spec1 || undefined,
    fabricDosage: fromInt(dosage, 6),
    stdAttrition: lostOf(fromInt(needed, 4), fromInt(attrition, 6)),
  }),
  accessories: ({matId, spec1, spec2, dosage, attrition}: Need) => ({
    accessoriesId: matId,
    spec1Id: spec1 || undefined,
    spec2Id: spec2 || undefined,
    accessoriesDosage: fromInt(dosage, 6),
    accessoriesAttrition: fromInt(attrition, 6),
  }),
}

const mostNamed = 20

/** How much of what is in stock is kept for other plans, and for which. */
function heldOf({inStock, free, heldFor}: Need) {
  const plans = heldFor()
  return {
    heldNum: fromInt(inStock - free, 4),
    heldPlans: plans.length,
    heldFor: plans.slice(0, mostNamed).map(({billNo, num}) => ({planNo: billNo, num: fromInt(num, 4)})),
  }
}

/** One colour or measure of a material, as a plan needs it. */
export type NeedRow = PlanNeed &
  Partial<ReturnType<typeof ownFields.fabric> & ReturnType<typeof ownFields.accessories>> & {
    stdDosage: number
    takenNum: number
    invLackNum: number
    fabricIngredientName?: string
    /** The same dye goes on. */
    lastTakenBatchNo?: string
    takenBatchNos?: string[]
  }
type Warehouse = {id: number; name: string}
/** Of fabric or of accessories, whichever was asked for. */
export type Needs = {
  fabrics?: NeedRow[]
  /** Where it is bought and comes back to. */
  fabricInventory?: Warehouse
  /** From where it is issued. */
  fabricsFrom?: Warehouse
  fabricsSeen?: string
  fabricsTakenSeen?: string
  accessories?: NeedRow[]
  accessoriesInventory?: Warehouse
  accessoriesFrom?: Warehouse
  accessoriesSeen?: string
  accessoriesTakenSeen?: string
}

/** A plan's needs as the app reads them, always with captions, and the warehouse that has most of them. */
export function needsOf(books: Books, material: Material, plan: Plan, rule?: Rule): Needs {
  const needs = materialNeeds(books, material, plan, rule)
  const rows = needs.map(
    (need): NeedRow => ({
      ...ownFields[material](need),
      stdDosage: fromInt(need.needed, 4),
      actualDosage: fromInt(netTaken(need), 4),
      takenNum: fromInt(netTaken(need), 4),
      invNum: fromInt(need.inStock, 4),
      purchaseNum: fromInt(need.awaited, 4),
      restNum: fromInt(need.rest, 4),
      freeNum: fromInt(need.free, 4),
      ...heldOf(need),
      invLackNum: fromInt(need.short, 4),
      purchaseLackNum: fromInt(need.toBuy, 4),
    }),
  )
  addGoods(material, rows, books)
  addUnits(material, rows, books)
  if (material === 'fabric') addBatches(rows, plan.id, books)
  if (buyers.some(books.who.may)) addPrices(material, rows, books)
  const [list, warehouse] =
    material === 'fabric' ? ['fabrics', 'fabricInventory'] : ['accessories', 'accessoriesInventory']
  return {
    [list]: rows,
    [warehouse]: warehouseFor(books, material, needs),
    [`${list}From`]: warehouseFor(books, material, needs, sql`or num > 0`),
    [`${list}Seen`]: seenOf(proposedToBuy(books, material, plan.id, needs)),
    [`${list}TakenSeen`]: seenOf(proposedToTake(books, needs)),
  }
}

/** Both units with their names, the supplier, the swatch. */
function addUnits(material: Material, rows: Row[], books: Books) {
  const records: Map<number, Row> = books.referred(material, rows, `${material}Id`)
  const settings = conversionSettings(books)
  const units = new Map([...records].map(([id, record]) => [id, unitsOf(material, record, settings)]))
  const ids = [...units.values()].flatMap(({stockUnit, purchaseUnit}) => [Number(stockUnit), Number(purchaseUnit)])
  const specs = rows.flatMap(row => [row.spec1Id, row.spec2Id, records.get(row.fabricId)?.ingredient])
  const names = namesOf(books.db, 'dict', [...ids, ...specs].filter(Boolean))
  for (const row of rows) {
    const matId = row[`${material}Id`]
    const {stockUnit, purchaseUnit} = units.get(matId) ?? {}
    const {providerId, composition, ingredient} = records.get(matId) ?? {}
    row[`${material}ProviderId`] = providerId ?? ''
    Object.assign(row, {numUnit: stockUnit ?? '', purchaseNumUnitId: purchaseUnit ?? ''})
    Object.assign(row.qzCaption, {
      numUnit: names.get(Number(stockUnit)) ?? '',
      purchaseNumUnitId: names.get(Number(purchaseUnit)) ?? '',
      ...(row.spec1Id && {spec1Id: names.get(row.spec1Id)}),
      ...(row.spec2Id && {spec2Id: names.get(row.spec2Id)}),
    })
    if (material === 'fabric')
      Object.assign(row, {
        fabricProviderName: row.qzCaption.fabricProviderId,
        fabricIngredientName: composition ?? names.get(ingredient) ?? '',
        hexColor: row.qzCaption.colorNumHex,
      })
  }
}

/** Its own price, per purchase unit. */
function addPrices(material: Material, rows: Row[], books: Books) {
  const fabrics = books.referred('fabric', rows, 'fabricId')
  const priceOf = material === 'fabric' ? (row: Row) => fabrics.get(row.fabricId)?.purPrice : skuPrices(books, rows)
  for (const row of rows) row.purPrice = fromInt(priceOf(row) ?? 0, 4)
}

/** The batches of which the plan was given last: the same dye goes on. And all that it was given: of these some comes back. */
function addBatches(rows: Row[], planId: number, {db}: Books) {
  const batches = db.all(sql`select matId, spec1, time, group_concat(distinct batchNo) batchNos from stock_move
    where billId in (select billId from progress_move where forBill = ${planId} and step in ('issued', 'toppedUp'))
      and num < 0 and batchNo <> '' group by matId, spec1, billId order by time, billId`)
  const given = Map.groupBy(batches, ({matId, spec1}) => `${matId}_${spec1}`)
  for (const row of rows) {
    const own = (given.get(`${row.fabricId}_${row.colorId ?? 0}`) ?? []).map(({batchNos}) => batchNos as string)
    row.lastTakenBatchNo = own.at(-1) ?? ''
    row.takenBatchNos = [...new Set(own.toReversed().join().split(','))].filter(Boolean)
  }
}

/** Where most of it is; else where it was. A disabled one is only emptied. */
function warehouseFor({db, who}: Books, material: Material, needs: Need[], orElse = sql``) {
  const matIds = anyOf(needs.map(need => need.matId))
  return db.get<Warehouse>(sql`select inventory.id, name from inventory
    left join stock on holder = inventory.id and quality = 1 and matId ${matIds}
    where inventory.factoryId = ${who.factoryId} and (inventory.flag = 1 ${orElse}) and typeId = ${warehouseTypes[material]}
    group by inventory.id
    order by count(distinct iif(num > 0, matId || '_' || spec1 || '_' || spec2, null)) desc,
      total(max(num, 0)) desc, flag desc, count(matId) desc, inventory.id limit 1`)
}

/** Of all fabrics of a plan together, and of those that are kept in each unit: metres and kilograms add up to nothing. */
export function fabricsStatistics(books: Books, plan: Plan) {
  const needs = materialNeeds(books, 'fabric', plan)
  const uses = materialUse(books, 'fabric', [plan.id])
  const units = stockUnitNames(books.referred('fabric', [...needs, ...uses], 'matId'), matTypes.fabric, books)
  const sumsOf = (needs: Need[], uses: Use[]) => {
    const {issued, toppedUp, returned} = addTaken(uses)
    return {
      estimateNum: fromInt(sum(needs.map(need => need.needed)), 4),
      sendNum: fromInt(issued, 4),
      replenishNum: fromInt(toppedUp, 4),
      refundNum: fromInt(returned, 4),
      attritionNum: attritionOf(uses),
    }
  }
  return {
    ...sumsOf(needs, uses),
    byUnit: [...new Set(units.values())].map(unit => ({
      unit,
      ...sumsOf(
        needs.filter(need => units.get(need.matId) === unit),
        uses.filter(use => units.get(use.matId) === unit),
      ),
    })),
  }
}
