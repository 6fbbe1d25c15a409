import {permissionMap} from '@/core/permissionMap'
import {gramsOfPlan, keyOf, usagesOf} from '../../figures/planMaterials'
import {gramsOf, needed} from '../../figures/usage'
import {isInUse} from '../../kinds/material/usageFields'
import type {Operations, SignedIn} from '../../request/operation'
import type {Books} from '../../store/books'
import {namesOf} from '../../store/captions'
import {idsIn} from '../../store/fields'
import type {RecordOf} from '../../store/kind'
import {toInt} from '../../store/num'
import {Refusal} from '../../store/refusal'
import type {Sent} from '../../store/sent'

const {productorder, shoporder} = permissionMap.workbench.order
const {replenish} = permissionMap.homePage.produce

/** What one garment of each size takes of each fabric. */
type Colour = {id: number; takes: Map<string, number>[]}

/** So many more of each fabric. */
function added(amounts: Map<string, number>[], times: number[] = amounts.map(() => 1)) {
  const all = new Map<string, number>()
  amounts.forEach((takes, place) => {
    for (const [fabric, amount] of takes) all.set(fabric, (all.get(fabric) ?? 0) + amount * (times[place] ?? 0))
  })
  return all
}

/** In which order sizes are made so that their ratio holds as well as it can at any time: 3 to 2 is S M S M S. */
function turnsOf(rates: number[]) {
  const total = rates.reduce((sum, rate) => sum + rate, 0)
  const made = rates.map(() => 0)
  return Array.from({length: total}, (_, turn) => {
    const behind = rates.map((rate, size) => rate * (turn + 1) - (made[size] ?? 0) * total)
    const next = behind.indexOf(Math.max(...behind))
    made[next] = (made[next] ?? 0) + 1
    return next
  })
}

/**
 * How many of each colour and size can be made of the fabric at hand. The scarcest fabric decides. Colours that share one
 * get equally many, as long as each has enough of its others. `short` says what those lack that get none.
 */
export function piecesFrom(atHand: Map<string, number>, colours: Colour[], rates: number[]) {
  const left = new Map(atHand)
  const made = new Map(colours.map(({id}) => [id, rates.map(() => 0)]))
  const short = new Map<number, string>()
  const leftOf = (fabric: string) => left.get(fabric) ?? 0
  function take({id}: Colour, amounts: Map<string, number>, pieces: number[]) {
    for (const [fabric, amount] of amounts) left.set(fabric, leftOf(fabric) - amount)
    made.set(
      id,
      (made.get(id) ?? []).map((num, size) => num + (pieces[size] ?? 0)),
    )
  }
  const takeOne = (colour: Colour, size: number) => {
    const amounts = colour.takes[size] ?? new Map<string, number>()
    const lacking = [...amounts].find(([fabric, amount]) => leftOf(fabric) < amount)
    if (!lacking)
      take(
        colour,
        amounts,
        rates.map((_, place) => (place === size ? 1 : 0)),
      )
    else if (!made.get(colour.id)?.some(Boolean)) short.set(colour.id, lacking[0])
    return !lacking
  }

  const turns = turnsOf(rates)
  let turn = 0
  let open = colours.filter(({takes}) => takes.some(amounts => amounts.size))
  while (open.length) {
    // As many whole sets of all sizes as there is fabric for, then in turns until one colour has no more.
    const all = added(open.map(({takes}) => added(takes, rates)))
    const sets = Math.min(...[...all].map(([fabric, amount]) => Math.floor(leftOf(fabric) / amount)))
    const pieces = rates.map(rate => rate * sets)
    for (const colour of open) take(colour, added(colour.takes, pieces), pieces)
    const {length} = open
    while (open.length === length) {
      const size = turns[turn++ % turns.length] ?? 0
      open = open.filter(colour => takeOne(colour, size))
    }
  }
  return {made, short}
}

const commonPart = (a: number, b: number): number => (b ? commonPart(b, a % b) : a)

const largestRate = 10_000

