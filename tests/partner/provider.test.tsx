// @vitest-environment happy-dom
import {fireEvent, screen, waitFor} from '@testing-library/react'
import {beforeEach, expect, test, vi} from 'vitest'
import {RefreshState} from '@/component/lists/refresh-list-view'
import {container, useGlobalData} from '@/core/inject'
import {permissionMap} from '@/core/permissionMap'
import {PermissionSvc} from '@/core/permissionSvc'
import {ProviderDetailScreen, ProviderListScreen} from '@/partner/provider'
import type {Provider} from '@/partner/provider/kinds'
import {ProviderFormStore} from '@/partner/provider/providerFormStore'
import {ProviderListStore} from '@/partner/provider/providerListStore'
import {acceptInvitation} from '../../server/people/invitations'
import {sentBy} from '../../server/store/sent'
import {refusal} from '../shell/appWithServer'
import {openPhone, openScreens, type Phone, press} from '../shell/openScreens'

let app: Phone
let books: Phone['books']

beforeEach(async () => {
  app = await openPhone()
  books = app.books
})

/**
 * In these tests typeId 1 is a supplier of fabrics and 2 one of accessories.
 */
const supplier = (name: string, typeId = 1) => books.save('provider', {mainBean: {name, typeId}})
/**
 * Searches from the end, so an earlier request of the same operation does not hide the latest one.
 */
const lastSent = (operation: string) => app.sent.findLast(({apiKey}) => apiKey === `qz-fact-erp-${operation}`)
/**
 * Ids may be given as numbers; they are turned into text, which is what a form field holds.
 */
const enter = (form: ProviderFormStore, fields: {[K in keyof Provider | 'process']?: unknown}) => {
  for (const [key, value] of Object.entries(fields))
    form.updateItemPropsForKey(key as keyof Provider, {value: String(value), paramValue: String(value)})
}
/**
 * The form has to know its kind of provider before it opens, so setUp comes first. The same
 * opening goes to both calls.
 */
async function factoryForm(opening: {id?: number; processItem?: object} = {}) {
  const form = container.resolve(ProviderFormStore)
  form.setUp({...opening, providerListType: 'ProcessingVuzavad'})
  await form.open(opening)
  return form
}
/**
 * Returns the list with its first page loaded; later pages are fetched with fetchData(false).
 */
async function listOf(opening: Parameters<ProviderListStore['setUp']>[0]) {
  const list = container.resolve(ProviderListStore)
  list.setUp(opening)
  await list.fetchData()
  return list
}

test('a long list ends with every supplier once, also when a page fails or a row leaves on the way', async () => {
  // The ids are reversed because the list shows the newest supplier first.
  const ids = Array.from({length: 41}, (_, i) => supplier(`供应商${i}`).id).toReversed()
  const list = await listOf({})
  app.answers['qz-fact-erp-provider-list'] = refusal
  // The refused page must not count as read. If the list moved on all the same, the rows of that
  // page would be missing at the end.
  await expect(list.fetchData(false)).rejects.toThrow(refusal.msg)
  delete app.answers['qz-fact-erp-provider-list']
  const [first] = list.source
  // Disabling the first row takes it out of the list, and on the server all rows behind it move up
  // by one. A next page reckoned from the old count would then skip a supplier. Of the 41 there
  // must remain 40, in order and without doubles.
  if (first) await list.toggleStatus(first)
  while (list.refreshState !== RefreshState.NoMoreData) await list.fetchData(false)
  expect(list.source.map(({id}) => id)).toEqual(ids.slice(1))
})

test('who has found a disabled supplier and enables it still sees it', async () => {
  books.setFlag('provider', supplier('锦绣').id, 0)
  const list = await listOf({})
  // A disabled supplier is hidden from the plain list; only the search by name brings it up.
  expect(list.source).toEqual([])
  list.setSearchText('锦绣')
  await list.fetchData()
  const [found] = list.source
  if (found) await list.toggleStatus(found)
  // Enabling changes the row where it stands, so the user sees the result of his click.
  expect(list.source).toMatchObject([{name: '锦绣', flag: 1}])
})

