/*
 * Describes what clients order, get and pay as kinds of bills for random tests: how to make up a
 * content, which request sends it, when it has to be accepted and which amounts it books.
 * Deliveries and receipts hang on an order and read its content, and a delivery needs the line ids
 * that the order picks up after it was saved. Numbers of pieces are kept without a sign; the
 * order's sign turns them into goods going out or coming back. Helpers add up earlier bills to
 * tell whether a delivery can still be taken away.
 */
import fc from 'fast-check'
import type {Row} from '../../server/store/db'
import type {Amount, Kind, World} from './bills'
import type {Bill} from './model'

/**
 * Changes nothing at run time: it lets each entry be checked against its own content type and
 * still fit the common one.
 */
const kind = <C>(kind: Kind<C>): Kind => kind
/**
 * Pieces are booked in ten-thousandths, so 3 pieces are 30,000.
 */
const unit = 10_000

/**
 * One number for each of the four cells of colour and size, of which at least one isn't 0.
 */
const nums = fc.array(fc.nat(6), {minLength: 4, maxLength: 4}).filter(nums => nums.some(Boolean))

/**
 * The key under which deliveries on an order's line are booked. Joined with spaces it finds the
 * earlier amount in before, so the order and number of its parts matter. A cell without a line
 * stands as 0.
 */
const delivered = ({order}: any, cell: number) => [
  'progress',
  'delivered',
  order.id,
  order.content.lineOf[cell] ?? 0,
  0,
  0,
  0,
  0,
]

/** What of a receipt the client has paid ahead. */
export const ahead = fc.oneof(fc.constant(0), fc.integer({min: 1, max: 30}))

export const received = (
  client: number,
  account: number | undefined,
  bill: number,
  yuan: number,
  ahead: number,
): Amount[] => [
  [['money', 'paid', client, bill], (yuan + ahead) * 100],
  [['money', 'paid', client, 0], -ahead * 100],
  [['money', 'cash', account ?? 0, 0], (yuan + ahead) * 100],
]

/** What the client was delivered of a colour and size, less what all his returns name. */
const leftWith = (bills: Bill[], style: number, cell: number) =>
  bills.reduce((sum, {kind, content}) => {
    // Counted are deliveries of orders with sign 1 and, for returns, the orders themselves,
    // whether anything has come back yet or not. Delivered 5 and a return order over 2 gives 3.
    const order = kind === 'salesOrder' ? content : kind === 'salesDeliver' ? content.order.content : undefined
    if (order?.style !== style || (kind === 'salesOrder') !== order.sign < 0) return sum
    return sum + order.sign * content.nums[cell]
  }, 0)

/** What is in stock, and the last bill with which any left. */
const inStock = (bills: Bill[], style: number, cell: number) => {
  const moves = bills.flatMap(({kind, id, content}) => {
    const order = kind === 'salesDeliver' && content.order.content
    if (order) return order.style === style ? {id, num: -order.sign * content.nums[cell]} : []
    return kind === 'garmentPurBill' && content.style === style && content.cell === cell ? {id, num: content.num} : []
  })
  // Only bills that took goods out give their id; with none, last is 0.
  const leaving = moves.filter(({num}) => num < 0).map(({id}) => id)
  return {there: moves.reduce((sum, {num}) => sum + num, 0), last: Math.max(0, ...leaving)}
}

type Name = 'salesOrder' | 'salesDeliver' | 'salesReceipt'

