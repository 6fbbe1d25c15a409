/*
 * Drives the round of work given to outside processors through the server's named operations:
 * sending bills, receipts, pieces handed on, stock-in, repairs and signing. Most tests call begin,
 * which saves a plan and returns helpers bound to it, then act through send and receive and read
 * the outcome back from lists, reports or the stored rows. The steps build on one another, because
 * receipts are allotted to the bills already there and stock-in is measured against what has come
 * back. Amounts in the expectations follow from the small numbers sent and received, so changing
 * one input usually moves several later results.
 */
import sharp from 'sharp'
import {expect, onTestFinished, test} from 'vitest'
import {publishBill} from '../../server/docs/bills'
import {allotAnew} from '../../server/ledger/allotment'
import {startServer} from '../../server/main'
import {operations} from '../../server/ops'
import {startSession} from '../../server/people/sessions'
import {createApi} from '../../server/request/api'
import {type Row, sql} from '../../server/store/db'
import {carryHandOnsOver} from '../../server/store/olderFactories'
import {today} from '../../server/time'
import {worldOf} from './bills'
import {asOwner, type TestFactory, testFactory} from './factory'
import {flowPlan} from './flowPlan'

/** A plan of 10 pieces in each of four cells, two processes, two factories and a worker. */
function begin(factory: TestFactory) {
  const {ask, answer, sessionId} = factory
  const world = worldOf(factory)
  // Each of the four cells is ordered with 10 pieces, the figure from which the open and surplus
  // numbers in the tests are counted.
  const producePlanId: number = ask('produce-plan-saveFull', {
    jsonParam: {
      producePlan: {productId: world.styles[0], plannedDeliveryDate: today()},
      products: world.cells.map(cell => ({...cell, num: 10})),
    },
  }).id
  // The order of processes matters: cutting comes before sewing, and sewing as the last one
  // decides what may come into stock.
  const [cutting = 0, sewing = 0] = world.processes
  const [factoryId = 0, other = 0, worker = 0] = world.processors
  // The answer also carries a seen value, which a test can hand to send in order to act like a
  // form that was opened earlier.
  const prepare = (processId: number): Row =>
    ask('process-receive-bill-detail-getShouldOutNumForProcess', {producePlanId, processId})
  // One number per cell, in the order of processSummary: the pieces that can still be sent out for
  // this process.
  const open = (processId: number) => prepare(processId).processSummary.map((cell: Row) => cell.num)
  /** As the app sends it: cells by the plan's own rows, empty ones left out. */
  const send = (processId: number, nums: Record<number, number[]>, more: Row = {}): number[] => {
    // The rows are read afresh because the numbers in nums are matched to them by position. A
    // position without a row would send an undefined producePlanProductId.
    const rows: Row[] = prepare(processId).processSummary
    // Integer-like keys of an object are enumerated in ascending order, so the processors are sent
    // by rising id, whatever order the caller wrote them in. The ids also arrive as strings.
    const details = Object.entries(nums).map(([processVuzavadId, nums]) => ({
      processVuzavadId,
      processorTypeId: 3,
      details: nums.flatMap((num, i) =>
        num ? [{producePlanProductId: rows[i]?.producePlanProductId, num: String(num), price: '2.5'}] : [],
      ),
    }))
    // The overrides come last, so a test can replace the price, the day or even the plan. The
    // price of the single lines stays 2.5, whatever the head says.
    const mainBean = {producePlanId, processId, price: '2.5', deliveryDate: today(5), ...more}
    return ask('process-out-bill-batchSave', {jsonParam: {mainBean, details}}).rows
  }
  // What a processor is still to bring back, with the price proposed for it. Its seen value can be
  // passed to receive.
  const awaited = (processId: number, processingVuzavadId: number): Row =>
    ask('outReceive-prepareForReceive', {producePlanId, processId, processingVuzavadId, wrapper: true})
  const receive = (processId: number, processVuzavadId: number, nums: number[][], more: Row = {}): number => {
    // The outer index gives the quality and the inner one the cell. For example [[5], [2]] makes
    // two lines for the first cell, 5 pieces with qualityFlag 1 and 2 with qualityFlag 2, and
    // zeros are dropped without shifting the cells after them.
    const details = nums.flatMap((nums, quality) =>
      nums.flatMap((num, i) => (num ? [{...world.cells[i], num, qualityFlag: quality + 1}] : [])),
    )
    const mainBean = {producePlanId, processId, processVuzavadId, price: '2.5', ...more}
    return ask('process-receive-bill-saveFull', {jsonParam: {mainBean, details}}).id
  }
  // Goes through answer and hands back its data without looking at the message, so a refused
  // report shows up as a failing expectation rather than as an error thrown here.
  const report = (apiKey: string, fields: Row = {}): Row =>
    answer({apiKey: `qz-fact-report-trade-${apiKey}`, sessionId, producePlanId, ...fields}).data
  return {
    ...world,
    producePlanId,
    cutting,
    sewing,
    factoryId,
    other,
    worker,
    open,
    send,
    awaited,
    receive,
    prepare,
    report,
  }
}

test('what was sent out comes back, and is allotted to the oldest bill', () => {
  const factory = testFactory()
  const {ask} = factory
  const {sewing, cutting, factoryId, other, open, send, awaited, receive} = begin(factory)
  // Two processors in one call give two bills. The first cell is now used up, 6 + 4 of 10, and the
  // third has 6 left.
  const [first = 0, second = 0] = send(sewing, {[factoryId]: [6, 0, 4, 0], [other]: [4]})
  // Two more of the first cell go out although 12 then exceed the 10 planned. The open number
  // stops at 0 and doesn't become -2.
  const [third = 0] = send(sewing, {[factoryId]: [2]})
  expect(open(sewing)).toEqual([0, 10, 6, 10])
  // Both bills of the factory are added up per cell: 6 + 2 = 8 of the first and 4 of the third.
  expect(awaited(sewing, factoryId).details.map(({num, price}: Row) => [num, price])).toEqual([
    [8, 2.5],
    [4, 2.5],
  ])

  // Seven pieces of one cell come back, flawed ones included. Six fill the first bill and the
  // seventh goes to the third one, since the second belongs to another factory.
  const bill = receive(sewing, factoryId, [[5], [2]])
  const linesOf = (id: number) =>
    ask('process-out-bill-getFull', {id}).details.map(({num, receiptNum, diffNum}: Row) => [num, receiptNum, diffNum])
  expect([linesOf(first), linesOf(third), linesOf(second)]).toEqual([
    [
      [6, 6, 0],
      [4, 0, 4],
    ],
    [[2, 1, 1]],
    [[4, 0, 4]],
  ])
  const states = () =>
    ask('process-out-bill-list', {wrapper: true, orderBy: 'id'}).rows.map((bill: Row) => [
      bill.qzCaption.receiptFlag,
      bill.editable,
    ])
  expect(states()).toEqual([
    ['部分接收', 1],
    ['未接收', 1],
    ['部分接收', 1],
  ])
  // Among the three bills only the second has nothing back, and none is complete, so flags 0 and 2
  // together find one.
  expect(ask('process-out-bill-list', {receiptFlags: '0,2'}).total).toBe(1)
  // The receipt is found through the third bill as well, though just one of its seven pieces was
  // allotted there.
  expect(ask('process-receive-bill-list', {outBillId: third, receiptFlags: '0,1'}).total).toBe(1)

  // Who must go first is told by name.
  const {billNo} = ask('process-receive-bill-getFull', {id: bill}).mainBean
  expect(() => ask('process-out-bill-deleteBill', {id: first})).toThrow(`请先作废委外接收单${billNo}`)
  // The order is forced: the receipt goes first, and only then does the bill that it had filled
  // let itself be deleted. The deleted bill stays in the list but is no longer editable.
  ask('process-receive-bill-deleteBill', {id: bill})
  ask('process-out-bill-deleteBill', {id: first})
  expect(states()).toEqual([
    ['未接收', 0],
    ['未接收', 1],
    ['未接收', 1],
  ])
  // Two were cut by whoever sews them: of the ten eight are left, less the flawed one. What has skipped a process is there all the same.
  send(cutting, {[other]: [4, 4]})
  // The second cell shows the limit most plainly: 4 came back good from cutting and none is at
  // sewing, so 4 are open instead of 10. The last two cells, which cutting hasn't touched, keep
  // their 10.
  receive(cutting, other, [[3, 4], [1]])
  expect(open(sewing)).toEqual([3, 4, 10, 10])
})

