// @vitest-environment happy-dom
import {cleanup, fireEvent, screen} from '@testing-library/react'
import {beforeEach, expect, test, vi} from 'vitest'
import {layers} from '@/component/dialogs/overlay/layers'
import {ProduceApi} from '@/core/api'
import {container} from '@/core/inject'
import {CutSheetPackScanScreen} from '@/cutting/bundle-scan'
import {CutSheetPackScanStore} from '@/cutting/bundle-scan/packScanStore'
import {ProcessTrackScreen, ScanScreen} from '@/cutting/bundle-track'
import {CutSheetPackScreen} from '@/cutting/bundles'
import {type Bundle, CutSheetPackStore} from '@/cutting/bundles/packStore'
import {CutSheetsCroppingStore} from '@/cutting/cutting-entry/croppingStore'
import {MatProcessPriceEditStore} from '@/cutting/piece-prices/priceStore'
import {WorkerSalaryDetailStore, WorkerSalaryStore} from '@/cutting/wages/wageStores'
import {lineTable} from '../../server/store/tables'
import {insert} from '../../server/store/write'
import {today} from '../../server/time'
import {loseAnswer, withBadNetwork} from '../badNetwork'
import {styleToPlan} from '../produce/factory'
import {openPhone, openScreens, type Phone, press} from '../shell/openScreens'

let app: Phone
let plan: ReturnType<typeof styleToPlan> & {id: number}
// The helpers below read app and plan, so both have to be set before any of them is called. The
// plan is put into force last, once the style and its 40 pieces are in the books.
beforeEach(async () => {
  app = await openPhone()
  const style = styleToPlan(app)
  plan = {...style, id: style.newPlan(40)}
  await container.resolve(ProduceApi).effectiveProducePlan({id: plan.id})
})

/**
 * Opens the cutting entry for the plan with no colour or size chosen yet. The ids and the names
 * are lists that belong together by place: the first colour is 黑色 and the first size is S, which
 * the tests rely on when they use plan.colors[0] and plan.sizes[0].
 */
async function entry() {
  const store = container.resolve(CutSheetsCroppingStore)
  const {colors, sizes} = plan
  store.setup(plan.id, {
    spec1Ids: colors.join(),
    spec1Names: '黑色,本白',
    spec2Ids: sizes.join(),
    spec2Names: 'S,M',
  })
  await store.open()
  return store
}

/** Cuts so many bundles of so many pieces, and answers them. */
async function cut(...lays: {num: string; pack: string}[]) {
  const store = await entry()
  store.onChooseSpecItem(true, 0)
  store.onChooseSpecItem(false, 0)
  // The lays are kept by the id of their size, and just one size has been chosen, so the first key
  // is that size.
  const [size = ''] = store.source.keys()
  for (const [place, lay] of lays.entries()) {
    // Choosing a colour and a size already makes the lay at place 0; adding one for it, too, would
    // leave an empty lay behind and shift the others.
    if (place) store.addLay(size, store.selectedSpec1Items[0] as never)
    store.changeLay(size, place, lay)
  }
  await store.save()
  // Answers one record for each bundle: lays of 5 in 2 bundles and of 4 in 1 give three, with 5, 5
  // and 4 pieces. What was cut before in the same test would be among them.
  return app.books.where('bundle', {flag: 1})
}

test('two lays of one colour in one size; what has layers is never left out without a word', async () => {
  const white = {spec1Id: plan.colors[1], spec2Id: plan.sizes[0], num: 10}
  app.books.save('planRecord', {mainBean: {planId: plan.id}, details: [white]})
  const store = await entry()
  await expect(store.save()).rejects.toThrow('请录入裁床明细!')
  store.onChooseSpecItem(true, 0)
  store.onChooseSpecItem(true, 1)
  // Nothing of size M is made.
  store.onChooseSpecItem(false, 1)
  expect([...store.source.values()]).toEqual([[]])
  store.onChooseSpecItem(false, 1)
  store.onChooseSpecItem(false, 0)
  const [size = ''] = store.source.keys()
  const black = store.spec1s[0] as (typeof store.spec1s)[number]
  store.addLay(size, black)
  expect(store.source.get(size)?.map(({spec1, pack}) => [spec1, pack])).toEqual([
    ['黑色', '1'],
    ['本白', '1'],
    ['黑色', '1'],
  ])
  store.changeLay(size, 0, {num: '5', pack: '2'})
  store.changeLay(size, 2, {num: '3', pack: ''})
  // The first lay makes 2 bundles of 5. The white one has no number yet and the last one no count
  // of bundles, so neither adds anything: 2 bundles, 10 pieces.
  expect([store.totalPack, store.totalNum]).toEqual([2, 10])
  // 40 are ordered: 59 may be meant, 60 hardly.
  expect(store.restOf(size, black.id)).toBe(40)
  // Lays of the same colour and size are added up before they are compared with the order: 2 times
  // 5 and 49 are 59, and with 50 they are 60.
  store.changeLay(size, 2, {num: '49', pack: '1'})
  expect(store.farTooMuch.where).toEqual([])
  store.changeLay(size, 2, {num: '50', pack: '1'})
  expect(store.farTooMuch.where).toEqual(['黑色 S 60件（下单 40）'])
  store.changeLay(size, 2, {num: '3', pack: ''})
  await expect(store.save()).rejects.toThrow('S码 黑色：包数应为大于0的整数')
  store.changeLay(size, 2, {pack: '1'})
  expect(store.hasChanged).toBe(true)
  // The server books this save but its answer doesn't arrive. The second save has to be recognised
  // as the same one, or there would be six bundles instead of three.
  await loseAnswer(() => store.save())
  await store.save()
  expect(store.hasChanged).toBe(false)
  // The books keep quantities times 10,000, so 50,000 stands for 5 pieces.
  expect(app.books.where('bundle', {flag: 1}).map(({num}) => num / 10_000)).toEqual([5, 5, 3])
  // Without its size a colour has no lays, and the other way round.
  store.onChooseSpecItem(true, 0)
  // Both lays of black go with the colour, not just the first.
  expect(store.source.get(size)?.map(({spec1}) => spec1)).toEqual(['本白'])
  store.onChooseSpecItem(false, 0)
  expect(store.totalNum).toBe(0)
})

