// @vitest-environment happy-dom
import {act, fireEvent, screen, waitFor, within} from '@testing-library/react'
import {beforeEach, expect, test} from 'vitest'
import {GoodsFormItemType} from '@/component/forms/form-store'
import {DateUtils} from '@/core/date'
import {container, useGlobalData} from '@/core/inject'
import {permissionMap} from '@/core/permissionMap'
import {PermissionSvc} from '@/core/permissionSvc'
import {askedBy} from '@/core/request/errors'
import {BalanceAccountScreen} from '@/finance/accounts'
import {ClientListStore} from '@/partner/client/clientStores'
import {DeliverDetailStore, DeliverType, type Delivery} from '@/sales/delivery/deliverStore'
import {DeliveredStyle} from '@/sales/delivery/openOrders'
import {AddOrderScreen} from '@/sales/order'
import {pickedStyle, storedStyles} from '@/sales/order/orderedStyle'
import {AddOrderStore} from '@/sales/order/orderStore'
import {OrderDetailStore} from '@/sales/order-detail'
import {BalanceScreen, BalanceStore} from '@/sales/settlement'
import {loseAnswer, withBadNetwork} from '../badNetwork'
import {openPhone, openScreens, type Phone, press, touch} from '../shell/openScreens'

let app: Phone
// Each test gets a newly opened phone, and the helpers reach its books through this variable, so
// they can be called only inside a test.
beforeEach(async () => {
  app = await openPhone()
})

/** A client, a style in one colour and two sizes, and ten pieces of each in stock. */
function shop() {
  const {books} = app
  const entry = (typeId: string, codeName: string) => books.save('dict', {mainBean: {typeId, codeName}}).id
  const [black, s, m] = [entry('601', '黑色'), entry('605', 'S'), entry('605', 'M')]
  // Colours and sizes are kept as ids joined by commas, in the order in which the style lists
  // them.
  const product = {code: 'A1', name: '衬衫', spec1Ids: String(black), spec2Ids: `${s},${m}`}
  const id = books.save('style', {mainBean: product}).id
  const clientId = books.save('client', {mainBean: {name: '云裳'}}).id
  const invId = books.save('inventory', {mainBean: {name: '成品仓', typeId: 4}}).id
  const supplier = books.save('provider', {mainBean: {name: '成衣厂', typeId: 3}}).id
  const details = [s, m].map(spec2Id => ({productId: id, spec1Id: black, spec2Id, num: 10, price: 5}))
  // Pieces come into stock through a purchase bill: 10 of S and 10 of M in the finished goods
  // warehouse.
  books.save('garmentPurBill', {mainBean: {providerId: supplier, invId}, details})
  const style = {...product, id, salePrice: 9.9, qzCaption: {spec1Ids: '黑色', spec2Ids: 'S,M'}}
  // The keys join colour and size with an underscore. The quantity grids are addressed by them,
  // and some tests split them again to get the two ids.
  return {style, clientId, invId, s: `${black}_${s}`, m: `${black}_${m}`}
}

/**
 * Picks an entry for a field of any of these forms, with its id as both text and parameter. An
 * undefined id clears the field.
 */
const choose = (form: {updateItemPropsForKey: (key: any, props: object) => void}, key: string, id: unknown) =>
  form.updateItemPropsForKey(key, {value: String(id ?? ''), paramValue: id})

test('only who may deliver is asked from where an order leaves at once', async () => {
  const rights = useGlobalData(PermissionSvc)
  // A new store is opened for each question, so that the field is set up under the rights held at
  // that moment.
  const isAsked = async () => {
    const store = container.resolve(AddOrderStore)
    await store.open()
    return !store.itemForKey('productInv')?.hidden
  }
  expect(await isAsked()).toBe(true)
  const {deliver} = permissionMap.workbench.deliver.deliver
  // Takes away the one right to deliver and keeps all others, so a change in the answer can come
  // from nothing else.
  rights.permissionIds = rights.permissionIds.filter(id => id !== deliver.id)
  expect(await isAsked()).toBe(false)
})

