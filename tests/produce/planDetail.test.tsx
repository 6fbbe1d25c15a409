// @vitest-environment happy-dom
import {act, fireEvent, screen, waitFor, within} from '@testing-library/react'
import {expect, test, vi} from 'vitest'
import {ProduceApi} from '@/core/api'
import {container} from '@/core/inject'
import {sum} from '@/core/sum'
import {ProductionPlanDetailScreen} from '@/produce/plan-detail'
import {statisticsItems} from '@/produce/plan-detail/fabricsStatisticsView'
import {PlanBillsStore} from '@/produce/plan-detail/planBillsStore'
import {ProductionPlanDetailStore} from '@/produce/plan-detail/planDetailStore'
import {barLayout} from '@/produce/plan-detail/progressBarView'
import type {PlanBill} from '@/produce/plan-detail/recordKinds'
import {ProduceRecordEditStore} from '@/produce/plan-records/recordStores'
import {ProductionPlanSumDetailScreen} from '@/produce/plan-summary'
import {type By, numbers, rowsBehind, type SectionKey} from '@/produce/plan-summary/numbers'
import {PlanSumStore} from '@/produce/plan-summary/planSumStore'
import {seed} from '../../server/seed'
import {today} from '../../server/time'
import {withBadNetwork} from '../badNetwork'
import {openPhone, openScreens, press} from '../shell/openScreens'
import {styleToPlan} from './factory'

// Walks through every section, grouping and field that `numbers` lists, and compares each figure
// shown with the sum of the rows `rowsBehind` finds for it.
test('behind each number of the example’s plans stand rows that add up to it', async () => {
  const {house, books} = await openPhone()
  seed(house)
  const api = container.resolve(ProduceApi)
  // Zero figures are skipped below, so a field that is zero in all plans would pass without ever
  // being compared. The names gathered here let the end of the test catch that.
  const seen = new Set<string>()
  for (const {id, productId} of books.where('producePlan', {flag: 1})) {
    const detail = container.resolve(ProductionPlanDetailStore)
    await detail.open(id)
    const plan = {id, productId}
    for (const section of Object.keys(numbers) as SectionKey[])
      for (const by of ['sum', 'day'] as By[]) {
        const list = container.resolve(PlanSumStore)
        list.open(section, id)
        list.choose(by)
        // More than a year, and over New Year: rows say their day without it.
        list.setDateFilterData({mode: 'range', data: {start: '2020-01-01', end: '2099-12-31'}})
        await list.fetchData()
        // A section's sums are either rows or, when the server refused them, its message as a
        // string. Throwing that message keeps a failed total from passing as an empty one.
        const sums = detail.record?.sums[section] ?? []
        if (typeof sums === 'string') throw new Error(sums)
        // The plan's own totals are checked along with the list's when grouping by sum; they
        // aren't split by day, so the daily round takes the list's rows alone.
        const rows = [...list.source, ...(by === 'sum' ? sums : [])]
        for (const row of rows)
          for (const field of Object.keys(numbers[section][by])) {
            const value = Number(row[field] ?? 0)
            if (!value) continue
            const behind = await rowsBehind(api, plan, {section, by, field, row})
            // Section, grouping and field are part of the compared value only so that a failure
            // names the number that is off.
            expect([section, by, field, sum(behind.rows.map(({num}) => num))]).toEqual([section, by, field, value])
            seen.add(`${section} ${by} ${field}`)
          }
      }
  }
  // Nothing was returned in the example.
  const all = Object.entries(numbers).flatMap(([section, ways]) =>
    Object.entries(ways).flatMap(([by, fields]) => Object.keys(fields).map(field => `${section} ${by} ${field}`)),
  )
  // Whatever was never compared must be a refund field; a new entry in `numbers` without example
  // data fails here.
  expect(all.filter(number => !seen.has(number) && !/refund/.test(number))).toEqual([])
})

