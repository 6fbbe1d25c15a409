/*
 * Takes production plans from draft to void on a test server and checks their states, amounts and
 * refusals. A shared set-up makes the style and gives back helpers that save a plan, stock its
 * garments in and read it again. Each test has a factory of its own, but within a test the steps
 * build on one another and can't be reordered. A plan's flag is 0 for a draft, 1 in production, 3
 * when finished and -1 when void. Requests give plain amounts, while prices and ordered amounts
 * read straight from the tables are in ten-thousandths.
 */
import {expect, test} from 'vitest'
import {planSheet} from '../../server/docs/planSheet'
import {seed} from '../../server/seed'
import {type Row, sql} from '../../server/store/db'
import {today} from '../../server/time'
import {type TestFactory, testFactory} from './factory'
import {checkPlanNumbers} from './planNumbers'

/** A style in two colours and two sizes with a process of its own, a client and a warehouse for garments. */
function planData({ask, books, db}: TestFactory) {
  const entry = (typeId: string, codeName: string) => books.save('dict', {mainBean: {typeId, codeName}}).id
  const colors = ['黑色', '本白'].map(name => entry('601', name))
  const sizes = ['S', 'M'].map(name => entry('605', name))
  const processes = ['裁剪', '车缝'].map(name => books.save('process', {mainBean: {name}}).id)
  // The order of the details is the order of work, and later tests expect the processes back in
  // it.
  const flow = books.save('processFlow', {
    mainBean: {name: '全流程'},
    details: processes.map(processId => ({processId})),
  })
  // Handed back without an id, so that a test can save the style again by spreading it and adding
  // productId. The ids are joined by commas because the style keeps its colours and sizes as text.
  const product = {code: 'A1', name: '衬衫', spec1Ids: colors.join(), spec2Ids: sizes.join(), processesFlowId: flow.id}
  const productId: number = ask('mat-product-saveFull', {jsonParam: {product}}).id
  const invId = books.save('inventory', {mainBean: {name: '成品仓', typeId: 4}}).id
  const [black, white] = colors
  const [small, medium] = sizes
  // One amount is text and the other a number. Both are accepted, and together they make the 50
  // pieces that the tests expect of a new plan.
  const products = [
    {spec1Id: black, spec2Id: small, num: '30'},
    {spec1Id: white, spec2Id: medium, num: 20},
  ]
  // `more` changes the plan itself, `lines` its colours and sizes, and `beside` what travels next
  // to them, such as orderDemandIds or restWaits. The delivery date can be replaced too, as `more`
  // is spread after it.
  const newPlan = (more: Row = {}, lines: Row[] = products, beside: Row = {}): number =>
    ask('produce-plan-saveFull', {
      jsonParam: {producePlan: {productId, plannedDeliveryDate: today(3), ...more}, products: lines, ...beside},
    }).id
  const row = (id: number): Row => ask('produce-plan-findBill', {wrapper: 'true', id, extendPartBit: 16}).rows[0]
  /** Of a plan whose processes nobody tells of. */
  const stockIn = (planId: number, num: number, more: Row = {}) => {
    // This takes the processes away for good, so a test that looks at them must do so before it
    // stocks in. A draft has flag 0 and keeps them, so a refused attempt on a draft doesn't spoil
    // the plan for later.
    db.run(sql`delete from producePlan_processes where billId = ${planId} and ${row(planId).flag} > 0`)
    // `more` is spread last and can replace the amount as well as the colour, size or quality:
    // products[1] given there brings its own 20.
    const line = {producePlanId: planId, productId, invId, qualityFlag: 1, ...products[0], num, ...more}
    return ask('trade-inv-produce-plan-saveFull', {
      jsonParam: {mainBean: {producePlanId: planId, recorderId: '', rem: ''}, details: [line]},
    }).id
  }
  return {product, productId, processes, flow, products, invId, newPlan, stockIn, row}
}

test('a plan goes from state to state, and nowhere else', () => {
  const factory = testFactory()
  const {ask} = factory
  const {newPlan, row, stockIn} = planData(factory)
  const id = newPlan()
  // Gives a function, so that expect can call it for a refusal and the test can call it for the
  // new flag. The flag is read from the plan after the step, not from the step's answer.
  const to = (step: string) => () => ask(`produce-plan-${step}`, {id}) && row(id).flag
  // A draft shows no processes yet, though its style has two; they appear once it is in
  // production.
  expect(row(id)).toMatchObject({flag: 0, plannedNum: 50, processProgress: []})
  expect(() => stockIn(id, 1)).toThrow('未生效')
  expect(to('finish')).toThrow('未生效')
  expect([to('makeEffective')(), to('makeIneffective')(), to('makeEffective')()]).toEqual([1, 0, 1])
  expect(to('makeEffective')).toThrow('生产中')
  // Asked for again, since the answer was lost, it has been done, unless somebody has undone it since.
  const seen = {id, ver: row(id).ver}
  // Sends the same version each time. The second call finds the plan a draft already and passes;
  // once the plan has been made effective again, that version is out of date and the call is
  // refused.
  const undo = () => ask('produce-plan-makeIneffective', seen)
  for (let i = 0; i < 2; i++) undo()
  expect(to('makeEffective')()).toBe(1)
  expect(undo).toThrow('刚刚有人修改过')
  expect(row(id).processProgress).toMatchObject([{processName: '裁剪', outNum: 0}, {processName: '车缝'}])

  // While a stock-in bill refers to the plan, it can neither become a draft again nor be void. The
  // bill has to be deleted before the plan can go on.
  const bill = stockIn(id, 1)
  expect(to('makeIneffective')).toThrow('以此为依据')
  expect(to('delete')).toThrow('以此为依据')
  ask('trade-inv-produce-plan-deleteBill', {id: bill})
  expect(to('finish')()).toBe(3)
  // What was still outside comes in.
  ask('trade-inv-produce-plan-deleteBill', {id: stockIn(id, 1)})
  expect(() => ask('produce-plan-modifyProducePlan', {jsonParam: {id, plannedDeliveryDate: today()}})).toThrow('已结束')
  expect(to('delete')()).toBe(-1)
  expect(to('delete')).toThrow('已作废')
})

test('a finished plan still shows the pieces of a colour in which its style no longer comes', () => {
  const factory = testFactory()
  const {ask} = factory
  const {newPlan, product, productId} = planData(factory)
  const id = newPlan()
  // The plan has to be finished, not just effective: a style can't give up a colour that a plan in
  // production needs.
  for (const step of ['makeEffective', 'finish']) ask(`produce-plan-${step}`, {id})
  const [black, white] = product.spec1Ids.split(',')
  ask('mat-product-saveFull', {jsonParam: {product: {...product, id: productId, spec1Ids: white}}})
  // The style's present colours come first and those found in the plan alone follow, so black
  // moves from the first place to the last.
  const shown = {spec1Ids: `${white},${black}`, spec1Names: '本白,黑色'}
  const {products, simpleProductInfo} = ask('produce-plan-getFull', {id, partBit: 3})
  expect([products.length, simpleProductInfo]).toMatchObject([2, shown])
  expect(ask('produce-plan-record-produceRecordDetail', {producePlanId: id}).simpleProductInfo).toMatchObject(shown)
})

