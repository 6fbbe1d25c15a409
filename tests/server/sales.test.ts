/*
 * Drives the selling side of the program through whole stories: orders, deliveries, returns,
 * payments and the pages clients open, checking stock, money and messages after each step. Every
 * test builds a fresh factory, and sellingIn fills it with styles, warehouses and clients and
 * hands back helpers bound to those ids. A typical path is order, then prepare, which reads the
 * open lines like a phone would, then deliver, which sends them back with the versions that were
 * read. The steps of a test build on each other: later numbers depend on what earlier calls saved,
 * so moving a call changes what the following ones expect.
 */
import {expect, test} from 'vitest'
import {contentOf, publishBill} from '../../server/docs/bills'
import {published} from '../../server/docs/document'
import {startServer} from '../../server/main'
import {operations} from '../../server/ops'
import {startSession} from '../../server/people/sessions'
import {createApi} from '../../server/request/api'
import {type Row, sql} from '../../server/store/db'
import {carryLinksOver} from '../../server/store/olderFactories'
import {now, today} from '../../server/time'
import {asOwner, checkSums, type TestFactory, testFactory} from './factory'

/** Shirts and skirts in red and blue, M and L: 10 of each variant in one warehouse, none in the other. */
function sellingIn({ask, books}: Pick<TestFactory, 'ask' | 'books'>) {
  // Takes an entry that is already in the books and creates it only when there is none, so that a
  // factory which comes with such a colour or size doesn't get it twice.
  const entry = (typeId: string, codeName: string) =>
    books.where('dict', {typeId, codeName})[0]?.id ?? books.save('dict', {mainBean: {typeId, codeName}}).id
  const [red, blue, M, L] = [entry('601', '大红'), entry('601', '湖蓝'), entry('605', 'M码'), entry('605', 'L码')]
  // The order is fixed: red M, red L, blue M, blue L. Every list of quantities in the tests is
  // read by these positions, so another order here would change which variant each test sells.
  const cells = [red, blue].flatMap(spec1Id => [M, L].map(spec2Id => ({spec1Id, spec2Id})))
  // The default 0 only satisfies the type of an array element, which may be undefined; both names
  // yield an id.
  const [shirt = 0, skirt = 0] = ['衬衫', '裙子'].map((name, i) => {
    const product = {name, code: `T${i}`, spec1Ids: [red, blue].join(), spec2Ids: [M, L].join(), salePrice: 80}
    return ask('mat-product-saveFull', {jsonParam: {product}}).id
  })
  const [store = 0, empty = 0] = ['成品一仓', '成品二仓'].map(
    name => books.save('inventory', {mainBean: {name, typeId: 4}}).id,
  )
  const tailor = books.save('provider', {mainBean: {name: '成衣厂', typeId: 3}}).id
  // Two styles with four variants each give eight lines of ten pieces, so a style has 40 in the
  // first warehouse. The second warehouse gets nothing and serves for deliveries that must fail.
  const all = [shirt, skirt].flatMap(productId => cells.map(cell => ({productId, ...cell, num: 10})))
  ask('mat-product-pur-bill-saveFull', {jsonParam: {mainBean: {providerId: tailor, invId: store}, details: all}})
  const [client = 0, other = 0] = ['云裳', '简木'].map(name => books.save('client', {mainBean: {name}}).id)

  const header = {srcType: '0', clientId: client, orderTime: today(), plannedDeliveryDate: today(2)}
  // A quantity of 0 keeps the place of its variant: [0, 4] orders four of red L. The total of 1 is
  // deliberately no product of num and price; the tests expect sums worked out from those two
  // instead.
  const linesOf = (productId: number, nums: number[], price: unknown = 80) =>
    nums.map((num, i) => ({productId, ...cells[i], num, price, total: 1}))
  // What is in more overrides the usual header, and with an id and a ver it changes an existing
  // order. What is in beside stands next to the header and the lines, as autoDeliver and sure do.
  const order = (details: Row[], more: Row = {}, beside: Row = {}): Row =>
    ask('trade-sales-order-saveFull', {jsonParam: {...beside, mainBean: {...header, ...more}, details}})
  // Covers today and the six days before it. An order from seven or more days ago is therefore in
  // no view, and prepare doesn't find it either.
  const range = {orderTimeGte: `${today(-6)} 00:00:00`, orderTimeLte: `${today()} 23:59:59`, wrapper: true}
  const view = (name: string, fields: Row = {}) => ask(`trade-sales-order-det-${name}`, {...range, ...fields})
  /** A phone that has opened the delivery of a style: what it sends when all of it, or so many of each, is confirmed. */
  const prepare = (productId: number, nums: number[] = [], clientId = client, invId = store) => {
    const {orders} = view('waitDeliverDetailByClientAndSpu', {clientId, productId, invId, pageSize: 0})
    // The order's id stands on the order and not on its lines, so it is copied to each line before
    // the orders are flattened into one list.
    const lines = orders.flatMap(({salesOrderId, details}: Row) =>
      details.map((line: Row) => ({...line, salesOrderId})),
    )
    // Here nums counts the open lines over all orders, not the variants in cells. A 0 is kept as
    // 0, and only a missing number falls back to all that is left: with 8, 2 and 3 open, [3, 0, 0]
    // sends three, while [3] would send 3, 2 and 3.
    const details = lines.map(({id, orderVer, spec1Id, spec2Id, price, restNum, salesOrderId}: Row, i: number) => ({
      ...{salesOrderId, salesOrderDetId: id, salesOrderVer: orderVer, productId, spec1Id, spec2Id, price},
      num: String(nums[i] ?? restNum),
    }))
    return {mainBean: {clientId, invId}, details}
  }
  const deliver = (jsonParam: Row): Row => ask('trade-sales-deliver-saveFull', {jsonParam})
  const full = (id: number): Row => ask('trade-sales-order-getFull', {id, wrapper: true})
  const row = (id: number): Row => ask('trade-sales-order-findBill', {id, wrapper: 'true'}).rows[0]
  return {client, other, shirt, skirt, store, empty, cells, linesOf, order, view, prepare, deliver, full, row}
}

