// @vitest-environment happy-dom
import {fireEvent, screen, waitFor} from '@testing-library/react'
import {beforeEach, expect, test, vi} from 'vitest'
import {StaffApi} from '@/core/api'
import {container} from '@/core/inject'
import {DepartmentDetailScreen, DepartmentManageScreen} from '@/partner/department'
import {StaffDetailScreen, StaffListScreen} from '@/partner/staff'
import {type Staff, StaffDetailStore} from '@/partner/staff/staffStores'
import {WorkerDetailScreen, WorkerListScreen} from '@/partner/worker'
import {WorkerDetailStore} from '@/partner/worker/workerStores'
import {loseAnswer} from '../badNetwork'
import {openPhone, openScreens, type Phone, press} from '../shell/openScreens'

let app: Phone
const api = () => container.resolve(StaffApi)

beforeEach(async () => {
  app = await openPhone()
})

type Form = StaffDetailStore | WorkerDetailStore
/**
 * Fills the shown value and the one to be sent with the same text, as if the user had typed it.
 * For a chooser such as processIds that means the bare id stands in both.
 */
const enter = (form: Form, fields: {[K in keyof Staff]?: string}) => {
  for (const [key, value] of Object.entries(fields))
    form.updateItemPropsForKey(key as keyof Staff, {value, paramValue: value})
}

test('a staff member needs all of his form, in its order; his number is saved without spaces', async () => {
  const {books} = app
  // An empty condition matches every department, so this is the first one there, and the new
  // department is placed below it.
  const [top] = books.where('department', {})
  const dep = books.save('department', {mainBean: {name: '生产部', parentId: top?.id}}).id
  const roles = ['裁床', '质检'].map(name => books.save('role', {mainBean: {name}}).id)
  const form = container.resolve(StaffDetailStore)
  await form.open()
  // Each message is what the form says before the fields beside it are entered. The first save
  // meets an empty form and asks for the name; once the name is in, the second asks for the number
  // of the staff member, and so on. The phone takes two steps: 138 0013 800 has ten digits and is
  // refused, 138 0013 8000 has eleven and passes.
  const steps: [message: string, fields: Record<string, string>][] = [
    ['请输入姓名', {name: '王芳'}],
    ['请输入工号', {code: 'A07'}],
    ['请输入手机号', {phone: '138 0013 800'}],
    ['请输入有效的手机号', {phone: '138 0013 8000'}],
    ['请选择岗位', {roleIds: roles.join()}],
    ['请选择部门', {depId: String(dep)}],
  ]
  for (const [message, fields] of steps) {
    // The anchors demand the whole message, so one that merely contains the expected words fails.
    await expect(form.save()).rejects.toThrow(new RegExp(`^${message}$`))
    enter(form, fields)
  }
  const {data} = await form.save()
  const saved = await api().fetchStaffDetail({id: data.val, wrapper: 'true'})
  // The staffType was never entered; the form sets it. The captions must follow the order of the
  // ids, 裁床 before 质检.
  expect(saved.data).toMatchObject({
    phone: '13800138000',
    staffType: 1,
    roleIds: roles.join(),
    qzCaption: {depId: '生产部', roleIds: '裁床,质检'},
  })
})

test('one of the staff is chosen to sign in: only who is there and does not yet', async () => {
  const {books} = app
  const save = (name: string) => books.save('staff', {mainBean: {name, code: name, staffType: 1}}).id
  save('李明')
  // 赵刚 is disabled and 李明 stays enabled, so the two differ in the flag alone.
  books.setFlag('staff', save('赵刚'), 0)
  const chosen = vi.fn()
  openScreens({StaffListScreen, StaffDetailScreen}).push('StaffListScreen', {type: 'select', completeHandler: chosen})
  fireEvent.click(await screen.findByText('李明'))
  await waitFor(() => expect(chosen).toHaveBeenCalledWith(expect.objectContaining({name: '李明'})))
  await waitFor(() => expect(screen.queryByText('员工设置')).toBeNull())
  // The choice is narrowed by the request itself: flagGte 1 leaves out the disabled, authFlag 0
  // those who sign in already.
  expect(app.sent.findLast(({apiKey}) => apiKey.endsWith('staff-list'))).toMatchObject({flagGte: 1, authFlag: 0})
})

test('disabled staff are hidden by the switch above the list, and shown again by it', async () => {
  const {books} = app
  books.setFlag('staff', books.save('staff', {mainBean: {name: '赵刚', code: 'Z1', staffType: 1}}).id, 0)
  openScreens({StaffListScreen}).push('StaffListScreen')
  const turn = () => fireEvent.click(screen.getByRole('switch', {name: '显示停用员工'}))
  // The list starts with disabled staff shown, so the first turn of the switch hides them.
  await screen.findByText('赵刚')
  turn()
  await waitFor(() => expect(screen.queryByText('赵刚')).toBeNull())
  turn()
  await screen.findByText('赵刚')
})