test.each(['void', 'another factory’s'])(
  'a bill that was entered twice can be made %s once its pieces are back, and the other then has them',
  how => {
    const plan = flowPlan(['裁剪', '车缝'], 40)
    plan.cut([20])
    // Both bills go to the same factory, and the one entered twice is the older, so the 10 pieces
    // that come back are first allotted to it.
    const [twice, right] = [plan.send('车缝', 10), plan.send('车缝', 12)]
    plan.back('车缝', [10])
    const {books, ask} = plan.factory
    // The version read here goes along with the save below, which changes the head alone and sends
    // no details.
    const {ver} = books.find('processOutBill', twice)
    const [, processVuzavadId] = plan.factories
    // Flag -1 makes the bill void. Either way the bill no longer belongs to this factory's open
    // work, and its 10 pieces have to find another bill.
    if (how === 'void') books.setFlag('processOutBill', twice, -1)
    else books.save('processOutBill', {mainBean: {id: twice, ver, processVuzavadId}}, {keepsAll: true})
    expect(ask('process-out-bill-getFull', {id: right}).details).toMatchObject([{num: 12, receiptNum: 10}])
    // Now that the 10 pieces rest on the remaining bill, that one is held by the receipt just as
    // the first would have been.
    expect(() => books.setFlag('processOutBill', right, -1)).toThrow('请先作废委外接收单')
  },
)

test('bills are closed once all pieces are back, whatever came back too early, too much or was handed on', () => {
  const factory = testFactory()
  const {ask} = factory
  const {sewing, factoryId, other, producePlanId, cells, send, receive} = begin(factory)
  // Raw flags here: 0 for nothing back, 1 for a part, 2 for closed.
  const states = () => ask('process-out-bill-list', {orderBy: 'id'}).rows.map((bill: Row) => bill.receiptFlag)
  send(sewing, {[factoryId]: [5]})
  // Three more come back than were sent. The surplus isn't lost: it waits for the next bill of the
  // same factory.
  const receipt = receive(sewing, factoryId, [[8]])
  send(sewing, {[factoryId]: [4]})
  // The new bill over 4 takes up the waiting 3 at once, so it starts as partly received.
  expect(states()).toEqual([2, 1])
  const handOn = {producePlanId, processId: sewing, fromProcessVuzavadId: factoryId, processVuzavadId: other}
  // The one piece still due is handed on. With 3 back and 1 passed on, the second bill has nothing
  // left to wait for, and the taker gets an open bill of his own.
  ask('process-out-bill-transmit', {jsonParam: {...handOn, details: [{...cells[0], num: 1}]}})
  expect(states()).toEqual([2, 2, 0])
  // Somebody has counted again: one less.
  const {mainBean, details} = ask('process-receive-bill-getFull', {id: receipt})
  // With 7 instead of 8 the first bill still gets its 5, the second just 2. With the 1 handed on
  // that makes 3 of 4, so it opens again.
  ask('process-receive-bill-saveFull', {jsonParam: {mainBean, details: [{...details[0], num: 7}]}})
  expect(states()).toEqual([2, 1, 0])
})

test('pieces that go back to be mended are kept apart from new ones, and paid at their own price', () => {
  const factory = testFactory()
  const {ask, db} = factory
  const {sewing, factoryId, styles, awaited, send, receive} = begin(factory)
  // Quantities are stored in ten-thousandths, hence the division. Each bill here has one line, so
  // the join gives one row per bill.
  const states = () =>
    db
      .all(sql`select receiptFlag, receiptNum / 10000 back from processOutBill bill
    join processOutBill_details on billId = bill.id order by bill.id`)
      .map(({receiptFlag, back}) => [receiptFlag, back])
  send(sewing, {[factoryId]: [5]}, {price: '6'})
  // Three good and two flawed close the first bill, since both kinds count as back.
  receive(sewing, factoryId, [[3], [2]], {price: '6'})
  const [more = 0] = send(sewing, {[factoryId]: [5]}, {price: '6'})
  send(sewing, {[factoryId]: [2]}, {price: '1.5'})
  const asked = {matProductId: styles[0], processId: sewing, processingVuzavadId: factoryId}
  // The latest bill is the one at 1.50, yet the price proposed for new work remains 6.
  expect(ask('process-out-bill-getProcessLastOutPrice', asked).val).toBe(6)
  // These two match the third bill by price and close it, though the second is older and still
  // open. By age alone they would have gone to the second.
  receive(sewing, factoryId, [[2]], {price: '1.5'})
  const kept = [
    [2, 5],
    [0, 0],
    [2, 2],
  ]
  expect(states()).toEqual(kept)
  expect(awaited(sewing, factoryId).details[0]).toMatchObject({num: 5, price: 6, prices: [{price: 6, num: 5}]})
  // An older folder gets the same.
  db.run(sql`update processOutBill set receiptFlag = 1 where id = ${more}`)
  // Puts two pieces, stored as 20000, on the bill at 6, as if age alone had decided. The new
  // allotment must work from the receipts and not add to what it finds, or this false start would
  // remain.
  db.run(sql`update processOutBill_details set receiptNum = 20000 where billId = ${more}`)
  allotAnew(db)
  expect(states()).toEqual(kept)

  // 3 at 6, 2 at 1.50, 5 at 6. One that came at a price of its own closes the oldest that is open.
  receive(sewing, factoryId, [[4]], {price: '6'})
  // No bill has the price 5.50, so the piece falls back on age: the second bill had 4 of 5 and is
  // now complete.
  receive(sewing, factoryId, [[1]], {price: '5.5'})
  expect(states()[1]).toEqual([2, 5])
  const owed = ask('fin-provider-payable-invoice', {flag: 1}).rows.map(({billMoney}: Row) => billMoney)
  // Only good pieces are owed for: 3 × 6 = 18, 2 × 1.50 = 3, 4 × 6 = 24 and 1 × 5.50. The default
  // sort compares as text, which is why 18 and 24 stand before 3.
  expect(owed.sort()).toEqual([18, 24, 3, 5.5])
})

test('of a bill of which something has come back, day and remark can still be changed, and nothing else', () => {
  const factory = testFactory()
  const {ask, books} = factory
  const {sewing, factoryId, other, awaited, send, receive} = begin(factory)
  const [id = 0] = send(sewing, {[factoryId]: [5, 4]})
  const receipt = receive(sewing, factoryId, [[3]])
  // Sends back the whole bill as it was just read, with its current version, so what is tested is
  // the one change and not an outdated copy. The default of 5 is the number that was sent, hence
  // no change.
  const edit = (head: Row, num = 5) => {
    const {mainBean, details} = ask('process-out-bill-getFull', {id})
    const [first, ...others] = details
    ask('process-out-bill-saveFull', {
      jsonParam: {mainBean: {...mainBean, ...head}, details: [{...first, num}, ...others]},
    })
  }
  edit({deliveryDate: today(9), remark: '分两次送'})
  expect(books.find('processOutBill', id)).toMatchObject({deliveryDate: today(9), remark: '分两次送', receiptFlag: 1})
  // Price and factory decide to which bill a receipt is allotted and what is owed, so each is
  // refused while pieces are back.
  for (const change of [{price: 3}, {processVuzavadId: other}]) expect(() => edit(change)).toThrow('请先作废委外接收单')
  expect(() => edit({}, 6)).toThrow('请先作废委外接收单')
  receive(sewing, factoryId, [[2, 4]])
  // The two receipts together cover 5 + 4, and even a completed bill still takes a new remark.
  edit({remark: '已送齐'})
  // The price is stored in ten-thousandths, so 25000 is 2.50. It has stayed as it was through the
  // edits, and nothing is awaited any more.
  expect([books.find('processReceiveBill', receipt).price, awaited(sewing, factoryId).details[0].num]).toEqual([
    25_000, 0,
  ])
})

