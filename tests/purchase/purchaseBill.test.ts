// @vitest-environment happy-dom

import {expect, test} from 'vitest'
import {questionAbout} from '@/core/doubts'
import {BillType, DictCodes} from '@/core/enums'
import {container} from '@/core/inject'
import type {MaterialSkuLine} from '@/core/material/skuLine'
import {askedBy} from '@/core/request/errors'
import {MaterialLines} from '@/material'
import {PurchaseBillStore} from '@/purchase/bill/purchaseBillStore'
import {proposeAnew} from '@/purchase/news'
import {sql} from '../../server/store/db'
import {openPhone} from '../shell/openScreens'

/**
 * Prepares one fabric order of 100 at a price of 20, with a picture attached. Besides the books
 * and the order's id it returns two helpers: one opens the order in a form of a given type, the
 * other types a number into its rows.
 */
async function factoryWithOrder() {
  const {books} = await openPhone()
  const color = books.save('dict', {mainBean: {typeId: '13002', codeName: '142#'}}).id
  const providerId = books.save('provider', {mainBean: {name: '锦绣纺织', typeId: 1}}).id
  const invId = books.save('inventory', {mainBean: {name: '面料仓', typeId: 1}}).id
  const numUnit = books.where('dict', {typeId: '13003'})[0]?.id
  const fabricId = books.save('fabric', {mainBean: {name: '毛圈布', numUnit}, details: [{colorId: color}]}).id
  // The picture's row is inserted directly, under the user's own factory, so that the P1 in the
  // order refers to a file that exists.
  books.db.run(sql`insert into file values('P1', ${books.who.factoryId}, 'a.png', 'image/png', '')`)
  const order = books.save('fabricPurOrder', {
    mainBean: {providerId, invId, attachmentDocId: 'P1'},
    details: [{fabricId, colorId: color, num: 100, price: 20}],
  })
  // The type is set before the order is loaded. Each call gives a form with its own state, which
  // is what lets two of them stand for two users.
  async function open(billType: BillType) {
    const form = container.resolve(PurchaseBillStore)
    form.setUp(billType)
    await form.open({id: order.id})
    return form
  }
  // Writes the same number into every row, as text, the way an input delivers it.
  const type = (form: PurchaseBillStore, num: string) => {
    for (const row of form.materialLines.rows) form.materialLines.set(row, 'num', num)
  }
  return {books, id: order.id, open, type}
}

test('the last picture can be taken from an order; others stay when it is corrected', async () => {
  const {books, id, open, type} = await factoryWithOrder()
  const form = await open(BillType.FabricPurchaseOrder)
  type(form, '90')
  await form.save()
  // 90 is stored as 900,000 ten-thousandths. The picture was not touched in the form and has to
  // survive the correction.
  expect(books.find('fabricPurOrder', id)).toMatchObject({attachmentDocId: 'P1', totalNum: 900_000})
  form.updateItemPropsForKey('attachmentDocId', {value: []})
  await form.save()
  // An absent value counts as removed just as an empty one does.
  expect(books.find('fabricPurOrder', id).attachmentDocId ?? '').toBe('')
})

test('who comes second learns what of an order is still open, and keeps what he has typed', async () => {
  const {books, open, type} = await factoryWithOrder()
  // Both forms are loaded before either is saved, so both start from 100 still to come.
  const [first, second] = [await open(BillType.FabricPurchaseOrderPurin), await open(BillType.FabricPurchaseOrderPurin)]
  type(first, '60')
  await first.save()
  type(second, '70')
  // The first took 60, so 40 are left and 70 is too much. The message names the old and the new
  // figure.
  await expect(second.save()).rejects.toThrow('毛圈布 142#：待入 100 → 40')
  // The refusal must not overwrite the input: the row keeps 70 until the user corrects it himself.
  expect(second.materialLines.rows.map(({num}) => num)).toEqual(['70'])
  type(second, '40')
  await second.save()
  // 60 and 40 together make up exactly the 100 ordered.
  expect(books.where('fabricPurBill', {}).map(({totalNum}) => totalNum)).toEqual([600_000, 400_000])
})