/** So many of each size to one of another; as many of all where nothing is said. 60 to 40 is 3 to 2. */
function ratesOf(sent: Sent, sizes: number[]) {
  const typed = new Map(sent.list('sizeRate').map(size => [size.id('sizeId'), size.int('rate')]))
  if ([...typed.values()].some(rate => rate < 0 || rate > largestRate))
    throw new Refusal(`生产比例应为0到${largestRate}的整数`)
  const common = [...typed.values()].reduce(commonPart, 0) || 1
  return sizes.flatMap(size => {
    const rate = typed.size ? (typed.get(size) ?? 0) / common : 1
    return rate ? {size, rate} : []
  })
}

/** Amounts are exact to a ten-thousandth of what a table of usages can say. */
const exactly = 10_000

/** What of a style can be made of the fabric at hand, by colour and size. */
function fromFabric(sent: Sent, books: Books) {
  const style = books.find('style', sent.id('matProductId'))
  const atHand = new Map<string, number>()
  for (const line of sent.list('fabrics')) {
    const key = keyOf({matId: line.id('fabricId'), spec1: line.id('colorId'), spec2: 0})
    atHand.set(key, (atHand.get(key) ?? 0) + toInt(line.text('num') || 0, 4, '面料数量') * exactly)
  }
  const rates = ratesOf(sent, idsIn(style.spec2Ids))
  const usages = usagesFor(sent, books, style)
  const colours = idsIn(style.spec1Ids).map(id => {
    const {lines, loss, grams} = usages(id)
    const takes = rates.map(({size}) => {
      const cells = [{spec1Id: id, spec2Id: size, pieces: exactly}]
      return added(lines.map(line => new Map([[keyOf(line), toInt(needed(line, cells, loss, grams), 4)]])))
    })
    return {id, takes: takes.map(amounts => new Map([...amounts].filter(([, amount]) => amount)))}
  })

  const {made, short} = piecesFrom(
    atHand,
    colours,
    rates.map(({rate}) => rate),
  )
  const names = namesOf(books.db, 'dict', [...idsIn(style.spec1Ids), ...idsIn(style.spec2Ids)])
  const rows = [...made].flatMap(([spec1Id, nums]) =>
    rates.flatMap(({size: spec2Id}, place) =>
      nums[place]
        ? {spec1Id, spec2Id, num: nums[place], qzCaption: {spec1Id: names.get(spec1Id), spec2Id: names.get(spec2Id)}}
        : [],
    ),
  )
  const lacking = [...short].map(([color, fabric]) => `${names.get(color)}缺${nameOfFabric(books, fabric)}`)
  return {rows, total: rows.length, lacking}
}

/** A plan that is added to keeps what it was made with; colours that are new to it take what their style says. */
function usagesFor(sent: Sent, books: Books, style: RecordOf<'style'>) {
  const ofStyle = {
    lines: usagesOf(books, 'fabric', [style.id], 'style').get(style.id) ?? [],
    loss: style.overallAttrition,
    grams: gramsOf(books, style),
  }
  const planId = sent.id('producePlanId')
  if (!planId) return () => ofStyle
  const own = (usagesOf(books, 'fabric', [planId]).get(planId) ?? []).filter(isInUse)
  const ofPlan = {lines: own, loss: null, grams: gramsOfPlan(books, books.find('producePlan', planId))}
  return (color: number) => (own.some(line => !line.productSpec1Id || line.productSpec1Id === color) ? ofPlan : ofStyle)
}

function nameOfFabric(books: Books, key: string) {
  const [matId, color] = key.split('_').map(Number)
  const shade = namesOf(books.db, 'dict', [color ?? 0]).get(color ?? 0)
  return [books.find('fabric', matId ?? 0).name, shade].filter(Boolean).join(' ')
}

const calculation = {right: [productorder.add, shoporder.transformPlan, replenish], run: fromFabric} satisfies SignedIn

export const fromFabricOperations = {
  'qz-fact-erp-mat-product-calcProduceNumByFabricList': calculation,
  'qz-fact-erp-mat-product-calcProduceNumByFabricListWithSizeRate': calculation,
} satisfies Operations
