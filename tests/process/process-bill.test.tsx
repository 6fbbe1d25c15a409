// @vitest-environment happy-dom
import {fireEvent, screen, waitFor} from '@testing-library/react'
import {beforeEach, expect, onTestFinished, test, vi} from 'vitest'
import {topLayer} from '@/component/dialogs/overlay/layers'
import {BizParamsStore} from '@/core/bizParamsStore'
import {container, useGlobalData} from '@/core/inject'
import {sum} from '@/core/sum'
import {PrintStore} from '@/print/printStore'
import {openProcessBill, stockIn} from '@/process'
import {ProcessOutSourceListScreen} from '@/process/bills/list'
import {ProcessReceiveStore} from '@/process/process-bill/receiveStore'
import {ProcessOutSourceStore} from '@/process/process-bill/sendStore'
import {ProducePurinStore} from '@/process/stock-in/stockInStore'
import type {Row} from '../../server/store/db'
import {sql} from '../../server/store/db'
import {today} from '../../server/time'
import {loseAnswer} from '../badNetwork'
import {styleToPlan} from '../produce/factory'
import {openPhone, openScreens, type Phone, press} from '../shell/openScreens'

let app: Phone
let work: {producePlanId: number; processId: number}
/**
 * One key for each size in the form colour_size, as the stores use it for their quantities; S
 * comes first, then M.
 */
let cells: string[]
let lastProcess: number
let factories: {id: number; name: string; processorTypeId: number}[]

/** A plan of 60 black ones in S and 40 in M, with two processes; two factories that could do them. */
beforeEach(async () => {
  app = await openPhone()
  const {books} = app
  const {productId, colors, sizes} = styleToPlan(app)
  const producePlanId = books.save('producePlan', {mainBean: {productId, plannedDeliveryDate: today(3)}}).id
  const details = [60, 40].map((num, i) => ({spec1Id: colors[0], spec2Id: sizes[i], num}))
  books.save('planRecord', {mainBean: {planId: producePlanId}, details})
  books.change('producePlan', producePlanId, {flag: 1})
  cells = sizes.map(size => `${colors[0]}_${size}`)
  // The plan has two processes. Work goes through the first by default, and lastProcess is the one
  // whose good pieces can be stocked in.
  const [first = 0, last = 0] = books.lines('producePlan', 'processes', producePlanId).map(line => line.processId ?? 0)
  work = {producePlanId, processId: first}
  lastProcess = last
  factories = ['鸿运印花厂', '巧手绣花厂'].map(name => ({
    id: books.save('processingFactory', {mainBean: {name}}).id,
    name,
    processorTypeId: 3,
  }))
})

/**
 * Functions and not values, because cells is filled anew before each test and is still empty when
 * this line runs.
 */
const [cellS, cellM] = [() => cells[0] ?? '', () => cells[1] ?? '']

/**
 * A fresh store for each call, like a newly opened sheet. With an id in more it opens that bill
 * for editing; without one it proposes what is still open.
 */
async function sender(more: object = {}) {
  const store = container.resolve(ProcessOutSourceStore)
  store.setWork({...work, ...more})
  await store.open(more)
  return store
}
async function receiver(more: object = {}) {
  const store = container.resolve(ProcessReceiveStore)
  store.setWork({...work, ...more})
  await store.open(more)
  return store
}
/**
 * Each entry names a factory by its place in factories, then the pieces in S and in M. An empty
 * text means that none are sent.
 */
async function send(nums: [number, string, string][]) {
  const store = await sender()
  for (const [place, [factory, small, medium]] of nums.entries()) {
    // The store starts with one item of its own, so only the second entry and later ones need a
    // new one.
    if (place) store.addOutSourceItem()
    const item = store.outsourceItems[place]
    if (!item) continue
    await store.chooseProcessor(item, factories[factory] as (typeof factories)[0])
    item.quantities.set(cellS(), small)
    item.quantities.set(cellM(), medium)
  }
  // Three decimals on purpose: the price is rounded to 2.35, which is stored as 23,500, that is
  // times 10,000.
  store.updateItemPropsForKey('price', {value: '2.345', paramValue: '2.345'})
  return {store, rows: (await store.save()).data.rows as number[]}
}

/** Of S so many go out for a process, and come back as good, defective and scrap. */
function goThrough(processId: number, nums: number[], num = sum(nums)) {
  // Books both bills directly on the server, past the stores and their questions. The place in
  // nums gives the quality: 1 good, 2 defective, 3 scrap. A larger num leaves the difference with
  // the factory, so [47, 5, 3] with 60 keeps 5 outside.
  const [spec1Id, spec2Id] = cellS().split('_')
  const mainBean = {...work, processId, processVuzavadId: factories[0]?.id, price: 1}
  app.books.save('processOutBill', {mainBean, details: [{spec1Id, spec2Id, num}]})
  const details = nums.map((num, i) => ({spec1Id, spec2Id, num, qualityFlag: i + 1}))
  app.books.save('processReceiveBill', {mainBean, details})
}

