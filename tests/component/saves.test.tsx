// @vitest-environment happy-dom
import {fireEvent, screen, waitFor, within} from '@testing-library/react'
import {beforeEach, expect, test, vi} from 'vitest'
import {ProcessFlowScreen} from '@/basedata/process-flow'
import {inputRow, newsOfLines, toldNews} from '@/component/forms/form-store'
import {BillStore} from '@/component/screens/bill-screen'
import type {SaveRequest} from '@/component/screens/edit-screen'
import type {ScreenNavigation} from '@/component/screens/screen'
import {ClientApi} from '@/core/api'
import {container} from '@/core/inject'
import {merged} from '@/core/merged'
import {permissionMap} from '@/core/permissionMap'
import {PermissionSvc} from '@/core/permissionSvc'
import {store} from '@/core/store'
import {AddClientScreen, ClientListScreen} from '@/partner/client'
import {DepartmentDetailScreen, DepartmentManageScreen} from '@/partner/department'
import {withBadNetwork} from '../badNetwork'
import {openPhone, openScreens, type Phone, press} from '../shell/openScreens'

let app: Phone
let navigation: ScreenNavigation
// Each test starts with a phone of its own. What a test does through app.books goes past the form
// and so plays the part of the other person, or shows what has really been saved.
beforeEach(async () => {
  app = await openPhone()
  navigation = openScreens({
    ProcessFlowScreen,
    ClientListScreen,
    AddClientScreen,
    DepartmentManageScreen,
    DepartmentDetailScreen,
  })
})

const type = (row: string, value: string) => fireEvent.change(screen.getByLabelText(row), {target: {value}})
const dialog = () => screen.findByRole('alertdialog')
/**
 * The button is looked up within the dialog because the page behind may have one of the same name,
 * as 返回 does further down.
 */
const answerDialog = async (name: string) => fireEvent.click(await within(await dialog()).findByRole('button', {name}))
const clients = () => app.books.where('client', {}).map(({name, phone, remark}) => [name, phone, remark])

test('two people change one client: nothing of either is lost, and the second is told', async () => {
  const {id} = app.books.save('client', {mainBean: {name: '云裳服饰', phone: '1', remark: '月结'}})
  navigation.push('AddClientScreen', {id})
  await screen.findByDisplayValue('月结')
  // The other person saves after the form has read the client and before the user saves. The phone
  // is changed by them alone, the address by the user alone, and the remark by both, which is why
  // just the remark is told with 您改为.
  app.books.save('client', {mainBean: {id, name: '云裳服饰', phone: '2', remark: '现结'}})
  type('备注', '季结')
  type('地址', '杭州')
  await press('保存')
  const message = (await dialog()).textContent
  expect(message).toContain('手机号：1 → 2')
  expect(message).toContain('备注：月结 → 现结（您改为：季结）')
  await answerDialog('确定')
  // The first save has written nothing: it stopped at the news, and the books still hold what the
  // other person saved.
  expect(clients()).toEqual([['云裳服饰', '2', '现结']])
  await waitFor(() => expect(screen.queryByRole('alertdialog')).toBeNull())
  // Once the news was read, the second save goes through. The user's remark wins over theirs,
  // while their phone number 2, which the user didn't touch, stays.
  await press('保存')
  await waitFor(() => expect(clients()).toEqual([['云裳服饰', '2', '季结']]))
  expect(app.books.find('client', id).addressDetail).toBe('杭州')
})

test('what is emptied in a form is empty from then on', async () => {
  const {id} = app.books.save('client', {mainBean: {name: '云裳服饰', phone: '1', level: 2, remark: '月结'}})
  navigation.push('AddClientScreen', {id})
  await screen.findByDisplayValue('月结')
  type('备注', '')
  await press('保存')
  // The emptied remark has to be sent as empty and not left out, or 月结 would survive. The level,
  // which was not touched, must keep its 2.
  await waitFor(() => expect(clients()).toEqual([['云裳服饰', '1', null]]))
  expect(app.books.find('client', id).level).toBe(2)
})