const selling = () => {
  const factory = testFactory()
  return {...factory, ...sellingIn(factory)}
}

test('two phones deliver the last pieces: one gets them, the other is told; money changes nothing about that', () => {
  const {db, ask, books, shirt, linesOf, order, prepare, deliver, full, row} = selling()
  const account = books.save('finAccount', {mainBean: {typeId: 1, name: '微信', acctNo: '1'}}).id
  const {id, settlementMoney} = order(linesOf(shirt, [8, 2, 0, 3], '33.333'))
  // Cents of each line, then the sum: 266.66, 66.67 and 100.00.
  expect(settlementMoney).toBe(433.33)
  // Both phones read before anything is sent, so they hold the same lines and the same order
  // version. The payment booked afterwards must not make the first one out of date; only the
  // delivery does that to the second.
  const [first, second] = [prepare(shirt), prepare(shirt)]
  ask('fin-client-pay-bill-save-by-salesOrder', {
    jsonParam: {orderType: 8100, orderId: id, settlementMoney, payMoney: '100', favorMoney: '3.33', acctId: account},
  })
  const {id: deliveryId} = deliver(first)
  expect(() => deliver(second)).toThrow('请刷新')
  // 433.33 less the 100 paid and the 3.33 let off leaves 330. Delivering doesn't touch this
  // amount.
  expect(row(id)).toMatchObject({totalNum: 13, sendNum: 13, restMoney: 330, editable: 1})
  expect(prepare(shirt).details).toEqual([])
  expect(full(id).receivableBean).toMatchObject({
    ...{settlementMoney: 433.33, paidMoney: 100, favorMoney: 3.33, restMoney: 330},
    payDetails: [{payModeName: '微信', payMoney: 100}],
  })
  expect(() => ask('trade-sales-order-deleteBill', {id})).toThrow('请先作废')

  // What comes back is open again, also for whoever saw it open before.
  ask('trade-sales-deliver-deleteBill', {id: deliveryId})
  // The lines read before the first delivery are accepted once more, since voiding it opened them
  // again. This second delivery is voided at once, so the steps below start with nothing sent.
  ask('trade-sales-deliver-deleteBill', {id: deliver(first).id})
  const [line, ...rest] = prepare(shirt).details
  // Eight of red M are open, so nine is one too many. The other lines stay as they are, which
  // shows that the message names the variant at fault.
  const tooMany = {...prepare(shirt), details: [{...line, num: 9}, ...rest]}
  expect(() => deliver(tooMany)).toThrow('T0 大红 M码 的发货数量多了1')
  // Three numbers suffice: the variant ordered with 0 has no open line. If it had one, the last
  // line would fall back to its three pieces and six would be sent.
  deliver(prepare(shirt, [3, 0, 0]))
  expect(row(id)).toMatchObject({sendNum: 3, qzCaption: {deliverFlag: '部分发货'}})
  checkSums(db)
})