test('a factory does what its form says, whatever it did before', async () => {
  const [sewing, printing] = ['车缝', '印花'].map(name => ({id: books.save('process', {mainBean: {name}}).id, name}))
  // Only the id is passed in, so the name 车缝 shown below must have been looked up by the form.
  const form = await factoryForm({processItem: {id: sewing?.id}})
  expect(form.itemPropsForKey('process', 'value')).toBe('车缝')
  enter(form, {name: '顺兴制衣'})
  const relation = 'qz-fact-erp-produce-process-factory-appendRelation'
  app.answers[relation] = refusal
  // Saving takes two steps, first the factory and then its process. Here the second is refused,
  // which leaves a factory without a process.
  await expect(form.save()).rejects.toThrow(refusal.msg)
  delete app.answers[relation]
  // The factory is there by now: this changes it.
  enter(form, {phone: '13900000001'})
  await form.save()
  const factories = books.where('processingFactory', {name: '顺兴制衣'})
  // Exactly one factory may match: the second save has to change the one already there and make up
  // for the lost process.
  expect(factories).toMatchObject([{phone: '13900000001', processIds: String(sewing?.id), typeId: 1}])

  const edited = await factoryForm({id: factories[0]?.id})
  expect(edited.itemPropsForKey('process', 'value')).toBe('车缝')
  enter(edited, {process: printing?.id})
  await edited.save()
  // Asks as the user does who picks a process in the filter panel, and returns the names of the
  // factories offered for it.
  const offeredFor = async (processId?: number) => {
    const list = container.resolve(ProviderListStore)
    list.setUp({providerListType: 'ProcessingVuzavad'})
    list.filterStore.onPanelShow()
    list.filterStore.changeParam('processId', String(processId))
    await list.fetchData()
    return list.source.map(({name}) => name)
  }
  // The edit replaces the process instead of adding to it, so the factory is gone from 车缝 and is
  // offered for 印花 alone.
  expect([await offeredFor(sewing?.id), await offeredFor(printing?.id)]).toEqual([[], ['顺兴制衣']])
  const ids = String(printing?.id)
  // The chosen process is sent under both names, processId and processIds, and only enabled
  // factories are asked for.
  expect(lastSent('product-process-factory-findWithVuzavad')).toMatchObject({
    flag: '1',
    processId: ids,
    processIds: ids,
  })
})

test('who may only add factories saves one again after its second step was lost', async () => {
  const sewing = {id: books.save('process', {mainBean: {name: '车缝'}}).id, name: '车缝'}
  const rights = useGlobalData(PermissionSvc)
  const {update} = permissionMap.workbench.provider.processingFactor
  // Every right stays except that of changing factories, so the retry can't be sent as a change.
  rights.permissionIds = rights.permissionIds.filter(id => id !== update.id)
  const form = await factoryForm({processItem: sewing})
  enter(form, {name: '顺兴制衣'})
  const server = fetch
  vi.stubGlobal('fetch', async (...request: Parameters<typeof fetch>) => {
    // Only the request for the second step fails, the way fetch itself does without a connection;
    // the others go on to the server.
    if (String(request[1]?.body).includes('appendRelation')) throw new TypeError('Failed to fetch')
    return server(...request)
  })
  await expect(form.save()).rejects.toThrow()
  // The working fetch has to be back before the retry, or its second step would be lost again.
  vi.stubGlobal('fetch', server)
  await form.save()
  // Both saves go out without an id, that is, as additions. The server must still end up with one
  // factory, which the last check confirms, now with its process.
  expect(app.sent.filter(({apiKey}) => apiKey.endsWith('factory-save')).map(({jsonParam}) => jsonParam.id)).toEqual([
    undefined,
    undefined,
  ])
  expect(books.where('processingFactory', {name: '顺兴制衣'})).toMatchObject([{processIds: String(sewing.id)}])
})

test('a form sends what is empty as empty, and a disabled record is only looked at', async () => {
  const {id} = books.save('provider', {mainBean: {name: '锦绣', typeId: 2, level: 3, phone: '138', bankCard: '0062'}})
  const open = async () => {
    const form = container.resolve(ProviderFormStore)
    form.setUp({providerListType: 'Provider'})
    await form.open({id})
    return form
  }
  // Without the types of suppliers none could be chosen, and nothing would say why.
  app.answers['qz-fact-erp-direct-codes'] = refusal
  await expect(open()).rejects.toThrow('供应商类型')
  delete app.answers['qz-fact-erp-direct-codes']
  const form = await open()
  // The record holds the numbers 3 and 2, the form their text.
  expect((['level', 'typeId'] as const).map(key => form.itemPropsForKey(key, 'paramValue'))).toEqual(['3', '2'])
  enter(form, {phone: ''})
  const answer = await form.save()
  // The emptied phone is sent as an empty text, as are code and bankName, which the record never
  // had. Were they left out, the server could not tell emptied from untouched. The card keeps its
  // leading zeros.
  const sent = {name: '锦绣', code: '', level: '3', typeId: '2', phone: '', bankCard: '0062', bankName: ''}
  expect(lastSent('provider-save').jsonParam).toMatchObject({...sent, id})
  // What the form passes on after saving joins its fields with the id, which is text here and a
  // number in the books.
  expect(form.saved(answer)).toMatchObject({...sent, id: String(id)})
  expect(form.canSave).toBe(true)
  books.setFlag('provider', id, 0)
  expect((await open()).canSave).toBe(false)
})