test('two people who enter the same cutting book it once; who meant another lay presses again', async () => {
  const stores = [await entry(), await entry()]
  for (const store of stores) {
    store.onChooseSpecItem(true, 0)
    store.onChooseSpecItem(false, 0)
    store.changeAll(plan.sizes.join().split(',')[0] ?? '', {num: '30'})
  }
  const [first, second] = stores as [CutSheetsCroppingStore, CutSheetsCroppingStore]
  await first.save()
  // Both entered 30 while 40 were still to be cut. The first save leaves 10, and the second is
  // refused because it was entered against the old rest. The refusal also brings the new rest into
  // the store, so pressing again counts as meant and books a second bundle.
  await expect(second.save()).rejects.toThrow('别人刚刚动过这些数量')
  expect(second.restOf(String(plan.sizes[0]), String(plan.colors[0]))).toBe(10)
  expect(app.books.where('bundle', {flag: 1})).toHaveLength(1)
  await second.save()
  expect(app.books.where('bundle', {flag: 1})).toHaveLength(2)
})

test('a bundle is handed out once, whatever its ticket says and whatever becomes of the answers', async () => {
  const [a, b, c] = await cut({num: '5', pack: '2'}, {num: '4', pack: '1'})
  const worker = {id: app.books.save('staff', {mainBean: {name: '王大勇', staffType: 2}}).id as number, name: '王大勇'}
  const out = container.resolve(CutSheetPackScanStore)
  await expect(out.save()).rejects.toThrow('请先扫描需要分包的菲票!')
  expect(await out.read('6901234567892')).toMatchObject({text: '无效的菲票', isGood: false})
  // The two reads run at the same time, so the second one can't count on the first being listed
  // already. The zero in front doesn't make another ticket: both lead to the same bundle, and the
  // repeated one is reported under the code without the zero.
  const answers = await Promise.all([out.read(`FP${a?.id}`), out.read(`FP0${a?.id}`)])
  expect(answers).toEqual([
    {text: '扫码成功', isGood: true},
    {text: '重复扫码', isGood: false, code: `FP${a?.id}`},
  ])
  expect(await out.read(`FP${b?.id}`)).toMatchObject({isGood: true})
  await expect(out.save()).rejects.toThrow('请选择需要分配给的工人!')
  out.setWorker(worker)
  // save is handed over without its store, so it has to stay bound to it. As the answer is lost,
  // the list keeps its two bundles though the server has handed them out.
  await loseAnswer(out.save)
  expect(out.source).toHaveLength(2)
  // Another one is scanned before he presses again: the two are done, the third is still to be sent.
  expect(await out.read(`FP${c?.id}`)).toMatchObject({isGood: true})
  await out.save()
  out.begin()
  expect([out.source.length, out.worker]).toEqual([0, undefined])
  // Three entries for three bundles: the second save sent the first two along with the third, and
  // they were not handed out twice.
  expect(app.books.where('bundleLog', {}).map(({bundleId}) => bundleId)).toEqual([b?.id, a?.id, c?.id])
  expect(await out.read(`FP${a?.id}`)).toMatchObject({text: '已由王大勇领走', isGood: false})

  const table = container.resolve(CutSheetPackStore)
  await table.fetchData()
  const other = {id: app.books.save('staff', {mainBean: {name: '赵春燕', staffType: 2}}).id as number, name: '赵春燕'}
  // transferOf is called once and its function twice, like a button that is pressed again after a
  // lost answer. Both calls belong to one transfer, so one entry with did 2 is left.
  const transfer = table.transferOf(table.source[0] as Bundle, other)
  await loseAnswer(transfer)
  await transfer()
  expect(table.source.map(({qzCaption}) => qzCaption?.workerId).sort()).toEqual(['王大勇', '王大勇', '赵春燕'])
  expect(app.books.where('bundleLog', {did: 2})).toHaveLength(1)
})

