// @vitest-environment happy-dom
import {fireEvent, screen, waitFor} from '@testing-library/react'
import {beforeEach, expect, test, vi} from 'vitest'
import {PrimaryButton} from '@/component/basics/primary-button'
import {chooseFrom, type ScreenNavigation} from '@/component/screens/screen'
import {container} from '@/core/inject'
import {AddClientScreen, ClientListScreen} from '@/partner/client'
import {type Processor, pickProcessor} from '@/partner/processor'
import {ProviderOrVuzavadScreen} from '@/partner/trader'
import {ProviderOrVuzavadStore, TraderType} from '@/partner/trader/traderStore'
import {openPhone, openScreens, type Phone, press} from '../shell/openScreens'

let app: Phone
let books: Phone['books']

// Each test gets a phone of its own, and `books` is pointed at it again, so records saved in one
// test go to the phone that this test has just opened.
beforeEach(async () => {
  app = await openPhone()
  books = app.books
})

const tab = (name: string) => fireEvent.click(screen.getByRole('tab', {name}))

test('a statement chooses a trader of any kind; what is searched for stays from tab to tab', async () => {
  books.save('provider', {mainBean: {name: '云锦纺织', typeId: 1}})
  books.save('provider', {mainBean: {name: '恒丰辅料', typeId: 2}})
  books.save('processingFactory', {mainBean: {name: '云顺制衣'}})
  // `save` answers the new record, whose id is needed at once to set its flag to 0. The list below
  // must still show this factory, marked 已停用.
  books.setFlag('processingFactory', books.save('processingFactory', {mainBean: {name: '云散'}}).id, 0)
  books.save('client', {mainBean: {name: '云裳服饰'}})
  const handler = vi.fn()
  openScreens({ProviderOrVuzavadScreen}).push('ProviderOrVuzavadScreen', {selectedHandler: {handler}})
  await screen.findByText('恒丰辅料')
  const search = screen.getByRole('searchbox')
  fireEvent.change(search, {target: {value: '云'}})
  fireEvent.keyDown(search, {key: 'Enter'})
  // 恒丰辅料 has no 云 in its name, so its disappearance shows that the search has been applied.
  // Without this wait, the click below could hit the list as it was before.
  await waitFor(() => expect(screen.queryByText('恒丰辅料')).toBeNull())
  fireEvent.click(await screen.findByText('云锦纺织'))
  tab('加工厂')
  fireEvent.click(await screen.findByText('云顺制衣'))
  // Who is disabled since has had his bills, too.
  await screen.findByText('云散')
  await screen.findByText('已停用')
  tab('客户')
  fireEvent.click(await screen.findByText('云裳服饰'))
  // The same handler takes all three choices, so their order counts as well. Of each call only the
  // trader's name and the second argument are compared: 2 for the provider, 3 for the factory, 4
  // for the client.
  expect(handler.mock.calls.map(([{name}, type]) => [name, type])).toEqual([
    ['云锦纺织', 2],
    ['云顺制衣', 3],
    ['云裳服饰', 4],
  ])
})

test('a page that comes after its tab was left is no part of the next one', async () => {
  for (let i = 0; i < 25; i++) books.save('provider', {mainBean: {name: `供应商${i}`, typeId: 1}})
  books.save('client', {mainBean: {name: '云裳服饰'}})
  const store = container.resolve(ProviderOrVuzavadStore)
  await store.fetchData()
  // Deliberately not awaited: this request must still be open when the type changes in the next
  // line.
  const late = store.fetchData(false)
  store.setProviderListType(TraderType.client)
  // Both requests have to end before the rows are compared. If only the new one were awaited, the
  // late page could still add its providers after the check.
  await Promise.all([store.fetchData(), late])
  expect(store.source.map(({name, traderType}) => [name, traderType])).toEqual([['云裳服饰', 4]])
})

test('a process is given to a factory, to a worker, or to a factory that is added for it', async () => {
  // `processIds` holds ids as text, so the number is turned into a string once and used in that
  // form throughout.
  const processId = String(books.save('process', {mainBean: {name: '车缝'}}).id)
  books.save('processingFactory', {mainBean: {name: '顺兴制衣', processIds: processId}})
  books.save('processingFactory', {mainBean: {name: '鸿运印花'}})
  books.save('staff', {mainBean: {name: '陈秀英', staffType: 2, phone: '13900000001', processIds: processId}})
  openScreens({})
  const chosen: (Processor | undefined)[] = []
  // The promise settles only after a choice, which the test has yet to make. Awaiting it here
  // would block the test, so the answer is put into `chosen` whenever it comes.
  const open = () =>
    void pickProcessor({processId, processItem: {processName: '车缝'}}).then(processor => chosen.push(processor))
  const isAnswered = (count: number) => waitFor(() => expect(chosen).toHaveLength(count))

  open()
  await screen.findByText('顺兴制衣')
  expect(screen.queryByText('鸿运印花')).toBeNull()
  fireEvent.click(screen.getByText('顺兴制衣'))
  await isAnswered(1)
  open()
  await screen.findByText('顺兴制衣')
  tab('本厂工人')
  fireEvent.click(await screen.findByText('陈秀英'))
  expect(screen.queryByText('新增加工厂')).toBeNull()
  await isAnswered(2)
  open()
  await press('新增加工厂')
  fireEvent.change(await screen.findByLabelText('加工厂名称'), {target: {value: '虎门新厂'}})
  await press('保存')
  await isAnswered(3)
  const [added] = books.where('processingFactory', {name: '虎门新厂'})
  // Only a name was typed into the form, so the process id must have come along from the picker.
  expect(added?.processIds).toBe(processId)
  expect(chosen).toMatchObject([
    {name: '顺兴制衣', processorTypeId: 3},
    {name: '陈秀英', processorTypeId: 1},
    {name: '虎门新厂', processorTypeId: 3, id: String(added?.id)},
  ])
})

test('an order gets the client that is added while one chooses, and is in sight again', async () => {
  const chosen = vi.fn()
  const Order = ({navigation}: {navigation: ScreenNavigation}) => (
    <PrimaryButton title="选择客户" onPress={async () => chosen(await chooseFrom(navigation, 'ClientListScreen'))} />
  )
  // `Order` is a screen of this test alone, and the cast lets its name through where `push`
  // expects other names.
  openScreens({Order, ClientListScreen, AddClientScreen}).push('Order' as never)
  await press('选择客户')
  await press('新增客户')
  fireEvent.change(await screen.findByLabelText('客户名称'), {target: {value: '云裳服饰'}})
  await press('保存')
  await waitFor(() => expect(chosen).toHaveBeenCalled())
  const [saved] = books.where('client', {name: '云裳服饰'})
  expect(chosen.mock.calls).toEqual([[{id: saved?.id, name: '云裳服饰'}]])
  await waitFor(() => expect(screen.queryByRole('button', {name: '新增客户'})).toBeNull())
  // `getByRole` throws when nothing matches, so this line is a check in itself: the order is what
  // one sees after saving.
  screen.getByRole('button', {name: '选择客户'})
})
