// @vitest-environment happy-dom
import {fireEvent, screen, waitFor} from '@testing-library/react'
import {beforeEach, expect, test, vi} from 'vitest'
import {container} from '@/core/inject'
import {ProcessReceiveStore} from '@/process/process-bill/receiveStore'
import {ScanPurInScreen} from '@/process/scanning'
import {ChooseStepStore} from '@/process/scanning/chooseStepStore'
import {ScanPurInStore, weightOf} from '@/process/scanning/scanPurInStore'
import {disCardTicket} from '../../server/kinds/produce/disCard'
import {codesOf} from '../../server/kinds/produce/ticketCode'
import {loseAnswer, withBadNetwork} from '../badNetwork'
import {styleToPlan} from '../produce/factory'
import {openPhone, openScreens, type Phone, press} from '../shell/openScreens'

/**
 * These variables are assigned again before each test, and the tests work on them directly. A test
 * may therefore empty the store, void a bill or change a price without putting it back.
 */
let app: Phone
let store: ScanPurInStore
let choice: {processId: number; processName: string; vuzavadId: number; vuzavadName: string; price: string}
/**
 * The codes of the six cards of each plan, in the order of the bundles. `cards` belong to the plan
 * whose pieces are out at the factory; `strange` belong to the other plan and serve where a card
 * has to be refused.
 */
let [cards, strange]: string[][] = [[], []]

/** 60 pieces are out at a factory, with a card for each ten; another plan has cards too. */
beforeEach(async () => {
  // The phone has to be there first: the plans, the cards and the bills below are written into its
  // books, and the store is resolved after them.
  app = await openPhone()
  const {books} = app
  const {colors, sizes, newPlan} = styleToPlan(app)
  const cell = {spec1Id: colors[0], spec2Id: sizes[0]}
  const plans = [newPlan(60), newPlan(60)]
  ;[cards, strange] = plans.map(producePlanId => {
    books.change('producePlan', producePlanId, {flag: 1})
    // Six bundles of 10 of one colour and size make up the 60 of the plan. As they share one cell,
    // a receipt of several cards has a single line to correct.
    const bundles = Array.from({length: 6}, () => ({...cell, num: 10}))
    const {id} = books.save('disCard', {mainBean: {producePlanId}, cards: bundles})
    // The tests need the code that a scanner would read, not the id of the card, so each id is
    // turned into its code.
    return books.lines('disCard', 'cards', id).map(card => codesOf(books, disCardTicket)(card.id))
  }) as [string[], string[]]
  const [producePlanId = 0] = plans
  // The first process of the plan is the one sent out. Tests that need a later process take the
  // second line of the same list.
  const processId = books.lines('producePlan', 'processes', producePlanId)[0]?.processId ?? 0
  const vuzavadId = books.save('processingFactory', {mainBean: {name: '鸿运印花厂'}}).id
  // This is what makes pieces awaited: 60 are out at 2.5 each. Receipts are measured against this
  // number and this price.
  books.save('processOutBill', {
    mainBean: {producePlanId, processId, processVuzavadId: vuzavadId, price: 2.5},
    details: [{...cell, num: 60}],
  })
  // What a user would pick on the screen before he saves. The price is text, as it is in an input
  // field. The store drops the choice after a save that leaves no card behind, so tests set it
  // again for the next receipt.
  choice = {processId, processName: '裁剪', vuzavadId, vuzavadName: '鸿运印花厂', price: '2.5'}
  store = container.resolve(ScanPurInStore)
})

/**
 * Waits for each answer before the next card is read, so the order of the rows is the order of the
 * codes. The first refusal ends the loop and reaches the caller; the codes after it aren't read.
 */
const scan = async (...codes: string[]) => {
  for (const code of codes) await store.parseShortKey(code)
}
/**
 * Only bills with flag 1 count, so a bill that is voided with -1 drops out and the places of those
 * behind it move up.
 */
const bills = () => app.books.where('processReceiveBill', {flag: 1})
/**
 * Only keys that end with this name are counted here. The test of cards that are asked for
 * together looks for the name anywhere in the key.
 */
