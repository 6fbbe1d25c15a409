/*
 * Follows purchases of cloth and accessories from order to receipt and return, and checks what
 * they leave in stock, in the supplier's account, in reports and on sheets. Most tests start from
 * `purchasing`, where a kilogram of cloth makes 4 metres and a pack holds 100 buttons. A receipt
 * names the order's line and version, raises stock and debt, and fills the order. Later steps in a
 * test build on the figures of earlier ones, so their order matters. Rows read directly through
 * `books` hold quantities and prices in ten-thousandths, rates and air gaps in millionths.
 */
import {expect, test} from 'vitest'
import {DictCodes} from '@/core/enums'
import {billSheet} from '../../server/docs/billSheet'
import {publishBill} from '../../server/docs/bills'
import {accessoriesPurOrderLayout, fabricPurOrderLayout} from '../../server/docs/purchaseLayouts'
import {type Row, sql} from '../../server/store/db'
import {today} from '../../server/time'
import {checkSums, purchaseData, testFactory} from './factory'
import {purchasing} from './purchases'

test('an order is received in parts; a slip that is made void was never received', () => {
  const {db, red = 0, blue = 0, order, full, line, receive, stock, awaiting, owed, ask} = purchasing()
  const {id} = order([line(red, 8), line(blue, '4')])
  expect(awaiting()).toEqual([
    [red, 8],
    [blue, 4],
  ])
  expect(full(id)).toMatchObject({
    mainBean: {orderNo: expect.stringContaining('MD'), totalNum: 12, totalSum: 240, receiptFlag: 0},
    details: [
      {fabricCode: 'K', fabricType: 1, fabricUnitName: '千克', stockConversionRate: 4, diffNum: 8, receiptNum: 0},
      {diffNum: 4, qzCaption: {colorId: 'b'}},
    ],
  })

  // An air gap of 95 takes 5% off the metres: 5 kg × 4 × 0.95 = 19. The debt goes by kilograms: 9
  // × 20 = 180.
  const first = receive(id, {
    [red]: {originalNum: 5, airGap: '95', num: 19},
    [blue]: {originalNum: 4, airGap: '100', num: 16},
  })
  expect([stock(), awaiting(), owed()]).toEqual([{r: 19, b: 16}, [[red, 3]], 180])
  // 30 kg where 3 are open: more than was ordered may come. The order counts all of it, 9 + 30 =
  // 39, but what is awaited stops at nothing and doesn't turn negative.
  const slip = receive(id, {[red]: {originalNum: 30, num: 120}})
  const row = () => ask('fabric-pur-order-list', {id, wrapper: true}).rows[0]
  expect(row()).toMatchObject({receiptFlag: 2, receiptNum: 39, qzCaption: {receiptFlag: '全部入库'}})
  expect([stock().r, awaiting(), owed()]).toEqual([139, [], 780])

  // Deleting the slip takes back its 120 metres and 600 yuan and opens the order again, so that 3
  // kg are awaited once more.
  ask('fabric-pur-bill-deleteBill', {id: slip.id})
  expect(row()).toMatchObject({receiptFlag: 1, receiptNum: 9})
  // 3.5 kg for the 3 that are open finish the order. Stock is 19 + 14 = 33 metres, the debt 180 +
  // 70 = 250.
  receive(id, {[red]: {originalNum: 3.5, num: 14}})
  expect([row().receiptFlag, stock(), awaiting(), owed()]).toEqual([2, {r: 33, b: 16}, [], 250])
  expect(() => ask('fabric-pur-order-deleteBill', {id})).toThrow('以此为依据')

  // The bill says what of the order has come, also after a batch was split off and a price corrected.
  const bill = ask('fabric-pur-bill-getFull', {id: first.id, wrapper: true})
  expect(bill.mainBean).toMatchObject({srcType: 2, relBillId: id, totalNum: 9, totalSum: 180})
  // The stock price is that of a metre after the air gap: 5 kg at 20 make 100 yuan, and over 19
  // metres that is 5.263.
  expect(bill.details[0]).toMatchObject({originalNum: 5, num: 19, stockPrice: 5.263, stockConversionRate: 4})
  const [r, b] = bill.details
  // Sends the bill as if it had been entered without an order. The receipts counted below show
  // that its link to the order holds all the same.
  const edit = (details: Row[]) =>
    ask('fabric-pur-bill-saveBill', {
      jsonParam: {mainBean: {...bill.mainBean, relBillId: undefined, srcType: '0', billTime: undefined}, details},
    })
  // This edit must fail as a whole: the next one sends the same two lines with the same version
  // and expects the figures from before.
  expect(() =>
    edit([
      {...r, colorId: blue},
      {...b, colorId: red},
      {...b, id: undefined, colorId: 1},
    ]),
  ).toThrow()
  // The 5 kg are split into 3 at 20 and 2 at 30. Both lines still carry `num` 19, yet stock stays
  // at 33, because metres are worked out anew: 11.4 + 7.6 = 19. The order still counts 12.5 kg,
  // though the new line names no order line, and the debt rises by 20.
  edit([{...r, originalNum: 3}, {...r, id: undefined, relBillDetId: undefined, originalNum: 2, price: 30}, b])
  expect([row().receiptNum, stock(), awaiting(), owed()]).toEqual([12.5, {r: 33, b: 16}, [], 270])
  checkSums(db)
})

test('a batch that was split off goes on with the next line of the same cloth', () => {
  const {order, full, line, red = 0, ask, header, cloth, awaiting} = purchasing()
  // Two lines of one colour, which is why `receive` won't do here: it finds its quantities by
  // colour and couldn't give these lines different ones.
  const {id} = order([line(red, 10), line(red, 20)])
  const {mainBean, details} = full(id)
  const [first, second] = details.map((row: Row) => row.id)
  const received = (relBillDetId: number, originalNum: number) => ({
    ...{fabricId: cloth, colorId: red, price: 20, relBillDetId, originalNum, num: originalNum * 4},
  })
  // The first line gets 10 + 8 where 10 were ordered, the second 12 of 20. The 8 that are too many
  // flow on to the second, and 12 + 8 fills it. Counted strictly by line, 8 kg would still be
  // awaited and the order would stay open.
  ask('fabric-pur-bill-saveBill', {
    jsonParam: {
      mainBean: {...header, relBillId: id, relBillVer: mainBean.ver},
      details: [received(first, 10), received(second, 12), received(first, 8)],
    },
  })
  expect(awaiting()).toEqual([])
  expect(full(id).mainBean.receiptFlag).toBe(2)
})

