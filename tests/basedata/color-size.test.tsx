// @vitest-environment happy-dom
import {cleanup, fireEvent, screen, waitFor, within} from '@testing-library/react'
import {afterEach, beforeEach, expect, test, vi} from 'vitest'
import {ChooseColorScreen, type ColorSize, SizeManageScreen} from '@/basedata/color-size'
import {SizeManageStore} from '@/basedata/color-size/sizeManageStore'
import {layers} from '@/component/dialogs/overlay/layers'
import {DictApi} from '@/core/api'
import {container, useGlobalData} from '@/core/inject'
import {PermissionSvc} from '@/core/permissionSvc'
import {appWithServer, refusal} from '../shell/appWithServer'
import {openScreens, press} from '../shell/openScreens'

let app: ReturnType<typeof appWithServer>

const save = (codeName: string, typeId = 601) =>
  container.resolve(DictApi).updateDict({jsonParam: {typeId, codeName, bizCode: codeName.slice(0, 1)}})

beforeEach(async () => {
  vi.useFakeTimers({toFake: ['Date']})
  app = appWithServer()
  await app.signIn()
  for (const name of ['红色', '黄色', '蓝色']) await save(name)
})
afterEach(() => {
  cleanup()
  layers.clear()
  vi.restoreAllMocks()
  vi.useRealTimers()
})

const section = (name: string) => within(screen.getByRole('group', {name}))
const tilesOf = (name: string) =>
  section(name)
    .queryAllByRole('button')
    .map(tile => tile.textContent)

test('colours are added, disabled and brought back, and need the right to be changed', async () => {
  openScreens({SizeManageScreen}).push('SizeManageScreen', {colorSizeType: 'color'})
  await press('新增颜色')
  await press('保存')
  await screen.findByText('请填写名称')
  await press('确定')
  fireEvent.change(screen.getByLabelText('颜色名称'), {target: {value: '粉色'}})
  await press('保存')
  await waitFor(() => expect(tilesOf('所有颜色')).toContain('粉色'))
  await press(/^黄色/)
  await press('停用')
  await press('确定')
  await waitFor(() => expect(tilesOf('已停用颜色')).toEqual(['黄色(黄)']))

  const rights = useGlobalData(PermissionSvc)
  rights.permissionIds = rights.permissionIds.filter(id => id !== '2010-10-10-2')
  await press(/^黄色/)
  await screen.findByText('暂无修改权限')
})

test('the order is kept by the server; without a drag nothing is sent, and a refusal leaves the mode on', async () => {
  const store = container.resolve(SizeManageStore)
  store.setColorSizeType('color')
  await store.fetchSizes()
  store.setSort(true)
  await store.saveSort()
  expect(store.isSort).toBe(false)
  expect(app.sentKeys()).not.toContain('dict-setShowOrderBatch')

  store.setSort(true)
  const ids = store.sections.all.map(({id}) => id)
  store.sort(ids.toReversed())
  expect(store.sections.all.map(({id}) => id)).toEqual(ids.toReversed())
  app.answers['qz-fact-erp-dict-setShowOrderBatch'] = refusal
  await expect(store.saveSort()).rejects.toThrow(refusal.msg)
  expect(store.isSort).toBe(true)
  delete app.answers['qz-fact-erp-dict-setShowOrderBatch']
  await store.saveSort()
  expect(store.sizes.map(({codeName}) => codeName)).toEqual(['蓝色', '黄色', '红色'])
  // The phone is taken up while he types.
  store.setSearchToken('蓝')
  await store.fetchSizes()
  expect(store.sizes).toHaveLength(3)

  const search = (text: string) => {
    store.setSearchToken(text)
    store.submitSearch()
    return store.fetchSizes()
  }
  // What a search found changes places only among itself.
  for (const name of ['深粉色', '浅粉色']) await save(name)
  await search('色')
  const before = store.sections.all.map(({codeName}) => codeName)
  await search('粉')
  store.setSort(true)
  const [first, last] = [store.sections.all.at(0), store.sections.all.at(-1)]
  store.sort(store.sections.all.map(({id}) => id).toReversed())
  await store.saveSort()
  await search('')
  const swapped = new Map([
    [first?.codeName, last?.codeName],
    [last?.codeName, first?.codeName],
  ])
  expect(first?.codeName).not.toBe(last?.codeName)
  expect(store.sections.all.map(({codeName}) => codeName)).toEqual(before.map(name => swapped.get(name) ?? name))
})

test('a picked colour is found by its pinyin, and stands behind what was there; one that is added on the way is chosen, last', async () => {
  const chosen = vi.fn<(colors: ColorSize[]) => void>()
  const {data} = await save('绿色')
  await container.resolve(DictApi).disableDict({id: data.val})
  const selectedIds = `${data.codeValue},999`
  openScreens({ChooseColorScreen}).push('ChooseColorScreen', {selectedIds, completionHandler: chosen})
  // What the style has stays in its place, though it was disabled since.
  await screen.findByRole('button', {name: '删除绿色'})
  screen.getByText('停用')
  const search = screen.getByPlaceholderText('输入颜色名称搜索')
  fireEvent.change(search, {target: {value: 'HONG'}})
  expect(tilesOf('所有颜色').filter(Boolean)).toEqual(['红色'])
  await press('红色')

  await press('新增')
  fireEvent.change(await screen.findByLabelText('颜色名称'), {target: {value: '杏色'}})
  app.answers['qz-fact-erp-dict-list'] = refusal
  await press('保存')
  await screen.findByRole('button', {name: '重试'})
  delete app.answers['qz-fact-erp-dict-list']
  await press('重试')
  await screen.findByRole('button', {name: '删除杏色'})
  await press('确认选择')
  expect(chosen.mock.calls[0]?.[0].map(({codeName}) => codeName)).toEqual(['绿色', '红色', '杏色'])
})