test('cloth is proposed for where cloth was last brought, until a warehouse is chosen', async () => {
  const {books, id, open} = await factoryWithOrder()
  const {providerId, invId} = books.find('fabricPurOrder', id)
  // A line of the order serves as a ready-made row of cloth for the form further down.
  const [cloth] = (await open(BillType.FabricPurchaseOrderPurin)).materialLines.toLines()
  if (!cloth) throw new Error('the order has a line')
  const yarns = books.save('inventory', {mainBean: {name: '纱线仓', typeId: 1}}).id
  const yarn = books.save('fabric', {mainBean: {name: '羊毛', typeId: 2}, details: [{colorId: cloth.spec1Id}]}).id
  const buy = (fabricId: unknown, invId: unknown) =>
    books.save('fabricPurBill', {mainBean: {providerId, invId}, details: [{fabricId, colorId: cloth.spec1Id, num: 1}]})
  buy(cloth.matId, invId)
  // The yarn is bought after the cloth, so the supplier's latest delivery of all went to the yarn
  // warehouse.
  buy(yarn, yarns)
  const form = container.resolve(PurchaseBillStore)
  form.setUp(BillType.FabricPurchase)
  await form.open()
  const warehouse = () => form.params.invId
  form.updateItemPropsForKey('providerId', {value: 'S', paramValue: providerId})
  // While the form has no lines, the supplier's latest delivery decides, and that was yarn.
  expect(warehouse()).toBe(yarns)
  // With a line of cloth in the form the proposal moves to where cloth was last brought, although
  // yarn came later.
  form.materialLines.add([{...cloth, typeId: 1}])
  form.proposeWarehouse()
  expect(warehouse()).toBe(invId)
  // From here the warehouse is the user's own choice, and a further proposal must leave it alone
  // even though the line is still cloth.
  form.updateItemPropsForKey('invId', {value: '纱线仓', paramValue: yarns})
  form.proposeWarehouse()
  expect(warehouse()).toBe(yarns)
})

test('of one delivery an order receives what it awaits; the rest is saved without a question about its number', async () => {
  const {books, id, open} = await factoryWithOrder()
  const {providerId, invId} = books.find('fabricPurOrder', id)
  const [line] = (await open(BillType.FabricPurchaseOrderPurin)).materialLines.toLines()
  if (!line) throw new Error('the order has a line')
  const {numUnit, name} = books.find('fabric', Number(line.matId))
  // A second fabric that no order awaits, in the same colour and unit, so that the delivery can be
  // split.
  const other = books.save('fabric', {mainBean: {name: `${name}2`, numUnit}, details: [{colorId: line.spec1Id}]}).id
  const form = container.resolve(PurchaseBillStore)
  form.setUp(BillType.FabricPurchase)
  await form.open()
  for (const [key, value] of Object.entries({providerId, invId, partnerBillNo: 'A1'}))
    form.updateItemPropsForKey(key as 'invId', {value: String(value), paramValue: value})
  // Without the ids that tie it to the order, the line looks like one typed by hand.
  const came = {...line, id: undefined, relBillDetId: undefined, num: '30'}
  form.materialLines.add([came, {...came, matId: other}])
  // The save is expected to be refused with a question. The refusal is turned into that question
  // here; had the save succeeded, this would be undefined and the hand-over would get an empty
  // list.
  const asked = await form.save().then(() => undefined, askedBy)
  // Returns the rows the order awaits and takes them out of this form, so that they cannot be
  // saved twice. The other fabric stays behind.
  const typed = form.handOver(asked?.first.skus ?? [])
  expect([typed.lines, form.materialLines.rows].map(([own]) => own?.matId)).toEqual([line.matId, other])
  const receipt = container.resolve(PurchaseBillStore)
  // What was handed over is given to the receipt before it opens the order, so the 30 typed has to
  // take precedence over the 100 still awaited.
  receipt.setUp(BillType.FabricPurchaseOrderPurin, undefined, typed)
  await receipt.open({id})
  receipt.setSaved((await receipt.save()).data.id)
  // By now a bill with the number A1 exists, yet the rest of the same delivery has to be saved
  // without being asked about it.
  await form.save()
  const bills = books.where('fabricPurBill', {partnerBillNo: 'A1'})
  // The same number stands on two bills of 30 each: one belongs to the order, the other to none.
  expect(bills.map(({relBillId, totalNum}) => [relBillId, totalNum])).toEqual([
    [id, 300_000],
    [null, 300_000],
  ])
})