/** What clients order, get and pay. */
export const salesKinds: Record<Name, Kind> = {
  salesOrder: kind({
    /** With a sign of -1 they come back. */
    content: fc.record({
      ...{style: fc.nat(1), nums, price: fc.integer({min: 1, max: 99}), lineOf: fc.constant(undefined)},
      sign: fc.constantFrom(1, 1, 1, -1),
    }),
    save: 'trade-sales-order-saveFull',
    isEditable: true,
    remove: 'trade-sales-order-deleteBill',
    // Mostly one line is changed.
    nearOld(content, {content: {style, nums, sign}}) {
      // A cell takes its fresh number only if that is 0, 3 or 6. From 2, 2, 2, 2 and a fresh 1, 3,
      // 4, 5 comes 2, 3, 2, 2.
      const changed = nums.map((num: number, i: number) => (content.nums[i] % 3 ? num : content.nums[i]))
      return {
        ...content,
        style,
        sign: content.price % 9 ? sign : content.sign,
        // Something must be left of it.
        nums: changed.some(Boolean) ? changed : nums,
      }
    },
    // What was delivered of a line stays with it.
    keeps: ['lineOf'],
    // All four cells are sent, those with 0 too. An order saved before sends its line ids along,
    // so that its lines are changed and not replaced.
    request: ({style, nums, price, lineOf, sign}, {client, styles, cells}, head) => ({
      mainBean: {clientId: client, ...head},
      details: nums.map((num: number, i: number) => ({
        id: lineOf?.[i],
        productId: styles[style],
        ...cells[i],
        num: sign * num,
        price,
      })),
    }),
    fits: ({style, nums, sign}, before, _world, old) =>
      !old ||
      nums.every((num: number, cell: number) => {
        // Carries the order's sign, as deliveries on a return are booked below zero.
        const sent = before.get(delivered({order: old}, cell).join(' ')) ?? 0
        // What was delivered fixes the style and the direction and is the least the line may come
        // to: with 2 delivered, 20,000 are sent, so 2 still fits and 1, being 10,000, doesn't.
        return !sent || (style === old.content.style && sign * sent > 0 && sign * sent <= num * unit)
      }),
    // In cents: 1 and 2 pieces at 5 on a return come to −1 × 3 × 5 × 100 = −1,500.
    books: ({nums, price, sign}, {client}, id) => [
      [['money', 'traded', client, id], sign * nums.reduce((sum: number, num: number) => sum + num, 0) * price * 100],
    ],
    // The ids are found by colour and size rather than by position, so the order in which the
    // lines are read doesn't matter.
    makes: (order, {books}, {cells}) => {
      const lines = books.lines('salesOrder', 'details', order.id)
      order.content.lineOf = cells.map(
        ({spec1Id, spec2Id}) => lines.find(line => line.spec1Id === spec1Id && line.spec2Id === spec2Id)?.id,
      )
      return []
    },
  }),

  /** Nothing of which more came back than would be left, unless that has gone again with this. */
  salesDeliver: kind({
    // A delivery on a return order is never held back by this check.
    isUsed: ({id, content}, others) =>
      content.order.content.sign > 0 &&
      content.nums.some((num: number, cell: number) => {
        const {style} = content.order.content
        const [left, {there, last}] = [leftWith(others, style, cell), inStock(others, style, cell)]
        // Adds up what returns brought back: deliveries on orders of the style with sign −1, whose
        // own numbers are positive.
        const came = others.reduce((sum, {kind, content}) => {
          const {style: other, sign} = kind === 'salesDeliver' ? content.order.content : {style, sign: 1}
          return other === style && sign < 0 ? sum + content.nums[cell] : sum
        }, 0)
        // With 3 left and 5 on this bill it is in use, unless the stock is smaller than what came
        // back and no bill with a higher id took any out.
        return left >= 0 && left < num && !(there < came && last <= id)
      }),
    content: fc.record({order: fc.nat(), warehouse: fc.nat(1), nums, chosen: fc.nat(30)}),
    // Random deliveries would seldom fit, so this one is aimed: it takes a valid purchase and
    // looks for a valid order of the same style and cell. With 10 bought of cell 2 and 4 ordered,
    // the numbers become 0, 0, 4, 0. Without such a pair the random content stays.
    near: (content, bills) => {
      // Void orders stay in this list and are passed over in the search, so the index found counts
      // them too.
      const orders = bills.filter(({kind}) => kind === 'salesOrder')
      const there = bills.filter(({kind, isVoid}) => kind === 'garmentPurBill' && !isVoid)
      const {style, cell, warehouse, num} = there[content.chosen % there.length]?.content ?? {}
      const order = orders.findIndex(({content, isVoid}) => !isVoid && content.style === style && content.nums[cell])
      if (order < 0) return content
      const most = Math.min(num, orders[order]?.content.nums[cell])
      return {...content, order, warehouse, nums: [0, 1, 2, 3].map(i => (i === cell ? most : 0))}
    },
    on: {order: 'salesOrder'},
    save: 'trade-sales-deliver-saveFull',
    remove: 'trade-sales-deliver-deleteBill',
    request: ({order, warehouse, nums}, {client, garmentWarehouses, lastDeliveryOf}) => {
      const {lineOf, sign} = order.content
      const salesOrderVer = lastDeliveryOf(order.id)
      return {
        mainBean: {clientId: client, invId: garmentWarehouses[warehouse]},
        details: nums.flatMap((num: number, cell: number): Row[] =>
          num ? [{salesOrderDetId: lineOf[cell], salesOrderVer, num: sign * num}] : [],
        ),
      }
    },
    // Of 5 ordered and 3 delivered, 2 more fit, as 30,000 + 20,000 is 50,000; 3 more don't.
    // Returns are booked below zero, hence the absolute value. Cells with 0 fit in any case.
    fits: (content, before) =>
      content.nums.every((num: number, cell: number) => {
        const sent = Math.abs(before.get(delivered(content, cell).join(' ')) ?? 0)
        return !num || sent + num * unit <= content.order.content.nums[cell] * unit
      }),
    // Each cell books twice with opposite signs: 3 pieces delivered take 30,000 from the warehouse
    // and add 30,000 to the order's line; on a return it is the other way round.
    books: (content, {styles, cells, garmentWarehouses}: World) =>
      content.nums.flatMap((num: number, cell: number): Amount[] => {
        const {spec1Id = 0, spec2Id = 0} = cells[cell] ?? {}
        const {sign} = content.order.content
        const style = styles[content.order.content.style]
        return [
          [['stock', style, spec1Id, spec2Id, garmentWarehouses[content.warehouse] ?? 0, 1], -sign * num * unit],
          [delivered(content, cell), sign * num * unit],
        ]
      }),
  }),

  salesReceipt: kind({
    content: fc.record({order: fc.nat(), yuan: fc.integer({min: 1, max: 99}), ahead}),
    on: {order: 'salesOrder'},
    table: 'clientPayBill',
    save: 'fin-client-pay-bill-save-by-salesOrder',
    remove: 'fin-client-pay-bill-deleteBill',
    request: ({order, yuan, ahead}, {accounts}) => ({
      ...{orderType: 8100, orderId: order.id, payMoney: yuan, aheadMoney: ahead, acctId: accounts[0]},
    }),
    // Whoever settles right after ordering knows of no earlier receipt.
    fits: ({order}, before, {client}) => !before.get(['money', 'paid', client, order.id].join(' ')),
    books: ({order, yuan, ahead}, {client, accounts}) => received(client, accounts[0], order.id, yuan, ahead),
  }),
}
