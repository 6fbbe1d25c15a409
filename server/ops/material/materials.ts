/*
 * Lists, opens, saves, enables and disables fabrics and accessories, and adds colours or measures
 * to an accessory. Listing and saving are shared, with the material choosing rights and messages,
 * while opening has an object for each kind because their SKUs are sorted and named differently.
 * Units matter in two places: a save checks rate and price against them, and the list uses them to
 * say what is left of a material.
 */
import {DictCodes} from '@/core/enums'
import {permissionMap} from '@/core/permissionMap'
import {heldByAll} from '../../figures/materialUse'
import type {Material} from '../../fixed/goods'
import {conversionSettings, unitsOf} from '../../kinds/material/units'
import {awaited} from '../../ledger/purchases'
import {isInUseOrStock, isStockedIn, stockOf} from '../../ledger/stockFigures'
import {anyFunction, type Operations, type SignedIn} from '../../request/operation'
import type {Books} from '../../store/books'
import {namesOf, telling} from '../../store/captions'
import {type Row, sql} from '../../store/db'
import {idsIn} from '../../store/fields'
import type {Draft} from '../../store/kind'
import {fromInt} from '../../store/num'
import {Refusal} from '../../store/refusal'
import type {Sent} from '../../store/sent'
import {planners} from '../basedata/dictRights'
import {entryNamed} from '../basedata/entries'
import {disable, enable, list} from '../common'

const {basic} = permissionMap.workbench
const rights = {fabric: basic.fabric, accessories: basic.accessories}
const noRate = {fabric: '请填写面料单位的换算关系', accessories: '请填写辅料单位换算'}

const materialList = <M extends Material>(material: M) =>
  list(material, {
    right: anyFunction,
    also: ['invId', 'typeId', 'orHolding', 'withRest'],
    // Each condition is added just when its field was sent, and both hold together if both were.
    where: (sent, books) => [
      ...(sent.id('invId') ? [isStockedIn(books, sent.id('invId'))] : []),
      ...(sent.is('orHolding') ? [isInUseOrStock(books, material)] : []),
    ],
    more(rows, books, sent) {
      const ids = rows.map(({id}: Row) => id)
      // With a warehouse this is the stock there. restsOf calls stockOf without one, so the rest
      // isn't narrowed to the warehouse that was asked for.
      const stock = stockOf(books, ids, sent.id('invId'))
      // The rest takes several more queries, so it is worked out on request. They run once for the
      // whole list, and the function that comes back merely looks up a row's figures.
      const restOf = sent.is('withRest') ? restsOf(material, rows, books) : undefined
      return telling(rows, ({id}: Row) => ({invNum: fromInt(stock.get(id) ?? 0, 4), rest: restOf?.(id)}))
    },
  })

/** What of them is still in stock, on its way or at factories: whoever disables them is told. */
function restsOf(material: Material, rows: Row[], books: Books) {
  const ids = rows.map(row => row.id)
  const settings = conversionSettings(books)
  const materials = books.referred(material, rows, 'id')
  // Unit ids for each material. Stock and purchase unit may differ, so the names of both are
  // fetched below.
  const units = new Map([...materials].map(([id, record]) => [id, unitsOf(material, record, settings)]))
  const names = namesOf(
    books.db,
    'dict',
    [...units.values()].flatMap(unit => [Number(unit.stockUnit) || 0, Number(unit.purchaseUnit) || 0]),
  )
  const inStock = stockOf(books, ids)
  // What is on its way is told in the purchase unit; stock and goods at factories are told in the
  // stock unit. The three can't simply be added up.
  const coming = sumsBy(
    books.db.all(sql`select matId, sum(num) num from ${awaited(books, material, ids)} group by matId`),
  )
  const outside = sumsBy(heldByAll(books, material, ids))
  return (id: number) => {
    const {stockUnit, purchaseUnit} = units.get(id) ?? {}
    // Gives a list of one text or none, so zero, negative and missing amounts vanish from the
    // joined sentence. With 12 metres in stock, nothing coming and 3 at factories it reads
    // "库存12米、加工厂有3米". An undefined unit falls back to the stock unit.
    const said = (what: string, num = 0, unit: unknown = stockUnit) =>
      num > 0 ? [`${what}${fromInt(num, 4)}${names.get(Number(unit)) ?? ''}`] : []
    return [
      ...said('库存', inStock.get(id)),
      ...said('未到货', coming.get(id), purchaseUnit),
      ...said('加工厂有', outside.get(id)),
    ].join('、')
  }
}