test('what is entered after a lost answer takes the place of what the server had done', async () => {
  const {books} = app
  const [a, b, c] = (await cut({num: '10', pack: '3'})).map(({id}) => id) as [number, number, number]
  const processIds = books.lines('producePlan', 'processes', plan.id).map(line => line.processId)
  const [first, second] = ['王大勇', '赵春燕'].map(name => ({
    ...{id: books.save('staff', {mainBean: {name, staffType: 2, processIds: processIds.join()}}).id as number, name},
  })) as [{id: number; name: string}, {id: number; name: string}]
  const [out, back] = [container.resolve(CutSheetPackScanStore), container.resolve(CutSheetPackScanStore)]
  const scan = async (store: CutSheetPackScanStore, ...ids: number[]) => {
    for (const id of ids) expect(await store.read(`FP${id}`)).toMatchObject({isGood: true})
  }
  const holders = () => books.where('bundle', {flag: 1}).map(({workerId}) => workerId)
  await scan(out, a, b, c)
  out.setWorker(first)
  await loseAnswer(out.save)
  // The server has already given all three to the first worker. The save that follows has to undo
  // that where it no longer fits: a and b go to the second worker, and c, which was removed, is
  // free again.
  out.setWorker(second)
  out.remove(c)
  await out.save()
  expect(holders()).toEqual([second.id, second.id, null])
  out.begin()
  expect(out.source).toEqual([])
  await scan(out, c)
  out.setWorker(first)
  await out.save()

  back.setReturn(true)
  await scan(back, a, b, c)
  await loseAnswer(back.save)
  back.setDefect(a, '2')
  // That is lost, too.
  await loseAnswer(back.save)
  back.setDefect(a, '3')
  back.setDefect(b, '1')
  // The next one has begun with it.
  out.begin()
  // b was handed in by the lost save, so it is free and can be given to the first worker. From now
  // on the correction that back still holds for b comes too late.
  await scan(out, b)
  out.setWorker(first)
  await out.save()
  const setAside = vi.fn()
  // The refusal names b alone and sets it aside; a stays in the list, and the next save brings its
  // 3 flawed pieces to the books.
  await expect(back.save(setAside)).rejects.toThrow('之前已经提交，后来又有人处理过')
  expect(setAside).toHaveBeenCalledWith([expect.objectContaining({code: `FP${b}`})])
  await back.save()
  back.begin()
  expect(back.source).toEqual([])
  const wages = () => books.where('wageLine', {flag: 1}).map(({workerId, num}) => [workerId, num / 10_000])
  // Of a, 10 less 3 flawed are paid, from the last correction and not from the 2 before. b stays
  // at 10 because its correction was refused, and c brings the first worker 10.
  expect(wages().sort()).toEqual(
    [
      [second.id, 7],
      [second.id, 10],
      [first.id, 10],
    ].sort(),
  )
})

test('a bundle that is deleted and scanned again after a lost answer is handed out, or in, with the others', async () => {
  const bundles = await cut({num: '5', pack: '2'})
  const worker = {id: cutter() as number, name: '王大勇'}
  // The order matters: the second round can hand the bundles in because the first has given them
  // to the worker.
  for (const isReturn of [false, true]) {
    const store = container.resolve(CutSheetPackScanStore)
    store.setReturn(isReturn)
    for (const {id} of bundles) await store.read(`FP${id}`)
    if (!isReturn) store.setWorker(worker)
    await loseAnswer(store.save)
    store.remove(bundles[0]?.id ?? 0)
    // The server has this bundle down as handed out, or in, already, yet the scan must not be
    // refused: it was this store's own save that did it.
    expect(await store.read(`FP${bundles[0]?.id}`)).toMatchObject({text: '扫码成功'})
    await store.save()
    // The flag isn't asked for but looked at, so a step that was voided and booked anew would show
    // up here. did is 1 for handing out and 3 for handing in.
    expect(app.books.where('bundleLog', {did: isReturn ? 3 : 1}).map(({flag}) => flag)).toEqual([1, 1])
  }
})

test('bundles whose answer was lost are confirmed, also once the one that was scanned since is refused', async () => {
  const [a, b] = await cut({num: '5', pack: '2'})
  const worker = {id: cutter() as number, name: '王大勇'}
  const [store, other] = [container.resolve(CutSheetPackScanStore), container.resolve(CutSheetPackScanStore)]
  await store.read(`FP${a?.id}`)
  store.setWorker(worker)
  await loseAnswer(store.save)
  // b is still free when both phones read it, so both list it. The other one saves first, which
  // makes b the bundle that store is refused, while a waits for its confirmation.
  for (const phone of [store, other]) await phone.read(`FP${b?.id}`)
  other.setWorker(worker)
  await other.save()
  await expect(store.save()).rejects.toThrow('已由王大勇领走')
  expect(store.source).toHaveLength(1)
  // With b gone from the list this save has just a in it, which the server recognises as done by
  // the save whose answer was lost.
  await store.save()
  store.begin()
  expect(store.source).toEqual([])
})

