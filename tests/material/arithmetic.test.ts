/*
 * Checks the reckoning behind the amounts and prices of materials, first as a table of single
 * results and then as whole lines. The functions in the table run while the array is being built,
 * and one parameterised test compares what they gave with what was expected. The three longer
 * tests pass a material, a stored purchase row and a plan's need through the line builders, then
 * hand the finished lines to totalOf and stockNumOf. They share one settings object and the unit
 * ids; where conversion must be off, a copy is spread so that the shared object stays unchanged.
 */
import {expect, test} from 'vitest'
import {MaterialType} from '@/core/enums'
import {
  airGapOf,
  costOf,
  fractionOf,
  neededFor,
  percentOf,
  stillToBuy,
  subtotalText,
  sumOfShares,
  usedBy,
} from '@/core/material/arithmetic'
import {inUnits} from '@/core/material/byUnit'
import {lineOfRow, linesOfMaterial, stockNumOf, totalOf} from '@/core/material/skuLine'
import {hexColorIn, isYarnMade, specToSpecItems} from '@/core/material/specs'
import {accessoryUnits, fabricUnits, isMeasured, stockQuantity, unitsOfBought} from '@/core/material/units'

const settings = {fabric: true, accessories: true, fabricBaseUnit: {value: 1, name: '米'}}
/**
 * Metre has to equal the value of fabricBaseUnit above, because converted cloth is stocked in that
 * unit. Kilogram has to differ from it, or the cloth cases would have nothing to convert.
 */
const [metre, kilogram, piece, box] = [1, 2, 3, 4]
/**
 * Cloth bought by the kilogram, at 4 metres each. The overrides are spread last, so a case changes
 * just the field it is about: typeId 2 makes it yarn, which keeps its own unit at rate 1.
 */
const cloth = (more = {}) => fabricUnits({typeId: '1', numUnit: kilogram, stockConversionRate: 4, ...more}, settings)
/**
 * The rate is unknown in type because the cases pass undefined, empty text, 0, '-' and 'abc'. None
 * of these may turn into 1: the rate stays undefined, and stockQuantity then gives undefined
 * instead of a wrong quantity.
 */
const converted = (rate: unknown, more = {}) => ({...cloth({stockConversionRate: rate}), ...more})