test('an order can be changed down to what was delivered and received, and leaves at once if asked', () => {
  const {ask, books, other, cells, shirt, skirt, store, empty, linesOf, order, view, prepare, deliver, full, row} =
    selling()
  const blue = cells[2]?.spec1Id
  expect(() => order([])).toThrow('请输入数量')
  expect(() => order(linesOf(shirt, [1.5]))).toThrow('整数')
  const {id} = order([...linesOf(shirt, [4, 4]), ...linesOf(skirt, [1])], {remark: '老客户'})
  const {mainBean, details} = full(id)
  expect(mainBean).toMatchObject({orderNo: mainBean.billNo, totalNum: 9, settlementMoney: 720, editable: 1})
  expect(details[0]).toMatchObject({productCode: 'T0', total: 320, qzCaption: {spec1Id: '大红', spec2Id: 'M码'}})
  const {ver, clientId, orderTime} = mainBean
  const kept = {id: details[0].id, productId: shirt, spec1Id: details[0].spec1Id, spec2Id: details[0].spec2Id}
  const edited = {id, ver, clientId, orderTime}
  // The lines sent replace those of the order: one kept line of 5 at 70 makes 350, and the two
  // left out are gone. The kept id lets the line stay the same one.
  order([{...kept, num: 5, price: 70}], edited)
  expect(full(id)).toMatchObject({mainBean: {totalNum: 5, settlementMoney: 350}, details: [{id: kept.id, restNum: 5}]})
  expect(full(id).details).toHaveLength(1)
  // The version in edited was used up by the save before, so the same request with another
  // quantity is refused.
  expect(() => order([{...kept, num: 6, price: 70}], edited)).toThrow('已被修改')

  // Four of five were sent, and the last one will never come: the order ends as one of four.
  const {id: deliveryId} = deliver(prepare(shirt, [4]))
  // Reads the version anew for each call, so that a refusal comes from the rule under test and not
  // from an outdated version.
  const change = (num: number, more: Row = {}, price = 70) =>
    order([{...kept, num, price, ...more}], {...edited, ver: books.find('salesOrder', id).ver, ...more})
  expect(() => change(3)).toThrow('T0 大红 M码 已发货4，订单数量不能更少')
  // The delivered line can't be got round by leaving it out and ordering four of another size,
  // nor, in the next step, by keeping its id and giving it another colour, even with a larger
  // quantity.
  expect(() => order(linesOf(shirt, [0, 4]), {...edited, ver: ver + 1})).toThrow('已发货4')
  expect(() => order([{...kept, spec1Id: blue, num: 9}], {...edited, ver: ver + 1})).toThrow('已发货4')
  expect(() => change(5, {clientId: other})).toThrow('不能更换客户')
  change(4)
  // Four at 70 make 280, and as four were sent, lowering the order from five to four completes it
  // without another delivery.
  expect(full(id).mainBean).toMatchObject({totalNum: 4, restMoney: 280, qzCaption: {deliverFlag: '全部发货'}})
  expect(view('listWaitDeliverByClient').rows).toEqual([])
  // What was paid too much is owed back, once that is meant; more at any time, which then waits again.
  const acctId = books.save('finAccount', {mainBean: {typeId: 0, name: '现金', acctNo: '1'}}).id
  ask('fin-client-pay-bill-save-by-salesOrder', {jsonParam: {orderId: id, payMoney: 200, favorMoney: 10, acctId}})
  // Four at 2 make 8, less than the 10 that were let off. That can't be settled by paying money
  // back, so the receipt has to be voided first.
  expect(() => change(4, {}, 2)).toThrow(/优惠¥10，账单金额是¥8，请先作废收款单SK\d+$/)
  // Four at 50 make 200, while 200 paid and 10 let off cover 210. An empty sure gets the question
  // about the 10 too much; the order's own id is the answer that lets it through.
  const less = (sure: unknown) =>
    order([{...kept, num: 4, price: 50}], {...edited, ver: books.find('salesOrder', id).ver}, {sure})
  expect(() => less('')).toThrow(/多¥10，多出的将记为应退/)
  less(id)
  expect(row(id)).toMatchObject({restMoney: -10, editable: 1})
  // Nobody is asked again by whom it isn't lowered further.
  less('')
  const payBack = (payMoney: number) =>
    ask('fin-client-pay-bill-saveFull', {
      jsonParam: {
        mainBean: {traderId: clientId, acctId},
        details: [{relBillId: id, relBillVer: books.find('salesOrder', id).ver, payMoney}],
      },
    })
  // Paying back is a negative payment: 1 has the wrong sign, and -11 is more than the 10 owed.
  for (const wrong of [1, -11]) expect(() => payBack(wrong)).toThrow('应退¥10')
  payBack(-10)
  expect(row(id)).toMatchObject({restMoney: 0})
  change(6)
  // Six at 70 make 420. The client has now paid 200 less the 10 returned, and 10 were let off, so
  // 220 are left. Four of the six are sent.
  expect(row(id)).toMatchObject({restMoney: 220, qzCaption: {deliverFlag: '部分发货'}})
  ask('trade-sales-deliver-deleteBill', {id: deliveryId})
  // With the delivery void nothing is sent any more, but the payments are still booked on the
  // order, and the client can't be changed.
  expect(() => change(6, {clientId: other})).toThrow('不能更换客户')

  // All or nothing.
  const total = () => ask('trade-sales-order-findBill').total
  const before = total()
  const atOnce = (deliverInvId: number) => order(linesOf(skirt, [2, 2]), {}, {autoDeliver: '1', deliverInvId})
  expect(() => atOnce(empty)).toThrow('库存不足')
  // The delivery fails for want of stock, and the order saved in the same request must not stay
  // behind: the number of orders is the same as before.
  expect(total()).toBe(before)
  expect(row(atOnce(store).id)).toMatchObject({totalNum: 4, sendNum: 4, editable: 1})
  expect(ask('trade-sales-order-findBill', {searchToken: '云裳', orderTimeGte: today(), flag: '1'}).total).toBe(2)
  // What he took along last week has been gone since.
  order(linesOf(skirt, [1]), {orderTime: today(-7)}, {autoDeliver: '1', deliverInvId: store})
  // Looks only at bills with flag 1, which leaves out the delivery voided above. The bill for last
  // week's order carries the day of the order and not today's.
  const left = books.where('salesDeliver', {flag: 1}).map(({billTime}) => billTime.slice(0, 10))
  expect(left).toEqual([today(), today(-7)])
})