test('pieces that a factory has lost are due until their plan is finished', () => {
  const factory = testFactory()
  const {ask} = factory
  const {sewing, factoryId, producePlanId, send, receive} = begin(factory)
  send(sewing, {[factoryId]: [10]})
  // Two of ten are missing and stay due without any further receipt.
  receive(sewing, factoryId, [[8]])
  // The list holds other kinds of business too, so only the rows for outside processing are
  // counted.
  const due = () =>
    ask('overdue-getOverdueList', {pageSize: 20}).rows.filter((row: Row) => row.bizTypeName === '委外加工').length
  expect(due()).toBe(1)
  // Finishing the plan takes the bill off the list, though the two pieces haven't come back.
  ask('produce-plan-finish', {id: producePlanId})
  expect(due()).toBe(0)
})

test('a factory is owed the good pieces times the price, rounded once', () => {
  const factory = testFactory()
  const {sewing, factoryId, send, receive} = begin(factory)
  send(sewing, {[factoryId]: [5, 5, 5, 5]})
  // The fourth cell has 4 good and 1 flawed, which makes 19 good pieces out of 20.
  const bill = receive(
    sewing,
    factoryId,
    [
      [5, 5, 5, 4],
      [0, 0, 0, 1],
    ],
    {price: '0.085'},
  )
  // 19 × 0.085 = 1.615, rounded to 1.62 and stored as 162 hundredths. Rounding each line would
  // give 3 × 0.43 + 0.34 = 1.63.
  expect(factory.books.find('processReceiveBill', bill).totalSum).toBe(162)
  // He reads the same on the sheet that is printed for him.
  const {tables, sums} = publishBill(factory.books, 'processReceiveBill', bill).sheet
  // Good and flawed pieces stand in separate tables. The sheet counts all 20 but charges for the
  // 19 alone.
  expect(tables.map(({title, total}) => [title, total?.at(-1)])).toEqual([
    ['合格品', '19'],
    ['次品', '1'],
  ])
  expect(sums).toEqual([
    ['总数量', '20件'],
    ['加工费', '¥1.62'],
  ])
})

test('a receipt proposes the price of its own plan, whatever another plan of the style pays', () => {
  const factory = testFactory()
  const {sewing, factoryId, producePlanId, styles, cells, send, awaited} = begin(factory)
  send(sewing, {[factoryId]: [5]}, {price: '2.5'})
  const plan = {productId: styles[0], plannedDeliveryDate: today()}
  const products = cells.map(cell => ({...cell, num: 10}))
  const other = factory.ask('produce-plan-saveFull', {jsonParam: {producePlan: plan, products}}).id
  // The later bill goes to the same factory for the same process and style, at 3. Only the plan
  // differs, and that must be enough to keep its price out of the proposal.
  send(sewing, {[factoryId]: [3]}, {price: '3', producePlanId: other})
  expect(producePlanId).not.toBe(other)
  expect(awaited(sewing, factoryId).details[0].price).toBe(2.5)
})

test('of two workers with one name who do the same work each can be told apart', () => {
  const factory = testFactory()
  const {answer, ask, books, sessionId} = factory
  const {sewing, send, report} = begin(factory)
  // The names are identical, so the last four digits of the phone are what sets the two apart in
  // each list.
  const [a = 0, b = 0] = ['13900001111', '13900002222'].map(
    phone => books.save('staff', {mainBean: {name: '王伟', phone, staffType: 2}}).id,
  )
  send(sewing, {[a]: [4], [b]: [3]})
  const both = ['王伟 1111', '王伟 2222']
  // From whom work comes back, and who is paid for it.
  const {rows} = report('vuzavadOutReceiveByProducePlan', {processId: sewing})
  expect(rows.map((row: Row) => row.processingVuzavadName)).toEqual(both)
  const bills: Row[] = ask('process-out-bill-list', {wrapper: true, orderBy: 'id'}).rows
  expect(bills.map(({qzCaption}) => qzCaption.processVuzavadId)).toEqual(both)
  // This report covers no single plan, so it is asked for directly instead of through the helper,
  // which would add the plan's id.
  const {data} = answer({apiKey: 'qz-fact-report-trade-processOutReceiveStaticsByVuzavad', sessionId, wrapper: true})
  expect(data.rows.map((row: Row) => row.processingVuzavadName)).toEqual(both)
})

test('two phones with the same open form book the same pieces once', () => {
  const factory = testFactory()
  const {sewing, factoryId, other, send, awaited, receive, prepare} = begin(factory)
  // Read once and used for both sends, as on two phones that opened the form at the same moment.
  const {seen} = prepare(sewing)
  send(sewing, {[factoryId]: [5], [other]: [5]}, {seen})
  // The first send has changed what was open, so the same seen value is out of date and nothing
  // more is booked.
  expect(() => send(sewing, {[factoryId]: [5]}, {seen})).toThrow('请重新打开')

  // Both forms are read before either receipt is saved, otherwise the second would simply be up to
  // date.
  const form = awaited(sewing, factoryId).seen
  const elsewhere = awaited(sewing, other).seen
  receive(sewing, factoryId, [[5]], {seen: form})
  expect(() => receive(sewing, factoryId, [[5]], {seen: form})).toThrow('请重新打开')
  // What comes back from another is no reason to refuse.
  receive(sewing, other, [[5]], {seen: elsewhere})

  // Nor is what goes out meanwhile, but for what was never sent after all.
  const [more = 0] = send(sewing, {[factoryId]: [0, 5]})
  const open = awaited(sewing, factoryId).seen
  // The third cell goes out after the form was read, and yet a piece of it can be received with
  // that older form: more work on its way takes nothing from what the form showed.
  send(sewing, {[factoryId]: [0, 0, 5]})
  receive(sewing, factoryId, [[0, 0, 1]], {seen: open})
  const late = awaited(sewing, factoryId).seen
  // Deleting the bill removes the five pieces which the form had promised, so receiving them with
  // it has to fail.
  factory.ask('process-out-bill-deleteBill', {id: more})
  expect(() => receive(sewing, factoryId, [[0, 5]], {seen: late})).toThrow('请重新打开')
})

