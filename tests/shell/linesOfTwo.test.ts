// @vitest-environment happy-dom
import {expect, test} from 'vitest'
import {SizeGroupDetailStore} from '@/basedata/size-group/sizeGroupStores'
import type {EditStore} from '@/component/screens/edit-screen'
import {BillType, MaterialType} from '@/core/enums'
import {container} from '@/core/inject'
import {ProductPurInStore} from '@/inventory/garment-purchase/productPurInStore'
import {MaterialDetailStore} from '@/material/material-detail/materialDetailStore'
import {ProcessReceiveStore} from '@/process/process-bill/receiveStore'
import {ProcessOutSourceStore} from '@/process/process-bill/sendStore'
import {ProduceRecordEditStore} from '@/produce/plan-records/recordStores'
import {PurchaseBillStore} from '@/purchase/bill/purchaseBillStore'
import {AddOrderStore} from '@/sales/order/orderStore'
import {loseAnswer} from '../badNetwork'
import {openWeek, type Week} from './week'

/**
 * Tests what is told when two people edit the same record and the other one saves first. Each row
 * of `forms` names a store, the record to open, what either side types and the text expected. The
 * first test opens the record twice, saves the other's changes, and expects the own save to be
 * refused once with that text and then to go through. The second does the same for a purchase bill
 * whose first save reached the server but whose answer was lost. The order is essential: both
 * copies must be open before either is saved.
 */
type Form<S> = {
  Store: new (...args: any[]) => S
  id: (id: Week['id'], books: Week['books']) => number
  setUp?: (store: S, id: Week['id'], books: Week['books']) => unknown
  /** What the quicker one makes of it, and the other. */
  theirs: (store: S, cell: string, id: Week['id']) => unknown
  mine: (store: S, cell: string) => unknown
  told: string
}
/**
 * The type of the store is inferred from `Store`, so the callbacks of a row are checked against
 * that store. The cast then drops it, so that rows for different stores fit into one table.
 */
const form = <S extends EditStore<any, any, any>>(table: Form<S>) => table as unknown as Form<EditStore<any, any, any>>

/**
 * Sets the price on every row; an empty `num` leaves the quantities alone.
 */
const line = (store: {materialLines: PurchaseBillStore['materialLines']}, num: string, price: string) => {
  const {rows, set} = store.materialLines
  for (const row of rows) {
    set(row, 'price', price)
    if (num) set(row, 'num', num)
  }
}

const forms = {
  采购入库: form({
    Store: PurchaseBillStore,
    id: id => id('K3'),
    setUp: store => store.setUp(BillType.FabricPurchase),
    theirs: store => line(store, '', '90'),
    // The quantity 4 typed here is not in the text expected: the other one did not touch it, so
    // there is nothing to tell about it.
    mine: store => line(store, '4', '100'),
    told: 'K b色 单价：21 → 90（您改为：100）',
  }),
  采购订单: form({
    Store: PurchaseBillStore,
    id: id => id('KO'),
    setUp: store => store.setUp(BillType.FabricPurchaseOrder),
    theirs: store => line(store, '', '90'),
    // Both colours went from 20 to 90 and to 100 here, so they share one line with their names
    // joined.
    mine: store => line(store, '', '100'),
    told: 'K r色、b色 单价：20 → 90（您改为：100）',
  }),
  成衣采购: form({
    Store: ProductPurInStore,
    id: id => id('U1'),
    theirs: store => line(store, '13', '30'),
    // The quantity was 12 already, so typing 12 is no change of one's own, and the text has no
    // part about what was typed here.
    mine: store => line(store, '12', '31'),
    told: '裤 R色 M色 数量：12 → 13',
  }),
  销售单: form({
    Store: AddOrderStore,
    id: id => id('D1'),
    theirs(store, cell) {
      store.lines[0]?.setPrice('95')
      // The other one changes two things and gets two lines. Only the price was also changed here,
      // so only that line carries the own value.
      store.lines[0]?.quantities.set(cell, '5')
    },
    mine: store => store.lines[0]?.setPrice('85'),
    told: '销售价：90 → 95（您改为：85）\nR色 M色：3 → 5',
  }),
  外发单: form({
    Store: ProcessOutSourceStore,
    // The bill is made on the spot with a quantity of 12 in one cell, which the two sides then
    // turn into 13 and 14.
    id: (id, books) => {
      const work = {producePlanId: id('Q'), processId: id('sewing'), processVuzavadId: id('F'), price: 5}
      return books.save('processOutBill', {mainBean: work, details: [{spec1Id: id('R'), spec2Id: id('M'), num: 12}]}).id
    },
    setUp: store => store.setWork({id: 1}),
    theirs: (store, cell) => store.outsourceItems[0]?.quantities.set(cell, '13'),
    mine: (store, cell) => store.outsourceItems[0]?.quantities.set(cell, '14'),
    told: 'R色 M色：12 → 13（您改为：14）',
  }),
  收货单: form({
    Store: ProcessReceiveStore,
    id: id => id('G2'),
    // The cell had no value before, and the text says so in a word instead of showing a zero.
    theirs: (store, cell) => store.qualities.defective.set(cell, '1'),
    mine: (store, cell) => store.qualities.defective.set(cell, '2'),
    told: '次品 R色 M色：空 → 1（您改为：2）',
  }),
  下单记录: form({
    Store: ProduceRecordEditStore,
    // The record has no name of its own in the week, so it is looked up by its plan.
    id: (id, books) => books.where('planRecord', {planId: id('P')})[0]?.id ?? 0,
    setUp: (store, id, books) =>
      store.setPlanned({
        style: {spec1Ids: String(id('R')), spec1Names: 'R色', spec2Ids: String(id('M')), spec2Names: 'M色'},
        skus: books.lines('style', 'skus', id('T')) as never,
      }),
    theirs: (store, cell) => store.quantities.set(cell, '21'),
    mine: (store, cell) => store.quantities.set(cell, '22'),
    told: 'R色 M色：20 → 21（您改为：22）',
  }),
  辅料: form({
    Store: MaterialDetailStore,
    id: (id, books) =>
      books.save(
        'accessories',
        {mainBean: {id: id('Z')}, purchaseProperties: [{providerId: id('X')}]},
        {keepsAll: true},
      ).id,
    setUp: store => store.setUp(MaterialType.Accessories),
    // `setPrices` takes the whole list, so the specs are copied with just the price replaced.
    theirs: store => store.setPrices(store.specs.map(spec => ({...spec, price: '8'}))),
    mine: store => store.setPrices(store.specs.map(spec => ({...spec, price: '7'}))),
    told: '15mm 价格：9 → 8（您改为：7）',
  }),
  尺码组: form({
    Store: SizeGroupDetailStore,
    id: (id, books) =>
      books.save('dictGroup', {
        mainBean: {groupName: '童装', typeId: '605'},
        details: [{codeValue: id('M')}],
      }).id,
    // The other one adds a size while the name is changed here. The two do not meet, so the text
    // tells the new list of sizes without an own value.
    theirs: (store, _, id) => store.addLines([{codeValue: id('L')}]),
    mine: store => store.updateItemPropsForKey('groupName', {value: '男童'}),
    told: '明细：M色 → M色、L色',
  }),
}