/** What the factory reckons with, and what must come out. */
const cases: [what: string, result: unknown, expected: unknown][] = [
  ['needed', neededFor({dosage: 1.5, attrition: 0.04}, [{pieces: 20}]), 31.2],
  ['needed, several cells', neededFor({dosage: '0.1', attrition: '0.1'}, [{pieces: 1}, {pieces: 2}]), 0.33],
  ['needed, the line has no loss', neededFor({dosage: 2}, [{pieces: 10}], 0.05), 21],
  ['needed, the line has none as text', neededFor({dosage: 2, attrition: ''}, [{pieces: 10}], '0.05'), 21],
  ['needed, the line has its own', neededFor({dosage: 2, attrition: 0.03}, [{pieces: 10}], 0.05), 20.6],
  ['needed, the line loses nothing', neededFor({dosage: 2, attrition: 0}, [{pieces: 10}], 0.05), 20],
  ['needed, no number', neededFor({dosage: '-', attrition: 'abc'}, [{pieces: 10}]), 0],
  ['needed, to four decimals', neededFor({dosage: 0.33333, attrition: 0}, [{pieces: 1}]), 0.3333],
  ['yarn', neededFor({dosage: 0.6, attrition: 0.05}, [{pieces: 100, grams: 250}]), 15.75],
  [
    'yarn by size',
    usedBy({dosage: '0.4'}, [
      {pieces: 10, grams: '200'},
      {pieces: 10, grams: 250},
    ]),
    1.8,
  ],
  ['yarn of a size without weight', usedBy({dosage: 0.4}, [{pieces: 10, grams: 0}]), 0],
  ['shares', sumOfShares(['60', '40.0']), 100],
  ['shares, not quite', sumOfShares(['60', '39.99']), 99.99],
  ['shares, exact', sumOfShares(['33.1', '33.3', '33.6']), 100],
  ['fraction', [fractionOf('12.5'), fractionOf('33.3'), fractionOf(''), fractionOf('-')], [0.125, 0.333, 0, 0]],
  ['percent', [percentOf(0.035), percentOf('0.35'), percentOf(0.57)], [3.5, 35, 57]],
  ['air gap', ['', 0, '0', 'abc', undefined, '95'].map(airGapOf), [100, 100, 100, 100, 100, 95]],
  ['cost', costOf(1.56, 20, 4), 7.8],
  ['cost, halves go up', costOf(1, 0.125, 1), 0.13],
  ['still to buy', [stillToBuy(0.2, 4), stillToBuy(10, 3), stillToBuy(-0.4, 4)], [0.05, 3.34, 0]],
  ['still to buy, whole packs', stillToBuy(530.4, 100, true), 6],
  [
    'measures',
    ['米', '千克', 'KG(公斤)', '码/yd', 'm', '平方米', '公分', '', undefined].map(isMeasured),
    Array(9).fill(true),
  ],
  ['counted', ['个', '包(25kg)', '100米/卷', '打', '条', 'pcs', '匹'].map(isMeasured), Array(7).fill(false)],
  [
    'sums in several units',
    inUnits([
      {num: 18200, unit: '个'},
      {num: 3.5, unit: '米'},
    ]),
    '18,200个 3.5米',
  ],
  ['subtotal', subtotalText('12.5', '3'), '37.5'],
  ['subtotal of nothing', [subtotalText('', 3), subtotalText(5, 0), subtotalText(5, '-')], ['', '', '0']],
  ['cloth bought by weight', cloth(), {purchaseUnit: kilogram, stockUnit: metre, isConverted: true, rate: 4}],
  ['cloth, the same unit', cloth({numUnit: String(metre), stockConversionRate: ''}).rate, 1],
  ['cloth, nobody said the rate', [undefined, '', 0, '-', 'abc'].map(rate => converted(rate).rate), Array(5)],
  ['yarn is never converted', cloth({typeId: 2}), {purchaseUnit: 2, stockUnit: 2, isConverted: false, rate: 1}],
  ['conversion off', fabricUnits({numUnit: 2, stockConversionRate: 4}, {...settings, fabric: false}).rate, 1],
  [
    'accessories by the box',
    accessoryUnits({numUnitIds: piece, purchaseNumUnitId: box, stockConversionRate: '12'}, settings),
    {purchaseUnit: box, stockUnit: piece, isConverted: true, rate: 12},
  ],
  ['accessories from before', accessoryUnits({numUnitIds: piece}, settings).rate, 1],
  [
    'bought by the box, now by the piece',
    unitsOfBought(accessoryUnits({numUnitIds: piece, purchaseNumUnitId: piece}, settings), {
      originalNumUnitId: box,
      originalNum: 10,
      stockConversionRate: 12,
    }),
    {purchaseUnit: box, stockUnit: piece, isConverted: true, rate: 12},
  ],
  [
    'bought by the piece, now by the box',
    unitsOfBought(accessoryUnits({numUnitIds: piece, purchaseNumUnitId: box, stockConversionRate: 12}, settings), {
      originalNumUnitId: piece,
      originalNum: 10,
      stockConversionRate: 1,
    }).rate,
    1,
  ],
  ['stocked in', stockQuantity('10', converted(1.2), '95'), 11.4],
  ['stocked in, no air gap', ['', '0', undefined].map(gap => stockQuantity(10, converted(1.2), gap)), [12, 12, 12]],
  ['stocked in, no rate', stockQuantity(10, converted('')), undefined],
  ['stocked in as bought', stockQuantity('1.2345', {isConverted: false, rate: 1}, 50), 1.2345],
  ['a return', stockQuantity('-5', converted(4)), -20],
  [
    'specs',
    specToSpecItems('1,2', '红,黑'),
    [
      {id: '1', name: '红'},
      {id: '2', name: '黑'},
    ],
  ],
  ['specs that do not pair', [specToSpecItems('1,2', '红'), specToSpecItems('', '')], [[], []]],
  ['swatches', ['{"hexColor":"#fff"}', '{', '', null, {hexColor: 'red'}].map(hexColorIn), ['#fff', ...Array(4)]],
  [
    'yarn-made',
    [isYarnMade('2', 1), isYarnMade('3', 2), isYarnMade('3', '1'), isYarnMade('1', 2)],
    [true, true, false, false],
  ],
]

// The results were already computed when the table was built, so a function that throws stops the
// whole file from loading instead of failing its own row.
test.each(cases)('%s', (_what, result, expected) => {
  // Numbers must match exactly, without a tolerance, so the functions have to round: 0.57 * 100 is
  // 56.99999999999999 in floating point, yet percentOf must give 57. toEqual also treats a hole in
  // an array like undefined, which lets Array(5) stand for five missing rates.
  expect(result).toEqual(expected)
})

const picturesOf = () => []