test('an air gap counts only for what was converted, also at an edit', () => {
  // A factory without the setting for conversion: here the cloth is bought in the unit in which it
  // is stocked.
  const factory = testFactory()
  const {books} = factory
  const {providers, warehouses, fabrics, colors} = purchaseData(factory)
  const header = {providerId: providers[0], invId: warehouses[0]}
  const line = {fabricId: fabrics[0], colorId: colors[0], num: 10, originalNum: 10}
  const {id, ver} = books.save('fabricPurBill', {mainBean: header, details: [line]})
  const kept = () => books.lines('fabricPurBill', 'details', id)[0]
  // The line keeps its id, so this is an edit of the same line. With the gap applied it would hold
  // 95_000; it stays at 10 × 10_000, and the gap itself is dropped rather than kept without
  // effect.
  books.save('fabricPurBill', {mainBean: {...header, id, ver}, details: [{...line, id: kept()?.id, airGap: 95}]})
  expect(kept()).toMatchObject({num: 100_000, airGap: null})
})

test('accessories are counted in the unit that a phone names, whatever the setting is by now', () => {
  const {ask, books, buttons, mm, black, supplier, trims} = purchasing()
  const {numUnitIds: piece, purchaseNumUnitId: pack} = books.find('accessories', buttons)
  const header = {providerId: supplier, invId: trims}
  const goods = {accessoriesId: buttons, spec1Id: mm, spec2Id: black, price: 1}
  // Enters 2 of the named unit and returns the stored count of pieces: 2 packs at 100 give
  // 2_000_000, 2 pieces at 1 give 20_000.
  const receive = (unit: unknown, num: number, stockConversionRate: number) => {
    const details = [{...goods, num, originalNum: 2, originalNumUnitId: unit, stockConversionRate}]
    const {id} = ask('accessories-pur-bill-saveBill', {jsonParam: {mainBean: header, details}})
    return books.lines('accessoriesPurBill', 'details', id)[0]?.num
  }
  // The parameter is saved under its own id, so that the existing one is changed and no second one
  // of the same code appears.
  const convert = (val: string) => {
    const [{id} = {id: 0}] = books.where('parameter', {code: 'enable_accessories_pur_in_unit_conversion'})
    books.save('parameter', {mainBean: {id, code: 'enable_accessories_pur_in_unit_conversion', val}})
  }
  const both = () => [receive(pack, 200, 100), receive(piece, 2, 1)]
  expect(both()).toEqual([2_000_000, 20_000])
  const mainBean = {...header, srcType: '0'}
  // One open order is enough to hold the setting: its remaining quantity would change its meaning.
  // Once it is terminated, nothing is awaited and the switch goes through.
  const order = ask('accessories-pur-order-saveBill', {jsonParam: {mainBean, details: [{...goods, num: 1}]}})
  expect(() => convert('0')).toThrow('还没有收完')
  ask('accessories-pur-order-terminalBill', {id: order.id})
  // Nine yuan for a pack of 100 are nine cents a button, whichever way the setting turns.
  const priced = () => {
    const {purPrice, purchaseNumUnitId, stockConversionRate} = books.find('accessories', buttons)
    return [books.lines('accessories', 'details', buttons)[0]?.price, purPrice, purchaseNumUnitId, stockConversionRate]
  }
  // Turning conversion off divides the prices by the rate, 90_000 / 100 = 900, and leaves pack and
  // rate on the material. That is what lets the way back multiply by 100 again.
  convert('0')
  expect(priced()).toEqual([900, 900, pack, 100_000_000])
  // The phone names its unit itself, so both receipts give the same pieces as before the switch.
  expect(both()).toEqual([2_000_000, 20_000])
  convert('1')
  expect(priced()).toEqual([90_000, 90_000, pack, 100_000_000])
  // What doesn't divide is rounded, as in the material's own form.
  const [sku] = books.lines('accessories', 'details', buttons)
  // 9.001 is stored as 90_010, and a hundredth of it, 900.1, has no place in whole
  // ten-thousandths.
  const uneven = {mainBean: {id: buttons, name: '纽扣'}, details: [{...sku, price: 9.001}]}
  books.save('accessories', uneven, {keepsAll: true})
  convert('0')
  expect(priced()[0]).toBe(900)
  convert('1')

  // A pack of so many pieces isn't one of so many dozens.
  books.save('accessories', {...uneven, details: [{...sku, price: 9}]}, {keepsAll: true})
  convert('0')
  const dozen = books.save('dict', {mainBean: {typeId: '13004', codeName: '十二粒'}}).id
  // Changes only the unit in which the buttons are counted. The rate 100 was said of pieces, so it
  // is null for the dozen, and it is there again as soon as pieces are back.
  const countIn = (numUnitIds: unknown) => {
    books.save('accessories', {mainBean: {id: buttons, numUnitIds: Number(numUnitIds)}}, {keepsAll: true})
    return books.find('accessories', buttons).stockConversionRate
  }
  for (const {id} of books.where('accessoriesPurBill', {flag: 1})) ask('accessories-pur-bill-deleteBill', {id})
  expect([countIn(dozen), countIn(piece)]).toEqual([null, 100_000_000])
})