test('what comes into stock counts for the plan, by colour and size, until it is void', () => {
  const factory = testFactory()
  const {ask} = factory
  const {newPlan, row, stockIn, productId, invId, products} = planData(factory)
  const id = newPlan()
  ask('produce-plan-makeEffective', {id})
  const stock = () => ask('inv-matProductInvSkuRealTime', {matId: productId, invId, pageSize: 0, wrapper: true}).rows
  const [{spec1Id, spec2Id} = {}] = products

  // Both lots count as delivered, 12 + 3 = 15, which leaves 35 of 50. The second quality is kept
  // as defects and stays out of the stock figure of 12.
  const first = stockIn(id, 12)
  stockIn(id, 3, {qualityFlag: 2})
  expect(stock()).toMatchObject([{matId: productId, invId, spec1Id, spec2Id, invNum: 12, defectNum: 3}])
  expect(ask('inv-invRealTimeSum').matProductInvNum).toBe(12)
  expect(row(id)).toMatchObject({deliveryNum: 15, deliveryDiffNum: 35, qzCaption: {deliveryFlag: '部分入库'}})
  expect(ask('produce-plan-getFull', {id, partBit: 2}).products).toMatchObject([
    {num: 30, deliveryNum: 15},
    {num: 20, deliveryNum: 0},
  ])

  // With 15 of 30 in stock, 16 more would make 31, one too many. Black in the second size isn't in
  // the plan at all, which is refused for its own reason.
  expect(() => stockIn(id, 16)).toThrow('多了1')
  expect(() => stockIn(id, 1, {spec2Id: products[1]?.spec2Id})).toThrow('没有这个颜色和尺码')
  const unlimited = {code: 'process_plan_can_inv_by_unlimited', val: '1'}
  factory.books.save('parameter', {mainBean: unlimited})
  // The parameter lifts the limit on the amount, so 31 of 30 pass. A colour and size that the plan
  // doesn't have are still refused.
  stockIn(id, 16)
  expect(() => stockIn(id, 1, {spec2Id: products[1]?.spec2Id})).toThrow('没有这个颜色和尺码')
  stockIn(id, 20, products[1])
  // 31 + 20 = 51 are in for 50 ordered, and the surplus piece leaves 0 to come, not -1. Without
  // the first 12 there are 39, and 11 are still to come.
  expect(row(id)).toMatchObject({deliveryNum: 51, deliveryDiffNum: 0, qzCaption: {deliveryFlag: '全部入库'}})
  ask('trade-inv-produce-plan-deleteBill', {id: first})
  expect(row(id)).toMatchObject({deliveryNum: 39, deliveryDiffNum: 11})
})

test('a plan asks for what its production records add up to', () => {
  const factory = testFactory()
  const {ask, books, db} = factory
  const {newPlan, row, stockIn, product, productId, products} = planData(factory)
  const [black, white] = products
  // An order of 5 from a new client, whose name is numbered by the clients there are so far and so
  // differs from call to call. Without localSpuId the order stays unmatched with a style.
  const demand = (localSpuId?: number) => {
    const name = `店${books.where('client', {}).length}`
    const clientId = books.save('client', {mainBean: {name}}).id
    const local = localSpuId && {localSpuId, localSpec1Id: black?.spec1Id, localSpec2Id: black?.spec2Id}
    return books.save('orderDemand', {mainBean: {clientId, num: 5, ...local}}).id
  }
  const planId = newPlan()
  ask('produce-plan-makeEffective', {id: planId})
  // Adds a record to the plan, or replaces the lines of an existing one when `more` brings its id
  // and version.
  const order = (details: Row[], more: Row = {}, beside: Row = {}) =>
    ask('produce-plan-record-replenishPlan', {jsonParam: {mainBean: {planId, ...more}, details, ...beside}})
  const orderDemandIds = [demand(productId)]
  // The white line has an empty amount and is left out, so the plan grows from 50 to 55.
  const second = order(
    [
      {...black, num: 5},
      {...white, num: ''},
    ],
    {remark: '补单'},
    {orderDemandIds},
  )
  expect(row(planId).plannedNum).toBe(55)
  // Refused are an order that a record already makes, one not matched with a style, and a colour
  // given as a size. None of them leaves a record: the list below has two, and toMatchObject
  // compares the length of an array as well.
  expect(() => order([black ?? {}], {}, {orderDemandIds})).toThrow('已经下过')
  expect(() => order([black ?? {}], {}, {orderDemandIds: [demand()]})).toThrow('还没有关联款号')
  expect(() => order([{...black, spec2Id: black?.spec1Id}])).toThrow('“黑色”不是尺码')

  const records = () => ask('produce-plan-record-listByPlan', {planId, pageSize: 0, wrapper: true}).rows
  expect(records()).toMatchObject([
    {recordSeq: 2, totalNum: 5, editable: 1, remark: '补单'},
    {recordSeq: 1, totalNum: 50},
  ])
  stockIn(planId, 33)
  const edit = (num: number, ver: number) => order([{...black, num}], {id: second.id, ver})
  // 30 from the first record and 2 from this one make 32, fewer than the 33 in stock. With 3 they
  // make exactly 33 and pass; without the record just 30 would be left.
  expect(() => edit(2, second.ver)).toThrow('已入库33，下单数量不能更少')
  const {ver} = edit(3, second.ver)
  // The edit to 3 gave the record a new version, so the one from before is refused. The version
  // answered then still serves for the edit to 10, as the refused attempts changed nothing.
  expect(() => edit(4, second.ver)).toThrow('刷新')
  expect(() => ask('produce-plan-record-delete', {id: second.id})).toThrow('已入库33')
  edit(10, ver)
  expect(ask('produce-plan-getFull', {id: planId, partBit: 2}).products).toMatchObject([
    {...black, num: 40, deliveryNum: 33},
    {...white, num: 20, deliveryNum: 0},
  ])

  // With 33 in stock the record couldn't give up its black pieces, which the next steps need it to
  // do.
  ask('trade-inv-produce-plan-deleteBill', {id: db.get(sql`select id from planStockIn`)?.id})
  // What a client has ordered waits while its record doesn't make it, and is taken again with it, unless another has it.
  const [taken = 0] = orderDemandIds
  // The order's own flag, 1 while a record makes it and 0 while it waits, beside the count of what
  // waits.
  const states = () => [books.find('orderDemand', taken).flag, ask('client-order-demand-getWaitHandleSpuCount').val]
  // The version is read afresh, as an edit changes it. The single line replaces whatever the
  // record had before.
  const make = (line: Row) => order([line], {id: second.id, ver: books.find('planRecord', second.id).ver})
  // Another one waits to be matched with a style.
  expect(states()).toEqual([1, 1])
  make({...white, num: 10})
  expect(states()).toEqual([0, 2])
  make({...black, num: 10})
  expect(states()).toEqual([1, 1])
  make({...white, num: 10})
  // A third record takes the order by its id while the second makes white. When the second goes
  // back to black, the order stays where it is.
  const third = order([{...black, num: 5}], {}, {orderDemandIds})
  make({...black, num: 10})
  expect(books.find('orderDemand', taken)).toMatchObject({flag: 1, recordId: third.id})
  ask('produce-plan-record-delete', {id: third.id})
  // The third record is gone, yet making black isn't enough to bring the order back to the second
  // one. The next call has to name it again.
  make({...black, num: 10})
  expect(states()).toEqual([0, 2])
  order([{...black, num: 10}], {id: second.id, ver: books.find('planRecord', second.id).ver}, {orderDemandIds})
  ask('produce-plan-delete', {id: planId})
  // The plan's void takes its records along, and none can be edited any more. The third one,
  // deleted earlier, is still in the list.
  expect(records().map((record: Row) => [record.flag, record.editable])).toEqual([
    [-1, 0],
    [-1, 0],
    [-1, 0],
  ])
  expect(books.find('orderDemand', orderDemandIds[0] ?? 0).flag).toBe(0)
  // Progress has to be back at zero for everything, so a row left over by one of the edits above
  // would show here.
  expect(db.all(sql`select * from progress where num <> 0`)).toEqual([])
  expect(() => order([black ?? {}])).toThrow('已作废')
  const {id: otherStyle} = ask('mat-product-saveFull', {jsonParam: {product: {...product, code: 'A2'}}})
  // This order is matched, but with another style than that of the plan.
  expect(() => newPlan({}, products, {orderDemandIds: [demand(otherStyle)]})).toThrow('不是这个款号的')
})

