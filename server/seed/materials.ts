/*
 * Holds the example fabrics and accessories and enters them as materials with their suppliers,
 * units, classes and prices. A fabric takes its colours and its supplier from its colour card,
 * while an accessory names its supplier and lists its sizes and colours itself. Units, classes,
 * cards and suppliers stand in the tables as names and are turned into ids just before saving, so
 * the partners and their cards have to be entered first. The same tables also feed the drawing of
 * pictures, which uses code, swatch and color.
 */
import {DictCodes} from '@/core/enums'
import {colorCardType} from '../fixed/dictTypes'
import {cloth, yarn} from '../fixed/goods'
import {sql} from '../store/db'
import type {Example} from './example'
import type {Swatch} from './swatches'

/** How its picture is drawn. */
type Pictured = {code: string; swatch: Swatch; color: string}

/**
 * Fields beyond the named ones, such as yarnCount or fabricWidth, are allowed by the index
 * signature and reach the saved record unchanged. The compiler therefore won't notice a misspelt
 * extra field.
 */
type ExampleFabric = Pictured & {
  name: string
  typeId: number
  unit: string
  price: number
  /** The card with all its colour numbers. */
  card: string
  /**
   * This and ingredient hold names from the dictionaries, not ids; the save below replaces them.
   */
  classId: string
  ingredient: string
  [more: string]: unknown
}

/**
 * Two fabrics may share a card: BF28 uses the card of ML26 and so gets the same ten colour numbers
 * and the same supplier.
 */
export const fabrics: ExampleFabric[] = [
  {
    code: 'ML26',
    color: '#8DA4B9',
    swatch: 'yarn',
    name: '26支美丽诺羊毛纱',
    typeId: yarn,
    unit: '千克',
    price: 138,
    card: '26支美丽诺羊毛',
    classId: '毛纱',
    ingredient: '羊毛',
    yarnCount: '2/26',
    composition: '羊毛100%',
  },
  {
    code: 'BF28',
    color: '#8A3B4A',
    swatch: 'yarn',
    name: '28支包芯纱',
    typeId: yarn,
    unit: '千克',
    price: 46,
    card: '26支美丽诺羊毛',
    classId: '毛纱',
    ingredient: '粘胶',
    yarnCount: '2/28',
    composition: '粘胶50% 腈纶28% 锦纶22%',
  },
  {
    code: 'WY32',
    color: '#6B7453',
    swatch: 'cloth',
    name: '32支精梳棉毛圈布',
    typeId: cloth,
    unit: '米',
    price: 23.5,
    card: '32支精梳棉 2026秋冬',
    classId: '针织布',
    ingredient: '棉',
    fabricWidth: 185,
    airGap: 97,
  },
  {
    code: 'LW32',
    color: '#2D3B5E',
    swatch: 'rib',
    name: '32支精梳棉罗纹',
    typeId: cloth,
    unit: '米',
    price: 28,
    card: '32支精梳棉 2026秋冬',
    classId: '罗纹',
    ingredient: '棉',
    fabricWidth: 110,
    airGap: 97,
  },
  {
    code: 'NJ40',
    color: '#90A6BA',
    swatch: 'cloth',
    name: '40支牛津纺',
    typeId: cloth,
    unit: '米',
    price: 16.8,
    card: '梭织棉布 2026',
    classId: '梭织布',
    ingredient: '棉',
    fabricWidth: 148,
  },
  {
    code: 'XW21',
    color: '#A8693C',
    swatch: 'cloth',
    name: '21支弹力斜纹布',
    typeId: cloth,
    unit: '米',
    price: 19.5,
    card: '梭织棉布 2026',
    classId: '梭织布',
    ingredient: '棉',
    fabricWidth: 150,
  },
]

/**
 * There is no single price here, since it depends on the size.
 */
type ExampleAccessory = Pictured & {
  name: string
  unit: string
  classId: string
  supplier: string
  /** Measures with their prices. */
  specs: Record<string, number>
  colors: string[]
}

/**
 * These have to match the supplier names in the partners table exactly, because the supplier's id
 * is looked up by them.
 */
const [zips, trimmings] = ['义乌诚达拉链', '温州恒丰辅料']