test('what was bought keeps its unit, its rate and its stock, whatever is set since', () => {
  const {ask, books, buttons, mm, black, supplier, trims} = purchasing()
  const {numUnitIds: piece, purchaseNumUnitId: pack} = books.find('accessories', buttons)
  const header = {providerId: supplier, invId: trims}
  const goods = {accessoriesId: buttons, spec1Id: mm, spec2Id: black, price: 9}
  const convert = (val: string) => {
    const [{id} = {id: 0}] = books.where('parameter', {code: 'enable_accessories_pur_in_unit_conversion'})
    books.save('parameter', {mainBean: {id, code: 'enable_accessories_pur_in_unit_conversion', val}})
  }
  // Order and bill are both written while a pack is the unit. The order is terminated before the
  // material changes, so nothing is awaited in packs when pieces take over.
  const ordered = ask('accessories-pur-order-saveBill', {
    jsonParam: {mainBean: {...header, srcType: '0'}, details: [{...goods, num: 10}]},
  })
  const details = [{...goods, num: 1000, originalNum: 10, originalNumUnitId: pack, stockConversionRate: 100}]
  const bill = ask('accessories-pur-bill-saveBill', {jsonParam: {mainBean: header, details}})
  ask('accessories-pur-order-terminalBill', {id: ordered.id})
  const full = (id: number) => ask('accessories-pur-bill-getFull', {id, wrapper: true})
  const [sku] = books.lines('accessories', 'details', buttons)
  books.save(
    'accessories',
    {mainBean: {id: buttons, purchaseNumUnitId: piece, stockConversionRate: 1}, details: [{...sku, price: 0.09}]},
    {keepsAll: true},
  )
  // Plays a client that sends today's unit and rate, piece and 1, for a line that was entered in
  // packs. The version is read at each call, so several edits can follow one another.
  const edit = (more: object) => {
    const {
      mainBean,
      details: [line],
    } = full(bill.id)
    ask('accessories-pur-bill-saveBill', {
      jsonParam: {
        mainBean: {...header, id: bill.id, ver: mainBean.ver},
        details: [{id: line.id, ...goods, originalNum: 10, originalNumUnitId: piece, stockConversionRate: 1, ...more}],
      },
    })
    return full(bill.id).details[0]
  }
  // The line's own unit wins over the one that was sent: 10 stays 10 packs and 1000 pieces, and
  // the total is 10 × 8 = 80. Taking the client's word would turn 1000 buttons in stock into 10.
  expect(edit({price: 8})).toMatchObject({
    num: 1000,
    originalNum: 10,
    originalNumUnitId: pack,
    stockConversionRate: 100,
    total: 80,
  })
  // Switching the setting off changes nothing for the line either: 11 packs are 1100 pieces, and
  // at 9 they cost 99.
  convert('0')
  expect(edit({originalNum: 11})).toMatchObject({num: 1100, originalNumUnitId: pack, total: 99})
  const order = ask('accessories-pur-order-getFull', {id: ordered.id, wrapper: true})
  expect(order.details[0].qzCaption.originalNumUnitId).toBe('包')
  // A phone that still shows packs.
  const stale = {...goods, num: 10, originalNumUnitId: pack}
  // On a new line the unit is checked, not converted: 10 packs could as well be meant as 10
  // pieces. The message names the unit that holds now.
  expect(() =>
    ask('accessories-pur-order-saveBill', {jsonParam: {mainBean: {...header, srcType: '0'}, details: [stale]}}),
  ).toThrow('现在按个采购')
  expect(() => ask('accessories-pur-bill-saveBill', {jsonParam: {mainBean: header, details: [stale]}})).toThrow(
    '现在按个采购',
  )
  // This supplier was ordered from only by the pack, at 9. No last price is offered, since 9 would
  // be taken for the price of a piece.
  const prices = ask('accessories-pur-order-getBatchLastPrice', {providerId: supplier, accessoriesIds: buttons})
  expect(prices.rows[0].details).toEqual([])
})

test('what was ordered by the button counts as packs once it is bought by the pack', () => {
  const {answer, sessionId, ask, books, buttons, mm, black, supplier, trims} = purchasing()
  const {numUnitIds: piece, purchaseNumUnitId: pack} = books.find('accessories', buttons)
  const buyIn = (purchaseNumUnitId: number | null, stockConversionRate: number) =>
    books.save('accessories', {mainBean: {id: buttons, purchaseNumUnitId, stockConversionRate}}, {keepsAll: true})
  const order = (num: number) => {
    const details = [{accessoriesId: buttons, spec1Id: mm, spec2Id: black, price: 1, num}]
    const mainBean = {providerId: supplier, invId: trims, srcType: '0'}
    return ask('accessories-pur-order-saveBill', {jsonParam: {mainBean, details}}).id
  }
  // Each order is terminated before the unit is changed: first 100 pieces, then 5 packs.
  buyIn(piece, 1)
  ask('accessories-pur-order-terminalBill', {id: order(100)})
  buyIn(pack, 100)
  const packs = order(5)
  // The report sums in the unit of today: 100 pieces are 1 pack, and with the 5 that makes 6.
  // `purOrders` lists beside it what was really written, each in its own unit.
  const {rows, sum} = answer({apiKey: 'qz-fact-report-trade-accessoriesStaticsDetails', sessionId}).data
  expect([sum.purOrderSum, rows[0].purOrderSum, rows[0].isOtherUnit]).toEqual([6, 6, true])
  expect(rows[0].purOrders).toEqual([
    {num: 100, unit: '个'},
    {num: 5, unit: '包'},
  ])

  // Of units that were changed before anybody noted rates the last one is still known.
  ask('accessories-pur-order-terminalBill', {id: packs})
  // Without noted rates, the change from pack to piece that follows is the only source: the
  // material still says 100 when it happens. So the sum is 100 + 5 × 100 = 600.
  books.db.run(sql`update accessories set rates = null`)
  buyIn(piece, 1)
  const again = answer({apiKey: 'qz-fact-report-trade-accessoriesStaticsDetails', sessionId}).data
  expect(again.sum.purOrderSum).toBe(600)
})

test('cloth that was bought by the kilogram counts as metres once it is bought by the metre, and no order of then goes on', () => {
  const {answer, sessionId, ask, books, cloth, red = 0, order, line, full, receive, awaiting} = purchasing()
  const {id} = order([line(red, 10)])
  // All 10 kg are received, so nothing is awaited when the unit changes to metres.
  receive(id, {[red]: {originalNum: 10}})
  const metres = books.where('dict', {typeId: DictCodes.FabricUnit, codeName: '米'})[0]?.id
  books.save('fabric', {mainBean: {id: cloth, numUnit: metres}}, {keepsAll: true})
  order([line(red, 8)])
  // The old order counts as 10 × 4 = 40 metres, the new one as 8 as written: 48 ordered, 40
  // received.
  const {sum} = answer({apiKey: 'qz-fact-report-trade-fabricStaticsDetails', sessionId}).data
  expect(sum).toMatchObject({purOrderSum: 48, purInSum: 40})

  const {mainBean, details} = full(id)
  const change = (more: Row) =>
    ask('fabric-pur-order-saveBill', {jsonParam: {mainBean, details: [{...details[0], ...more}]}})
  // The old order was in kilograms. Two more on it would be awaited beside metres, so its quantity
  // can't grow; a price can still be corrected, and that doesn't open the order again.
  expect(() => change({num: 12})).toThrow('“布”现在按米采购，这张订货单上的数量不能增加。请另下一张订货单')
  change({price: 21})
  expect(awaiting()).toEqual([[red, 8]])
})

