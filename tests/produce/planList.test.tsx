// @vitest-environment happy-dom
import {fireEvent, screen, waitFor} from '@testing-library/react'
import {expect, test, vi} from 'vitest'
import {ProduceApi} from '@/core/api'
import {BizParam, BizParamsStore} from '@/core/bizParamsStore'
import {DateUtils} from '@/core/date'
import {container, useGlobalData} from '@/core/inject'
import {ProductionPlanEditScreen} from '@/produce/plan-edit'
import {isLate, runOper} from '@/produce/plan-item/actions'
import {ProductionPlanItemStore} from '@/produce/plan-item/planItemStore'
import type {PlanRow} from '@/produce/plan-item/planRow'
import {ProductionPlanListScreen} from '@/produce/plan-list'
import {ProductionPlanListStore} from '@/produce/plan-list/planListStore'
import {openPhone, openScreens, press, touch} from '../shell/openScreens'
import {styleToPlan} from './factory'

test('a plan is late once its day is over, as long as garments are still to come', () => {
  const plan = {flag: 1, deliveryDiffNum: 5} as PlanRow
  // transferDaySinceToday counts backwards, so the sign is turned: dueIn(-1) was due yesterday,
  // dueIn(1) is due tomorrow. The time is midnight at the start of the day, yet a plan due today
  // must not count as late; a plain comparison with the present moment would get that wrong.
  const dueIn = (days: number, more = {}) =>
    isLate({...plan, plannedDeliveryDate: `${DateUtils.transferDaySinceToday(-days)} 00:00:00`, ...more})
  expect([dueIn(-1), dueIn(0), dueIn(1)]).toEqual([true, false, false])
  // Both are a day overdue. Nothing left to deliver is enough to make a plan punctual, and so is
  // flag 3, even with 5 pieces outstanding.
  expect([dueIn(-1, {deliveryDiffNum: 0}), dueIn(-1, {flag: 3})]).toEqual([false, false])
})

test('the list shows what is open, and anew only the plan that was worked on', async () => {
  const app = await openPhone()
  const {newPlan} = styleToPlan(app)
  const [first, second] = [newPlan(), newPlan()]
  const store = container.resolve(ProductionPlanListStore)
  await store.fetchData()
  const day = DateUtils.currentDate()
  // The window is thirty days with today included: from 29 days ago to the last second of today.
  // Without that time of day, plans made today could fall out.
  expect(app.sent.at(-1)).toMatchObject({
    flags: '0,1',
    extendPartBit: 16,
    planTimeGte: DateUtils.transferDaySinceToday(29),
    planTimeLte: `${day} 23:59:59`,
    proposedDays: 'planTime',
  })
  // Keeps the order of the rows, newest plan first, so a row that changes its place is noticed as
  // well as a wrong flag.
  const flags = () => store.source.map(({id, flag}) => [id, flag])
  expect(flags()).toEqual([
    [second, 0],
    [first, 0],
  ])

  for (const id of [first, second]) app.books.setFlag('producePlan', id, 1)
  // Both plans have changed on the server, but only the one that was clicked is read again. The
  // other row still showing 0 is the proof that the whole list wasn't loaded.
  store.setClicked(first)
  await store.refresh(true)
  expect(flags()).toEqual([
    [second, 0],
    [first, 1],
  ])
  // What was read of it before it changed once more comes last.
  const server = fetch
  let letGo = () => {}
  vi.stubGlobal('fetch', async (...request: Parameters<typeof fetch>) => {
    vi.stubGlobal('fetch', server)
    // The answer is fetched before the waiting begins, so it carries the state of that moment,
    // however late it is handed over.
    const answer = await server(...request)
    await new Promise<void>(resolve => {
      letGo = resolve
    })
    return answer
  })
  const late = store.refresh(true)
  // The flag may be changed only after the held request has reached the server; otherwise it would
  // read the new value, and there would be nothing outdated to deliver.
  await vi.waitFor(() => expect(app.sent.at(-1)).toMatchObject({id: first}))
  app.books.setFlag('producePlan', first, 0)
  await store.refresh()
  // Now the older answer with flag 1 arrives, after the newer one with 0 has been shown. The row
  // must keep the 0: the order of asking decides, not the order of arrival.
  await vi.waitFor(letGo)
  await late
  expect(flags()[1]).toEqual([first, 0])
  app.books.setFlag('producePlan', first, 1)
  await store.refresh()

  // What a colleague has ended leaves, also where the user had changed it before.
  await store.refresh(true)
  // Ended in the books and not through this list, so the row goes. Compare finishBill below, where
  // the user ends the plan himself and the row stays although its flag is also 3.
  app.books.setFlag('producePlan', first, 3)
  await store.refresh()
  expect(flags()).toEqual([[second, 1]])
  app.books.setFlag('producePlan', first, 1)
  await store.refresh()

  // The plan worked on is the second row, since the newer one stands first.
  const [, plan] = store.source
  await store.finishBill(plan as NonNullable<typeof plan>)
  // It is no longer among those asked for, and stays in sight.
  await store.refresh(true)
  expect(flags()[1]).toEqual([first, 3])
  // What is done to it on another screen shows when the list is seen again.
  app.books.change('producePlan', first, {remark: '尾货已收'})
  await store.refresh()
  expect(store.source[1]).toMatchObject({id: first, remark: '尾货已收'})

  // Of whole numbers also what the filter leaves out is found.
  const {billNo} = app.books.find('producePlan', first)
  // Typed in small letters, the complete number must still be found, with flag 3 and thus outside
  // the flags 0 and 1 that are asked for otherwise.
  store.setSearchText(billNo.toLowerCase())
  await store.fetchData()
  expect(flags()).toEqual([[first, 3]])
  store.setSearchText('A1')
  await store.fetchData()
  // Who sewed last spring's style? What is finished is found, too.
  expect(flags()).toEqual([
    [second, 1],
    [first, 3],
  ])
  // Takes effect with the next fetchData(). If the text stayed, the request below would still be a
  // search and not the plain list.
  store.setSearchText('')

  // Where further orders are added to existing plans, age says nothing about a plan: the lower
  // time limit is gone, and only flag 1 is asked for. The finished plan therefore drops out now,
  // though it had been kept in sight before.
  useGlobalData(BizParamsStore).updateParam(BizParam.replenishMode, 1)
  await store.fetchData()
  expect(app.sent.at(-1)).toMatchObject({flags: 1})
  expect(app.sent.at(-1)).not.toHaveProperty('planTimeGte')
  expect(flags()).toEqual([[second, 1]])
})