test.each(Object.entries(forms))(
  '%s: what somebody else has changed in its lines is told, with what was typed here',
  async (_, table) => {
    const {books, id: idOf} = await openWeek()
    const id = table.id(idOf, books)
    // Quantities are kept by colour id and size id joined with an underscore.
    const cell = `${idOf('R')}_${idOf('M')}`
    const open = async () => {
      const store = container.resolve(table.Store)
      // The setup comes before `open`, as it tells some stores what kind of record they are to
      // load.
      await table.setUp?.(store, idOf, books)
      await store.open({id})
      return store
    }
    // Both hold the record as it was before either save. Opened later, the own copy would already
    // contain the other's changes and nothing would be refused.
    const [mine, theirs] = [await open(), await open()]
    table.theirs(theirs, cell, idOf)
    await theirs.save()
    table.mine(mine, cell)
    await expect(mine.save()).rejects.toThrow(`别人刚刚修改了这条记录：\n${table.told}\n您的修改还在，请核对后再保存`)
    // Nothing is typed in between, yet this save goes through: the refusal counts as having told
    // the news, and the same changes are not held up twice.
    await mine.save()
  },
)

test.each(['direct', 'for an order'])(
  'after a lost answer only what others have changed since then is told: %s',
  async way => {
    const {books, id} = await openWeek()
    const open = async (billId?: number, billType = BillType.FabricPurchase) => {
      const store = container.resolve(PurchaseBillStore)
      store.setUp(billType)
      await store.open({id: billId})
      return store
    }
    const isDirect = way === 'direct'
    // The direct bill starts as an empty form, while the other is filled from the order KO.
    const mine = isDirect ? await open() : await open(id('KO'), BillType.FabricPurchaseOrderPurin)
    if (isDirect) {
      const known = (await open(id('K3'))).materialLines.toLines()
      // Nothing was typed for the second colour.
      const nums = ['5', '']
      // Every known row becomes two new lines without an id: the first keeps its colour and gets
      // the quantity 5, the second gets the colour r and no quantity. For the first, `i` is 0, and
      // spreading 0 adds nothing.
      const lines = known.flatMap(row =>
        nums.map((num, i) => ({...row, id: undefined, num, ...(i && {spec1Id: id('r')})})),
      )
      mine.materialLines.add(lines)
      mine.updateItemPropsForKey('providerId', {value: 'X', paramValue: id('X')})
      mine.updateItemPropsForKey('invId', {value: 'MW', paramValue: id('MW')})
    }
    // The bill has been saved, but this form has not heard of it. That is why the id is taken from
    // the books below, as the newest bill.
    await loseAnswer(mine.save)
    const billId = books.where('fabricPurBill', {}).at(-1)?.id ?? 0
    const theirs = await open(billId)
    const {rows, set} = theirs.materialLines
    for (const row of rows) set(row, 'price', '90.00')
    await theirs.save()
    // Only the first row is changed here, so in the bill with two rows the second keeps the
    // other's price.
    const [changed] = mine.materialLines.rows
    if (changed) set(changed, 'price', '100')
    mine.updateItemPropsForKey('remark', {value: '急'})
    const error = await mine.save().catch(error => error.message)
    // The direct bill has one line to tell, since the colour without a quantity was not saved. For
    // the order the first colour shows both prices and the second only the other's.
    const news = isDirect
      ? ['K b色 单价：21 → 90（您改为：100）']
      : ['K r色 单价：20 → 90（您改为：100）', 'K b色 单价：20 → 90']
    // The whole text is compared, so nothing that the lost save itself wrote may turn up as
    // somebody else's change.
    expect(error).toBe(['别人刚刚修改了这条记录：', ...news, '您的修改还在，请核对后再保存'].join('\n'))
    await mine.save()
    expect(books.find('fabricPurBill', billId).remark).toBe('急')
    // The books keep prices in ten-thousandths, so 100 is stored as 1000000.
    const prices = books.lines('fabricPurBill', 'details', billId).map(({price}) => Number(price) / 10_000)
    // The last save merges the two: 100 was typed here, and 90 stays where nothing was typed.
    expect(prices).toEqual(isDirect ? [100] : [100, 90])
  },
)
