// @vitest-environment happy-dom
import {waitFor} from '@testing-library/react'
import {expect, test} from 'vitest'
import {useGlobalData} from '@/core/inject'
import {runOper} from '@/produce/plan-item/actions'
import {ProductionPlanItemStore} from '@/produce/plan-item/planItemStore'
import type {PlanRow} from '@/produce/plan-item/planRow'
import {BatchPurchaseDetailScreen} from '@/purchase/batch'
import {styleToPlan} from '../produce/factory'
import {openPhone, openScreens, touch} from '../shell/openScreens'
import {openWeek, walk} from '../shell/week'

const valuesOf = (name: string) =>
  [...document.querySelectorAll<HTMLInputElement>(`input[aria-label="${name}"]`)].map(({value}) => value)

test('what a plan lacks is bought at what its supplier last took, not at what the fabric once cost', async () => {
  const phone = await openPhone()
  const {books} = phone
  const {newPlan, fabric, cloth} = styleToPlan(phone)
  const id = newPlan()
  books.setFlag('producePlan', id, 1)
  const providerId = books.save('provider', {mainBean: {name: '锦绣', typeId: 1}}).id
  const invId = books.save('inventory', {mainBean: {name: '面料仓', typeId: 1}}).id
  books.save('fabric', {
    mainBean: {id: fabric, code: 'F1', name: '卫衣布', ver: 1},
    details: [{colorId: cloth}],
    purchaseProperties: [{providerId, price: 20}],
  })
  books.save('fabricPurOrder', {
    mainBean: {providerId, invId},
    details: [{fabricId: fabric, colorId: cloth, num: 1, price: 22.5}],
  })
  const navigation = openScreens({BatchPurchaseDetailScreen})
  await runOper('fabricPurchase', {
    item: {id} as PlanRow,
    store: useGlobalData(ProductionPlanItemStore),
    navigation: navigation as never,
  })
  await waitFor(() => expect(valuesOf('单价')).toEqual(['22.5']))
})

test('garments cost what their supplier asked last, also where they were chosen before him or another one was', async () => {
  const week = await openWeek()
  const {books, id} = week
  for (const [name, price] of [
    ['甲', 25],
    ['乙', 18],
  ] as const) {
    const providerId = books.save('provider', {mainBean: {name, typeId: 3}}).id
    const details = [{productId: id('U'), spec1Id: id('R'), spec2Id: id('M'), num: 1, price}]
    books.save('garmentPurBill', {mainBean: {providerId, invId: id('GW')}, details})
  }
  const steps = '选择款号 > U > 数量=3 > 确认 > 完成 > *供应商请选择 > 甲 > 确定'
  await walk(week, 'ProductPurInScreen', undefined, steps)
  await waitFor(() => expect(valuesOf('单价')).toEqual(['25']))
  for (const name of ['*供应商甲', '乙', '确定']) await touch(name)
  await waitFor(() => expect(valuesOf('单价')).toEqual(['18']))
})
