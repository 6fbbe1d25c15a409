// @vitest-environment happy-dom

import {fireEvent, screen} from '@testing-library/react'
import {expect, test} from 'vitest'
import {BillType, DictCodes} from '@/core/enums'
import {container} from '@/core/inject'
import {FabricPurchaseListScreen} from '@/purchase/list'
import {FabricPurchaseListStore} from '@/purchase/list/purchaseListStore'
import {openPhone, openScreens} from '../shell/openScreens'

test('a list of orders begins with those of which something is still to come, one of purchase-ins with all', async () => {
  const app = await openPhone()
  // Loads a list of the given type from a newly resolved store and returns the last request sent,
  // so that the filters of the first load can be compared.
  async function firstLoad(billType: BillType) {
    const store = container.resolve(FabricPurchaseListStore)
    store.setUp(billType)
    await store.fetchData()
    return app.sent.at(-1)
  }
  expect(await firstLoad(BillType.FabricPurchaseOrder)).toMatchObject({flag: '1', receiptFlags: '0,1', pageNo: 1})
  const purchaseIns = await firstLoad(BillType.FabricPurchase)
  expect(purchaseIns).toMatchObject({flag: '1', pageNo: 1})
  // The filter has to be absent altogether, not merely empty.
  expect(purchaseIns).not.toHaveProperty('receiptFlags')
})

test('who looks for a void purchase-in line by line sees that it never came', async () => {
  const {books} = await openPhone()
  const color = books.save('dict', {mainBean: {typeId: '13002', codeName: '142#'}}).id
  const providerId = books.save('provider', {mainBean: {name: '锦绣纺织', typeId: 1}}).id
  const invId = books.save('inventory', {mainBean: {name: '面料仓', typeId: 1}}).id
  const numUnit = books.save('dict', {mainBean: {typeId: DictCodes.FabricUnit, codeName: '疋'}}).id
  const fabricId = books.save('fabric', {mainBean: {name: '毛圈布', numUnit}, details: [{colorId: color}]}).id
  // 8 at a price of 20 give the ¥160 expected in the list.
  const line = {fabricId, colorId: color, num: 8, price: 20}
  const {id, billNo} = books.save('fabricPurBill', {mainBean: {providerId, invId}, details: [line]})
  // The purchase is made void after it was saved, so its line still exists and can be found.
  books.setFlag('fabricPurBill', id, -1)

  openScreens({FabricPurchaseListScreen}).push('FabricPurchaseListScreen', {billType: BillType.FabricPurchase})
  // Switches from whole bills to single lines. The search that follows is by bill number, although
  // the hint in the field does not mention it.
  fireEvent.click(await screen.findByText('按明细'))
  const field = screen.getByPlaceholderText('输入批次、供应商、款号信息搜索')
  fireEvent.change(field, {target: {value: billNo}})
  // A change of text alone does not stand for a search here; the Enter key is sent as well.
  fireEvent.keyDown(field, {key: 'Enter'})
  // The name is matched as part of a longer text, since the line may show more beside it.
  await screen.findByText('毛圈布', {exact: false})
  expect(screen.getByText('已作废')).toBeTruthy()
  // Beside it may stand metres.
  expect(screen.getByText('8疋 / ¥160')).toBeTruthy()
})