test('what a record doesn’t make of a client’s order waits or is dropped, as its user says', () => {
  const factory = testFactory()
  const {ask, answer, books, sessionId} = factory
  const {productId, products} = planData(factory)
  const [{spec1Id: localSpec1Id, spec2Id: localSpec2Id} = {}] = products
  // An order names its colour and size with the local keys, a plan's line without them. Both mean
  // the same cell here.
  const cell = {spec1Id: localSpec1Id, spec2Id: localSpec2Id}
  const clientId = books.save('client', {mainBean: {name: '云裳'}}).id
  // The amount is part of partnerOrderDetailId, so a rest that was split off can be traced to its
  // order.
  const order = (num: number) =>
    books.save('orderDemand', {
      mainBean: {clientId, num, localSpuId: productId, localSpec1Id, localSpec2Id, partnerOrderDetailId: `L${num}`},
    }).id
  const orderDemandIds = [order(75), order(20)]
  const waiting = () =>
    ask('client-order-demand-listBySpu', {pageNo: 1, pageSize: 20}).rows.map((row: Row) => row.num as number)
  const plan = {productId, plannedDeliveryDate: today(3)}
  // Meant for `answer` and not for `ask`, because the reply can be a question whose message and
  // choices the test has to read.
  const first = (num: number, more: Row = {}) => ({
    apiKey: 'qz-fact-erp-produce-plan-saveFull',
    sessionId,
    jsonParam: {producePlan: plan, products: [{...cell, num}], orderDemandIds, ...more},
  })
  // He was disabled since: what he ordered before is made all the same.
  books.setFlag('client', clientId, 0)
  // A plan that names the disabled client passes with his orders attached and is refused without
  // them.
  const his = (more: Row = {}) => {
    const jsonParam = {producePlan: {...plan, clientId}, products: [{...cell, num: 95}], ...more}
    return ask('produce-plan-saveFull', {jsonParam}).id
  }
  const made = his({orderDemandIds})
  expect(() => his()).toThrow('“云裳”已停用')
  ask('produce-plan-delete', {id: made})

  // 75 + 20 = 95 are ordered and 79 made, so 16 are in question. With an empty `sure` the server
  // asks instead of deciding, and nothing is saved by that: the 95 still wait.
  const asked = answer(first(79, {sure: ''}))
  expect(asked).toMatchObject({msgId: 'asks', msg: '黑色 S 订95，只做79\n客户订的其余16件怎么办？'})
  expect(waiting()).toEqual([95])
  // The first choice carries the fields that let the rest wait. The same request is sent again
  // with them added after `sure`, so they win.
  const [{answer: waits}] = asked.data.choices
  const planId = answer(first(79, {sure: '', ...waits})).data.id
  expect(waiting()).toEqual([16])
  // The orders are filled in turn: 75 whole, then 4 of the 20. The 16 that wait therefore come
  // from L20 and carry its number with something added.
  const [{partnerOrderDetailId} = {partnerOrderDetailId: ''}] = books.where('orderDemand', {flag: 0})
  expect(partnerOrderDetailId).toMatch(/^L20-/)

  const [{id = 0} = {}] = books.where('planRecord', {planId})
  // Changes the plan's one record, with the version it has now, and tells what waits afterwards.
  const edit = (num: number, more: Row = {}) => {
    const mainBean = {id, planId, ver: books.find('planRecord', id).ver}
    ask('produce-plan-record-replenishPlan', {jsonParam: {mainBean, details: [{...cell, num}], ...more}})
    return waiting()
  }
  // The record holds 79 of the orders by now, so the question is about those and no longer about
  // 95.
  expect(() => edit(4, {sure: ''})).toThrow('订79，只做4')
  // 4 of the 75 stay with the record. The other 71 and the whole 20 wait, together 91.
  expect(edit(4, {restWaits: 1})).toEqual([91])
  // It has back what nobody else has taken meanwhile.
  const takeRest = (num: number): number => {
    // The table keeps amounts in ten-thousandths, so a rest of 71 is found as 710_000.
    const rest = books.where('orderDemand', {flag: 0}).find(demand => demand.num === num * 10_000)?.id
    const jsonParam = {producePlan: plan, products: [{...cell, num}], orderDemandIds: [rest]}
    return ask('produce-plan-saveFull', {jsonParam}).id
  }
  ask('produce-plan-delete', {id: takeRest(71)})
  // The 71 were with another plan, but that is void, so the record can take them back. At 75 it
  // leaves 20 waiting, at 4 again 91.
  expect([edit(75), edit(4, {restWaits: 1})]).toEqual([[20], [91]])
  // Now the 71 stay with the other plan, and this record can grow from its 4 by the 20 alone: 14
  // leave 10 waiting. At 95 nothing waits, though 71 of the pieces are the other plan's.
  const other = takeRest(71)
  expect(waiting()).toEqual([20])
  expect(edit(14)).toEqual([10])
  expect(edit(95)).toEqual([])
  // With restWaits 0 the rest is dropped instead of waiting. That is an answer already, so the
  // empty `sure` raises no question.
  expect(edit(5, {restWaits: 0, sure: ''})).toEqual([])
  // That was decided before.
  expect(edit(6, {sure: ''})).toEqual([])
  // With both plans void, what was dropped waits again as well, and the 95 are complete.
  for (const id of [planId, other]) ask('produce-plan-delete', {id})
  expect(waiting()).toEqual([95])
  // What was split is one order again, where nobody else had a part of it.
  const again = answer(first(10)).data.id
  expect(books.where('orderDemand', {})).toHaveLength(4)
  ask('produce-plan-delete', {id: again})
  expect(books.where('orderDemand', {})).toHaveLength(3)
})