test('what one can’t do another takes over, and is paid for it', () => {
  const factory = testFactory()
  const {ask} = factory
  const {sewing, factoryId, other, worker, cells, producePlanId, send, receive, report} = begin(factory)
  const [bill = 0] = send(sewing, {[factoryId]: [8]})
  // Hands pieces of the first cell from the factory to another processor. The quantity goes as
  // text, as a form would send it.
  const handOn = (num: number, processVuzavadId = other) =>
    ask('process-out-bill-transmit', {
      jsonParam: {
        ...{producePlanId, processId: sewing, processVuzavadId, processorTypeId: 3, price: '3', deliveryDate: today()},
        ...{fromProcessVuzavadId: factoryId, fromProcessorTypeId: 3, details: [{...cells[0], num: String(num)}]},
      },
    }).id
  // Of 8 sent 2 are back, so at most 6 can be handed on. The try with 7 names the difference of 1.
  receive(sewing, factoryId, [[2]])
  expect(() => handOn(7)).toThrow('转交数量多了1')
  expect(() => handOn(1, factoryId)).toThrow('不同加工厂')
  const taken = handOn(6)
  // The report moves the work: the giver's 8 shrink to the 2 that he did, and the 6 stand with the
  // taker as still out.
  expect(report('vuzavadOutReceiveByProducePlan', {processId: sewing}).rows).toMatchObject([
    {processingVuzavadId: factoryId, outSum: 2, receiveSum: 2, diffNum: 0},
    {processingVuzavadId: other, outSum: 6, receiveSum: 0, diffNum: 6},
  ])
  expect(ask('process-out-bill-getFull', {id: bill}).details).toMatchObject([{receiptNum: 2, diffNum: 0}])
  // Each reads on his own bill what he is still to do.
  const sumsOf = (id: number) => publishBill(factory.books, 'processOutBill', id).sheet.sums
  // The giver's sheet says that 6 pieces went on to another. The taker's sheet has no sums at all.
  expect([bill, taken].map(sumsOf)).toEqual([[['已转交', '6件']], undefined])
  const byDay = {startDate: `${today()} 00:00:00`}
  // By day, what was sent stays visible: 8 went out to the giver, and the 6 handed on stand in a
  // column of their own instead of being taken off.
  expect(report('processAndVuzavadAndDateOutReceiveByProducePlan', byDay).rows).toMatchObject([
    {processingVuzavadId: factoryId, outSum: 8, handedOnSum: 6, receiveSum: 2},
    {processingVuzavadId: other, outSum: 6, handedOnSum: 0, receiveSum: 0},
  ])
  // Deleting the taker's bill gives the 6 pieces back to the first bill, where they are due again.
  ask('process-out-bill-deleteBill', {id: taken})
  expect(ask('process-out-bill-getFull', {id: bill}).details).toMatchObject([{receiptNum: 2, diffNum: 6}])

  // A worker is paid by wages, a factory by its bill, as long as that stands.
  send(sewing, {[worker]: [0, 4]})
  receive(sewing, worker, [[0, 4]])
  const owed = () => ask('fin-provider-payable-invoice', {flag: 1}).rows.map(({billMoney}: Row) => billMoney)
  // The 5 are the factory's 2 pieces at 2.50. The worker's 4 pieces, worth 10, don't appear here.
  expect(owed()).toEqual([5])
})

test('what is handed on lowers the bill from which it was taken, and a range says what of its work is still out', () => {
  const factory = testFactory()
  const {ask, answer, db, sessionId} = factory
  const {sewing, factoryId, other, cells, producePlanId, send, receive} = begin(factory)
  // The old bill has 8 and 4 pieces, today's has 2 and 5, which makes 19. The dates lie far enough
  // apart for a range to catch one without the other.
  const [old = 0] = send(sewing, {[factoryId]: [8, 4]}, {billTime: today(-40)})
  const [late = 0] = send(sewing, {[factoryId]: [2, 5]})
  // Two pieces of the first cell come back, one of quality 1 and one of quality 3, and both go to
  // the old bill.
  receive(sewing, factoryId, [[1], [], [1]])
  const hand = {producePlanId, processId: sewing, fromProcessVuzavadId: factoryId, processVuzavadId: other}
  // The old bill has 8 - 2 = 6 pieces of this cell left to hand on, so the seventh is taken from
  // today's bill.
  ask('process-out-bill-transmit', {jsonParam: {...hand, price: 3, details: [{...cells[0], num: 7}]}})
  // Three of the second cell fill the old bill up to 3 of 4 and leave today's bill untouched.
  receive(sewing, factoryId, [[0, 3]])

  // The two reports name their columns differently. A name that a row lacks yields an empty list,
  // which flatMap drops, so each row ends up as the processor and the numbers it has.
  const shown = (operation: string, fields: Row) =>
    answer({apiKey: `qz-fact-${operation}`, sessionId, ...fields}).data.rows.map((row: Row) => [
      row.processVuzavadId,
      ...['outNum', 'receiveNum', 'diffNum', 'totalNum', 'receiptNum', 'tobeNum'].flatMap(name => row[name] ?? []),
    ])
  const since = (name: string, day: string) => ({
    [`${name}Gte`]: `${day} 00:00:00`,
    [`${name}Lte`]: `${today()} 23:59:59`,
  })
  // Of the 19 pieces that he was sent 7 went on to another: 6 of the old bill, 1 of today's.
  const byProcessor = 'erp-process-out-bill-processOutReceiveDiffByVuzavad'
  // Sent less handed on is 19 - 7 = 12. Of these 5 are back, so 7 are still out.
  expect(shown(byProcessor, since('billTime', today(-40)))).toEqual([
    [factoryId, 12, 5, 7],
    [other, 7, 0, 7],
  ])
  // Today's bill counts 7 - 1 = 6. The 5 were received today but belong to the old bill, so all 6
  // are still out: the last number isn't the difference of the other two.
  expect(shown(byProcessor, since('billTime', today()))).toEqual([
    [other, 7, 0, 7],
    [factoryId, 6, 5, 6],
  ])
  // The old bill alone: 12 sent less 6 handed on. Its 5 pieces came back after the range, hence 0,
  // but what is still out takes them into account: 6 - 5 = 1.
  expect(shown(byProcessor, {billTimeGte: today(-40), billTimeLte: today(-39)})).toEqual([[factoryId, 6, 0, 1]])
  // Behind a style stands all that was done for its plans of these days, whenever that was.
  expect(
    shown('erp-process-out-bill-summaryByProcessAndProFact', {...since('billTime', today()), matProductId: 0}),
  ).toEqual([
    [factoryId, 12, 5, 7],
    [other, 7, 0, 7],
  ])

  const lines = () =>
    db.all(sql`select id, receiptNum / 10000 back, handedOnNum / 10000 onwards
    from processOutBill_details where billId in (${old}, ${late}) order by billId, id`)
  // Kept with the ids of the lines, so that the comparison further down also shows that no line
  // was replaced.
  const kept = lines()
  expect(kept.map(({back, onwards}) => [back, onwards])).toEqual([
    [2, 6],
    [3, 0],
    [0, 1],
    [0, 0],
  ])
  // An older folder gets the same.
  db.run(sql`update processOutBill_details set receiptNum = 0, handedOnNum = 0`)
  // Both columns were set to 0, so it must work out again what came back as well as what was
  // handed on, and on the same lines.
  carryHandOnsOver(db)
  expect(lines()).toEqual(kept)
})

test('each number of a process is the sum of what stands behind it', () => {
  const factory = testFactory()
  const {ask} = factory
  const {sewing, factoryId, other, producePlanId, send, receive, report} = begin(factory)
  send(sewing, {[factoryId]: [6, 4], [other]: [2]})
  // Seven come back, 5 + 1 good and 1 flawed. The flawed one counts as received in every number
  // that follows.
  receive(sewing, factoryId, [[5, 1], [1]])
  const sums = ({outSum, receiveSum, diffNum}: Row) => [outSum, receiveSum, diffNum]
  // The whole process: 6 + 4 + 2 = 12 sent, 7 back, 5 out. The two rows by factory below add up to
  // the same.
  expect(report('processOutReceiveByProducePlan').rows.map(sums)).toEqual([[12, 7, 5]])
  expect(report('processAndVuzavadOutReceiveByProducePlan').rows.map(sums)).toEqual([
    [10, 7, 3],
    [2, 0, 2],
  ])
  const days = report('processAndVuzavadAndDateOutReceiveByProducePlan', {startDate: `${today()} 00:00:00`}).rows
  // The day is shown without its year, which slice(5) cuts off the front.
  expect(days).toMatchObject([
    {date: today().slice(5), processName: '车缝', outSum: 10, receiveSum: 7},
    {processingVuzavadName: '印花厂', outSum: 2, receiveSum: 0},
  ])

  const behind = {producePlanId, processId: sewing}
  const nums = (operation: string, more: Row = {}) =>
    ask(operation, {...behind, ...more}).details.map(({num}: Row) => num)
  const here = {processingVuzavadId: factoryId}
  const day = {...here, date: today()}
  // In order: sent by all, 6 + 2 and 4; received from the factory, 5 + 1 and 1; still out, 8 - 6
  // and 4 - 1; then that factory's pieces sent and received today.
  expect([
    nums('process-out-bill-detail-processOutDetailByPlan'),
    nums('process-receive-processReceiveDetailByPlan', here),
    nums('process-processReceiveDiffByPlan'),
    nums('process-out-bill-processSendToVuzavadSummaryByDate', day),
    nums('process-receive-processReceiveForVuzavadSummaryByDate', day),
  ]).toEqual([
    [8, 4],
    [6, 1],
    [2, 3],
    [6, 4],
    [6, 1],
  ])
  const finished = ask('process-out-bill-detail-processFinishNumByPlan', {...behind, processVuzavadId: factoryId})
  expect(finished).toMatchObject({
    details: [
      {num: 6, finishNum: 6},
      {num: 4, finishNum: 1},
    ],
    simpleProductInfo: {spec1Names: '黑色,本白'},
  })
})