const asked = () => app.sent.filter(({apiKey}) => apiKey.endsWith('dis-card-parseShortLink'))

test('each card counts once, and all are of one plan, until the last of them is deleted', async () => {
  const [first = '', second = ''] = cards
  await scan(first, second)
  // Only the first card asks for the product as well; the second leaves the parameter out, since
  // the product is known by then.
  expect(asked().map(({includeMatProduct}) => includeMatProduct)).toEqual([1, undefined])
  // The same card in small letters is recognised as the one that is already there: no third row
  // appears, and there is no error either.
  await scan(first.toLowerCase())
  expect(store.source).toHaveLength(2)
  expect(store.source.map(({bundleNo}) => bundleNo)).toEqual([1, 2])
  // One of the two rows goes and one stays, so the store is still bound to the first plan and the
  // strange card is refused.
  store.remove(store.source[0] as never)
  await expect(scan(strange[0] ?? '')).rejects.toThrow('一次只能接收一个计划单')
  await expect(scan('6901234567892')).rejects.toThrow('这不是本厂的分发卡')
  // With the last row gone the plan is free again. The strange card is taken now, counts 10 and
  // brings its own product.
  store.remove(store.source[0] as never)
  await scan(strange[0] ?? '')
  expect([store.qualifiedCount, store.productInfo]).toMatchObject([10, {}])
})

test('a card that has come back from a process never comes back from it again, whoever scans it', async () => {
  const [first = '', second = ''] = cards
  // A second store stands for a second phone. It reads the first card before either has saved, so
  // both hold it and only the server can tell them apart.
  const other = container.resolve(ScanPurInStore)
  await scan(first)
  await other.parseShortKey(first)
  await other.parseShortKey(second)
  for (const phone of [store, other]) phone.setProcessInfo(choice)
  await store.save()
  // A change of the bill forgets none of its cards.
  const edit = container.resolve(ProcessReceiveStore)
  // The receipt is saved again with nothing but a remark changed. If that save lost the link to
  // its cards, the other phone could receive the first card once more.
  await edit.open({id: bills()[0]?.id})
  edit.updateItemPropsForKey('remark', {value: '已核对', paramValue: '已核对'})
  await edit.save()
  const setAside = vi.fn()
  // The refusal names the bundle and its 10 pieces, so that the user knows which card in his pile
  // is meant.
  await expect(other.save(setAside)).rejects.toThrow(/已经接收了这些分发卡.*第1扎 .*10件/)
  const refusal = expect.stringMatching(/^委外接收单.*已经接收$/)
  // The callback is handed the refused card with its code, a title and the reason. Only the first
  // card is in the list; the second stays in the store.
  expect(setAside).toHaveBeenCalledWith([{code: first, title: expect.stringContaining('第1扎'), refusal}])
  // The same store can save at once, now with the second card alone. Quantities are kept in
  // ten-thousandths, so 10 pieces read as 100,000.
  await other.save()
  expect(bills().map(({totalNum}) => totalNum)).toEqual([100_000, 100_000])
  // Once its bill is void, it is still to come.
  app.books.setFlag('processReceiveBill', bills()[0]?.id ?? 0, -1)
  await scan(first)
  store.setProcessInfo(choice)
  await store.save()
  // Three bills were written, but the first is void: the one of the other phone and the new one
  // for the first card are left.
  expect(bills()).toHaveLength(2)
})

/**
 * Clears what an earlier attempt may have left, for instance after a refused save, so that the
 * receipt is made of the given codes alone. A refusal passes through to the caller.
 */
async function receive(...codes: string[]) {
  for (const row of store.source) store.remove(row)
  await scan(...codes)
  store.setProcessInfo(choice)
  await store.save()
}
/** The last receipt has only so many pieces after all. */
async function correctTo(num: string) {
  const edit = container.resolve(ProcessReceiveStore)
  await edit.open({id: bills().at(-1)?.id})
  // The cards share one colour and size, so the first cell is the only one to correct.
  const [cell = ''] = edit.qualities.qualified.cells.keys()
  // The whole set of entered numbers is handed over. The other qualities are spread in first, or
  // the correction would drop them.
  edit.qualities.enter({...edit.qualities.entered, qualified: {[cell]: num}})
  await edit.save()
}

