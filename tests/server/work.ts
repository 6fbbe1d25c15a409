/*
 * Describes bills for cutting, outside work, payment and repair, for tests that make up random
 * sequences of them. A kind generates its content, may move it `near` bills that exist, builds the
 * request for the server, and says through `fits` and `books` what the model expects. `checkWork`
 * then compares the server's reports with sums drawn from the same bills. Quantities are lists
 * that run parallel to `world.cells`, and processes and processors are positions in the lists of
 * `world`, not ids.
 */
import fc from 'fast-check'
import {expect} from 'vitest'
import type {Row} from '../../server/store/db'
import {type Amount, hasProcesses, type Kind, type World} from './bills'
import type {TestFactory} from './factory'
import type {Bill, Sums} from './model'

/**
 * Does nothing at run time. It lets the compiler infer the content's type within one kind, then
 * drops it so that unlike kinds fit into one record.
 */
const kind = <C>(kind: Kind<C>): Kind => kind
/**
 * The ledger counts pieces in ten-thousandths: 3 pieces are 30,000.
 */
const unit = 10_000

/**
 * Four quantities from 0 to 6, of which at least one isn't zero, so no bill is empty.
 */
const nums = fc.array(fc.nat(6), {minLength: 4, maxLength: 4}).filter(nums => nums.some(Boolean))
const few = fc.array(fc.nat(2), {minLength: 4, maxLength: 4}).filter(nums => nums.some(Boolean))
/**
 * Picks one of the existing bills by remainder, however many there are.
 */
const chosen = fc.nat(30)
/**
 * `processReceiveBill` has a 9 as well, which nothing is sent out at, so that work also comes back
 * at a price with no match.
 */
const price = fc.constantFrom(0, 2, 3)
const place = {plan: fc.nat(), process: fc.nat(1), processor: fc.nat(2)}

const cellsOf = ({cells}: World, nums: number[]) => nums.map((num, i) => ({...cells[i], num}))
/**
 * `head` comes last, so what it holds wins over the fields made here.
 */
const headOf = ({plan, process, processor, price}: any, {processes, processors}: World, head: Row) => ({
  producePlanId: plan.id,
  processId: processes[process],
  processVuzavadId: processors[processor],
  price,
  ...head,
})

/** The ledger's key of one cell at a processor. */
const keyOf = (step: string, {plan, process}: any, world: World, i: number, processor = -1, quality = 0) => {
  // Whatever isn't given becomes 0. For 'cut' there is neither process nor processor: position -1
  // finds nobody, and the key ends in holder 0 and quality 0.
  const {spec1Id = 0, spec2Id = 0} = world.cells[i] ?? {}
  const part = world.processes[process] ?? 0
  const holder = world.processors[processor] ?? 0
  // The order is fixed: joined by spaces this is a key of `before`, and the pattern in `areMade`
  // relies on where each field stands.
  return ['progress', step, plan.id, part, spec1Id, spec2Id, holder, quality]
}
const amounts = (step: string, content: any, world: World, processor: number, quality = 0): Amount[] =>
  content.nums.map((num: number, i: number) => [keyOf(step, content, world, i, processor, quality), num * unit])

/** Only what the plan makes, or what once was sent out of it, and only for processes that it has. */
const areMade = (content: any, before: Sums, world: World, steps = 'ordered|sent') =>
  (steps === 'ordered' || hasProcesses(content.plan)) &&
  content.nums.every((num: number, i: number) => {
    const {spec1Id, spec2Id} = world.cells[i] ?? {}
    // Any process and any holder will do. The spaces around the ids matter: without them plan 1
    // would also match plan 12.
    const isMade = ([key, sum]: [string, number]) =>
      sum > 0 && new RegExp(`^progress (${steps}) ${content.plan.id} \\d+ ${spec1Id} ${spec2Id} `).test(key)
    // Asks whether the cell was ever ordered or sent, not how much: 6 pieces pass where 1 was
    // ordered. Cells with 0 need nothing.
    return !num || [...before].some(isMade)
  })

/**
 * With the field 'from' it asks who gave the work away instead of who got it.
 */
const isAt =
  ({plan, process}: any, processor: number) =>
  (bill: Bill, field = 'processor') =>
    bill.content.plan?.id === plan.id && bill.content.process === process && bill.content[field] === processor