test("a worker's bank card keeps its zeros, and can be emptied", async () => {
  const {books} = app
  const process = books.save('process', {mainBean: {name: '车缝'}}).id
  const form = container.resolve(WorkerDetailStore)
  await form.open()
  // As a number the card would come back as 62170012. The phone of a worker is free text, unlike
  // that of a staff member, where 微信 138 would be refused.
  enter(form, {name: '陈秀', phone: '微信 138', processIds: String(process), bankCard: '0062170012'})
  const {data} = await form.save()
  const reopened = container.resolve(WorkerDetailStore)
  // Opening by the id that was just saved reads the record back, so the checks below see what was
  // stored and not what was typed.
  await reopened.open({id: data.val})
  expect(reopened.itemPropsForKey('bankCard', 'value')).toBe('0062170012')
  // The id was entered, but after loading the name of the process is shown.
  expect(reopened.itemPropsForKey('processIds', 'value')).toBe('车缝')
  enter(reopened, {bankCard: ''})
  await reopened.save()
  expect((await api().fetchStaffDetail({id: data.val})).data.bankCard).toBeFalsy()
})

test('who enters a worker’s number once more is told whose it is', async () => {
  const {id} = app.books.save('staff', {mainBean: {name: '李梅', staffType: 2, phone: '138 0013 8001'}})
  const form = container.resolve(WorkerDetailStore)
  await form.open()
  enter(form, {name: '李小梅', phone: '13800138001'})
  // The record was entered with spaces and the form without, yet both count as the same number.
  expect(await form.namesake()).toBe('李梅也是这个手机号，仍然保存吗？')
  enter(form, {phone: '13800138002'})
  expect(await form.namesake()).toBe('')
  // Opened on the record of 李梅 herself, the form finds her number and must not warn her of
  // herself.
  await form.open({id})
  expect(await form.namesake()).toBe('')
})

test('a worker whose saving was not answered is nobody’s double; what he lacks is said before anything is asked', async () => {
  const process = app.books.save('process', {mainBean: {name: '锁边'}}).id
  app.books.save('staff', {mainBean: {name: '李梅', staffType: 2, phone: '13800138001'}})
  openScreens({WorkerDetailScreen}).push('WorkerDetailScreen')
  const type = async (label: string, value: string) =>
    fireEvent.change(await screen.findByLabelText(label), {target: {value}})
  await type('姓名', '周平')
  await type('手机号', '13800138001')
  await press('保存')
  // Both faults are present here: the number belongs to 李梅 and no process is chosen. The missing
  // process has to be named first, or the user would confirm the double and then be turned away
  // all the same.
  await screen.findByText('可加工工序必填')
  await press('确定')

  const form = container.resolve(WorkerDetailStore)
  await form.open()
  enter(form, {name: '周平', phone: '13900000001', processIds: String(process)})
  // The server has the worker by now, but the form was never told his id. It must still know him
  // as its own: namesake stays empty, and the next save renames him. A second record would make
  // the list below two long.
  await loseAnswer(() => form.save())
  enter(form, {name: '周萍'})
  expect(await form.namesake()).toBe('')
  await form.save()
  expect(app.books.where('staff', {phone: '13900000001'})).toMatchObject([{name: '周萍'}])
})

test('a new worker is entered, and the form is ready for the next', async () => {
  const {books} = app
  const process = {id: books.save('process', {mainBean: {name: '锁边'}}).id, name: '锁边'}
  // Takes the place of the real chooser of processes. It goes back first and then hands over its
  // choice in the shape the form expects, with the processes under data.
  const Chooser = ({route, navigation}: any) => {
    const choose = () => {
      navigation.goBack()
      route.params.completionHandler({id: '', name: '', data: [process]})
    }
    return (
      <button type="button" onClick={choose}>
        就选锁边
      </button>
    )
  }
  openScreens({WorkerListScreen, WorkerDetailScreen, ChooseProcessScreen: Chooser}).push('WorkerListScreen')
  await press('新增')
  fireEvent.change(await screen.findByLabelText('姓名'), {target: {value: '周平'}})
  fireEvent.change(screen.getByLabelText('手机号'), {target: {value: '13900000001'}})
  await press(/可加工工序/)
  await press('就选锁边')
  await press('保存')
  // The emptied name is the sign that the save is through and the form is ready again; the record
  // is looked up only after it.
  await waitFor(() => expect((screen.getByLabelText('姓名') as HTMLInputElement).value).toBe(''))
  // Nobody entered staffType 2; it marks the record as a worker, where the staff form saves 1.
  expect(books.where('staff', {name: '周平'})).toMatchObject([{staffType: 2, processIds: String(process.id)}])
})

test('the top department can be renamed, though it has none above it', async () => {
  const screens = openScreens({DepartmentManageScreen, DepartmentDetailScreen})
  screens.push('DepartmentManageScreen')
  await press('总经办')
  fireEvent.change(await screen.findByLabelText('部门名称'), {target: {value: '厂部'}})
  await press('保存')
  await screen.findByText('厂部')
  // One department in all, still without a parent: the renaming neither added a record nor
  // demanded a parent.
  expect(app.books.where('department', {})).toMatchObject([{name: '厂部', parentId: null}])

  await press('新增部门')
  fireEvent.change(await screen.findByLabelText('部门名称'), {target: {value: '裁床'}})
  await press('保存')
  // The exception is for the top department alone; a new one has to name what it belongs to.
  await screen.findByText('请选择上级部门')
})
