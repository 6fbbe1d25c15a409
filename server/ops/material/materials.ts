import {DictCodes} from '@/core/enums'
import {permissionMap} from '@/core/permissionMap'
import type {Material} from '../../fixed/goods'
import {conversionSettings, unitsOf} from '../../kinds/material/units'
import {isStockedIn, stockOf} from '../../ledger/stockFigures'
import {anyFunction, type Operations, type SignedIn} from '../../request/operation'
import type {Books} from '../../store/books'
import type {Row} from '../../store/db'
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

const materialList = (material: Material) =>
  list(material, {
    right: anyFunction,
    also: ['invId', 'typeId'],
    where: (sent, books) => (sent.id('invId') ? [isStockedIn(books, sent.id('invId'))] : []),
    more(rows, books, sent) {
      const ids = rows.map(row => row.id)
      const stock = stockOf(books, ids, sent.id('invId'))
      for (const row of rows) row.invNum = fromInt(stock.get(row.id) ?? 0, 4)
    },
  })

const places = (ids: string | null) => new Map(idsIn(ids).map((id, place) => [id, place]))

/** In the order in which the header names them: SKUs that came later stand where they belong. */
function ordered(material: Material, header: Row, skus: Row[]): Row[] {
  const [first, second] = material === 'fabric' ? ['colorIds', ''] : ['spec2Ids', 'spec1Ids']
  const [outer, inner] = [places(header[first]), places(header[second])]
  const placeOf = (sku: Row) => 1000 * (outer.get(sku.colorId ?? sku.spec2Id) ?? 0) + (inner.get(sku.spec1Id) ?? 0)
  return skus.toSorted((a, b) => placeOf(a) - placeOf(b))
}

const getFull = (material: Material): SignedIn => ({
  right: anyFunction,
  run(sent, books) {
    const {mainBean, purchaseProperties, details} = books.get(material, sent.id('id'))
    const colors = books.referred('dict', details, 'colorId')
    const skus = ordered(material, mainBean, details).map(sku => ({
      ...sku,
      [`${material}Id`]: mainBean.id,
      ...(material === 'fabric'
        ? {colorProps: JSON.stringify(colors.get(sku.colorId)?.props ?? {})}
        : {specId: sku.spec1Id}),
    }))
    // A card's code is the id of its entry.
    mainBean.colorCardDictId = mainBean.colorCardId
    return {mainBean, purchaseProperties, details: skus}
  },
})

const save = (material: Material): SignedIn => ({
  right: sent => (sent.part('mainBean').id('id') ? rights[material].update : rights[material].add),
  run(sent, books) {
    const header = sent.part('mainBean')
    const old = header.has('id') ? books.find(material, header.id('id')) : undefined
    const saved = books.save(material, sent.fields as Draft<Material>)
    const now = books.find(material, saved.id)
    const settings = conversionSettings(books)
    const {rate, purchaseUnit} = unitsOf(material, now, settings)
    if (!rate) throw new Refusal(noRate[material])
    // Eight cents a button aren't eight cents a pack. Who has typed the price for this unit says so.
    const isOther = old && String(unitsOf(material, old, settings).purchaseUnit) !== String(purchaseUnit)
    if (isOther && now.purPrice && now.purPrice === old.purPrice && header.text('priceUnitId') !== String(purchaseUnit))
      throw new Refusal('单位已改，价格还是原来单位的，请重新填写价格')
    return saved
  },
})

/** A measure or colour typed where it is needed: from now on the accessory comes in it. */
const append = (typeId: DictCodes, field: 'spec1Ids' | 'spec2Ids'): SignedIn => ({
  right: [basic.accessories.add, basic.accessories.update, basic.matCode.add, basic.matCode.update, ...planners],
  run(sent: Sent, books: Books) {
    const accessory = books.find('accessories', sent.id('accessoriesId'))
    // All colours of accessories stand under this one parent.
    const parent = typeId === DictCodes.AccessoriesColor && {parentCode: '1'}
    const id = entryNamed(books, {typeId, codeName: sent.part('dict').text('codeName'), ...parent})
    const all = new Set([...idsIn(accessory[field]), id])
    books.save('accessories', {mainBean: {id: accessory.id, [field]: [...all].join(',')}}, {keepsAll: true})
    return {val: id, codeValue: String(id)}
  },
})

export const materialOperations = {
  'qz-fact-erp-mat-fabric-list': materialList('fabric'),
  'qz-fact-erp-mat-fabric-getFull': getFull('fabric'),
  'qz-fact-erp-mat-fabric-saveFull': save('fabric'),
  'qz-fact-erp-mat-fabric-enable': enable('fabric', basic.fabric.disabled),
  'qz-fact-erp-mat-fabric-disable': disable('fabric', basic.fabric.disabled),
  'qz-fact-erp-mat-fabric-batchEnable': enable('fabric', basic.fabric.disabled),
  'qz-fact-erp-mat-fabric-batchDisable': disable('fabric', basic.fabric.disabled),
  'qz-fact-erp-mat-accessories-list': materialList('accessories'),
  'qz-fact-erp-mat-accessories-getFull': getFull('accessories'),
  'qz-fact-erp-mat-accessories-saveFull': save('accessories'),
  'qz-fact-erp-mat-accessories-enable': enable('accessories', basic.accessories.disabled),
  'qz-fact-erp-mat-accessories-disable': disable('accessories', basic.accessories.disabled),
  'qz-fact-erp-mat-accessories-batchEnable': enable('accessories', basic.accessories.disabled),
  'qz-fact-erp-mat-accessories-batchDisable': disable('accessories', basic.accessories.disabled),
  'qz-fact-erp-mat-appendColorNum': append(DictCodes.AccessoriesColor, 'spec2Ids'),
  'qz-fact-erp-mat-appendSpec1': append(DictCodes.AccessoriesSpec, 'spec1Ids'),
} satisfies Operations
