// @vitest-environment happy-dom
import {screen, waitFor} from '@testing-library/react'
import {expect, test} from 'vitest'
import {BillType} from '@/core/enums'
import {useGlobalData} from '@/core/inject'
import {runOper} from '@/produce/plan-item/actions'
import {ProductionPlanItemStore} from '@/produce/plan-item/planItemStore'
import type {PlanRow} from '@/produce/plan-item/planRow'
import {BatchPurchaseDetailScreen} from '@/purchase/batch'
import {withBadNetwork} from '../badNetwork'
import {styleToPlan} from '../produce/factory'
import {openPhone, openScreens, touch} from '../shell/openScreens'
import {openWeek, walk} from '../shell/week'

/**
 * The inputs come in document order. Where several screens are mounted together, the last value is
 * the one furthest down in the document.
 */
const valuesOf = (name: string) =>
  [...document.querySelectorAll<HTMLInputElement>(`input[aria-label="${name}"]`)].map(({value}) => value)

test('what a plan lacks is bought at what its supplier last took, not at what the fabric once cost', async () => {
  const phone = await openPhone()
  const {books} = phone
  const {newPlan, fabric, cloth, productId} = styleToPlan(phone)
  const id = newPlan()
  books.setFlag('producePlan', id, 1)
  const providerId = books.save('provider', {mainBean: {name: '锦绣', typeId: 1}}).id
  const invId = books.save('inventory', {mainBean: {name: '面料仓', typeId: 1}}).id
  books.save('fabric', {
    mainBean: {id: fabric, code: 'F1', name: '卫衣布', ver: 1},
    details: [{colorId: cloth}],
    purchaseProperties: [{providerId, price: 20}],
  })
  // The supplier's last price, 22.5, differs from the 20 kept with the fabric, so the value on the
  // screen shows which of the two was taken.
  books.save('fabricPurOrder', {
    mainBean: {providerId, invId},
    details: [{fabricId: fabric, colorId: cloth, num: 1, price: 22.5}],
  })
  const navigation = openScreens({BatchPurchaseDetailScreen})
  // Runs the action as the plan list would. It is called twice: with the dosage the plan was made
  // with, and again after the style has changed.
  const buy = () =>
    runOper('fabricPurchase', {
      item: {id} as PlanRow,
      store: useGlobalData(ProductionPlanItemStore),
      navigation: navigation as never,
    })
  await buy()
  await waitFor(() => expect(valuesOf('单价')).toEqual(['22.5']))
  navigation.goBack()

  // The style takes more since: also then. A metre has been ordered.
  const {ver} = books.find('style', productId)
  // The lines are read back and sent whole, with nothing but the dosage altered, and with the
  // style's current version.
  const fabrics = books.lines('style', 'fabrics', productId).map(line => ({...line, dosage: 3}))
  books.save('style', {mainBean: {id: productId, ver}, fabrics}, {keepsAll: true})
  await buy()
  await touch('使用新用量')
  // The last input of either name is looked at, whatever else is still mounted. The 29 is what
  // remains of 30, ten times the new dosage of 3, after the one metre ordered above.
  await waitFor(() => expect([valuesOf('单价'), valuesOf('数量')].map(all => all.at(-1))).toEqual(['22.5', '29']))
})

test('garments cost what their supplier asked last, also where they were chosen before him or another one was', async () => {
  const week = await openWeek()
  const {books, id} = week
  // One earlier purchase from either supplier, of the same garment and at different prices: 25 and
  // 18.
  for (const [name, price] of [
    ['甲', 25],
    ['乙', 18],
  ] as const) {
    const providerId = books.save('provider', {mainBean: {name, typeId: 3}}).id
    const details = [{productId: id('U'), spec1Id: id('R'), spec2Id: id('M'), num: 1, price}]
    books.save('garmentPurBill', {mainBean: {providerId, invId: id('GW')}, details})
  }
  // The garment and its number are entered before there is a supplier, so the price can be
  // proposed only once he is chosen at the end.
  const steps = '选择款号 > U > 数量=3 > 确认 > 完成 > *供应商请选择 > 甲 > 确定'
  await walk(week, 'ProductPurInScreen', undefined, steps)
  await waitFor(() => expect(valuesOf('单价')).toEqual(['25']))
  // The same one again is no other.
  await touch('*供应商甲')
  await screen.findByText('乙')
  await touch('甲')
  // The field is found by a label that includes the chosen name. This loop can therefore start
  // only if picking the same supplier again has left him in place.
  for (const name of ['*供应商甲', '乙', '确定']) await touch(name)
  await waitFor(() => expect(valuesOf('单价')).toEqual(['18']))
})

test('what an order awaits goes on in its receipt, or is saved once the user says that it is something else', async () => {
  const week = await openWeek()
  const {books, id} = week
  // Counts bills with flag 1. The tests compare with the number found at the start, since the week
  // may bring bills of its own.
  const bills = () => books.where('fabricPurBill', {flag: 1})
  const before = bills().length
  // Fills in a purchase without an order and presses save, then waits for the message that an
  // order still awaits these goods. What is done about that message is left to the caller.
  const enter = async (number: string, num: number) => {
    const steps = `*供应商请选择 > S > 供应商单号=${number} > 选择面料 > K > 数量/kg=${num} > 添加 > 完成 > 保存`
    await walk(week, 'FabricPurchaseScreen', () => ({billType: BillType.FabricPurchase}), steps)
    await screen.findByText(/还在等这些货/)
  }
  await enter('a 1', 2)
  const {billNo} = books.find('fabricPurOrder', id('KO'))
  await touch(`从 ${billNo} 入库`)
  await screen.findByText(`${billNo} · S`)
  // What was typed stands there, and no longer where it could be saved once more.
  const typed = () => ['供应商单号', '采购数/kg'].map(valuesOf)
  // Two forms are mounted: the first value of the supplier's number belongs to the one left
  // behind, now empty, the second to the receipt. The quantity is found once, so the old form has
  // lost its line.
  await waitFor(() => expect(typed()).toEqual([['', 'a 1'], ['2']]))
  await touch('保存')
  await waitFor(() => expect(bills()).toHaveLength(before + 1))
  // Quantities are stored in ten-thousandths: the 2 that was typed becomes 20000.
  expect(bills().at(-1)).toMatchObject({relBillId: id('KO'), partnerBillNo: 'a 1', totalNum: 20000})

  await enter('a 2', 1)
  // Here the request gets through and its answer is lost, so the user sees a network error
  // although the bill exists.
  await withBadNetwork('answers', async () => {
    await touch('仍要保存')
    await screen.findByText(/网络/)
  })
  await touch('确定')
  // It has been saved, and is not taken for another delivery.
  await touch('保存')
  await waitFor(() => expect(screen.queryByText(/已经录入过/)).toBeNull())
  // Saving again ends in one success message, not in the question about a number that was entered
  // before.
  await waitFor(() => expect(screen.queryAllByText('操作成功')).toHaveLength(1))
  // One bill came from the receipt and one from the second entry; the repeated save has added
  // none.
  expect(bills()).toHaveLength(before + 2)
})