test('an order is entered by style, changed, and settled for what the server made of it', async () => {
  const {style, clientId, s, m} = shop()
  const store = container.resolve(AddOrderStore)
  await store.open({})
  // Adds the style as the picker would: a new picked style with its price and the given cells, and
  // no lines of an earlier order.
  const pick = (price: string, cells: Record<string, string>) => {
    const picked = pickedStyle(style, [])
    picked.setPrice(price)
    for (const [cell, num] of Object.entries(cells)) picked.quantities.set(cell, num)
    store.addStyle(picked)
  }
  pick('9.9', {[s]: '3'})
  await expect(store.save()).rejects.toThrow('客户')
  choose(store, 'clientId', clientId)
  // The same style chosen again joins the line that is there. The 0 for S leaves its 3 pieces, M
  // adds 2, and the new price holds for all: 5 × 33.333 = 166.665, shown as 166.67.
  pick('33.333', {[s]: '0', [m]: '2'})
  expect([store.totalNum, store.totalMoney]).toEqual([5, 166.67])
  const {data} = await store.save()
  expect(data.settlementMoney).toBe(166.67)

  const again = container.resolve(AddOrderStore)
  await again.open({id: data.id})
  // Emptying M leaves 3 × 33.333 = 99.999, which is the 100 settled further down.
  again.lines[0]?.quantities.set(m, '')
  await again.save()
  const {books} = app
  // The emptied size must lose its line in the books, and saving must correct the order instead of
  // adding a second one.
  expect(books.lines('salesOrder', 'details', data.id)).toHaveLength(1)
  expect(books.where('salesOrder', {})).toHaveLength(1)
  // From then on the form, which knows where it came from, is for new orders.
  for (const _settled of [1, 2]) {
    await again.open({id: data.id})
    expect([again.id, again.lines]).toEqual([undefined, []])
  }

  const desk = container.resolve(BalanceStore)
  desk.setOrder({orderType: 8100, orderId: data.id, settlementMoney: 100, traderId: clientId, traderType: 4})
  await desk.open({})
  const type = (key: string, value: string) => desk.updateItemPropsForKey(key as 'payMoney', {value, paramValue: value})
  await expect(desk.save()).rejects.toThrow('请先付款')
  type('favorMoney', '10')
  type('payMoney', '95')
  // A discount of 10 and a payment of 95 make 105 for an order of 100, which would leave less than
  // nothing to pay.
  await expect(desk.save()).rejects.toThrow('实付金额或者待付金额不能为负')

  // What he has paid ahead goes first, and the rest is proposed: it follows the discount until something is typed.
  const acctId = books.save('finAccount', {mainBean: {name: '备用金', typeId: 0, acctNo: '1'}}).id
  // The client has 60 to his credit from here on; the payment forms below have to use this up
  // first.
  books.save('advanceReceipt', {mainBean: {clientId, money: 60}})
  const next = container.resolve(AddOrderStore)
  await next.open({id: data.id})
  // Saved without a change, just to get the current figures: nothing is paid yet, and the 60 paid
  // ahead are now reported with it.
  const {data: saved} = await next.save()
  const {settlementMoney, restMoney, aheadMoney} = saved
  expect([settlementMoney, restMoney, aheadMoney]).toEqual([100, 100, 60])
  const till = container.resolve(BalanceStore)
  till.setOrder({orderType: 8100, orderId: data.id, traderId: clientId, traderType: 4, ...saved})
  await till.open({})
  // What is paid now, what is taken from the advance, and what stays unpaid, in this order.
  const figures = () => [till.actuallyPay, till.usedMoney, till.unPay]
  // 100 less the 60 paid ahead leaves 40 to propose.
  expect(figures()).toEqual([40, 60, 0])
  till.updateItemPropsForKey('favorMoney', {value: '5'})
  // Nothing was typed as payment, so the proposal follows the discount: 100 - 5 - 60 = 35.
  expect(figures()).toEqual([35, 60, 0])
  till.updateItemPropsForKey('payMoney', {value: '20'})
  till.updateItemPropsForKey('favorMoney', {value: '10'})
  // Now 20 has been typed and stays. The larger discount shows in the unpaid part instead: 100 -
  // 10 - 60 - 20 = 10.
  expect(figures()).toEqual([20, 60, 10])
  choose(till, 'acctId', acctId)
  await till.save()
  const detail = container.resolve(OrderDetailStore)
  await detail.open(data.id)
  // The 80 paid are 20 in cash and 60 from the advance; with the discount of 10 there are 10 left.
  expect(detail.record).toMatchObject({payMoneyDesc: '现金¥ 20/预付¥ 60', payMoney: 80, restMoney: 10})
  // What he will never pay is given up: a 0 that was typed is meant, and goes through no account.
  const rest = container.resolve(BalanceStore)
  rest.setOrder({orderType: 8100, orderId: data.id, traderId: clientId, traderType: 4, settlementMoney, restMoney: 10})
  await rest.open({})
  rest.updateItemPropsForKey('favorMoney', {value: '10'})
  // The discount alone covers the remaining 10, but an empty payment is still refused: the user
  // has to type the 0 himself.
  await expect(rest.save()).rejects.toThrow('请先付款')
  rest.updateItemPropsForKey('payMoney', {value: '0'})
  await rest.save()
  const changed = container.resolve(AddOrderStore)
  await changed.open({id: data.id})
  // Nothing is left to pay, and the order can still be changed.
  expect(changed.record).toMatchObject({restMoney: 0, editable: 1})
  // Taken out and chosen again a style goes on with its lines; the client stays.
  changed.removeLine(0)
  const again2 = pickedStyle(style, [])
  again2.setPrice('33.333')
  again2.quantities.set(s, '3')
  changed.addStyle(again2)
  // A stored order shows its client as plain text, and taking out its only style must not open
  // that choice again.
  expect(changed.itemForKey('clientId')?.type).toBe(GoodsFormItemType.text)
  const [before] = books.lines('salesOrder', 'details', data.id)
  await changed.save()
  // The line keeps its id: choosing the style again has changed the old line and not replaced it
  // by a new one.
  expect(books.lines('salesOrder', 'details', data.id)).toMatchObject([{id: before?.id}])
})