/**
 * A material may come in several rows: 3 and 2 for the same matId make 5. Materials without a row
 * are missing from the map, which said() takes as 0.
 */
const sumsBy = (rows: {matId: number; num: number}[]) => {
  const sums = new Map<number, number>()
  for (const {matId, num} of rows) sums.set(matId, (sums.get(matId) ?? 0) + num)
  return sums
}

/**
 * "5,9,2" gives 5 place 0, 9 place 1 and 2 place 2.
 */
const places = (ids: string | null) => new Map(idsIn(ids).map((id, place) => [id, place]))

/** In the order in which the header names them: SKUs that came later stand where they belong. */
function ordered<Sku extends Row>(skus: Sku[], first?: string | null, second?: string | null): Sku[] {
  // The first list decides the groups, the second the order inside a group. Fabrics pass just
  // their colours; accessories pass colours, then measures.
  const [outer, inner] = [places(first ?? ''), places(second ?? '')]
  // Outer place 2 and inner place 3 make 2003, which comes after all of group 1 as long as the
  // inner list has no more than 1000 ids. An id that the header doesn't name counts as place 0.
  const placeOf = (sku: Row) => 1000 * (outer.get(sku.colorId ?? sku.spec2Id) ?? 0) + (inner.get(sku.spec1Id) ?? 0)
  // toSorted leaves the given array as it was and keeps SKUs of equal place in their old order.
  return skus.toSorted((a, b) => placeOf(a) - placeOf(b))
}

const fullFabric = {
  right: anyFunction,
  run(sent, books) {
    const {mainBean, purchaseProperties, details} = books.get('fabric', sent.id('id'))
    // Fetched for the properties of each colour, which go out as JSON text; a colour that isn't
    // found gives "{}".
    const colors = books.referred('dict', details, 'colorId')
    return {
      // A card's code is the id of its entry.
      mainBean: {...mainBean, colorCardDictId: mainBean.colorCardId},
      purchaseProperties,
      details: ordered(details, mainBean.colorIds).map(sku => ({
        ...sku,
        fabricId: mainBean.id,
        colorProps: JSON.stringify(colors.get(sku.colorId)?.props ?? {}),
      })),
    }
  },
} satisfies SignedIn

const fullAccessories = {
  right: anyFunction,
  run(sent, books) {
    // Each SKU also gets the accessory's id, and its measure a second time as specId.
    const {mainBean, purchaseProperties, details} = books.get('accessories', sent.id('id'))
    return {
      mainBean,
      purchaseProperties,
      details: ordered(details, mainBean.spec2Ids, mainBean.spec1Ids).map(sku => ({
        ...sku,
        accessoriesId: mainBean.id,
        specId: sku.spec1Id,
      })),
    }
  },
} satisfies SignedIn