test('of bundles whose answer was lost those are set aside that somebody has taken back since', async () => {
  const [a, b] = await cut({num: '5', pack: '2'})
  const worker = {id: cutter() as number, name: '王大勇'}
  const store = container.resolve(CutSheetPackScanStore)
  for (const bundle of [a, b]) await store.read(`FP${bundle?.id}`)
  store.setWorker(worker)
  await loseAnswer(store.save)
  const [step] = app.books.where('bundleLog', {bundleId: a?.id})
  // The step is voided past the store, as another phone would do it. The store still believes that
  // a and b are waiting for their answer.
  await container.resolve(ProduceApi).cutSheetVoidPackageStep({id: step?.id ?? 0})
  const setAside = vi.fn()
  await expect(store.save(setAside)).rejects.toThrow('后来被作废了')
  expect(setAside).toHaveBeenCalledWith([expect.objectContaining({code: `FP${a?.id}`})])
  await store.save()
  store.begin()
  expect(store.source).toEqual([])
  expect(app.books.where('bundleLog', {did: 1, flag: 1}).map(({bundleId}) => bundleId)).toEqual([b?.id])
})

test('what another phone has done meanwhile with some of many bundles is set aside with its reason, and the rest goes on', async () => {
  const bundles = await cut({num: '5', pack: '8'})
  const worker = {id: app.books.save('staff', {mainBean: {name: '王大勇', staffType: 2}}).id as number, name: '王大勇'}
  const phones = [container.resolve(CutSheetPackScanStore), container.resolve(CutSheetPackScanStore)] as const
  // The first phone reads from the given place on, the second one everything: with 8 bundles and 2
  // as the start, six are on both phones and two on the second alone.
  const scan = async (from: number) => {
    for (const phone of phones)
      for (const {id} of bundles.slice(phone === phones[0] ? from : 0)) await phone.read(`FP${id}`)
  }
  const setAside = vi.fn()
  const sixRefused = (refusal: string) => {
    // setAside serves both rounds, so just its latest call is looked at.
    const [codes] = setAside.mock.lastCall ?? []
    expect(codes).toHaveLength(6)
    expect(codes[0]).toEqual({code: expect.stringMatching(/^FP/), title: expect.stringMatching(/ - 1-\d$/), refusal})
    expect(phones[1].source).toHaveLength(2)
  }
  await scan(2)
  for (const phone of phones) phone.setWorker(worker)
  await phones[0].save()
  // Six are refused, but the message counts one of them as a further one instead of naming it. The
  // handler gets all six, each with its own reason, and the other two stay in the list.
  await expect(phones[1].save(setAside)).rejects.toThrow('另有1项')
  sixRefused(expect.stringContaining('已由王大勇领走'))
  await phones[1].save()
  for (const phone of phones) {
    phone.begin()
    phone.setReturn(true)
  }
  await scan(2)
  await phones[0].save()
  await expect(phones[1].save(setAside)).rejects.toThrow('另有1项')
  sixRefused(expect.stringContaining('已经交包'))
  await phones[1].save()
  // Six bundles were handed in by the first phone and two by the second, so each of the eight is
  // paid once.
  expect(app.books.where('wageLine', {})).toHaveLength(8)
})

test('each ticket opens its track, with nothing of an earlier refusal over it', async () => {
  const [a, b] = await cut({num: '5', pack: '2'})
  openScreens({ScanScreen, ProcessTrackScreen}).push('ScanScreen')
  const field = await screen.findByRole('textbox', {name: '条码'})
  // The three codes are entered without waiting for an answer. The first is refused, and the
  // tickets after it have to open their tracks in the order in which they were scanned, with the
  // notice of the refusal gone.
  for (const value of ['6901234567892', `FP${a?.id}`, `FP${b?.id}`]) {
    fireEvent.change(field, {target: {value}})
    fireEvent.keyDown(field, {key: 'Enter'})
  }
  await screen.findByText(/^包号1-1/)
  expect(layers).toHaveLength(0)
  // The second track waits until the first is left; opened at once, it would cover 1-1 before
  // anybody had read it.
  expect(screen.queryByText(/^包号1-2/)).toBe(null)
  await press('返回')
  await screen.findByText(/^包号1-2/)
  await press('返回')
  expect(screen.getAllByText('无效的菲票').length).toBeGreaterThan(0)
})

test('bundles that may have been outside go to a worker for the process that was said', async () => {
  const {books} = app
  const [a, b] = await cut({num: '5', pack: '2'})
  const [cutting, sewing] = books.lines('producePlan', 'processes', plan.id).map(line => line.processId)
  const id = books.save('staff', {mainBean: {name: '王大勇', staffType: 2, processIds: `${cutting},${sewing}`}}).id
  const processVuzavadId = books.save('processingFactory', {mainBean: {name: '裁剪厂', typeId: 1}}).id
  const mainBean = {producePlanId: plan.id, processId: cutting, processVuzavadId, price: 1}
  const cell = {spec1Id: plan.colors[0], spec2Id: plan.sizes[0], num: 5}
  // Each call takes a new store, so the bundles are read again against the bills that have been
  // entered by then.
  const scan = async (...bundles: (typeof a)[]) => {
    const out = container.resolve(CutSheetPackScanStore)
    for (const bundle of bundles) await out.read(`FP${bundle?.id}`)
    return out
  }
  expect((await scan(a, b)).isUnclear).toBe(false)
  books.save('processOutBill', {mainBean, details: [cell]})
  // Five pieces went out for cutting and five came back. Nothing is outside any more, but two
  // bundles of 5 fit those bills, and so the store can't tell where each stands. It offers both
  // processes and takes the one that is passed with the worker.
  books.save('processReceiveBill', {mainBean, details: [{...cell, qualityFlag: 1}]})
  const out = await scan(a, b)
  expect([out.isUnclear, out.processes.map(process => process.id)]).toEqual([true, [cutting, sewing]])
  out.setWorker({id, name: '王大勇'}, out.processes[1])
  await out.save()
  expect(books.where('bundle', {workerId: id}).map(bundle => bundle.currentProcessId)).toEqual([sewing, sewing])
})

