// @vitest-environment happy-dom

import {expect, test} from 'vitest'
import {BillType} from '@/core/enums'
import {container} from '@/core/inject'
import {FabricPurchaseListStore} from '@/purchase/list/purchaseListStore'
import {openPhone} from '../shell/openScreens'

test('a list of orders begins with those of which something is still to come, one of purchase-ins with all', async () => {
  const app = await openPhone()
  async function firstLoad(billType: BillType) {
    const store = container.resolve(FabricPurchaseListStore)
    store.setUp(billType)
    await store.fetchData()
    return app.sent.at(-1)
  }
  expect(await firstLoad(BillType.FabricPurchaseOrder)).toMatchObject({flag: '1', receiptFlags: '0,1', pageNo: 1})
  const purchaseIns = await firstLoad(BillType.FabricPurchase)
  expect(purchaseIns).toMatchObject({flag: '1', pageNo: 1})
  expect(purchaseIns).not.toHaveProperty('receiptFlags')
})
