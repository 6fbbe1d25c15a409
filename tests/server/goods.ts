/*
 * Describes kinds of bills for tests with random content: how to draw one, what to send to the
 * server, and what it must change in the books. A content holds small indices, which request and
 * books each turn into ids through the same world, so the two must read it alike. Where a bill
 * depends on what went before, near bends the drawn content towards earlier bills, and fits looks
 * at the stock before the expected amounts are worked out. Amounts are pairs of a key and a signed
 * number.
 */
import fc from 'fast-check'
import type {Row} from '../../server/store/db'
import type {Amount, Kind, World} from './bills'
import type {Bill} from './model'

/**
 * Gives back what it gets. The call lets TypeScript infer the content from its generator, and then
 * widens the result so that kinds with different contents fit one record.
 */
const kind = <C>(kind: Kind<C>): Kind => kind
/**
 * Stock and progress are counted in ten-thousandths: a num of 3 is booked as 30,000.
 */
const unit = 10_000

const num = fc.integer({min: 1, max: 40})
/**
 * Each is an index, 0 or 1, into a list of the world and not an id.
 */
const cloth = {fabric: fc.nat(1), color: fc.nat(1), warehouse: fc.nat(1)}
/**
 * The last 0 fills the place of the second spec, which cloth does not use; lineOf sends the same
 * 0, so that key and request agree.
 */
const clothOf = ({fabric, color}: any, {fabrics, colors}: World) => [fabrics[fabric] ?? 0, colors[color] ?? 0, 0]

/** Of cloth that was issued, mostly. */
const ofIssued = (content: any, bills: Bill[]) => {
  const issues = bills.filter(({kind, isVoid}) => kind === 'fabricIssue' && !isVoid)
  // With 3 issues a chosen of 7 takes the one at index 1. With none the remainder is NaN, nothing
  // is found, plan is undefined and the content stays as drawn.
  const {plan, ...issued} = issues[content.chosen % issues.length]?.content ?? {}
  if (!plan) return content
  // An issue that was made holds the plan as a bill, but a drawn content holds an index, so the
  // bill is turned back into its place among the plans. The number is capped by the issue's: 30
  // drawn against 12 issued returns 12.
  const plans = bills.filter(({kind}) => kind === 'producePlan')
  return {
    ...content,
    ...issued,
    plan: plans.findIndex(({id}) => id === plan.id),
    num: Math.min(content.num, issued.num),
  }
}

const issue = (type: fc.Arbitrary<number>, operation: string, isReturn = false) =>
  kind({
    content: fc.record({...cloth, plan: fc.nat(), factory: fc.nat(1), type, num, chosen: fc.nat(30)}),
    near: isReturn ? ofIssued : undefined,
    on: {plan: 'producePlan'},
    table: 'materialIssue',
    save: `fabric-taken-bill-${operation}`,
    remove: 'fabric-taken-bill-deleteBill',
    request: (content, world) => {
      const [fabricId, colorId] = clothOf(content, world)
      const {plan, type, warehouse, factory, num} = content
      // A return may have taken over the type of the issue it follows, 0 or 1, so isReturn decides
      // here and not the type.
      const invInoutType = String(isReturn ? 2 : type)
      const mainBean = {
        producePlanId: plan.id,
        srcType: '1',
        invInoutType,
        invId: world.warehouses[warehouse],
        providerId: world.processors[factory],
      }
      return {mainBean, details: [{fabricId, colorId, num: String(num), invInoutType}]}
    },
    books: (content, world) => {
      const {plan, type, warehouse, factory, num} = content
      // The sign turns the whole movement round: a return of 5 gives -50,000, which adds 50,000 to
      // the warehouse and takes as much from the factory. Progress stays positive, as returns are
      // counted under a step of their own.
      const [sku, amount] = [clothOf(content, world), (isReturn ? -num : num) * unit]
      const step = isReturn ? 'returned' : ['issued', 'toppedUp'][type]
      return [
        [['stock', ...sku, world.warehouses[warehouse] ?? 0, 1], -amount],
        [['stock', ...sku, world.processors[factory] ?? 0, 1], amount],
        [['progress', step ?? '', plan.id, ...sku, world.processors[factory] ?? 0, 0], num * unit],
      ]
    },
  })

/**
 * The warehouse can be given apart from the content, which a move needs for its other end.
 */
const stockOf = (content: any, world: World, warehouse = content.warehouse) => [
  'stock',
  ...clothOf(content, world),
  world.warehouses[warehouse] ?? 0,
  1,
]
const lineOf = (content: any, world: World, more: Row) => {
  const [matId, spec1Id] = clothOf(content, world)
  return {matId, spec1Id, spec2Id: 0, ...more}
}

type Name = 'fabricIssue' | 'fabricReturn' | 'trimIssue' | 'invMove' | 'invAdjust' | 'invInOut' | 'garmentPurBill'