// Two SKUs become three lines, because the stock of SKU 71 lies in two batches while SKU 72 has no
// stock and still gets one line.
test('a material gives a line for each SKU, with its stock, its batches and the last price', () => {
  const context = {materialType: MaterialType.Fabric, settings, picturesOf}
  const fabric = {
    mainBean: {
      id: 7,
      name: '毛圈布',
      typeId: 1,
      numUnit: kilogram,
      stockConversionRate: 4,
      qzCaption: {numUnit: '千克'},
    },
    purchaseProperties: [{providerId: 9, price: 20}],
    details: [
      {id: 71, colorId: 5, colorProps: '{"hexColor":"#123456"}', qzCaption: {colorId: '142#'}},
      {id: 72, colorId: 6, qzCaption: {colorId: '103#'}},
    ],
  }
  // The batches add up to invNum, 10 + 20 = 30. Batch '0' is a batch like the other and must keep
  // its own line.
  const stock = [
    {
      skuId: 71,
      invNum: 30,
      purchaseNum: 8,
      batchInvNum: [
        {batchNo: 'A', invNum: 10},
        {batchNo: '0', invNum: 20},
      ],
    },
  ]
  // Keys are text although the SKU ids are numbers. The 0 for SKU 72 counts as no last price, so
  // its line falls back to the supplier's price of 20, while SKU 71 takes 21.
  const prices = new Map([
    ['72', 0],
    ['71', 21],
  ])
  const lines = linesOfMaterial(fabric, context, {stock, prices, byBatch: true})
  // toMatchObject ignores fields that are not listed, but the array must have exactly three
  // entries. The 8 already on purchase stand on the first line of SKU 71 only; repeating them for
  // the second batch would count them twice.
  expect(lines).toMatchObject([
    {matId: 7, skuId: 71, spec1Id: 5, spec1: '142#', hexColor: '#123456', price: '21', purchaseNum: 8},
    {skuId: 71, batchNo: '0', invNum: 20, purchaseNum: '', purchaseUnitName: '千克', stockUnitName: '米'},
    {skuId: 72, price: '20', invNum: '0', batchNo: '', num: ''},
  ])
  const [line] = lines
  const typed = line && {...line, num: '10', price: '12.5', airGap: '95'}
  // Worked out: 10 kg at 12.5 cost 125, and 10 kg * 4 metres * 95 % air gap put 38 metres in
  // stock. The air gap touches the stock quantity, not the money.
  expect(typed && [totalOf(typed), stockNumOf(typed)]).toEqual(['125', '38'])
})

// Both routes start from the same row, so whatever is listed in the shared expectation must not
// depend on where the line came from.
test('a stored purchase and a plan’s need become the same lines', () => {
  const context = {materialType: MaterialType.Accessories, settings, picturesOf}
  const row = {
    accessoriesId: 8,
    accessoriesSkuId: 81,
    accessoriesCode: 'NK',
    accessoriesName: '纽扣',
    numUnit: piece,
    purchaseNumUnitId: box,
    accessoriesPurchaseUnitName: '盒',
    stockConversionRate: 12,
    spec1Id: 5,
    spec2Id: 6,
    qzCaption: {numUnit: '个', spec1Id: '15mm', spec2Id: '黑色'},
  }
  const same = {
    matId: 8,
    skuId: 81,
    code: 'NK',
    spec1: '15mm',
    spec2: '黑色',
    purchaseUnitName: '盒',
    stockUnitName: '个',
  }
  // A stored purchase holds both quantities: num 24 in pieces and originalNum 2 in boxes. The line
  // shows what was bought, so it takes the 2; taking 24 would turn into 288 pieces at 12 a box.
  expect(lineOfRow({...row, id: 3, num: 24, originalNum: 2, price: 5}, context)).toMatchObject({
    ...same,
    id: 3,
    num: '2',
  })
  // For a need, the quantity comes from the third argument and the price from purPrice, as the row
  // has no price of its own.
  const need = lineOfRow({...row, purPrice: 5, invNum: 7}, context, {num: 1.5})
  expect(need).toMatchObject({...same, num: '1.5', price: '5', invNum: 7})
  // 1.5 boxes at 5 cost 7.5 and hold 1.5 * 12 = 18 pieces.
  expect([totalOf(need), stockNumOf(need)]).toEqual(['7.5', '18'])
})

test('cloth that came with an air gap is in stock by the kilogram once nothing is converted any more', () => {
  const context = {materialType: MaterialType.Fabric, settings: {...settings, fabric: false}, picturesOf}
  // The air gap is already part of the stored rate: 5 kg bought * 0.95 = 4.75 kg in stock.
  const bought = {num: 4.75, originalNum: 5, originalNumUnitId: kilogram, stockConversionRate: 0.95}
  const row = {fabricId: 7, fabricType: 1, fabricUnit: kilogram, stockUnitName: '千克', ...bought}
  const line = lineOfRow({...row, qzCaption: {originalNumUnitId: '千克'}}, context)
  expect(line).toMatchObject({num: '5', purchaseUnitName: '千克', stockUnitName: '千克'})
  // The rate stored with the purchase still counts although conversion is now switched off. With a
  // rate of 1 the stock would come to 5 and no longer agree with the stored 4.75.
  expect(stockNumOf(line)).toBe('4.75')
})