// Three cards bring 30 and the receipt is cut to 10, which frees 20. The first card takes 10 of
// them and its receipt is cut to 5. So 10 + 5 pieces are free, and the last two cards bring just
// these 15. With 10 + 5 + 15 = 30 nothing is left, and the second card is refused.
test('cards that were taken out of different receipts can be scanned together', async () => {
  const [first = '', second = '', third = ''] = cards
  await receive(first, second, third)
  await correctTo('10')
  await receive(first)
  await correctTo('5')
  await receive(first, second)
  expect(bills().map(({totalNum}) => totalNum / 10_000)).toEqual([10, 5, 15])
  await expect(receive(second)).rejects.toThrow('已经接收了这些分发卡')
})

// A receipt of 30 is cut to 20, so 10 pieces may come again, without a word on which card they
// belong to. Two cards would be 20 and are refused; one card fits. After that 20 + 10 = 30 are in,
// and neither card is taken any more.
test('what was taken out of a receipt again can be scanned again, and once', async () => {
  const [first = '', second = '', third = ''] = cards
  await receive(first, second, third)
  await correctTo('20')
  await expect(receive(first, second)).rejects.toThrow('已经接收了这些分发卡')
  await receive(second)
  await expect(receive(first)).rejects.toThrow('已经接收了这些分发卡')
  await expect(receive(second)).rejects.toThrow('已经接收了这些分发卡')
  expect(bills().map(({totalNum}) => totalNum / 10_000)).toEqual([20, 10])
})

test('a card says at the next process what is still good in it', async () => {
  const [first = '', second = '', third = ''] = cards
  await scan(first, second)
  // False stands for scrap, true for defective. Three pieces of the second card are scrapped, so 7
  // of its 10 are good.
  store.updateUnQualifiedNum(store.source[1] as never, false, '3')
  store.setProcessInfo(choice)
  await store.save()
  await scan(first, second, third)
  // The third card was never received and still says 10. The second brings only the 7 that were
  // good.
  expect(store.source.map(({num}) => num)).toEqual([10, 7, 10])
  // Starts the store afresh, for the three cards scanned above are not meant to be received.
  store.setup()
  // Its whole receipt was a slip.
  app.books.setFlag('processReceiveBill', bills()[0]?.id ?? 0, -1)
  await scan(second)
  // All 10 may be marked. Once that is saved, nothing good is left for a next process, and the
  // card is refused as soon as it is scanned.
  store.updateUnQualifiedNum(store.source[0] as never, true, '10')
  store.setProcessInfo(choice)
  await store.save()
  await expect(scan(second)).rejects.toThrow('第2扎都是次品或残品')
})

test('what is found later in a card keeps nobody from being paid for what he did before', async () => {
  const {books} = app
  const [{producePlanId = 0} = {}] = books.where('processOutBill', {})
  // Skips the first process, which is the cutting that `choice` stands for, and takes the second.
  const [, sewing] = books.lines('producePlan', 'processes', producePlanId)
  const [line] = books.lines('processOutBill', 'details', books.where('processOutBill', {})[0]?.id ?? 0)
  const cell = {spec1Id: line?.spec1Id, spec2Id: line?.spec2Id, num: 60}
  const mainBean = {producePlanId, processId: sewing?.processId, processVuzavadId: choice.vuzavadId, price: 3}
  // The sewing is sent out as well, all 60 pieces, so that a receipt for it is possible before the
  // cutting has come back.
  books.save('processOutBill', {mainBean, details: [cell]})
  // The receipt of the sewing is entered before that of the cutting.
  await scan(cards[0] ?? '')
  store.updateUnQualifiedNum(store.source[0] as never, true, '2')
  store.setProcessInfo({...choice, processId: sewing?.processId ?? 0, processName: '车缝'})
  await store.save()
  await scan(cards[0] ?? '')
  // The card says 10 and not 8: the two flaws were found at the sewing, and the cutting is still
  // to be received.
  expect(store.source.map(({num}) => num)).toEqual([10])
  store.setProcessInfo(choice)
  await store.save()
  // In the order of entry: the sewing with 10 - 2 = 8 good pieces, then the cutting with its full
  // 10.
  expect(bills().map(({totalQualifiedNum}) => totalQualifiedNum / 10_000)).toEqual([8, 10])
})