test('who is disabled is told of with what he holds, shown among the stock, and offered where it is taken out', () => {
  const {ask, books, cloth, cloths, red = 0, blue = 0, order, line, receive} = purchasing()
  const {id} = order([line(red, 8), line(blue, 4)])
  receive(id, {[red]: {originalNum: 2}})
  // What lies there is told in metres, 2 kg × 4 = 8, and what is to come in the unit of purchase,
  // 12 − 2 = 10 kg.
  const rest = () => ask('mat-fabric-list', {ids: String(cloth), withRest: 1, pageSize: 0}).rows[0]?.rest
  expect(rest()).toBe('库存8米、未到货10千克')
  // A second fabric that has neither stock nor orders; it is what `orHolding` has to leave out
  // once both are disabled.
  const other = books.save('fabric', {mainBean: {name: '旧布', typeId: 1}}).id
  for (const fabric of [cloth, other]) ask('mat-fabric-disable', {id: fabric})
  const shown = (query: Row) => ask('mat-fabric-list', query).rows.map((row: Row) => row.id)
  expect([shown({flag: 1}), shown({orHolding: 1})]).toEqual([[], [cloth]])

  // Of the two disabled warehouses only `cloths` has stock in it. The one for accessories isn't
  // disabled, but `typeId` 1 keeps it out of the list.
  const empty = books.save('inventory', {mainBean: {name: '空仓', typeId: 1}}).id
  for (const warehouse of [cloths, empty]) ask('inventory-disable', {id: warehouse})
  const offered = ask('inventory-list', {orHolding: 1, typeId: 1}).rows.map((row: Row) => row.id)
  expect(offered).toEqual([cloths])
})

test('nobody receives from an old view, a finished order or without a rate', () => {
  const {ask, books, red = 0, blue = 0, cloth, supplier, order, full, line, receive, awaiting, stock} = purchasing()
  const {id} = order([line(red, 8), line(blue, 4)])
  // This version is read before the first receipt, which makes it out of date; the receipt further
  // down sends it on purpose.
  const {ver} = full(id).mainBean
  // A phone that has not heard yet that the factory converts sends the rate 1.
  receive(id, {[red]: {originalNum: 1, stockConversionRate: 1}})
  expect(stock()).toEqual({r: 4})
  expect(() => receive(id, {[red]: {originalNum: 1}}, {relBillVer: ver})).toThrow('刷新')

  // A line that was received from keeps its goods; an edit leaves the order's source and its pictures.
  const {mainBean, details} = full(id)
  const save = (lines: Row[]) => ask('fabric-pur-order-saveBill', {jsonParam: {mainBean, details: lines}})
  // Three ways to spoil the order: giving other goods to a line that was received from, leaving
  // that line out, and leaving no quantity on any line.
  expect(() => save([{...details[0], colorId: blue}, details[1]])).toThrow('已入库')
  expect(() => save([details[1]])).toThrow('以此为依据')
  expect(() =>
    save([
      {...details[0], num: 0},
      {...details[1], num: ''},
    ]),
  ).toThrow('请输入采购数量')
  // The first line may shrink to the 1 kg that has come, no further quantity being open on it. The
  // second has no receipt yet, so even its colour may change; its 2 kg are all that is awaited.
  save([
    {...details[0], num: 1},
    {...details[1], colorId: red, num: 2},
  ])
  expect(awaiting()).toEqual([[red, 2]])

  // What was ordered comes, although nobody buys there any more.
  books.setFlag('provider', supplier, 0)
  receive(id, {[red]: {originalNum: 1}})
  expect(() => order([line(red, 1)])).toThrow('已停用')
  books.setFlag('provider', supplier, 1)
  // Terminating gives up what is still open: nothing is awaited, and `receiptFlag` becomes 3,
  // unlike the 2 of an order that was received in full. It can't be done twice.
  ask('fabric-pur-order-terminalBill', {id})
  expect([awaiting(), full(id).mainBean.receiptFlag]).toEqual([[], 3])
  // The supplier who opens his link now is told not to send the rest.
  expect(publishBill(books, 'fabricPurOrder', id).sheet.isFinished).toBe(true)
  expect(() => receive(id, {[red]: {originalNum: 1}})).toThrow('已终结')
  expect(() => ask('fabric-pur-order-terminalBill', {id})).toThrow('已终结')

  const before = stock()
  // Bought by the kilogram and stocked by the metre, but with no rate. The order is refused
  // already, before goods could come that nobody can count.
  const unknown = books.save('fabric', {
    mainBean: {code: 'U', name: '无换算', typeId: 1, numUnit: books.find('fabric', cloth).numUnit},
    details: [{colorId: red}],
  }).id
  expect(() => order([{...line(red, 1), fabricId: unknown}])).toThrow('请先维护该面料单位的换算关系')
  expect(stock()).toEqual(before)
})

test('what is still to come can’t come to be counted in another unit', () => {
  const {order, line, ask, books, red, cloth} = purchasing()
  const {id} = order([line(red, 8)])
  const metres = books.where('dict', {typeId: DictCodes.FabricUnit, codeName: '米'})[0]?.id
  // Read once and sent three times: a save that is refused leaves the material as it was, so this
  // copy stays current.
  const full = ask('mat-fabric-getFull', {id: cloth, wrapper: true})
  const inMetres = (more: Row = {}) =>
    ask('mat-fabric-saveFull', {jsonParam: {...full, mainBean: {...full.mainBean, numUnit: metres, ...more}}})
  // `toThrow` calls `inMetres` without arguments, so the unit changes and nothing is said of the
  // price. While 8 kg are awaited, the open order is the first thing to stand in the way.
  expect(inMetres).toThrow('还没有收完，改后数量会按另一个单位计算')
  ask('fabric-pur-order-terminalBill', {id})
  // 18 a kilogram aren't 18 a metre, unless somebody says so.
  expect(inMetres).toThrow('请重新填写价格')
  // Naming the metre as the unit of the price says that 18 is meant for a metre, and the change
  // goes through.
  expect(() => inMetres({priceUnitId: metres})).not.toThrow()
})