test('what a client sends back lowers what he owes, waits to come, and is in stock then', () => {
  const {db, ask, books, shirt, skirt, store, client, cells, linesOf, order, view, prepare, deliver, row} = selling()
  const acctId = books.save('finAccount', {mainBean: {typeId: 0, name: '现金', acctNo: '1', money: 1000}}).id
  // Reads the first row only, which is red M: ten at the start, five after the sale below.
  const stock = () => ask('inv-matProductInvSkuRealTime', {matIds: shirt, invId: store, pageSize: 0}).rows[0].invNum
  expect(() => order(linesOf(shirt, [3, -2]))).toThrow('退货请单独开单')
  const sold = order(linesOf(shirt, [5]))
  deliver(prepare(shirt))
  const back = order(linesOf(shirt, [-3, -1]))
  const wish = order(linesOf(skirt, [2]))
  expect(back.settlementMoney).toBe(-320)
  // A return is an order with negative quantities and money. The list of overdue bills shows the
  // same four pieces as a positive number under its own type name.
  expect(row(back.id)).toMatchObject({totalNum: -4, sendNum: 0, restMoney: -320})
  const due = ask('overdue-getOverdueList').rows.find(({billNo}: Row) => billNo === back.billNo)
  expect(due).toMatchObject({bizTypeName: '客户退货', totalNum: 4})
  // One that waits for both is told of both.
  const [waiting] = view('listWaitDeliverByClient').rows
  // Five shirts and two skirts were ordered and the shirts are sent, so two wait to leave. The
  // four coming back are counted apart and not set off against them.
  expect(waiting).toMatchObject({clientId: client, num: 7, sendNum: 5, restNum: 2, backNum: 4})
  expect(view('listWaitDeliverBySpu').rows).toMatchObject([
    {restNum: 2, backNum: 0},
    {restNum: 0, backNum: 4},
  ])
  const keep = () =>
    ask('mat-product-saveFull', {
      jsonParam: {
        product: {
          id: shirt,
          name: '衬衫',
          code: 'T0',
          spec1Ids: String(cells[0]?.spec1Id),
          spec2Ids: String(cells[1]?.spec2Id),
        },
      },
    })
  // Keeping only red and L would drop red M and both blues, and red M stands on client orders.
  expect(keep).toThrow('客户订单，不能去掉')

  // The line waits for three to come back: 1 has the wrong sign for a return, and -4 is one more
  // than was announced.
  const cases: [number, string][] = [
    [1, '退货数量应小于0'],
    [-4, '发货数量多了1'],
  ]
  for (const [num, message] of cases) expect(() => deliver(prepare(shirt, [num, -1]))).toThrow(message)
  expect(stock()).toBe(5)
  const {id: came} = deliver(prepare(shirt, [-2, -1]))
  // Two of red M came back and raise its stock from 5 to 7. The one of red L counts in the order's
  // -3, with one piece still to come.
  expect([stock(), row(back.id)]).toMatchObject([7, {sendNum: -3, qzCaption: {deliverFlag: '部分发货'}}])
  const {ver} = books.find('salesOrder', back.id)
  const [line] = books.lines('salesOrder', 'details', back.id)
  // Gives back a function for expect to call. The second line is taken from position 1 after a 0,
  // which makes it red L, so only red M is lowered below the two that came.
  const change = (num: number) => () =>
    order([{id: line?.id, ...linesOf(shirt, [num])[0]}, linesOf(shirt, [0, -1])[1] ?? {}], {id: back.id, ver})
  expect(change(-1)).toThrow('已退货2，订单数量不能更少')
  expect(() => ask('trade-sales-order-deleteBill', {id: back.id})).toThrow('请先作废')

  // His money goes back as it came, and he can't be given more than that.
  const settle = (payMoney: number, {id} = back) =>
    ask('fin-client-pay-bill-saveFull', {
      jsonParam: {
        mainBean: {traderId: client, acctId},
        details: [{relBillId: id, relBillVer: books.bill(id).ver, payMoney}],
      },
    })
  for (const wrong of [-321, 10]) expect(() => settle(wrong)).toThrow('应退¥320')
  settle(-320)
  // The 320 leave the account, 1000 becoming 680, although one piece is still to come. The sale
  // keeps its own 400 open: a return is settled by itself.
  expect([row(back.id).restMoney, ask('fin-account-get', {id: acctId}).balMoney]).toEqual([0, 680])
  expect(row(sold.id).restMoney).toBe(400)
  // An order that was paid, and paid back, becomes no return: neither payment could be made void any more.
  const turn = (num: number, price: number) =>
    order(linesOf(skirt, [num], price), {id: wish.id, ver: books.bill(wish.id).ver})
  settle(160, wish)
  // At price 0 the 160 paid are all owed back. No sure is sent along here, and a request without
  // that field is saved without the question.
  turn(2, 0)
  settle(-160, wish)
  expect(() => turn(-2, 80)).toThrow('请先作废收款单')

  ask('trade-sales-deliver-deleteBill', {id: came})
  expect(stock()).toBe(5)
  // What was sold comes back, also when nobody makes it any more.
  books.setFlag('style', shirt, 0)
  // A disabled style can't be ordered, but the return after this is accepted.
  expect(() => order(linesOf(shirt, [1]))).toThrow('已停用')
  // What came at once is in stock at once.
  const atOnce = order(linesOf(shirt, [-1]), {}, {autoDeliver: '1', deliverInvId: store})
  expect([stock(), row(atOnce.id)]).toMatchObject([6, {sendNum: -1, qzCaption: {deliverFlag: '全部发货'}}])
  checkSums(db)
})

