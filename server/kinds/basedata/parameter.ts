import {DictCodes} from '@/core/enums'
import type {StockMove} from '../../ledger/post'
import {unitIsOrdered} from '../../ledger/purchases'
import type {Books} from '../../store/books'
import {sql} from '../../store/db'
import {json, text} from '../../store/fields'
import {record} from '../../store/kind'
import {toInt} from '../../store/num'
import {Refusal} from '../../store/refusal'
import {clothInTheWay, convertCloth, countAnew} from '../material/conversion'
import {countedNow, pairOf, usagesOf, withRate} from '../material/units'

/** The control with which the settings screen changes a parameter. */
const [input, radio, toggle] = [1, 2, 4]

type Option = {name: string; optVal: string}
export type Description = {
  name: string
  inputType: number
  /** Until the factory has set it. */
  val: string
  opts?: (books: Books) => Option[]
  /** Chosen once and never again, so the settings screen doesn't offer it. */
  once?: true
  /** Yarn is always kept by the kilogram: who has nothing else isn't offered it. */
  ofCloth?: true
}

const named = (names: Record<string, string>) => () =>
  Object.entries(names).map(([optVal, name]): Option => ({name, optVal}))

const switched = (name: string): Description => ({name, inputType: toggle, val: '0'})

/** The factory's own parameters, in the order in which they are shown. Values are texts: "1" is on. */
export const parameters = {
  /** "0" until the factory has said what it works with. */
  type_of_production_item: {
    name: '生产类型',
    inputType: radio,
    val: '0',
    opts: named({1: '布料', 2: '毛纱', 3: '布料+毛纱'}),
    once: true,
  },
  fabric_label_name: {name: '主料的叫法', inputType: input, val: '面料'},
  fabric_base_num_unit: {name: '面料库存单位', inputType: radio, val: '', opts: fabricUnits, ofCloth: true},
  produce_plan_replenish_mode: switched('同一款号只建一张生产计划，再次下单为补单'),
  enable_produce_plan_input_by_fabric: switched('生产下单可以按料生产'),
  process_plan_can_inv_by_unlimited: switched('未完成工序可直接入库'),
  enable_fabric_batch_stock: switched('面料库存区分批次'),
  enable_fabric_pur_in_unit_conversion: {...switched('面料采购入库换算单位'), ofCloth: true},
  enable_accessories_pur_in_unit_conversion: switched('辅料采购入库换算单位'),
} satisfies Record<string, Description>

export type ParameterCode = keyof typeof parameters

export const isParameter = (code: string): code is ParameterCode => Object.hasOwn(parameters, code)

export const describe = (code: ParameterCode): Description => parameters[code]

function fabricUnits({db, who}: Books): Option[] {
  return db
    .all(sql`select codeName name, codeValue optVal from dict
      where factoryId = ${who.factoryId} and typeId = ${DictCodes.FabricUnit} and flag = 1 order by showOrder, id`)
    .map(({name, optVal}) => ({name, optVal}))
}

/** What the factory has set a parameter to. */
export const parameter = record({
  title: '参数',
  fields: {
    code: text({need: '参数'}),
    val: text(),
    /** What rounding left of the stock where cloth came to be counted in another unit, all changes together. */
    converted: json<StockMove[]>({computed: true, hidden: true}),
  },
  caption: 'code',
  unique: ['code'],
})

const label: ParameterCode = 'fabric_label_name'

export const parameterValue = (books: Books, code: ParameterCode): string =>
  books.db.recall(`parameter ${books.who.factoryId} ${code}`, () => {
    const [set] = books.where('parameter', {code})
    if (set && (set.val || code !== label)) return set.val ?? ''
    // Who works with nothing else calls it yarn, until he says otherwise.
    return code === label && parameterValue(books, 'type_of_production_item') === '2' ? '毛纱' : parameters[code].val
  })

/** What the factory calls its main material. */
export const fabricName = (books: Books) => parameterValue(books, label).trim() || '面料'