/** What he does and gets for it: all else may change. */
const workOf = ({processor, price, nums}: any) => [processor, price, nums].join()

/**
 * Piece by piece, as it happened: whatever left him closes the oldest that he was sent, if there is one of its own price that.
 * Others that are open can take its place.
 */
function isAllotted(bill: Bill, others: Bill[], next?: any): boolean {
  // An edit that leaves processor, price and quantities alone is never held back.
  if (next && workOf(next) === workOf(bill.content)) return false
  const here = isAt(bill.content, bill.content.processor)
  // The bill itself has to be among `others`, since only pieces that carry its id count as closed.
  // A bill handed on is an arrival for the one who got it and a departure for the one who gave it.
  // The departure has no price, so it closes the oldest piece.
  const events = others
    .flatMap(other => {
      const isSent = other.kind === 'processOutBill' || other.kind === 'handedOn'
      const goesOn = other.kind === 'handedOn' && here(other, 'from')
      if (goesOn) return [{...other, isSent: false, price: undefined}]
      const isHere = (isSent || other.kind === 'processReceiveBill') && here(other)
      return isHere ? [{...other, isSent, price: other.content.price}] : []
    })
    .sort((a, b) => a.id - b.id)
  // Each cell is worked through by itself, and one in which the bill is needed is enough.
  return bill.content.nums.some((_: number, cell: number) => {
    const open: {id: number; price: number}[] = []
    // `tooMany` counts pieces that left him while nothing was open. The next ones he is sent make
    // up for them at once.
    let [tooMany, closed] = [0, 0]
    const close = (price?: number) => {
      const own = open.findIndex(piece => piece.price === price)
      // With no piece of that price the index is -1, and the first, the oldest, goes. With 2 and 3
      // open, a return at 3 closes the second, one at 9 the first. From an empty list nothing is
      // taken, and the caller counts one too many.
      const [piece] = open.splice(Math.max(own, 0), 1)
      if (piece?.id === bill.id) closed++
      return piece
    }
    for (const {id, isSent, price, content} of events)
      for (let piece = 0; piece < content.nums[cell]; piece++) {
        if (isSent) {
          open.push({id, price})
          if (tooMany) {
            tooMany--
            close()
          }
        } else if (!close(price)) tooMany++
      }
    // If 2 pieces of this bill are closed and other bills have 1 open, that one can't stand in for
    // both, so the bill is used. With 2 open elsewhere it is free.
    return closed > open.filter(({id}) => id !== bill.id).length
  })
}

/** Some of what somebody was sent. */
const ofSomebody = (holder: 'processor' | 'from') => (content: any, bills: Bill[]) => {
  const outs = bills.filter(({kind, isVoid}) => !isVoid && (kind === 'processOutBill' || kind === 'handedOn'))
  // Without any such bill the remainder is NaN, nothing is found, and the content stays as it was.
  const sent = outs[content.chosen % outs.length]?.content
  if (!sent) return content
  // The content still names its plan by position at this stage, so the bill's plan is turned back
  // into one.
  const plan = bills.filter(({kind}) => kind === 'producePlan').findIndex(({id}) => id === sent.plan.id)
  const some = content.nums.map((num: number, i: number) => Math.min(num, sent.nums[i]))
  // Three times in four no cell exceeds what was sent: 5 wanted of 3 sent become 3. Otherwise, or
  // if nothing would be left, the quantities stay, so more than was sent is tried too.
  const nums = content.chosen % 4 && some.some(Boolean) ? some : content.nums
  return {...content, plan, process: sent.process, [holder]: sent.processor, nums}
}
type Name =
  'cuttingRecord' | 'processOutBill' | 'handedOn' | 'processReceiveBill' | 'factoryPayment' | 'repairOut' | 'repairIn'

