// @vitest-environment happy-dom
import {fireEvent, screen, waitFor, within} from '@testing-library/react'
import {beforeEach, expect, test, vi} from 'vitest'
import {
  ChooseProcessScreen,
  type ProcessDetail,
  ProcessDetailScreen,
  type ProcessFlowSelection,
  ProcessManageScreen,
} from '@/basedata/process'
import {ProcessApi} from '@/core/api'
import {container, useGlobalData} from '@/core/inject'
import {PermissionSvc} from '@/core/permissionSvc'
import {refusal} from '../shell/appWithServer'
import {openPhone, openScreens, type Phone, press} from '../shell/openScreens'

let app: Phone
let ids: Record<string, number>
let screens: ReturnType<typeof openScreens>

const list = 'qz-fact-erp-produce-process-list'
const api = () => container.resolve(ProcessApi)
const processes = async () => (await api().processList({pageSize: 0})).data.rows as ProcessDetail[]

beforeEach(async () => {
  app = await openPhone()
  for (const [name, consumerMatTypeBit] of Object.entries({入袋: 0, 平缝: 0, 电剪: 3}))
    await api().updateProcess({jsonParam: {name, consumerMatTypeBit}})
  ids = Object.fromEntries((await processes()).map(({name, id}) => [name, id]))
  screens = openScreens({ProcessManageScreen, ProcessDetailScreen, ChooseProcessScreen})
})

const type = (field: HTMLElement, value: string) => fireEvent.change(field, {target: {value}})
const tap = async (name: string) => fireEvent.click(await screen.findByRole('checkbox', {name}))
const isTicked = async (name: string) =>
  (await screen.findByRole('checkbox', {name})).getAttribute('aria-checked') === 'true'
const tilesOf = (section: string) => {
  const buttons = within(screen.getByRole('group', {name: section})).queryAllByRole('button')
  return buttons.map(tile => tile.textContent).filter(Boolean)
}
const search = (text: string) => {
  const field = screen.getAllByPlaceholderText('请输入').at(-1) as HTMLElement
  type(field, text)
  fireEvent.keyDown(field, {key: 'Enter'})
}

test('what a process uses up is set for each material by itself; a new name changes nothing of it', async () => {
  screens.push('ProcessManageScreen')
  await press('面料工序')
  expect(await isTicked('电剪')).toBe(true)
  await tap('电剪')
  await press('保存')
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  await press('电剪')
  type(await screen.findByLabelText('工序名称'), '自动裁床')
  await press('保存')
  await screen.findByRole('button', {name: '自动裁床'})
  await press('辅料工序')
  expect([await isTicked('自动裁床'), await isTicked('平缝')]).toEqual([true, false])
  await press('关闭')
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  await press('面料工序')
  expect(await isTicked('自动裁床')).toBe(false)
})

test('a sheet that could not load its processes saves nothing', async () => {
  screens.push('ProcessManageScreen')
  await screen.findByRole('button', {name: '电剪'})
  app.answers[list] = refusal
  await press('面料工序')
  await press('保存')
  delete app.answers[list]
  await press('重试')
  expect(await isTicked('电剪')).toBe(true)
  expect(app.sentKeys()).not.toContain('mat-process-batchSetConsumerMatTypeBit')
})

test('built-in processes become the factory’s own; processes are disabled and brought back', async () => {
  screens.push('ProcessManageScreen')
  await press('锁边')
  await waitFor(() => expect(tilesOf('我的')).toEqual(['管理', '自定义', '锁边', '电剪', '平缝', '入袋']))
  expect(screen.getAllByText('内置')).toHaveLength(1)

  await press('管理')
  await press('删除平缝')
  await waitFor(() => expect(tilesOf('已停用工序')).toEqual(['平缝']))
  expect(tilesOf('所有工序')).toEqual(['锁边', '电剪', '入袋'])
  await press('恢复平缝')
  await waitFor(() => expect(tilesOf('已停用工序')).toEqual([]))

  const rights = useGlobalData(PermissionSvc)
  rights.permissionIds = rights.permissionIds.filter(id => !/^2010-80-10-[13]$/.test(id))
  await waitFor(() => expect(screen.queryByRole('button', {name: '删除平缝'})).toBeNull())
  await press('取消')
  expect(tilesOf('我的')).toEqual(['管理', '锁边', '电剪', '平缝', '入袋'])
  expect(screen.queryByRole('button', {name: '绣花'})).toBeNull()
  type(screen.getByPlaceholderText('请输入工序名称搜索'), '无此工序')
  fireEvent.keyDown(screen.getByPlaceholderText('请输入工序名称搜索'), {key: 'Enter'})
  await screen.findByText('暂未找到相关工序')
  expect(screen.queryByRole('button', {name: '自定义工序'})).toBeNull()
})