test('cloth that comes with an air gap is bought, received and still to buy with it', () => {
  const {ask, books, cloth, red = 0, order, line, receive, full, stock} = purchasing()
  // `keepsAll` leaves alone what isn't named: the rate of 4 still counts below.
  books.save('fabric', {mainBean: {id: cloth, airGap: 80}}, {keepsAll: true})
  const {id} = order([line(red, 10)])
  expect(full(id).details[0].airGap).toBe(80)
  // No gap is sent, so the usual 80 applies: 5 × 4 × 0.8 = 16. A gap that is sent replaces it: 4
  // kg at 100 add the full 16.
  receive(id, {[red]: {originalNum: 5}})
  expect(stock()).toEqual({r: 16})
  receive(id, {[red]: {originalNum: 4, airGap: 100}})
  expect(stock()).toEqual({r: 32})
  // 0 is no gap, as the form has shown it: not the usual one.
  receive(id, {[red]: {originalNum: 1, airGap: '0'}})
  expect(stock()).toEqual({r: 36})
  expect(() => receive(id, {[red]: {originalNum: 1, airGap: '103'}})).toThrow('空差不能大于100%')

  const spec = (typeId: string) => books.save('dict', {mainBean: {typeId, codeName: 'x'}}).id
  const [spec1Id, spec2Id] = [spec(DictCodes.Color), spec(DictCodes.Size)]
  const fabrics = [{fabricId: cloth, colorId: red, dosage: 1}]
  const product = {name: 'T', spec1Ids: spec1Id, spec2Ids: spec2Id}
  const productId = ask('mat-product-saveFull', {jsonParam: {product, fabrics}}).id
  // 100 pieces at 1 metre need 100, and 36 are in stock. The three receipts used up the order of
  // 10 kg, so nothing more is awaited. The 64 that are short, divided by 4 × 0.8, make 20 kg.
  const plan = ask('produce-plan-saveFull', {
    jsonParam: {producePlan: {productId, plannedDeliveryDate: today()}, products: [{spec1Id, spec2Id, num: 100}]},
  }).id
  // 64 m are short; a kilogram brings 3.2.
  expect(ask('produce-plan-getFull', {id: plan, partBit: 4}).fabrics[0]).toMatchObject({purchaseLackNum: 20})
})

test('the supplier reads in which unit he is asked', () => {
  const {order, line, books, red, buttons, mm, black, supplier, trims, cloths} = purchasing()
  const cloth = billSheet(books, 'fabricPurOrder', order([line(red, 8)]).id, fabricPurOrderLayout)
  // The supplier sees kilograms and the price of a kilogram, 8 × 20 = 160.00; the metres are the
  // factory's own matter.
  expect(cloth.tables[0]?.rows).toEqual([['K 布', 'r', '千克', '8', '20', '160.00']])
  const packs = books.save('accessoriesPurOrder', {
    mainBean: {providerId: supplier, invId: trims},
    details: [{accessoriesId: buttons, spec1Id: mm, spec2Id: black, num: 3, price: 9}],
  })
  const trim = billSheet(books, 'accessoriesPurOrder', packs.id, accessoriesPurOrderLayout)
  expect(trim.tables[0]?.rows[0]).toEqual(['N 纽扣', '黑', '15mm', '包', '3', '9', '27.00'])
  // Packs and pieces have no sum together, and what was never priced doesn't cost 0.
  const [pieces] = books.where('dict', {typeId: DictCodes.AccessoriesUnit, codeName: '个'})
  const thread = books.save('accessories', {
    mainBean: {name: '线', spec1Ids: mm, spec2Ids: black, numUnitIds: pieces?.id},
  })
  // No line has a price here, so the columns for price and sum disappear from the head. The total
  // gives packs and pieces on a line each instead of adding 3 and 40.5.
  const unpriced = books.save('accessoriesPurOrder', {
    mainBean: {providerId: supplier, invId: trims},
    details: [
      {accessoriesId: buttons, spec1Id: mm, spec2Id: black, num: 3, remark: '同色'},
      {accessoriesId: thread.id, spec1Id: mm, spec2Id: black, num: 40.5},
    ],
  })
  expect(billSheet(books, 'accessoriesPurOrder', unpriced.id, accessoriesPurOrderLayout).tables[0]).toMatchObject({
    head: ['辅料', '颜色', '规格', '单位', '数量'],
    remarks: ['同色', ''],
    total: ['合计', '', '', '包\n个', '3\n40.5'],
  })
  // What goes back to him is no receipt of less than nothing.
  const buy = (num: number) =>
    books.save('fabricPurBill', {mainBean: {providerId: supplier, invId: cloths}, details: [line(red, num)]}).id
  // The 8 kg come first, so that there is something of which 3 can go back.
  const [bought, returned] = [buy(8), buy(-3)].map(id => publishBill(books, 'fabricPurBill', id).sheet)
  expect([bought?.title, returned?.title]).toEqual(['面料采购入库单', '面料采购退货单'])
  // The minus is gone from the sheet: 3 kg, 60.00 and 12 metres. Only the title tells that the
  // goods go the other way.
  expect(returned?.tables[0]?.total).toEqual(['合计', '', '千克', '3', '', '60.00', '12 米'])
  // The factory's own word for cloth replaces the usual one in the title and in the head of the
  // column.
  books.save('parameter', {mainBean: {code: 'fabric_label_name', val: '布料'}})
  const {title, tables} = publishBill(books, 'fabricPurBill', buy(1)).sheet
  expect([title, tables[0]?.head[0]]).toEqual(['布料采购入库单', '布料'])
})

test('an order that is corrected later stays one of its day', () => {
  const {order, full, line, ask, red} = purchasing()
  const {id} = order([line(red, 8)], {purTime: today(-40)})
  // An edit that doesn't mention `purTime` must not move the order to today, and `billTime` stays
  // as well.
  const {mainBean, details} = full(id)
  // The form of orders has no row for it.
  ask('fabric-pur-order-saveBill', {jsonParam: {mainBean: {...mainBean, purTime: undefined, remark: '改'}, details}})
  expect(full(id).mainBean).toMatchObject({remark: '改', purTime: today(-40), billTime: mainBean.billTime})
})

test('goods go back to their supplier, and no edit turns one into the other', () => {
  const {ask, red = 0, header, line, stock, owed} = purchasing()
  const save = (mainBean: Row, num: number, price = 20, more: Row = {}): Row =>
    ask('fabric-pur-bill-saveBill', {
      jsonParam: {mainBean: {...header, ...mainBean}, details: [{...line(red, num, price), originalNum: num, ...more}]},
    })
  // 10 kg bring 40 metres and 200 yuan of debt, the return takes 8 and 40 off again. Another 9 kg
  // would need 36 metres where 32 are left.
  save({}, 10)
  const back = save({}, -2)
  expect(() => save({}, -9)).toThrow('库存不足')
  expect([stock(), owed()]).toEqual([{r: 32}, 160])
  const list = (srcTypes: string) => ask('fabric-pur-bill-list', {srcTypes, wrapper: true}).rows
  // Nobody sent a `srcType`: the negative quantity makes the bill a return, and the list of
  // ordinary receipts leaves it out.
  expect(list('4')).toMatchObject([{id: back.id, srcType: 4, totalNum: -2, qzCaption: {srcType: '返厂'}}])
  expect(list('0,2')).toHaveLength(1)
  expect(ask('fin-provider-payable-invoice', {billType: 2300}).rows).toMatchObject([{billId: back.id, restMoney: -40}])
  const {mainBean, details} = ask('fabric-pur-bill-getFull', {id: back.id})
  // A return that is edited to a positive quantity would change its kind under the same number, so
  // it is refused.
  expect(() => save(mainBean, 2, 20, {id: details[0].id})).toThrow('另一种单据')
  // A return without a price is allowed too. `save` runs first, so the list already has both
  // returns in it.
  expect(save({}, -1, 0).id && list('4')).toHaveLength(2)
})