/** A message that has been read goes by itself first. */
const answer = async (text: string) => fireEvent.click(await screen.findByRole('button', {name: text}))

test('two factories get one bill each; what comes back is kept by quality, and paid where it is good', async () => {
  const fresh = await sender()
  expect([fresh.totalNum, fresh.isNew]).toEqual([100, true])
  // A slip of one zero: 600 where 60 are open is 540 too many. The sheet names the size but
  // doesn't correct the figure.
  fresh.outsourceItems[0]?.quantities.set(cellS(), '600')
  expect(fresh.tooMuch.where).toEqual([expect.stringMatching(/ S 多540件$/)])
  fresh.outsourceItems[0]?.quantities.set(cellS(), '60')
  expect(fresh.tooMuch.where).toEqual([])
  await expect(fresh.save()).rejects.toThrow('请选择加工厂/工人')

  // Nobody is asked about a bill of nothing.
  const empty = await sender()
  await empty.chooseProcessor(empty.outsourceItems[0] as never, factories[0] as (typeof factories)[0])
  for (const cell of cells) empty.outsourceItems[0]?.quantities.set(cell, '')
  expect(() => empty.check()).toThrow('请输入外发数量')
  const {rows} = await send([
    [0, '60', ''],
    [1, '', '40'],
  ])
  expect(rows).toHaveLength(2)
  // Both bills travel in a single request, so they can't end up with one saved and the other not
  // sent.
  expect(app.sent.filter(({apiKey}) => apiKey.endsWith('batchSave'))).toHaveLength(1)
  expect((await sender()).totalNum).toBe(0)
  // Whoever still sees the old figures can't send the same pieces again.
  fresh.outsourceItems[0] = {...(fresh.outsourceItems[0] as any), processVuzavad: {vuzavadId: factories[0]?.id}}
  await expect(fresh.save()).rejects.toThrow('请核对后再保存')
  // The refusal also brings the figures up to date: nothing is left to send.
  expect(fresh.totalNum).toBe(0)

  const desk = await receiver()
  expect(desk.factorys.map(({outSum, diffNum}) => [outSum, diffNum])).toEqual([
    [60, 60],
    [40, 40],
  ])
  // With two factories to choose from, none is chosen beforehand, and saving insists on a choice.
  expect(desk.holder).toBeUndefined()
  await expect(desk.save()).rejects.toThrow('请选择加工厂/工人')
  await desk.chooseHolder(desk.factorys[0] as (typeof desk.factorys)[0])
  // Choosing the factory fills in what it still has and the price of its bill.
  expect([desk.qualities.qualified.total, desk.itemPropsForKey('price', 'value')]).toEqual([60, '2.35'])
  // Defective pieces and scrap are taken out of the good ones of the same cell: 60 − 5 − 1 leaves
  // 54, without anybody typing it.
  desk.qualities.defective.set(cellS(), '5')
  desk.qualities.scraps.set(cellS(), '1')
  const {id} = (await desk.save()).data
  const linesOf = () =>
    app.books.lines('processReceiveBill', 'details', id).map((line: Row) => [line.qualityFlag, line.num / 10_000])
  expect(linesOf()).toEqual([
    [1, 54],
    [2, 5],
    [3, 1],
  ])
  // 54 × 2.35
  expect(app.books.find('processReceiveBill', id).totalSum).toBe(12_690)

  const before = app.books.lines('processReceiveBill', 'details', id).map((line: Row) => line.id)
  const edit = await receiver({id})
  expect(edit.qualities.toLines().map(({num}) => num)).toEqual(['54', '5', '1'])
  edit.qualities.scraps.set(cellS(), '')
  edit.qualities.qualified.set(cellS(), '55')
  await edit.save()
  expect(linesOf()).toEqual([
    [1, 55],
    [2, 5],
  ])
  // The two lines that remain keep their ids and only the scrap line goes. Lines deleted and
  // written anew would have other ids.
  expect(app.books.lines('processReceiveBill', 'details', id).map((line: Row) => line.id)).toEqual(before.slice(0, 2))
})

test('where all work of these days has come back, the list of what is outside says that nothing is, and leads to what was', async () => {
  await send([[0, '60', '']])
  const desk = await receiver()
  desk.qualities.qualified.set(cellS(), '60')
  await desk.save()
  openScreens({ProcessOutSourceListScreen}).push('ProcessOutSourceListScreen')
  await screen.findByText('没有未完成的委外加工单')
  // The list opens on a limited span of days and on open work; this step widens the span, and the
  // bill shows up as wholly received.
  fireEvent.click(screen.getByText('查看全部时间'))
  await screen.findByText('全部接收')
})