/** The server's own words as the factory says them, but for what somebody has named so himself: that stands in “”. */
export const inItsWords = (books: Books, text: string) =>
  text.replace(/“[^”]*”|面料/g, found => (found === '面料' ? fabricName(books) : found))

const baseUnit = 'fabric_base_num_unit'
const clothConversion = 'enable_fabric_pur_in_unit_conversion'
const accessoriesConversion = 'enable_accessories_pur_in_unit_conversion'

/** Cloth is counted in this, whatever it was bought in. */
export const fabricBaseUnit = (books: Books) =>
  books.db.recall(`fabric unit ${books.who.factoryId}`, () => readBaseUnit(books))

function readBaseUnit(books: Books) {
  const chosen = parameterValue(books, baseUnit)
  const units = books
    .where('dict', {typeId: DictCodes.FabricUnit})
    .sort((a, b) => (a.showOrder ?? 0) - (b.showOrder ?? 0))
  const unit = units.find(unit => unit.codeValue === chosen) ?? units.find(unit => unit.flag === 1)
  return {codeValue: unit?.codeValue ?? '', codeName: unit?.codeName ?? ''}
}

parameter.rules = {
  work(parameter, _lines, books, old) {
    const {code, val} = parameter
    if (!isParameter(code)) throw new Refusal('没有这个参数')
    const {name, inputType, opts, once} = describe(code)
    const choices = inputType === toggle ? ['0', '1'] : opts?.(books).map(option => option.optVal)
    if (choices && !choices.includes(val ?? '')) throw new Refusal(`${name}没有这个选项`)
    if (once && old && old.val !== val) throw new Refusal(`${name}确定后不能修改`)
    const isOn = val === '1'
    const before = code === baseUnit ? fabricBaseUnit(books).codeValue : old?.val
    const isChanged = inputType === toggle ? isOn !== (before === '1') : val !== before
    const obstacle = isChanged && obstacles[code]?.(books, isOn)
    if (obstacle) throw new Refusal(obstacle)
    if (isChanged && code === baseUnit) changeRates(books, before, val)
    if (isChanged && code === accessoriesConversion) convertPrices(books, isOn)
    if (isChanged && code === clothConversion)
      parameter.converted = [...(old?.converted ?? []), ...convertCloth(books, isOn)]
  },
  post: ({converted}) => ({stock: converted ?? [], isConversion: true}),
  // Else another order of the units, or a disabled one, would count all cloth in something else.
  after({code, val}, _lines, books) {
    if (code !== clothConversion || val !== '1') return
    const [set] = books.where('parameter', {code: baseUnit})
    if (!set?.val)
      books.save('parameter', {mainBean: {id: set?.id, code: baseUnit, val: fabricBaseUnit(books).codeValue}})
  },
}

/** Four metres to the kilogram aren't four yards: whoever buys the fabric next is asked for them, unless somebody once said it. */
function changeRates(books: Books, before: unknown, now: unknown) {
  const rated = books.db.all(sql`select id from fabric
    where factoryId = ${books.who.factoryId} and (stockConversionRate is not null or rates is not null)`)
  for (const {id} of rated) {
    const {numUnit, stockConversionRate, ...fabric} = books.find('fabric', id)
    const rates = withRate(fabric.rates, pairOf(numUnit, before), stockConversionRate)
    const known = rates?.[pairOf(numUnit, now)]
    books.change('fabric', id, {rates, stockConversionRate: known ? toInt(known, 6) : null})
  }
  if (parameterValue(books, clothConversion) !== '1') return
  const cloths = books.db.all(sql`select id from fabric
    where factoryId = ${books.who.factoryId} and ifnull(typeId, 1) = 1`)
  countAnew(
    books,
    cloths.map(({id}) => id),
  )
}

/**
 * What costs so much a button while nothing is converted costs so much a pack while it is. Where nobody has said how many are
 * in one, it goes on being bought by the button.
 */