test('processes are chosen one by one, in the order of the taps; new ones on the way, each once', async () => {
  const completionHandler = vi.fn<(selection: ProcessFlowSelection) => void>()
  screens.push('ChooseProcessScreen', {selectedIds: [ids.电剪], completionHandler})
  fireEvent.click(await screen.findByRole('tab', {name: '选工序'}))
  await press('确认选择')
  await screen.findByText('请选择工序')
  await press('确定')
  await tap('平缝')
  await press('印花')
  expect(await isTicked('印花')).toBe(true)
  // Its place among the chosen ones, and where it comes from.
  for (const corner of ['2', '内置']) expect(screen.getAllByText(corner)).toHaveLength(1)

  await press('添加工序')
  app.answers['qz-fact-erp-produce-process-save'] = refusal
  type(await screen.findByLabelText('工序名称'), '锁边')
  await press('保存')
  await press('确定')
  delete app.answers['qz-fact-erp-produce-process-save']
  await press('保存')
  expect(await isTicked('锁边')).toBe(true)
  search('锁')
  await waitFor(() => expect(screen.queryByRole('checkbox', {name: '平缝'})).toBeNull())
  fireEvent.click(screen.getByRole('tab', {name: '选工序流'}))
  fireEvent.click(screen.getByRole('tab', {name: '选工序'}))
  await tap('锁边')
  await tap('锁边')
  await press('确认选择')
  await waitFor(() => expect(completionHandler).toHaveBeenCalledOnce())
  const [selection] = completionHandler.mock.calls[0] ?? []
  expect(selection).toMatchObject({id: '', name: '', data: [{name: '平缝'}, {name: '印花'}, {name: '锁边'}]})
  await waitFor(() => expect(screen.queryByRole('button', {name: '确认选择'})).toBeNull())
})

test('one process is added to those that a record has, whether they were chosen one by one or came from a flow', async () => {
  const chosen = ['入袋', '电剪'].map((name, i) => ({id: ids[name], code: `P${i}`, name, price: i + 1}))
  for (const selectedGroupId of ['0', '7']) {
    const completionHandler = vi.fn<(selection: ProcessFlowSelection) => void>()
    const selectedIds = chosen.map(({id}) => id)
    screens.push('ChooseProcessScreen', {selectedGroupId, selectedIds, chosen, completionHandler})
    if (selectedGroupId === '7') fireEvent.click(await screen.findByRole('tab', {name: '选工序'}))
    await tap('平缝')
    await press('确认选择')
    await waitFor(() => expect(completionHandler).toHaveBeenCalledOnce())
    expect(completionHandler.mock.calls[0]?.[0]).toMatchObject({id: '', data: [...chosen, {name: '平缝'}]})
    await waitFor(() => expect(screen.queryByRole('button', {name: '确认选择'})).toBeNull())
  }
})

test('a flow is chosen with some of its processes, in its order', async () => {
  const details = [ids.电剪, ids.平缝, ids.入袋].map((processId, showOrder) => ({processId, showOrder}))
  const {data} = await api().updateProcessFlow({jsonParam: {mainBean: {name: '衬衫'}, details}})
  const completionHandler = vi.fn()
  screens.push('ChooseProcessScreen', {selectedGroupId: '0', selectedIds: [ids.电剪], completionHandler})
  const confirm = async () => {
    await press('确认选择')
    await screen.findByText('请选择工序流')
    await press('确定')
    await waitFor(() => expect(screen.queryByRole('alertdialog')).toBeNull())
  }
  expect(await isTicked('电剪')).toBe(false)
  await confirm()
  fireEvent.click(screen.getByRole('radio', {name: '选择衬衫'}))
  for (const name of ['电剪', '平缝', '入袋']) await tap(name)
  await confirm()
  for (const name of ['入袋', '电剪']) await tap(name)
  await press('确认选择')
  const chosen = [expect.objectContaining({id: ids.电剪, code: expect.any(String)}), expect.anything()]
  expect(completionHandler).toHaveBeenCalledWith({id: String(data.val), name: '衬衫', data: chosen})
})