test('pieces that a factory still owes are not taken for those that come back from the next process', async () => {
  const {books} = app
  const [first = '', second = ''] = cards
  await scan(first, second)
  store.setProcessInfo(choice)
  await store.save()
  const edit = container.resolve(ProcessReceiveStore)
  await edit.open({id: bills()[0]?.id})
  const [cell = ''] = edit.qualities.qualified.cells.keys()
  // Twenty pieces were received and 18 are left after the correction. The missing 2 are no flaws;
  // the factory just hasn't delivered them.
  edit.qualities.enter({...edit.qualities.entered, qualified: {[cell]: '18'}})
  await edit.save()
  const [{producePlanId = 0} = {}] = books.where('processOutBill', {})
  const [, sewing] = books.lines('producePlan', 'processes', producePlanId)
  const [line] = books.lines('processOutBill', 'details', books.where('processOutBill', {})[0]?.id ?? 0)
  const mainBean = {producePlanId, processId: sewing?.processId, processVuzavadId: choice.vuzavadId, price: 3}
  const details = [{spec1Id: line?.spec1Id, spec2Id: line?.spec2Id, num: 18}]
  // Only the 18 that are there go on to the sewing, so the numbers of both processes differ from
  // the 20 on the cards.
  books.save('processOutBill', {mainBean, details})
  await scan(first, second)
  // Neither card is made smaller by the 2 that are owed, since no flaw was entered for either.
  expect(store.source.map(({num}) => num)).toEqual([10, 10])
})

test('a card that was taken out of a receipt with its flaws has all its pieces again', async () => {
  const [first = '', second = '', third = ''] = cards
  await scan(first, second, third)
  store.updateUnQualifiedNum(store.source[0] as never, true, '1')
  store.updateUnQualifiedNum(store.source[1] as never, true, '3')
  store.setProcessInfo(choice)
  await store.save()
  const edit = container.resolve(ProcessReceiveStore)
  await edit.open({id: bills()[0]?.id})
  const [cell = ''] = edit.qualities.qualified.cells.keys()
  // At first 26 were good and 4 defective. The second card has 7 good and 3 defective, and without
  // it 19 and 1 remain. The correction thus matches just this card.
  edit.qualities.enter({...edit.qualities.entered, qualified: {[cell]: '19'}, defective: {[cell]: '1'}})
  await edit.save()
  await scan(second)
  expect(store.source.map(({num}) => num)).toEqual([10])
  // What is found in it this time is all that counts.
  store.updateUnQualifiedNum(store.source[0] as never, true, '2')
  store.setProcessInfo(choice)
  await store.save()
  await scan(first, second, third)
  // The second card says 8, from the 2 flaws of its new receipt. If the 3 of the old one still
  // counted, it would say 5.
  expect(store.source.map(({num}) => num)).toEqual([9, 8, 10])
})