test('goods that are exchanged leave on one bill and come back on another, each under its own name', () => {
  const {ask, books, shirt, client, store, linesOf, order, prepare, deliver, cells} = selling()
  const acctId = books.save('finAccount', {mainBean: {typeId: 0, name: '现金', acctNo: '1', money: 1000}}).id
  order(linesOf(shirt, [12]))
  const back = order(linesOf(shirt, [-2]))
  // What comes back leaves again: there are ten beside it.
  const {id} = deliver(prepare(shirt))
  // The twelve and the two are confirmed in one request, which makes two bills. The id answered is
  // that of the bill that leaves. Twelve are possible with ten in stock because the two coming
  // back are counted too.
  const bills = ask('trade-sales-deliver-findBill', {wrapper: true}).rows
  expect(bills.map(({totalNum}: Row) => totalNum)).toEqual([12, -2])
  expect(bills[0].id).toBe(id)
  const flow = ask('inv-listForMatProductSpu', {matId: shirt, invId: store}).rows
  // The flow runs from the newest entry to the oldest and shows the return as its own movement.
  // The 40 are the purchase, ten of each of the four variants.
  expect(flow.map(({num}: Row) => num)).toEqual([-12, 2, 40])

  const sheetOf = (bill: 'salesOrder' | 'salesDeliver', billId: number) => publishBill(books, bill, billId).sheet
  const size = cells.map(({spec2Id}) => books.find('dict', spec2Id).codeName)[0]
  expect(sheetOf('salesDeliver', id)).toMatchObject({title: '发货单', sums: [['总数量', '12件']]})
  const note = sheetOf('salesDeliver', bills[1].id)
  // On paper a return has its own title and positive numbers, while the bill holds -2.
  expect(note).toMatchObject({title: '退货单', sums: [['总数量', '2件']]})
  expect(note.tables[0]).toMatchObject({head: ['颜色', size, '数量'], rows: [['大红', '2', '2']]})
  expect(note.facts).toContainEqual(['入库仓库', '成品一仓'])
  expect(note.facts.map(([name]) => name)).not.toContain('发货时间')
  const settled = {relBillId: back.id, relBillVer: books.bill(back.id).ver, payMoney: -100}
  ask('fin-client-pay-bill-saveFull', {jsonParam: {mainBean: {traderId: client, acctId}, details: [settled]}})
  expect(sheetOf('salesOrder', back.id)).toMatchObject({
    title: '客户退货单',
    sums: [
      ['总数量', '2件'],
      ['总金额', '¥160'],
      ['已退', '¥100'],
      ['应退', '¥60'],
    ],
  })
})