test('accessories are bought by the pack; last prices are those of the supplier’s latest bill', () => {
  const {
    ask,
    db,
    books,
    red = 0,
    blue = 0,
    cloth,
    buttons,
    mm,
    black,
    supplier,
    trims,
    order,
    line,
    header,
  } = purchasing()
  const bought = {accessoriesId: buttons, spec1Id: mm, spec2Id: black}
  // `trims` replaces the warehouse of the header, which is one for cloth; `more` can put it back,
  // as the refusal below needs.
  const save = (kind: string, details: Row[], more: Row = {}): Row =>
    ask(`accessories-pur-${kind}-saveBill`, {jsonParam: {mainBean: {...header, invId: trims, ...more}, details}})
  const {id} = save('order', [{...bought, num: 3, price: 10}])
  const [{id: lineId, ...ordered}] = ask('accessories-pur-order-getFull', {id, wrapper: true}).details
  expect(ordered).toMatchObject({
    accessoriesPurchaseUnitName: '包',
    stockConversionRate: 100,
    qzCaption: {numUnit: '个'},
  })
  const {ver: relBillVer} = ask('accessories-pur-order-getFull', {id}).mainBean
  // Only packs are sent. The server works out the pieces, 3 × 100, which are stored as 3_000_000.
  save('bill', [{...bought, originalNum: 3, price: 11, relBillDetId: lineId}], {relBillId: id, relBillVer})
  expect(db.get(sql`select num from stock where matId = ${buttons}`)?.num).toBe(3_000_000)
  expect(() => save('order', [{...bought, num: 1}], {invId: header.invId})).toThrow('不是辅料仓')

  const price = (kind: string) =>
    ask(`accessories-pur-${kind}getBatchLastPrice`, {accessoriesIds: `${buttons},${buttons}`, providerId: supplier})
      .rows
  const sku = books.linesOf('accessories', 'details', buttons)[0]?.id
  // The id was asked for twice and comes back once. The 9 is the material's own price, the 10 that
  // of the order; the bill at 11 doesn't count among orders.
  expect(price('order-')).toMatchObject([
    {accessoriesId: buttons, originPriceDetails: [{accessoriesSkuId: sku, price: 9}], details: [{price: 10}]},
  ])

  order([line(red, 1, 21), line(blue, 1, 25)], {purTime: today(-1)})
  // Entered later but dated earlier: the date decides, so red stays at 21. The order at 99 would
  // be the latest, but it is deleted.
  order([line(red, 1, 19)], {purTime: today(-3)})
  const late = order([line(red, 1, 99)])
  ask('fabric-pur-order-deleteBill', {id: late.id})
  // The ids may come as a single number or as a list. A supplier without orders still gets the
  // material's own price, with no details.
  const {rows} = ask('fabric-pur-order-getProvidersBatchLastPrice', {
    jsonParam: {
      details: [
        {providerId: supplier, fabricIds: cloth},
        {providerId: supplier + 1, fabricIds: [cloth]},
      ],
    },
  })
  expect(rows).toMatchObject([
    {fabricId: cloth, originPrice: 18, providerId: supplier, details: [{price: 21}, {price: 25}]},
    {originPrice: 18, details: []},
  ])

  const found = (searchToken: string) =>
    ask('accessories-pur-bill-detail-list', {searchToken, flag: 1, purTimeLte: `${today()} 23:59:59`}).rows
  // The search finds material and supplier by name. The line counts 300 pieces, while its total
  // goes by packs: 3 × 11 = 33.
  expect(found('纽')).toMatchObject([{accessoriesName: '纽扣', num: 300, total: 33, qzCaption: {spec2Id: '黑'}}])
  expect([found('S').length, found('拉链').length]).toEqual([1, 0])
  // What is given back for what goes back is no price.
  save('bill', [{...bought, originalNum: -1, price: 2}])
  expect(price('bill-detail-')).toMatchObject([{details: [{accessoriesSkuId: sku, price: 11}]}])
})

test('a plan’s fabric is ordered from each supplier at once, and received if it is there already', () => {
  const {ask, books, db, red = 0, blue = 0, cloth, supplier, cloths, header, stock, line} = purchasing()
  const color = books.save('dict', {mainBean: {typeId: '601', codeName: '红'}}).id
  const size = books.save('dict', {mainBean: {typeId: '605', codeName: 'M'}}).id
  const product = {name: '衬衫', code: 'T1', spec1Ids: String(color), spec2Ids: String(size)}
  const productId = books.save('style', {mainBean: product}).id
  const producePlanId = ask('produce-plan-saveFull', {
    jsonParam: {
      producePlan: {productId, plannedDeliveryDate: today(3)},
      products: [{spec1Id: color, spec2Id: size, num: 20}],
    },
  }).id
  // One order as the plan sends it: `srcType` 1 ties it to the plan, and the supplier's number
  // stands beside the header, not in it.
  const trade = (...details: Row[]) => ({
    mainBean: {providerId: supplier, invId: cloths, srcType: 1, producePlanId, deliveryDate: today()},
    partnerPurBillNo: 'X9',
    details,
  })
  const buy = (trades: Row[], more: Row = {}) => ask('fabric-pur-order-batchSave', {jsonParam: {trades, ...more}})
  const atOnce = {autoWarehousing: 1, purInDate: today()}
  expect(() => buy([trade(line(red, 5))])).toThrow('未生效')
  ask('produce-plan-makeEffective', {id: producePlanId})
  // All or nothing: the second supplier's line is wrong.
  expect(() => buy([trade(line(red, 5)), trade(line(productId, 5))], atOnce)).toThrow()
  expect(ask('fabric-pur-order-list').total).toBe(0)

  // Notes the quantities that the plan showed. After the purchase they are out of date, and
  // sending them again is refused.
  const {fabricsSeen: seen} = ask('produce-plan-getFull', {id: producePlanId, partBit: 4})
  const short = trade({...line(red, 5), airGap: 95, purBillNum: '19'}, line(blue, '4'))
  // One delivery has one number, however many orders it serves; the next one has another.
  buy([short, trade({...line(red, 1), airGap: 103})], {...atOnce, seen, sure: ''})
  expect(() => buy([trade(line(red, 1))], {...atOnce, sure: ''})).toThrow('供应商单号“X9”已经录入过')
  expect(() => buy([trade(line(red, 1))], {seen})).toThrow('待采数量刚刚有变动')
  // The red comes from both orders: 5 × 4 × 0.95 = 19 and 1 × 4 × 1.03 = 4.12. Blue is 4 × 4 = 16.
  expect(stock()).toEqual({r: 23.12, b: 16})
  const orders = ask('fabric-pur-order-list', {producePlanId, searchToken: 'T1', wrapper: true}).rows
  expect(orders).toMatchObject([
    {receiptFlag: 2, receiptNum: 1, productCode: 'T1', srcType: 1},
    {receiptFlag: 2, receiptNum: 9},
  ])
  // The supplier's number was passed on to the receipt that was made along with the order.
  const [bill] = ask('fabric-pur-bill-list', {relBillId: orders[0].id, pageSize: 0}).rows
  expect(bill).toMatchObject({partnerBillNo: 'X9'})
  const {mainBean, details} = ask('fabric-pur-bill-getFull', {id: bill.id})
  ask('fabric-pur-bill-saveBill', {jsonParam: {mainBean, details: [{...details[0], price: 20}]}})
  expect(() => ask('produce-plan-makeIneffective', {id: producePlanId})).toThrow('以此为依据')
  expect(ask('fabric-pur-order-getFull', {id: '0', wrapper: true}).mainBean).toMatchObject({invId: header.invId})
  expect(ask('fabric-pur-order-sharePurOrder', {id: orders[0].id}).share).toMatchObject({
    url: expect.stringMatching(/document\/\w{30}$/),
    desc: expect.stringContaining('S MD'),
  })
  // Still the 18 of the material: orders and receipts at 20 don't overwrite the price that
  // somebody set there.
  expect(books.find('fabric', cloth).purPrice).toBe(180_000)
  checkSums(db)
})