test('flaws are taken from what is good, never more than there is, and each quality is received as such', async () => {
  await scan(cards[0] ?? '')
  // Reads the row anew at each call, so that a number is always entered on what the store holds at
  // that moment.
  const mark = (isDefective: boolean, text: string) => {
    const [row] = store.source
    if (row) store.updateUnQualifiedNum(row, isDefective, text)
  }
  mark(true, '3')
  // 3 defective and 8 scrapped would be 11 of 10. The refused number leaves the 3 as they were.
  expect(() => mark(false, '8')).toThrow('次品和残品数量不能大于总数【10】!')
  // Negative numbers, fractions, numerals in characters and a blank are refused. The second
  // argument of `expect` names the text that failed.
  for (const text of ['-3', '1.5', '三', ' ']) expect(() => mark(false, text), text).toThrow('数量输入有误!')
  // Digits of full width, as a Chinese input method writes them, are read like plain ones. An
  // empty field, other than a blank, means none and takes the 5 back.
  mark(false, '５')
  mark(false, '')
  expect([store.qualifiedCount, store.defectiveCount, store.scrapsCount]).toEqual([7, 3, 0])
  // 3 + 7 is exactly the 10 of the card. That is the limit and still allowed, and it leaves
  // nothing good.
  mark(false, '7')

  // Without a factory the save stops before anything is received, and the card with its flaws
  // stays for the next attempt.
  await expect(store.save()).rejects.toThrow('请先选择加工厂!')
  store.setProcessInfo(choice)
  await store.save()
  const [bill] = bills()
  // With no good piece the sum is 0, whatever the price. The pieces appear under their own
  // quality, in ten-thousandths.
  expect(bill).toMatchObject({totalQualifiedNum: 0, totalDefectNum: 30_000, totalScrapNum: 70_000, totalSum: 0})
  expect([store.source, store.productInfo, store.processInfo]).toEqual([[], undefined, undefined])
  await expect(store.save()).rejects.toThrow('请扫描分发卡获取接收数据!')
  // The save has released the plan, so a card of another one is accepted now.
  await scan(strange[0] ?? '')
})

test('whoever is chosen brings his price, and what he still has', async () => {
  await scan(...cards.slice(0, 2))
  const steps = container.resolve(ChooseStepStore)
  steps.chooseProcess({id: choice.processId, name: choice.processName})
  steps.chooseVuzavad({id: choice.vuzavadId, name: choice.vuzavadName})
  // The price is asked for last: it depends on the plan, the process and the factory together.
  await steps.fetchPrice(store.producePlanId ?? 0)
  expect(steps.processPrice).toBe('2.5')
  const [[cell = '', awaited] = []] = [...(steps.awaited ?? [])]
  // Both sides use the same cell key, so 60 awaited and 20 scanned can be compared directly.
  expect([awaited, store.scanned.cells.get(cell)]).toEqual(['60', '20'])
})

test('what somebody else has received since is asked about, not received twice', async () => {
  await scan(...cards)
  store.setProcessInfo(choice)
  // All 60 scanned against 60 awaited is no surplus yet.
  await store.renewAwaited()
  expect(store.tooMany).toEqual([])
  const desk = container.resolve(ProcessReceiveStore)
  desk.setWork({producePlanId: store.producePlanId, processId: choice.processId})
  // Nothing is typed at the desk: what is awaited is proposed on opening, and saving it takes all
  // 60.
  await desk.open({})
  await desk.save()
  await store.renewAwaited()
  // Nothing is awaited any more, so the whole 60 that were scanned are too many.
  expect(store.tooMany).toEqual([expect.stringContaining('多60件')])
})

test('pieces that are scanned at another price than was agreed for them are asked about', async () => {
  await scan(...cards)
  const {spec1Id, spec2Id} = store.source[0] as (typeof store.source)[0]
  const {producePlanId, processId} = app.books.where('processOutBill', {})[0] as {
    producePlanId: number
    processId: number
  }
  const mainBean = {producePlanId, processId, processVuzavadId: choice.vuzavadId}
  const cell = {spec1Id, spec2Id, num: 40}
  // Of the 60 at 2.50, 40 are received here, and the next bill sends out 40 at 1.50. So 20 are
  // awaited at 2.50 and 40 at 1.50, again 60 in all.
  app.books.save('processReceiveBill', {mainBean: {...mainBean, price: 2.5}, details: [{...cell, qualityFlag: 1}]})
  app.books.save('processOutBill', {mainBean: {...mainBean, price: 1.5}, details: [cell]})
  // The choice comes before the renewal, because the doubts read afterwards depend on the price in
  // it.
  const askedAbout = async (price: string) => {
    store.setProcessInfo({...choice, price})
    await store.renewAwaited()
    return store.doubts.flatMap(({where}) => where)
  }
  expect(await askedAbout('25')).toEqual(['¥25（约定 ¥2.50）'])
  // 2.5 is right for 20 of the pieces. Only the other 40 are asked about, with the price that was
  // agreed for them.
  expect(await askedAbout('2.5')).toEqual([expect.stringMatching(/ 40件（约定 ¥1.50）$/)])
  // For all of them another price was agreed since.
  expect(await askedAbout('2')).toEqual([])
})