test('of two who receive money for one order the later one is told what is left', async () => {
  const {style, clientId, s} = shop()
  const [spec1Id, spec2Id] = s.split('_').map(Number)
  const {books} = app
  const details = [{productId: style.id, spec1Id, spec2Id, num: 10, price: 10}]
  const {id: orderId} = books.save('salesOrder', {mainBean: {clientId}, details})
  const acctId = books.save('finAccount', {mainBean: {name: '备用金', typeId: 0, acctNo: '1'}}).id
  books.save('advanceReceipt', {mainBean: {clientId, money: 30}})
  // Two desks open before either is saved. Both count on the same 30 paid ahead and propose the
  // remaining 70.
  const tills = [container.resolve(BalanceStore), container.resolve(BalanceStore)] as const
  for (const till of tills) {
    till.setOrder({orderType: 8100, orderId, traderId: clientId, traderType: 4, settlementMoney: 100, aheadMoney: 30})
    await till.open({})
    choose(till, 'acctId', acctId)
    expect(till.actuallyPay).toBe(70)
  }
  const [first, second] = tills
  // The first takes 50 in cash along with the 30 paid ahead, so 20 of the 100 are left for the
  // second.
  first.updateItemPropsForKey('payMoney', {value: '50'})
  await first.save()
  await expect(second.save()).rejects.toThrow('订单刚刚有变动：现在待收¥20，请核对后再结算')
  second.updateItemPropsForKey('payMoney', {value: '20'})
  await second.save()
  // Money is stored in hundredths: 50 and 20 become 5000 and 2000. The advance is not part of
  // either total.
  expect(books.where('clientPayBill', {})).toMatchObject([{totalMoney: 5000}, {totalMoney: 2000}])
})

test('who takes money for an order hears of what its client has sent back', async () => {
  const {style, clientId, s} = shop()
  const [spec1Id, spec2Id] = s.split('_').map(Number)
  // A negative number makes the order a return; both kinds go through the same table.
  const order = (num: number) => {
    const details = [{productId: style.id, spec1Id, spec2Id, num, price: 10}]
    return app.books.save('salesOrder', {mainBean: {clientId}, details}).id
  }
  const detail = container.resolve(OrderDetailStore)
  await detail.open(order(-4))
  // Counted like anything else, on the whole and line by line.
  expect([detail.record?.totalNum, ...detail.lines.map(({num, total}) => [num, total])]).toEqual([4, [4, 40]])
  app.books.save('finAccount', {mainBean: {name: '备用金', typeId: 0, acctNo: '1'}})
  // The new order comes to 10 × 10 = 100. The return above is worth 40 to the client, which leaves
  // the 60 named below.
  openScreens({AddOrderScreen, BalanceScreen, BalanceAccountScreen}).push('AddOrderScreen', {id: order(10)})
  await screen.findByText('A1')
  // Throws when the title is missing, so this line is a check even without an expectation.
  screen.getByText(`修改 ${app.books.where('salesOrder', {}).at(-1)?.billNo}`)
  await press('结算')
  await press(/账户/)
  await touch('备用金')
  const pay = async (value: string) => {
    fireEvent.change(await screen.findByLabelText('实付'), {target: {value}})
    await press('结算')
  }
  // Half a yuan more than the 60 open is questioned before anything is booked, and the user goes
  // back to correct it.
  await pay('60.5')
  await screen.findByText(/实付¥60.50，总共只有¥60未结/)
  await touch('取消')
  await pay('60')
  // A single payment of 60, in hundredths: the amount that was cancelled has left no trace.
  await waitFor(() => expect(app.books.where('clientPayBill', {})).toMatchObject([{totalMoney: 6000}]))
})