test('of pieces that two phones receive at once none counts twice, and what was typed stays', async () => {
  await send([[0, '60', '40']])
  // Both sheets are opened before either saves, so each believes that all 100 pieces are still to
  // come.
  const [desk, gate] = [await receiver(), await receiver()]
  gate.qualities.defective.set(cellS(), '5')
  gate.updateItemPropsForKey('remark', {value: '夜班', paramValue: '夜班'})
  // M stays as proposed, so desk books 20 in S and 40 in M.
  desk.qualities.qualified.set(cellS(), '20')
  await desk.save()
  await expect(gate.save()).rejects.toThrow('您填写的还在，请核对后再保存')
  // 40 are left in S. The 5 typed as defective stay, and the proposal for good ones shrinks round
  // them to 35; M has nothing left and drops out.
  expect(gate.qualities.toLines().map(({qualityFlag, num}) => [qualityFlag, num])).toEqual([
    [1, '35'],
    [2, '5'],
  ])
  expect(gate.factorys[0]?.diffNum).toBe(40)
  const {id} = (await gate.save()).data
  // The second attempt goes through with 40 pieces, stored as 400,000, and with the remark typed
  // before the refusal.
  expect(app.books.find('processReceiveBill', id)).toMatchObject({totalNum: 400_000, remark: '夜班'})

  // The 5 defective pieces go out again, now to the second factory. The first has nothing left to
  // give but is still listed, hence the place 1 below.
  const {rows} = await send([[1, '5', '']])
  const late = await receiver()
  await late.chooseHolder(late.factorys[1] as (typeof late.factorys)[0])
  // A flag of -1 makes the bill void while the sheet is open, so the chosen factory no longer has
  // anything.
  app.books.setFlag('processOutBill', rows[0] ?? 0, -1)
  await expect(late.save()).rejects.toThrow('巧手绣花厂已经没有待接收的货，请重新选择加工厂/工人')
  // The choice is taken back too; otherwise the sheet would go on showing a factory with nothing
  // to receive.
  expect([late.holder, late.qualities.toLines()]).toEqual([undefined, []])
})

test('what somebody else has undone again is no news: the bill is saved at once', async () => {
  await send([[0, '60', '40']])
  const [desk, gate] = [await receiver(), await receiver()]
  // Voiding desk's receipt brings the figures back to what gate saw when it opened. Saving
  // compares the figures themselves, and so finds no difference.
  app.books.setFlag('processReceiveBill', (await desk.save()).data.id, -1)
  expect(await gate.save()).toMatchObject({code: 0})
})

test('a plan that was finished meanwhile says so', async () => {
  const store = await sender()
  await store.chooseProcessor(store.outsourceItems[0] as any, factories[0] as any)
  // The change goes past the open sheet, so only the server can notice it when the bill is saved.
  app.books.change('producePlan', work.producePlanId, {flag: 3})
  await expect(store.save()).rejects.toThrow('已结束')
})

test('a bill of scanned cards, several of one colour and size, loses none of them when it is changed', async () => {
  await send([[0, '60', '']])
  const [spec1Id, spec2Id] = cellS().split('_').map(Number)
  // Three lines share one cell of the sheet, which shows their sum of 50. If saving matched only
  // one line to the cell, the other cards' pieces would be lost.
  const cards = [20, 20, 10].map(num => ({spec1Id, spec2Id, qualityFlag: 1, num}))
  const mainBean = {...work, processVuzavadId: factories[0]?.id, price: 2}
  const {id} = app.books.save('processReceiveBill', {mainBean, details: cards})
  const edit = await receiver({id})
  expect(edit.qualities.qualified.total).toBe(50)
  edit.updateItemPropsForKey('remark', {value: '已核对', paramValue: '已核对'})
  await edit.save()
  const {totalQualifiedNum, totalSum, remark} = app.books.find('processReceiveBill', id)
  // Still 50 pieces, stored as 500,000, and 50 × 2 = 100.00 as 10,000 hundredths.
  expect([totalQualifiedNum, totalSum, remark]).toEqual([500_000, 10_000, '已核对'])
})

test('a bill that went out is changed in its place, and may take what is still open', async () => {
  const {rows} = await send([[0, '10', '']])
  const edit = await sender({id: rows[0]})
  const [item] = edit.outsourceItems
  // The bill's own 10 pieces count as available while it is edited: 50 are still open in S, and
  // with these it may go up to 60.
  expect([item?.quantities.get(cellS()), edit.available.get(cellS()), edit.available.get(cellM())]).toEqual([
    '10',
    '60',
    '40',
  ])
  item?.quantities.set(cellS(), '')
  item?.quantities.set(cellM(), '7')
  await edit.save()
  const lines = app.books.lines('processOutBill', 'details', rows[0] ?? 0)
  // The emptied S takes its line with it, so no line of zero pieces is left behind.
  expect(lines.map((line: Row) => line.num / 10_000)).toEqual([7])
  // 100 − 7: the 10 pieces in S have become free again.
  expect((await sender()).totalNum).toBe(93)

  // Once some of it has come back its day and remark can be.
  const [spec1Id, spec2Id] = cellM().split('_')
  const mainBean = {...work, processVuzavadId: factories[0]?.id, price: 2}
  app.books.save('processReceiveBill', {mainBean, details: [{spec1Id, spec2Id, num: 3, qualityFlag: 1}]})
  const late = await sender({id: rows[0]})
  late.updateItemPropsForKey('remark', {value: '分两次送', paramValue: '分两次送'})
  await late.save()
  // The price is still that of the sending, 2.35, although the receipt was booked at 2.
  expect(app.books.find('processOutBill', rows[0] ?? 0)).toMatchObject({remark: '分两次送', price: 23_500})
})