test('a card whose answer comes while the bill is saved stays for the next one', async () => {
  const [first = '', second = ''] = cards
  await scan(first)
  store.setProcessInfo(choice)
  // The card is asked for before the save begins, and its answer arrives while the bill is under
  // way. The bill holds the first card only.
  await Promise.all([store.parseShortKey(second), store.save()])
  expect(store.source.map(({shortKey}) => shortKey)).toEqual([second])
  // Works without choosing again: as a card was left over, the factory and process were kept.
  await store.save()
  expect(bills().map(({totalNum}) => totalNum)).toEqual([100_000, 100_000])
})

test('after a lost answer nothing is received twice, and what was scanned since is still to be received', async () => {
  const [first = '', second = ''] = cards
  await scan(first)
  store.setProcessInfo(choice)
  // The server has written the bill, but the phone doesn't hear of it and keeps its card. `save`
  // is passed without its store, so it has to work unbound.
  await loseAnswer(store.save)
  await scan(second)
  await store.save()
  // The first card isn't received a second time. The second gets a bill of its own, and the store
  // is empty afterwards.
  expect(bills().map(({totalNum}) => totalNum)).toEqual([100_000, 100_000])
  expect(store.source).toEqual([])
})

test('a card that is deleted and scanned again after a lost answer brings all its pieces, though the server has its flaws', async () => {
  const [first = '', second = ''] = cards
  await scan(first, second)
  store.setProcessInfo(choice)
  store.updateUnQualifiedNum(store.source[0] as never, true, '1')
  await loseAnswer(store.save)
  store.remove(store.source[0] as never)
  // The server knows this card with 1 defective, so 9 good. Scanned anew it has to bring 10 again,
  // or the bill would end at 19 pieces instead of 20.
  await scan(first)
  await store.save()
  expect(bills().map(({totalNum}) => totalNum)).toEqual([200_000])
})

test('flaws that are found after a lost answer are received as such, also by who may only scan', async () => {
  const {books} = app
  const [first = '', second = ''] = cards
  const received = () =>
    bills().map(({totalQualifiedNum, totalDefectNum}) => [totalQualifiedNum / 10_000, totalDefectNum / 10_000])
  await scan(first)
  store.setProcessInfo(choice)
  await loseAnswer(store.save)
  // The card is on the server with 10 good pieces by now, though the phone doesn't know. The new
  // flaws have to correct that receipt and not add a second one.
  store.updateUnQualifiedNum(store.source[0] as never, true, '2')
  await loseAnswer(store.save)
  await scan(second)
  await store.save()
  // Two cards are 20 pieces, 2 of them defective, in one bill in spite of two lost answers.
  expect(received()).toEqual([[18, 2]])
  await scan(cards[2] ?? '')
  store.setProcessInfo(choice)
  await loseAnswer(store.save)
  // What came of it since can't be undone: the card is set aside, and others go on.
  const {createdBy} = bills().at(-1) as {createdBy: number}
  // Makes the receipt somebody else's. The flaws entered next would have to change it, which only
  // the one who scanned it may do.
  books.change('processReceiveBill', bills().at(-1)?.id ?? 0, {createdBy: createdBy + 1})
  store.updateUnQualifiedNum(store.source[0] as never, true, '2')
  const setAside = vi.fn()
  await expect(store.save(setAside)).rejects.toThrow('只能更正自己扫码接收的单据')
  expect(setAside).toHaveBeenCalledWith([expect.objectContaining({code: cards[2]})])
  await scan(cards[3] ?? '')
  store.setProcessInfo(choice)
  await store.save()
  // The third card stays as the server had it, 10 good, for its late flaws were refused. The
  // fourth was received by itself.
  expect(received()).toEqual([
    [18, 2],
    [10, 0],
    [10, 0],
  ])
})

// Grams times pieces, in kilograms with three decimals and rounded up: 333.3 g become 0.334. A
// product that comes out even stays as it is: 3 × 235 g are 0.705.
test.each([
  [235, 3, 0.705],
  [333.3, 1, 0.334],
])('%d g × %d weigh %d kg', (fabricWeight, num, kilograms) => {
  expect(weightOf({fabricWeight, num} as Parameters<typeof weightOf>[0])).toBe(kilograms)
})

