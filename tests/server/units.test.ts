/*
 * Checks that stock, bills and reports hold together when the unit in which cloth is counted
 * changes. A switch moves the books between metres and kilograms, and a cloth can also be given
 * another unit by hand. The tests trade first, then change the unit, and then read, edit or void
 * the older bills. Quantities must follow the unit, while money owed stays put and an empty
 * warehouse stays empty. The starting state is metres at 4 to the kilogram, so tests that begin in
 * kilograms turn the switch before their first bill.
 */
import {expect, test} from 'vitest'
import {DictCodes} from '@/core/enums'
import {type Row, sql} from '../../server/store/db'
import {newId} from '../../server/store/write'
import {today} from '../../server/time'
import {checkSums} from './factory'
import {purchasing} from './purchases'

/** Cloth K is kept by the metre, or by the kilogram while `convert('0')` holds. */
function converting() {
  const factory = purchasing()
  const {ask, books, cloth, red, cloths, header} = factory
  const convert = (val: '0' | '1') => {
    const code = 'enable_fabric_pur_in_unit_conversion'
    // Passing the id of an existing record changes that record; without one, the save adds the
    // setting.
    books.save('parameter', {mainBean: {id: books.where('parameter', {code})[0]?.id, code, val}})
  }
  const goods = {fabricId: cloth, colorId: red}
  // Takes kilograms as they stand on the supplier's bill, and a price per kilogram. Unlike
  // takeOut, its quantity does not depend on the unit in which the cloth is kept.
  const buy = (originalNum: number, more: Row = {}): Row =>
    ask('fabric-pur-bill-saveBill', {
      jsonParam: {mainBean: header, details: [{...goods, originalNum, price: 20, ...more}]},
    })
  const takeOut = (num: number): Row => {
    const mainBean = {matType: 1, inOutType: 2, invId: cloths}
    const details = [{matId: cloth, spec1Id: red, spec2Id: 0, num}]
    return ask('inv-in-out-adjust-saveFull', {jsonParam: {mainBean, details}})
  }
  // Stock is stored in ten-thousandths, so 47500 reads as 4.75. A sum over no rows is null, which
  // the division turns into 0.
  const inStock = () => books.db.get(sql`select sum(num) num from stock where holder = ${cloths}`)?.num / 10_000
  return {...factory, convert, goods, buy, takeOut, inStock}
}