function convertPrices(books: Books, isOn: boolean) {
  for (const {id, numUnitIds, stockConversionRate, purPrice} of books.db.all(pricedInOtherUnits(books))) {
    if (!stockConversionRate) {
      books.change('accessories', id, {purchaseNumUnitId: numUnitIds, stockConversionRate: toInt(1, 6)})
      continue
    }
    const times = isOn ? stockConversionRate / 1e6 : 1e6 / stockConversionRate
    books.db.run(
      sql`update accessories_details set price = cast(round(price * ${times}) as integer) where billId = ${id}`,
    )
    books.change('accessories', id, {purPrice: Math.round(purPrice * times)})
  }
}

/** What speaks against changing a parameter now. */
const obstacles: Partial<Record<ParameterCode, (books: Books, isOn: boolean) => string | false | undefined>> = {
  produce_plan_replenish_mode(books, isOn) {
    // Nothing would show them any more.
    const waiting = isOn && plansWaiting(books)
    return !!waiting && `还有${waiting}张生产计划未生效，请先让它们生效或作废`
  },
  fabric_base_num_unit: books => parameterValue(books, clothConversion) === '1' && countedInBase(books),
  enable_fabric_batch_stock(books, isOn) {
    const left = !isOn && batchLeft(books)
    return (
      left &&
      `还有分批次的面料库存，不能关闭，如“${left.name}”的批次${left.batchNo}。用完它们，或在库存调整中把数量改记到批次0`
    )
  },
  enable_fabric_pur_in_unit_conversion: clothInTheWay,
  [accessoriesConversion](books, isOn) {
    const ordered = orderedInOtherUnits(books)
    if (ordered) return unitIsOrdered(ordered.billNo)
    const priced =
      !isOn &&
      books.db.get(sql`select name from (${pricedInOtherUnits(books)}) where ifnull(stockConversionRate, 0) = 0`)
    return (
      priced &&
      `辅料“${priced.name}”的价格按采购单位计算，关闭后会变成另一个单位的价格。请先把它的采购单位改成库存单位，并核对价格`
    )
  },
}

const plansWaiting = ({db, who}: Books): number =>
  db.get(sql`select count(*) n from producePlan where factoryId = ${who.factoryId} and flag = 0`)?.n

/** Nobody knows how many yards a metre of each cloth is: while it is converted, all is counted in the base unit. */
function countedInBase(books: Books) {
  const {db, who} = books
  const cloths = sql`in (select id from fabric where factoryId = ${who.factoryId} and ifnull(typeId, 1) = 1)`
  const counted = countedNow(books, 'fabric', cloths, '不能更改库存单位')
  if (counted) return counted
  const user = db.get(sql`select label from ${usagesOf(books, 'fabric', cloths)}`)
  return user && `${user.label}的用量按现在的单位计算，不能更改库存单位`
}

const batchLeft = ({db, who}: Books) =>
  db.get(sql`select ifnull(name, '') name, batchNo from stock left join fabric on fabric.id = matId
    where stock.factoryId = ${who.factoryId} and batchNo <> '' and num <> 0 order by fabric.id limit 1`)

const pricedInOtherUnits = ({who}: Books) =>
  sql`select id, name, numUnitIds, stockConversionRate, purPrice from accessories where factoryId = ${who.factoryId} and purPrice > 0
    and purchaseNumUnitId <> numUnitIds order by flag desc, id`

/** Ten packs on order would all at once be ten buttons. */
const orderedInOtherUnits = ({db, who}: Books) =>
  db.get(sql`select billNo from accessoriesPurOrder orders join accessoriesPurOrder_details line on billId = orders.id
    join accessories on accessories.id = accessoriesId
    where orders.factoryId = ${who.factoryId} and orders.flag > 0 and receiptFlag in (0, 1)
    and purchaseNumUnitId <> numUnitIds`)
