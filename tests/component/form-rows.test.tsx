// @vitest-environment happy-dom
import {fireEvent, screen, waitFor, within} from '@testing-library/react'
import {Text} from 'react-native'
import {beforeEach, expect, test, vi} from 'vitest'
import {TextButton} from '@/component/basics/text-button'
import {chooseRow, type FormItemFields, imageRow, inputRow, panelRow} from '@/component/forms/form-store'
import {EditStore, editScreen, type SaveRequest} from '@/component/screens/edit-screen'
import type {ScreenNavigation} from '@/component/screens/screen'
import {container} from '@/core/inject'
import {store} from '@/core/store'
import {AddClientScreen, ClientListScreen} from '@/partner/client'
import {openPhone, openScreens, type Phone, press} from '../shell/openScreens'

/**
 * Opens a full edit screen whose rows each test sets for itself, and checks how it begins, how
 * rows choose and add records, and what it sends. OrderStore answers from memory and hands the
 * content of a save to sent, where saved picks it up. The screen comes from editScreen and stands
 * beside the real client screens, so a choice really leaves the form and returns to it. The last
 * test turns to the books behind the phone and needs no screen.
 */
const sent = vi.fn()
/**
 * OrderStore reads this whenever it builds its rows, so a test has to set it before it opens the
 * screen.
 */
let rows: (record?: any) => FormItemFields[]

@store
class OrderStore extends EditStore<string> {
  protected hasDefaults = true
  protected rows(record?: object) {
    return rows(record)
  }
  /**
   * The id 0 stands for a new record and gives proposals without id or ver; another id gives a
   * stored record, such as 第5号 for 5.
   */
  protected async read(id: string) {
    return {code: 0, data: id === '0' ? {remark: '默认'} : {id, ver: 3, remark: `第${id}号`}}
  }
  protected async write({jsonParam}: SaveRequest) {
    sent(jsonParam)
    return {code: 0, data: {val: 1}}
  }
}

const Order = editScreen(OrderStore, {
  title: '订单',
  // A plan gives the start of a new record, so 计划7 takes the place of 默认. Other params are passed
  // on as they are, an id among them.
  record: ({params}) => (params.planId ? {start: {remark: `计划${params.planId}`}} : params),
  above: () => <Text>抬头</Text>,
  right: ({close}) => <TextButton title="作废" onPress={() => close()} />,
})

let app: Phone
let navigation: ScreenNavigation
beforeEach(async () => {
  app = await openPhone()
  // The mock lives as long as the file; without this, saved could take up the content of an
  // earlier test.
  sent.mockClear()
  navigation = openScreens({Order, ClientListScreen, AddClientScreen})
})
const open = (params?: object) => navigation.push('Order' as never, params)
const saved = async () => {
  await press('保存')
  await waitFor(() => expect(sent).toHaveBeenCalled())
  // sure is taken out, so the tests compare just the content of the record.
  const {sure: _, ...content} = sent.mock.lastCall?.[0] ?? {}
  return content
}

// The three cases are a proposal read with id 0, a start built from the params, and an old record.
// The last sends back id and ver although no row shows them.
test.each<[string, object | undefined, object]>([
  ['what the server proposes', undefined, {remark: '默认'}],
  ['what the caller gives it', {planId: 7}, {remark: '计划7'}],
  ['nothing, when it is an old one', {id: 5}, {id: 5, ver: 3, remark: '第5号'}],
])('a record begins with %s', async (_, params, expected) => {
  rows = record => [inputRow('remark', '备注', record?.remark)]
  open(params)
  await screen.findByText('抬头')
  expect(await saved()).toEqual(expected)
})

test('an action of the header closes the form, whatever is typed in it', async () => {
  rows = record => [inputRow('remark', '备注', record?.remark)]
  open()
  fireEvent.change(await screen.findByLabelText('备注'), {target: {value: '改过'}})
  await press('作废')
  await waitFor(() => expect(screen.queryByLabelText('备注')).toBeNull())
  // close of the header asks nothing, even though 改过 was typed and not saved.
  expect(screen.queryByRole('alertdialog')).toBeNull()
})