test('an order that a plan left, and another had for a while, is made once', () => {
  const factory = testFactory()
  const {ask, books} = factory
  const {productId, products, newPlan} = planData(factory)
  const [{spec1Id, spec2Id} = {}] = products
  const clientId = books.save('client', {mainBean: {name: '云裳'}}).id
  const goods = {localSpuId: productId, localSpec1Id: spec1Id, localSpec2Id: spec2Id}
  const orderDemandIds = [6, 4].map(num => books.save('orderDemand', {mainBean: {clientId, num, ...goods}}).id)
  const line = (num: number) => [{spec1Id, spec2Id, num}]
  const plans = [newPlan({}, line(10), {orderDemandIds})]
  // Changes the first record found for the plan, lets the rest wait and answers the waiting
  // amounts.
  const make = (planId: number | undefined, num: number) => {
    const [{id, ver} = {id: 0, ver: 0}] = books.where('planRecord', {planId})
    const jsonParam = {mainBean: {id, planId, ver}, details: line(num), restWaits: 1}
    ask('produce-plan-record-replenishPlan', {jsonParam})
    return ask('client-order-demand-listBySpu', {}).rows.map((row: Row) => row.num)
  }
  // The second one is left whole, twice.
  expect(make(plans[0], 6)).toEqual([4])
  // 5 are made for an order of 4, which nobody objects to. Cut down to 1, the plan keeps one piece
  // of the order and 3 wait.
  plans.push(newPlan({}, line(5), {orderDemandIds: orderDemandIds.slice(1)}))
  expect(make(plans[1], 1)).toEqual([3])
  ask('produce-plan-delete', {id: plans[1]})
  plans.push(newPlan({}, line(4), {orderDemandIds: orderDemandIds.slice(1)}))
  ask('produce-plan-delete', {id: plans[2]})
  // Back at 10, the first plan takes the 4 again without being told. A part left over from the
  // split into 1 and 3 would still be waiting here.
  expect(make(plans[0], 10)).toEqual([])
})

test('what was left of a client’s order, and linked anew, is made by the record that makes it', () => {
  const factory = testFactory()
  const {ask, books} = factory
  const {productId, products, newPlan} = planData(factory)
  const [cell = {}, other = {}] = products.map(({spec1Id, spec2Id}) => ({spec1Id, spec2Id}))
  const local = ({spec1Id, spec2Id}: Row) => ({localSpec1Id: spec1Id, localSpec2Id: spec2Id})
  const clientId = books.save('client', {mainBean: {name: '云裳'}}).id
  const mainBean = {clientId, num: 10, localSpuId: productId, ...local(cell)}
  const id = books.save('orderDemand', {mainBean}).id
  // 4 of the 10 are made, and the other 6 become an order of their own that points to the first
  // one by restOf.
  const planId = newPlan({}, [{...cell, num: 4}], {orderDemandIds: [id], restWaits: 1})
  const [rest = {id: 0}] = books.where('orderDemand', {restOf: id})
  // Made and made void at once. Having been with another plan, the 6 stay a separate order and can
  // be matched on their own.
  ask('produce-plan-delete', {id: newPlan({}, [{...cell, num: 6}], {orderDemandIds: [rest.id]})})
  // The rest moves to the second colour and size, so the two parts of one order now ask for
  // different cells.
  books.save('orderDemand', {mainBean: {id: rest.id, ...local(other)}}, {keepsAll: true})
  const [record = {id: 0, ver: 0}] = books.where('planRecord', {planId})
  // 6 of the first cell are enough for the 4 that stayed, and 6 of the second for the rest. The
  // request names no orders, yet the record has to end up with both.
  const details = [cell, other].map(line => ({...line, num: 6}))
  ask('produce-plan-record-replenishPlan', {jsonParam: {mainBean: {id: record.id, planId, ver: record.ver}, details}})
  expect(books.where('orderDemand', {flag: 1, recordId: record.id})).toHaveLength(2)
})