test('a material that lacks its supplier gets the new one, of its kind, or hears that there is none', async () => {
  const handler = vi.fn()
  const {push} = openScreens({ProviderDetailScreen})
  const open = () =>
    push('ProviderDetailScreen', {
      providerListType: 'Provider',
      quickAddHandler: {handler, providerType: 'accessoriesprovider'},
    })
  open()
  fireEvent.change(await screen.findByLabelText('供应商名称'), {target: {value: '恒丰拉链'}})
  // The caller has already fixed the kind, so the form doesn't ask for it, and accessoriesprovider
  // is saved as typeId 2.
  expect(screen.queryByText('供应商类型')).toBeNull()
  await press('保存')
  await waitFor(() => expect(handler).toHaveBeenCalled())
  const [saved] = books.where('provider', {name: '恒丰拉链'})
  expect(saved?.typeId).toBe(2)
  // Comparing the whole list of calls also proves that the handler ran once.
  expect(handler.mock.calls).toEqual([[expect.objectContaining({id: String(saved?.id), name: '恒丰拉链'})]])
  await waitFor(() => expect(screen.queryByLabelText('供应商名称')).toBeNull())

  open()
  await screen.findByLabelText('供应商名称')
  await press('返回')
  await waitFor(() => expect(handler).toHaveBeenCalledTimes(2))
  // Leaving without saving calls the handler as well, but with no argument, so whoever waits for a
  // supplier learns that there is none.
  expect(handler.mock.calls[1]).toEqual([])
})

test('a colour card chooses among the suppliers of fabrics alone', async () => {
  supplier('锦绣纺织')
  supplier('恒丰辅料', 2)
  const handler = vi.fn()
  openScreens({ProviderListScreen, ProviderDetailScreen}).push('ProviderListScreen', {
    providerListType: 'Provider',
    selectedHandler: {handler, providerType: 'fabricprovider'},
  })
  fireEvent.click(await screen.findByText('锦绣纺织'))
  expect(handler).toHaveBeenCalledWith(expect.objectContaining({name: '锦绣纺织'}))
  // With the kind fixed by the caller there is no filter either, by which the user could get at
  // the other suppliers.
  expect([screen.queryByText('恒丰辅料'), screen.queryByText('筛选')]).toEqual([null, null])
})

test('an outside factory is invited, accepts, is unbound and can be invited again', async () => {
  const {id} = books.save('processingFactory', {mainBean: {name: '大朗毛织', typeId: 1}})
  books.save('processingFactory', {mainBean: {name: '二车间', typeId: 2}})
  openScreens({ProviderListScreen}).push('ProviderListScreen', {providerListType: 'ProcessingVuzavad'})
  // The list must be drawn before the buttons are counted. 二车间 has typeId 2 and gets no
  // invitation, which leaves one button for two factories.
  await screen.findByText('二车间')
  expect(screen.getAllByText('邀请')).toHaveLength(1)
  await press('邀请')
  const link = await screen.findByText(/\/join\//)
  screen.getByText(/^我的制衣厂邀请您注册/)
  // The factory accepts directly on the server, with the token from the end of the link: for a
  // link ending in /join/abc that is abc.
  acceptInvitation(app.house, sentBy({token: link.textContent?.split('/').at(-1)}))

  const list = await listOf({providerListType: 'ProcessingVuzavad'})
  const bound = list.source.find(row => row.id === id)
  // Once accepted, the factory is tied to a tenant; 0 stands for no tie, which is what the
  // unbinding has to restore.
  expect(bound?.relTenantId).toBeGreaterThan(0)
  if (bound) await list.unbindProcessVuzavad(bound)
  // Both the row on the screen and the stored record are checked, as either could be left behind.
  expect(list.source.find(row => row.id === id)?.relTenantId).toBe(0)
  expect(books.find('processingFactory', id).relTenantId).toBe(0)
})

test('who looks up a report finds a disabled factory, too; who gives work away doesn’t', async () => {
  const {id} = books.save('processingFactory', {mainBean: {name: '大朗毛织', typeId: 1}})
  books.change('processingFactory', id, {flag: 0})
  const offered = async (takesDisabled: boolean) => {
    // The two lists differ in takesDisabled alone, so the factory's absence from the first is due
    // to its flag.
    const list = await listOf({providerListType: 'ProcessingVuzavad', takesDisabled})
    return list.source.some(row => row.id === id)
  }
  expect([await offered(false), await offered(true)]).toEqual([false, true])
})