test.each([false, true])(
  'who goes back without a payment hears that the order is saved, but not after one that was refused (%s)',
  async isRefused => {
    const {style, clientId, s} = shop()
    const [spec1Id, spec2Id] = s.split('_').map(Number)
    const details = [{productId: style.id, spec1Id, spec2Id, num: 10, price: 10}]
    const orderId = app.books.save('salesOrder', {mainBean: {clientId}, details}).id
    app.books.save('finAccount', {mainBean: {name: '备用金', typeId: 0, acctNo: '1'}})
    const navigation = openScreens({BalanceScreen, BalanceAccountScreen})
    const orderInfo = {orderType: 8100, orderId, traderId: clientId, traderType: 4, settlementMoney: 100}
    navigation.push('BalanceScreen', {orderInfo})
    const paid = await screen.findByLabelText('实付')
    // In this case a payment is typed and sent, but the server turns it down, so the desk still
    // holds unsaved input when the user leaves.
    if (isRefused) {
      await press(/账户/)
      await touch('备用金')
      fireEvent.change(paid, {target: {value: '10'}})
      // Replaces the server's answer for this one request by a refusal.
      app.answers['qz-fact-erp-fin-client-pay-bill-save-by-salesOrder'] = {code: -1, msg: '账户已停用'}
      await press('结算')
      await screen.findByText('账户已停用')
      await touch('确定')
      // The message has to be gone before going on, because the next dialog is looked up by the
      // same role.
      await waitFor(() => expect(screen.queryByRole('alertdialog')).toBeNull())
    }
    // The navigation is moved from outside the rendered tree, so the step is wrapped to let React
    // finish its updates.
    act(() => navigation.goBack())
    // After the refusal, leaving has to be confirmed in a dialog. Without a payment the screen
    // closes at once.
    if (isRefused) fireEvent.click(within(await screen.findByRole('alertdialog')).getByRole('button', {name: '返回'}))
    await waitFor(() => expect(screen.queryByLabelText('实付')).toBeNull())
    // The two cases are opposites: the message that the order is saved appears exactly when no
    // payment was refused.
    expect(!!screen.queryByText('保存成功!')).toBe(!isRefused)
  },
)

test('whatever is ordered is in sight, whoever has entered, removed or renamed it', async () => {
  const {style, clientId, s, m} = shop()
  const {books} = app
  const [colorId] = s.split('_').map(Number)
  const line = (cell: string, num: number) => ({
    productId: style.id,
    spec1Id: colorId,
    spec2Id: Number(cell.split('_')[1]),
    num,
    price: 5,
  })
  const order = (...details: object[]) => books.save('salesOrder', {mainBean: {clientId}, details}).id
  const open = async (id: number) => {
    const store = container.resolve(AddOrderStore)
    await store.open({id})
    return store
  }
  // Lists the cells that hold a number, as pairs of key and count. Empty cells and zeros are left
  // out, so what remains is what the user sees ordered.
  const shownOf = ({lines}: AddOrderStore) =>
    lines.flatMap(({skus}) => skus.map(({id, num}) => [id, Number(num ?? 0)])).filter(([, num]) => num)

  // A size that the style no longer has stays in sight when it is chosen again.
  const old = await open(order(line(s, 10)))
  const {spec1Ids, qzCaption} = style
  // The style as it would be picked after size S was taken from it, while the stored order still
  // has 10 pieces in S.
  const fewer = {...style, spec1Ids, spec2Ids: String(m.split('_')[1]), qzCaption: {...qzCaption, spec2Ids: 'M'}}
  const again = pickedStyle(fewer, [])
  again.quantities.set(m, '5')
  old.addStyle(again)
  expect(shownOf(old)).toEqual([
    [m, 5],
    [s, 10],
  ])

  // Two add the same style.
  const other = books.save('style', {mainBean: {code: 'B1', name: '裤子', spec1Ids, spec2Ids: style.spec2Ids}}).id
  const id = order({...line(s, 1), productId: other})
  // Both open the order while it holds one piece of the other style, then both add a style it did
  // not have.
  const [mine, theirs] = [await open(id), await open(id)]
  for (const [store, cell, num] of [
    [theirs, s, '100'],
    [mine, m, '5'],
  ] as const) {
    const picked = pickedStyle(style, [])
    picked.quantities.set(cell, num)
    store.addStyle(picked)
  }
  await theirs.save()
  await expect(mine.save()).rejects.toThrow('请核对后再保存')
  // The refused form has taken in what the other saved: 1 + 100 + its own 5. The total and the
  // visible cells must agree, so that no piece is counted unseen.
  expect([mine.totalNum, shownOf(mine).reduce((sum, [, num]) => sum + Number(num), 0)]).toEqual([106, 106])

  // One removes what the other changes.
  const [keeper, remover] = [await open(id), await open(id)]
  remover.removeLine(0)
  await remover.save().catch(() => {})
  keeper.lines[0]?.quantities.set(s, '7')
  const before = keeper.lines.length
  await expect(keeper.save()).rejects.toThrow('您的修改还在')
  // The line comes back marked as removed, with the typed 7, instead of vanishing from the form.
  expect(keeper.lines.map(({isRemoved, count}) => [isRemoved, count])[0]).toEqual([true, 7])
  expect(keeper.lines).toHaveLength(before)
  // Saving once more puts the line back: 7 + 100 = 107. The 5 from before are missing because that
  // form was refused and never saved again.
  await keeper.save()
  expect(books.find('salesOrder', id).totalNum).toBe(107 * 10_000)
})