test('a client sends back what he got, at the price that he paid; more is asked about, and no void leaves too many', () => {
  const {ask, books, shirt, skirt, store, client, other, linesOf, order, prepare, deliver, cells} = selling()
  const acctId = books.save('finAccount', {mainBean: {typeId: 0, name: '现金', acctNo: '1'}}).id
  const lastPrice = (clientId = client) => ask('trade-sales-order-getLastPrice', {clientId, productId: shirt})
  expect(lastPrice()).toBeNull()
  const sold = order(linesOf(shirt, [6, 4], 100))
  ask('fin-client-pay-bill-save-by-salesOrder', {
    jsonParam: {orderId: sold.id, payMoney: 900, favorMoney: 100, acctId},
  })
  // The order was 1000 and 900 were paid, the rest being let off, so a shirt at 100 really cost
  // 90. The price is the client's own: the other one has none.
  expect([lastPrice(), lastPrice(other)]).toEqual([{price: 90}, null])
  // An order at 70 that was voided doesn't count as the last price.
  ask('trade-sales-order-deleteBill', {id: order(linesOf(shirt, [1], 70)).id})
  expect(lastPrice()).toEqual({price: 90})
  const gone = deliver(prepare(shirt))

  const back = (nums: number[], sure: unknown = '', style = shirt) => order(linesOf(style, nums, 90), {}, {sure})
  expect(() => back([-7])).toThrow('T0 大红 M码 已发6，退货共7')
  expect(() => back([0, 0, -1])).toThrow('T0 湖蓝 M码 已发0')
  // The answer in sure names the style it was given for. A yes for the shirt doesn't cover the
  // skirt, which is asked about again.
  expect(() => back([-1], shirt, skirt)).toThrow('T1 大红 M码 已发0，退货共1')
  const {billNo, id, ver} = back([-4])
  // Whose it is put right to has got none.
  const others = {id, ver, clientId: other}
  expect(() => order(linesOf(shirt, [-4], 90), others, {sure: ''})).toThrow('T0 大红 M码 已发0，退货共4')
  // All his returns count, whether they have come or not; what isn't touched by one is no question.
  expect(() => back([-3])).toThrow('已发6，退货共7')
  back([0, -1])
  // Four of red M and one of red L are on returns, and voiding the delivery would leave them
  // without a sale. Either variant may be named first, hence the pattern.
  expect(() => ask('trade-sales-deliver-deleteBill', {id: gone.id})).toThrow(/客户已退回[14]，请先作废退货单XS/)
  expect(billNo).toMatch(/^XS/)
  ask('trade-sales-order-deleteBill', {id})
  // Where he had sent back more than that before, nothing gets worse.
  back([-7, -4], shirt)
  // Seven of red M and five of red L are now announced back against six and four sent. That was
  // more than he got even before the void, so the void is no longer refused.
  ask('trade-sales-deliver-deleteBill', {id: gone.id})
  expect(ask('inv-matProductInvSkuRealTime', {matIds: shirt, pageSize: 0}).rows[0].invNum).toBe(10)
  expect(cells).toHaveLength(4)

  // What was bought goes after it has come back: then the delivery and its return don't wait for each other.
  for (const num of [10, -10]) order(linesOf(skirt, [num]), {}, {autoDeliver: '1', deliverInvId: store})
  // The purchase can go, since the ten skirts are back in stock. After it the stock is nothing, so
  // voiding the return alone would take out ten that aren't there; the sale has to be voided
  // first.
  ask('mat-product-pur-bill-deleteBill', {id: books.where('garmentPurBill', {flag: 1})[0]?.id})
  const [left, came] = books.where('salesDeliver', {flag: 1})
  expect(() => ask('trade-sales-deliver-deleteBill', {id: came?.id})).toThrow(`请先作废${left?.billNo}`)
  for (const bill of [left, came]) ask('trade-sales-deliver-deleteBill', {id: bill?.id})
})