/** Defective garments leave a warehouse for somebody, or come back from him as good ones. */
const repair = (bill: string, direction: 1 | -1): Kind =>
  kind({
    content: fc.record({style: fc.nat(1), warehouse: fc.nat(1), processor: fc.nat(1), nums: few, chosen}),
    near(content, bills) {
      // Going out needs stocked garments of quality 2; coming back needs an earlier repair that
      // went out.
      const isThere = ({kind, content, isVoid}: Bill) =>
        !isVoid && (direction > 0 ? kind === 'planStockIn' && content.quality === 2 : kind === 'repairOut')
      const there = bills.filter(isThere)
      // With nothing there the content stands in for the goods. Goods that came in from a plan
      // take their style from it, others bring their own.
      const {plan, ...goods} = there[content.chosen % there.length]?.content ?? content
      const nums = content.nums.map((num: number, i: number) => Math.min(num, goods.nums[i]))
      return {
        ...content,
        ...goods,
        style: plan?.content.style ?? goods.style,
        nums: nums.some(Boolean) ? nums : content.nums,
      }
    },
    save: `${bill}-saveFull`,
    remove: `${bill}-deleteBill`,
    request: ({style, warehouse, processor, nums}, world) => ({
      mainBean: {srcType: 0, repairerId: world.processors[processor], invId: world.garmentWarehouses[warehouse]},
      details: cellsOf(world, nums).map(line => ({...line, matProductId: world.styles[style]})),
    }),
    books: ({style, warehouse, processor, nums}, world) =>
      nums.flatMap((num: number, i: number): Amount[] => {
        const {spec1Id = 0, spec2Id = 0} = world.cells[i] ?? {}
        const key = (holder = 0, quality = 2) => ['stock', world.styles[style] ?? 0, spec1Id, spec2Id, holder, quality]
        // What one side loses the other gains. For 2 pieces going out, the warehouse loses 20,000
        // of quality 2 and the processor gains them. Coming back, he loses them as quality 2 and
        // the warehouse gains them as quality 1.
        return [
          [key(world.garmentWarehouses[warehouse], direction > 0 ? 2 : 1), -direction * num * unit],
          [key(world.processors[processor]), direction * num * unit],
        ]
      }),
  })

