// @vitest-environment happy-dom
import {configure, fireEvent, screen, waitFor} from '@testing-library/react'
import {beforeEach, expect, test, vi} from 'vitest'
import {CommonFormEditScreen, CommonFormScreen} from '@/basedata/code-table'
import {CommonFormStore} from '@/basedata/code-table/commonFormStore'
import {type BaseDataSelectType, CommonChooseStore} from '@/component/choosers/common-choose-view'
import {DictApi, DwxxApi, ProductApi} from '@/core/api'
import {BizParam, BizParamsStore} from '@/core/bizParamsStore'
import {container, useGlobalData} from '@/core/inject'
import {PermissionSvc} from '@/core/permissionSvc'
import {type CodeTableKey, codeTables} from '@/entries/codeTables'
import {openPhone, openScreens, type Phone, press} from '../shell/openScreens'

// A form closes when its message has had its second.
configure({asyncUtilTimeout: 3000})

let app: Phone
let open: (params: object, name?: 'CommonFormScreen' | 'CommonFormEditScreen') => void

beforeEach(async () => {
  app = await openPhone()
  const navigation = openScreens({CommonFormScreen, CommonFormEditScreen})
  open = (params, name = 'CommonFormScreen') => navigation.push(name, params)
})

const heading = () => screen.getAllByRole('heading').at(-1)?.textContent
const typeName = async (name: string) => fireEvent.change(await screen.findByLabelText('名称'), {target: {value: name}})
const saved = () => app.sent.filter(({apiKey}) => apiKey === 'qz-fact-erp-dict-save').map(({jsonParam}) => jsonParam)

/** What forms and filters offer. */
async function offered(type: BaseDataSelectType) {
  const chooser = container.resolve(CommonChooseStore)
  chooser.setup(type)
  await chooser.fetchData()
  return chooser.source.map(({name}) => name)
}

test('a new unit is offered wherever units are chosen, until it is disabled', async () => {
  open({type: 'unit'})
  await press('新增成衣单位')
  await typeName('打')
  await press('保存')
  await screen.findByText('打')
  expect(await offered('unit')).toEqual(['件', '套', '条', '打'])

  const store = container.resolve(CommonFormStore)
  store.setKey('unit')
  store.setSearchText('打')
  await store.fetchData()
  const [dozen] = store.source
  if (!dozen) throw new Error('not found')
  await store.toggleStatus(dozen)
  expect(store.source).toMatchObject([{codeName: '打', flag: 0}])
  expect(await offered('unit')).toEqual(['件', '套', '条'])
})

test('a unit in which something is counted gets another name after a question that says what', async () => {
  const {data} = await container.resolve(DictApi).fetchDictList({typeId: '633'})
  const [piece] = data.rows
  const dict = {spec1Ids: '', spec2Ids: ''}
  for (const [typeId, field] of [
    ['601', 'spec1Ids'],
    ['605', 'spec2Ids'],
  ] as const)
    dict[field] = String((await container.resolve(DictApi).updateDict({jsonParam: {typeId, codeName: '均'}})).data.val)
  const product = {name: '衬衫', code: 'A1', numUnitId: piece?.id, ...dict}
  await container.resolve(ProductApi).updateProduct({jsonParam: {product}})
  open({type: 'unit'})
  await press('件')
  await typeName('套装')
  await press('保存')
  await screen.findByText(/“A1”按“件”计数。改名不换算数量/)
  expect(saved().filter(({codeName}) => codeName === '套装')).toEqual([])
  await press('确定')
  await waitFor(() => expect(saved().filter(({codeName}) => codeName === '套装')).toHaveLength(1))
})

test('a chooser that lacks an entry hears of the new one by its code and name, or of nothing', async () => {
  const quickAddHandler = vi.fn()
  const standard = {typeId: 752, name: '执行标准', quickAddHandler}
  open(standard, 'CommonFormEditScreen')
  await waitFor(() => expect(heading()).toBe('执行标准详情'))
  await press('返回')
  await waitFor(() => expect(quickAddHandler.mock.calls).toEqual([[]]))

  open(standard, 'CommonFormEditScreen')
  await typeName('FZ/T 73020')
  await press('保存')
  await waitFor(() => expect(quickAddHandler).toHaveBeenCalledTimes(2))
  const {data} = await container.resolve(DictApi).fetchDictList({typeId: '752'})
  const [{codeValue}] = data.rows
  expect(quickAddHandler.mock.lastCall).toEqual([expect.objectContaining({codeValue, name: 'FZ/T 73020'})])
})

test('a special process needs its factory, but its name first', async () => {
  await container.resolve(DwxxApi).updateProcessingVuzavad({jsonParam: {name: '鸿运印花厂'}})
  open({type: 'specialprocess'})
  await press('新增特殊工艺')
  await screen.findByLabelText('名称')
  await press('保存')
  await screen.findByText('名称必填')
  await press('确定')
  await typeName('胶浆印花')
  await press('保存')
  await screen.findByText('加工厂必填')
  await press('确定')
  expect(saved()).toEqual([])
  await press(/加工厂/)
  await screen.findByText('选择加工厂')
  await press('鸿运印花厂')
  await press('保存')
  fireEvent.click(await screen.findByText('胶浆印花'))
  await screen.findByText('鸿运印花厂')
})

test('every table has its entries, its title and its rights', async () => {
  useGlobalData(BizParamsStore).updateParam(BizParam.mainMaterialName, '毛纱')
  const rights = useGlobalData(PermissionSvc)
  const titles = []
  for (const key of Object.keys(codeTables) as CodeTableKey[]) {
    const table = codeTables[key]
    const store = container.resolve(CommonFormStore)
    store.setKey(key)
    await container.resolve(DictApi).updateDict({jsonParam: {typeId: table.typeId, codeName: `${key}1`}})
    store.setSearchText(`${key}1`)
    await store.fetchData()
    expect(store.source.map(({codeName}) => codeName)).toEqual([`${key}1`])
    titles.push(store.typeInfo?.name)
    const all = rights.permissionIds
    rights.permissionIds = all.filter(id => !id.startsWith(`${table.rights.id}-`))
    expect([store.canAdd, store.canDisable, store.typeInfo?.canUpdate], key).toEqual([false, false, false])
    rights.permissionIds = all
    expect([store.canAdd, store.canDisable, store.typeInfo?.canUpdate], key).toEqual([true, true, true])
  }
  expect(titles.filter(title => title?.startsWith('毛纱'))).toEqual(['毛纱类别', '毛纱单位', '毛纱成分'])
})

test('an entry that may not be changed is shown without 保存; only accessory colours have a parent', async () => {
  const entry = {id: 1, codeName: '古铜', name: '辅料颜色', typeId: '13014'}
  open({...entry, canUpdate: false}, 'CommonFormEditScreen')
  await screen.findByDisplayValue('古铜')
  expect(screen.queryByRole('button', {name: '保存'})).toBeNull()
  for (const typeId of ['13014', 13009]) {
    open({typeId, name: '辅料'}, 'CommonFormEditScreen')
    await waitFor(() => expect(heading()).toBe('辅料详情'))
    fireEvent.change(screen.getAllByLabelText('名称').at(-1) as HTMLElement, {target: {value: '12mm'}})
    await press('保存')
    await waitFor(() => expect(heading()).toBe('辅料颜色详情'))
  }
  expect(saved().map(({typeId, parentCode}) => [typeId, parentCode])).toEqual([
    ['13014', '1'],
    ['13009', undefined],
  ])
})