test('five views of the open lines agree, by style and by client', () => {
  const {client, other, shirt, skirt, store, linesOf, order, view, prepare, deliver, ask, books} = selling()
  order([...linesOf(shirt, [3, 2]), ...linesOf(skirt, [4])])
  order(linesOf(shirt, [1]), {orderTime: today(-2)})
  order(linesOf(shirt, [7]), {orderTime: today(-8)})
  order(linesOf(shirt, [5]), {clientId: other})
  const gone = order(linesOf(skirt, [9]), {clientId: other})
  ask('trade-sales-order-deleteBill', {id: gone.id})
  deliver(prepare(skirt))
  // Open lines come oldest order first: the one from two days ago gives its single piece, then
  // today's gives two of its three red M and none of red L.
  deliver(prepare(shirt, [1, 2, 0]))
  books.setFlag('client', client, 0)

  const shown = ({rows}: Row, name: string) =>
    Object.fromEntries(rows.map((row: Row) => [row[name], [row.num, row.sendNum, row.restNum]]))
  // 3, 2 and 1 of the first client and 5 of the other make 11. The seven from eight days ago are
  // out of range, and skirts are missing because they are all sent or voided.
  const styles = {T0: [11, 3, 8]}
  // Ten are six shirts and four skirts; four skirts and three shirts are sent. The client was
  // disabled just before and is still listed, as his goods are still due.
  const clients = {云裳: [10, 7, 3], 简木: [5, 0, 5]}
  expect(shown(view('listWaitDeliverBySpu', {pageNo: 1, pageSize: 20}), 'matProductCode')).toEqual(styles)
  expect(shown(view('listWaitDeliverByClient'), 'clientName')).toEqual(clients)
  expect(shown(view('listClientBySpu', {productId: shirt}), 'name')).toEqual({云裳: [6, 3, 3], 简木: [5, 0, 5]})
  expect(shown(view('listSpuByClient', {clientId: client}), 'matProductCode')).toEqual({T0: [6, 3, 3]})
  expect(view('listWaitDeliverBySpu', {searchToken: '裙'}).rows).toEqual([])
  const ofClient = (clientId: number, productId = shirt) =>
    view('waitDeliverDetailByClientAndSpu', {clientId, productId, invId: store, pageSize: 0})
  const {orders, simpleProductInfo} = ofClient(client)
  expect(simpleProductInfo).toMatchObject({matProductId: shirt, spec1Names: '大红,湖蓝'})
  expect(orders.map(({details}: Row) => details.map((line: Row) => [line.restNum, line.invNum]))).toEqual([
    [
      [1, 7],
      [2, 10],
    ],
  ])
  expect(ofClient(client, skirt).orders).toEqual([])
  // Others' orders are nobody's to deliver.
  const theirs = prepare(shirt, [], other)
  // The lines are valid but belong to the other client's order. Only the header is changed, and
  // that is enough for a refusal.
  expect(() => deliver({...theirs, mainBean: {...theirs.mainBean, clientId: client}})).toThrow('这个客户')
})