test('a day of another year, on which a plan got an order, is told with its year', async () => {
  const phone = await openPhone()
  const {newPlan, colors, sizes} = styleToPlan(phone)
  // Going back 370 days always lands in an earlier year, where month and day alone would be
  // ambiguous.
  const long = today(-370)
  const planId = newPlan(5, {billTime: `${long} 10:00:00`})
  phone.books.save('planRecord', {mainBean: {planId}, details: [{spec1Id: colors[0], spec2Id: sizes[0], num: 7}]})
  const list = container.resolve(PlanSumStore)
  list.open('product', planId)
  await list.fetchData()
  // The 5 from `newPlan` count on the day of the plan's `billTime`, the 7 saved afterwards on
  // today. `slice(5)` cuts the year and its hyphen off, the short form used for days of this year.
  expect(list.source.map(({date, planNum}) => [date, planNum])).toEqual([
    [long, 5],
    [today().slice(5), 7],
  ])
})

test('a changed record sends its other lines as they were, and none for what is taken back', async () => {
  const {books, sent} = await openPhone()
  // `styleToPlan` works with `books` alone and merely passes `house` through, so the rest of the
  // phone can be left out.
  const {newPlan, colors, sizes, productId} = styleToPlan({books} as never)
  const planId = newPlan(5)
  const [record] = books.where('planRecord', {planId})
  // Saved under the existing `id` and `ver`, this replaces the record's lines instead of adding a
  // record: the plan has 5 + 7 = 12 afterwards, not 17.
  books.save('planRecord', {
    mainBean: {id: record?.id, ver: record?.ver, planId},
    details: [
      {spec1Id: colors[0], spec2Id: sizes[0], num: 5},
      {spec1Id: colors[0], spec2Id: sizes[1], num: 7},
    ],
  })
  const detail = container.resolve(ProductionPlanDetailStore)
  await detail.open(planId)
  expect([detail.record?.productId, detail.record?.plannedNum]).toEqual([productId, 12])

  const store = container.resolve(ProduceRecordEditStore)
  store.setPlanned({style: detail.record?.product, skus: detail.record?.skus ?? []})
  await store.open({id: record?.id})
  // Three cases in one save: the first size is set to 0 and so taken back, the second is left
  // untouched, and a colour the record didn't have is added.
  store.quantities.set(`${colors[0]}_${sizes[0]}`, '0')
  store.quantities.set(`${colors[1]}_${sizes[0]}`, '3')
  await store.save()
  const {details, mainBean} = sent.at(-1).jsonParam
  expect(mainBean).toMatchObject({id: record?.id, planId})
  // Only two lines may be sent. The untouched one keeps its id and its 7, the new one names its
  // sku, and the one set to 0 is missing altogether.
  expect(details).toEqual([
    expect.objectContaining({spec2Id: String(sizes[1]), num: '7', id: expect.any(String)}),
    expect.objectContaining({spec1Id: String(colors[1]), num: '3', productSkuId: expect.any(String)}),
  ])
  // `objectContaining` ignores additional fields, so the absence of an id on the new line needs a
  // check of its own.
  expect(details[1].id).toBeUndefined()
  await detail.open(planId)
  expect(detail.record?.plannedNum).toBe(10)

  // Counted after the reload, so that an unchanged length means the empty record was refused on
  // the phone without a request.
  const {length} = sent
  store.quantities.clear()
  await expect(store.save()).rejects.toThrow('数量不能为0')
  expect(sent).toHaveLength(length)
})

test('each kind of bill is made void by its own operation', async () => {
  const {answers, sentKeys} = await openPhone()
  // For fabric and accessories `invInoutType` decides: 2 leads to the refund operation, 0 and 1 to
  // the plain one. The other kinds are told apart by kind alone. `as const` keeps the kinds as
  // literals, which `open` can accept.
  const cases = [
    ['fabric', {invInoutType: 0}, 'fabric-taken-bill-deleteBill'],
    ['fabric', {invInoutType: 2}, 'fabric-taken-bill-refund-deleteBill'],
    ['accessories', {invInoutType: 1}, 'accessories-taken-bill-deleteBill'],
    ['accessories', {invInoutType: 2}, 'accessories-taken-bill-refund-deleteBill'],
    ['outSource', {}, 'process-out-bill-deleteBill'],
    ['outSourcePurin', {}, 'process-receive-bill-deleteBill'],
    ['purin', {}, 'trade-inv-produce-plan-deleteBill'],
  ] as const
  for (const [kind, fields, operation] of cases) {
    // Answers are registered under the full operation name, while `sentKeys` lists it without the
    // prefix.
    answers[`qz-fact-erp-${operation}`] = {code: 0}
    const store = container.resolve(PlanBillsStore)
    store.open(kind, 1, () => {})
    await store.invalidateBill({id: 5, flag: 1, ...fields} as PlanBill)
    expect(sentKeys().at(-1)).toBe(operation)
  }
})