// With 1 a style isn't weighed and with 2 it is, even if its own kind is 0. With 3 the style
// decides: kind 1 isn't weighed, kind 2 is.
test.each([
  ['1', 0, false],
  ['2', 0, true],
  ['3', 1, false],
  ['3', 2, true],
])('in a factory of kind %s a style of kind %d is weighed: %s', async (made, productionType, isYarn) => {
  const {books} = app
  books.save('parameter', {mainBean: {code: 'type_of_production_item', val: made}})
  for (const {id} of books.where('style', {})) books.change('style', id, {productionType})
  await scan(cards[0] ?? '')
  expect(store.isYarn).toBe(isYarn)
})

test('a scanner that types on while a dialog stands there loses no card, and presses no button', async () => {
  openScreens({ScanPurInScreen}).push('ScanPurInScreen')
  await press('确认')
  const button = await screen.findByRole('button', {name: '确定'})
  // The keys go to the button of the open dialog, where the focus would be. Each Enter ends a code
  // and mustn't count as a press of that button.
  for (const key of [...'6901234567892', 'Enter', ...(cards[0] ?? ''), 'Enter']) fireEvent.keyDown(button, {key})
  await press('确定')
  await screen.findByText('合格品 10')
  // A code that is no card isn't dropped silently. It stays in view until the user deletes it.
  await screen.findByText('6901234567892')
  await press('删除')
  await waitFor(() => expect(screen.queryByText('6901234567892')).toBe(null))
})

test('a scanner that types into the field for flaws adds its card, and the number stays', async () => {
  openScreens({ScanPurInScreen}).push('ScanPurInScreen')
  const [first = '', second = ''] = cards
  // Fills the field one character at a time and ends with Enter, as a scanner does, so the handler
  // sees each growing text.
  const type = (field: HTMLElement, text: string) => {
    for (let end = 1; end <= text.length; end++) fireEvent.change(field, {target: {value: text.slice(0, end)}})
    fireEvent.keyDown(field, {key: 'Enter'})
  }
  type(await screen.findByRole('textbox', {name: '条码'}), first)
  await press('次品')
  const field = await screen.findByRole('textbox', {name: '次品数量'})
  // The user has typed 2, and the scanner adds its code to the same field. The code has to be
  // split off as a card, and only the 2 may stay.
  type(field, `2${second}`)
  await waitFor(() => expect(screen.getAllByText('合格品 10')).toHaveLength(2))
  expect((field as HTMLInputElement).value).toBe('2')
  // At a PC on which Chinese is typed, the input method would have it.
  field.focus()
  const [letter = '', ...others] = cards[2] ?? ''
  // An input method hides the letter: the key is called Process and has the code 229. Only `code`,
  // the place on the keyboard, still tells which letter it was.
  fireEvent.keyDown(field, {key: 'Process', code: `Key${letter}`, keyCode: 229})
  fireEvent.change(field, {target: {value: '2发'}})
  // The target is looked up for each key, since the focus may have moved after the first one.
  for (const key of [...others, 'Enter']) fireEvent.keyDown(document.activeElement ?? document.body, {key})
  await waitFor(() => expect(screen.getAllByText('合格品 10')).toHaveLength(3))
  await press('确定')
  // Only the confirmation applies the 2 to the first card: 10 - 2 = 8. The number has outlived two
  // scans into its field.
  await screen.findByText('合格品 8')
})

test('at a PC on which Chinese is typed a card is read as it stands there', async () => {
  openScreens({ScanPurInScreen}).push('ScanPurInScreen')
  await screen.findByText('没有可用的摄像头')
  const field = screen.getByRole('textbox', {name: '条码'})
  // The keys of a scanner go where the focus is, so the field has to have it before the first one
  // arrives.
  await waitFor(() => expect(document.activeElement).toBe(field))
  const [first = '', ...others] = cards[0] ?? ''
  fireEvent.keyDown(field, {key: 'Process', code: `Key${first}`, keyCode: 229})
  // What the input method had begun to write.
  fireEvent.change(field, {target: {value: '发'}})
  // The rest of the code is sent to whatever has the focus at that moment, so it arrives even if
  // the field lost it after the first letter.
  for (const key of [...others, 'Enter']) fireEvent.keyDown(document.activeElement ?? document.body, {key})
  await screen.findByText('合格品 10')
})

