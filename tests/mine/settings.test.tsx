// @vitest-environment happy-dom
import {fireEvent, screen, waitFor} from '@testing-library/react'
import {beforeEach, expect, test, vi} from 'vitest'
import {BizParamsStore} from '@/core/bizParamsStore'
import {CacheSvc} from '@/core/cacheSvc'
import {container, useGlobalData} from '@/core/inject'
import {UserStore} from '@/core/session/userStore'
import {CompanyInfoStore} from '@/mine/company'
import {AuthcodeManagerScreen, BindStaffScreen} from '@/mine/login-authorisation'
import {BindStaffStore} from '@/mine/login-authorisation/authcodeStores'
import {ParamSettingScreen} from '@/mine/parameters'
import {ParamSettingStore} from '@/mine/parameters/paramSettingStore'
import {HFNBindScreen} from '@/mine/shop-link'
import {HFNBindStore} from '@/mine/shop-link/hfnBindStore'
import {StaffListScreen} from '@/partner/staff'
import {withBadNetwork} from '../badNetwork'
import {openPhone, openScreens, type Phone, press, textOfPage} from '../shell/openScreens'

let app: Phone
// Every test gets a phone of its own, so staff, parameters and links saved in one test are not met
// in the next.
beforeEach(async () => {
  app = await openPhone()
})

/**
 * The text goes in under both value and paramValue, so a form gets it whichever of the two it
 * reads.
 */
const set = (form: {updateItemPropsForKey: (key: any, props: object) => void}, key: string, value: string) =>
  form.updateItemPropsForKey(key, {value, paramValue: value})

test('a number is authorised for one of the staff, and is taken back again', async () => {
  const {books} = app
  const id = books.save('staff', {mainBean: {name: '李明', code: 'A1', staffType: 1, phone: '13900000001'}}).id
  openScreens({AuthcodeManagerScreen, BindStaffScreen, StaffListScreen}).push('AuthcodeManagerScreen')
  await press('新增授权')
  fireEvent.click(await screen.findByText('选择员工'))
  fireEvent.click(await screen.findByText('李明'))
  await waitFor(() => expect(screen.getByDisplayValue('13900000001')).toBeTruthy())
  await press('保存')
  // Two rows can be taken back by now, and 李明's is the second, as the question after the click on
  // index 1 confirms by naming her.
  await waitFor(() => expect(screen.getAllByText('取消授权')).toHaveLength(2))
  expect(books.find('staff', id).authPhone).toBe('13900000001')

  fireEvent.click(screen.getAllByText('取消授权')[1] as HTMLElement)
  await screen.findByText('确认取消 李明 授权?')
  await press('确定')
  // Taking the number back leaves an empty string in the staff record, which itself stays.
  await waitFor(() => expect(books.find('staff', id).authPhone).toBe(''))
})

test('the owner changes the number with which he signs in, and stays signed in', async () => {
  const {books} = app
  const {user} = useGlobalData(UserStore)
  openScreens({AuthcodeManagerScreen, BindStaffScreen}).push('AuthcodeManagerScreen')
  await press('更换号码')
  // The field starts out with the number now in use, and is found by it.
  fireEvent.change(await screen.findByDisplayValue(String(user.mobile)), {target: {value: '13900000002'}})
  await press('保存')
  // His password goes with the old number.
  await screen.findByText(/密码作废/)
  await press('确定')
  await screen.findByText(/13900000002/)
  // The sign-in number is kept on the owner's own staff record, whose id is the userId of the
  // session. Both the books and the session must follow, or the app would go on showing the old
  // number.
  await waitFor(() => expect(books.find('staff', Number(user.userId)).authPhone).toBe('13900000002'))
  expect(useGlobalData(UserStore).user.mobile).toBe('13900000002')
})

test('what is no mobile number is sent nowhere', async () => {
  const form = container.resolve(BindStaffStore)
  await form.open()
  set(form, 'staff', '7')
  // This has ten digits and begins with 2, where a mobile number has eleven and begins with 1.
  set(form, 'mobile', '2390000000')
  await expect(form.save()).rejects.toThrow('请输入有效的手机号')
  // The error alone would not show that the check comes before the request, so the keys of what
  // was sent are looked at too.
  expect(app.sentKeys()).not.toContain('staff-add-auth')
})

test('a switch changes what the whole app reads, and flips back when the server refuses', async () => {
  openScreens({ParamSettingScreen}).push('ParamSettingScreen')
  const name = '面料库存区分批次'
  fireEvent.click(await screen.findByRole('switch', {name}))
  const params = useGlobalData(BizParamsStore)
  await waitFor(() => expect(params.paramValue('enable_fabric_batch_stock')).toBe('1'))

  // From here on the save is answered with code -1. The switch stands at on, so the next click
  // asks for off, and the refusal has to bring back both the shared value '1' and the checked
  // state.
  app.answers['qz-fac-erp-config-param-saveOwnerVal'] = {code: -1, msg: '服务器维护中'}
  await waitFor(() => expect(screen.queryByText('操作成功!')).toBeNull())
  fireEvent.click(screen.getByRole('switch', {name}))
  await screen.findByText('服务器维护中')
  expect(params.paramValue('enable_fabric_batch_stock')).toBe('1')
  expect((screen.getByRole('switch', {name}) as HTMLInputElement).checked).toBe(true)
})