test('what clients’ shops order is matched with a style once, and waits by client until a plan makes it', () => {
  const factory = testFactory()
  const {ask, books} = factory
  const {newPlan, product, productId, products} = planData(factory)
  const [{spec1Id, spec2Id} = {}] = products
  const clients = ['云裳', '暖衣阁'].map(name => books.save('client', {mainBean: {name}}).id)
  const theirs = {partnerSpuCode: 'HF1', partnerSpuName: '门店衬衫', partnerSpec1Name: '墨', partnerOrderDate: today()}
  // `client` is an index into the list of clients. Style, colour and date are the same for these
  // orders, so they differ in client, size name and amount.
  const order = (client: number, partnerSpec2Name: string, num: number) =>
    books.save('orderDemand', {mainBean: {...theirs, clientId: clients[client], partnerSpec2Name, num}}).id
  // The first two agree in everything but the amount, so matching one has to match the other as
  // well. The third differs in size and the fourth in client, and both must stay unmatched.
  const [first, again, larger, other] = [order(0, '小', 5), order(0, '小', 7), order(0, '大', 1), order(1, '小', 9)]
  const waiting = (more: Row = {}) =>
    ask('client-order-demand-list', {flag: 0, pageSize: 0, wrapper: true, ...more}).rows
  const idsOf = (rows: Row[]) => rows.map(({id}) => id).sort()
  expect(waiting({searchToken: 'HF1'})[0]).toMatchObject({spuLinkFlag: 0, localSpuId: 0})

  // Matches an order with black in the first size unless `more` says otherwise. Ids are sent as
  // text here, while the tests compare them as numbers.
  const link = (orderDemandId: number, more: Row = {}) =>
    ask('client-sku-link-doSkuLinkByOrderDemand', {
      orderDemandId: String(orderDemandId),
      localSpuId: productId,
      localSpec1Id: String(spec1Id),
      localSpec2Id: String(spec2Id),
      ...more,
    })
  // A missing size is refused, and so is a colour in its place.
  expect(() => link(first, {localSpec2Id: ''})).toThrow('请选择要关联的颜色尺码')
  expect(() => link(first, {localSpec2Id: spec1Id})).toThrow('不是')
  link(first)
  expect(idsOf(waiting({spuLinkFlag: '1'}))).toEqual([first, again])
  expect(idsOf(waiting({spuLinkFlag: 0}))).toEqual([larger, other])
  // Another one only from a phone that shows what is meant by now; then it is another one for the client's others too.
  const large = {localSpec2Id: products[1]?.spec2Id}
  expect(() => link(again, large)).toThrow('刚刚已关联为')
  // `seen` is the match as it stands, written style_colour_size. With it the change passes and
  // moves both orders of the client to the other size.
  link(again, {...large, seen: [productId, spec1Id, spec2Id].join('_')})
  expect(waiting({spuLinkFlag: 1}).map((row: Row) => row.localSpec2Id)).toEqual(
    [large, large].map(to => to.localSpec2Id),
  )
  // `seen` has to name the other size by now, since that is the present match. Without a size in
  // `more` the orders go back to the first one.
  link(first, {seen: [productId, spec1Id, large.localSpec2Id].join('_')})
  link(other)

  const byClient = () => ask('client-order-demand-findProductList', {productId, pageSize: 0, wrapper: true}).rows
  // 5 + 7 = 12 stand under one client, but each order keeps its own line, though colour and size
  // are the same.
  expect(byClient()).toMatchObject([
    {clientId: clients[0], num: 12, qzCaption: {clientId: '云裳'}, products: [{spec1Id, spec2Id, num: 5}, {num: 7}]},
    {clientId: clients[1], num: 9},
  ])
  // One line of 12 covers both orders, so this client leaves the list. From then on their match
  // can't be changed.
  newPlan({}, [{spec1Id, spec2Id, num: 12}], {orderDemandIds: [first, again]})
  expect(byClient()).toMatchObject([{clientId: clients[1]}])
  expect(waiting({flag: 1})).toHaveLength(2)
  expect(() => link(first)).toThrow('已经下过生产计划')
  // What is known once needs no matching again.
  order(0, '小', 3)
  expect(byClient()).toMatchObject([{clientId: clients[1]}, {clientId: clients[0], num: 3}])

  // The style keeps the colour for them, and for what was sold and isn't delivered yet.
  const keep = (spec1Ids: unknown) => () =>
    ask('mat-product-saveFull', {jsonParam: {product: {...product, id: productId, spec1Ids}}})
  const [, white] = products
  // A style with just white would lose black, for which orders wait. One with just black is
  // refused while a white piece is sold, and passes once that sale is deleted.
  expect(keep(white?.spec1Id)).toThrow('客户订单，不能去掉')
  const sold = {mainBean: {clientId: clients[0]}, details: [{...white, productId, num: 1, price: 80}]}
  const {id} = ask('trade-sales-order-saveFull', {jsonParam: sold})
  expect(keep(spec1Id)).toThrow('客户订单，不能去掉')
  ask('trade-sales-order-deleteBill', {id})
  keep(spec1Id)()
})

test('a plan keeps what it was made with, and takes no nonsense', () => {
  const factory = testFactory()
  const {ask, books} = factory
  const {newPlan, row, productId, product, products, processes, flow} = planData(factory)
  const line: Row = {...products[0]}
  // Each entry breaks one rule: no lines, an amount of nothing, a fraction, a negative amount, the
  // same cell twice, and a size where the colour belongs.
  for (const [lines, message] of [
    [[], '请输入下单数量'],
    [[{...line, num: 0}], '请输入下单数量'],
    [[{...line, num: 1.5}], '应为整数'],
    [[{...line, num: -1}], '不能小于0'],
    [[line, line], '重复'],
    [[{...line, spec1Id: line.spec2Id}], '不是颜色'],
  ] as const)
    expect(() => newPlan({}, [...lines])).toThrow(message)
  const client = books.save('client', {mainBean: {name: '云裳'}}).id
  const id = newPlan({clientId: client, remark: '急', outCroppingBillNo: '7'})
  ask('produce-plan-makeEffective', {id})

  // The flow loses its first process after the plan went into production, and the plan keeps both
  // that it had.
  books.save('processFlow', {mainBean: {id: flow.id, name: '全流程'}, details: [{processId: processes[1]}]})
  expect(row(id).processProgress).toHaveLength(2)
  const withoutBlack = {...product, id: productId, spec1Ids: products[1]?.spec1Id}
  expect(() => ask('mat-product-saveFull', {jsonParam: {product: withoutBlack}})).toThrow('不能去掉')

  // The sheet leaves out what was emptied; only a whole form has a date.
  const modify = (changes: Row) => ask('produce-plan-modifyProducePlan', {jsonParam: {id, ...changes}})
  expect(() => modify({})).toThrow('交货日期')
  modify({plannedDeliveryDate: today(9), clientId: client, outCroppingBillNo: '8'})
  expect(row(id)).toMatchObject({
    plannedDeliveryDate: today(9),
    outCroppingBillNo: '8',
    plannedNum: 50,
    clientId: client,
  })
  expect(row(id).remark).toBeUndefined()

  // Corrected before its answer came, a plan gives way to the next one, unless somebody has worked on it since.
  const [wrong, handled] = [newPlan(), newPlan()]
  // A new plan that names an untouched draft of the same user takes its place: the draft becomes
  // void and the new plan gets another id. `handled` is no longer untouched once a record has been
  // added to it.
  const right = newPlan({id: wrong})
  ask('produce-plan-record-replenishPlan', {jsonParam: {mainBean: {planId: handled}, details: products}})
  expect(() => newPlan({id: handled})).toThrow('有人处理过')
  // Nobody takes back what a colleague has made.
  factory.db.run(sql`update producePlan set createdBy = 0 where id = ${right}`)
  expect(() => newPlan({id: right})).toThrow('有人处理过')
  ask('produce-plan-makeEffective', {id: handled})
  expect([wrong, right, handled].map(plan => row(plan).flag)).toEqual([-1, 0, 1])
  ask('produce-plan-finish', {id: handled})

  // Where a style has one plan, further orders are added to it, and nobody has to make it effective.
  const oneForAll = () => books.save('parameter', {mainBean: {code: 'produce_plan_replenish_mode', val: '1'}})
  // `right` is the one draft left and keeps the setting from being changed. Once it is void, the
  // setting is accepted and a new plan starts in production.
  expect(oneForAll).toThrow('还有1张生产计划未生效')
  ask('produce-plan-delete', {id: right})
  oneForAll()
  const next = newPlan()
  expect(row(next).flag).toBe(1)
  // Those from before are told apart by their numbers.
  expect(row(next).isOneOfSeveral).toBe(true)
  // What was just ordered stands first, also in a plan from long ago.
  const running = () => ask('produce-plan-findBill', {flags: 1}).rows.map((plan: Row) => plan.id)
  // Both plans get the same old time, so at first the later plan stands before the earlier one.
  // The record added next is then the only recent one and brings its plan to the front.
  books.db.run(sql`update planRecord set createdDate = '2026-01-01 08:00:00'`)
  books.db.run(sql`update producePlan set orderedTime = '2026-01-01 08:00:00'`)
  expect(running()).toEqual([next, id])
  ask('produce-plan-record-replenishPlan', {jsonParam: {mainBean: {planId: id}, details: products}})
  expect(running()).toEqual([id, next])
  const last = () => ask('produce-plan-getLastValidProducePlanByProductId', {matProductId: productId})
  // The last plan is the one made last, not the one last added to. `seen: 0` says that the caller
  // knows of no plan; that is no longer so, and the new plan is refused.
  expect(last()).toEqual({lastProducePlanId: next})
  expect(() => newPlan({seen: 0})).toThrow('刚刚有人给这个款号下了计划单')
  // A finished plan doesn't count as the last valid one, so nothing is left to answer.
  for (const plan of [next, id]) ask('produce-plan-finish', {id: plan})
  expect(last()).toEqual({})
})