test('two people change one flow of processes: the new name and the new process are both kept', async () => {
  const [cut, sew, pack] = ['裁剪', '车缝', '包装'].map(name => app.books.save('process', {mainBean: {name}}).id)
  const details = [cut, sew].map((processId, showOrder) => ({processId, showOrder}))
  const {id} = app.books.save('processFlow', {mainBean: {name: '衬衫'}, details})
  navigation.push('ProcessFlowScreen', {id})
  await screen.findByRole('button', {name: '移动裁剪'})
  // The other person adds 包装 and leaves the name alone, while the user changes the name and takes
  // 裁剪 out. None of these changes excludes another, so all three must be found in the end.
  app.books.save('processFlow', {mainBean: {id, name: '衬衫'}, details: [...details, {processId: pack, showOrder: 2}]})
  type('路径名称', '长袖衬衫')
  await press('删除裁剪')
  await press('保存')
  expect((await dialog()).textContent).toContain('明细：裁剪、车缝 → 裁剪、车缝、包装（您改为：车缝）')
  await answerDialog('确定')
  // The handle of 包装 appears once the form has taken over their line. Saving before that would not
  // prove that the lines on the screen are the merged ones.
  await screen.findByRole('button', {name: '移动包装'})
  await waitFor(() => expect(screen.queryByRole('alertdialog')).toBeNull())
  await press('保存')
  await waitFor(() => expect(app.books.find('processFlow', id).name).toBe('长袖衬衫'))
  // 裁剪 is gone because the user removed it and the others had left it as it was; 车缝 and 包装 remain
  // in this order.
  expect(app.books.lines('processFlow', 'details', id).map(({processId}) => processId)).toEqual([sew, pack])
})

test('a change that the form doesn’t show stands in nobody’s way', async () => {
  const parentId = app.books.where('department', {})[0]?.id
  const {id} = app.books.save('department', {mainBean: {name: '裁床', parentId}})
  navigation.push('DepartmentManageScreen')
  fireEvent.click(await screen.findByText('裁床'))
  // The flag is set to 0 and then to 1 just after the row was tapped, so the record is written by
  // others while the form is opening. The save must still go through without a dialog and must not
  // put an older flag back.
  for (const flag of [0, 1]) app.books.setFlag('department', id, flag)
  await screen.findByDisplayValue('裁床')
  type('部门名称', '裁床车间')
  await press('保存')
  await screen.findByText('裁床车间')
  expect(app.books.find('department', id)).toMatchObject({name: '裁床车间', parentId, flag: 1})
})

test.each(['answers', 'requests'] as const)(
  'a name that is corrected after the %s were lost is that of one client',
  async loses => {
    navigation.push('ClientListScreen')
    await press('新增客户')
    await screen.findByLabelText('客户名称')
    type('客户名称', '云上服饰')
    type('手机号', '1')
    await withBadNetwork(loses, async () => {
      await press('保存')
      await answerDialog('确定')
    })
    // If the answer was lost, 云上服饰 is already in the books and this save has to rename it. If the
    // request was lost, nothing is there and this save has to add it. The form can't tell the two
    // apart, yet one client must result either way.
    type('客户名称', '云裳服饰')
    await press('保存')
    await screen.findByText('云裳服饰')
    expect(clients()).toEqual([['云裳服饰', '1', null]])
  },
)

test('a form that is given up after its answer was lost leaves a list that shows the record', async () => {
  navigation.push('ClientListScreen')
  await press('新增客户')
  await screen.findByLabelText('客户名称')
  type('客户名称', '云裳服饰')
  await withBadNetwork('answers', async () => {
    await press('保存')
    await answerDialog('确定')
  })
  await press('返回')
  // Who took it for lost would enter it again.
  expect((await dialog()).textContent).toContain('可能已经保存')
  // The list was opened before the record existed, so it has to be read again on the way back,
  // although the form never heard that its save went through.
  await answerDialog('返回')
  await screen.findByText('云裳服饰')
})