test('whoever changes an order after a lost answer is told that it has left, or that it has not', async () => {
  const {style, clientId, invId, s} = shop()
  // The warehouse before the lost answer and the one after it: unchanged, taken away, and added.
  const cases = [
    [invId, invId],
    [invId, undefined],
    [undefined, invId],
  ]
  for (const [before, after] of cases) {
    const store = container.resolve(AddOrderStore)
    await store.open({})
    const picked = pickedStyle(style, [])
    picked.quantities.set(s, '2')
    store.addStyle(picked)
    choose(store, 'clientId', clientId)
    choose(store, 'productInv', before)
    // The order reaches the server, but the form never hears of it and still takes itself for
    // unsaved.
    await loseAnswer(store.save)
    picked.quantities.set(s, '1')
    choose(store, 'productInv', after)
    // The form may neither create a second order nor pass over the later change in silence: it
    // says that the first version was saved.
    await expect(store.save()).rejects.toThrow('已经保存成功，之后的修改没有保存')
  }
  const {books} = app
  // Three orders of 2 pieces each. The 1 typed afterwards is in none of them.
  expect(books.where('salesOrder', {}).map(({totalNum}) => totalNum)).toEqual([20_000, 20_000, 20_000])
  // The two cases that began with a warehouse have delivered. The one chosen afterwards has caused
  // no delivery.
  expect(books.where('salesDeliver', {})).toHaveLength(2)
})