test('what was handed on can only grow by what the other still has', async () => {
  await send([[0, '30', '']])
  const [spec1Id, spec2Id] = cellS().split('_').map(Number)
  const [from, to] = factories.map(({id}) => id)
  // The first factory passes 10 of its 30 pieces to the second, so fromProcessVuzavadId limits the
  // bill and not the plan.
  const mainBean = {...work, fromProcessVuzavadId: from, processVuzavadId: to, price: 2}
  const {id} = app.books.save('processOutBill', {mainBean, details: [{spec1Id, spec2Id, num: 10}]})
  const edit = await sender({id})
  // 20 are left with the first factory, and the bill's own 10 make 30. M is 0, though the plan has
  // 40 open there, because the first factory was given none of them.
  expect([edit.available.get(cellS()), edit.available.get(cellM())]).toEqual(['30', '0'])
})

test('the price is that of the factory which was chosen last', async () => {
  await send([[0, '1', '']])
  const store = await sender()
  const [item] = store.outsourceItems
  const {fetch} = globalThis
  // Filled in once the request is held back; calling it lets that request go on.
  let letGo = () => {}
  // Only the question for the first factory's last price has to wait. All other requests pass, so
  // the second choice can finish first.
  vi.stubGlobal('fetch', async (...request: Parameters<typeof fetch>) => {
    if (
      String(request[1]?.body).includes('getProcessLastOutPrice') &&
      String(request[1]?.body).includes(`${factories[0]?.id}`)
    )
      await new Promise<void>(resolve => (letGo = resolve))
    return fetch(...request)
  })
  // Deliberately not awaited: the second choice has to overtake this one.
  const slow = store.chooseProcessor(item as any, factories[0] as any)
  await store.chooseProcessor(item as any, factories[1] as any)
  letGo()
  await slow
  vi.stubGlobal('fetch', fetch)
  // The second factory has no earlier price. The late answer for the first one, which would be
  // 2.35, must not fill the field.
  expect(store.itemPropsForKey('price', 'value')).toBe('')

  const [bill] = app.books.where('processOutBill', {})
  app.books.change('processOutBill', bill?.id ?? 0, {price: 1_255})
  await store.chooseProcessor(item as any, factories[0] as any)
  // An agreed price keeps all four decimals: 1,255 stored is 0.1255.
  expect(store.itemPropsForKey('price', 'value')).toBe('0.1255')

  // From here on the price is typed by hand, and changing the factory no longer replaces it.
  store.updateItemPropsForKey('price', {value: '8.55', paramValue: '8.55'})
  for (const factory of factories.slice(0, 2)) {
    await store.chooseProcessor(item as any, factory as any)
    expect(store.itemPropsForKey('price', 'value')).toBe('8.55')
  }
})

test('garments go into a warehouse for each quality; the one that lacks it is shown', async () => {
  const store = container.resolve(ProducePurinStore)
  const {productId = 0} = app.books.find('producePlan', work.producePlanId)
  store.setPlan({producePlanId: work.producePlanId, productId})
  await store.open()
  // What its processes haven't finished would be refused.
  expect([store.qualities.qualified.total, store.note]).toEqual([0, expect.stringContaining('另有100件还没有完成工序')])
  // With this parameter garments may be stocked in before their processes are done, so the whole
  // plan of 100 is proposed and the note disappears.
  app.books.save('parameter', {mainBean: {code: 'process_plan_can_inv_by_unlimited', val: '1'}})
  await store.open()
  expect([store.qualities.qualified.total, store.note]).toEqual([100, ''])
  // The 3 come out of the good ones of that cell, which leaves 97 of 100 for the first warehouse.
  store.qualities.defective.set(cellS(), '3')
  await expect(store.save()).rejects.toThrow('请选择成品仓库')
  const invId = app.books.save('inventory', {mainBean: {name: '成品仓', typeId: 4}}).id
  store.updateItemPropsForKey('qualifiedInv', {value: '成品仓', paramValue: invId})
  // The checks stop at the first gap: the warehouse for good pieces, then the shop, then the
  // warehouse for defective ones. Each step here fills one so that the next can show.
  store.updateItemPropsForKey('toHFN', {paramValue: true})
  await expect(store.save()).rejects.toThrow('请选择禾帆门店，因为选择了入库到禾帆')
  store.updateItemPropsForKey('toHFN', {paramValue: false})
  await expect(store.save()).rejects.toThrow('请选择次品仓库')
  // The sheet has turned to the quality whose warehouse is lacking, so the user sees the field
  // that the message is about.
  expect(store.qualities.shown).toBe('defective')
  store.updateItemPropsForKey('defectiveInv', {value: '成品仓', paramValue: invId})
  const {id} = (await store.save()).data
  const {totalQualifiedNum, totalDefectNum} = app.books.find('planStockIn', id)
  expect([totalQualifiedNum, totalDefectNum]).toEqual([970_000, 30_000])
})