test('each colour of an accessory gets what it was last ordered or bought for there, else its own price', async () => {
  const {books} = await openPhone()
  const entry = (typeId: string, codeName: string, more = {}) =>
    books.save('dict', {mainBean: {typeId, codeName, ...more}}).id
  const spec1Id = entry(DictCodes.AccessoriesSpec, '15mm')
  const [black, white] = ['黑', '白'].map(name => entry(DictCodes.AccessoriesColor, name, {parentCode: '1'}))
  // Black costs 9 and white 8 by the accessory's own prices, so each colour can be told apart from
  // the other and from what suppliers took.
  const accessoriesId = books.save('accessories', {
    mainBean: {name: '纽扣', spec1Ids: String(spec1Id), spec2Ids: [black, white].join()},
    details: [black, white].map((spec2Id, i) => ({spec1Id, spec2Id, price: 9 - i})),
  }).id
  const [first, second] = ['甲', '乙'].map(name => books.save('provider', {mainBean: {name, typeId: 2}}).id)
  const invId = books.save('inventory', {mainBean: {name: '辅料仓', typeId: 2}}).id
  // Runs once for orders and once for purchases. The last price differs, 10 and then 11, so that
  // the second round cannot pass on the price of the first.
  for (const [type, table, last] of [
    [BillType.AccessoriesPurchaseOrder, 'accessoriesPurOrder', 10],
    [BillType.AccessoriesPurchase, 'accessoriesPurBill', 11],
  ] as const) {
    const buy = (providerId: number | undefined, colors: (number | undefined)[], price: number) =>
      books.save(table as 'accessoriesPurOrder', {
        mainBean: {providerId, invId},
        details: colors.map(spec2Id => ({accessoriesId, spec1Id, spec2Id, num: 1, price})),
      }).id
    // The first supplier has sold black but never white.
    buy(first, [black], last)
    const form = container.resolve(PurchaseBillStore)
    form.setUp(type)
    // The form opens with both colours at 3, the price of the second supplier, and is then
    // switched to the first.
    await form.open({id: buy(second, [black, white], 3)})
    form.updateItemPropsForKey('providerId', {value: '甲', paramValue: first})
    await form.fetchLastPrice()
    // Black gets the first supplier's price. White has none with him and falls back to its own 8,
    // not to the 3 that stood there before.
    expect(form.materialLines.rows.map(({price}) => price)).toEqual([String(last), '8'])
  }
})