/** Where nobody here cuts, bundles go to a sewer at once. */
const cutter = () => {
  // He can do each process of the plan, cutting included, so bundles fresh from the cutting are
  // offered to him for the first process.
  const processIds = app.books.lines('producePlan', 'processes', plan.id).map(line => line.processId)
  return app.books.save('staff', {mainBean: {name: '王大勇', staffType: 2, processIds: processIds.join()}}).id
}

test('bundles that are outside by the bills are handed out once who has them says so', async () => {
  const {books} = app
  const [a, b] = await cut({num: '5', pack: '2'})
  const sewing = books.lines('producePlan', 'processes', plan.id)[1]?.processId
  const ironing = books.save('process', {mainBean: {name: '整烫'}}).id
  // The plan gets a third process after the bundles were cut. The line goes straight into the
  // table, so the plan itself isn't saved anew.
  insert(app.house.db, lineTable('producePlan', 'processes'), {billId: plan.id, processId: ironing})
  // He can sew and iron but not cut, which leaves two processes to choose from.
  books.save('staff', {mainBean: {name: '王大勇', staffType: 2, processIds: `${sewing},${ironing}`}})
  const processVuzavadId = books.save('processingFactory', {mainBean: {name: '鸿运车缝厂', typeId: 1}}).id
  books.save('processOutBill', {
    mainBean: {producePlanId: plan.id, processId: sewing, processVuzavadId, price: 1},
    details: [{spec1Id: plan.colors[0], spec2Id: plan.sizes[0], num: 10}],
  })
  openScreens({CutSheetPackScanScreen}).push('CutSheetPackScanScreen')
  const field = await screen.findByRole('textbox', {name: '条码'})
  for (const bundle of [a, b]) {
    fireEvent.change(field, {target: {value: `FP${bundle?.id}`}})
    fireEvent.keyDown(field, {key: 'Enter'})
  }
  // The bill has 10 pieces outside, as many as both bundles together, so each of the two scans
  // gets the warning. It doesn't keep them out of the list.
  await vi.waitFor(() => expect(screen.getAllByText('按单据裁片还在外面（鸿运车缝厂 车缝10件）')).toHaveLength(2))
  fireEvent.click(screen.getByText('请选择人员'))
  // They may have been there, though the receipt isn't entered yet: then they are sewn, and paid.
  await screen.findByText('选择工序')
  fireEvent.click(screen.getByText('整烫'))
  fireEvent.click(await screen.findByText('王大勇'))
  const out = () => books.where('bundle', {produceFlag: 1}).map(bundle => bundle.currentProcessId)
  await screen.findByText('分配给')
  await press('确认')
  // Both have the same ten pieces outside.
  await screen.findByText(/^有2包共10件，按单据裁片还在外面（鸿运车缝厂 车缝10件）/)
  await press('取消')
  expect(out()).toEqual([])
  // The question has to be gone before the button of the screen is pressed again; the 确定 after it
  // then answers a new question and not the one that was cancelled.
  await vi.waitFor(() => expect(screen.queryByRole('alertdialog')).toBe(null))
  await press('确认')
  await press('确定')
  await vi.waitFor(() => expect(out()).toEqual([ironing, ironing]))
})