test('garments of several plans fill them oldest first, and what is too much is named', () => {
  const factory = testFactory()
  const {ask, books} = factory
  const {producePlanId: first, styles, cells, garmentWarehouses} = begin(factory)
  const newPlan = (num: number): number =>
    ask('produce-plan-saveFull', {
      jsonParam: {
        producePlan: {productId: styles[0], plannedDeliveryDate: today()},
        products: [{...cells[0], num}],
      },
    }).id
  // The second plan orders 5 more of the first cell alone, so that cell has 10 + 5 = 15 open and
  // the others keep 10.
  const second = newPlan(5)
  // Id 0 asks for a new form, which already proposes a warehouse.
  const {mainBean} = ask('trade-inv-produce-plan-getFull', {id: 0, wrapper: true})
  expect(mainBean).toMatchObject({invId: garmentWarehouses[0], qzCaption: {invId: '成品仓1'}})
  const open = () =>
    ask('trade-inv-produce-plan-getProductInvNum', {productId: styles[0]}).rows.map(({num}: Row) => num)
  expect(open()).toEqual([15, 10, 10, 10])

  // No plan is named, the server divides the garments among the plans. What comes back are the
  // rows for which no plan had room. Without a seen value the number that the user saw isn't
  // compared.
  const stockIn = (nums: unknown[], seen: unknown[] = []) =>
    ask('trade-inv-produce-plan-batchSaveFull', {
      jsonParam: {
        mainBean: {invId: mainBean.invId, purTime: today(-1), toHFN: false},
        details: nums.map((num, i) => ({...cells[i], productId: styles[0], invId: mainBean.invId, num, seen: seen[i]})),
      },
    }).rows
  expect(() => stockIn([1])).toThrow('请先开启')
  // Nothing has been through a process here, so without this setting no garment could come in.
  books.save('parameter', {mainBean: {code: 'process_plan_can_inv_by_unlimited', val: '1'}})
  expect(() => stockIn(['', '0'])).toThrow('请输入入库数量')
  expect(() => stockIn(['1.5'])).toThrow('整数')
  // The 12 are split: 10 complete the first plan's cell and 2 go to the second plan. The empty
  // entry is passed over without moving the third one.
  expect(stockIn(['12', '', '4'])).toEqual([])
  // The second plan had room for 3 more, so 4 of the 7 are handed back by name. The 6 fit exactly:
  // 4 + 6 = 10.
  expect(stockIn(['7', 0, 6])).toMatchObject([{productCode: 'A1', spec1Name: '黑色', spec2Name: 'S', num: 4}])
  expect(open()).toEqual([0, 10, 0, 10])

  const records = (planId: number) =>
    ask('trade-inv-produce-plan-findProducePlanInvBillsByPlanId', {planId, wrapper: true, pageSize: 0}).rows
  // The newest slip stands first: 6 of the third cell now, 10 + 4 before.
  expect(records(first).map(({planInvBill}: Row) => planInvBill.totalQualifiedNum)).toEqual([6, 14])
  expect(records(second)).toMatchObject([
    {planInvBill: {purTime: `${today(-1)} 00:00:00`, totalQualifiedNum: 3}, planInvBillDetails: [{num: 3}]},
    {planInvBillDetails: [{num: 2, qualityFlag: 1, qzCaption: {invId: '成品仓1'}}]},
  ])
  // The second plan's newest slip held 3 pieces, and those are open again afterwards.
  ask('trade-inv-produce-plan-deleteBill', {id: records(second)[0].planInvBill.id})
  expect(open()).toEqual([3, 10, 0, 10])
  const shown = ask('trade-inv-produce-plan-producePlanInvDetail', {producePlanId: first})
  expect(shown).toMatchObject({simpleProduceInfo: {spec2Names: 'S,M'}, details: [{num: 10}, {num: 0}, {num: 10}, {}]})
  // What a colleague has stocked in meanwhile is no matter for who has emptied that cell.
  expect(() => stockIn(['1', '1'], ['3', '12'])).toThrow('刚刚有变动')
  // The first cell really had 3 open and passes. The second was seen as 12 while 10 are open,
  // which doesn't matter because nothing is entered for it.
  expect(stockIn(['1', ''], ['3', '12'])).toEqual([])
})

test('garments come into stock for the plan that has finished them, and only then for an older one', () => {
  const {factory, planId, productId, cell, idOf, factories, allowEarly} = flowPlan(['车缝'], 40)
  const {ask, books} = factory
  allowEarly(true)
  const products = [{...cell, num: 30}]
  // Ordered after the plan of 40, so by age alone it would be served last.
  const later = ask('produce-plan-saveFull', {
    jsonParam: {producePlan: {productId, plannedDeliveryDate: today()}, products},
  }).id
  ask('produce-plan-makeEffective', {id: later})
  const mainBean = {producePlanId: later, processId: idOf('车缝'), processVuzavadId: factories[0], price: 1}
  ask('process-out-bill-saveFull', {jsonParam: {mainBean, details: [{...cell, num: 20}]}})
  // Twenty pieces of the later plan come through its process, while the older plan has none
  // finished.
  ask('process-receive-bill-saveFull', {jsonParam: {mainBean, details: [{...cell, num: 20, qualityFlag: 1}]}})
  const [{id: invId} = {id: 0}] = books.where('inventory', {typeId: 4})
  const stockIn = (num: number) => {
    ask('trade-inv-produce-plan-batchSaveFull', {
      jsonParam: {mainBean: {invId}, details: [{...cell, productId, invId, num}]},
    })
    const cells = [planId, later].map(id => ask('produce-plan-getFull', {id, partBit: 2}).products)
    // Returns how much each plan has in stock after the call, the older plan first.
    return cells.map(products => products.find((row: Row) => row.spec2Id === cell.spec2Id).deliveryNum)
  }
  // Each call builds on the one before. The 15 go to the later plan, which has 20 finished; of the
  // 10, 5 fill it up to 20 and 5 go to the older one; of the 40, 35 complete the older plan and
  // the last 5 go to the later one.
  expect([15, 10, 40].map(stockIn)).toEqual([
    [0, 15],
    [5, 20],
    [40, 25],
  ])
})