test('before goods come in, one question names what is far too much, and what has no price', async () => {
  const {open, type} = await factoryWithOrder()
  const form = await open(BillType.FabricPurchaseOrderPurin)
  const question = () => questionAbout(form.doubts, '确认入库吗？')
  // One less than one and a half times the 100 awaited: nothing is asked yet.
  type(form, '149')
  expect(question()).toBe('')
  const [row] = form.materialLines.rows
  if (!row) throw new Error('the order has a line')
  // In two batches, together half as much again.
  form.materialLines.addBatch(row)
  // Both batches get 75, which makes 150. Neither would be too much by itself, so the question
  // must come from adding up the batches of one line.
  type(form, '75')
  // One of the two batches loses its price, and the fabric is named once under the missing prices.
  form.materialLines.set(row, 'price', '')
  expect(question().split('\n')).toEqual([
    '比待入的多出一半以上：',
    expect.stringMatching(/^毛圈布 142# 150.*（待入 100）$/),
    '没有单价，将按0元入库：',
    '毛圈布 142#',
    '确认入库吗？',
  ])
  type(form, '1')
  // Ten times the ordered price of 20. The quantities were lowered first, so that this doubt comes
  // at the head of the question.
  form.materialLines.set(row, 'price', '200')
  expect(question().split('\n').slice(0, 2)).toEqual(['单价和订货单相差很多：', '毛圈布 142# ¥200（订货 ¥20）'])
  // What is only ordered costs nothing yet.
  const order = await open(BillType.FabricPurchaseOrder)
  for (const line of order.materialLines.rows) order.materialLines.set(line, 'price', '')
  expect(order.doubts).toEqual([])
})

test('an order that was made void or ended while its list was open says so before anything is typed', async () => {
  const {books, id, open} = await factoryWithOrder()
  const form = await open(BillType.FabricPurchaseOrder)
  // The order changes behind the open form, so that what the form shows is out of date.
  books.change('fabricPurOrder', id, {remark: '加急'})
  // He is shown what is new, and may then do it.
  await expect(form.invalidBill()).rejects.toThrow('备注：空 → 加急')
  // The first attempt was refused with the news. Now that the form knows it, closing the order
  // goes through without being opened again.
  await form.terminalBill()
  await expect(open(BillType.FabricPurchaseOrderPurin)).rejects.toThrow('已终结')
  // A flag of -1 marks the order as void. Both ways of opening it must then refuse, for correcting
  // as well as for receiving.
  books.setFlag('fabricPurOrder', id, -1)
  for (const type of [BillType.FabricPurchaseOrder, BillType.FabricPurchaseOrderPurin])
    await expect(open(type)).rejects.toThrow('作废')
})

// The same course is run for an order that was ended and for one made void; both have to lead to
// the same offer.
test.each(['ended', 'void'])(
  'what has come is received without its order, where that was %s while it was typed',
  async how => {
    const {books, id, open, type} = await factoryWithOrder()
    const form = await open(BillType.FabricPurchaseOrderPurin)
    type(form, '30')
    form.updateItemPropsForKey('partnerBillNo', {value: 'A7'})
    // A second form on the same order plays the other user, who closes it while the first is still
    // typing.
    const other = await open(BillType.FabricPurchaseOrder)
    await (how === 'ended' ? other.terminalBill() : other.invalidBill())
    // The rejection is kept as a value, because the error carries more than a message: a title for
    // the button and a function to run when it is pressed.
    const offer = await form.save().then(
      () => undefined,
      error => error,
    )
    expect([offer.message, offer.title]).toEqual([expect.stringContaining('终结'), '不按订货单入库'])
    // Who closes that for a look at what he has typed can still press again.
    expect(form.canSave).toBe(true)
    // Accepting the offer saves nothing by itself. It frees the form from its order, and the save
    // after it writes a bill without a related order while keeping the number and the 30 typed.
    offer.open()
    await form.save()
    expect(books.where('fabricPurBill', {})).toMatchObject([{relBillId: null, partnerBillNo: 'A7', totalNum: 300_000}])
    // Then it is ready for another delivery.
    await form.open({id})
    expect([form.isNew, form.materialLines.rows]).toEqual([true, []])
  },
)

test('what has arrived in full meanwhile is not proposed again to who has typed its price', async () => {
  const {books, open} = await factoryWithOrder()
  // Both see the full 100 awaited. The first saves them as proposed, which leaves nothing for the
  // second.
  const [first, second] = [await open(BillType.FabricPurchaseOrderPurin), await open(BillType.FabricPurchaseOrderPurin)]
  await first.save()
  // Only the price is typed; the quantity is still the one proposed by the form. That makes it
  // replaceable, unlike a number the user entered himself.
  for (const row of second.materialLines.rows) second.materialLines.set(row, 'price', '21')
  await expect(second.save()).rejects.toThrow('毛圈布 142#：待入 100 → 0')
  // The first refusal has withdrawn the proposed 100. Pressing save again therefore fails for want
  // of a quantity, not with the same news once more.
  await expect(second.save()).rejects.toThrow('数量')
  expect(books.where('fabricPurBill', {})).toHaveLength(1)
})

test('what somebody else has just bought for a plan is no longer proposed; what was typed stays', () => {
  const need = (fabricSkuId: number, purchaseLackNum: number) => ({fabricSkuId, purchaseLackNum})
  const lines = new MaterialLines()
  // Row 1 holds exactly what was proposed for it, 8.31. Row 2 holds 50 where 30 was proposed, so
  // it counts as typed. Row 3 lacks as much as before.
  lines.fill(
    [
      [1, '8.31'],
      [2, '50'],
      [3, '7'],
    ].map(([skuId, num]) => ({skuId, num, name: '布', spec1: `${skuId}#`, units: {}}) as MaterialSkuLine),
  )
  const before = [need(1, 8.31), need(2, 30), need(3, 7)]
  const news = proposeAnew(lines, before, [need(1, 0), need(2, 10), need(3, 7)])
  // A row is reported when its need has changed, whether or not its number is altered; the third
  // is therefore absent.
  expect(news).toEqual(['布 1#：待采 8.31 → 0', '布 2#：待采 30 → 10'])
  // The untouched 8.31 is emptied because nothing is needed any more. The 50 stays, although the
  // need has fallen from 30 to 10.
  expect(lines.rows.map(({num}) => num)).toEqual(['', '50', '7'])
})

test('of what a plan lacks a supplier is asked for what he usually sells; the others stand at 0', async () => {
  const {books} = await openPhone()
  const [A, B, C] = ['甲', '乙', '丙'].map(name => books.save('provider', {mainBean: {name, typeId: 1}}).id)
  // The supplier is optional: the fourth need below has none and stays proposed whoever is chosen.
  const need = (id: number, purchaseLackNum: number, accessoriesProviderId?: number) => ({
    ...{accessoriesId: id, accessoriesSkuId: id, purchaseLackNum, accessoriesProviderId},
  })
  const form = container.resolve(PurchaseBillStore)
  // The plan's needs are handed over before the form opens, and opening turns them into rows in
  // the same order.
  form.setUp(BillType.AccessoriesPurchaseOrder, {
    id: 1,
    about: 'A1 · SC1',
    skus: [need(1, 500, A), need(2, 0, C), need(3, 60, B), need(4, 7)],
  })
  await form.open()
  const nums = () => form.materialLines.rows.map(({num}) => num)
  expect(form.about).toBe('A1 · SC1')
  // Of what it has enough of it can get more.
  expect(nums()).toEqual(['500', '', '60', '7'])
  // Changes the supplier and lets the form share out the rows anew. With 甲 chosen, his 500 and the
  // unassigned 7 stay while the 60 of 乙 goes to 0; with 乙 it is the other way round. 丙 usually
  // sells just the row that lacks nothing, so he is asked for everything.
  const choose = (paramValue?: number) => {
    form.updateItemPropsForKey('providerId', {paramValue})
    form.leaveToOthers()
    return nums()
  }
  // Who sells none of it as a rule is asked for all of it.
  expect([choose(C), choose(A), choose(B), choose(C)]).toEqual([
    ['500', '', '60', '7'],
    ['500', '', '0', '7'],
    ['0', '', '60', '7'],
    ['500', '', '60', '7'],
  ])
  // 500 + 0 + 60 + 7. The need is counted whatever number stands in the rows.
  expect(form.lackingOf(form.materialLines.rows)).toBe(567)
  // What is his to sell is bought, or taken out of the order: nothing is forgotten in silence.
  choose(A)
  const [first, , , last] = form.materialLines.rows
  if (!first || !last) throw new Error('no lines')
  // The warehouse is filled in, so that the emptied quantity is what the check complains of.
  form.updateItemPropsForKey('invId', {paramValue: 1})
  form.materialLines.set(last, 'num', '')
  // The check is passed on as a bare function, so it must work without being called on the form.
  // The name in the message is blank because these needs carry none.
  expect(form.check).toThrow(/^请输入【 】的数量，如不需要采购可删除对应明细$/)
  // Removing the row settles it. The empty row that lacks nothing and the 0 left to another
  // supplier do not stop the check.
  form.materialLines.remove(last)
  expect(form.check).not.toThrow()
})