test('of two phones that deliver the last pieces one gets them, and the other is told what is left', async () => {
  const {style, clientId, invId, s, m} = shop()
  const order = container.resolve(AddOrderStore)
  await order.open({})
  const picked = pickedStyle(style, [])
  picked.quantities.set(s, '8')
  picked.quantities.set(m, '4')
  order.addStyle(picked)
  choose(order, 'clientId', clientId)
  await order.save()

  // Opens the client's delivery for a wide span of days. The warehouse is chosen before the fetch,
  // so that the lines come with its stock.
  const phone = async () => {
    const store = container.resolve(DeliverDetailStore)
    const days = {orderTimeGte: '2020-01-01', orderTimeLte: '2099-01-01'}
    store.setDelivery({clientId, clientName: '云裳', deliverType: DeliverType.byCustomer, ...days})
    await store.open({})
    choose(store, 'invId', invId)
    await store.fetchData()
    return store
  }
  // Both phones load the same 8 of S and 4 of M before either delivers.
  const [first, second] = [await phone(), await phone()]
  expect(first.totalNum).toBe(12)
  const lineOf = (store: DeliverDetailStore, cell: string) =>
    store.style?.orders?.[0]?.details.find(({spec1Id, spec2Id}) => `${spec1Id}_${spec2Id}` === cell)
  // Writes into the line itself, as its input would. The empty object satisfies the type; with no
  // line found, the number would go nowhere.
  const enter = (num: string) => Object.assign(lineOf(first, s) ?? {}, {num})
  // More than the 8 ordered and the 10 in stock: a slip of the user's own, so the message must
  // name the size and not speak of others.
  enter('11')
  const slip = await first.save().catch(error => error.message)
  expect(slip).toMatch(/S/)
  expect(slip).not.toContain('别人')
  expect(lineOf(first, s)?.num).toBe('11')
  enter('6')
  await first.save()
  await expect(second.save()).rejects.toThrow('未发数量刚刚有变动')
  // For S, 8 - 6 = 2 are still to be sent and 10 - 6 = 4 are in stock. M was delivered in full, so
  // its line is gone.
  expect([lineOf(second, s)?.num, lineOf(second, s)?.invNum, lineOf(second, m)]).toEqual([2, 4, undefined])
  // The pieces themselves may have gone elsewhere.
  const {books} = app
  const [spec1Id, spec2Id] = s.split('_').map(Number)
  const gone = {productId: style.id, spec1Id, spec2Id, num: 3}
  const other = books.save('salesOrder', {mainBean: {clientId, orderTime: '2020-01-01'}, details: [gone]}).id
  const salesOrderDetId = books.lines('salesOrder', 'details', other)[0]?.id
  // Another delivery takes 3 more of S and leaves 1 in stock, while the 2 still open on this order
  // stay as they are.
  books.save('salesDeliver', {mainBean: {clientId, invId}, details: [{salesOrderDetId, salesOrderVer: 0, num: 3}]})
  await expect(second.save()).rejects.toThrow('库存不足，还差1')
  expect([lineOf(second, s)?.num, lineOf(second, s)?.invNum]).toEqual([2, 1])
  // The same refusal again, now kept as a value, since it carries an offer to fill in what the
  // stock allows.
  const offer = await second.save().then(
    () => undefined,
    error => error,
  )
  expect(offer.title).toBe('按库存填写')
  offer.open()
  // Accepting lowers the number from 2 to the 1 in stock; nothing is sent until the next save.
  expect(lineOf(second, s)?.num).toBe(1)
  await second.save()
  // 10 pieces from the first phone, the 3 that went elsewhere, and the last 1, all in
  // ten-thousandths.
  expect(books.where('salesDeliver', {}).map(({totalNum}) => totalNum)).toEqual([100_000, 30_000, 10_000])
})

test('another warehouse leaves the style that is being delivered in view', async () => {
  const {style, clientId, invId, s} = shop()
  const {books} = app
  const [spec1Id, spec2Id] = s.split('_').map(Number)
  const {spec1Ids, spec2Ids} = style
  const other = books.save('style', {mainBean: {code: 'B1', name: '裤子', spec1Ids, spec2Ids}}).id
  // Two styles in one order, so that the second can be in view and a return to the first would be
  // noticed.
  const details = [style.id, other].map(productId => ({productId, spec1Id, spec2Id, num: 2}))
  books.save('salesOrder', {mainBean: {clientId}, details})
  const store = container.resolve(DeliverDetailStore)
  const days = {orderTimeGte: '2020-01-01', orderTimeLte: '2099-01-01'}
  store.setDelivery({clientId, clientName: '云裳', deliverType: DeliverType.byCustomer, ...days})
  await store.open({})
  choose(store, 'invId', invId)
  await store.fetchData()
  store.choose(1)
  await store.fetchData()
  const inView = store.style?.productId
  // The new warehouse holds nothing, so the stock differs while the open orders are the same.
  choose(store, 'invId', books.save('inventory', {mainBean: {name: '二号仓', typeId: 4}}).id)
  // The loaded styles are dropped before they are fetched for the new warehouse. The place and the
  // style in view have to outlast that.
  store.drop()
  await store.fetchData()
  expect([store.style?.productId, store.index]).toEqual([inView, 1])
})