test('no more garments come into stock than have come through the last process', () => {
  const factory = testFactory()
  const {ask, books} = factory
  const world = begin(factory)
  const {producePlanId, styles, cells, cutting, sewing, factoryId, worker, send, receive} = world
  const [invId] = world.garmentWarehouses
  const stockIn = (num: number, cell = 0) =>
    ask('trade-inv-produce-plan-saveFull', {
      jsonParam: {mainBean: {producePlanId}, details: [{...cells[cell], invId, qualityFlag: 1, num}]},
    }).id
  const unfinished = '工序“车缝”还没有完成这么多。要先入库，请先在“功能设置”中开启“未完成工序可直接入库”'
  expect(() => stockIn(10)).toThrow(unfinished)
  send(cutting, {[factoryId]: [10]})
  // Cutting alone doesn't make a garment, so the refusal is the same as when nothing had been
  // done.
  receive(cutting, factoryId, [[10]])
  expect(() => stockIn(1)).toThrow(unfinished)
  send(sewing, {[factoryId]: [6]})
  receive(sewing, factoryId, [[3], [1]])
  // Three good and one flawed have come through sewing, and all four may be stocked in. A fifth is
  // one too many.
  stockIn(4)
  expect(() => stockIn(1)).toThrow('数量多了1')

  // Bundles that a worker of the house has finished count too.
  const preDetails = [{...cells[2], num: 5, packageCount: 1}]
  ask('produce-cropping-record-saveFull', {jsonParam: {mainBean: {relBillId: producePlanId}, preDetails}})
  const [{id: packageId = 0} = {}] = books.where('bundle', {})
  // The bundle has to go out and come back for both processes, cutting first, before its 5 pieces
  // count as finished.
  for (const processId of [cutting, sewing]) {
    ask('produce-plan-takenAwayPackage', {jsonParam: {packageIds: [packageId], workerId: worker, processId}})
    ask('produce-plan-returnPackage', {jsonParam: [{packageId, qualityNum: 5}]})
  }
  stockIn(5, 2)

  // So do garments that somebody makes from beginning to end, and they are stocked in once.
  const awaited = books.save('outsourceProduceBill', {mainBean: {producePlanId}, details: [{...cells[1], num: 10}]})
  // The version is read at the time of each call, so a second delivery isn't refused merely for
  // carrying an old one.
  const comeIn = (num: number) =>
    ask('mat-product-pur-bill-saveFull', {
      jsonParam: {
        mainBean: {relBillId: awaited.id, relBillVer: books.find('outsourceProduceBill', awaited.id).ver},
        details: [{...cells[1], productId: styles[0], num}],
      },
    })
  // This delivery itself puts the 10 garments in stock, which is why neither a stock-in nor
  // another delivery can add one more.
  comeIn(10)
  expect(() => stockIn(1, 1)).toThrow('要超数入库')
  expect(() => comeIn(1)).toThrow('要超数入库')
  // 4 sewn outside, 5 from the bundle and 10 delivered finished make 19.
  expect(ask('produce-plan-findBill', {id: producePlanId}).rows).toMatchObject([{deliveryNum: 19}])
  // The plan's list has all that its figure counts.
  const listed = (query: Row): Row =>
    ask('trade-inv-produce-plan-findProducePlanInvBillsByPlanId', {planId: producePlanId, wrapper: true, ...query})
  const {rows} = listed({pageSize: 0, billTimeGte: today(), billTimeLte: `${today()} 23:59:59`})
  expect(rows.map(({planInvBill}: Row) => planInvBill.totalQualifiedNum)).toEqual([10, 5, 4])
  const line = {qualityFlag: 1, num: 10, qzCaption: {invId: '成品仓1'}}
  expect(rows[0]).toMatchObject({planInvBill: {relBillId: awaited.id, flag: 1}, planInvBillDetails: [line]})
  // Page 2 with two rows per page holds the third row, while the total still counts all three.
  expect(listed({pageNo: 2, pageSize: 2})).toEqual({rows: [rows[2]], total: 3})
  books.save('parameter', {mainBean: {code: 'process_plan_can_inv_by_unlimited', val: '1'}})
  // With the setting on, 3 more come in for a cell whose 10 were already complete.
  stockIn(3, 1)
})

test('what came back from the last process stays while its garments are in stock', () => {
  const factory = testFactory()
  const {ask, books} = factory
  const {producePlanId, cells, sewing, factoryId, send, receive, garmentWarehouses} = begin(factory)
  const [invId] = garmentWarehouses
  const stockIn = (num: number): number =>
    ask('trade-inv-produce-plan-saveFull', {
      jsonParam: {mainBean: {producePlanId}, details: [{...cells[0], invId, qualityFlag: 1, num}]},
    }).id
  const undo = (bill: string, id: number) => ask(`${bill}-deleteBill`, {id})
  send(sewing, {[factoryId]: [10]})
  const receipt = receive(sewing, factoryId, [[8]])
  const stocked = stockIn(6)
  // The refusal names the stock-in slip that has to be made void first, so the text is built from
  // its number.
  const refused = `已经入库，请先作废生产入库单${books.find('planStockIn', stocked).billNo}`
  expect(() => undo('process-receive-bill', receipt)).toThrow(refused)
  // Rewrites the receipt with flawed pieces only. They count as come through the process, so what
  // matters is the number: 5 are too few for the 6 in stock, 6 are enough.
  const lower = (num: number) => {
    const {ver} = books.find('processReceiveBill', receipt)
    const mainBean = {id: receipt, ver, producePlanId, processId: sewing, processVuzavadId: factoryId, price: 2.5}
    ask('process-receive-bill-saveFull', {jsonParam: {mainBean, details: [{...cells[0], num, qualityFlag: 2}]}})
  }
  expect(() => lower(5)).toThrow(refused)
  lower(6)
  // Whoever has booked the right one first can take back the wrong one.
  const right = receive(sewing, factoryId, [[6]])
  undo('process-receive-bill', receipt)
  // From then on the garments rest on the right one, though they came into stock before it.
  expect(() => undo('process-receive-bill', right)).toThrow(refused)
  undo('trade-inv-produce-plan', stocked)
  undo('process-receive-bill', right)

  // Where unfinished garments come in, only what came in later rests on a receipt.
  books.save('parameter', {mainBean: {code: 'process_plan_can_inv_by_unlimited', val: '1'}})
  stockIn(5)
  // The 5 garments were in stock before this receipt, so it can be taken back at once.
  undo('process-receive-bill', receive(sewing, factoryId, [[5]]))
  const last = receive(sewing, factoryId, [[5]])
  // These 5 came in after the receipt and rest on it, even though unfinished garments are allowed.
  stockIn(5)
  expect(() => undo('process-receive-bill', last)).toThrow('已经入库')
})

test('what came into stock early rests on no later receipt, and uses up nothing of what is finished later', () => {
  const factory = testFactory()
  const {ask, books} = factory
  const {producePlanId, cells, sewing, factoryId, send, receive, garmentWarehouses} = begin(factory)
  const [invId] = garmentWarehouses
  const stockIn = (num: number): number =>
    ask('trade-inv-produce-plan-saveFull', {
      jsonParam: {mainBean: {producePlanId}, details: [{...cells[0], invId, qualityFlag: 1, num}]},
    }).id
  // Takes over the stored row and changes its value alone, so the setting is switched and not
  // entered a second time.
  const allowEarly = (val: string) =>
    books.save('parameter', {
      mainBean: {...books.where('parameter', {code: 'process_plan_can_inv_by_unlimited'})[0], val} as Row,
    })
  books.save('parameter', {mainBean: {code: 'process_plan_can_inv_by_unlimited', val: '1'}})
  // Five garments come in before any work is done. What follows shows that they stand apart from
  // the pieces finished later.
  const early = stockIn(5)
  allowEarly('0')
  send(sewing, {[factoryId]: [10]})
  const receipt = receive(sewing, factoryId, [[4]])
  const correct = (num: number) => {
    const {ver} = books.find('processReceiveBill', receipt)
    const mainBean = {id: receipt, ver, producePlanId, processId: sewing, processVuzavadId: factoryId, price: 2.5}
    ask('process-receive-bill-saveFull', {jsonParam: {mainBean, details: [{...cells[0], num, qualityFlag: 1}]}})
  }
  // The receipt can be lowered from 4 to 3, although 5 garments are in stock, since these don't
  // rest on it.
  correct(3)
  const proposed = () => ask('produce-plan-getFull', {id: producePlanId, partBit: 2}).products[0].stockInNum
  // Five of those that were ordered are in stock: whoever has more than the others can enter them.
  expect(proposed()).toBe(0)
  expect(() => stockIn(4)).toThrow('还没有完成这么多')
  // Two of the 3 finished pieces come in, so from now on the receipt can go down to 2 but not to
  // 1.
  const finished = stockIn(2)
  expect(() => correct(1)).toThrow(`请先作废生产入库单${books.find('planStockIn', finished).billNo}`)
  correct(2)
  expect(proposed()).toBe(0)
  // What was early is made void by itself, and so is the receipt once nothing rests on it.
  ask('trade-inv-produce-plan-deleteBill', {id: early})
  // Making the early slip void frees nothing: 2 pieces are finished and both are in stock already.
  expect(() => stockIn(1)).toThrow('还没有完成这么多')
  ask('trade-inv-produce-plan-deleteBill', {id: finished})
  ask('process-receive-bill-deleteBill', {id: receipt})
})

