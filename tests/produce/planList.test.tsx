// @vitest-environment happy-dom
import {expect, test} from 'vitest'
import {BizParam, BizParamsStore} from '@/core/bizParamsStore'
import {DateUtils} from '@/core/date'
import {container, useGlobalData} from '@/core/inject'
import {ProductionPlanListStore} from '@/produce/plan-list/planListStore'
import {openPhone} from '../shell/openScreens'
import {styleToPlan} from './factory'

test('the list shows what is open, and anew only the plan that was worked on', async () => {
  const app = await openPhone()
  const {newPlan} = styleToPlan(app)
  const [first, second] = [newPlan(), newPlan()]
  const store = container.resolve(ProductionPlanListStore)
  await store.fetchData()
  const day = DateUtils.currentDate()
  expect(app.sent.at(-1)).toMatchObject({
    flags: '0,1',
    extendPartBit: 16,
    planTimeGte: DateUtils.transferDaySinceToday(29),
    planTimeLte: `${day} 23:59:59`,
    proposedDays: 'planTime',
  })
  const flags = () => store.source.map(({id, flag}) => [id, flag])
  expect(flags()).toEqual([
    [second, 0],
    [first, 0],
  ])

  for (const id of [first, second]) app.books.setFlag('producePlan', id, 1)
  store.workOn(first)
  await store.refresh()
  expect(flags()).toEqual([
    [second, 0],
    [first, 1],
  ])
  const [, plan] = store.source
  await store.finishBill(plan as NonNullable<typeof plan>)
  // It is no longer among those asked for, and stays in sight.
  await store.refresh()
  expect(flags()[1]).toEqual([first, 3])

  // Of whole numbers also what the filter leaves out is found.
  const {billNo} = app.books.find('producePlan', first)
  store.setSearchText(billNo.toLowerCase())
  await store.fetchData()
  expect(flags()).toEqual([[first, 3]])
  store.setSearchText('A1')
  await store.fetchData()
  // Who sewed last spring's style? What is finished is found, too.
  expect(flags()).toEqual([
    [second, 1],
    [first, 3],
  ])
  store.setSearchText('')

  useGlobalData(BizParamsStore).updateParam(BizParam.replenishMode, 1)
  await store.fetchData()
  expect(app.sent.at(-1)).toMatchObject({flags: 1})
  expect(app.sent.at(-1)).not.toHaveProperty('planTimeGte')
  expect(flags()).toEqual([[second, 1]])
})