/** Goods that go from one place to another, out and in without a supplier or client. */
export const goodsKinds: Record<Name, Kind> = {
  fabricIssue: issue(fc.nat(1), 'saveFull'),
  fabricReturn: issue(fc.constant(2), 'refund-saveFull', true),

  /** For no plan and nobody in particular. */
  trimIssue: kind({
    content: fc.record({nums: fc.tuple(fc.nat(9), fc.integer({min: 1, max: 9}))}),
    table: 'materialIssue',
    save: 'accessories-taken-bill-saveFull',
    remove: 'accessories-taken-bill-deleteBill',
    // The numbers pair with the trims by their place. The first may be 0 but the second is at
    // least 1, so the bill is not empty.
    request: ({nums}, {trims, trimWarehouse}) => ({
      mainBean: {invId: trimWarehouse},
      details: trims.map((trim, i) => ({...trim, num: nums[i]})),
    }),
    // The trims only leave the warehouse; as no factory is named, no second amount takes them up.
    books: ({nums}, {trims, trimWarehouse}) =>
      trims.map(
        ({accessoriesId, spec1Id, spec2Id}: Row, i): Amount => [
          ['stock', accessoriesId, spec1Id, spec2Id, trimWarehouse, 1],
          -nums[i] * unit,
        ],
      ),
  }),

  invMove: kind({
    content: fc.record({...cloth, num}),
    save: 'inv-move-out-saveFull',
    remove: 'inv-move-out-delete',
    // One minus the index is the other of the two warehouses, so a move cannot end where it began.
    request: (content, world) => ({
      mainBean: {
        matType: 1,
        moveType: 1,
        fromInvId: world.warehouses[content.warehouse],
        targetInvId: world.warehouses[1 - content.warehouse],
      },
      details: [lineOf(content, world, {num: content.num})],
    }),
    books: (content, world) => [
      [stockOf(content, world), -content.num * unit],
      [stockOf(content, world, 1 - content.warehouse), content.num * unit],
    ],
  }),

  invAdjust: kind({
    content: fc.record({...cloth, found: fc.nat(60)}),
    save: 'inv-adjust-saveFull',
    remove: 'inv-adjust-deleteBill',
    // Sends the number counted, not the difference; the server has to work that out from its
    // stock.
    request: (content, world) => ({
      mainBean: {matType: 1, invId: world.warehouses[content.warehouse]},
      details: [lineOf(content, world, {expectInvNum: content.found})],
    }),
    /** It books the difference to what was there. */
    fits: (content, before, world) => {
      // With 12 found and 50,000 in stock, 120,000 - 50,000 leaves 70,000 to book. A key that has
      // no stock yet counts as 0.
      content.more = content.found * unit - (before.get(stockOf(content, world).join(' ')) ?? 0)
      return true
    },
    // Reads what fits left in the content, so fits must have run on the same content before.
    books: (content, world) => [[stockOf(content, world), content.more]],
  }),

  invInOut: kind({
    content: fc.record({...cloth, isOut: fc.boolean(), num}),
    save: 'inv-in-out-adjust-saveFull',
    remove: 'inv-in-out-adjust-deleteBill',
    request: (content, world) => ({
      mainBean: {
        matType: 1,
        inOutType: content.isOut ? 2 : 1,
        invId: world.warehouses[content.warehouse],
      },
      details: [lineOf(content, world, {num: content.num})],
    }),
    books: (content, world) => [[stockOf(content, world), (content.isOut ? -content.num : content.num) * unit]],
  }),

  garmentPurBill: kind({
    content: fc.record({style: fc.nat(1), cell: fc.nat(3), warehouse: fc.nat(1), num, price: fc.nat(99)}),
    save: 'mat-product-pur-bill-saveFull',
    isEditable: true,
    remove: 'mat-product-pur-bill-deleteBill',
    // The head comes last, so what it holds wins over the fields before it.
    request: ({style, cell, warehouse, num, price}, world, head) => ({
      mainBean: {providerId: world.providers[0], invId: world.garmentWarehouses[warehouse], ...head},
      details: [{productId: world.styles[style], ...world.cells[cell], num, price}],
    }),
    // For 3 pieces at a price of 5 the stock grows by 30,000 and the money by 1,500. The key of
    // the money holds the bill's id, so two bills of one supplier are not added up.
    books: ({style, cell, warehouse, num, price}, {styles, cells, providers, garmentWarehouses}, id) => {
      const {spec1Id = 0, spec2Id = 0} = cells[cell] ?? {}
      return [
        [['stock', styles[style], spec1Id, spec2Id, garmentWarehouses[warehouse] ?? 0, 1], num * unit],
        [['money', 'traded', providers[0] ?? 0, id], num * price * 100],
      ]
    },
  }),
}