test('what was still outside when a plan was finished comes in from its card', async () => {
  const app = await openPhone()
  const {newPlan} = styleToPlan(app)
  const id = newPlan()
  app.books.setFlag('producePlan', id, 3)
  openScreens({ProductionPlanListScreen}).push('ProductionPlanListScreen')
  const field = await screen.findByRole('searchbox')
  // The list leaves finished plans out by itself, so the card has to be looked up by its whole
  // number. Changing the field doesn't search yet; the Enter key does.
  fireEvent.change(field, {target: {value: app.books.find('producePlan', id).billNo}})
  fireEvent.keyDown(field, {key: 'Enter'})
  fireEvent.click(await screen.findByRole('button', {name: '更多'}))
  // Waiting for this entry makes sure that the menu is drawn. Checked earlier, the entries that
  // must be missing would be missing in any case.
  await screen.findByText('退料')
  expect(screen.getByText('入库')).toBeDefined()
  for (const other of ['领料', '转单', '补单']) expect(screen.queryByText(other)).toBeNull()
})

test('the card of a plan that is made in the house says how far it has got, and what is not done when it is finished', async () => {
  const app = await openPhone()
  const {books} = app
  const {colors, sizes, newPlan, fabric, cloth} = styleToPlan(app)
  const relBillId = newPlan(10, {produceMethod: 2})
  books.setFlag('producePlan', relBillId, 1)
  const invId = books.save('inventory', {mainBean: {name: '面料仓', typeId: 1}}).id
  const providerId = books.save('processingFactory', {mainBean: {name: '恒达', typeId: 1}}).id
  const goods = {matId: fabric, spec1Id: cloth, num: 30}
  books.save('invInOut', {mainBean: {matType: 1, inOutType: 1, invId}, details: [goods]})
  const issue = (num: number) =>
    books.save('materialIssue', {
      mainBean: {matType: 1, producePlanId: relBillId, providerId, invId},
      details: [{...goods, num}],
    })
  // Ten pieces take 20, so 0.1 too much is out. Such a small rest must not be offered for return,
  // which is why the left list is empty further down.
  issue(20.1)
  const processId = books.lines('producePlan', 'processes', relBillId)[0]?.processId
  const worker = {name: '王大勇', staffType: 2, processIds: String(processId)}
  const workerId = books.save('staff', {mainBean: worker}).id
  const bundles = [6, 4].map(num => ({spec1Id: colors[0], spec2Id: sizes[0], num, packageCount: 1}))
  books.save('cuttingRecord', {mainBean: {relBillId}, preDetails: bundles})
  const packageIds = books.where('bundle', {}).map(({id}) => id)
  const produceApi = container.resolve(ProduceApi)
  // Only one of the two bundles, 6 and 4 pieces, is handed to the worker. The card then reads
  // 4/10, and the question at the end names the 6 that are still to be cut.
  await produceApi.cutSheetTakenAwayPackage({jsonParam: {packageIds: packageIds.slice(0, 1), workerId, processId}})
  // A tenth of a metre more than its garments take is none that could be fetched.
  const {data} = await produceApi.fabricTakenDosageStatisticsGroupVuzavad({producePlanId: relBillId})
  expect(data.rows.map(({left}) => left)).toEqual([[]])
  // Brings what was issued to 20.1 + 9.9 = 30, all that the store had. That is 10 more than the
  // garments take, and this time the rest is named together with the factory that holds it.
  issue(9.9)
  openScreens({ProductionPlanListScreen}).push('ProductionPlanListScreen')
  await screen.findByText('4/10')
  expect(screen.getByText('未开始')).toBeDefined()
  // What a colleague has noted meanwhile stops nobody.
  books.change('producePlan', relBillId, {remark: '急'})
  fireEvent.click(await screen.findByRole('button', {name: '更多'}))
  await touch('完成')
  // The question lists three gaps: 6 pieces not cut, 10 not received, 10 of fabric not returned.
  // It informs and doesn't forbid; after the confirmation the plan has flag 3.
  await screen.findByText(/还没有做完：裁剪6件 还没有入库：10件 还没有退料：恒达 .+10/)
  await press('确定')
  await waitFor(() => expect(books.find('producePlan', relBillId).flag).toBe(3))
})