test('whatever was done with cloth is told in the unit in which it is kept today', () => {
  const {answer, sessionId, ask, books, convert, goods, buy, takeOut, inStock, cloths, cloth, owed} = converting()
  const entry = (typeId: string) => books.save('dict', {mainBean: {typeId, codeName: 'x'}}).id
  const [spec1Id, spec2Id] = [entry(DictCodes.Color), entry(DictCodes.Size)]
  const product = {name: 'T', spec1Ids: spec1Id, spec2Ids: spec2Id}
  const productId = ask('mat-product-saveFull', {jsonParam: {product, fabrics: [{...goods, dosage: 1.5}]}}).id
  const producePlan = {productId, plannedDeliveryDate: today()}
  const producePlanId = ask('produce-plan-saveFull', {
    jsonParam: {producePlan, products: [{spec1Id, spec2Id, num: 10}]},
  }).id
  ask('produce-plan-makeEffective', {id: producePlanId})
  const F = books.save('processingFactory', {mainBean: {name: 'F', typeId: 1}}).id
  const issue = (operation: string, num: number): Row =>
    ask(`fabric-taken-bill-${operation}`, {
      jsonParam: {mainBean: {producePlanId, invId: cloths, providerId: F}, details: [{...goods, num}]},
    })

  // An airGap of 95 counts 95 percent of the length: 5 kg x 4 x 0.95 = 19 metres. The money still
  // follows the 5 kg, so 100 is owed. Issuing 16 and taking out 3 then empties the warehouse.
  const bought = buy(5, {airGap: 95})
  const issued = issue('saveFull', 16)
  const out = takeOut(3)
  // Ended before the switch is turned, so the figures of a finished plan are converted as well.
  ask('produce-plan-finish', {id: producePlanId})
  // Reads the same trade from several places: the flow with the newest first, the purchase line, a
  // report, the issue and the plan's dosages.
  const told = () => {
    const flow = ask('inv-listForFabricSpu', {matId: cloth}).rows.map((row: Row) => row.num)
    const [line] = ask('fabric-pur-bill-getFull', {id: bought.id}).details
    const report = 'qz-fact-report-trade-fabricStaticsDetails'
    const [{purInSum, takenOutSum}] = answer({apiKey: report, sessionId}).data.rows
    const [issues] = ask('fabric-taken-bill-list', {}).rows.slice(-1)
    const [{stdDosage, actualDosage}] = ask('produce-plan-getFull', {id: producePlanId, partBit: 4}).fabrics
    return [
      ...flow,
      line.originalNum,
      line.num,
      line.stockPrice,
      line.stockUnitName,
      purInSum,
      takenOutSum,
      issues.totalNum,
      stdDosage,
      actualDosage,
    ]
  }
  // The standard dosage is 10 garments x 1.5 = 15, and the price per metre is 100 / 19 = 5.263.
  const metres = [-3, -16, 19, 5, 19, 5.263, '米', 19, 16, 16, 15, 16]
  // Each quantity is a quarter of the one above, except the 5 kg that the supplier billed. The
  // price is the rounded one times four, 5.263 x 4 = 21.052, and not 100 / 4.75 calculated anew.
  const kilograms = [-0.75, -4, 4.75, 5, 4.75, 21.052, '千克', 4.75, 4, 4, 3.75, 4]
  expect(told()).toEqual(metres)
  // Going there, back and there again shows that nothing drifts. The last turn leaves the books in
  // kilograms, on which the steps after the loop rely.
  for (const [val, figures] of [
    ['0', kilograms],
    ['1', metres],
    ['0', kilograms],
  ] as const) {
    convert(val)
    expect(told()).toEqual(figures)
    expect([inStock(), owed()]).toEqual([0, 100])
    checkSums(books.db)
  }

  // What is left over comes back by the kilogram, and all of it can still be made void.
  const back = issue('refund-saveFull', 1)
  // The plan had used 4 kg and gives 1 back.
  expect(told().at(-1)).toBe(3)
  for (const {id} of [back, issued]) ask('fabric-taken-bill-deleteBill', {id})
  ask('inv-in-out-adjust-deleteBill', {id: out.id})
  // With the issue, its return and the removal void, the whole purchase is there again: 19 metres,
  // or 4.75 kg.
  expect(inStock()).toBe(4.75)
  const {mainBean, details} = ask('fabric-pur-bill-getFull', {id: bought.id})
  ask('fabric-pur-bill-saveBill', {jsonParam: {mainBean, details: [{...details[0], price: 10}]}})
  // The new price acts on the 5 kg billed, so 50 is owed, and the stock does not move.
  expect([inStock(), owed()]).toEqual([4.75, 50])
  ask('fabric-pur-bill-deleteBill', {id: bought.id})
  expect([inStock(), owed()]).toEqual([0, 0])
  checkSums(books.db)
})

test('however kilograms are rounded, an empty warehouse stays empty, and metres are the same metres again', () => {
  const {ask, books, convert, header, goods, takeOut, inStock, cloth} = converting()
  const twice = {mainBean: header, details: [1, 1].map(originalNum => ({...goods, originalNum, price: 20}))}
  const {id} = ask('fabric-pur-bill-saveBill', {jsonParam: twice})
  // The two lines were bought at 4 metres to the kilogram, 8 metres in all; the cloth itself now
  // says 3. At that rate neither 1 nor 7 metres comes to a whole number of ten-thousandths of a
  // kilogram, so rounding comes into play.
  books.save('fabric', {mainBean: {id: cloth, stockConversionRate: 3}}, {keepsAll: true})
  // Takes all 8 metres in two unequal parts, so that the roundings of both have to cancel out
  // against those of the purchase.
  for (const num of [1, 7]) takeOut(num)
  const told = () => {
    const {details} = ask('fabric-pur-bill-getFull', {id})
    const bought = details.map((line: Row) => [line.num, line.stockConversionRate])
    return [bought, ask('inv-listForFabricSpu', {matId: cloth}).rows.map((row: Row) => row.num)]
  }
  const before = told()
  for (const val of ['0', '1', '0', '1', '0'] as const) {
    convert(val)
    expect(inStock()).toBe(0)
    checkSums(books.db)
    // The figures were first read in metres, so they can be compared only while metres hold.
    // Prices are not among them, which is why the new price below does not disturb the comparison.
    if (val === '1') expect(told()).toEqual(before)
    // An old price is put right, though nothing of it is left.
    const {mainBean, details} = ask('fabric-pur-bill-getFull', {id})
    ask('fabric-pur-bill-saveBill', {
      jsonParam: {mainBean, details: details.map((line: Row) => ({...line, price: 21}))},
    })
    expect(inStock()).toBe(0)
  }
})

