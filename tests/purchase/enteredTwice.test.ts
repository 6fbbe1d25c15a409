/*
 * Checks which link a user is offered once a delivery turns out to be entered already, depending
 * on the rights he holds. A helper overwrites the permission ids of the shared service, then asks
 * for the way to a bill and to an order. An undefined title means that no link is offered.
 */
import {runInAction} from 'mobx'
import {expect, test} from 'vitest'
import {MaterialType} from '@/core/enums'
import {useGlobalData} from '@/core/inject'
import {permissionMap} from '@/core/permissionMap'
import {PermissionSvc} from '@/core/permissionSvc'
import {wayToEntered} from '@/purchase/enteredTwice'

const {purchaseOrder, purchaseSaleOrder} = permissionMap.workbench.fabrics

test('whoever enters a delivery twice is led to what he may read', () => {
  const waysOf = (...rights: {id: string}[]) => {
    // The service is shared, so each call replaces what the one before granted.
    runInAction(() => Object.assign(useGlobalData(PermissionSvc), {permissionIds: rights.map(({id}) => id)}))
    return ['bill', 'order'].map(
      type => wayToEntered({ids: [1], first: {id: 1, billNo: 'A1', type}}, MaterialType.Fabric)?.title,
    )
  }
  expect(waysOf(purchaseSaleOrder)).toEqual(['查看 A1', undefined])
  expect(waysOf(purchaseOrder)).toEqual(['查看 A1', '查看 A1'])
  // The extra right turns looking at the order into receiving from it; the link to the bill stays
  // as it was.
  expect(waysOf(purchaseOrder, purchaseOrder.purin)).toEqual(['查看 A1', '从 A1 入库'])
  // Who buys for plans at home.
  expect(waysOf(permissionMap.homePage.produce.fabricPuchase)).toEqual([undefined, undefined])
})