test('a phone whose clock is wrong saves for today: no list would show it, or another month would pay the work', () => {
  const factory = testFactory()
  const {sewing, worker, send, receive} = begin(factory)
  send(sewing, {[worker]: [10]})
  for (const days of [40, -40]) {
    // One receipt is dated 40 days ahead and one 40 days back. Both must be stored under today.
    const bill = receive(sewing, worker, [[5]], {billTime: `${today(days)} 08:00:00`})
    expect(factory.books.find('processReceiveBill', bill).billTime.slice(0, 10)).toBe(today())
  }
})

test('what comes in well can go on to a shop at once', () => {
  const factory = testFactory()
  const {ask, books, house} = factory
  house.plays = true
  const {producePlanId, styles, cells, garmentWarehouses} = begin(factory)
  books.save('parameter', {mainBean: {code: 'process_plan_can_inv_by_unlimited', val: '1'}})
  const [invId] = garmentWarehouses
  const stockIn = (shop: Row) =>
    ask('trade-inv-produce-plan-saveFull', {
      jsonParam: {
        mainBean: {producePlanId},
        details: [1, 2].map(qualityFlag => ({...cells[0], invId, qualityFlag, num: '3'})),
        autoMoveToHfn: 1,
        ...shop,
      },
    })
  expect(() => stockIn({remoteInvId: 'S1'})).toThrow('尚未绑定')
  books.save('shopLink', {mainBean: {bizSn: '10002468', bizUnitId: 'A1'}})
  expect(() => stockIn({})).toThrow('没有这个门店')
  stockIn({remoteInvId: 'S1', remoteInvName: '四季青门店'})
  const stock = ask('inv-matProductInvSkuRealTime', {matId: styles[0], pageSize: 0}).rows
  // The good ones have left for the shop and the 3 defective ones have stayed.
  expect(stock).toMatchObject([{invNum: 0, defectNum: 3}])
  const transfers = () =>
    ask('inv-move-out-list', {wrapper: true, orderBy: 'id'}).rows.map((row: Row) => [
      row.remoteInvName,
      row.totalNum,
      row.flag,
    ])
  expect(transfers()).toEqual([['四季青门店', 3, 1]])

  // Several plans get theirs at once. Whoever stocked in may take back a slip, with the transfer that nobody entered.
  const other = ask('produce-plan-saveFull', {
    jsonParam: {
      producePlan: {productId: styles[0], plannedDeliveryDate: today()},
      products: [{...cells[0], num: 5}],
    },
  }).id
  const batch = {productId: styles[0], ...cells[0], invId, num: 6}
  // A count entered today says 0, while the batch below is dated a fortnight earlier, so its
  // garments come into stock before the count.
  const counted = {matId: styles[0], ...cells[0], expectInvNum: 0}
  ask('inv-adjust-saveFull', {jsonParam: {mainBean: {matType: 3, invId}, details: [counted]}})
  ask('trade-inv-produce-plan-batchSaveFull', {
    // Nobody is asked about what was counted since: all of it goes on.
    sure: '',
    jsonParam: {
      mainBean: {invId, purTime: today(-14)},
      details: [batch],
      ...{autoMoveToHfn: 1, remoteInvId: 'S1', remoteInvName: '四季青门店'},
    },
  })
  // The first plan has 3 + 3 of its 10, so it takes 4 of the 6, and the new plan gets 2. Each
  // plan's share has its own transfer.
  expect(transfers()).toEqual([
    ['四季青门店', 3, 1],
    ['四季青门店', 4, 1],
    ['四季青门店', 2, 1],
  ])
  // By the books they lay nowhere in between.
  expect(books.where('invMove', {}).map(({billTime}) => billTime.slice(0, 10))).toEqual([
    today(),
    today(-14),
    today(-14),
  ])
  const own = books.where('planStockIn', {producePlanId: other})
  expect(own).toHaveLength(1)
  // Deleting the slip of the new plan also makes its transfer of 2 void, while the other two
  // transfers stand.
  ask('trade-inv-produce-plan-deleteBill', {id: own[0]?.id})
  expect(transfers().map(([, ...rest]: Row[]) => rest)).toEqual([
    [3, 1],
    [4, 1],
    [2, -1],
  ])
  expect(ask('inv-matProductInvSkuRealTime', {matId: styles[0], pageSize: 0}).rows).toMatchObject([{invNum: 0}])
})

test('defective garments go out to be repaired and come back as good ones', () => {
  const factory = testFactory()
  const {ask, books, db} = factory
  const {producePlanId, styles, cells, garmentWarehouses, factoryId, worker} = begin(factory)
  const [invId = 0, otherInvId = 0] = garmentWarehouses
  books.save('parameter', {mainBean: {code: 'process_plan_can_inv_by_unlimited', val: '1'}})
  // Five defective garments are the whole stock that the repairs below can draw on.
  books.save('planStockIn', {
    mainBean: {producePlanId},
    details: [{...cells[0], invId, qualityFlag: 2, num: 5}],
  })
  // The first argument completes the operation's name: Bill sends garments out, ReceiveBill takes
  // them back. The second line has an empty number, as in a form where just one cell was filled
  // in.
  const repair = (bill: string, num: number, more: Row = {}): number =>
    ask(`defectiveRepair${bill}-saveFull`, {
      jsonParam: {
        mainBean: {srcType: 0, repairerTypeId: 3, repairerId: factoryId, invId, ...more},
        details: [
          {...cells[0], matProductId: styles[0], num: String(num)},
          {...cells[1], matProductId: styles[0], num: ''},
        ],
      },
    }).id
  expect(() => repair('Bill', 6)).toThrow('库存不足，还差1')
  const bill = repair('Bill', 4)
  // The worker gets the fifth garment, so the warehouse has no defective ones left.
  repair('Bill', 1, {repairerId: worker, repairerTypeId: 1})
  // Another warehouse may take them in.
  repair('ReceiveBill', 3, {invId: otherInvId})
  // What can come back is limited by what that repairer holds: 4 - 3 = 1, so 2 are one too many.
  expect(() => repair('ReceiveBill', 2)).toThrow('“车缝厂”的 A1 黑色 S 次品库存不足，还差1')
  const back = books.where('repairIn', {}).at(-1)?.billNo
  expect(() => ask('defectiveRepairBill-deleteBill', {id: bill})).toThrow(`请先作废${back}`)

  const {rows, total} = ask('defectiveRepairBill-findBill', {wrapper: true, flag: 1, pageNo: 1, searchToken: '车缝'})
  expect([rows, total]).toMatchObject([
    [{totalNum: 4, qzCaption: {repairerTypeId: '加工厂', repairerId: '车缝厂'}, details: [{matCode: 'A1', num: 4}]}],
    1,
  ])
  // By what it is about, too.
  const found = (searchToken: string) => ask('defectiveRepairBill-findBill', {searchToken}).total
  // Code and style name find both bills, the factory's and the worker's, which is one more than
  // the search for the factory did.
  expect([found('A1'), found('衬衫'), found('A2')]).toEqual([total + 1, total + 1, 0])
  const {details} = ask('defectiveRepairBill-getFull', {id: bill, wrapper: true})
  expect(details).toMatchObject([{productCode: 'A1', productName: '衬衫', num: 4, qzCaption: {spec1Id: '黑色'}}])
  const sums = (more: Row = {}) =>
    ask('defectiveRepairBillDetail-summaryDefectiveRepairDetail', {pageSize: 0, wrapper: true, ...more}).rows.map(
      ({repairNum, receiveNum, diffNum}: Row) => [repairNum, receiveNum, diffNum],
    )
  expect(sums({billTimeGte: `${today()} 00:00:00`, billTimeLte: `${today()} 23:59:59`})).toEqual([
    [4, 3, 1],
    [1, 0, 1],
  ])
  expect([sums({repairerTypeId: 1}), sums({billTimeLte: today(-1)})]).toEqual([[[1, 0, 1]], []])
  // What went out long ago is still out, and what of it comes back later isn't missing twice.
  db.run(sql`update repairOut set billTime = ${`${today(-20)} 10:00:00`}`)
  // In the recent range nothing went out and 3 came back, yet 1 is still missing and not -3. In
  // the earlier range the receipt hasn't happened yet, so all 4 are out.
  expect([sums({billTimeGte: today(-6)}), sums({billTimeLte: today(-1)})]).toEqual([
    [
      [0, 3, 1],
      [0, 0, 1],
    ],
    [
      [4, 0, 4],
      [1, 0, 1],
    ],
  ])
})