test('what was counted in another unit comes back in today’s, and not at all where nobody knows how they convert', () => {
  const {ask, books, cloth, red = 0, cloths, header, stock} = purchasing()
  const convert = (val: string) => {
    const code = 'enable_fabric_pur_in_unit_conversion'
    books.save('parameter', {mainBean: {id: books.where('parameter', {code})[0]?.id, code, val}})
  }
  const buy = (originalNum: number, more: object = {}) => {
    const details = [{fabricId: cloth, colorId: red, num: 4 * originalNum, originalNum, price: 20}]
    return ask('fabric-pur-bill-saveBill', {jsonParam: {mainBean: {...header, ...more}, details}})
  }
  // Takes cloth out of stock by an adjustment. Deleting that bill later brings the same goods
  // back, perhaps after the unit has changed.
  const takeOut = (num: number): number => {
    const mainBean = {matType: 1, inOutType: 2, invId: cloths}
    const details = [{matId: cloth, spec1Id: red, spec2Id: 0, num}]
    return ask('inv-in-out-adjust-saveFull', {jsonParam: {mainBean, details}}).id
  }
  const bringBack = (id: number) => ask('inv-in-out-adjust-deleteBill', {id})
  const {id, ver} = buy(2)
  const metres = takeOut(8)
  // Without conversion, stock is counted by the kilogram, as the cloth is bought. The bill itself
  // wasn't edited, but a form opened before still shows metres, so its save is refused.
  convert('0')
  // Whoever still has it open sees metres.
  expect(() => buy(3, {id, ver})).toThrow('刷新')
  // Eight metres are two kilograms.
  bringBack(metres)
  expect(stock()).toEqual({r: 2})

  // How many yards a kilogram has nobody has said, also once the cloth was saved again.
  const kilograms = takeOut(2)
  const yard = books.where('dict', {typeId: DictCodes.FabricUnit, codeName: '码'})[0]?.id
  // The second round changes only a remark. It shows that a later save doesn't make the change of
  // unit forgotten: the 2 kg still can't be turned into yards.
  for (const more of [{numUnit: yard}, {remark: 'x'}]) {
    books.save('fabric', {mainBean: {id: cloth, ...more}}, {keepsAll: true})
    expect(() => bringBack(kilograms)).toThrow('按原来的单位计数')
  }
})

test('yarn and cloth are each proposed where they were last brought', () => {
  const {ask, books, cloths, cloth, red, supplier} = purchasing()
  const yarns = books.save('inventory', {mainBean: {name: '纱线仓', typeId: 1}}).id
  const yarn = books.save('fabric', {mainBean: {name: '羊毛', typeId: 2}, details: [{colorId: red}]}).id
  // The id 0 asks for an empty form. Its header proposes a warehouse for each type of material,
  // and none before anything was bought.
  const begun = (kind: string) =>
    ask(`fabric-pur-${kind}-getFull`, {id: '0', wrapper: true}).mainBean.usualInvs.map((inv: Row) => [
      inv.typeId,
      inv.id,
    ])
  expect(begun('bill')).toEqual([])
  // Cloth and yarn go to different warehouses, on bills and orders alike, so that a proposal by
  // supplier alone would be wrong for one of them.
  for (const [fabricId, invId] of [
    [cloth, cloths],
    [yarn, yarns],
  ])
    for (const kind of ['bill', 'order'])
      ask(`fabric-pur-${kind}-saveBill`, {
        jsonParam: {mainBean: {providerId: supplier, invId}, details: [{fabricId, colorId: red, num: 5, price: 1}]},
      })
  for (const kind of ['bill', 'order'])
    expect(begun(kind)).toEqual([
      [1, cloths],
      [2, yarns],
    ])
})