/** What of a plan's processes goes out to factories and workers, from one to another, and back. */
export const workKinds: Record<Name, Kind> = {
  cuttingRecord: kind({
    content: fc.record({plan: fc.nat(), nums, bundles: fc.integer({min: 1, max: 3})}),
    on: {plan: 'producePlan'},
    save: 'produce-cropping-record-saveFull',
    remove: 'produce-cropping-record-deleteRecord',
    request: ({plan, nums, bundles}, world) => ({
      mainBean: {relBillId: plan.id},
      preDetails: cellsOf(world, nums).map(line => ({...line, packageCount: bundles})),
    }),
    // Cutting names no process, so with 'ordered' alone the check for processes is skipped, and
    // having been sent out doesn't count.
    fits: (content, before, world) => areMade(content, before, world, 'ordered'),
    // A quantity is per bundle: 4 pieces in 3 bundles are 12, booked as 120,000.
    books: ({plan, nums, bundles}, world) =>
      nums.map((num: number, i: number) => [keyOf('cut', {plan}, world, i), num * bundles * unit]),
  }),

  processOutBill: kind({
    content: fc.record({...place, nums, price}),
    on: {plan: 'producePlan'},
    save: 'process-out-bill-saveFull',
    isEditable: true,
    keeps: ['process'],
    remove: 'process-out-bill-deleteBill',
    request: (content, world, head) => ({
      mainBean: headOf(content, world, head),
      details: cellsOf(world, content.nums),
    }),
    fits: (content, before, world) => areMade(content, before, world),
    isUsed: isAllotted,
    books: (content, world) => amounts('sent', content, world, content.processor),
  }),

  handedOn: kind({
    content: fc.record({...place, from: fc.nat(2), nums, price, chosen}),
    near: ofSomebody('from'),
    on: {plan: 'producePlan'},
    table: 'processOutBill',
    save: 'process-out-bill-transmit',
    edit: 'process-out-bill-saveFull',
    isEditable: true,
    keeps: ['process', 'from'],
    remove: 'process-out-bill-deleteBill',
    request: (content, world, head) => {
      const mainBean = headOf(content, world, head)
      const details = cellsOf(world, content.nums)
      // A new one goes to `transmit`, which takes the header's fields at the top level and the
      // giver beside them. An edit goes to the ordinary save, whose request has no giver; `keeps`
      // names `from` for that reason.
      return head.id
        ? {mainBean, details}
        : {...mainBean, fromProcessVuzavadId: world.processors[content.from], details}
    },
    /** No more than he still had. */
    fits: (content, before, world, old) =>
      content.from !== content.processor &&
      areMade(content, before, world) &&
      content.nums.every((num: number, i: number) => {
        const sum = (step: string, quality = 0) =>
          before.get(keyOf(step, content, world, i, content.from, quality).join(' ')) ?? 0
        // An edit needs cover only for what it adds: from 4 to 6 that is 2 pieces.
        const more = (num - (old?.content.nums[i] ?? 0)) * unit
        // 'sent' is never lowered in the ledger, so what left him is taken off here, in each
        // quality. With 6 sent, 2 received and 1 handed on he holds 3.
        const held = sum('sent') - sum('received', 1) - sum('received', 2) - sum('received', 3) - sum('handedOn')
        // Adding nothing passes by itself, because what he holds can be below zero:
        // `processReceiveBill` sets no upper limit.
        return more <= 0 || more <= held
      }),
    isUsed: isAllotted,
    // The giver gets an entry of his own under 'handedOn' instead of a deduction from his 'sent'.
    books: (content, world) => [
      ...amounts('sent', content, world, content.processor),
      ...amounts('handedOn', content, world, content.from),
    ],
  }),

  processReceiveBill: kind({
    content: fc.record({
      ...place,
      nums,
      quality: fc.constantFrom(1, 1, 1, 2, 3),
      price: fc.constantFrom(0, 2, 3, 9),
      chosen,
    }),
    near: ofSomebody('processor'),
    on: {plan: 'producePlan'},
    save: 'process-receive-bill-saveFull',
    isEditable: true,
    keeps: ['process', 'processor'],
    remove: 'process-receive-bill-deleteBill',
    request: (content, world, head) => ({
      mainBean: headOf(content, world, head),
      details: cellsOf(world, content.nums).map(line => ({...line, qualityFlag: content.quality})),
    }),
    /** Only from somebody to whom it was sent. */
    fits: (content, before, world, old) => {
      // One cell that he was sent is enough, whatever the quantities, so more may come back than
      // went out. A bill that exists already passes without this.
      const sent = content.nums.map((_: number, i: number) => keyOf('sent', content, world, i, content.processor))
      return (
        areMade(content, before, world) && (!!old || sent.some((key: string[]) => (before.get(key.join(' ')) ?? 0) > 0))
      )
    },
    books: (content, world, id) => {
      const {processor, nums, quality, price} = content
      // Only pieces of quality 1 are paid for: 5 at a price of 3 are booked as 1,500.
      const pieces = quality === 1 ? nums.reduce((sum: number, num: number) => sum + num, 0) : 0
      const received = amounts('received', content, world, processor, quality)
      // A worker gets wages.
      if (processor === 2) return received
      // The bill's id is part of the key, so that `factoryPayment` can book what was paid against
      // the same bill.
      return [...received, [['money', 'traded', world.processors[processor] ?? 0, id], pieces * price * 100]]
    },
  }),

  factoryPayment: kind({
    content: fc.record({bill: fc.nat(), yuan: fc.integer({min: 1, max: 9})}),
    /** Mostly one on which something is owed. */
    near(content, bills) {
      const received = bills.filter(({kind}) => kind === 'processReceiveBill')
      const isOwed = ({isVoid, content}: Bill) =>
        !isVoid && content.processor < 2 && content.quality === 1 && content.price > 0
      // Positions are counted among all receipts, void ones included, and not among those owed. If
      // nothing is owed, the number drawn stays.
      const owed = received.flatMap((bill, i) => (isOwed(bill) ? i : []))
      return {...content, bill: owed[content.bill % owed.length] ?? content.bill}
    },
    on: {bill: 'processReceiveBill'},
    table: 'providerPayBill',
    save: 'fin-provider-pay-bill-saveFull',
    remove: 'fin-provider-pay-bill-deleteBill',
    request: ({bill, yuan}, {processors, accounts}) => ({
      mainBean: {traderId: processors[bill.content.processor], acctId: accounts[0]},
      details: [{relBillId: bill.id, relBillVer: bill.ver, payMoney: yuan}],
    }),
    // Processor 2 is the worker, for whose receipts no debt is booked.
    fits: ({bill}) => bill.content.processor < 2,
    // Sent in yuan but booked in hundredths: 4 yuan are 400 paid to the processor and 400 less in
    // cash.
    books: ({bill, yuan}, {processors, accounts}) => [
      [['money', 'paid', processors[bill.content.processor] ?? 0, bill.id], yuan * 100],
      [['money', 'cash', accounts[0] ?? 0, 0], -yuan * 100],
    ],
  }),

  repairOut: repair('defectiveRepairBill', 1),
  repairIn: repair('defectiveRepairReceiveBill', -1),
}