const save = (material: Material) =>
  ({
    // A header with an id is an update, one without is an addition, and each has its own right.
    right: sent => (sent.part('mainBean').id('id') ? rights[material].update : rights[material].add),
    run(sent, books) {
      const header = sent.part('mainBean')
      // Must be read before the save, as the price check below compares the record from before
      // with the one from after.
      const old = header.has('id') ? books.find(material, header.id('id')) : undefined
      const saved = books.save(material, sent.fields as Draft<Material>)
      const now = books.find(material, saved.id)
      const settings = conversionSettings(books)
      // Worked out from the record as it was read back after saving, not from the fields that were
      // sent.
      const {rate, purchaseUnit} = unitsOf(material, now, settings)
      if (!rate) throw new Refusal(noRate[material])
      // Eight cents a button aren't eight cents a pack. Who has typed the price for this unit says so.
      const isOther = old && String(unitsOf(material, old, settings).purchaseUnit) !== String(purchaseUnit)
      // Refuses if the unit has changed, a price is set, it is the old price, and priceUnitId
      // doesn't name the new unit. With 0.08 a piece, changing to packs and leaving 0.08 is
      // refused; 8 a pack goes through, and so does 0.08 sent with the pack as priceUnitId. A new
      // record has no old unit and passes.
      if (
        isOther &&
        now.purPrice &&
        now.purPrice === old.purPrice &&
        header.text('priceUnitId') !== String(purchaseUnit)
      )
        throw new Refusal('单位已改，价格还是原来单位的，请重新填写价格')
      return saved
    },
  }) satisfies SignedIn

/** A measure or colour typed where it is needed: from now on the accessory comes in it. */
const append = (typeId: DictCodes, field: 'spec1Ids' | 'spec2Ids') =>
  ({
    right: [basic.accessories.add, basic.accessories.update, basic.matCode.add, basic.matCode.update, ...planners],
    run(sent: Sent, books: Books) {
      const accessory = books.find('accessories', sent.id('accessoriesId'))
      // All colours of accessories stand under this one parent.
      const parent = typeId === DictCodes.AccessoriesColor && {parentCode: '1'}
      // For a measure `parent` is false, and spreading it adds nothing.
      const id = entryNamed(books, {typeId, codeName: sent.part('dict').text('codeName'), ...parent})
      // The Set keeps the order and adds the new id at the end: "4,9" with 12 becomes "4,9,12",
      // and with 9 it stays "4,9".
      const all = new Set([...idsIn(accessory[field]), id])
      // Just the id and the one changed list are passed as the header, along with keepsAll.
      books.save('accessories', {mainBean: {id: accessory.id, [field]: [...all].join(',')}}, {keepsAll: true})
      return {val: id, codeValue: String(id)}
    },
  }) satisfies SignedIn

/**
 * The single and batch names for enabling and disabling are built with the same arguments, so they
 * ask for the same right.
 */
export const materialOperations = {
  'qz-fact-erp-mat-fabric-list': materialList('fabric'),
  'qz-fact-erp-mat-fabric-getFull': fullFabric,
  'qz-fact-erp-mat-fabric-saveFull': save('fabric'),
  'qz-fact-erp-mat-fabric-enable': enable('fabric', basic.fabric.disabled),
  'qz-fact-erp-mat-fabric-disable': disable('fabric', basic.fabric.disabled),
  'qz-fact-erp-mat-fabric-batchEnable': enable('fabric', basic.fabric.disabled),
  'qz-fact-erp-mat-fabric-batchDisable': disable('fabric', basic.fabric.disabled),
  'qz-fact-erp-mat-accessories-list': materialList('accessories'),
  'qz-fact-erp-mat-accessories-getFull': fullAccessories,
  'qz-fact-erp-mat-accessories-saveFull': save('accessories'),
  'qz-fact-erp-mat-accessories-enable': enable('accessories', basic.accessories.disabled),
  'qz-fact-erp-mat-accessories-disable': disable('accessories', basic.accessories.disabled),
  'qz-fact-erp-mat-accessories-batchEnable': enable('accessories', basic.accessories.disabled),
  'qz-fact-erp-mat-accessories-batchDisable': disable('accessories', basic.accessories.disabled),
  'qz-fact-erp-mat-appendColorNum': append(DictCodes.AccessoriesColor, 'spec2Ids'),
  'qz-fact-erp-mat-appendSpec1': append(DictCodes.AccessoriesSpec, 'spec1Ids'),
} satisfies Operations
