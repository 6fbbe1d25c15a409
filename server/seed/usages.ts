/*
 * Works out what a style is made of. A table gives fabrics, accessories and weights for each kind
 * of garment, and materialsFor multiplies these out over the style's colours and sizes into the
 * rows that the product save takes. Fabrics and accessories are read from the program to get their
 * ids and the colours they come in, so both must be seeded before the styles.
 */
import {DictCodes} from '@/core/enums'
import type {Row} from '../store/db'
import type {Example} from './example'
import type {Garment} from './garments'

/** How much of a fabric a garment takes, and for which part; of yarn its share. */
type FabricUse = [fabric: string, dosage: number, area: string]
/** An accessory in its measure; without a colour it has that of the garment, or comes in one for all. */
type AccessoryUse = [accessory: string, spec: string, dosage: number]

const wool: FabricUse[] = [['26支美丽诺羊毛纱', 1, '大身']]
const coreSpun: FabricUse[] = [['28支包芯纱', 1, '大身']]
/**
 * Shares of yarn, which add up to 1. Fabrics sold as cloth have metres in the same place.
 */
const blended: FabricUse[] = [
  ['26支美丽诺羊毛纱', 0.7, '大身'],
  ['28支包芯纱', 0.3, '下摆罗纹'],
]
/**
 * The body's length differs by garment, 1.45 for a hoodie and 1.2 for a sweatshirt, while the rib
 * stays at 0.12.
 */
const fleece = (metres: number): FabricUse[] => [
  ['32支精梳棉毛圈布', metres, '大身'],
  ['32支精梳棉罗纹', 0.12, '下摆罗纹'],
]

/** Grams of a knitted garment in its smallest size, and what each further size adds. */
type Use = {fabrics: FabricUse[]; accessories: AccessoryUse[]; grams?: [first: number, step: number]}

/**
 * What goes with every garment in the table below; those with buttons or zips put these in front.
 */
const packed: AccessoryUse[] = [
  ['织唛主标', '20×60mm', 1],
  ['吊牌含挂绳', '45×90mm', 1],
  ['自粘包装袋', '30×40cm', 1],
]

const uses: Record<Garment, Use> = {
  sweater: {fabrics: wool, accessories: packed, grams: [260, 18]},
  cardigan: {fabrics: wool, accessories: [['树脂四眼扣', '18mm', 6], ...packed], grams: [300, 20]},
  turtleneck: {fabrics: coreSpun, accessories: packed, grams: [210, 14]},
  vest: {fabrics: blended, accessories: packed, grams: [180, 14]},
  skirt: {fabrics: blended, accessories: [['3号隐形拉链', '3号 20cm', 1], ...packed], grams: [280, 18]},
  scarf: {fabrics: wool, accessories: packed, grams: [160, 0]},
  hoodie: {fabrics: fleece(1.45), accessories: packed},
  sweatshirt: {fabrics: fleece(1.2), accessories: packed},
  shirt: {fabrics: [['40支牛津纺', 1.55, '大身']], accessories: [['树脂四眼扣', '12mm', 11], ...packed]},
  plaid: {fabrics: [['40支牛津纺', 1.6, '大身']], accessories: [['树脂四眼扣', '12mm', 11], ...packed]},
  trousers: {
    fabrics: [['21支弹力斜纹布', 1.35, '大身']],
    accessories: [['树脂四眼扣', '15mm', 1], ['3号隐形拉链', '3号 20cm', 1], ...packed],
  },
}

/** By garment colour: the numbers on the cards for cloth, for yarn and for woven cloth. */
const numbers: Record<string, string[]> = {
  黑色: ['103#黑', 'W33黑', 'N15黑'],
  本白: ['101#本白', 'W01米白', 'N01白'],
  米杏: ['101#本白', 'W05燕麦', 'N01白'],
  浅花灰: ['126#花灰', 'W31炭灰', 'N07雾蓝'],
  深花灰: ['126#花灰', 'W31炭灰', 'N15黑'],
  藏青: ['118#藏青', 'W25藏青', 'N12藏青'],
  雾霾蓝: ['112#雾蓝', 'W20雾蓝', 'N07雾蓝'],
  军绿: ['142#军绿', 'W31炭灰', 'N27军绿格'],
  焦糖: ['160#焦糖', 'W12驼', 'N21焦糖'],
  酒红: ['155#酒红', 'W28酒红', 'N26酒红格'],
  豆沙粉: ['166#豆沙', 'W36豆沙', 'N26酒红格'],
  姜黄: ['171#姜黄', 'W40姜黄', 'N21焦糖'],
  军绿拼白: ['142#军绿'],
  军绿拼黑: ['142#军绿'],
  深咖啡色拼驼色: ['160#焦糖'],
}

type Garments = {garment: Garment; colors: string[]; sizes: number[]}

/** A style's bill of materials, as its save sends it. */
export function materialsFor({garment, colors, sizes}: Garments, {ask, id, entry}: Example): Row {
  const {fabrics, accessories, grams} = uses[garment]
  // Kept in the order of colors, so that index i means the same colour in the fabric and accessory
  // rows.
  const colorIds = colors.map(color => entry(DictCodes.Color, color))
  // flatMap passes the fabric's position as place, which makes showOrder start at 1. A hoodie in
  // three colours gets six rows: two fabrics times three.
  const usageOf = ([fabric, dosage, area]: FabricUse, place: number) => {
    const {mainBean, details}: Row = ask('qz-fact-erp-mat-fabric-getFull', {id: id('fabric', fabric), wrapper: true})
    return colors.map((color, i) => {
      // A colour lists its numbers for several kinds of fabric, and the one this fabric comes in
      // is taken. So 军绿 is 142#军绿 in fleece but N27军绿格 in plaid. If none fits, number is undefined
      // and reading its colorId throws.
      const number = details.find((sku: Row) => numbers[color]?.includes(sku.qzCaption.colorId))
      return {
        fabricId: mainBean.id,
        colorId: number.colorId,
        dosage,
        productSpec1Id: colorIds[i],
        showOrder: place + 1,
        dosageArea: entry(DictCodes.FabricDosageArea, area),
      }
    })
  }
  const partOf = ([accessory, spec, dosage]: AccessoryUse) => {
    const {mainBean}: Row = ask('qz-fact-erp-mat-accessories-getFull', {
      id: id('accessories', accessory),
      wrapper: true,
    })
    // Ids and names are two comma-separated lists in the same order, so the position of a name is
    // also that of its id.
    const [ids, names]: string[][] = [mainBean.spec2Ids.split(','), mainBean.qzCaption.spec2Ids.split(',')]
    // One row for each pair of colour and size. An accessory without the garment's colour makes
    // indexOf give -1, which Math.max lifts to 0, and so its first colour is used.
    return colors.flatMap((color, i) =>
      sizes.map(productSpec2Id => ({
        accessoriesId: mainBean.id,
        spec1Id: entry(DictCodes.AccessoriesSpec, spec),
        spec2Id: ids?.[Math.max(names?.indexOf(color) ?? 0, 0)],
        productSpec1Id: colorIds[i],
        productSpec2Id,
        dosage,
      })),
    )
  }
  // Weight grows evenly with the size's position: a sweater has 260, 278, then 296. They are sent
  // as text. Garments without grams give undefined here, and the mapping is left out of the result
  // below.
  const weights = sizes.map((size, i) => [size, grams && String(grams[0] + i * grams[1])])
  return {
    fabrics: fabrics.flatMap(usageOf),
    accessories: accessories.flatMap(partOf),
    ...(grams && {spec2FabricWeightMapping: Object.fromEntries(weights)}),
  }
}
