// @vitest-environment happy-dom
import {act, fireEvent, screen, waitFor, within} from '@testing-library/react'
import {beforeEach, expect, test, vi} from 'vitest'
import {ProcessFlowManageScreen, ProcessFlowScreen} from '@/basedata/process-flow'
import {inputRow} from '@/component/forms/form-store'
import {BillStore} from '@/component/screens/bill-screen'
import {EditStore, editScreen, type SaveRequest} from '@/component/screens/edit-screen'
import {chooseFrom, type ScreenNavigation} from '@/component/screens/screen'
import {ClientApi, ProcessApi} from '@/core/api'
import {container} from '@/core/inject'
import {store} from '@/core/store'
import {BalanceAdjustDetailScreen} from '@/finance/balance-adjust'
import {AddClientScreen, ClientListScreen} from '@/partner/client'
import {withBadNetwork} from '../badNetwork'
import {refusal} from '../shell/appWithServer'
import {openPhone, openScreens, type Phone, press} from '../shell/openScreens'

let app: Phone
let navigation: ScreenNavigation

/**
 * Not part of beforeEach, because some tests first have to prepare records or answers, or bring
 * screens of their own.
 */
function openApp(more = {}) {
  navigation = openScreens({ClientListScreen, AddClientScreen, ProcessFlowManageScreen, ProcessFlowScreen, ...more})
}

const names = async (list: Promise<{data: any}>) => (await list).data.rows.map((row: {name: string}) => row.name)
const clients = () => names(container.resolve(ClientApi).fetchClientList({pageSize: 0}))

beforeEach(async () => {
  app = await openPhone()
})

const answerDialog = async (name: string) =>
  fireEvent.click(await within(await screen.findByRole('alertdialog')).findByRole('button', {name}))
const type = (row: string, value: string) => fireEvent.change(screen.getByLabelText(row), {target: {value}})
/**
 * Counts what really went out for one operation, which the screen alone wouldn't show.
 */
const sentBy = (operation: string) => app.sent.filter(({apiKey}) => apiKey === `qz-fact-erp-${operation}`)
/**
 * Takes the last heading in the document as that of the screen on top.
 */
const heading = () => screen.getAllByRole('heading').at(-1)?.textContent
test('a save whose answer was lost books nothing twice, the next one is a new record', async () => {
  openApp()
  navigation.push('ClientListScreen')
  await press('新增客户')
  await screen.findByLabelText('客户名称')
  type('客户名称', '云裳服饰')
  await withBadNetwork('answers', async () => {
    await press('保存')
    await answerDialog('确定')
  })
  // The client is in the books although the form was told of a failure.
  expect(await clients()).toEqual(['云裳服饰'])
  // The same form is saved again without a change. It has to be recognised as the same record,
  // while the next form that is opened must count as a new one and not overwrite it.
  await press('保存')
  await screen.findByText('云裳服饰')
  expect(await clients()).toEqual(['云裳服饰'])

  await press('新增客户')
  await screen.findByLabelText('客户名称')
  type('客户名称', '童趣小屋')
  await press('保存')
  await screen.findByText('童趣小屋')
  expect(await clients()).toEqual(['童趣小屋', '云裳服饰'])
})

test('a record that has not loaded can’t be saved', async () => {
  openApp()
  const {data} = await container.resolve(ClientApi).updateClient({jsonParam: {name: '云裳服饰', remark: '月结'}})
  // The refusal has to be in place before the screen opens, since the record is read on opening.
  app.answers['qz-fact-erp-client-get'] = refusal
  navigation.push('AddClientScreen', {id: data.val})
  // Said once, in the page.
  await screen.findByRole('button', {name: '重试'})
  expect(screen.queryByRole('alertdialog')).toBeNull()
  // Saving an empty form under the id of an existing client could wipe out its remark, so there is
  // no button for it until the record has come.
  expect(screen.queryByRole('button', {name: '保存'})).toBeNull()

  delete app.answers['qz-fact-erp-client-get']
  await press('重试')
  expect(await screen.findByDisplayValue('月结')).toBeTruthy()
  expect(await screen.findByRole('button', {name: '保存'})).toBeTruthy()
})