test('what came back flawed is proposed as such, and goes on to no further process', async () => {
  const [spec1Id, spec2Id] = cellS().split('_')
  // 60 went out and 60 came back, 55 of them good; only these are ready for the next process.
  goThrough(work.processId, [55, 5])
  expect((await sender({processId: lastProcess})).available.get(cellS())).toBe('55')
  // Only these go back to be mended: that is no slip of the finger.
  const mending = await sender()
  mending.outsourceItems[0]?.quantities.set(cellS(), '5')
  expect(mending.tooMuch.where).toEqual([])
  mending.outsourceItems[0]?.quantities.set(cellS(), '6')
  // 6, not 1. Nothing new is open in S, and the 5 flawed pieces explain a figure up to 5 but no
  // more; beyond that the excess is counted from what is open, which is 0.
  expect(mending.tooMuch.where).toEqual([expect.stringMatching(/ S 多6件$/)])
  goThrough(lastProcess, [47, 5, 3], 60)
  const {productId = 0} = app.books.find('producePlan', work.producePlanId)
  const open = async () => {
    const store = container.resolve(ProducePurinStore)
    store.setPlan({producePlanId: work.producePlanId, productId})
    await store.open()
    return store
  }
  const store = await open()
  const totals = ({qualities}: ProducePurinStore) =>
    [qualities.qualified, qualities.defective, qualities.scraps].map(({total}) => total)
  // The proposal takes over the qualities of the receipt and doesn't count as a change by the
  // user.
  expect([totals(store), store.hasChanged]).toEqual([[47, 5, 3], false])
  // He finds one more, and some are in stock already.
  store.qualities.defective.set(cellS(), '6')
  // The total stays at 55: the piece that turns defective comes out of the good ones.
  expect(totals(store)).toEqual([46, 6, 3])
  const invId = app.books.save('inventory', {mainBean: {name: '成品仓', typeId: 4}}).id
  app.books.save('planStockIn', {
    mainBean: {producePlanId: work.producePlanId},
    details: [10, 4].map((num, i) => ({spec1Id, spec2Id, invId, num, qualityFlag: i + 1})),
  })
  // What is in stock is taken off quality by quality: 47 − 10, 5 − 4, and 3 as before.
  const again = await open()
  // Of 100 that were ordered these were finished, 14 of which are in stock.
  expect([totals(again), again.note]).toEqual([[37, 1, 3], expect.stringContaining(`另有${100 - 47 - 5 - 3}件还没有`)])
})

test('whoever sends flawed pieces out with the others is asked nothing, and as many stay to be cut', async () => {
  // 40 good pieces arrive for the last process. 30 of them went out and 5 came back flawed, so 10
  // are open and 5 could go out to be mended.
  goThrough(work.processId, [40])
  goThrough(lastProcess, [25, 5])
  const store = await sender({processId: lastProcess})
  const askedAbout = (num: string) => {
    store.outsourceItems[0]?.quantities.set(cellS(), num)
    return store.tooMuch.where
  }
  // 16 is more than 10 + 5, so it is questioned, by its excess over the 10. 14 fits within 15 and
  // passes without a question.
  expect([askedAbout('16'), askedAbout('14')]).toEqual([[expect.stringMatching(/ S 多6件$/)], []])
  await store.save()
  // 60 − 40 in the first process. The flawed pieces sent out again haven't used up any of these.
  expect((await sender()).available.get(cellS())).toBe('20')
})

test('garments that were stocked in as defective and mended since come into stock again only after a question', async () => {
  const {books} = app
  const {producePlanId} = work
  const [spec1Id, spec2Id] = cellS().split('_')
  const invId = books.save('inventory', {mainBean: {name: '成品仓', typeId: 4}}).id
  goThrough(lastProcess, [28, 2])
  const details = [28, 2].map((num, i) => ({spec1Id, spec2Id, num, qualityFlag: i + 1, invId}))
  books.save('planStockIn', {mainBean: {producePlanId}, details})
  // The 2 pieces stocked in as defective come back good. On paper they look like fresh output,
  // though the warehouse already has them.
  goThrough(lastProcess, [2])
  openScreens({})
  const {productId = 0} = books.find('producePlan', producePlanId)
  // The sheet runs on while the steps below work it; the promise resolves when it is saved.
  const saved = stockIn({producePlanId, productId})
  fireEvent.click(await screen.findByRole('spinbutton', {name: / S$/}))
  // The field is filled through the sheet's own keypad, so the figure is a button and not typed
  // text.
  fireEvent.click(screen.getByRole('button', {name: '2'}))
  await press('确认入库')
  await screen.findByText(/返修回来的.* S 2件.*请用“返厂”转为合格品/s)
  await answer('仍要保存')
  expect(await saved).toBeDefined()
  // New ones are just stocked in.
  goThrough(lastProcess, [10])
  const more = container.resolve(ProducePurinStore)
  more.setPlan({producePlanId, productId})
  await more.open()
  // Good receipts come to 28 + 2 + 10 = 40 and the stock bookings to 28 + 2 + 2 = 32, which leaves
  // 8.
  expect(more.qualities.qualified.total).toBe(8)
  await more.save()
})

