/*
 * Holds the example styles and saves them as products. For each one the chosen flow and size group
 * are read back from the program, materialsFor works out the fabrics and accessories, and
 * everything goes out in a single save. So flows, size groups, materials and staff have to be
 * seeded first. Other seeds refer to these styles by code and colour, which makes both part of
 * what they rely on.
 */
import {DictCodes} from '@/core/enums'
import type {Row} from '../store/db'
import {today} from '../time'
import type {Example} from './example'
import type {Garment} from './garments'
import {materialsFor} from './usages'

type ExampleStyle = {
  code: string
  name: string
  garment: Garment
  /** The first one is that of the picture. */
  colors: string[]
  /**
   * The name of a size group; it is looked up, not read as a list of sizes.
   */
  sizes: string
  flow: string
  /** What a garment costs to make, for each process of the flow. */
  prices: number[]
  classId: number
  salePrice: number
  fabric: string
  season: string
}

/**
 * These must equal the names of saved size groups, since they are what id searches for.
 */
const [adult, large, kids, one] = ['成人标准码', '成人加大码', '童装码', '均码']
/**
 * The same names as the keys of the flows in processes.ts. A change on one side makes the lookup
 * of the flow miss.
 */
const [knitted, printed, woven] = ['毛衫全流程', '印花卫衣', '梭织衬衫']
/**
 * Keyed by flow, so styles sharing a flow share a standard, trousers and shirts included.
 */
const standards = {
  [knitted]: 'FZ/T 73018-2021 毛针织品',
  [printed]: 'FZ/T 73020-2019 针织休闲服装',
  [woven]: 'GB/T 2660-2017 衬衫',
}
/**
 * Prices go by position along the flow. Here 横机织片 costs 14, 套口 5.5, 缩绒 1.2, 整烫 1.5 and 包装 0.8, so
 * reordering the flow's steps would silently shift them.
 */
const knitPrices = [14, 5.5, 1.2, 1.5, 0.8]
/**
 * In the order 裁剪, 印花, 车缝, 整烫, 包装: the 9.8 is for 车缝.
 */
const printPrices = [1.2, 2.5, 9.8, 1, 0.6]
/**
 * In the order 裁剪, 车缝, 锁眼钉扣, 整烫, 包装. This flow has no 印花, so 车缝 is second and gets the 12.5.
 */
const wovenPrices = [1.5, 12.5, 1.2, 1.3, 0.6]

/**
 * Each colour needs an entry in the colour table of usages.ts that names a number its main fabric
 * comes in; without one materialsFor throws. prices must have as many numbers as the flow has
 * steps.
 */
