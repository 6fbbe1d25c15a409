/*
 * Fills the lists that other examples pick from: colours, sizes, kinds of cloth and trimming,
 * standards, costs. Single entries go first and the size groups last, because a group holds the
 * ids of sizes, which exist once those are saved.
 */
import {DictCodes} from '@/core/enums'
import type {Example} from './example'

/**
 * The last three names are long on purpose of width, and exportOrder.ts uses the same three as
 * keys: rename them in both places.
 */
const colors: [name: string, code: string, hexColor: string][] = [
  ['黑色', 'BK', '#1C1C1E'],
  ['本白', 'WH', '#F7F5EF'],
  ['米杏', 'BG', '#E5D5BE'],
  ['浅花灰', 'LG', '#C9CBCE'],
  ['深花灰', 'DG', '#6B6E73'],
  ['藏青', 'NV', '#1F2A44'],
  ['雾霾蓝', 'HB', '#8CA3B8'],
  ['军绿', 'AG', '#5B6145'],
  ['焦糖', 'CM', '#A9683A'],
  ['酒红', 'WR', '#6E1F2E'],
  ['豆沙粉', 'DP', '#C98F8B'],
  ['姜黄', 'GY', '#D09A2D'],
  ['军绿拼白', 'AG-WH', '#6F7558'],
  ['军绿拼黑', 'AG-BK', '#4A5038'],
  ['深咖啡色拼驼色', 'CF-CM', '#5A4032'],
]

const sizes: [name: string, code: string][] = [
  ['S', '155/80A'],
  ['M', '160/84A'],
  ['L', '165/88A'],
  ['XL', '170/92A'],
  ['XXL', '175/96A'],
  ['3XL', '180/100A'],
  ['100', 'K100'],
  ['110', 'K110'],
  ['120', 'K120'],
  ['130', 'K130'],
  ['140', 'K140'],
  ['均码', 'F'],
]

/**
 * A member must be spelled as in sizes above, for entry throws on a name that it can't find.
 */
const sizeGroups: Record<string, string[]> = {
  均码: ['均码'],
  童装码: ['100', '110', '120', '130', '140'],
  成人加大码: ['S', 'M', 'L', 'XL', 'XXL', '3XL'],
  成人标准码: ['S', 'M', 'L', 'XL'],
}

const others: Partial<Record<DictCodes, string[]>> = {
  [DictCodes.FabricClass]: ['针织布', '梭织布', '罗纹', '里布', '毛纱', '棉纱'],
  [DictCodes.AccessoriesClass]: ['拉链', '纽扣', '缝纫线', '唛标吊牌', '松紧带', '包装袋'],
  [DictCodes.AccessoriesSpec]: ['12mm', '15mm', '18mm', '3号 20cm', '5号 60cm', '30×40cm', '20×60mm', '45×90mm'],
  [DictCodes.PinType]: ['3针', '5针', '7针', '9针', '12针', '14针', '16针'],
  [DictCodes.ExecutiveStandards]: [
    'FZ/T 73020-2019 针织休闲服装',
    'FZ/T 73018-2021 毛针织品',
    'GB/T 2660-2017 衬衫',
    'GB/T 2666-2017 西裤',
  ],
  [DictCodes.SecurityCategory]: [
    'GB 18401-2010 A类 婴幼儿用品',
    'GB 18401-2010 B类 直接接触皮肤',
    'GB 18401-2010 C类 非直接接触皮肤',
  ],
  [DictCodes.InvInOutReason]: ['样衣', '客户赠样', '盘盈盘亏', '报废'],
  [DictCodes.OtherCosts]: ['运费', '打样费', '水电费'],
  [DictCodes.FabricDosageArea]: ['大身', '袖子', '领口', '下摆罗纹', '口袋布'],
}

export function dictionaries({save, entry}: Example) {
  const add = (typeId: DictCodes, codeName: string, more = {}) =>
    save('qz-fact-erp-dict-save', {typeId, codeName, ...more})

  for (const [name, bizCode, hexColor] of colors) add(DictCodes.Color, name, {bizCode, props: {hexColor}})
  for (const [name, bizCode] of sizes) add(DictCodes.Size, name, {bizCode})
  // Object.entries gives keys as strings; the cast satisfies the type and changes nothing at run
  // time.
  for (const [typeId, names] of Object.entries(others)) for (const name of names) add(typeId as DictCodes, name)
  // Kept out of the table above because these carry a parentCode besides their name.
  for (const name of ['黑色', '本白', '古铜', '银色', '配色']) add(DictCodes.AccessoriesColor, name, {parentCode: '1'})

  // 童装码 becomes one group with five details, whose codeValue is the id of 100, 110 and so on.
  for (const [groupName, members] of Object.entries(sizeGroups))
    save('qz-fact-erp-dict-group-saveFull', {
      mainBean: {groupName, typeId: DictCodes.Size},
      details: members.map(name => ({codeValue: entry(DictCodes.Size, name)})),
    })
}