test('what is flawed is not paid, and no slip of the finger makes it more', async () => {
  const [a, b] = await cut({num: '10', pack: '2'})
  const [processId] = app.books.lines('producePlan', 'processes', plan.id).map(line => line.processId)
  const worker = {id: cutter() as number, name: '王大勇'}
  const back = container.resolve(CutSheetPackScanStore)
  back.setReturn(true)
  // A bundle can be handed in only by way of a worker: nobody has this one yet.
  expect(await back.read(`FP${a?.id}`)).toMatchObject({text: '还没有分给工人', isGood: false})
  const out = container.resolve(CutSheetPackScanStore)
  for (const bundle of [a, b]) await out.read(`FP${bundle?.id}`)
  expect(out.processes.map(({id}) => id)).toEqual([processId])
  out.setWorker(worker)
  await out.save()

  for (const bundle of [a, b]) await back.read(`FP${bundle?.id}`)
  const id = a?.id ?? 0
  const row = () => back.source.find(row => row.id === id)
  // Signs, letters and fractions are refused before anything is compared with the bundle. 10 of 10
  // may be flawed, which leaves nothing to pay, and an empty entry takes the flawed pieces back
  // altogether.
  for (const typed of ['-3', '2o', '1.5']) expect(() => back.setDefect(id, typed)).toThrow('数量输入有误!')
  expect(() => back.setDefect(id, '11')).toThrow('次品数不能大于总数 10')
  back.setDefect(id, '10')
  expect(row()?.num).toBe(0)
  back.setDefect(id, '')
  expect(row()).toMatchObject({num: 10, defectNum: undefined})
  back.setDefect(id, '３')
  // The full-width 3 is read like an ordinary one: 10 less 3 are 7 good pieces. The total stays 20
  // because flawed pieces are handed in as well.
  expect([row()?.num, back.totalNum]).toEqual([7, 20])
  await loseAnswer(back.save)
  await back.save()
  expect(app.books.where('wageLine', {}).map(({num}) => num / 10_000)).toEqual([10, 7])

  // The next one finds the three flawed pieces, and mends one.
  back.begin()
  // begin empties the list but leaves the store set to handing in, so setReturn isn't called
  // again.
  expect(await back.read(`FP${a?.id}`)).toMatchObject({text: '已经交包', isGood: false})
  out.begin()
  await out.read(`FP${a?.id}`)
  // When handing out, the total counts the good pieces alone: 7, though the bundle holds 10.
  expect([out.source[0], out.totalNum]).toMatchObject([{num: 7, defectNum: 3}, 7])
  out.setWorker(worker)
  await out.save()
  await back.read(`FP${a?.id}`)
  back.setDefect(id, '2')
  await back.save()
  // The number typed at the return is what is flawed in the whole bundle, not what is added to the
  // 3 from before: 10 less 2 are 8 good ones.
  expect(app.books.find('bundle', id)).toMatchObject({qualityNum: 80_000, defectNum: 20_000})
})

test('prices of a style: the first hold from the beginning, later ones from the day that is chosen', async () => {
  const open = async () => {
    const store = container.resolve(MatProcessPriceEditStore)
    store.setStyle(plan.productId)
    await store.open()
    return store
  }
  const sent = () => app.sent.filter(({apiKey}) => apiKey.endsWith('price-set')).at(-1).jsonParam
  // Both open the prices while there are none, so the rival still works from that state after the
  // first has saved.
  const [first, rival] = [await open(), await open()]
  expect(first.lines.map(({name, price}) => [name, price])).toEqual([
    ['裁剪', ''],
    ['车缝', ''],
  ])
  first.changeAll({price: '0.5'})
  // A price of 0 counts as none: sewing is left out of what is sent, and its field is empty when
  // the prices are opened again.
  first.changeLine(1, {price: '0'})
  await first.save()
  expect(sent()).toEqual({
    ...{matProductId: plan.productId, seen: 0, onlyTyped: true, sure: ''},
    details: [{processId: first.lines[0]?.id, price: '0.5'}],
  })

  // Of two who set the first prices the second is asked from which day his hold.
  rival.changeLine(0, {price: '0.9'})
  // The first attempt fails because the prices have changed since the rival opened them, and it
  // shows him old, new and his own. With that he is up to date, so the second attempt gets further
  // and stops at the missing day, which prices need once there are some.
  await expect(rival.save()).rejects.toThrow('刚刚有人修改了这个款式的工价\n裁剪：空 → 0.5（您改为：0.9）\n您填写')
  await expect(rival.save()).rejects.toThrow('请选择开始按新工价计价的时间')

  const [second, other] = [await open(), await open()]
  expect(second.lines.map(({price}) => price)).toEqual(['0.5', ''])
  // This begins with the letter O, not with a zero, and is refused as a price.
  second.changeLine(0, {price: 'O.6'})
  second.updateItemPropsForKey('salaryRerunStartDate', {value: today(), paramValue: today()})
  await expect(second.save()).rejects.toThrow('裁剪 价格')
  second.changeLine(0, {price: '-6'})
  await expect(second.save()).rejects.toThrow('裁剪 价格：不能小于0')
  // There is nothing to confirm while a price is invalid, so the question stays empty; once price
  // and day are right it names both.
  expect(second.question.message).toBe('')
  second.changeLine(0, {price: '0.6'})
  second.updateItemPropsForKey('salaryRerunStartDate', {value: '', paramValue: ''})
  await expect(second.save()).rejects.toThrow('请选择开始按新工价计价的时间')
  second.updateItemPropsForKey('salaryRerunStartDate', {value: today(), paramValue: today()})
  expect(second.question.message).toMatch(/起的工作按新工价计算：\n裁剪 ¥0.60$/)
  await second.save()
  expect(sent()).toMatchObject({salaryRerunStartDate: today(), details: [{price: '0.6'}]})
  // Whoever has opened them before would take that price back without knowing it.
  other.changeLine(1, {price: '7'})
  other.updateItemPropsForKey('salaryRerunStartDate', {value: today(), paramValue: today()})
  await expect(other.save()).rejects.toThrow('刚刚有人修改了这个款式的工价\n裁剪：0.5 → 0.6\n您填写')
  // The refusal joins the two states: cutting, which he hadn't touched, takes the 0.6 from the
  // server, and his own 7 for sewing stays. Saving again then changes sewing alone.
  expect(other.lines.map(({price}) => price)).toEqual(['0.6', '7'])
  await other.save()

  // Plans still have a process that the style has lost: its work is paid, and can be priced.
  const {ver} = app.books.find('style', plan.productId)
  const [cutting] = app.books.lines('style', 'processes', plan.productId)
  const processes = [{processId: cutting?.processId}]
  app.books.save('style', {mainBean: {id: plan.productId, ver}, processes}, {keepsAll: true})
  const late = await open()
  // Sewing is gone from the style but still in the plan, so it stays in the list with a remark.
  // Once its price is emptied there is no reason left to list it, and the prices opened afterwards
  // have cutting alone.
  expect(late.lines.map(({name, price}) => [name, price])).toEqual([
    ['裁剪', '0.6'],
    ['车缝（款式已去掉）', '7'],
  ])
  late.changeLine(1, {price: ''})
  late.updateItemPropsForKey('salaryRerunStartDate', {value: today(), paramValue: today()})
  await late.save()
  expect((await open()).lines.map(({price}) => price)).toEqual(['0.6'])
})