test('who may add but not change hears that his record had been saved, and loses no word of it', async () => {
  const rights = container.resolve(PermissionSvc)
  const {add, update} = permissionMap.workbench.provider.client
  // The right to change is taken away before the form opens, and the next line makes sure that the
  // right to add is still there. Otherwise the test could pass for the wrong reason.
  rights.permissionIds = rights.permissionIds.filter(id => id !== update.id)
  expect(rights.hasPermission(add.id)).toBe(true)
  navigation.push('AddClientScreen')
  await screen.findByLabelText('客户名称')
  type('客户名称', '云裳服饰')
  await withBadNetwork('answers', async () => {
    await press('保存')
    await answerDialog('确定')
  })
  type('客户名称', '云裳')
  // The first save did reach the books, so saving 云裳 would now be a change, which this user may
  // not make. He has to be told, and the books keep 云裳服饰.
  await press('保存')
  expect((await dialog()).textContent).toContain('之后的修改没有保存')
  expect(clients()).toEqual([['云裳服饰', null, null]])
})

test('two people’s changes to one list of lines', () => {
  const before = [
    {id: 1, num: 1, price: 5},
    {id: 2, num: 2},
    {id: 3, num: 3},
    {id: 4, num: 4},
  ]
  // They changed a price, removed 3 and 4 and added 5; I changed a number, removed 2, changed 4 and added a line.
  const theirs = [{id: 1, num: 1, price: 6}, before[1], {id: 5, num: 5}]
  const mine = [{id: 1, num: 10, price: 5}, before[2], {id: 4, num: 40}, {num: 6}]
  expect(merged<object>(before, theirs, mine)).toEqual([
    {id: 1, num: 10, price: 6},
    {num: 40},
    {num: 6},
    {id: 5, num: 5},
  ])
})

test('of thirty lines that others have changed the first few are named, before all those that the user has changed, too', () => {
  // The place serves as id, in the name and for the price, so place 29 reads 棉布 29# and their
  // price for it is 10 + 29 = 39.
  const linesAt = (priceOf: (place: number) => number) =>
    Array.from({length: 30}, (_, id) => ({of: {id}, name: `棉布 ${id}#`, says: {单价: priceOf(id)}}))
  const [before, theirs] = [linesAt(() => 5), linesAt(place => 10 + place)]
  // The first and the last line of the text are cut off, which leaves the changes that are named
  // and the count below them.
  const told = (mine: typeof before) =>
    toldNews('', newsOfLines(before, theirs, mine))
      ?.split('\n')
      .slice(1, -1)
  // Five changes are named: first the one that the user has made too, though it is the last of the
  // thirty, then the first four of the others.
  expect(told(linesAt(place => (place === 29 ? 6 : 5)))).toEqual([
    '棉布 29# 单价：5 → 39（您改为：6）',
    ...[0, 1, 2, 3].map(place => `棉布 ${place}# 单价：5 → ${10 + place}`),
    '等30处改动',
  ])
  // Eight of the changes are the user's as well, more than the five lines named above, so the
  // count says how many there are.
  expect(told(linesAt(place => (place < 8 ? 6 : 5)))?.at(-1)).toBe('等30处改动，其中8处您也改了')
  // The same change in all thirty lines is told as one, with the first three names and the number
  // of lines.
  const same = linesAt(() => 7)
  expect(newsOfLines(before, same, before)[0]?.told).toBe('棉布 0#、1#、2#等30条 单价：5 → 7')
})

/**
 * Tells lines apart by what they are when their ids can't be relied on: cloth 棉 and part 1 give "棉
 * 1".
 */