test('what the settings screen shows holds in the whole app, also what another phone has set', async () => {
  const params = useGlobalData(BizParamsStore)
  await params.fetchFabricBaseNumUnit()
  expect(params.fabricBaseNumUnit.name).toBe('米')
  // This is written straight into the books, so the store of this phone knows nothing of it until
  // the settings are fetched.
  app.books.save('parameter', {mainBean: {code: 'fabric_label_name', val: '布料'}})
  const settings = container.resolve(ParamSettingStore)
  await settings.fetchData(true)
  expect(params.mainMaterialName).toBe('布料')
  // The option is looked up by its name, 码, so the test does not depend on the value that stands
  // for it. The same value is then expected in the shared store, without another fetch.
  const unit = settings.source.find(({code}) => code === 'fabric_base_num_unit')?.opts?.find(({name}) => name === '码')
  await settings.save('fabric_base_num_unit', unit?.optVal ?? '')
  expect(params.fabricBaseNumUnit).toEqual({value: unit?.optVal, name: '码'})
})

test("the factory's name is changed without its logo, and the logo without its name", async () => {
  const {house, books} = app
  house.db.exec("update factory set headImgId = 'logo1'")
  const form = container.resolve(CompanyInfoStore)
  await form.open()
  // The name changes behind the open form, which still holds the old one. Saving an untouched form
  // must not write that old name back, so a field goes out when it was edited and not otherwise.
  house.db.exec("update factory set tenantName = '别人改的名'")
  await form.save()
  expect(books.db.get({text: 'select tenantName from factory', values: []} as any)?.tenantName).toBe('别人改的名')
  set(form, 'name', '')
  await expect(form.save()).rejects.toThrow('企业名称')
  set(form, 'name', '新南口制衣')
  await form.save()
  expect(useGlobalData(UserStore).user.tenantName).toBe('新南口制衣')
  // Renaming leaves logo1 where it was: the name and the logo are saved apart.
  expect(books.db.get({text: 'select tenantName, headImgId from factory', values: []} as any)).toMatchObject({
    tenantName: '新南口制衣',
    headImgId: 'logo1',
  })
  // Cards that are shared show the new logo at once.
  const cache = useGlobalData(CacheSvc)
  // Reading the logo here fills the cache with logo1 first. Without that, finding logo2 further
  // down would not show that saving a logo renews what was already cached.
  expect(await cache.headDocId()).toContain('logo1')
  house.db.exec(`insert into file values('logo2', ${app.owner.factoryId}, '', 'image/png', '')`)
  form.setLogo([{uri: '', org: '', fileid: 'logo2'}])
  await form.save()
  await vi.waitFor(async () => expect(await cache.headDocId()).toContain('logo2'))
})

test('an account set of the shops is linked once, and its styles are copied once', async () => {
  const {books, house} = app
  const form = container.resolve(HFNBindStore)
  await form.open()
  set(form, 'hfnSN', '1000246')
  // Seven digits are refused for their form. The eight digits below pass that check and fail
  // later, for want of a connection to the shops.
  await expect(form.fetchAccountsets()).rejects.toThrow('请输入正确的禾帆编号!')
  set(form, 'hfnSN', '10002468')
  // Only the example factory has shops, which are played.
  await expect(form.fetchAccountsets()).rejects.toThrow('没有连接到禾帆')
  house.plays = true
  await form.fetchAccountsets()
  form.chooseAccount(form.accounts[0] ?? {})
  // The chosen account set belongs to the number it was fetched for. Another number drops the
  // choice, so saving asks for one again, and going back to the first number does not restore it.
  set(form, 'hfnSN', '10009753')
  await expect(form.save()).rejects.toThrow('请选选择要绑定的账套')
  set(form, 'hfnSN', '10002468')
  form.chooseAccount(form.accounts[0] ?? {})
  await form.save()
  await form.syncHFNData()
  // A second run finds SJ8801 already copied and must not add it again.
  await form.syncHFNData()
  expect(books.where('style', {code: 'SJ8801'})).toHaveLength(1)

  const next = container.resolve(HFNBindStore)
  await next.open()
  // Once linked, the form can no longer be saved, since a binding is final.
  expect([next.isLinked, next.isSynced, next.canSave]).toEqual([true, true, false])
})

test('it is asked about before an account set is bound for good, and the bound one is shown whatever was lost', async () => {
  const {books, house} = app
  house.plays = true
  const choose = async (name: string) => {
    fireEvent.click(screen.getByText('账套'))
    fireEvent.click(await screen.findByText(name))
  }
  openScreens({HFNBindScreen}).push('HFNBindScreen')
  const number = await screen.findByLabelText('禾帆编号')
  fireEvent.change(number, {target: {value: '10002468'}})
  await choose('四季青女装账套')
  const bind = async (name: string) => {
    await press('保存')
    await screen.findByText(`确认绑定“${name}”吗？绑定后不能更改`)
    // While the question is open nothing may have been stored; the link is written after 确定 and
    // not before.
    expect(books.where('shopLink', {bizUnitName: name})).toEqual([])
    await press('确定')
  }
  // The request arrives and its answer is lost: the books hold the link to 四季青女装账套, though the
  // phone reports a network failure.
  await withBadNetwork('answers', async () => {
    await bind('四季青女装账套')
    await screen.findByText(/网络不可用/)
  })
  // This closes the message about the network, so that another account set can be chosen.
  await press('确定')
  await choose('四季青男装账套')
  // The second binding meets the one already stored. The user is told that the earlier submission
  // went through, and the page shows 四季青女装账套 instead of the set just picked.
  await bind('四季青男装账套')
  await screen.findByText(/网络中断前提交的内容已经保存成功/)
  await screen.findByRole('button', {name: '同步'})
  expect(textOfPage()).toContain('四季青女装账套')
})
