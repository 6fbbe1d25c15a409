/*
 * Enters the factory's partners in two parts: first suppliers, processing factories and clients,
 * then the suppliers' colour cards. Processes must be there beforehand, because the factories
 * refer to them by id, and the cards can only follow their suppliers. The names in these tables
 * serve as keys: materials, payments and plans find the partners by them, so renaming one here
 * means renaming it there too.
 */
import {DictCodes} from '@/core/enums'
import {colorCardType, colorNumberType} from '../fixed/dictTypes'
import type {Example} from './example'

/**
 * These are values of a supplier's typeId. The pair below numbers the typeId of processing
 * factories separately, so 1 means something different in each.
 */
const [fabrics, accessories, garments] = [1, 2, 3]
const [outside, inHouse] = [1, 2]

const suppliers = [
  {
    name: '绍兴柯桥锦绣纺织',
    code: 'GY01',
    typeId: fabrics,
    level: 1,
    phone: '13800000201',
    bankName: '绍兴银行柯桥支行',
  },
  {name: '张家港润丰毛纺', code: 'GY02', typeId: fabrics, level: 1, phone: '13800000202', bankName: '农业银行塘桥支行'},
  {name: '佛山南海佳禾针织布行', code: 'GY03', typeId: fabrics, level: 2, phone: '13800000203'},
  {name: '义乌诚达拉链', code: 'GY04', typeId: accessories, level: 1, phone: '13800000204'},
  {name: '温州恒丰辅料', code: 'GY05', typeId: accessories, level: 3, phone: '13800000205'},
  {name: '广州沙河衣尚制衣', code: 'GY06', typeId: garments, level: 2, phone: '13800000206'},
]

/**
 * Only a factory that knits lists needles. Every process named here must match an entered process.
 */
const factories: {name: string; typeId: number; phone: string; process: string[]; needles?: string[]}[] = [
  {name: '鸿运印花厂', typeId: outside, phone: '13800000301', process: ['印花']},
  {name: '巧手绣花厂', typeId: outside, phone: '13800000302', process: ['绣花', '印花']},
  {name: '新塘车缝加工部', typeId: outside, phone: '13800000303', process: ['车缝', '锁眼钉扣', '整烫', '包装']},
  {
    name: '大朗毛织加工厂',
    typeId: outside,
    phone: '13800000304',
    process: ['横机织片', '套口', '缩绒'],
    needles: ['7针', '12针', '14针'],
  },
  {name: '本厂二车间', typeId: inHouse, phone: '13800000305', process: ['裁剪', '车缝', '整烫', '包装']},
]

const clients = [
  {name: '杭州云裳服饰', code: 'KH01', level: 1, phone: '13800000401', addressDetail: '杭州市上城区九堡客运中心旁'},
  {name: '上海简木品牌管理', code: 'KH02', level: 1, phone: '13800000402', addressDetail: '上海市长宁区天山路'},
  {name: '成都荷花池 暖衣阁', code: 'KH03', level: 2, phone: '13800000403'},
  {name: '北京动批 北风男装', code: 'KH04', level: 2, phone: '13800000404'},
  {name: '童趣小屋', code: 'KH05', level: 3, phone: '13800000405', remark: '只做童装，月结'},
]

export function partners({save, id, entry}: Example) {
  for (const supplier of suppliers) save('qz-fact-erp-provider-save', supplier)
  // Process and needles are names and are kept out of the record; their ids go in as
  // comma-separated text instead. The default list lets a factory without needles pass through the
  // same code.
  for (const {process, needles = [], ...factory} of factories)
    save('qz-fact-erp-processing-factory-save', {
      ...factory,
      process: process.map(name => id('process', name)).join(','),
      needleTypes: needles.map(name => entry(DictCodes.PinType, name)).join(','),
    })
  for (const client of clients) save('qz-fact-erp-client-save', client)

  // Special processes are dictionary entries that point to the factory doing them, so they can
  // only be saved after the factories above.
  const special = {typeId: DictCodes.SpecialProcess}
  // Maps each special process to the name of its factory. One factory may do several.
  const done = {胶浆印花: '鸿运印花厂', 数码直喷: '鸿运印花厂', 平绣: '巧手绣花厂', 贴布绣: '巧手绣花厂'}
  for (const [codeName, factory] of Object.entries(done))
    save('qz-fact-erp-dict-save', {...special, codeName, props: {vuzavadId: id('processingFactory', factory)}})
}

/**
 * The keys are the names of the colour numbers, in the order in which they will be entered. None
 * of them is a bare whole number, which JavaScript would move to the front, so the order written
 * here holds, and materials reads the numbers back by rising id.
 */
const cards: [name: string, supplier: string, numbers: Record<string, string>][] = [
  [
    '32支精梳棉 2026秋冬',
    '绍兴柯桥锦绣纺织',
    {
      '101#本白': '#F4F1E8',
      '103#黑': '#1B1B1D',
      '112#雾蓝': '#8AA1B6',
      '118#藏青': '#212C48',
      '126#花灰': '#A5A8AC',
      '142#军绿': '#596046',
      '155#酒红': '#6B1E2D',
      '160#焦糖': '#A5653A',
      '166#豆沙': '#C78D89',
      '171#姜黄': '#CE992E',
    },
  ],
  [
    '26支美丽诺羊毛',
    '张家港润丰毛纺',
    {
      W01米白: '#EFE7D6',
      W05燕麦: '#D8C6A6',
      W12驼: '#B08A5E',
      W20雾蓝: '#8DA4B9',
      W25藏青: '#22304E',
      W28酒红: '#6C2030',
      W31炭灰: '#4A4C51',
      W33黑: '#1E1E20',
      W36豆沙: '#C4908C',
      W40姜黄: '#CF992C',
    },
  ],
  [
    '梭织棉布 2026',
    '绍兴柯桥锦绣纺织',
    {
      N01白: '#F6F4EE',
      N07雾蓝: '#90A6BA',
      N12藏青: '#202B45',
      N15黑: '#1C1C1E',
      N21焦糖: '#A8693C',
      N26酒红格: '#6E2230',
      N27军绿格: '#5A6146',
    },
  ],
]

export function colorCards({ask, id}: Example) {
  // The card comes first, since its numbers hang on it. The first card, for example, leads to
  // eleven saves: itself and ten numbers.
  for (const [codeName, supplier, numbers] of cards) {
    // This goes through ask because the whole saved entry is needed, including its codeValue; the
    // save of Example gives back an id, as its use for roles and staff shows.
    const save = (jsonParam: object) => ask('qz-fact-erp-dict-save', {jsonParam})
    const card = save({typeId: colorCardType, codeName, props: {providerId: id('provider', supplier)}})
    // The codeName of this loop is the colour number's and hides the card's. Linking by the card's
    // codeValue is what lets materials collect all numbers of a card.
    for (const [codeName, hexColor] of Object.entries(numbers))
      save({typeId: colorNumberType, parentCode: card.codeValue, codeName, props: {hexColor}})
  }
}
