import {permissionMap} from '@/core/permissionMap'
import {keyOf, usagesOf} from '../../figures/planMaterials'
import {gramsOf, needed} from '../../figures/usage'
import type {Operations, SignedIn} from '../../request/operation'
import type {Books} from '../../store/books'
import {namesOf} from '../../store/captions'
import {idsIn} from '../../store/fields'
import {toInt} from '../../store/num'
import {Refusal} from '../../store/refusal'
import type {Sent} from '../../store/sent'

const {productorder, shoporder} = permissionMap.workbench.order
const {replenish} = permissionMap.homePage.produce

/** What one set of garments of a colour takes of each fabric, in ten-thousandths: so many of each size. */
type Colour = {id: number; takes: Map<string, number>}

/**
 * How many sets of each colour can be made of the fabric at hand. The scarcest fabric decides. Colours that share one
 * get equally many, as long as each has enough of its others.
 */
export function setsFrom(atHand: Map<string, number>, colours: Colour[]): Map<number, number> {
  const left = new Map(atHand)
  const sets = new Map(colours.map(({id}) => [id, 0]))
  const take = ({id, takes}: Colour, count: number) => {
    sets.set(id, (sets.get(id) ?? 0) + count)
    for (const [fabric, amount] of takes) left.set(fabric, (left.get(fabric) ?? 0) - amount * count)
  }
  const enoughFor = (some: Colour[]) => {
    const all = new Map<string, number>()
    for (const {takes} of some) for (const [fabric, amount] of takes) all.set(fabric, (all.get(fabric) ?? 0) + amount)
    return Math.min(...[...all].map(([fabric, amount]) => Math.floor((left.get(fabric) ?? 0) / amount)))
  }
  let open = colours.filter(({takes}) => takes.size)
  while (open.length) {
    const count = enoughFor(open)
    for (const colour of open) take(colour, count)
    // Not enough for one more of all: what is left goes to the first for whom it will do.
    for (const colour of open) if (enoughFor([colour])) take(colour, 1)
    open = open.filter(colour => enoughFor([colour]))
  }
  return sets
}

const commonPart = (a: number, b: number): number => (b ? commonPart(b, a % b) : a)

/**
 * So many of each size to one of another; as many of all where nothing is said. 60 to 40 is 3 to 2: otherwise nothing
 * could be made of fabric for 90.
 */
function ratesOf(sent: Sent, sizes: number[]) {
  const typed = new Map(sent.list('sizeRate').map(size => [size.id('sizeId'), size.int('rate')]))
  if ([...typed.values()].some(rate => rate < 0)) throw new Refusal('生产比例不能小于0')
  const common = [...typed.values()].reduce(commonPart, 0) || 1
  return sizes.flatMap(size => {
    const rate = typed.size ? (typed.get(size) ?? 0) / common : 1
    return rate ? {size, rate} : []
  })
}

/** What of a style can be made of the fabric at hand, by colour and size. */
function fromFabric(sent: Sent, books: Books) {
  const style = books.find('style', sent.id('matProductId'))
  const atHand = new Map<string, number>()
  for (const line of sent.list('fabrics')) {
    const key = keyOf({matId: line.id('fabricId'), spec1: line.id('colorId'), spec2: 0})
    atHand.set(key, (atHand.get(key) ?? 0) + toInt(line.text('num') || 0, 4, '面料数量'))
  }
  const rates = ratesOf(sent, idsIn(style.spec2Ids))
  const usages = usagesOf(books, 'fabric', [style.id], 'style').get(style.id) ?? []
  const grams = gramsOf(books, style)
  const colours = idsIn(style.spec1Ids).map(id => {
    const cells = rates.map(({size, rate}) => ({spec1Id: id, spec2Id: size, pieces: rate}))
    const takes = new Map<string, number>()
    for (const line of usages) {
      const amount = toInt(needed(line, cells, style.overallAttrition, grams), 4)
      if (amount) takes.set(keyOf(line), (takes.get(keyOf(line)) ?? 0) + amount)
    }
    return {id, takes}
  })

  const names = namesOf(books.db, 'dict', [...idsIn(style.spec1Ids), ...idsIn(style.spec2Ids)])
  const rows = [...setsFrom(atHand, colours)].flatMap(([spec1Id, sets]) =>
    rates.flatMap(({size: spec2Id, rate}) =>
      sets
        ? {spec1Id, spec2Id, num: sets * rate, qzCaption: {spec1Id: names.get(spec1Id), spec2Id: names.get(spec2Id)}}
        : [],
    ),
  )
  return {rows, total: rows.length}
}

const calculation: SignedIn = {right: [productorder.add, shoporder.transformPlan, replenish], run: fromFabric}

export const fromFabricOperations = {
  'qz-fact-erp-mat-product-calcProduceNumByFabricList': calculation,
  'qz-fact-erp-mat-product-calcProduceNumByFabricListWithSizeRate': calculation,
} satisfies Operations
