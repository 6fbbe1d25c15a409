import {cellKey} from '@/core/cell'
import {DictCodes} from '@/core/enums'
import {files, ids, idsIn, int, json, price, rate, ref, text} from '../../store/fields'
import {record} from '../../store/kind'
import {toInt} from '../../store/num'
import {newId} from '../../store/write'
import {parameterValue} from '../basedata/parameter'
import {buyers} from './buyers'
import {refuseRemoval} from './skus'
import {pairOf, type Rates, refuseRelabelling, withRate} from './units'

/** Buttons, zips, labels, thread. */
export const accessories = record({
  title: '辅料',
  fields: {
    code: text({title: '辅料编号', search: true, order: true}),
    name: text({need: '辅料名称', search: true, order: true}),
    /** In which it is kept, and in which it is bought where the factory converts. */
    numUnitIds: ref('dict', {of: DictCodes.AccessoriesUnit, title: '单位'}),
    purchaseNumUnitId: ref('dict', {of: DictCodes.AccessoriesUnit, title: '采购单位'}),
    stockConversionRate: rate({title: '换算率'}),
    /** What it was in other units. */
    rates: json<Rates>({computed: true}),
    classId: ref('dict', {of: DictCodes.AccessoriesClass, title: '类别'}),
    ingredient: ref('dict', {of: DictCodes.Ingredient, title: '成分'}),
    imgIds: files(),
    remark: text(),
    /** Bills from before have it in another stock unit: those have lower ids. */
    countedSince: int({computed: true, hidden: true}),
    /** Measures and colours. Each comes in each. */
    spec1Ids: ids('dict', {of: DictCodes.AccessoriesSpec, title: '规格'}),
    spec2Ids: ids('dict', {of: DictCodes.AccessoriesColor, title: '颜色'}),
    /** The first supply line's supplier, and the lowest price. */
    providerId: ref('provider', {computed: true, search: true}),
    purPrice: price({computed: true, seenBy: buyers}),
  },
  lines: {
    purchaseProperties: {
      providerId: ref('provider', {need: '供应商', key: true}),
      price: price({title: '价格', seenBy: buyers}),
    },
    details: {
      spec1Id: ref('dict', {of: DictCodes.AccessoriesSpec, need: '规格', key: true}),
      spec2Id: ref('dict', {of: DictCodes.AccessoriesColor, need: '颜色', key: true}),
      price: price({title: '价格', seenBy: buyers}),
    },
  },
  unique: ['code'],
  // For which unit the prices were entered: only the save asks.
  ignores: ['priceUnitId'],
})

accessories.rules = {
  work(accessory, lines, books, old) {
    const {numUnitIds, purchaseNumUnitId, stockConversionRate: rate} = accessory
    const pair = pairOf(purchaseNumUnitId, numUnitIds)
    const before = old && pairOf(old.purchaseNumUnitId, old.numUnitIds)
    // Earlier versions noted none.
    if (before) accessory.rates = withRate(accessory.rates, before, old.stockConversionRate)
    // While nothing is converted the form has only the stock unit: a pack of 1000 pieces isn't one of 1000 metres.
    const isOther = before && rate === old.stockConversionRate && pair !== before
    if (isOther && parameterValue(books, 'enable_accessories_pur_in_unit_conversion') !== '1') {
      const known = accessory.rates?.[pair]
      accessory.stockConversionRate = known ? toInt(known, 6) : null
    }
    accessory.rates = withRate(accessory.rates, pair, accessory.stockConversionRate)
    const known = new Map(lines.details.map(sku => [cellKey(sku.spec1Id, sku.spec2Id), sku]))
    // A colour that was added to the header alone costs what the measure costs in the others.
    const usual = new Map(lines.details.map(sku => [sku.spec1Id, sku.price]))
    lines.details = idsIn(accessory.spec2Ids).flatMap(spec2Id =>
      idsIn(accessory.spec1Ids).map(spec1Id => {
        const sku = {id: newId(books.db), billId: accessory.id, spec1Id, spec2Id, price: usual.get(spec1Id) ?? 0}
        return known.get(cellKey(spec1Id, spec2Id)) ?? sku
      }),
    )
    accessory.providerId = lines.purchaseProperties[0]?.providerId ?? null
    const prices = lines.details.flatMap(sku => sku.price || [])
    accessory.purPrice = prices.length ? Math.min(...prices) : 0
    if (!old) return
    refuseRemoval(books, 'accessories', accessory.id, lines.details)
    refuseRelabelling(books, 'accessories', accessory, old)
  },
}