test('what was bought before a cloth got another unit can be made void, and leaves today’s stock alone', () => {
  const {
    ask,
    books,
    convert,
    buy,
    takeOut,
    inStock,
    cloth,
    owed,
    order,
    line,
    receive,
    red = 0,
    awaiting,
  } = converting()
  convert('0')
  const ordered = order([line(red, 8)]).id
  const wrong = receive(ordered, {[red]: {originalNum: 8}})
  const gone = takeOut(8)
  const yard = books.where('dict', {typeId: DictCodes.FabricUnit, codeName: '码'})[0]?.id
  books.save('fabric', {mainBean: {id: cloth, numUnit: yard}}, {keepsAll: true})
  buy(9)
  // 8 kg and 9 of the new unit, each at 20, make 160 + 180 = 340.
  expect([inStock(), owed()]).toEqual([9, 340])
  ask('fabric-pur-bill-deleteBill', {id: wrong.id})
  // Voiding takes the 160 off the debt but nothing off the stock: the 8 were kilograms and left
  // long ago, and subtracting them would turn 9 into 1.
  expect([inStock(), owed()]).toEqual([9, 180])
  // Nor are eight kilograms that don't come any more eight yards on their way.
  expect(awaiting()).toEqual([])
  // Voiding the removal would put 8 old units back among the new ones, so it is refused.
  expect(() => ask('inv-in-out-adjust-deleteBill', {id: gone.id})).toThrow('按原来的单位计数')
  checkSums(books.db)
})

test('a receipt that is made void after its cloth’s unit changed leaves the other cloth of its order on its way', () => {
  const {ask, books, order, full, line, convert, takeOut, cloth, red = 0, header} = converting()
  convert('0')
  const other = books.save('fabric', {mainBean: {name: 'L', typeId: 1}, details: [{colorId: red}]}).id
  const {id} = order([line(red, 8), {...line(red, 5), fabricId: other}])
  const receive = (fabricId: number, originalNum: number): Row => {
    // Read anew for each receipt, because the one before may have changed the order's version.
    const {mainBean, details} = full(id)
    const relBillDetId = details.find((line: Row) => line.fabricId === fabricId).id
    const ofOrder = {...header, srcType: '2', relBillId: id, relBillVer: mainBean.ver}
    const came = [{fabricId, colorId: red, originalNum, price: 20, relBillDetId}]
    return ask('fabric-pur-bill-saveBill', {jsonParam: {mainBean: ofOrder, details: came}})
  }
  const wrong = receive(cloth, 8)
  takeOut(8)
  const yard = books.where('dict', {typeId: DictCodes.FabricUnit, codeName: '码'})[0]?.id
  books.save('fabric', {mainBean: {id: cloth, numUnit: yard}}, {keepsAll: true})
  ask('fabric-pur-bill-deleteBill', {id: wrong.id})
  // The other cloth comes in two parts, 2 and then 3 of the 5 ordered. After the first the order
  // must still be open, with flag 1; after the second it is complete, with flag 3, as the cloth
  // with the changed unit is no longer waited for.
  const states = [2, 3].map(num => {
    receive(other, num)
    return full(id).mainBean.receiptFlag
  })
  expect(states).toEqual([1, 3])
})