test('who buys for a plan without materials hears it; one that lacks nothing can get more', async () => {
  const app = await openPhone()
  const {newPlan, fabric, cloth} = styleToPlan(app)
  const id = newPlan()
  app.books.setFlag('producePlan', id, 1)
  const [providerId, invId] = [
    app.books.save('provider', {mainBean: {name: '锦绣', typeId: 1}}).id,
    app.books.save('inventory', {mainBean: {name: '面料仓', typeId: 1}}).id,
  ]
  // Enough is bought beforehand that the plan lacks no fabric. Ordering more must be possible all
  // the same.
  const details = [{fabricId: fabric, colorId: cloth, num: 100, price: 1}]
  app.books.save('fabricPurBill', {mainBean: {providerId, invId}, details})
  const pushed: string[] = []
  const context = {
    item: {id} as PlanRow,
    store: useGlobalData(ProductionPlanItemStore),
    navigation: {push: (screen: string) => pushed.push(screen)} as never,
  }
  openScreens({})
  // Not awaited, because the notice stays open until its button is pressed two lines below;
  // waiting here would never end.
  void runOper('accessoriesPurchase', context)
  await screen.findByText('这个计划没有辅料')
  await press('确定')
  await runOper('fabricPurchase', context)
  // One entry proves two things: the fabric led to the purchase screen, and the accessories, of
  // which the plan has none, led nowhere.
  expect(pushed).toEqual(['BatchPurchaseDetailScreen'])
})

test('whoever makes fewer than a client has ordered says whether the others go on waiting', async () => {
  const app = await openPhone()
  const {productId, colors, sizes} = styleToPlan(app)
  const {books} = app
  const clientId = books.save('client', {mainBean: {name: '云裳'}}).id
  const local = {localSpuId: productId, localSpec1Id: colors[0], localSpec2Id: sizes[0]}
  const id = books.save('orderDemand', {mainBean: {clientId, num: 75, ...local}}).id
  // The order is for 75, but only 4 are passed on to be made. This difference is what brings up
  // the question after saving.
  const skus = [{id, colorId: colors[0], spec: sizes[0], num: '4'}]
  const orderInfo = {productId, clientId, clientName: '云裳', skus}
  openScreens({ProductionPlanEditScreen}).push('ProductionPlanEditScreen', {orderInfo})
  await press('保存')
  await screen.findByText(/订75，只做4/)
  await touch('留在待下单')
  // The order is split: 4 are planned with flag 1, and 75 − 4 = 71 go on waiting with flag 0. The
  // books hold ten-thousandths, hence the division.
  await vi.waitFor(() =>
    expect(books.where('orderDemand', {}).map(({flag, num}) => [flag, num / 1e4])).toEqual([
      [1, 4],
      [0, 71],
    ]),
  )
})
