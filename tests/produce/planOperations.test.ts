// @vitest-environment happy-dom
import {expect, test} from 'vitest'
import {container, useGlobalData} from '@/core/inject'
import {appStorage} from '@/core/storage'
import {PrintStore} from '@/print/printStore'
import {PrintFenFaCardStore} from '@/produce/plan-operations/fenFaCardStore'
import {ProductionPlanModifyStore} from '@/produce/plan-operations/modifySheet'
import {refusal} from '../shell/appWithServer'
import {openPhone} from '../shell/openScreens'
import {styleToPlan} from './factory'

test('a plan’s header can be changed only once it is there, and what is emptied is gone', async () => {
  const phone = await openPhone()
  const {books, answers} = phone
  const id = styleToPlan(phone).newPlan(10, {remark: '先做黑色', outCroppingBillNo: 'C7'})
  const store = container.resolve(ProductionPlanModifyStore)
  const read = 'qz-fact-erp-produce-plan-getFull'
  answers[read] = refusal
  // A failed reading leaves the store without a header. Saving must then refuse, or the empty
  // fields would be written over those of the plan.
  await expect(store.open({id})).rejects.toThrow()
  await expect(store.save()).rejects.toThrow('还没有加载')
  delete answers[read]
  await store.open({id})
  // Emptying a field has to reach the books as null. The other field is not touched and must come
  // back unchanged, so the save may not clear it along the way.
  store.updateItemPropsForKey('remark', {value: ''})
  await store.save()
  expect(books.find('producePlan', id)).toMatchObject({remark: null, outCroppingBillNo: 'C7'})
})

test('cards printed lower what is proposed next; the size of a bundle is kept after a print that succeeds', async () => {
  const phone = await openPhone()
  const {books, answers, sent} = phone
  const {newPlan, productId, colors, sizes} = styleToPlan(phone)
  const producePlanId = newPlan(30)
  books.setFlag('producePlan', producePlanId, 1)
  const printStore = useGlobalData(PrintStore)
  const [process] = books.where('process', {name: '裁剪'})
  const factory = books.save('processingFactory', {mainBean: {name: '南口', typeId: 1, processIds: process?.id}}).id
  const cell = `${colors[0]}_${sizes[0]}`
  const open = async () => {
    const store = container.resolve(PrintFenFaCardStore)
    store.setPlan({producePlanId, productId})
    await store.open()
    return store
  }
  const store = await open()
  // Ten is the size of a bundle while none has been remembered, and 30 is the whole planned
  // quantity, as no card has been printed yet.
  expect([store.num, store.quantities.get(cell)]).toEqual([10, '30'])
  const {length} = sent
  // Without a printer nothing is sent, and the user is asked instead of told.
  await expect(store.save()).rejects.toThrow(/^$/)
  const config = {connectTypeId: 4, params: {proxyId: '8'}}
  const {id} = books.save('printConfig', {mainBean: config})
  Object.assign(printStore, {printerConfigs: [{id, ...config}]})
  await expect(store.save()).rejects.toThrow('请先选择工序1的工序以及加工厂!')
  // Neither the missing printer nor the missing process may cost a request; both are noticed
  // before anything is sent.
  expect(sent).toHaveLength(length)

  store.processes = [{processId: process?.id, vuzavadId: factory}]
  store.quantities.set(cell, '24')
  store.setNum(12)
  const print = 'qz-fact-erp-produce-printDisCard'
  answers[print] = refusal
  await expect(store.save()).rejects.toThrow(refusal.msg)
  // The 12 was typed, but its print failed, so a newly opened store must still propose 10.
  expect((await open()).num).toBe(10)
  delete answers[print]
  await store.save()
  expect(await appStorage.load({key: 'vuzavad-fenfacard-num'})).toBe(12)
  const next = await open()
  // 30 planned less 24 printed leaves 6, and the 12 is proposed now that a print with it has
  // succeeded.
  expect([next.num, next.quantities.get(cell)]).toEqual([12, '6'])

  // Two phones with the same six: the later one is told, and what it had typed itself stays.
  const late = await open()
  // Each store gets a list of its own; a shared one would let a change in one show in the other.
  for (const phone of [next, late]) phone.processes = [...store.processes]
  await next.save()
  // Both had 6 on the screen, and the first print used them up. The refusal also empties the
  // proposed cell.
  await expect(late.save()).rejects.toThrow('还可以打印0件')
  expect(late.quantities.get(cell)).toBe('')

  // One is lost: who types its pieces is asked, and gets another.
  expect(late.extraQuestion.message).toBe('')
  // Nothing is left to print, so any number typed here goes beyond the plan. That calls for a
  // question, not a refusal, and save() then goes through.
  late.quantities.set(cell, '12')
  expect(late.extraQuestion).toMatchObject({message: expect.stringContaining('黑色 S')})
  await late.save()
  // More has been printed than planned by now: 24 + 6 + 12 = 42 against 30. The cell stays blank
  // instead of proposing a negative number.
  expect((await open()).quantities.get(cell)).toBeFalsy()
})