test('a price that is to hold some day is taken back before it does', async () => {
  const setPrice = async (price: string, day: string) => {
    const store = container.resolve(MatProcessPriceEditStore)
    store.setStyle(plan.productId)
    await store.open()
    store.changeLine(1, {price})
    // The first prices hold from the beginning and need no day, so the day that was passed is used
    // from the second call on.
    if (store.isModify) store.updateItemPropsForKey('salaryRerunStartDate', {value: day, paramValue: day})
    await store.save()
    const [set] = app.books.where('piecePrice', {matProductId: plan.productId, flag: 1})
    // Answers the lines of the set that is in force, each with the day from which it holds and its
    // price times 10,000: 3 becomes 30,000.
    return app.books.lines('piecePrice', 'details', set?.id ?? 0).map(({startDate, price}) => [startDate, price])
  }
  await setPrice('2', '')
  await setPrice('', today())
  // The price was taken away as of today, so the line for the day in five days stands behind a
  // line for today with 0.
  expect((await setPrice('3', today(5))).at(-1)).toEqual([today(5), 30_000])
  // On that day holds what does by then: nothing is left that would take its place.
  expect((await setPrice('0', today(5))).at(-1)).toEqual([today(), 0])
})

test('what a worker has earned is shown for the month in which he was chosen, also on the first of the next', async () => {
  // The filter is made on the evening of 31 January, and the clock moves to 1 February before the
  // wages are asked for. The month has to come from the filter: taken from the clock, it would be
  // 2.
  vi.setSystemTime(new Date('2027-01-31T20:00:00+08:00'))
  const {dateFilterData} = container.resolve(WorkerSalaryStore)
  vi.setSystemTime(new Date('2027-02-01T08:00:00+08:00'))
  const detail = container.resolve(WorkerSalaryDetailStore)
  detail.setUp(1, dateFilterData)
  await detail.fetchData()
  expect([detail.monthValue, app.sent.at(-1).month]).toEqual(['1月', 1])
})

test('a bundle that was cut before the days shown isn’t gone: whoever seeks it is told where it may be', async () => {
  const [bundle] = await cut({num: '5', pack: '1'})
  // Seven days back lies just outside the days that are shown, which are today and the six before
  // it.
  app.books.change('bundle', bundle?.id ?? 0, {billTime: `${today(-7)} 12:00:00`})
  openScreens({CutSheetPackScreen}).push('CutSheetPackScreen')
  const field = await screen.findByRole('searchbox')
  fireEvent.change(field, {target: {value: '1-1'}})
  fireEvent.keyDown(field, {key: 'Enter'})
  await screen.findByText('近7天没有找到“1-1”')
  // The notice offers an earlier beginning because unfinished bundles exist there; following it
  // finds the bundle without typing the number again.
  fireEvent.click(screen.getByText(/日起还有没做完的，点此查看$/))
  await screen.findByText('1-1')
})

test('who was given a bundle today is found by that day, whenever it was cut', async () => {
  const [bundle] = await cut({num: '5', pack: '1'})
  // The two times lie apart on purpose: cut 40 days ago, the bundle is outside the usual days, and
  // just the time at which it was taken can find it.
  app.books.change('bundle', bundle?.id ?? 0, {billTime: `${today(-40)} 12:00:00`, takenTime: `${today()} 08:00:00`})
  const table = container.resolve(CutSheetPackStore)
  await table.fetchData()
  expect([table.source.length, table.isByHands]).toEqual([0, false])
  const row = table.filterStore.rowsMap.get('takenTime')
  // Filling in this row of the filter changes what the next fetch goes by: the day of handing out
  // replaces the day of cutting, and isByHands says so.
  Object.assign(row as object, {start: today(), end: today()})
  await table.fetchData()
  expect([table.source.length, table.isByHands]).toEqual([1, true])
})