test('who delivers what was ordered this week is told of older orders, and has them beside what he typed', async () => {
  const {style, clientId, invId, s, m} = shop()
  const order = (cell: string, num: number, daysAgo: number) => {
    const [spec1Id, spec2Id] = cell.split('_').map(Number)
    const orderTime = DateUtils.transferDaySinceToday(daysAgo)
    app.books.save('salesOrder', {
      mainBean: {clientId, orderTime},
      details: [{productId: style.id, spec1Id, spec2Id, num}],
    })
    return orderTime
  }
  // Just the date of the first order is kept. It lies 42 days back and outside the week, the order
  // for M inside it.
  const [longAgo] = [order(s, 5, 42), order(m, 2, 1)]
  const days = {orderTimeGte: DateUtils.transferDaySinceToday(6), orderTimeLte: DateUtils.currentDate()}
  const open = async (delivery: Partial<Delivery>) => {
    const store = container.resolve(DeliverDetailStore)
    // The days are spread last, so no caller can change the week that is looked at.
    store.setDelivery({deliverType: DeliverType.byStyle, ...delivery, ...days})
    await store.open({})
    // A separate step after opening: it looks for orders older than the chosen days and notes
    // since when they have been waiting.
    await store.lookBack()
    return store
  }
  // By style also those are found who wait for older orders alone.
  const byStyle = await open({productId: style.id})
  expect(byStyle.openSince).toBe(longAgo)

  const store = await open({clientId, clientName: '云裳', deliverType: DeliverType.byCustomer})
  choose(store, 'invId', invId)
  await store.fetchData()
  // The 2 of M from this week are listed. The 5 of S are merely announced by their date.
  expect([store.totalNum, store.openSince]).toEqual([2, longAgo])
  Object.assign(store.style?.orders?.[0]?.details[0] ?? {}, {num: '1'})
  // Here the request itself fails. What was typed and the hint about older orders must both stay,
  // so that the user can try again.
  await withBadNetwork('requests', () => expect(store.widen()).rejects.toThrow())
  expect([store.totalNum, store.openSince]).toEqual([1, longAgo])
  await store.widen()
  // The typed 1 is kept and the 5 older pieces join it. With nothing older left, the hint goes
  // away.
  expect([store.totalNum, store.openSince]).toEqual([6, undefined])
})

test('who is chosen for an order is one of those in use', async () => {
  const {clientId} = shop()
  const {books} = app
  // A flag of 0 takes the second client out of use.
  books.setFlag('client', books.save('client', {mainBean: {name: '停用客户'}}).id, 0)
  const list = container.resolve(ClientListStore)
  await list.fetchData()
  expect(list.source).toHaveLength(2)
  // Changes what the next fetch asks for, so the list has to be loaded again before it holds just
  // those in use.
  list.beginChoosing()
  await list.fetchData()
  expect(list.source.map(({id}) => id)).toEqual([clientId])
})

test('pieces of one colour and size that stand in two lines count together', () => {
  const line = {productId: 1, spec1Id: 2, spec2Id: 3, price: 5}
  // Two stored lines for the same cell, with 4 and 6 pieces: they become one style with 10 pieces
  // worth 50, and neither replaces the other.
  const styles = storedStyles([
    {...line, id: 1, num: 4},
    {...line, id: 2, num: 6},
  ])
  expect(styles.map(({count, total}) => [count, total])).toEqual([[10, 50]])
})

test('sizes stand in the order of their style, not in that of the lines', () => {
  const line = {productId: 1, spec1Id: 2, num: 1, productSpec1Ids: '2', productSpec2Ids: '5,3,4'}
  // The style lists its sizes as 5, 3, 4, and the lines come as 3, 9, 5. Size 4 has no line and is
  // left out; 9 is unknown to the style and goes to the end.
  const [style] = storedStyles([3, 9, 5].map(spec2Id => ({...line, spec2Id, qzCaption: {spec2Id: `${spec2Id}码`}})))
  expect(style?.quantities.sizes.map(({name}) => name)).toEqual(['5码', '3码', '9码'])
})

test('what there is goes to the oldest order first', () => {
  const style = new DeliveredStyle()
  // There are 7 pieces of the first size in stock and none of the second. Each line starts with
  // all that is still open on it.
  const line = (id: number, restNum: number, spec2Id = 1) => ({
    ...{id, orderVer: 0, spec1Id: 1, spec2Id, price: 1, sendNum: 0, restNum, num: restNum},
    ...{invNum: spec2Id === 1 ? 7 : 0, qzCaption: {spec1Id: '', spec2Id: ''}},
  })
  // The orders are given oldest first, and the stock is shared out in this order.
  const orders = [[line(1, 5), line(2, 3, 2)], [line(3, 4)], [line(4, 1)]]
  style.setOrders(orders.map((details, place) => ({salesOrderId: place, orderNo: '', details})))
  style.fallToStock()
  // Of the 7 the first order gets its 5, the second the remaining 2 of its 4, and the third
  // nothing. A line without stock is emptied rather than set to 0, and so is the second size.
  expect(style.orders?.map(({details}) => details.map(({num}) => num))).toEqual([[5, ''], [2], ['']])
})