test('cards are received once the server has said of each what it is, and none that was read is left without a question', async () => {
  const phone = openScreens({ScanPurInScreen})
  phone.push('ScanPurInScreen')
  const field = await screen.findByRole('textbox', {name: '条码'})
  const type = (value = '') => {
    fireEvent.change(field, {target: {value}})
    fireEvent.keyDown(field, {key: 'Enter'})
  }
  // No request gets through in here, so the three cards stay unanswered as long as this block
  // runs.
  await withBadNetwork('requests', async () => {
    for (const card of cards.slice(0, 3)) type(card)
    await screen.findByText('确认（还有3张在查询）')
    expect(screen.getByRole('button', {name: /确认/}).getAttribute('aria-disabled')).toBe('true')
    // Cards without an answer count as unsaved data too. The question is cancelled, so the screen
    // stays open for the rest of the test.
    await press('返回')
    await screen.findByText('有数据没有保存，是否返回')
    await press('取消')
  })
  // The answers come only after the network is back, which may take longer than `waitFor` waits by
  // default.
  await waitFor(() => expect(screen.getAllByText('合格品 10')).toHaveLength(3), {timeout: 5000})
  await screen.findByRole('button', {name: '确认'})
})

test('cards that are read while others are on their way are asked for together', async () => {
  const codes = [...cards, '6901234567892', ...strange]
  // All 13 codes are handed over without waiting. `allSettled` keeps their order, so each reason
  // can be matched with its code even though seven are refused.
  const answers = await Promise.allSettled(codes.map(code => store.parseShortKey(code)))
  const reasons = answers.map(answer => (answer.status === 'rejected' ? answer.reason.message : ''))
  const otherPlan = Array(6).fill('一次只能接收一个计划单')
  expect(reasons).toEqual([...Array(6).fill(''), '这不是本厂的分发卡', ...otherPlan])
  const requests = app.sent.filter(({apiKey}) => apiKey.includes('dis-card-parseShortLink'))
  // Thirteen codes take two requests, as what is read while the first is on its way is gathered
  // for the next.
  expect(requests).toHaveLength(2)
  expect(store.qualifiedCount).toBe(60)
})

test('the scanner is asked before he receives what somebody else has just received by hand', async () => {
  openScreens({ScanPurInScreen}).push('ScanPurInScreen')
  const field = await screen.findByRole('textbox', {name: '条码'})
  for (const value of cards) {
    fireEvent.change(field, {target: {value}})
    fireEvent.keyDown(field, {key: 'Enter'})
  }
  await screen.findByText('合格品 10')
  fireEvent.click(await screen.findByText('加工厂'))
  fireEvent.click(await screen.findByText('裁剪'))
  fireEvent.click(await screen.findByText('鸿运印花厂'))
  // The price isn't typed: it is filled in from what was agreed when the process and the factory
  // are chosen.
  await screen.findByDisplayValue('2.5')
  await press('保存')
  const desk = container.resolve(ProcessReceiveStore)
  const {producePlanId} = app.books.where('processOutBill', {})[0] ?? {}
  desk.setWork({producePlanId, processId: choice.processId})
  await desk.open({})
  // All 60 are received by hand after the choice was made, so what the phone knew as awaited is
  // out of date when the user confirms.
  await desk.save()
  await press('确认')
  await screen.findByText(/比待入的多/)
  // Only the receipt from the desk exists as long as the question is open.
  expect(bills()).toHaveLength(1)
  await press('取消')
  // Cancelling settles nothing: the next attempt asks again. Agreeing lets the receipt through, so
  // this is a question and no ban.
  await press('确认')
  await screen.findByText(/比待入的多/)
  await press('确定')
  await waitFor(() => expect(bills()).toHaveLength(2))
})