test('what is saved is not saved again when printing it fails', async () => {
  const written = vi.fn()
  // Printing fails the first time and works from the second on.
  const print = vi.fn().mockRejectedValueOnce(new Error('打印机未连接')).mockResolvedValue(undefined)
  @store
  class TicketStore extends EditStore<string> {
    protected rows() {
      return [inputRow('name', '名称', '票')]
    }
    protected async write(request: SaveRequest) {
      written(request.jsonParam)
      return {code: 0, data: {val: 7}}
    }
  }
  const completionHandler = vi.fn()
  // Turns the answer of the save into what the caller is handed, here the 7.
  const result = ({data}: {data: {val: number}}) => data.val
  openApp({Ticket: editScreen(TicketStore, {title: '票', after: print, result})})
  navigation.push('Ticket' as never, {completionHandler})
  await press('保存')
  await screen.findByText('打印机未连接')
  // The retry repeats the printing alone, hence one write and two prints. The caller hears of the
  // 7 after the printing has worked, not before.
  await answerDialog('重试')
  await waitFor(() => expect(completionHandler).toHaveBeenCalledWith(7))
  expect([written.mock.calls.length, print.mock.calls.length]).toEqual([1, 2])
  expect(screen.queryByRole('button', {name: '保存'})).toBeNull()
})

test('a form that is ready for the next record says what was saved, though the next one can’t be had', async () => {
  // The three answers are for opening the form, for the next record after the save, which fails,
  // and for the retry.
  const read = vi
    .fn()
    .mockResolvedValueOnce({data: {}})
    .mockRejectedValueOnce(new Error('网络不可用'))
    .mockResolvedValue({data: {}})
  @store
  class CardStore extends EditStore<string> {
    /**
     * The form is opened without an id and still reads, so there is a second read after the save
     * that can fail.
     */
    protected readonly hasDefaults = true
    protected read = read
    protected rows() {
      return [inputRow('name', '名称', '卡')]
    }
    protected async write() {
      return {code: 0, data: {val: 7}}
    }
  }
  // The form stays open after saving and gets ready for another record.
  openApp({Card: editScreen(CardStore, {title: '卡', closes: false})})
  navigation.push('Card' as never)
  await press('保存')
  // Both facts are needed in one message: with the error alone, the user would take the record for
  // lost and enter it again.
  await screen.findByText('已保存成功。网络不可用')
  await press('重试')
  expect(await screen.findByDisplayValue('卡')).toBeTruthy()
})

test('a screen that saves stays until that is done, and closes itself alone', async () => {
  openApp()
  navigation.push('ClientListScreen')
  await press('新增客户')
  await screen.findByLabelText('客户名称')
  type('客户名称', '云裳服饰')
  const answer = fetch
  // Holds back every request until slow is resolved, so the save is surely still running during
  // the presses that follow.
  const slow = Promise.withResolvers<void>()
  vi.stubGlobal('fetch', (...request: Parameters<typeof fetch>) => slow.promise.then(() => answer(...request)))
  // Neither the second press nor going back may have an effect while the save runs: one request
  // goes out, the form stays, and no question about unsaved input comes up.
  await press('保存')
  await press('保存')
  await press('返回')
  expect(heading()).toBe('新增客户')
  expect(screen.queryByRole('alertdialog')).toBeNull()
  slow.resolve()
  await screen.findByText('云裳服饰')
  expect(heading()).toBe('客户')
  expect(sentBy('client-save')).toHaveLength(1)

  const row = await screen.findByText('云裳服饰')
  // A double tap must open the client once. Otherwise the single 返回 below would lead to a second
  // copy of the form and not to the list.
  fireEvent.click(row)
  fireEvent.click(row)
  await screen.findByDisplayValue('云裳服饰')
  await press('返回')
  await waitFor(() => expect(heading()).toBe('客户'))
})