const materialOf = ({cloth, part}: any) => `${cloth} ${part}`
// Each row holds what was there before, theirs, mine and the expected result. A form's '5' equals
// the stored 5, so their 7 gets in. Lists keep my order and put their additions last. Where id 1
// now means 里布, my '3' has to follow 棉 to id 2, and a line that both added keeps my use and takes
// their id. '{急' can't be parsed as JSON, so it is compared as one text and mine wins.
test.each<[string, ...unknown[]]>([
  ['a number that a form holds as its text is unchanged', {a: 5, b: 6}, {a: 7, b: 6}, {a: '5', b: '8'}, {a: 7, b: '8'}],
  [
    'each value of a text that holds several',
    '{"1":180,"2":190}',
    '{"1":185,"2":190}',
    '{"1":180,"2":"195"}',
    '{"1":185,"2":"195"}',
  ],
  [
    'names that both have added, and one that was taken out',
    ['红', '蓝'],
    ['红', '蓝', '黑'],
    ['蓝', '白'],
    ['蓝', '白', '黑'],
  ],
  [
    'lines whose ids were given out anew are told apart by what they are',
    [{id: 1, cloth: '棉', part: 1, use: 2}],
    [
      {id: 1, cloth: '里布', part: 2, use: 1},
      {id: 2, cloth: '棉', part: 1, use: 2},
    ],
    [{id: 1, cloth: '棉', part: 1, use: '3'}],
    [
      {id: 2, cloth: '棉', part: 1, use: '3'},
      {id: 1, cloth: '里布', part: 2, use: 1},
    ],
  ],
  [
    'what both have added is there once',
    [],
    [{id: 1, cloth: '棉', part: 1, use: 2}],
    [{cloth: '棉', part: 1, use: 3}],
    [{id: 1, cloth: '棉', part: 1, use: 3}],
  ],
  ['a remark in brackets is a text', '{急', '{急}', '{不急', '{不急'],
])('two people’s changes: %s', (_what, before, theirs, mine, both) => {
  expect(merged(before, theirs, mine, [materialOf])).toEqual(both)
})

test('a bill that sends the time of the press is booked once; what can’t be changed any more is told', async () => {
  const sent: any[] = []
  @store
  class PaymentStore extends BillStore<'money'> {
    /**
     * With this set, a payment that got through isn't changed by a later save; the user is told
     * instead, as the second payment below shows.
     */
    protected isFinal = true
    protected noLines = ''
    protected rows() {
      return [inputRow('money', '金额', '100')]
    }
    /**
     * The time comes from the press, so a second press would send another one unless the first
     * request is kept and sent again.
     */
    protected header(billTime: string) {
      return {billTime, ...this.params}
    }
    /**
     * Each payment is stored as a client with the hashKey as its name and the money as its remark,
     * so the list of clients shows how many were booked and for how much.
     */
    protected write({jsonParam}: SaveRequest) {
      sent.push(jsonParam.mainBean)
      const {hashKey, money} = jsonParam.mainBean
      return container.resolve(ClientApi).updateClient({jsonParam: {name: hashKey, remark: money}, hashKey})
    }
  }
  const payment = container.resolve(PaymentStore)
  await payment.open()
  // A minute passes between two presses, so a bill time that was taken anew would show up in the
  // comparison of what was sent.
  const later = () => vi.setSystemTime(Date.now() + 60_000)
  const save = () => payment.save().catch(error => error.message)
  await withBadNetwork('answers', save)
  later()
  expect(await save()).toMatchObject({code: 0})
  // The repeated request is the same down to the time and the hashKey, and that lets the payment
  // be booked once.
  expect(sent[1]).toEqual(sent[0])

  await withBadNetwork('answers', save)
  later()
  // The 100 of the second payment is already booked when the user turns it into 90. The save must
  // say that the 90 was not saved and must not add a third client.
  payment.updateItemPropsForKey('money', {value: '90'})
  expect(await save()).toContain('之后的修改没有保存')
  expect(clients()).toHaveLength(2)
  // Four requests were sent so far, two for each payment, and they carry two keys.
  expect(new Set(sent.map(({hashKey}) => hashKey)).size).toBe(2)

  // What never reached the server isn't booked once it was corrected.
  await withBadNetwork('requests', save)
  payment.updateItemPropsForKey('money', {value: '80'})
  await withBadNetwork('requests', save)
  payment.updateItemPropsForKey('money', {value: '70'})
  expect(await save()).toMatchObject({code: 0})
  // The third payment was tried with 100, 80 and 70. The first two tries never arrived, so 70 is
  // what is booked, and it is booked once.
  expect(clients().map(([, , money]) => money)).toEqual(['100', '100', '70'])
})