test('a row keeps the record that was chosen on another screen', async () => {
  app.books.save('client', {mainBean: {name: '云裳服饰', phone: '138', level: 2}})
  // named decides what the row shows of the chosen record: here the phone 138 instead of the name.
  // The id alone is sent.
  rows = () => [
    chooseRow(
      'clientId',
      '客户',
      {},
      {chooseOn: {screen: 'ClientListScreen'}, named: ({id, phone}) => ({id, name: phone})},
    ),
  ]
  open()
  fireEvent.click(await screen.findByText('客户'))
  fireEvent.click(await screen.findByText('云裳服饰'))
  await screen.findByText('138')
  expect(await saved()).toEqual({clientId: expect.any(Number)})
})

test('what a chooser lacks is added on the way; left without it, the choice goes on', async () => {
  rows = () => [chooseRow('clientId', '客户', {}, {dataKey: 'client', add: {screen: 'AddClientScreen'}})]
  open()
  fireEvent.click(await screen.findByText('客户'))
  // Looked up anew each time, because the list goes away while the adding screen is in front.
  const chooser = async () => within(await screen.findByRole('list', {name: '选择客户'}))
  await chooser()
  await press('新增')
  await screen.findByLabelText('客户名称')
  await press('返回')
  // Nothing was added, so the chooser must be back, ready for a second 新增.
  await chooser()
  await press('新增')
  fireEvent.change(await screen.findByLabelText('客户名称'), {target: {value: '童趣小屋'}})
  await press('保存')
  await screen.findByText('童趣小屋')
  // This phone began without clients, so the one found is the one just added, and the row must
  // have taken it without another choice.
  const [client] = app.books.where('client', {})
  expect(await saved()).toEqual({clientId: client?.id})
})

test('pictures are sent by their ids; a panel and what is drawn in a value’s place are no input', async () => {
  rows = () => [
    imageRow('imgIds', '图片', {imgIds: 'a,b'}, {maxNumberOFImage: 2}),
    panelRow('sizes', () => <Text>尺码表</Text>),
    {key: 'logo', title: '标志', value: <Text>图</Text>},
  ]
  // The store is used without a screen here, so its rows can be read and changed directly.
  const order = container.resolve(OrderStore)
  await order.open()
  expect(order.hasChanged).toBe(false)
  expect(order.params).toEqual({imgIds: 'a,b'})
  order.updateItemPropsForKey('logo', {value: <Text>别的图</Text>})
  // A drawn element as value is no input: exchanging it neither marks a change nor adds logo to
  // the params.
  expect(order.hasChanged).toBe(false)
  // Dropping the first picture leaves b, so the ids are sent in the order of the pictures.
  order.updateItemPropsForKey('imgIds', {value: order.itemPropsForKey<object[]>('imgIds', 'value')?.slice(1)})
  expect(order.hasChanged).toBe(true)
  expect(order.params).toEqual({imgIds: 'b'})

  open()
  await screen.findByText('尺码表')
  // Two are all that it takes.
  screen.getByRole('button', {name: '删除图片2'})
  expect(screen.queryByRole('button', {name: '添加图片'})).toBeNull()
})

test('the server refuses what is no picture of the factory', () => {
  // Gives back a function, so that expect can run the save and catch its error.
  const fabric = (imgIds: string) => () =>
    app.books.save('fabric', {mainBean: {code: 'F1', name: '棉布', typeId: 1, imgIds}})
  // This text is what JavaScript makes of a plain object that is joined as if it were an id.
  expect(fabric('[object Object]')).toThrow('图片不存在')
  // The files below have to belong to the factory of this phone, so its id is looked up first.
  const {id: factoryId} = app.house.db.get({text: 'select id from factory', values: []}) ?? {}
  for (const id of ['a', 'b'])
    app.house.db.run({
      text: 'insert into file values(?, ?, ?, ?, ?)',
      values: [id, factoryId, 'x.png', 'image/png', ''],
    })
  // The same kind of save passes once both ids exist as files of the factory.
  expect(fabric('a,b')).not.toThrow()
})