test('a plan that is made in the house has no tabs for what is sent out; a new order shows at once', async () => {
  const phone = await openPhone()
  const {newPlan} = styleToPlan(phone)
  const navigation = openScreens({ProductionPlanDetailScreen})
  // `act` lets React finish rendering the pushed screen before anything is looked up in it.
  const open = (id: number) => act(() => navigation.push('ProductionPlanDetailScreen', {id}))
  const tabs = () => screen.getAllByRole('tab').map(tab => tab.textContent)
  open(newPlan(10, {produceMethod: 2}))
  await screen.findByText('汇总')
  expect(tabs()).toEqual(['汇总', '下单', '进度', '面料', '辅料', '入库'])
  // Whenever they were entered.
  fireEvent.click(screen.getByRole('tab', {name: '入库'}))
  await screen.findByText('全部时间')
  // The first plan is left before the next is opened, because `tabs` collects every tab on the
  // page.
  await act(async () => navigation.goBack())

  open(newPlan(10))
  await waitFor(() => expect(tabs()).toEqual(['汇总', '下单', '进度', '外发', '接收', '面料', '辅料', '入库']))
  fireEvent.click(screen.getByRole('tab', {name: '下单'}))
  fireEvent.click(await screen.findByText(/^\d\d-\d\d$/))
  await press('编辑')
  // The record's own dialog is open as well, so the edit sheet is taken as the last one.
  const sheet = (await screen.findAllByRole('dialog')).at(-1) as HTMLElement
  expect(await within(sheet).findByText('保存')).toBeTruthy()
  await press('关闭')
  await press('作废')
  fireEvent.click(within(await screen.findByRole('alertdialog')).getByRole('button', {name: '确定'}))
  await screen.findByText('已作废')
  // Voiding the only order record brings the ordered number down to 0, and the open plan has to
  // show it without being reopened.
  await waitFor(() => expect(screen.getByText(/^下单数/).textContent).toBe('下单数/完成：0 / 0'))
})

test('a plan that others have changed is shown as it is now, once a number or a record of it is opened', async () => {
  const phone = await openPhone()
  const {newPlan, colors, sizes} = styleToPlan(phone)
  const planId = newPlan(10)
  const navigation = openScreens({ProductionPlanDetailScreen})
  act(() => navigation.push('ProductionPlanDetailScreen', {id: planId}))
  // The button's label and number run together in its text, hence 下单10.
  const ordered = () => screen.getByRole('button', {name: /^下单/}).textContent
  await waitFor(() => expect(ordered()).toBe('下单10'))
  const details = [{spec1Id: colors[1], spec2Id: sizes[0], num: 5}]
  // Written straight into the books, so the phone hears nothing of it. Only opening the number
  // makes the plan read again and show 10 + 5 = 15.
  const {id} = phone.books.save('planRecord', {mainBean: {planId}, details})
  fireEvent.click(screen.getByRole('button', {name: /^下单/}))
  await screen.findByText('总数')
  await waitFor(() => expect(ordered()).toBe('下单15'))
  await press('关闭')

  fireEvent.click(screen.getByRole('tab', {name: '下单'}))
  fireEvent.click(await screen.findByText('5'))
  await screen.findByRole('button', {name: '编辑'})
  // The record is voided behind the phone's back while it is open there. The phone's own attempt
  // is then answered with a message, and after it is confirmed the edit button goes and the total
  // returns to 15 − 5 = 10.
  phone.books.setFlag('planRecord', id, -1)
  await press('作废')
  await press('确定')
  await screen.findByText('下单记录已作废')
  await press('确定')
  await waitFor(() => expect(screen.queryByRole('button', {name: '编辑'})).toBeNull())
  await waitFor(() => expect(screen.getByText(/^下单数/).textContent).toBe('下单数/完成：10 / 0'))
})