/** What the app shows of each process at each processor: what he was sent has come back, or is still with him. */
export function checkWork({answer, ask, sessionId}: TestFactory, bills: Bill[], world: World) {
  // Bills without a plan, such as payments and repairs, have no part in these reports.
  const valid = bills.filter(bill => !bill.isVoid && bill.content.plan)
  for (const plan of new Set(valid.map(bill => bill.content.plan.id as number)))
    world.processes.forEach((processId, process) => {
      const {rows} = answer({
        apiKey: 'qz-fact-report-trade-vuzavadOutReceiveByProducePlan',
        ...{sessionId, producePlanId: plan, processId},
      }).data
      const shown = Object.fromEntries(
        rows.map((row: Row) => [row.processingVuzavadId, [row.outSum, row.receiveSum, row.diffNum]]),
      )
      const expected = world.processors.flatMap((id, processor) => {
        const at = (field: string, ...kinds: string[]) =>
          valid.filter(bill => kinds.includes(bill.kind) && isAt({plan: {id: plan}, process}, processor)(bill, field))
        const pieces = (bills: Bill[], cell: number): number =>
          bills.reduce((sum, {content}) => sum + content.nums[cell], 0)
        const byCell = world.cells.map((_, cell) => {
          // Here a hand-over does lower the giver's sum, unlike in the ledger: 6 sent and 2 handed
          // on show as 4.
          const sent =
            pieces(at('processor', 'processOutBill', 'handedOn'), cell) - pieces(at('from', 'handedOn'), cell)
          const received = pieces(at('processor', 'processReceiveBill'), cell)
          // Cut off at zero per cell, before adding up, so a surplus in one cell doesn't hide what
          // is open in another. With 2 sent and 5 back in one, 4 sent and 1 back in the next, the
          // sums are 6, 6 and 3.
          return [sent, received, Math.max(sent - received, 0)]
        })
        const sums = [0, 1, 2].map(i => byCell.reduce((sum, nums) => sum + (nums[i] ?? 0), 0))
        // A processor with nothing to show is expected to be missing from the report, not listed
        // with zeros.
        return sums.some(Boolean) ? [[id, sums]] : []
      })
      // Plan and process stand on both sides so that a failure tells which report was wrong.
      expect([plan, processId, shown]).toEqual([plan, processId, Object.fromEntries(expected)])
    })
  // What is open on his bills is what he still has.
  const open = new Map<string, number>()
  for (const {id, content} of valid.filter(({kind}) => /^(processOutBill|handedOn)$/.test(kind))) {
    const left = ask('process-out-bill-getFull', {id}).details.reduce((sum: number, line: Row) => sum + line.diffNum, 0)
    const place = [content.plan.id, world.processes[content.process], world.processors[content.processor]].join()
    // Several bills may share plan, process and processor; what is open on them is added up, since
    // a receipt is prepared for the place and not for one bill.
    open.set(place, (open.get(place) ?? 0) + left)
  }
  for (const [place, left] of open) {
    const [producePlanId, processId, processingVuzavadId] = place.split(',')
    const {details} = ask('outReceive-prepareForReceive', {producePlanId, processId, processingVuzavadId})
    expect([place, left]).toEqual([place, details.reduce((sum: number, {num}: Row) => sum + num, 0)])
  }
  for (const {kind, id} of valid.filter(({kind}) => kind === 'processOutBill')) {
    const {mainBean, details} = ask('process-out-bill-getFull', {id})
    // One line with less open than was sent is enough for the bill to be marked as received.
    const isUsed = details.some(({num, diffNum}: Row) => diffNum < num)
    expect([kind, id, mainBean.receiptFlag > 0]).toEqual([kind, id, isUsed])
  }
}