test('a factory reads its order by a link and signs for it; what it signed for is what it says', async () => {
  // A running server is needed because the factory's page is fetched over HTTP, while the owner's
  // side still calls the operations directly.
  const {url, house, close} = await startServer()
  onTestFinished(close)
  const answer = createApi(house, operations)
  const sessionId = startSession(house.db, asOwner(house).owner)
  const ask = (operation: string, fields: Row = {}) => {
    // The server's own address goes along, so that the link made for the factory can be fetched.
    const {msg, data} = answer({apiKey: `qz-fact-erp-${operation}`, sessionId, ...fields}, {address: `${url}/`, ip: ''})
    if (msg) throw new Error(msg)
    return data
  }
  // Put together by hand so that begin can work on the house of the running server.
  const factory = {...asOwner(house), house, db: house.db, answer, ask, sessionId} as unknown as TestFactory
  const {sewing, factoryId, send} = begin(factory)
  // The remark contains markup on purpose: the page must show it escaped, as the expected texts
  // check.
  const [id = 0] = send(sewing, {[factoryId]: [6, 4]}, {remark: '<b>急</b>'})
  const {webPageUrl, extProps} = ask('process-out-bill-shareBillParams', {id})
  expect(house.outbox.entries[0]).toMatchObject({kind: '分享', to: '车缝厂', url: webPageUrl})
  expect(extProps.coverHtml).toContain('A1 衬衫')

  const page = async () => (await fetch(webPageUrl)).text()
  for (const text of ['委外加工单', '¥2.5', '黑色', '>10<', '&#60;b&#62;急', '确认签名'])
    expect(await page()).toContain(text)
  /** As the page does it: with what it showed. */
  const seenOn = (html: string) => /data-seen="([^"]+)"/.exec(html)?.[1]
  // Unless told otherwise it first loads the page and signs for what that shows now. Passing seen
  // plays somebody who has read an earlier state.
  const sign = async (body: BodyInit, seen?: string, address = webPageUrl, mark = '') => {
    const sent = {method: 'POST', headers: {'content-type': 'application/octet-stream'}, body}
    return (await fetch(`${address}?seen=${seen ?? seenOn(await page())}&mark=${mark}`, sent)).json()
  }
  const drawing = new Uint8Array(
    await sharp({create: {width: 9, height: 9, channels: 3, background: '#000'}})
      .png()
      .toBuffer(),
  )
  const full = () => ask('process-out-bill-getFull', {id, wrapper: true})
  // Reads and saves the whole bill again, so the edit carries the current version and leaves the
  // details as they are.
  const edit = (changes: Row) => {
    const {mainBean, details} = full()
    ask('process-out-bill-saveFull', {jsonParam: {mainBean: {...mainBean, ...changes}, details}})
  }
  expect((await sign(drawing, undefined, `${webPageUrl}x`)).code).toBe(-1)
  expect((await sign('<svg/>')).msg).toContain('没有收到签名')
  // Who has read another price doesn't sign for this one.
  const old = seenOn(await page())
  edit({price: 2})
  expect(await sign(drawing, old)).toMatchObject({code: -1, msgId: 'stale'})
  expect(await page()).toContain('¥2<')
  // Of all that are sent only the signature is kept.
  const now = seenOn(await page())
  // Four signatures for the same state arrive together and exactly one may win. The order of the
  // answers is open, hence the sort.
  const signed = await Promise.all(Array.from({length: 4}, () => sign(drawing, now)))
  expect(signed.map(({code}) => code).sort()).toEqual([-1, -1, -1, 0])
  expect((await sign(drawing, now)).msg).toContain('已经签过名')
  // Who hasn't heard that he has signed does so again, and only he.
  factory.books.change('processOutBill', id, {proFactSignDocId: ''})
  // Empties the files, so that the count further down shows what the repeated signing alone has
  // stored.
  house.db.exec('delete from file')
  // The same mark tells the server that these are repeats by one signer, so each is answered as a
  // success. Another mark is refused.
  const his = await Promise.all(Array.from({length: 4}, () => sign(drawing, now, webPageUrl, 'his')))
  expect(his.map(({code}) => code)).toEqual([0, 0, 0, 0])
  expect((await sign(drawing, now, webPageUrl, 'another')).msg).toContain('已经签过名')
  expect(house.db.get(sql`select count(*) n from file`)?.n).toBe(1)
  expect(await page()).not.toContain('确认签名')
  expect(await page()).toContain(`日期：${today()} `)
  expect(full().mainBean.signedAt).toContain(today())
  expect(full().mainBean.qzDocCaptions.proFactSignDocId[0].org[0]).toContain('readFile.do')
  // What he has signed for gets no other name.
  const {producePlanId = 0} = full().mainBean
  const {productId} = factory.books.find('producePlan', producePlanId)
  // Changes the style itself after the signature. The signed page has to go on showing the old
  // name and not the new one.
  factory.books.change('style', productId, {name: '连衣裙'})
  expect(await page()).toMatch(/衬衫(?!.*连衣裙)/s)
  // Another bill date leaves the signature in place, whereas the new price below removes it and
  // asks the factory to check and sign again.
  edit({billTime: '2031-05-06 07:08:09'})
  expect(full().mainBean.proFactSignDocId).not.toBe('')
  edit({price: 3})
  expect(full().mainBean.proFactSignDocId).toBe('')
  expect(await page()).toMatch(/签名后有修改，请重新核对并签名.*连衣裙/s)

  // Another factory gets another link, and the first one's has ended.
  const [other] = factory.books.where('processingFactory', {}).filter(({id}) => id !== factoryId)
  // Falls back on a new factory if there is no second one.
  const otherId = other?.id ?? factory.books.save('processingFactory', {mainBean: {name: '另一家'}}).id
  edit({processVuzavadId: otherId})
  expect(await page()).toContain('链接已失效')
  const {webPageUrl: next} = ask('process-out-bill-shareBillParams', {id})
  expect(next).not.toBe(webPageUrl)
  ask('process-out-bill-deleteBill', {id})
  // The link of a void bill still opens and says so, but offers nothing to sign.
  expect(await (await fetch(next)).text()).toMatch(/委外加工单已作废(?!.*确认签名)/s)
  expect((await fetch(`${webPageUrl}x`)).status).toBe(404)
})

test('a colour too many hides none that is missing, on the bill and in the statistics alike', () => {
  const factory = testFactory()
  const {sewing, factoryId, send, awaited, receive} = begin(factory)
  send(sewing, {[factoryId]: [6, 4]})
  receive(sewing, factoryId, [[8, 1]])
  // The first cell has 2 too many and the second lacks 3. They aren't set off against each other,
  // so 3 are awaited and not 10 - 9 = 1.
  expect(awaited(sewing, factoryId).details.map(({num}: Row) => num)).toEqual([0, 3])
  const {rows} = factory.ask('process-out-bill-summaryByVuzavadAndProduct', {pageSize: 0})
  expect(rows).toMatchObject([{outNum: 10, receiveNum: 9, diffNum: 3}])
})