test('who has handed a bundle in by mistake takes that back where all bundles are followed', async () => {
  const [bundle] = await cut({num: '5', pack: '1'})
  const workerId = cutter()
  const {produceApi} = container.resolve(CutSheetPackStore)
  const processId = app.books.find('bundle', bundle?.id ?? 0).currentProcessId
  // The bundle is handed out and in through the api, since just the taking back is to be tried on
  // the screen.
  await produceApi.cutSheetTakenAwayPackage({jsonParam: {packageIds: [bundle?.id], workerId, processId}})
  await produceApi.cutSheetReturnPackage({jsonParam: [{packageId: bundle?.id, qualityNum: 5}]})
  openScreens({CutSheetPackScreen}).push('CutSheetPackScreen')
  fireEvent.click(await screen.findByText('1-1'))
  fireEvent.click(await screen.findByText('作废交包'))
  await screen.findByText(/王大勇 · 裁剪 · 合格品5/)
  await press('确定')
  // The bundle isn't free after this but with the worker again, and the wage line that came from
  // handing it in no longer counts.
  await screen.findByText('加工中')
  expect(app.books.where('wageLine', {flag: 1})).toEqual([])
})

test('the layers of a bundle are counted anew where all bundles are followed, as long as nobody had it', async () => {
  const [bundle, other] = await cut({num: '5', pack: '2'})
  openScreens({CutSheetPackScreen}).push('CutSheetPackScreen')
  const open = async (packageNo = '1-1') => fireEvent.click(await screen.findByText(packageNo))
  const type = async (value: string) => fireEvent.change(await screen.findByLabelText('数量'), {target: {value}})
  await open()
  fireEvent.click(await screen.findByText('更改数量'))
  await type('4.5')
  await press('确认')
  await screen.findByText('请输入整数')
  await press('确定')
  // A count of 0 would void the bundle, so it is asked about first. After the cancel the field is
  // still open and takes another number, here a full-width 4.
  await type('0')
  await press('确认')
  await screen.findByText(/这一包将作废/)
  await press('取消')
  await type('４')
  await press('确认')
  await vi.waitFor(() => expect(app.books.find('bundle', bundle?.id ?? 0).num).toBe(40_000))
  // The books are changed before the dialog has closed. The next bundle must not be opened while
  // the old field is there, or the number would be typed into the wrong one.
  await vi.waitFor(() => expect(screen.queryByLabelText('数量')).toBe(null), 5000)
  await screen.findByText('4')
  // One too many was made.
  await open('1-2')
  fireEvent.click(await screen.findByText('更改数量'))
  await type('0')
  await press('确认')
  await press('确定')
  await vi.waitFor(() => expect(app.books.find('bundle', other?.id ?? 0).flag).toBe(-1))
  await vi.waitFor(() => expect(screen.queryByText('1-2')).toBe(null), 5000)

  const workerId = cutter()
  const [processId] = app.books.lines('producePlan', 'processes', plan.id).map(line => line.processId)
  await container
    .resolve(ProduceApi)
    .cutSheetTakenAwayPackage({jsonParam: {packageIds: [bundle?.id], workerId, processId}})
  // The screens are taken down and opened anew, so the list is read again and knows that the
  // bundle has been handed out.
  cleanup()
  openScreens({CutSheetPackScreen}).push('CutSheetPackScreen')
  await open()
  await screen.findByText('轨迹')
  // The track is awaited first: it shows that the menu is drawn, so the missing entry is really
  // not offered and not merely late.
  expect(screen.queryByText('更改数量')).toBe(null)
})

test('who counts a bundle anew is told of another count, and asked about far too many', async () => {
  const [bundle] = await cut({num: '5', pack: '2'})
  const id = bundle?.id ?? 0
  openScreens({CutSheetPackScreen}).push('CutSheetPackScreen')
  fireEvent.click(await screen.findByText('1-1'))
  fireEvent.click(await screen.findByText('更改数量'))
  const type = async (value: string) => fireEvent.change(await screen.findByLabelText('数量'), {target: {value}})
  await type('500')
  await press('确认')
  // 2 bundles of 5 were cut. The one that is being counted anew is left out, so 5 are cut besides
  // it, and 500 more are far beyond the 40 ordered.
  await screen.findByText(/黑色 S 500件（下单 40，已裁 5）/)
  await press('取消')
  // The count is changed to 6 behind the open dialog, which still goes by 5. The 4 is therefore
  // refused and the books keep 60,000; having been told of the 6, the same 4 passes at the next
  // press.
  await container.resolve(ProduceApi).updateCutSheetRecordNum({id, num: '6'})
  await type('4')
  await press('确认')
  await screen.findByText(/别人刚刚把这一包的数量改为6/)
  await press('确定')
  expect(app.books.find('bundle', id).num).toBe(60_000)
  // Its answer is lost, and another number typed.
  await withBadNetwork('answers', async () => {
    await press('确认')
    await screen.findByText(/网络/)
  })
  // The request was carried out and just its answer is missing, so the books have 4 while the
  // dialog can't know it.
  expect(app.books.find('bundle', id).num).toBe(40_000)
  await press('确定')
  await type('3')
  await press('确认')
  // The 4 in the books comes from this same dialog, so it must not be reported as somebody else's
  // count, and the 3 goes through without a question.
  await vi.waitFor(() => expect(app.books.find('bundle', id).num).toBe(30_000))
})