test('the home figures are those of their lists', () => {
  const factory = testFactory(':memory:', seed)
  const {ask, books} = factory
  // Adds up one field over a list, with page size 0 so that the rows aren't cut off at a page.
  const inStock = (operation: string, field: string, matIds?: string) =>
    ask(`inv-${operation}`, {matIds, pageSize: 0}).rows.reduce((sum: number, row: Row) => sum + row[field], 0)
  const all = (table: 'fabric' | 'accessories') =>
    books
      .where(table, {})
      .map(({id}) => id)
      .join()
  const {fabricInvNums, accessoriesInvNums, ...nums} = ask('inv-invRealTimeSum')
  // Cloth by the metre and yarn by the kilogram, each by itself.
  expect(fabricInvNums.map(({unit}: Row) => unit).sort()).toEqual(['千克', '米'])
  expect(fabricInvNums.reduce((sum: number, {num}: Row) => sum + num, 0)).toBeCloseTo(nums.fabricInvNum)
  expect(accessoriesInvNums).toEqual([{unit: '个', num: nums.accessoriesInvNum}])
  // toEqual fails on a figure that isn't named here, so a new one on the home page has to be
  // compared with its list too. closeTo allows for the rounding of decimal sums.
  expect(nums).toEqual({
    fabricInvNum: expect.closeTo(inStock('fabricInvSkuRealTime', 'invNum', all('fabric'))),
    accessoriesInvNum: expect.closeTo(inStock('accessoriesInvSkuRealTime', 'invNum', all('accessories'))),
    matProductInvNum: inStock('real-time-listByMatProduct', 'totalNum'),
  })

  // Plans are taken from the seeded data in whatever state they are.
  for (const {id} of books.where('producePlan', {})) checkPlanNumbers(factory, id)

  const waiting = () => ask('client-order-demand-getWaitHandleSpuCount').val
  const unmatched = ask('client-order-demand-noLinkSpuCount').val
  expect(unmatched).toBeGreaterThan(0)
  // Matched orders are counted by style and unmatched ones are added, so the home figure is the
  // sum of two lists.
  expect(waiting()).toBe(ask('client-order-demand-listBySpu', {pageSize: 0, wrapper: true}).total + unmatched)
  const [{productId} = {}] = ask('client-order-demand-listBySpu', {pageNo: 1, pageSize: 20}).rows
  const demands = books.where('orderDemand', {localSpuId: productId})
  // Several orders can ask for the same colour and size, but a plan refuses a cell given twice.
  // The map keeps one line for each pair, with 500 pieces to cover its orders.
  const cells = new Map(
    demands.map(({localSpec1Id: spec1Id, localSpec2Id: spec2Id}) => [
      `${spec1Id}_${spec2Id}`,
      {spec1Id, spec2Id, num: 500},
    ]),
  )
  const jsonParam = {
    producePlan: {productId, plannedDeliveryDate: today(-8)},
    products: [...cells.values()],
    orderDemandIds: demands.map(demand => demand.id),
  }
  const before = waiting()
  const {id} = ask('produce-plan-saveFull', {jsonParam})
  // The style counted once, however many orders it had, so the figure falls by one.
  expect(waiting()).toBe(before - 1)
  expect(() => ask('produce-plan-saveFull', {jsonParam})).toThrow('已经下过')

  const overdue = () => ask('overdue-getOverdueList', {pageNo: 1, pageSize: 20, wrapper: true})
  const {rows, total} = overdue()
  // The nearest day first: what is due now isn't hidden by what was late long ago.
  expect(rows.slice(-1)).toMatchObject([{bizTypeName: '生产计划', surplusDays: -8, totalNum: 500 * cells.size}])
  ask('produce-plan-delete', {id})
  expect([waiting(), overdue().total]).toEqual([before, total - 1])
  const days = ask('overdue-getOverdueList', {pageNo: 1, pageSize: 20}).rows.map((row: Row) => row.surplusDays)
  // Sorted by distance from today, whether late or still to come. At the same distance the late
  // one is first: -2 before 2.
  expect(days).toEqual([0, -2, 2, 2, 2, -3, 3, 4])
})

test('a plan has its style’s processes, chosen one by one, of a disabled flow, or added since', () => {
  const factory = testFactory()
  const {ask, books} = factory
  const {newPlan, row, product, productId, products, flow, processes} = planData(factory)
  const ringsOf = (id: number) => row(id).processProgress.map((ring: Row) => ring.processName)
  const saveStyle = (more: Row, steps: Row[]) =>
    ask('mat-product-saveFull', {jsonParam: {product: {...product, id: productId, ...more}, processes: steps}})
  // Gives a plan in production, as a draft shows no processes to compare.
  const start = () => {
    const id = newPlan()
    ask('produce-plan-makeEffective', {id})
    return id
  }

  // The style still names the disabled flow, and a plan made after that gets both processes from
  // it.
  books.setFlag('processFlow', flow.id, 0)
  expect(ringsOf(start())).toEqual(['裁剪', '车缝'])

  saveStyle({processesFlowId: 0}, [])
  // Neither plan has a process. Pieces are then cut for one and stocked in for the other, and that
  // decides which of them gets the process added to the style later.
  const [bare, done] = [start(), start()]
  ask('produce-cropping-record-saveFull', {
    jsonParam: {mainBean: {relBillId: bare}, preDetails: [{...products[0], packageCount: 1}]},
  })
  const invId = books.save('inventory', {mainBean: {name: '二号成品仓', typeId: 4}}).id
  const came = {...products[0], producePlanId: done, invId, qualityFlag: 1}
  ask('trade-inv-produce-plan-saveFull', {jsonParam: {mainBean: {producePlanId: done}, details: [came]}})
  expect(ringsOf(bare)).toEqual([])

  saveStyle({processesFlowId: 0}, [{processId: processes[1], price: 3}])
  // Cutting doesn't keep the process from being added to `bare`, and its bundle then stands at
  // that process. A plan made now has it from the start.
  expect([bare, start()].map(ringsOf)).toEqual([['车缝'], ['车缝']])
  expect(books.where('bundle', {producePlanId: bare})).toMatchObject([{currentProcessId: processes[1]}])
  // The price of 3, in ten-thousandths.
  expect(books.find('producePlan', bare).processPrice).toBe(30_000)
  // Its garments went through none.
  expect(ringsOf(done)).toEqual([])
})

