// @vitest-environment happy-dom
import {fireEvent, screen, waitFor, within} from '@testing-library/react'
import {beforeEach, expect, test} from 'vitest'
import {topLayer} from '@/component/dialogs/overlay/layers'
import {chooseRow, dateRow, inputRow, type Named, plannedRow} from '@/component/forms/form-store'
import {EditStore, type Id, type SaveRequest} from '@/component/screens/edit-screen'
import {editSheet} from '@/component/screens/edit-sheet'
import {chooseFrom} from '@/component/screens/screen'
import {ClientApi} from '@/core/api'
import {DateUtils} from '@/core/date'
import {store} from '@/core/store'
import {AddClientScreen, ClientListScreen} from '@/partner/client'
import type {Client} from '@/partner/client/clientStores'
import {openPhone, openScreens, type Phone, press} from '../shell/openScreens'

/**
 * Edits a client in a sheet laid over the current screen, from loading the record to the answer
 * that the caller awaits. ClientStore supplies rows, reading and writing; editSheet makes of it a
 * function whose promise settles with the result of the save, or with undefined when the sheet is
 * left. Before each test two clients are stored, and the shared id points to the second, 云上服饰. The
 * tests then type, press and answer dialogs through the small helpers, and compare the screen, the
 * layers and the stored client.
 */
@store
class ClientStore extends EditStore<'name' | 'remark', Client> {
  constructor(private clientApi: ClientApi) {
    super()
  }
  /**
   * Leaves the sheet for the client list and comes back with the chosen record. The row is filled
   * after the await, so remark keeps its value while the list is in front.
   */
  private async choose() {
    if (!this.navigation) return
    const {name} = await chooseFrom<Named>(this.navigation, 'ClientListScreen')
    this.updateItemPropsForKey('remark', {value: `与${name}合并`})
  }
  protected rows(client?: Client) {
    return [inputRow('name', '名称', client?.name), chooseRow('remark', '备注', {}, {handler: this.choose})]
  }
  protected read(id: Id) {
    return this.clientApi.fetchClientDetail({id})
  }
  protected write(request: SaveRequest) {
    return this.clientApi.updateClient(request)
  }
}
const editClient = editSheet(ClientStore, {title: '编辑客户'})

let app: Phone
let id: number
beforeEach(async () => {
  app = await openPhone()
  // Each pass assigns the outer id again, so the last name wins: 童趣小屋 is merely the other client
  // that can be chosen.
  for (const name of ['童趣小屋', '云上服饰']) ({id} = app.books.save('client', {mainBean: {name}}))
})

const name = () => screen.findByLabelText<HTMLInputElement>('名称')
/**
 * Waiting for the field first means that nothing is typed before the record has been loaded and
 * drawn.
 */
const type = async (value: string) => fireEvent.change(await name(), {target: {value}})
const answerDialog = async (text: string) =>
  fireEvent.click(await within(await screen.findByRole('alertdialog')).findByRole('button', {name: text}))
/**
 * The old dialog has to be gone before the next question, or the next search could find the old
 * one.
 */
const noDialog = () => waitFor(() => expect(screen.queryByRole('alertdialog')).toBeNull())

test('a sheet loads its record, saves it once and answers what was saved', async () => {
  openScreens({ClientListScreen})
  // Not awaited here: the promise settles when the sheet closes, which takes the presses below.
  const saved = editClient({id})
  await type('云裳服饰')
  await press('保存')
  expect(await saved).toMatchObject({val: id, ver: 2})
  expect(app.books.find('client', id).name).toBe('云裳服饰')
  expect(topLayer()).toBeUndefined()
})

test('what has happened on a day to come is asked about; what is planned for one isn’t', async () => {
  // The offsets 0 and 1 become today and tomorrow.
  const [today, tomorrow] = [0, 1].map(DateUtils.transferDayAfterToday)
  // Two days lie ahead, but due stands in a planned row and entered is today, so the question
  // names received alone.
  const days = {received: tomorrow, entered: today, due: tomorrow}
  @store
  class DatedStore extends ClientStore {
    protected rows(client?: Client): any[] {
      return [
        ...super.rows(client),
        dateRow('received', '入库日期', days.received),
        dateRow('entered', '开单日期', days.entered),
        plannedRow('due', '交期', days.due),
      ]
    }
    /**
     * Hands on the name alone, so the three added dates serve for the question and aren't part of
     * the content.
     */
    protected content() {
      return {name: this.itemPropsForKey('name', 'value')}
    }
  }
  openScreens({ClientListScreen})
  const saved = editSheet(DatedStore, {title: '编辑客户'})({id})
  await type('云裳服饰')
  await press('保存')
  const question = await screen.findByRole('alertdialog')
  expect(question.textContent).toContain(`这一天还没有到：\n入库日期 ${tomorrow}\n确认保存吗？`)
  await answerDialog('取消')
  // 取消 keeps the stored name and leaves the sheet open, which is why 保存 can be pressed again.
  expect(app.books.find('client', id).name).toBe('云上服饰')
  await press('保存')
  await answerDialog('确定')
  expect(await saved).toMatchObject({val: id})
})

test('half-filled it is closed only after a question, whichever way is taken; untouched at once', async () => {
  openScreens({ClientListScreen})
  const saved = editClient({id})
  await type('云裳服饰')
  const ways = [
    () => press('关闭'),
    () => fireEvent.keyDown(window, {key: 'Escape'}),
    () => fireEvent.click(document.querySelector('[aria-modal] [tabindex="-1"]') as Element),
  ]
  // Each way out must ask, and 取消 must leave the sheet with its typed name, or the next round
  // would have nothing to close.
  for (const leave of ways) {
    await leave()
    await answerDialog('取消')
    await noDialog()
    expect((await name()).value).toBe('云裳服饰')
  }
  await press('关闭')
  await answerDialog('返回')
  expect(await saved).toBeUndefined()

  const another = editClient({id})
  // Waits until the form is there; nothing is typed, so closing it raises no question.
  await name()
  await press('关闭')
  expect(await another).toBeUndefined()
})

test('a row may choose on another screen: the sheet waits behind it with all that was typed', async () => {
  openScreens({ClientListScreen, AddClientScreen})
  editClient({id})
  await type('云裳服饰')
  fireEvent.click(screen.getByText('备注'))
  const other = await screen.findByText('童趣小屋')
  // The sheet's layer is taken away while the list is in front, and is back once a client was
  // chosen.
  expect(topLayer()).toBeUndefined()
  fireEvent.click(other)
  await screen.findByText('与童趣小屋合并')
  expect(topLayer()).toBeDefined()
  expect((await name()).value).toBe('云裳服饰')
})

test('the sheet is there again when nothing was chosen, and closes with the screen on which it stood', async () => {
  const navigation = openScreens({ClientListScreen, AddClientScreen})
  navigation.push('ClientListScreen')
  await screen.findByText('童趣小屋')
  const saved = editClient({id})
  await name()
  const choose = () => fireEvent.click(screen.getByText('备注'))
  choose()
  // One 童趣小屋 is in the list pushed at the start, the other in the list that the row opened on top.
  await waitFor(() => expect(screen.getAllByText('童趣小屋')).toHaveLength(2))
  await press('返回')
  await waitFor(() => expect(topLayer()).toBeDefined())

  choose()
  expect(topLayer()).toBeUndefined()
  await press('首页')
  // Leaving the screen under a waiting sheet settles its promise too, so the caller doesn't wait
  // for ever.
  expect(await saved).toBeUndefined()
})