test('another flow stays chosen while one searches, and looks at the processes', async () => {
  const flows = ['衬衫', '裤子'].map(async name => {
    const details = [{processId: ids.电剪, showOrder: 0}]
    return (await api().updateProcessFlow({jsonParam: {mainBean: {name}, details}})).data.val
  })
  const [shirts] = await Promise.all(flows)
  const completionHandler = vi.fn()
  screens.push('ChooseProcessScreen', {selectedGroupId: String(shirts), selectedIds: [ids.电剪], completionHandler})
  fireEvent.click(await screen.findByRole('radio', {name: '选择裤子'}))
  search('裤')
  await waitFor(() => expect(screen.queryByRole('radio', {name: '选择衬衫'})).toBeNull())
  search('')
  await screen.findByRole('radio', {name: '选择衬衫'})
  for (const name of ['选工序', '选工序流']) fireEvent.click(screen.getByRole('tab', {name}))
  await screen.findByRole('radio', {name: '选择衬衫'})
  await press('确认选择')
  await waitFor(() => expect(completionHandler).toHaveBeenCalledWith(expect.objectContaining({name: '裤子'})))
})

test('a flow with a disabled process is chosen without it; who has that process keeps it', async () => {
  const details = [ids.电剪, ids.平缝].map((processId, showOrder) => ({processId, showOrder}))
  const {data} = await api().updateProcessFlow({jsonParam: {mainBean: {name: '衬衫'}, details}})
  await api().disableProcess({id: ids.平缝})
  const names = async (given: object) => {
    const completionHandler = vi.fn<(selection: ProcessFlowSelection) => void>()
    screens.push('ChooseProcessScreen', {...given, completionHandler})
    const flow = await screen.findAllByRole('radio', {name: '选择衬衫'})
    if (!('selectedGroupId' in given)) fireEvent.click(flow.at(-1) as HTMLElement)
    await press('确认选择')
    await waitFor(() => expect(completionHandler).toHaveBeenCalledOnce())
    return completionHandler.mock.calls[0]?.[0].data.map(({name}) => name)
  }
  expect(await names({})).toEqual(['电剪'])
  expect(await names({selectedGroupId: String(data.val), selectedIds: [ids.电剪, ids.平缝]})).toEqual(['电剪', '平缝'])
})

test('flows that come late do not show among the processes', async () => {
  const answer = fetch
  const late = Promise.withResolvers<void>()
  vi.stubGlobal('fetch', async (...request: Parameters<typeof fetch>) => {
    if (String(request[1]?.body).includes('flow-findList')) await late.promise
    return answer(...request)
  })
  screens.push('ChooseProcessScreen')
  fireEvent.click(await screen.findByRole('tab', {name: '选工序'}))
  await tap('平缝')
  late.resolve()
  await waitFor(() => expect(app.sentKeys()).toContain('produce-process-flow-findList'))
  await tap('电剪')
  expect([await isTicked('平缝'), await isTicked('电剪'), await isTicked('入袋')]).toEqual([true, true, false])
})

test('a worker’s processes start out chosen, also when they come only at the second try', async () => {
  const completionHandler = vi.fn()
  app.answers[list] = refusal
  screens.push('ChooseProcessScreen', {
    flowFlag: 'noflow',
    selectedIds: [String(ids.入袋), String(ids.电剪)],
    completionHandler,
  })
  await screen.findByRole('button', {name: '重试'})
  // A built-in one can be taken already, but not in place of his own.
  await press('印花')
  await press('确定')
  await press('确认选择')
  delete app.answers[list]
  await press('重试')
  expect([await isTicked('电剪'), await isTicked('平缝'), await isTicked('入袋')]).toEqual([true, false, true])
  await press('确认选择')
  await waitFor(() => expect(completionHandler).toHaveBeenCalled())
  const [selection] = completionHandler.mock.calls[0] ?? []
  expect(selection.data.map(({name}: ProcessDetail) => name)).toEqual(['印花', '电剪', '入袋'])
})