test('pieces are received at the price of the bill that they close, and too many only after a question', async () => {
  const cell = () => ({spec1Id: cellS().split('_')[0], spec2Id: cellS().split('_')[1]})
  const processVuzavadId = factories[0]?.id
  // Books the bill directly, so that the price can also be left open with undefined.
  const sendAt = (price: number | undefined, num: number) =>
    app.books.save('processOutBill', {mainBean: {...work, processVuzavadId, price}, details: [{...cell(), num}]})
  sendAt(2, 30)
  sendAt(3, 20)
  const first = await receiver()
  // The older bill comes first, so its price is proposed, and the text lists which pieces were
  // agreed at which price.
  expect([first.itemPropsForKey('price', 'value'), first.differentPrices]).toEqual([
    '2',
    '¥2　黑色 S　30件\n¥3　黑色 S　20件',
  ])
  const late = await receiver()
  // 30 pieces close exactly the bill at 2; the one at 3 stays open.
  first.qualities.qualified.set(cellS(), '30')
  expect(first.tooMany).toEqual([])
  const doubtsAt = (price: string) => {
    first.updateItemPropsForKey('price', {value: price, paramValue: price})
    return first.doubts.flatMap(({where}) => where)
  }
  // 20 is ten times the agreed price and raises a doubt that names both; the agreed price raises
  // none.
  expect(['20', '2'].map(doubtsAt)).toEqual([['¥20（约定 ¥2）'], []])
  const {id} = (await first.save()).data
  await expect(late.save()).rejects.toThrow('别人刚刚动过这些数量')
  // After the refusal this sheet holds only the 20 pieces of the second bill, so its price changes
  // to 3 and there is nothing left to tell apart.
  expect([late.itemPropsForKey('price', 'value'), late.differentPrices]).toEqual(['3', ''])
  // He has typed nothing that he could lose.
  expect(late.hasChanged).toBe(false)
  late.qualities.defective.set(cellS(), '30')
  // 30 typed against the 20 that are open.
  expect(late.tooMany).toEqual(['黑色 S 多10件'])

  // A correction and a receipt book the same pieces once, too.
  const edit = await receiver({id})
  late.qualities.defective.set(cellS(), '20')
  await late.save()
  edit.qualities.qualified.set(cellS(), '50')
  // As far as this sheet knows, its own 30 and the 20 still open allow 50.
  expect(edit.tooMany).toEqual([])
  await expect(edit.save()).rejects.toThrow('与它有关的数量有改动')
  // The other 20 have been received meanwhile, so only its own 30 are covered and 20 are too many.
  expect(edit.tooMany).toEqual(['黑色 S 多20件'])

  // Without an agreed price the receipt asks for one.
  app.books.db.run(sql`update processOutBill set price = null`)
  sendAt(undefined, 5)
  const free = await receiver()
  await expect(free.save()).rejects.toThrow('单价必填')
})

test('each colour and size is received at its own price, and what is mended for nothing costs nothing', async () => {
  const sendAt = async (price: string, small: string, medium: string) => {
    const store = await sender()
    const [item] = store.outsourceItems
    await store.chooseProcessor(item as never, factories[0] as (typeof factories)[0])
    item?.quantities.set(cellS(), small)
    item?.quantities.set(cellM(), medium)
    store.updateItemPropsForKey('price', {value: price, paramValue: price})
    const {rows} = (await store.save()).data
    return app.books.find('processOutBill', rows[0]).price
  }
  // Stored times 10,000, which keeps 6.4 exact as a whole number.
  expect([await sendAt('6.4', '30', ''), await sendAt('6', '', '6')]).toEqual([64_000, 60_000])
  const priceOf = (store: ProcessReceiveStore) => store.itemPropsForKey('price', 'value')
  const store = await receiver()
  expect([priceOf(store), store.differentPrices]).toEqual(['6.4', '¥6.4　黑色 S　30件\n¥6　黑色 M　6件'])
  store.qualities.qualified.set(cellS(), '')
  // Without the pieces in S only the bill for M is left to close, so the price follows it and the
  // list of differing prices is empty.
  expect([priceOf(store), store.differentPrices]).toEqual(['6', ''])
  await store.save()
  // What somebody has typed stays.
  const typed = await receiver()
  typed.updateItemPropsForKey('price', {value: '5', paramValue: '5'})
  // Changing a quantity normally looks up the price again; one that was typed is exempt.
  typed.qualities.qualified.set(cellS(), '20')
  expect(priceOf(typed)).toBe('5')

  // A price of 0 and no price are kept apart: the empty field is stored as null.
  expect([await sendAt('0', '', '2'), await sendAt('', '', '1')]).toEqual([0, null])
  const free = await receiver()
  free.qualities.qualified.set(cellS(), '')
  // The zero is proposed as a real price, and the piece without one is listed as such rather than
  // as ¥0.
  expect([priceOf(free), free.differentPrices]).toEqual(['0', '¥0　黑色 M　2件\n未定价　黑色 M　1件'])
})