export const styles: ExampleStyle[] = [
  {
    code: 'MS7101',
    name: '圆领羊毛套头衫',
    garment: 'sweater',
    colors: ['雾霾蓝', '米杏', '深花灰'],
    sizes: adult,
    flow: knitted,
    prices: knitPrices,
    classId: 10105,
    salePrice: 189,
    fabric: '羊毛100%',
    season: '冬季',
  },
  {
    code: 'MS7102',
    name: 'V领羊毛开衫',
    garment: 'cardigan',
    colors: ['焦糖', '黑色', '本白'],
    sizes: adult,
    flow: knitted,
    prices: [16, 6.5, 1.2, 1.8, 0.8],
    classId: 10106,
    salePrice: 229,
    fabric: '羊毛100%',
    season: '秋季',
  },
  {
    code: 'MS7103',
    name: '高领罗纹打底衫',
    garment: 'turtleneck',
    colors: ['黑色', '酒红', '豆沙粉'],
    sizes: adult,
    flow: knitted,
    prices: knitPrices,
    classId: 10104,
    salePrice: 139,
    fabric: '粘胶50% 腈纶28% 锦纶22%',
    season: '冬季',
  },
  {
    code: 'MS7104',
    name: '绞花毛衣马甲',
    garment: 'vest',
    colors: ['姜黄', '本白'],
    sizes: adult,
    flow: knitted,
    prices: [12, 4.5, 1.2, 1.2, 0.8],
    classId: 10108,
    salePrice: 149,
    fabric: '羊毛70% 腈纶30%',
    season: '春季',
  },
  {
    code: 'WY7201',
    name: '连帽印花卫衣',
    garment: 'hoodie',
    colors: ['军绿', '黑色', '浅花灰'],
    sizes: large,
    flow: printed,
    prices: printPrices,
    classId: 20103,
    salePrice: 129,
    fabric: '棉80% 涤纶20%',
    season: '秋季',
  },
  {
    code: 'WY7202',
    name: '圆领落肩卫衣',
    garment: 'sweatshirt',
    colors: ['豆沙粉', '藏青'],
    sizes: adult,
    flow: printed,
    prices: printPrices,
    classId: 10103,
    salePrice: 109,
    fabric: '棉95% 氨纶5%',
    season: '春季',
  },
  {
    code: 'CS7301',
    name: '牛津纺长袖衬衫',
    garment: 'shirt',
    colors: ['本白', '雾霾蓝'],
    sizes: large,
    flow: woven,
    prices: wovenPrices,
    classId: 20102,
    salePrice: 139,
    fabric: '棉100%',
    season: '四季',
  },
  {
    code: 'CS7302',
    name: '法兰绒格子衬衫',
    garment: 'plaid',
    colors: ['酒红', '军绿'],
    sizes: large,
    flow: woven,
    prices: wovenPrices,
    classId: 20102,
    salePrice: 149,
    fabric: '棉100%',
    season: '秋季',
  },
  {
    code: 'KZ7401',
    name: '直筒休闲裤',
    garment: 'trousers',
    colors: ['藏青', '黑色', '焦糖'],
    sizes: large,
    flow: woven,
    prices: [1.5, 11, 1.5, 1.2, 0.6],
    classId: 20301,
    salePrice: 159,
    fabric: '棉98% 氨纶2%',
    season: '四季',
  },
  {
    code: 'QZ7501',
    name: '针织百褶半身裙',
    garment: 'skirt',
    colors: ['深花灰', '黑色', '酒红'],
    sizes: adult,
    flow: knitted,
    prices: [15, 4, 1.2, 2, 0.8],
    classId: 10402,
    salePrice: 159,
    fabric: '腈纶60% 羊毛40%',
    season: '冬季',
  },
  {
    code: 'TZ7601',
    name: '童装连帽卫衣',
    garment: 'hoodie',
    colors: ['姜黄', '雾霾蓝'],
    sizes: kids,
    flow: printed,
    prices: [1, 2, 8.5, 0.8, 0.6],
    classId: 30103,
    salePrice: 89,
    fabric: '棉100%',
    season: '春季',
  },
  {
    code: 'WJ7701',
    name: '羊毛围巾',
    garment: 'scarf',
    colors: ['米杏', '焦糖', '藏青'],
    sizes: one,
    flow: knitted,
    prices: [6, 0.5, 0.8, 0.5, 0.5],
    classId: 51002,
    salePrice: 79,
    fabric: '羊毛100%',
    season: '冬季',
  },
  {
    code: '24AW-10318',
    name: '落肩加绒加厚卫衣',
    garment: 'sweatshirt',
    colors: ['军绿拼白', '军绿拼黑'],
    sizes: adult,
    flow: printed,
    prices: printPrices,
    classId: 10103,
    salePrice: 129,
    fabric: '棉80% 涤纶20%',
    season: '冬季',
  },
  {
    code: '24AW-WY7201-A1',
    name: '连帽拼色加绒加厚卫衣（外贸大货）',
    garment: 'hoodie',
    colors: ['军绿拼白', '军绿拼黑', '深咖啡色拼驼色'],
    sizes: adult,
    flow: printed,
    prices: printPrices,
    classId: 20103,
    salePrice: 159,
    fabric: '棉80% 涤纶20%',
    season: '冬季',
  },
]

export function exampleStyles(example: Example) {
  const {ask, save, id, entry} = example
  // The newest stands first in the list.
  for (const {colors, sizes, flow, prices, fabric, season, garment, ...style} of styles.toReversed()) {
    const processesFlowId = id('processFlow', flow)
    // The saved steps supply the process ids. They are joined with prices by index further down,
    // so they must come back in flow order.
    const steps: Row[] = ask('qz-fact-erp-produce-process-flow-getFull', {id: processesFlowId}).details
    const spec2GroupId = id('dictGroup', sizes)
    const members: Row[] = ask('qz-fact-erp-dict-group-getFull', {id: spec2GroupId}).details
    // The members give their ids as codeValue. They are made numbers because materialsFor takes
    // sizes as numbers; the product itself gets them joined by commas.
    const sizeIds = members.map(size => Number(size.codeValue))
    // The fields left in style, namely code, name, classId and salePrice, go into the product as
    // they are, while garment and colors serve to work out the rest. costSpec2Id is the middle
    // size, rounded up to the later one when the count is even: index 2 of five sizes, index 3 of
    // six, index 0 of a single one. Knitted styles get productionType 2, the others 1. The colours
    // are joined in the order of the table, so the first stays first.
    save('qz-fact-erp-mat-product-saveFull', {
      ...materialsFor({garment, colors, sizes: sizeIds}, example),
      product: {
        ...style,
        srcType: 1,
        productionType: flow === knitted ? 2 : 1,
        spec1Ids: colors.map(color => entry(DictCodes.Color, color)).join(','),
        spec2Ids: sizeIds.join(','),
        spec2GroupId,
        costSpec2Id: sizeIds[Math.floor(sizeIds.length / 2)],
        overallAttrition: 0.03,
        accessoriesOverallAttrition: 0.02,
        accessoriesSplitSpecs: 0,
        processesFlowId,
        year: today().slice(0, 4),
        season: entry(DictCodes.Season, season),
        numUnitId: entry(DictCodes.ProductUnit, garment === 'trousers' ? '条' : '件'),
        designer: id('staff', '徐静'),
        execStdId: entry(DictCodes.ExecutiveStandards, standards[flow] ?? ''),
        securityCatId: entry(
          DictCodes.SecurityCategory,
          sizes === kids ? 'GB 18401-2010 A类 婴幼儿用品' : 'GB 18401-2010 B类 直接接触皮肤',
        ),
        fabricIngredient: fabric,
      },
      processes: steps.map(({processId}, i) => ({processFlowId: processesFlowId, processId, price: prices[i]})),
    })
  }
}