test('what comes back is priced as it was last paid, until another price is typed', async () => {
  const {style, clientId, s, m} = shop()
  const {books} = app
  const [spec1Id, spec2Id] = s.split('_').map(Number)
  // The client once paid 25, while the style's sale price is 9.9. That purchase was in S and the
  // return below is in M, so the price holds for the style and not for a size.
  const details = [{productId: style.id, spec1Id, spec2Id, num: 4, price: 25}]
  books.save('salesOrder', {mainBean: {clientId}, details})
  const store = container.resolve(AddOrderStore)
  await store.open({})
  const picked = pickedStyle(style, [])
  picked.quantities.set(m, '1')
  store.addStyle(picked)
  // Switches between order and return, waits for the proposal and reads the price that then stands
  // in the line.
  const priced = async (isReturn: boolean) => {
    store.updateItemPropsForKey('isReturn', {paramValue: isReturn})
    await store.proposePrices()
    return store.lines[0]?.price
  }
  choose(store, 'clientId', clientId)
  expect([await priced(true), await priced(false)]).toEqual(['25', '9.9'])
  // Switched back before that price has come.
  expect(await Promise.all([priced(true), priced(false)])).toEqual(['9.9', '9.9'])
  // A typed price is the user's own and is no longer replaced, even where the client last paid
  // something else.
  store.lines[0]?.setPrice('20')
  expect(await priced(true)).toBe('20')
})

test('what a client sends back is typed like an order, and comes into stock when somebody has counted it', async () => {
  const {style, clientId, invId, s, m} = shop()
  const store = container.resolve(AddOrderStore)
  await store.open({})
  choose(store, 'clientId', clientId)
  store.updateItemPropsForKey('isReturn', {paramValue: true})
  expect(store.itemForKey('productInv')?.title).toBe('直接入库')
  const picked = pickedStyle(style, [])
  for (const cell of [s, m]) picked.quantities.set(cell, '3')
  store.addStyle(picked)
  // The quantities are typed as positive numbers and count against the total: 6 × 9.9 = 59.4, with
  // the sign turned.
  expect([store.totalNum, store.totalMoney]).toEqual([-6, -59.4])
  // He has got none of it here.
  const asked = await store.save().then(() => undefined, askedBy)
  expect(asked?.ids).toEqual([style.id])
  // Confirms the style for the quantities as they stand. The failed request that follows must not
  // use this up.
  store.insist({ids: [style.id]})
  await withBadNetwork('requests', () => expect(store.save()).rejects.toThrow('网络'))
  // He meant these six, and no others.
  store.lines[0]?.quantities.set(m, '30')
  // With 30 in one size the confirmation no longer fits, and the same question comes back.
  expect(await store.save().then(() => undefined, askedBy)).toEqual(asked)
  // Back at the confirmed 3 the earlier answer holds again, so the save goes through without
  // another question.
  store.lines[0]?.quantities.set(m, '3')
  const {data} = await store.save()
  const again = container.resolve(AddOrderStore)
  await again.open({id: data.id})
  again.lines[0]?.quantities.set(m, '2')
  // The stored return opens with positive numbers in its cells and is recognised as a return: 3 +
  // 2 pieces give -5.
  expect([again.isReturn, again.totalNum]).toEqual([true, -5])
  await again.save()

  const {books} = app
  const delivery = container.resolve(DeliverDetailStore)
  const day = DateUtils.currentDate()
  const range = {orderTimeGte: day, orderTimeLte: day}
  delivery.setDelivery({clientId, clientName: '云裳', deliverType: DeliverType.byCustomer, ...range})
  await delivery.open({})
  choose(delivery, 'invId', invId)
  await delivery.fetchData()
  const [back] = delivery.spuList
  // Nothing is left to send, and 5 are expected back. The delivery's own count is still 0, since
  // nobody has confirmed their arrival.
  expect([back?.restNum, back?.backNum, delivery.backNum]).toEqual([0, 5, 0])
  // Expected goods are not taken in by themselves: until somebody says that they came, there is
  // nothing to save.
  await expect(delivery.save()).rejects.toThrow('请输入数量')
  if (back?.orders?.[0]) back.takeBack(back.orders[0])
  expect([delivery.totalNum, delivery.backNum]).toEqual([0, 5])
  await delivery.save()
  // The return is booked as a delivery of -5 pieces, in ten-thousandths.
  expect(books.where('salesDeliver', {})).toMatchObject([{totalNum: -50_000}])
})