test('where only cloth at factories was converted by an earlier version, the switch still turns back', () => {
  const {ask, books, db, convert, goods, buy, cloths, cloth, red} = converting()
  const F = books.save('processingFactory', {mainBean: {name: 'F', typeId: 1}}).id
  const {id} = buy(2)
  // Sends all 8 metres of the 2 kg on to F, so the cloth lies at a factory when the state below is
  // set up.
  ask('fabric-taken-bill-saveFull', {
    jsonParam: {mainBean: {invId: cloths, providerId: F}, details: [{...goods, num: 8}]},
  })
  const [{id: setting, createdDate: time} = {id: 0, createdDate: ''}] = books.where('parameter', {
    code: 'enable_fabric_pur_in_unit_conversion',
  })
  // The 8 metres at F become 2 kg by a move of -6, written as -60000. The setting remembers the
  // move in "converted", and the ledger gets it as a bill of the setting itself. The purchase line
  // stays at 8.
  const move = {matType: 1, matId: cloth, spec1: red ?? 0, holder: F, num: -60_000}
  db.run(sql`update parameter set val = '0', converted = ${JSON.stringify([move])} where id = ${setting}`)
  db.run(sql`insert into stock_move(billId, billType, time, factoryId, matId, spec1, spec2, batchNo, holder, quality,
    matType, num, at) values(${setting}, 0, ${time}, ${books.who.factoryId}, ${cloth}, ${move.spec1}, 0, '', ${F}, 1,
    1, ${move.num}, ${time})`)
  // Has to stand between the two bills above and the two below, which are counted in kilograms.
  db.run(sql`update fabric set countedSince = ${newId(db)} where id = ${cloth}`)
  buy(1)
  ask('fabric-taken-bill-saveFull', {
    jsonParam: {mainBean: {invId: cloths, providerId: F}, details: [{...goods, num: 1}]},
  })

  convert('1')
  // F holds 2 + 1 = 3 kg, which are 12 metres again.
  expect(db.get(sql`select num from stock where holder = ${F}`)?.num).toBe(120_000)
  const bought = ask('fabric-pur-bill-detail-list', {}).rows.map((row: Row) => [row.billId === id, row.num])
  // The later purchase turns from 1 kg into 4 metres. The earlier one was never converted and must
  // stay at 8; multiplied once more it would be 32.
  expect(bought).toEqual([
    [false, 4],
    [true, 8],
  ])
  checkSums(db)
})

test('bills of metres and of kilograms say how much of each', () => {
  const {ask, books, cloth, red, cloths, header, goods, convert} = converting()
  convert('0')
  const unit = (codeName: string) => books.where('dict', {typeId: DictCodes.FabricUnit, codeName})[0]?.id
  const rib = books.save('fabric', {
    mainBean: {name: 'R', typeId: 1, numUnit: unit('米')},
    details: [{colorId: red}],
  }).id
  books.change('fabric', cloth, {numUnit: unit('千克')})
  const lines = [
    {...goods, num: 20},
    {fabricId: rib, colorId: red, num: 100},
  ].map(line => ({...line, price: 1}))
  // A delivery date long past puts the order on the overdue list.
  const dated = {...header, deliveryDate: '2020-01-01'}
  const order = ask('fabric-pur-order-saveBill', {jsonParam: {mainBean: dated, details: lines}}).id
  // The first line is the cloth counted in kilograms; 5 of its 20 arrive, and the rib stays open.
  const [{id: relBillDetId}] = ask('fabric-pur-order-getFull', {id: order}).details
  const {ver} = ask('fabric-pur-order-getFull', {id: order}).mainBean
  const came = {...goods, relBillDetId, originalNum: 5, num: 5, price: 1}
  const receipt = {...header, srcType: '2', relBillId: order, relBillVer: ver}
  ask('fabric-pur-bill-saveBill', {jsonParam: {mainBean: receipt, details: [came]}})
  const all = lines.map(line => ({...line, originalNum: line.num}))
  ask('fabric-pur-bill-saveBill', {jsonParam: {mainBean: header, details: all}})
  const moved = lines.map(({fabricId: matId, num}) => ({matId, spec1Id: red, spec2Id: 0, num}))
  const target = books.save('inventory', {mainBean: {name: 'X', typeId: 1}}).id
  const move = {matType: 1, moveType: 1, fromInvId: cloths, targetInvId: target}
  // Comes before the removal from X, which takes out these same amounts.
  ask('inv-move-out-saveFull', {jsonParam: {mainBean: move, details: moved}})
  ask('inv-in-out-adjust-saveFull', {jsonParam: {mainBean: {matType: 1, inOutType: 2, invId: target}, details: moved}})

  const texts = (list: string) => ask(list, {}).rows.map(({totalText, receiptText}: Row) => [totalText, receiptText])
  expect(texts('fabric-pur-order-list')).toEqual([['20千克 100米', '5千克']])
  expect(texts('overdue-getOverdueList')).toEqual([['20千克 100米', undefined]])
  // Neither purchase bill has a receiptText, and sorting puts undefined last, so the order in
  // which the bills are listed does not matter.
  expect(texts('fabric-pur-bill-list').flat().toSorted()).toEqual(['20千克 100米', '5千克', undefined, undefined])
  expect(texts('inv-move-out-list')).toEqual([['20千克 100米', undefined]])
  expect(texts('inv-in-out-adjust-findBill')).toEqual([['20千克 100米', undefined]])
})