test('whoever comes back to a list before its rows have come sees that they are on their way', async () => {
  openApp()
  const {promise: later, resolve: answer} = Promise.withResolvers()
  // The list answers once later is resolved, so the test decides how long the rows are on their
  // way.
  app.answers['qz-fact-erp-client-list'] = {code: 0, data: {rows: []}, later}
  const isWaiting = (is: boolean) => waitFor(() => expect(!!screen.queryByText('加载中')).toBe(is))
  navigation.push('ClientListScreen')
  await isWaiting(true)
  await press('新增客户')
  await screen.findByLabelText('客户名称')
  await isWaiting(false)
  // Called directly and not through a tap, so act is needed for React to finish its updates.
  act(() => navigation.goBack())
  // The rows still haven't come, so the list has to show again that it is waiting, and not look
  // like a list without clients.
  await isWaiting(true)
  answer(undefined)
  await isWaiting(false)
})

test('a list has its caller choose a record, or a new one', async () => {
  await container.resolve(ClientApi).updateClient({jsonParam: {name: '云裳服饰'}})
  openApp()
  // chooseFrom opens the list and gives a promise of the record. It is awaited after the tap,
  // since it can't be fulfilled before.
  const chosen = chooseFrom(navigation, 'ClientListScreen')
  fireEvent.click(await screen.findByText('云裳服饰'))
  expect(await chosen).toMatchObject({id: expect.any(Number), name: '云裳服饰'})
  await waitFor(() => expect(screen.queryByRole('heading')).toBeNull())

  // Two screens are open here, the list and the form. Saving the new client answers the caller and
  // closes both.
  const added = chooseFrom(navigation, 'ClientListScreen')
  await press('新增客户')
  await screen.findByLabelText('客户名称')
  type('客户名称', '童趣小屋')
  await press('保存')
  expect(await added).toMatchObject({id: expect.any(Number), name: '童趣小屋'})
  await waitFor(() => expect(screen.queryByRole('heading')).toBeNull())
})

test('a chooser that lacks a record hears of the new one, or that there is none', async () => {
  openApp()
  const handler = vi.fn()
  const open = async () => {
    navigation.push('AddClientScreen', {quickAddHandler: {handler}})
    await screen.findByLabelText('客户名称')
  }
  await open()
  await press('返回')
  // Going back calls the handler without any argument, which tells the chooser that there is no
  // new record.
  await waitFor(() => expect(handler.mock.calls).toEqual([[]]))
  await open()
  type('客户名称', '童趣小屋')
  await press('保存')
  // The handler has been called once for each form, so closing after a save doesn't also report
  // that nothing was added.
  await waitFor(() => expect(handler.mock.calls).toEqual([[], [expect.objectContaining({name: '童趣小屋'})]]))
  await waitFor(() => expect(screen.queryByRole('heading')).toBeNull())
})