test('a plan of which nothing is begun follows its style’s own flow', () => {
  const factory = testFactory()
  const {ask, books} = factory
  const {newPlan, product, productId, products, processes} = planData(factory)
  const [cutting = 0, sewing = 0] = processes
  const ironing = books.save('process', {mainBean: {name: '整烫'}}).id
  const other = books.save('processFlow', {mainBean: {name: '只车缝'}, details: [{processId: sewing}]}).id
  const saveStyle = (steps: Row[], more: Row = {}) =>
    ask('mat-product-saveFull', {jsonParam: {product: {...product, id: productId, ...more}, processes: steps}})
  const priced = (...ids: number[]) => ids.map(processId => ({processId, price: 2}))
  saveStyle(priced(cutting, sewing))
  // In turn a draft, one to be cut, one to be sent out, one with a flow of its own and one with a
  // price of its own. The fourth needs no name below, as it is compared by its place in the list.
  const plans = [newPlan(), newPlan(), newPlan(), newPlan({processesFlowId: other}), newPlan({processPrice: 9})]
  const [waiting = 0, cut = 0, sent = 0, , agreed = 0] = plans
  for (const id of plans.slice(1)) ask('produce-plan-makeEffective', {id})
  const {id: slip} = ask('produce-cropping-record-saveFull', {
    jsonParam: {mainBean: {relBillId: cut}, preDetails: [{...products[0], packageCount: 1}]},
  })
  const processVuzavadId = books.save('processingFactory', {mainBean: {name: '车缝厂'}}).id
  const work = {producePlanId: sent, processId: sewing, processVuzavadId, deliveryDate: today()}
  const {id: out} = ask('process-out-bill-saveFull', {
    jsonParam: {mainBean: work, details: [{...products[0], num: 3}]},
  })

  const names = new Map(books.where('process', {}).map(({id, name}) => [id, name]))
  // Read from the plan's lines and not from processProgress, which is empty for a draft.
  const stepsOf = (id: number) =>
    books.lines('producePlan', 'processes', id).map(line => names.get(line.processId ?? 0))
  const ringsOf = () => plans.map(id => stepsOf(id).join())
  saveStyle(priced(cutting, sewing, ironing))
  const [old, all] = ['裁剪,车缝', '裁剪,车缝,整烫']
  // The new process reaches the draft and the plan with its own price. The plans cut or sent out
  // have begun and keep the old steps, and a flow chosen for the plan itself is left alone.
  expect(ringsOf()).toEqual([all, old, old, '车缝', all])
  // Three steps at 2 make 6, kept as 60_000. The agreed price of 9 stays, though that plan took
  // the new step.
  expect([waiting, agreed].map(id => books.find('producePlan', id).processPrice)).toEqual([60_000, 90_000])

  // It goes along into another flow, and what was never sent after all is no beginning.
  ask('process-out-bill-deleteBill', {id: out})
  expect(ringsOf()).toEqual([all, old, all, '车缝', all])
  // Flow id 0 gives the style steps without a flow, and cutting disappears from the plans that
  // follow it. The plan already cut still has its old steps.
  saveStyle([{processId: sewing}, {processId: ironing}], {processesFlowId: 0})
  expect(ringsOf()).toEqual(['车缝,整烫', old, '车缝,整烫', '车缝', '车缝,整烫'])
  // Nor is what was never cut.
  saveStyle(priced(cutting, sewing, ironing))
  // The cut plan missed the changes in between and now takes the style's present steps at once.
  ask('produce-cropping-record-deleteRecord', {id: slip})
  expect(ringsOf()).toEqual([all, all, all, '车缝', all])
})

test('what is ordered in a new colour or size takes what its style says, and nothing else changes', () => {
  const factory = testFactory()
  const {ask, books} = factory
  const {newPlan, product, productId, products} = planData(factory)
  const [black, white] = product.spec1Ids.split(',').map(Number)
  const [small, medium] = product.spec2Ids.split(',').map(Number)
  const entry = (typeId: string, codeName: string): number => books.save('dict', {mainBean: {typeId, codeName}}).id
  const [red, large, shade] = [entry('601', '红'), entry('605', 'L'), entry('13002', '142#')]
  const yarn = books.save('fabric', {mainBean: {name: '棉纱', typeId: 2}, details: [{colorId: shade}]}).id
  const trim = {spec1Id: entry('13009', '小标'), spec2Id: entry('13014', '白')}
  const label = books.save('accessories', {
    mainBean: {name: '尺码标', spec1Ids: String(trim.spec1Id), spec2Ids: String(trim.spec2Id)},
  }).id
  // Both arguments go from an id to a number: a colour to the yarn it takes, a size to its weight
  // in grams. Yarn gets a line for each colour, the label one for each colour and size, 1 to a
  // piece.
  const saveStyle = (colors: Row, sizes: Row) =>
    ask('mat-product-saveFull', {
      jsonParam: {
        product: {
          ...{...product, id: productId, productionType: 2, accessoriesSplitSpecs: 1},
          ...{spec1Ids: Object.keys(colors).join(), spec2Ids: Object.keys(sizes).join()},
        },
        fabrics: Object.entries(colors).map(([productSpec1Id, dosage]) => ({
          fabricId: yarn,
          colorId: shade,
          productSpec1Id,
          dosage,
        })),
        accessories: Object.keys(colors).flatMap(productSpec1Id =>
          Object.keys(sizes).map(productSpec2Id => ({
            accessoriesId: label,
            ...trim,
            productSpec1Id,
            productSpec2Id,
            dosage: 1,
          })),
        ),
        spec2FabricWeightMapping: sizes,
      },
    })
  books.save('parameter', {mainBean: {code: 'type_of_production_item', val: '2'}})
  saveStyle({[black ?? 0]: 1, [white ?? 0]: 1}, {[small ?? 0]: 200, [medium ?? 0]: 300})
  const planId = newPlan()
  ask('produce-plan-makeEffective', {id: planId})
  // The plan's need of yarn in kilograms, then of labels in pieces. partBit 12 is 4 and 8
  // together, so one answer has both lists.
  const needs = () => {
    const {fabrics, accessories} = ask('produce-plan-getFull', {id: planId, partBit: 12})
    return [fabrics[0].stdDosage, accessories[0].stdDosage]
  }
  // 30 of 200 g, 20 of 300 g.
  expect(needs()).toEqual([12, 50])

  // The style changes after the plan was made: black takes half, the first size weighs 100 g, and
  // red and the large size are new. The orders below show which of these values reach the plan.
  saveStyle({[black ?? 0]: 0.5, [white ?? 0]: 1, [red]: 1}, {[small ?? 0]: 100, [medium ?? 0]: 300, [large]: 400})
  const order = (spec1Id?: number, spec2Id?: number) =>
    ask('produce-plan-record-replenishPlan', {jsonParam: {mainBean: {planId}, details: [{spec1Id, spec2Id, num: 10}]}})
  // Colour and size are known to the plan, so its own values hold: 10 × 200 g add 2 kg. The
  // style's present values would add 0.5 kg.
  order(black, small)
  expect(needs()).toEqual([14, 60])
  // The large size is new and takes 400 g from the style, while black keeps its 1: 4 kg more make
  // 18. With the style's 0.5 it would be 16.
  order(black, large)
  expect(needs()).toEqual([18, 70])
  // Who knits counts in grams.
  expect(planSheet(books, planId).tables[2]).toMatchObject({
    title: '单件用纱（克）',
    head: ['颜色', '名称', 'S', 'M', 'L'],
    rows: [['各色', '棉纱', '200', '300', '400']],
  })
  // Red is new and brings its 1 from the style, which at 400 g adds 4 kg.
  order(red, large)
  expect(needs()).toEqual([22, 80])
  // Both are known by now, but not together.
  order(red, small)
  // The plan's 200 g hold for red as well, so 10 pieces add 2 kg. The style's 100 g would give 23.
  expect(needs()).toEqual([24, 90])
  expect(products).toHaveLength(2)
})