test('a plan’s numbers that can’t be read anew stay, and are said to be old', async () => {
  const phone = await openPhone()
  const plan = {id: styleToPlan(phone).newPlan(10)}
  const navigation = openScreens({ProductionPlanSumDetailScreen})
  act(() =>
    navigation.push('ProductionPlanSumDetailScreen', {producePlan: plan, titleItem: {key: 'product', title: '成品'}}),
  )
  await screen.findByText(/^\d\d-\d\d$/)
  // Requests fail only inside this callback. The visibility event makes the screen read again, as
  // on returning to the app, and the failure has to put a notice beside the old rows rather than
  // replace them.
  await withBadNetwork('requests', async () => {
    fireEvent(document, new Event('visibilitychange'))
    await screen.findByText('加载失败，以下不是最新数据')
  })
  expect(screen.getByText(/^\d\d-\d\d$/)).toBeTruthy()
  await press('重试')
  await waitFor(() => expect(screen.queryByText('重试')).toBeNull())
})

test('what is lost is told in per cent, and a bar never grows over its place', () => {
  // 10.001 is rounded up to 10.01, and 0.0512 becomes 5.12 per cent. A value of 0 is left
  // undefined just like those that weren't given.
  const items = statisticsItems({estimateNum: 10.001, sendNum: 0, attritionNum: 0.0512})
  expect(items.map(({value}) => value)).toEqual([10.01, undefined, undefined, undefined, 5.12])
  // For a width of 125, 50 per cent fills 62.5 and puts the badge 17 before that end, at 45.5. At
  // 95 the badge would come to 101.75 but stops at 91; at 120 the fill stops at 125. Neither goes
  // below 0.
  expect([0, 50, 95, 120].map(progress => barLayout(progress, 125))).toEqual([
    {fill: 0, badge: 0},
    {fill: 62.5, badge: 45.5},
    {fill: 118.75, badge: 91},
    {fill: 125, badge: 91},
  ])
})

test('a total that can’t be read says so, and the plan with all others stands; another month reads it anew', async () => {
  const phone = await openPhone()
  const planId = styleToPlan(phone).newPlan(10)
  // The server does answer here, with an error code. Such an answer spoils only its own section,
  // where the message takes the place of the rows.
  phone.answers['qz-fact-erp-fabric-taken-bill-summaryByProducePlan'] = {code: -1, msg: '服务器维护中'}
  const store = container.resolve(ProductionPlanDetailStore)
  await store.open(planId)
  expect(store.record?.sums).toMatchObject({
    product: [{plannedNum: 10}],
    fabric: '服务器维护中',
    accessory: [{send: 0}],
  })
  // Taken up where the network loses one answer, the phone keeps all figures.
  const server = fetch
  // Throws a `TypeError` as `fetch` does when the network fails, for this one total only. Other
  // requests go to the `fetch` kept above; calling the global one from here would recurse without
  // end.
  vi.stubGlobal('fetch', async (...request: Parameters<typeof fetch>) => {
    if (String(request[1]?.body).includes('accessories-taken-bill-summaryByProducePlan')) throw new TypeError('lost')
    return server(...request)
  })
  await store.refresh()
  vi.stubGlobal('fetch', server)
  // Unlike a refusal by the server, a lost answer changes no section: the earlier record stays
  // whole and is marked as outdated.
  expect(store).toMatchObject({isOutdated: true, record: {sums: {accessory: [{send: 0}]}}})
  const readAnew = vi.fn()
  const bills = container.resolve(PlanBillsStore)
  bills.open('fabric', planId, readAnew)
  await bills.fetchData()
  // The first fetch belongs to opening the list and leaves the plan's totals alone; each call of
  // the callback is for a fetch after it, here exactly one.
  expect(readAnew).not.toHaveBeenCalled()
  await bills.fetchData()
  expect(readAnew).toHaveBeenCalledTimes(1)
})