test('who enters a delivery a second time is asked, by its number and by the order that awaits it', () => {
  const {ask, books, header, line, order, receive, red = 0, blue = 0, ...factory} = purchasing()
  const {supplier, buttons, mm, black, trims} = factory
  // An empty `sure` tells the server that this client can ask. The ids of bills or orders that the
  // user has confirmed come back in the same field.
  const save = (details: Row[], {sure = '', ...mainBean}: Row = {}) =>
    ask('fabric-pur-bill-saveBill', {jsonParam: {mainBean: {...header, ...mainBean}, details, sure}})
  const first = save([line(red, 3)], {partnerBillNo: 'ab 12'})
  const {billNo} = books.find('fabricPurBill', first.id)
  // Full-width capitals and a space elsewhere: letter case, width and spaces don't make it another
  // number.
  const twice = {partnerBillNo: 'ＡＢ12 '}
  const again = () => save([line(blue, 1)], twice)
  expect(again).toThrow(`供应商单号“ＡＢ12”已经录入过：\n${billNo}（${today()}，¥60）`)
  expect(books.where('fabricPurBill', {})).toHaveLength(1)
  // Who says that it is another one is asked no more, nor is who corrects it, or sends something back.
  const second = save([line(blue, 1)], {...twice, sure: String(first.id)})
  save([{...line(blue, 2), id: books.lines('fabricPurBill', 'details', second.id)[0]?.id}], {...twice, ...second})
  // The confirmation covers only the bill it names. By now the second bill has the same number, so
  // the question comes again.
  expect(() => save([line(blue, 1)], {partnerBillNo: 'aB12', sure: String(first.id)})).toThrow('已经录入过')
  save([line(red, -1)], twice)
  const other = books.save('provider', {mainBean: {name: 'T', typeId: 1}}).id
  save([line(red, 1)], {...twice, providerId: other})
  // An older app couldn't ask.
  ask('fabric-pur-bill-saveBill', {jsonParam: {mainBean: {...header, ...twice}, details: [line(red, 1)]}})
  // Deleted bills don't hold their number: afterwards the same entry goes through unasked.
  for (const {id} of books.where('fabricPurBill', {providerId: header.providerId, flag: 1}))
    ask('fabric-pur-bill-deleteBill', {id})
  const {id} = again()

  const awaiting = order([line(red, 8), line(blue, 2)])
  const {billNo: orderNo} = books.find('fabricPurOrder', awaiting.id)
  // The delivery names no order although one awaits this cloth. Saved like this, the 5 kg would be
  // in stock while the order goes on waiting for them.
  const unordered = () => save([line(red, 5)])
  expect(unordered).toThrow(`订货单${orderNo}还在等这些货，从订货单入库才不会重复：\n布 r 待入8千克`)
  save([line(red, 5)], {sure: String(awaiting.id)})
  save([line(red, 5)], {providerId: other})
  save([line(red, -1)])
  // Far more than an old order has left open is another delivery.
  save([line(red, 6), line(red, 6)])
  // What stood on a bill before is no new delivery; what is added to it may be.
  const {ver} = books.find('fabricPurBill', id)
  const [own] = books.lines('fabricPurBill', 'details', id)
  // Blue was on this bill before the order existed, so it may grow from 1 to 4 unasked. Red is new
  // on it and is checked against the order.
  const edit = (...more: Row[]) => save([{...line(blue, 4), id: own?.id}, ...more], {...twice, id, ver})
  expect(() => edit(line(red, 1))).toThrow('布 r 待入8千克')
  edit()
  const {id: came} = receive(awaiting.id, {[red]: {originalNum: 8, num: 32}})
  // 7 kg pass, since no red is awaited any more and the quantity differs from the 8 just received.
  // The same 8 on the same day are questioned, but not if they are dated yesterday.
  save([line(red, 7)])
  // The order waits no more: somebody else has received it.
  const received = books.find('fabricPurBill', came).billNo
  expect(() => save([line(red, 8)])).toThrow(
    `这些货${today()}已经按同样的数量入库过：\n${received}（${today()}，¥160）`,
  )
  save([line(red, 8)], {sure: String(came)})
  save([line(red, 8)], {purTime: today(-1)})
  // Blue was still awaited until now; a terminated order asks no more.
  ask('fabric-pur-order-terminalBill', {id: awaiting.id})
  save([line(blue, 1)])

  // One delivery may bring what several orders await, each on a receipt of its own. Its supplier is then theirs for good.
  const orders = [1, 2].map(num => order([line(red, num)]).id)
  const cameFor = (id: number = 0) => receive(id, {[red]: {originalNum: 1, num: 4}}, {partnerBillNo: 'C3'}, {sure: ''})
  for (const id of orders) cameFor(id)
  // The second order still has 1 kg open, but it already has a receipt with this number.
  expect(() => cameFor(orders[1])).toThrow('已经录入过')
  expect(() =>
    order([line(red, 2)], {id: orders[1], ver: books.find('fabricPurOrder', orders[1] ?? 0).ver, providerId: other}),
  ).toThrow('不能更换供应商')

  // Accessories alike. One delivery may bring both, under one number.
  const packs = [{accessoriesId: buttons, spec1Id: mm, spec2Id: black, num: 5, price: 9}]
  const enter = (kind: string, sure?: string) => {
    const mainBean = {providerId: supplier, invId: trims, partnerBillNo: 'AB12'}
    return ask(`accessories-pur-${kind}-saveBill`, {jsonParam: {mainBean, details: packs, sure}})
  }
  const ordered = enter('order')
  // The same number stands on a bill for cloth, and that isn't what is asked about: confirming the
  // order is enough for the next save. Only the third one meets a bill for accessories with this
  // number.
  expect(() => enter('bill', '')).toThrow('纽扣 15mm 黑 待入5包')
  enter('bill', String(ordered.id))
  expect(() => enter('bill', String(ordered.id))).toThrow('已经录入过')
})

test('a roll goes back at the air gap at which it came, whatever the material says by now', () => {
  const {ask, books, header, cloth, red} = purchasing()
  books.save('parameter', {mainBean: {code: 'enable_fabric_batch_stock', val: '1'}})
  // `more` changes the line, `from` the header, so that a roll can come from another supplier.
  const bill = (num: number, more: Row = {}, from: Row = {}) =>
    ask('fabric-pur-bill-saveBill', {
      jsonParam: {
        mainBean: {...header, ...from},
        details: [{fabricId: cloth, colorId: red, num, originalNum: num, ...more}],
      },
    })
  bill(10, {airGap: 95, batchNo: 'A'})
  bill(10, {airGap: 90, batchNo: 'B'})
  // Another supplier calls one of his own the same.
  const providerId = books.save('provider', {mainBean: {name: 'O', typeId: 1}}).id
  bill(10, {airGap: 80, batchNo: 'A'}, {providerId})
  books.save('fabric', {mainBean: {id: cloth, airGap: 96}}, {keepsAll: true})
  const {id} = bill(-10, {batchNo: 'a'})
  // The roll came as 10 × 4 × 0.95 = 38 metres and goes back as 38. The material's present 96
  // would take 38.4, the other supplier's roll of that name 32. The small `a` finds batch `A`.
  expect(books.lines('fabricPurBill', 'details', id)).toMatchObject([{num: -380_000, airGap: 95_000_000}])
  // At 91 the return would take 36.4 metres from a roll of 36. Without a gap of its own it takes
  // the roll's 90 and empties it exactly.
  expect(() => bill(-10, {batchNo: 'B', airGap: 91})).toThrow('还差0.4')
  bill(-10, {batchNo: 'B'})
})