test('garments that are finished come into stock without a question, though some were spoilt on their way and cut anew', async () => {
  const {books} = app
  const {producePlanId} = work
  books.save('parameter', {mainBean: {code: 'process_plan_can_inv_by_unlimited', val: '1'}})
  // One defective and one scrap are lost to the first process. The 2 cut anew replace them, which
  // makes 60 good ones again.
  goThrough(work.processId, [58, 1, 1])
  goThrough(work.processId, [2])
  goThrough(lastProcess, [60])
  const store = container.resolve(ProducePurinStore)
  store.setPlan({producePlanId, productId: books.find('producePlan', producePlanId).productId})
  // The parameter was saved on the server after the app had started, so the copy that the app
  // holds has to be fetched again before the store relies on it.
  await useGlobalData(BizParamsStore).refresh()
  await store.open()
  const askedAbout = (num: string) => {
    store.qualities.qualified.set(cellS(), num)
    return store.tooMany
  }
  // 60 is what the plan ordered in S and what was finished, so only the 61st piece is one too
  // many.
  expect(['60', '61'].map(askedAbout)).toEqual([[], [expect.stringMatching(/ S 多1件$/)]])
})

test('two open sheets stock the same garments in once', async () => {
  const {productId = 0} = app.books.find('producePlan', work.producePlanId)
  const invId = app.books.save('inventory', {mainBean: {name: '成品仓', typeId: 4}}).id
  app.books.save('parameter', {mainBean: {code: 'process_plan_can_inv_by_unlimited', val: '1'}})
  const open = async () => {
    const store = container.resolve(ProducePurinStore)
    store.setPlan({producePlanId: work.producePlanId, productId})
    await store.open()
    store.updateItemPropsForKey('qualifiedInv', {value: '成品仓', paramValue: invId})
    return store
  }
  // Both sheets propose all 100 pieces, as neither has saved yet.
  const [one, other] = [await open(), await open()]
  // M stays at its 40, so the first sheet stocks in 50 of the 100.
  one.qualities.qualified.set(cellS(), '10')
  await one.save()
  await expect(other.save()).rejects.toThrow('别人刚刚动过这些数量')
  // The refused sheet now proposes the rest: 60 − 10 in S and nothing in M.
  expect(other.qualities.qualified.get(cellS())).toBe('50')
  await other.save()
  const stocked = app.books.where('planStockIn', {}).map(bill => bill.totalQualifiedNum / 10_000)
  // Both bills together give the plan's 100; if the second had kept its old proposal, they would
  // come to 150.
  expect(stocked.reduce((sum, num) => sum + num)).toBe(100)
})

test('receipt, next process and stock-in follow one another, each with the right pieces in it', async () => {
  openScreens({})
  await send([[0, '60', '40']])
  // Not awaited yet, since the promise resolves only when the sheet closes, and the steps below
  // are what closes it.
  const saved = openProcessBill({...work, nextProcessId: lastProcess, isLastItem: false})
  fireEvent.click(await screen.findByRole('tab', {name: /接收/}))
  await screen.findByText('待入 100 · 已填 100', {exact: false})
  await press('确认接收')
  // Awaited before the question is answered: the first sheet is finished by then, and the next
  // process is a step of its own.
  expect(await saved).toBe(true)
  await screen.findByText('是否需要进行下一道工序外发')
  await answer('立即外发')
  // The next sheet proposes all that came back well.
  await screen.findByRole('button', {name: '确认外发（100）'})
  expect(topLayer()).toBeDefined()
})

test('what was received leads on, also where something is sent out after it in the same sheet', async () => {
  openScreens({})
  // 10 pieces in M are left to send, so the sheet has work in both of its tabs.
  await send([[0, '60', '30']])
  const saved = openProcessBill({...work, nextProcessId: lastProcess, isLastItem: false})
  fireEvent.change(await screen.findByLabelText('备注'), {target: {value: '急'}})
  fireEvent.click(await screen.findByRole('tab', {name: /接收/}))
  await press('确认接收')
  // The receipt is saved, but the sheet stays open with the 10 pieces still to go out.
  await answer('确认外发（10）')
  await answer('确定')
  expect(await saved).toBe(true)
  // The question belongs to the receipt made before. It must still come although a sending was the
  // last thing saved.
  await screen.findByText('是否需要进行下一道工序外发')
})