export const accessories: ExampleAccessory[] = [
  {
    code: 'LL05',
    swatch: 'zip',
    color: '#1B1B1D',
    name: '5号尼龙拉链',
    unit: '个',
    classId: '拉链',
    supplier: zips,
    specs: {'5号 60cm': 2.6},
    colors: ['黑色', '本白'],
  },
  {
    code: 'LL03',
    swatch: 'zip',
    color: '#E8E4DA',
    name: '3号隐形拉链',
    unit: '个',
    classId: '拉链',
    supplier: zips,
    specs: {'3号 20cm': 0.9},
    colors: ['黑色', '本白'],
  },
  {
    code: 'NK01',
    swatch: 'button',
    color: '#A5653A',
    name: '树脂四眼扣',
    unit: '个',
    classId: '纽扣',
    supplier: trimmings,
    specs: {'12mm': 0.08, '15mm': 0.1, '18mm': 0.14},
    colors: ['黑色', '本白', '配色'],
  },
  {
    code: 'ZM01',
    swatch: 'label',
    color: '#1B1B1D',
    name: '织唛主标',
    unit: '个',
    classId: '唛标吊牌',
    supplier: trimmings,
    specs: {'20×60mm': 0.15},
    colors: ['黑色', '本白'],
  },
  {
    code: 'DP01',
    swatch: 'tag',
    color: '#E9D9B8',
    name: '吊牌含挂绳',
    unit: '个',
    classId: '唛标吊牌',
    supplier: trimmings,
    specs: {'45×90mm': 0.35},
    colors: ['配色'],
  },
  {
    code: 'BD01',
    swatch: 'bag',
    color: '#8DA4B9',
    name: '自粘包装袋',
    unit: '个',
    classId: '包装袋',
    supplier: trimmings,
    specs: {'30×40cm': 0.28},
    colors: ['本白'],
  },
]

/** What suppliers offer: the fabrics in all colour numbers of their cards, the accessories in sizes and colours. */
export function materials({save, id, entry, house}: Example) {
  // Whatever isn't picked out here stays in fabric and is saved as it is. Swatch and color are
  // picked out only to keep them off the record, as they serve the picture alone. Reversing a copy
  // enters the last fabric first and leaves the exported table in its order.
  for (const {unit, price, card, classId, ingredient, swatch, color, ...fabric} of fabrics.toReversed()) {
    const colorCardId = entry(colorCardType as DictCodes, card)
    // The colour numbers were saved with their card's codeValue as parentCode, which is compared
    // here with the card's id as text. Ordering by id keeps them in the order in which they were
    // entered.
    const numbers = house.db.all(sql`select id from dict where parentCode = ${String(colorCardId)} order by id`)
    // The supplier was given to the card when it was entered, so the fabric table needn't repeat
    // it and the two can't disagree.
    const providerId = house.db.get(sql`select providerId from dict where id = ${colorCardId}`)?.providerId
    // The price goes both on the fabric and on its supplier's line. One detail is saved for each
    // colour number, so ML26 gets ten and NJ40, whose card has seven, gets seven.
    save('qz-fact-erp-mat-fabric-saveFull', {
      mainBean: {
        ...fabric,
        price,
        numUnit: entry(DictCodes.FabricUnit, unit),
        classId: entry(DictCodes.FabricClass, classId),
        ingredient: entry(DictCodes.Ingredient, ingredient),
      },
      purchaseProperties: [{providerId, price, colorCardId}],
      details: numbers.map(number => ({colorId: number.id})),
    })
  }
  for (const {code, name, unit, classId, supplier, specs, colors} of accessories.toReversed()) {
    // Each size id stays paired with its price, since both are needed again for the details. The
    // const assertion keeps the pair a tuple; otherwise its two members would lose their separate
    // types.
    const priced = Object.entries(specs).map(
      ([spec, price]) => [entry(DictCodes.AccessoriesSpec, spec), price] as const,
    )
    const colorIds = colors.map(color => entry(DictCodes.AccessoriesColor, color))
    // The main record lists sizes and colours as comma-separated ids, and the details hold every
    // combination of them. NK01 has 3 sizes and 3 colours and so gets 9 details: 12mm, 15mm and
    // 18mm in the first colour at 0.08, 0.1 and 0.14, then the same prices again for the next
    // colour.
    save('qz-fact-erp-mat-accessories-saveFull', {
      mainBean: {
        code,
        name,
        numUnitIds: entry(DictCodes.AccessoriesUnit, unit),
        classId: entry(DictCodes.AccessoriesClass, classId),
        spec1Ids: priced.map(([spec]) => spec).join(),
        spec2Ids: colorIds.join(),
      },
      purchaseProperties: [{providerId: id('provider', supplier)}],
      details: colorIds.flatMap(spec2Id => priced.map(([spec1Id, price]) => ({spec1Id, spec2Id, price}))),
    })
  }
}