test('lines are put in order and saved in it; leaving them unsaved asks', async () => {
  const processApi = container.resolve(ProcessApi)
  for (const name of ['包装', '车缝', '裁剪'])
    await processApi.updateProcess({jsonParam: {name, consumerMatTypeBit: 0}})
  openApp()
  navigation.push('ProcessFlowManageScreen')
  await press('新增工序流程')
  await screen.findByLabelText('路径名称')
  type('路径名称', '衬衫')
  // The choice of processes can't be loaded at first. The retry after the answer is restored has
  // to work in the same screen.
  app.answers['qz-fact-erp-produce-process-list'] = refusal
  await press('添加路径')
  // Said once, in the page.
  await screen.findByRole('button', {name: '重试'})
  expect(screen.queryByRole('alertdialog')).toBeNull()
  // It would hand over that no process is chosen.
  expect(screen.getByRole<HTMLButtonElement>('button', {name: '确认选择'}).disabled).toBe(true)
  delete app.answers['qz-fact-erp-produce-process-list']
  await press('重试')
  for (const name of ['车缝', '裁剪', '包装']) fireEvent.click(await screen.findByRole('checkbox', {name}))
  await press('确认选择')
  const handle = await screen.findByRole('button', {name: '移动裁剪'})
  // The processes come in as 车缝, 裁剪, 包装. ArrowUp on its handle moves 裁剪 one place up, and with 包装
  // deleted 裁剪 and 车缝 are left.
  fireEvent.keyDown(handle, {key: 'ArrowUp'})
  await press('删除包装')
  await press('返回')
  // 取消 stays in the form, and the order that was made must still be there for the save.
  await answerDialog('取消')
  await press('保存')
  await waitFor(() => expect(sentBy('produce-process-flow-saveFull')).toHaveLength(1))
  const [{jsonParam}] = sentBy('produce-process-flow-saveFull')
  // The ids are given out on saving, so the test looks them up by name before it compares.
  const ids = (await processApi.processList({pageSize: 0})).data.rows.map(({id, name}: any) => [name, id])
  const {裁剪: cut, 车缝: sew} = Object.fromEntries(ids)
  // The round trip through JSON leaves what can be sent as text. showOrder counts from 0 in the
  // order on the screen, not in the order of choosing.
  expect(JSON.parse(JSON.stringify(jsonParam))).toEqual({
    sure: '',
    mainBean: {name: '衬衫'},
    details: [
      {processId: cut, showOrder: 0},
      {processId: sew, showOrder: 1},
    ],
  })
  // Ready for the next one, and nothing is unsaved.
  await waitFor(() => expect(screen.queryByRole('button', {name: '移动裁剪'})).toBeNull())
  // No dialog is answered here: after the save the emptied form counts as unchanged, so 返回 leads
  // straight to the list.
  await press('返回')
  await screen.findByText('衬衫')
  expect(heading()).toBe('工序流程管理')
})

test('the total of a bill is exact, also while one of its quantities is being typed', () => {
  @store
  class PurchaseStore extends BillStore<never> {
    protected rows() {
      return []
    }
    protected write() {
      return Promise.reject(new Error('nothing is saved here'))
    }
  }
  const purchase = container.resolve(PurchaseStore)
  // Plain addition of 0.1 and 0.2 gives 0.30000000000000004, which would fail the comparison. A
  // lone minus, an empty text and a missing number count as nothing, because the total is shown
  // while somebody is still typing.
  purchase.setLines(['0.1', 0.2, '-', '', undefined].map(num => ({num})))
  expect(purchase.total('num')).toBe(0.3)
})

test('a voided adjustment is told to the caller, and its screen closes alone', async () => {
  const answers = app.answers as Record<string, object>
  answers['qz-fact-erp-fin-trader-balance-adjust-get'] = {code: 0, data: {billNo: 'TZ1', money: -120.5, flag: 1}}
  answers['qz-fact-erp-fin-trader-balance-adjust-delete'] = {code: 0, data: {}}
  openApp({BalanceAdjustDetailScreen})
  const onInvalid = vi.fn()
  // The list lies below so that going back once too often would be noticed.
  navigation.push('ClientListScreen')
  await screen.findByText('还没有客户')
  navigation.push('BalanceAdjustDetailScreen', {id: 9, onInvalid})
  await screen.findByText('账款调整')
  await press('作废')
  await answerDialog('确定')
  await screen.findByText('操作成功!')
  // The button is gone as soon as the adjustment is voided, so it can't be voided a second time
  // while the screen is still there.
  expect(screen.queryByRole('button', {name: '作废'})).toBeNull()
  expect(sentBy('fin-trader-balance-adjust-delete')).toMatchObject([{id: 9}])
  // Whoever goes back by himself meanwhile does not go back twice.
  await press('返回')
  // The user's 返回 and the closing by itself come together here. The caller must hear of it once,
  // and the list must stay on top.
  await waitFor(() => expect(onInvalid).toHaveBeenCalledOnce())
  expect(heading()).toBe('客户')
})
