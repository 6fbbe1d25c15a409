import {DictCodes} from '@/core/enums'
import {colorCardType, colorNumberType} from '../../fixed/dictTypes'
import {cloth, yarn} from '../../fixed/goods'
import {code, files, ids, int, json, price, qty, rate, ref, text} from '../../store/fields'
import {record} from '../../store/kind'
import {fabricBaseUnit, parameterValue} from '../basedata/parameter'
import {buyers} from './buyers'
import {refuseRemoval, usedSkus} from './skus'
import {pairOf, type Rates, refuseOddYarnUnit, refuseRelabelling, refuseWideGap, withRate} from './units'

/** The main material: cloth, or yarn for knitwear. */
export const fabric = record({
  title: '面料',
  fields: {
    code: text({title: '面料编号', search: true, order: true}),
    name: text({need: '面料名称', search: true, order: true}),
    typeId: code({[cloth]: '布料', [yarn]: '毛纱'}, {title: '面料类型'}),
    /** In which it is bought. */
    numUnit: ref('dict', {of: DictCodes.FabricUnit, title: '单位'}),
    /** Of the factory's base unit in one `numUnit`. */
    stockConversionRate: rate({title: '换算率'}),
    /** What it was in other units. */
    rates: json<Rates>({computed: true}),
    airGap: rate({title: '空差'}),
    fabricWidth: qty({title: '门幅'}),
    yarnCount: text({search: true}),
    composition: text(),
    fabricWeight: qty({title: '克重'}),
    classId: ref('dict', {of: DictCodes.FabricClass, title: '类别'}),
    ingredient: ref('dict', {of: DictCodes.Ingredient, title: '成分'}),
    price: price({title: '价格', seenBy: buyers}),
    imgIds: files(),
    remark: text(),
    /** Bills from before have it in another stock unit: those have lower ids. */
    countedSince: int({computed: true, hidden: true}),
    /** What the first supply line says, and the colour numbers in their order. */
    providerId: ref('provider', {computed: true, search: true}),
    colorCardId: ref('dict', {computed: true}),
    purPrice: price({computed: true, seenBy: buyers}),
    colorIds: ids('dict', {computed: true}),
  },
  lines: {
    purchaseProperties: {
      providerId: ref('provider', {need: '供应商', key: true}),
      price: price({title: '价格', seenBy: buyers}),
      colorCardId: ref('dict', {of: colorCardType, title: '色卡'}),
    },
    /** One SKU for each colour number that it comes in. */
    details: {colorId: ref('dict', {of: colorNumberType, need: '色号', key: true})},
  },
  unique: ['code'],
  // For which unit the prices were entered: only the save asks.
  ignores: ['priceUnitId'],
})

fabric.rules = {
  work(fabric, lines, books, old) {
    // Only a factory of both kinds asks which one it is.
    fabric.typeId ??= parameterValue(books, 'type_of_production_item') === '2' ? yarn : cloth
    if (fabric.typeId === yarn) refuseOddYarnUnit(books, fabric, old)
    // Earlier versions noted none: the rate from before is kept, too.
    for (const {numUnit, stockConversionRate} of old ? [old, fabric] : [fabric])
      fabric.rates = withRate(fabric.rates, pairOf(numUnit, fabricBaseUnit(books).codeValue), stockConversionRate)
    // Every purchase begins with it.
    refuseWideGap(fabric.airGap)
    const [supplier] = lines.purchaseProperties
    fabric.providerId = supplier?.providerId ?? null
    fabric.colorCardId = supplier?.colorCardId ?? null
    fabric.purPrice = supplier?.price ?? fabric.price ?? 0
    // What is there stays beside the colours of another supplier's card.
    if (old && fabric.colorCardId !== old.colorCardId)
      lines.details = [
        ...lines.details,
        ...(usedSkus(books, 'fabric', fabric.id, lines.details) as typeof lines.details),
      ]
    fabric.colorIds = lines.details.map(sku => sku.colorId).join(',')
    if (!old) return
    refuseRemoval(books, 'fabric', fabric.id, lines.details)
    refuseRelabelling(books, 'fabric', fabric, old)
  },
}