test('a bill whose sharing and printing fail is saved once all the same, and the sheet closes', async () => {
  openScreens({})
  useGlobalData(PrintStore).printerConfigs = [{id: 1, connectTypeId: 4}] as PrintStore['printerConfigs']
  const {fetch} = globalThis
  vi.stubGlobal('fetch', async (...request: Parameters<typeof fetch>) => {
    // Only sharing and printing fail, recognised by their names in the request body; the bill
    // itself can be saved.
    if (/shareBillParams|printProcessOutBill/.test(String(request[1]?.body))) throw new TypeError('Failed to fetch')
    return fetch(...request)
  })
  // Registered before the first step, so that fetch is restored even if a step below fails.
  onTestFinished(() => void vi.stubGlobal('fetch', fetch))
  await send([[0, '10', '']])
  const saved = openProcessBill({...work, type: 'outsource'})
  await press('外发并分享')
  await answer('确定')
  // Sharing fails a second time and is then declined; after that printing goes through the same
  // two steps. Neither retry may save the bill again.
  await answer('重试')
  await answer('不用了')
  await answer('打印')
  await answer('重试')
  await answer('不用了')
  expect(await saved).toBe(true)
  // One bill from send above and one from the sheet.
  expect(app.books.where('processOutBill', {})).toHaveLength(2)
})

test('what came back of the last process is stocked in as it is, and once', async () => {
  openScreens({})
  // The pieces skip the first process here; receiver, sender and the sheet all take the process
  // from work.
  work.processId = lastProcess
  await send([[0, '60', '40']])
  const saved = openProcessBill({...work, nextProcessId: 0, isLastItem: true, type: 'receive'})
  await screen.findByText('待入 100 · 已填 100', {exact: false})
  await press('确认接收')
  expect(await saved).toBe(true)
  await screen.findByText('可按接收数量直接入库')
  await press('确认入库')
  await answer('确定')
  // The stock-in sheet is left without saving. Nothing from it is in stock, as the 35 further down
  // show.
  await press('取消')
  await waitFor(() => expect(topLayer()).toBeUndefined())

  // 25 of them came in meanwhile: whoever is asked again stocks in the others.
  const {producePlanId} = work
  const [spec1Id = '', spec2Id = ''] = cellS().split('_')
  const invId = app.books.save('inventory', {mainBean: {name: '成品仓', typeId: 4}}).id
  const details = [{spec1Id, spec2Id, invId, qualityFlag: 1, num: 25}]
  app.books.save('planStockIn', {mainBean: {producePlanId}, details})
  const store = container.resolve(ProducePurinStore)
  // 30 good and 30 defective were received in S, where the plan has 60.
  const lines = [1, 2].map(qualityFlag => ({qualityFlag, spec1Id, spec2Id, num: '30'}))
  store.setPlan({producePlanId, productId: 0, received: {productId: 0, style: {}, cells: [], lines}})
  await store.open()
  // With 25 already in stock only 60 − 25 = 35 still fit, and the note says how many were left
  // out.
  expect([store.qualities.sums.get(cellS()), store.note]).toEqual([35, '有25件已经入库，或超出下单数量，没有填入'])
  // What went in before it was received went in as good: there are no more than 30 of those.
  expect([store.qualities.qualified.total, store.qualities.defective.total]).toEqual([5, 30])
})

test('whoever edits a bill while the factory signs it is told that his changes take the signature away', async () => {
  const {rows} = await send([[0, '60', '']])
  const id = rows[0] ?? 0
  // Opened before the signature arrives, so the sheet takes the bill for unsigned.
  const edit = await sender({id})
  edit.updateItemPropsForKey('remark', {value: '加急', paramValue: '加急'})
  // The signature refers to a stored file, so a row with that id has to be there first.
  app.books.db.run(sql`insert into file values('7', ${app.owner.factoryId}, '签名.png', 'image/png', '')`)
  app.books.change('processOutBill', id, {proFactSignDocId: '7'})
  await expect(edit.save()).rejects.toThrow('加工厂签名：未签名 → 已签名，修改后要重新签名')
  // A refused save changes nothing: the signature is still on the bill.
  expect(app.books.find('processOutBill', id).proFactSignDocId).toBe('7')
  // Saving again after the message counts as consent. The signature goes, and the remark typed
  // before the message is kept.
  await edit.save()
  expect(app.books.find('processOutBill', id)).toMatchObject({proFactSignDocId: '', remark: '加急'})
})

test('a receipt and an outsourcing bill that are corrected after their answers were lost hear nothing of others', async () => {
  const {rows} = await send([[0, '60', '']])
  const id = rows[0] ?? 0
  const edit = await sender({id})
  edit.outsourceItems[0]?.quantities.set(cellS(), '58')
  // The server has saved the 58, but the sheet hasn't heard of it and still takes the earlier
  // figures for the current ones.
  await loseAnswer(() => edit.save())
  edit.outsourceItems[0]?.quantities.set(cellS(), '59')
  // The bill differs from what the sheet once loaded, yet only through its own save. That must not
  // be taken for somebody else's change.
  await edit.save()
  expect(app.books.find('processOutBill', id).totalNum).toBe(590_000)

  const desk = await receiver()
  desk.qualities.qualified.set(cellS(), '40')
  await loseAnswer(() => desk.save())
  desk.qualities.qualified.set(cellS(), '41')
  await desk.save()
  // One receipt with 41 pieces: the second save has corrected the first one. Treated as a new
  // bill, it would have stood beside the one with 40.
  expect(app.books.where('processReceiveBill', {}).map(({totalNum}) => totalNum)).toEqual([410_000])
})