test('a client reads his order and his delivery on a page of his phone, without what is none of his business', async () => {
  const {house, url, close} = await startServer()
  const {books, owner} = asOwner(house)
  const [sessionId, answer] = [startSession(house.db, owner), createApi(house, operations)]
  const asked = (apiKey: string, fields: Row) => {
    // Goes through the request layer as an app would, with a session and a key. A negative code
    // becomes an exception, so sellingIn works with this ask as it does with the factory's own.
    const {code, msg, data} = answer({apiKey: `qz-fact-${apiKey}`, sessionId, ...fields}, {address: `${url}/`, ip: ''})
    if (code < 0) throw new Error(msg)
    return data
  }
  const ask = (operation: string, fields: Row = {}) => asked(`erp-${operation}`, fields)
  const {shirt, linesOf, order, prepare, deliver} = sellingIn({ask, books})
  const {id, billNo} = order(linesOf(shirt, [3, 2]).reverse(), {remark: '<b>欠款多</b>'})
  const delivery = deliver(prepare(shirt))

  const {share} = ask('trade-sales-order-shareOrder', {id})
  expect(share).toMatchObject({title: expect.stringContaining('客户订单'), desc: `云裳 ${billNo}`})
  expect(house.outbox.entries[0]).toMatchObject({kind: '分享', to: '云裳', url: share.url})
  const page = await (await fetch(share.url)).text()
  for (const text of [billNo, 'T0 衬衫', '大红', '>400']) expect(page).toContain(text)
  // Where only the link is sent, chats ask the page for its card.
  expect(page).toContain(`og:description" content="${share.desc}"`)
  // The lines were saved in reverse, red L before red M, yet the page shows M with its 3 first: it
  // sorts by itself.
  expect(page.indexOf('>3<')).toBeLessThan(page.indexOf('>2<'))
  expect(page).not.toMatch(/欠款|成品一仓|厂长/)
  const {headers} = await fetch(`${share.url}.pdf`)
  expect(headers.get('content-type')).toBe('application/pdf')
  expect(decodeURIComponent(headers.get('content-disposition') ?? '')).toContain(`客户订单 ${billNo}.pdf`)
  // Whatever is written behind a link, it leads a client neither to the app nor to a program's words.
  for (const more of ['/', '，请查收']) expect(await (await fetch(share.url + more)).text()).toContain(billNo)
  expect(await (await fetch(`${share.url}/x`)).text()).toContain('链接已失效')
  // The two bytes are the start of a character that takes three in UTF-8, as when a chat cuts a
  // link short.
  expect(await (await fetch(`${share.url}%E8%AF`)).text()).toContain('链接不完整')
  const {share: shared} = asked('ero-trade-sales-deliver-share', {id: delivery.id})
  const note = await (await fetch(shared.url)).text()
  expect(note).toContain('发货单')
  expect(note).not.toMatch(/>400|单价|成品一仓/)
  // Whoever opens it later sees the bill as it is then.
  asked('erp-trade-sales-deliver-deleteBill', {id: delivery.id})
  // Seven at 80 make 560. The link is the one shared before the change, and it needs no new
  // sharing.
  order(linesOf(shirt, [7]), {id, ver: books.find('salesOrder', id).ver})
  expect(await (await fetch(share.url)).text()).toContain('>560')
  ask('trade-sales-order-deleteBill', {id})
  expect(await (await fetch(share.url)).text()).toContain('客户订单已作废')
  expect(await (await fetch(shared.url)).text()).toContain('发货单已作废')
  // Of an order that was paid he reads what he was given and what is left.
  const paid = order(linesOf(shirt, [3, 2]))
  const acctId = books.save('finAccount', {mainBean: {typeId: 3, name: '基本户', acctNo: '6222'}}).id
  ask('fin-client-pay-bill-save-by-salesOrder', {jsonParam: {orderId: paid.id, payMoney: 300, favorMoney: 0.5, acctId}})
  expect(publishBill(books, 'salesOrder', paid.id).sheet.sums).toEqual([
    ['总数量', '5件'],
    ['总金额', '¥400'],
    ['优惠', '¥0.50'],
    ['已收', '¥300'],
    ['待收', '¥99.50'],
  ])
  // Moves every document 91 days back, and links that old are no longer opened.
  house.db.exec(`update document set at = '${now(-91)}'`)
  expect(await (await fetch(share.url)).text()).toContain('链接已失效')
  expect((await fetch(`${url}/document/unknown`)).status).toBe(404)
  // What goes wrong is told to whoever opens a link in words, too.
  house.db.exec(`update document set at = '${now()}', content = json_set(content, '$.id', 0)`)
  // The time was set to now again, so the link is valid. Its content points to bill 0, which makes
  // reading it fail, and the browser gets a page with a heading.
  expect(await (await fetch(share.url, {headers: {accept: 'text/html'}})).text()).toContain('<h1>现在打不开')
  await close()
})

test('links that were shared before they followed their bills do so now', () => {
  const factory = testFactory()
  const {db, books, house} = factory
  const {shirt, linesOf, order} = sellingIn(factory)
  const {id} = order(linesOf(shirt, [3, 2]))
  const {billNo, factoryId} = books.find('salesOrder', id)
  // The old form holds the finished sheet itself. Only the title and number in it, and the factory
  // on the row, tie it to the order.
  const old = {kind: 'sheet', title: '客户订单', no: billNo, facts: [], tables: []}
  for (const token of ['a', 'b'])
    db.run(
      sql`insert into document values(${token}, ${factoryId}, ${JSON.stringify({...old, company: token})}, ${now()})`,
    )
  // Has to run before the order is voided below, so that the void shown afterwards can only come
  // from the bill and not from what was stored. Two links to one order are both carried over.
  carryLinksOver(db)
  books.setFlag('salesOrder', id, -1)
  const shown = ['a', 'b'].map(token => published(db, token)).map(found => found && contentOf(house, found))
  expect(shown).toMatchObject([{no: billNo, isVoid: true}, {isVoid: true}])
})