test('what was begun stays ordered, and a void plan says what it was for', () => {
  const factory = testFactory()
  const {ask, books} = factory
  const {newPlan, row, products, processes} = planData(factory)
  const clients = ['云裳', '暖衣阁'].map(name => books.save('client', {mainBean: {name}}).id)
  const id = newPlan({clientId: clients[0]})
  ask('produce-plan-makeEffective', {id})
  const [record] = books.where('planRecord', {planId: id})
  const [black = {}, white = {}] = products
  // Replaces the lines of the plan's first record, with the version it has at that moment.
  const change = (details: Row[]) =>
    ask('produce-plan-record-replenishPlan', {
      jsonParam: {mainBean: {id: record?.id, planId: id, ver: books.find('planRecord', record?.id ?? 0).ver}, details},
    })
  const cut = ask('produce-cropping-record-saveFull', {
    jsonParam: {mainBean: {relBillId: id}, preDetails: [{...black, num: 5, packageCount: 1}]},
  }).id
  const factoryId = books.save('processingFactory', {mainBean: {name: '车缝厂', typeId: 1}}).id
  const out = ask('process-out-bill-saveFull', {
    jsonParam: {
      mainBean: {producePlanId: id, processId: processes[1], processVuzavadId: factoryId},
      details: [{...white, num: 7}],
    },
  })
  // 5 black pieces are cut and 7 white ones sent out. The refusal may name either, so the pattern
  // takes both.
  expect(() => ask('produce-plan-record-delete', {id: record?.id})).toThrow(/已(裁剪5|外发7)，只能改少，不能去掉/)
  // Leaving white out would remove a cell on which work has begun. Going down to 1 and 2 passes,
  // though 5 and 7 are at work: the cell has to stay, not its amount.
  expect(() => change([black])).toThrow('已外发7')
  change([
    {...black, num: 1},
    {...white, num: 2},
  ])
  expect(row(id).plannedNum).toBe(3)

  // The first record is for the client of the plan, whoever that is by now.
  ask('produce-plan-modifyProducePlan', {jsonParam: {id, plannedDeliveryDate: today(), clientId: clients[1]}})
  expect(books.find('planRecord', record?.id ?? 0).clientId).toBe(clients[1])
  // So is what was added for him, but for what another client waits for, and what makes his own order.
  const {spec1Id: localSpec1Id, spec2Id: localSpec2Id} = black as Row
  const local = {localSpuId: books.find('producePlan', id).productId, localSpec1Id, localSpec2Id}
  const demand = books.save('orderDemand', {mainBean: {clientId: clients[1], num: 1, ...local}}).id
  // Three records whose client is watched below: one for the plan's client, one for another
  // client, and one that makes an order of the plan's client.
  const added = [{clientId: clients[1]}, {clientId: clients[0]}, {clientId: clients[1]}].map(
    (client, i) =>
      ask('produce-plan-record-replenishPlan', {
        jsonParam: {
          mainBean: {planId: id, ...client},
          details: [{...black, num: 1}],
          ...(i === 2 && {orderDemandIds: [demand]}),
        },
      }).id,
  )
  const client = (name: string) => books.save('client', {mainBean: {name}}).id
  const right = client('简木')
  // Also where it was another one's for a moment, for whom something was added.
  for (const clientId of [clients[0], right])
    ask('produce-plan-modifyProducePlan', {jsonParam: {id, plannedDeliveryDate: today(), clientId}})
  // The plan went from the second client to the first and then to a new one. The first record went
  // along both times. The second was for the first client before the plan was, so it didn't leave
  // with it, and the third stays with the client whose order it makes.
  expect(added.map(record => books.find('planRecord', record).clientId)).toEqual([right, clients[0], clients[1]])
  for (const record of added) ask('produce-plan-record-delete', {id: record})
  // Back to the second client, so that the first can be found only through the record added next.
  ask('produce-plan-modifyProducePlan', {jsonParam: {id, plannedDeliveryDate: today(), clientId: clients[1]}})
  // A plan is found by all for whom it is made.
  const found = (searchToken: string) => ask('produce-plan-findBill', {searchToken, pageSize: 0}).total
  ask('produce-plan-record-replenishPlan', {
    jsonParam: {mainBean: {planId: id, clientId: clients[0], remark: '补单'}, details: [{...black, num: 4}]},
  })
  expect([found('云裳'), found('暖衣阁')]).toEqual([1, 1])
  ask('produce-plan-record-delete', {id: books.where('planRecord', {planId: id, remark: '补单'})[0]?.id})
  // With that record deleted, nothing ties the first client to the plan any more.
  expect([found('云裳'), found('暖衣阁')]).toEqual([0, 1])

  // Takes back the work that kept the record from being deleted above. The bill's id is read from
  // the answer itself or, failing that, from the start of its rows.
  ask('process-out-bill-deleteBill', {id: out.id ?? out.rows?.[0]})
  ask('produce-cropping-record-deleteRecord', {id: cut})
  const wrong = ask('produce-plan-record-replenishPlan', {jsonParam: {mainBean: {planId: id}, details: [black]}}).id
  ask('produce-plan-record-delete', {id: wrong})
  ask('produce-plan-delete', {id})
  // The record of 30 was deleted before the plan was, so the plan shows 3 and not 33. Nothing is
  // left to stock in for a void plan.
  expect(row(id)).toMatchObject({flag: -1, plannedNum: 3, deliveryDiffNum: 0})
  // The plan is void here, so plannedNum is compared with itself in place of the sum of its
  // records.
  checkPlanNumbers(factory, id)
})
