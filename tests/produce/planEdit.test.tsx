// @vitest-environment happy-dom
import {beforeEach, expect, test, vi} from 'vitest'
import {alert, alertConfirm} from '@/component/dialogs/alert'
import {BizParam, BizParamsStore} from '@/core/bizParamsStore'
import {container, getContainer, setModule, useGlobalData} from '@/core/inject'
import {permissionMap} from '@/core/permissionMap'
import {PermissionSvc} from '@/core/permissionSvc'
import {MatEditModuleStore} from '@/material'
import {MatMaterialSettingStore} from '@/material/material-settings/settingStore'
import {ProductionPlanDetailStore} from '@/produce/plan-detail/planDetailStore'
import {ProductionPlanEditStore} from '@/produce/plan-edit/planEditStore'
import {sql} from '../../server/store/db'
import {loseAnswer} from '../badNetwork'
import {openPhone, type Phone} from '../shell/openScreens'
import {styleToPlan} from './factory'

vi.mock('@/component/dialogs/alert', () => ({alert: vi.fn(async () => {}), alertConfirm: vi.fn()}))

/**
 * Opened anew before each test. ordered() reads the plan records without any filter, so the
 * expected lists hold only if no earlier test has left records behind.
 */
let app: Phone
beforeEach(async () => {
  app = await openPhone()
})

/** An editor whose user chooses these records, one after the other, wherever he is sent. */
function editor(...choices: object[]) {
  // A fresh symbol for each call, and a child container with its own singleton below: two editors
  // in one test are two stores that share no typed quantities, as on two phones.
  setModule(MatEditModuleStore, Symbol('test'))
  const module = getContainer(MatEditModuleStore)
  const store = module
    .createChildContainer()
    .registerSingleton(ProductionPlanEditStore)
    .resolve(ProductionPlanEditStore)
  // The screen's name is ignored, and the next choice goes straight to the handler that came with
  // the navigation. Each visit uses up one choice, also one that is later declined or fails to
  // save, so a test must list them in the order of the visits and repeat a record that is chosen
  // twice. Once the list is used up, the handler gets undefined.
  const push = vi.fn((_screen, {selectedHandler}: any) => selectedHandler.handler(choices.shift()))
  store.setNavigation({push, goBack: () => {}})
  return store
}
/**
 * Matched by its ending, since the keys carry a longer prefix, as in
 * qz-fact-erp-mat-product-saveFull. The order of sending is kept, so at(-1) is the latest request.
 */
const sentTo = (operation: string) => app.sent.filter(({apiKey}) => apiKey.endsWith(operation))
/**
 * Sets the parameter twice, in the server's books and in what the phone remembers. Tests that need
 * the two to disagree change the phone's value alone afterwards.
 */
const param = (code: BizParam) => {
  app.books.save('parameter', {mainBean: {code, val: '1'}})
  useGlobalData(BizParamsStore).updateParam(code, 1)
}
/**
 * Quantities are stored in ten-thousandths: 12 pieces stand as 120000 and come out as 12. Ordering
 * by id gives the records in the order in which they were made, which the expected lists rely on.
 */
const ordered = () =>
  app.house.db.all(sql`select planId, totalNum / 10000 num, flag from planRecord order by id`).map(row => ({...row}))

test('a plan by quantity is made once, whatever becomes of the answer', async () => {
  const {productId, colors, sizes, flow} = styleToPlan(app)
  const store = editor({id: productId})
  await store.open()
  await expect(store.save()).rejects.toThrow('请先选择要生产的款号!')
  // Typed before a style is chosen; it must survive the choosing, for it is looked for in the
  // request further down.
  store.updateItemPropsForKey('remark', {value: '急', paramValue: '急'})
  await store.chooseStyle()
  expect(store.isProductCanProduce).toBe(true)
  const [black, white] = colors
  store.quantities.set(`${black}_${sizes[0]}`, '7')
  // Replaces the 7 of the line above. Typing a fraction is accepted; it is save() that refuses it
  // and names the colour and size of the cell.
  store.quantities.set(`${black}_${sizes[0]}`, '7.9')
  store.quantities.set(`${black}_${sizes[1]}`, '0')
  store.quantities.set(`${white}_${sizes[1]}`, '5')
  await expect(store.save()).rejects.toThrow('黑色 S：请输入整数')
  store.quantities.set(`${black}_${sizes[0]}`, '7')

  // The method is handed over without its store, so save has to work unbound. Nothing is changed
  // before the second save, which therefore repeats the same plan: one record of 7 + 5 = 12 must
  // remain, not two.
  await loseAnswer(store.save)
  await store.save()
  const {jsonParam, hashKey} = sentTo('plan-saveFull').at(-1)
  expect(hashKey).toBeTruthy()
  expect(jsonParam.producePlan).toMatchObject({
    ...{productId, urgencyFlag: '1', remark: '急', produceMethod: '1', inputType: '1', processesFlowId: flow},
  })
  // Both keys have to be absent when no client's order and no measured fabric is involved; an
  // empty list would fail here too.
  expect(jsonParam).not.toHaveProperty('orderDemandIds')
  expect(jsonParam).not.toHaveProperty('inputFabrics')
  // Three cells were filled, but the one with 0 makes no line.
  expect(jsonParam.products.map(({num}: {num: string}) => num)).toEqual(['7', '5'])
  expect(ordered()).toMatchObject([{num: 12}])
})

test('a colour that the style got after its fabrics is named before it is planned without any', async () => {
  const {productId, colors, sizes} = styleToPlan(app)
  const [black, white] = colors.map(color => `${color}_${sizes[0]}`) as [string, string]
  // Written past the style's own saving: the style keeps both colours, while only the first still
  // has fabric lines.
  app.books.db.run(sql`delete from style_fabrics where productSpec1Id = ${colors[1]}`)
  const store = editor({id: productId})
  await store.open()
  await store.chooseStyle()
  store.quantities.set(black, '5')
  // The warning follows what is typed. With 5 black pieces the other colour doesn't matter; as
  // soon as 7 white ones are wanted, its name appears. It is a warning only, so the plan can be
  // made in both cases.
  expect([store.colorsWithoutFabric, store.isProductCanProduce]).toEqual([[], true])
  store.quantities.set(white, '7')
  expect([store.colorsWithoutFabric, store.isProductCanProduce]).toEqual([['本白'], true])
  // Other sections may be shown as well; what counts is that the warning has a section of its own
  // beside the quantities.
  expect(store.enabledSource.map(({key}) => key)).toEqual(expect.arrayContaining(['quantities', 'noFabric']))
})

test('what is typed after a lost answer counts, and nothing counts twice', async () => {
  const {productId, colors, sizes} = styleToPlan(app)
  const [black, white] = colors.map(color => `${color}_${sizes[0]}`) as [string, string]
  // Leaves out records that no longer count. As toMatchObject compares the length of arrays too,
  // one surplus valid record would fail the test.
  const valid = () => ordered().filter(({flag}) => flag > 0)
  const store = editor({id: productId}, {id: productId})
  await store.open()
  await store.chooseStyle()
  store.quantities.set(black, '5')
  await loseAnswer(store.save)
  // The first attempt, with 5, may have been stored although no answer came. The next save has to
  // end at 5 + 7 = 12 in all; adding the new state to the stored one would give 17.
  store.quantities.set(white, '7')
  await store.save()
  expect(valid()).toMatchObject([{num: 12}])
  const {planId} = valid()[0] ?? {}

  await store.open({id: planId})
  // The same with a plan that exists: what is typed here is added to it. The 1 is replaced by the
  // 2, not joined by it, and the 12 from before stays untouched.
  store.quantities.set(black, '1')
  await loseAnswer(store.save)
  store.quantities.set(black, '2')
  await store.save()
  expect(valid()).toMatchObject([{num: 12}, {planId, num: 2}])

  // For another plan by then: both are made.
  await store.open({id: planId})
  store.quantities.set(black, '3')
  await loseAnswer(store.save)
  // The store turns to a new plan while the fate of the 3 is unknown. That 3 belongs to the plan
  // left behind, so the 4 must not replace it. The first save after the change stops and asks for
  // another press, the second one makes the new plan, and 3 and 4 both remain.
  await store.open()
  await store.chooseStyle()
  store.quantities.set(black, '4')
  await expect(store.save()).rejects.toThrow('再点一次保存')
  await store.save()
  expect(valid().map(({num}) => num)).toEqual([12, 2, 3, 4])
})

test('who may add to a plan, and not change what was added, is told that it was saved', async () => {
  const {newPlan, colors, sizes} = styleToPlan(app)
  const rights = useGlobalData(PermissionSvc)
  const {replenish} = permissionMap.homePage.produce
  // Takes away the one right that replacing the lost quantity would need; adding to a plan still
  // works without it.
  rights.permissionIds = rights.permissionIds.filter(id => id !== replenish.id)
  const store = editor()
  await store.open({id: newPlan(5)})
  store.quantities.set(`${colors[0]}_${sizes[0]}`, '1')
  await loseAnswer(store.save)
  store.quantities.set(`${colors[0]}_${sizes[0]}`, '2')
  // The 1 had arrived and can't be exchanged for the 2 by this user. An error that sounded like a
  // failure would lead him to add the pieces again, so the message says that the first was saved.
  // The records stay 5 and 1.
  await expect(store.save()).rejects.toThrow('已经保存成功，之后的修改没有保存')
  expect(ordered().map(({num}) => num)).toEqual([5, 1])
})

test('two people add the same to a plan: the later one is told, and adds his own if he means it', async () => {
  const {newPlan, colors, sizes} = styleToPlan(app)
  const planId = newPlan(5)
  // Both editors open the plan while it stands at 5, so the second one knows nothing of the 20
  // added by the first.
  const [first, second] = [editor(), editor()]
  for (const store of [first, second]) {
    await store.open({id: planId})
    store.quantities.set(`${colors[0]}_${sizes[0]}`, '20')
  }
  await first.save()
  // The total in the message is 5 + 20 = 25. This refusal writes nothing, as the next line checks,
  // but the editor remembers it: the same save pressed again counts as consent and adds a second
  // 20.
  await expect(second.save()).rejects.toThrow('刚刚有人给这张计划补了单，现在共下单25件')
  expect(ordered().map(({num}) => num)).toEqual([5, 20])
  await second.save()
  expect(ordered().map(({num}) => num)).toEqual([5, 20, 20])
})

test('where a style has one plan, further orders are added to it', async () => {
  const {productId, colors, sizes, newPlan} = styleToPlan(app)
  // With this parameter a style that has an open plan gets no second one. Choosing the style leads
  // to the existing plan, after a question to the user.
  param(BizParam.replenishMode)
  const planId = newPlan(10)
  const cell = `${colors[0]}_${sizes[0]}`
  const store = editor({id: productId}, {id: productId})
  await store.open()

  vi.mocked(alertConfirm).mockResolvedValue(false)
  await store.chooseStyle()
  // Declining leaves no style behind, and the choice is used up; the editor was therefore given
  // the same style twice.
  expect(store.style).toBeUndefined()
  vi.mocked(alertConfirm).mockResolvedValue(true)
  await store.chooseStyle()
  expect(store.plan).toMatchObject({id: planId})
  // The ten pieces already planned are not put into the grid. What is typed there is the addition
  // alone, so copying them would order them again on saving.
  expect(store.quantities.total).toBe(0)
  store.quantities.set(cell, '3')
  await store.save()

  // Clients' orders are added without a question; two for one cell are one quantity.
  const client = app.books.save('client', {mainBean: {name: '门店'}}).id
  const local = {localSpuId: productId, localSpec1Id: colors[0], localSpec2Id: sizes[0]}
  const demands = [2, 4].map(num => app.books.save('orderDemand', {mainBean: {clientId: client, num, ...local}}).id)
  // The amounts repeat those of the saved demands, 2 for the first and 4 for the second, and both
  // point at the same colour and size.
  const skus = demands.map((id, i) => ({id, colorId: colors[0] ?? 0, spec: sizes[0] ?? 0, num: String(2 * i + 2)}))
  const again = editor()
  await again.open({orderInfo: {productId, clientId: client, clientName: '门店', skus}})
  // 2 + 4 in one cell. The request below carries one line of 6 but the ids of both demands, so
  // that each is settled.
  expect(again.quantities.cells.get(cell)).toBe('6')
  await again.save()
  expect(sentTo('replenishPlan').at(-1).jsonParam).toMatchObject({
    mainBean: {planId, clientId: client},
    orderDemandIds: demands,
    details: [{num: '6', productSkuId: expect.anything()}],
  })
  expect(ordered()).toEqual([10, 3, 6].map(num => ({planId, num, flag: 1})))

  // Two phones begin the style's only plan at once: the later one adds to it.
  app.books.setFlag('producePlan', planId, 3)
  const late = editor({id: productId})
  await late.open()
  await late.chooseStyle()
  late.quantities.set(cell, '8')
  const newest = newPlan(1)
  // Nor has its phone heard that styles have one plan only.
  useGlobalData(BizParamsStore).updateParam(BizParam.replenishMode, '0')
  await expect(late.save()).rejects.toThrow('补到那张计划单')
  await late.save()
  expect(ordered().at(-1)).toEqual({planId: newest, num: 8, flag: 1})
})

test('a plan by material sends what the server works out, never beside other fabric', async () => {
  const {productId, sizes, fabric} = styleToPlan(app)
  param(BizParam.produceByFabric)
  const store = editor({id: productId})
  await store.open()
  await store.chooseStyle()
  expect(store.productionMode).toBe('1')
  store.setMode('2')
  expect(store.fabrics).toMatchObject([{fabricId: fabric, num: ''}])
  // Copies the rows with another amount and leaves the store's own rows alone, so that only
  // fetchProduceNumByFabricList changes what the store holds.
  const of = (num: string) => store.fabrics.map(row => ({...row, num}))
  const rates = sizes.map(sizeId => ({sizeId: String(sizeId), rate: 1}))
  await expect(store.save()).rejects.toThrow('请先设置面料数量')
  // With equal rates for four sizes, 40 gives 5 of each, 20 pieces in all, hence 2 of fabric for a
  // piece. One full set of sizes takes 8, which is why 1 is refused below and 8 makes exactly 4
  // pieces.
  await store.fetchProduceNumByFabricList(of('40'), rates, {})
  expect(store.makeable.map(({num}) => num)).toEqual([5, 5, 5, 5])
  await expect(store.fetchProduceNumByFabricList(of('1'), rates, {})).rejects.toThrow('面料不足，无法生产')
  // A calculation that fails also voids the one before it. If the result for 40 were kept, the
  // plan could be saved with numbers that don't belong to the amount last entered.
  await expect(store.save()).rejects.toThrow('请先设置面料数量')
  await store.fetchProduceNumByFabricList(of('8'), rates, {})
  // Turned off on another phone meanwhile.
  useGlobalData(BizParamsStore).updateParam(BizParam.produceByFabric, '0')
  // The amounts were worked out while the mode was allowed. Saving still sends them with inputType
  // 2, though this phone has since heard that the mode is off.
  await store.save()
  expect(sentTo('plan-saveFull').at(-1).jsonParam).toMatchObject({
    producePlan: {inputType: '2'},
    inputFabrics: [{fabricId: fabric, num: '8'}],
    sizeRates: rates,
  })
  expect(ordered()).toMatchObject([{num: 4}])

  // What is added to the plan takes what the plan takes, whatever its style says by now.
  const {mainBean, ...lines} = app.books.get('style', productId)
  // Doubles what a piece takes, but in the style only. For the plan 8 must go on making 1 of each
  // size; by the style's new figure it would no longer be enough for a full set.
  const fabrics = lines.fabrics.map((line: object) => ({...line, dosage: 4}))
  app.books.save('style', {...lines, mainBean, fabrics})
  const {planId} = ordered()[0] ?? {}
  const more = editor()
  await more.open({id: planId})
  expect(more.productionMode).toBe('2')
  await more.fetchProduceNumByFabricList(
    more.fabrics.map(row => ({...row, num: '8'})),
    rates,
    {},
  )
  expect(more.makeable.map(({num}) => num)).toEqual([1, 1, 1, 1])
  await more.save()
  expect(ordered()).toMatchObject([{num: 4}, {num: 4}])
})

test('a missing process flow is saved in the style, and what was typed stays', async () => {
  // The style lacks its processes and its fabrics at once, so that the two gaps can be closed one
  // at a time.
  const {productId, flow, colors, sizes} = styleToPlan(app, {processesFlowId: null}, {processes: [], fabrics: []})
  const store = editor({id: productId}, {id: flow, name: '全流程'}, {id: flow, name: '全流程'})
  await store.open()
  await store.chooseStyle()
  // saveState is 3 while both are missing, and becomes 2 further down when the processes are there
  // and only the materials lack. Ignoring the materials lets the plan be made but leaves the state
  // as it is.
  expect([store.saveState, store.isProductCanProduce]).toEqual([3, false])
  store.ignoreMaterials(true)
  expect(store.isProductCanProduce).toBe(true)
  const cell = `${colors[0]}_${sizes[0]}`
  store.quantities.set(cell, '8')

  const save = 'qz-fact-erp-mat-product-saveFull'
  // Puts a refusal in place of the server's reply for this one request, until the entry is deleted
  // again.
  app.answers[save] = {code: -1, msg: '服务器维护中'}
  await store.editProcessFlow()
  // The failure is shown in a notice instead of being thrown. The flow that was picked stays on
  // the screen, while the state remains 3 because the style didn't get it.
  expect(vi.mocked(alert).mock.lastCall?.[0]).toBe('服务器维护中')
  expect([store.saveState, store.processFlow?.id]).toEqual([3, flow])
  delete app.answers[save]
  await store.editProcessFlow()
  expect([store.saveState, store.isProductCanProduce, store.quantities.get(cell)]).toEqual([2, true, '8'])
  // Choosing the one flow has written its two processes into the style as lines.
  expect(app.books.lines('style', 'processes', productId)).toHaveLength(2)
})

test('a style whose processes were chosen one by one lacks nothing', async () => {
  // The style has no flow but keeps the process lines it gets by default; those lines alone must
  // satisfy the check, hence state 0.
  const {productId, colors, sizes} = styleToPlan(app, {processesFlowId: null})
  const store = editor({id: productId})
  await store.open()
  await store.chooseStyle()
  expect([store.saveState, store.isProductCanProduce]).toEqual([0, true])
  store.quantities.set(`${colors[0]}_${sizes[0]}`, '8')
  await store.save()
  const {planId = 0} = ordered()[0] ?? {}
  expect(app.books.lines('producePlan', 'processes', planId)).toHaveLength(2)
  const detail = container.resolve(ProductionPlanDetailStore)
  await detail.open(planId)
  expect(detail.isSentOut).toBe(true)
})

test('what is maintained on the way takes nothing else from the style', async () => {
  const {books} = app
  const entry = (typeId: string, codeName: string) => books.save('dict', {mainBean: {typeId, codeName}}).id
  const thread = books.save('accessories', {
    mainBean: {name: '拉链', spec1Ids: String(entry('13009', '15mm')), spec2Ids: String(entry('13014', '黑'))},
  })
  const product = {processesFlowId: null, overallAttrition: 0.035, accessoriesSplitSpecs: 1}
  const {productId, flow, colors, sizes} = styleToPlan(app, product, {processes: []})
  // The dosage changes with colour and size: the second colour in the first size has 2 × 1 + 0 + 1
  // = 3. Lines that are merged or evened out on the way would show.
  const accessories = colors.flatMap((productSpec1Id, color) =>
    sizes.map((productSpec2Id, size) => ({
      ...{accessoriesId: thread.id, productSpec1Id, productSpec2Id},
      dosage: 2 * color + size + 1,
    })),
  )
  // Compared as text, so that the order of the lines and the type of each value count too: 1 and
  // '1' would differ.
  const read = () => {
    const {mainBean, fabrics, accessories} = books.get('style', productId)
    const {overallAttrition, accessoriesSplitSpecs} = mainBean
    return JSON.stringify({overallAttrition, accessoriesSplitSpecs, fabrics, accessories})
  }
  const style = books.get('style', productId)
  const area = entry('13018', '领口')
  const fabrics = style.fabrics.map((line: object) => ({...line, dosageArea: area}))
  books.save('style', {...style, fabrics, accessories})
  const before = read()

  const store = editor({id: productId}, {id: flow, name: '全流程'})
  await store.open()
  await store.chooseStyle()
  await store.editProcessFlow()
  expect(store.saveState).toBe(0)
  expect(read()).toBe(before)

  let params: any
  // From here on a navigation is only recorded and not answered. editMaterials() stays pending
  // until its completionHandler is called, so it must not be awaited before that.
  store.setNavigation({push: (_screen, given) => (params = given), goBack: () => {}})
  const edited = store.editMaterials()
  await vi.waitFor(() => expect(params).toBeDefined())
  const settings = getContainer(MatEditModuleStore).resolve(MatMaterialSettingStore)
  // The settings are loaded and saved without a change in between. Whatever differs in the style
  // afterwards was lost or altered on the way.
  settings.setUp(params.weightsSource, params.weights)
  params.completionHandler(...settings.save())
  await edited
  // One request for the flow and one for the materials. Without this count an edit that sent
  // nothing would pass the comparison as well.
  expect(sentTo('mat-product-saveFull')).toHaveLength(2)
  expect(read()).toBe(before)
})

test('orders that a colleague has planned meanwhile go, what was typed stays, and what isn’t made waits', async () => {
  const {productId, colors, sizes} = styleToPlan(app)
  const [first = 0, second = 0] = colors
  const [size = 0, other = 0] = sizes
  const client = app.books.save('client', {mainBean: {name: '门店'}}).id
  const cells = [
    [first, size],
    [second, size],
    [first, other],
  ] as const
  const demands = cells.map(
    ([localSpec1Id, localSpec2Id], i) =>
      app.books.save('orderDemand', {
        mainBean: {clientId: client, num: i + 1, localSpuId: productId, localSpec1Id, localSpec2Id},
      }).id,
  )
  const skus = cells.map(([colorId, spec], i) => ({id: demands[i], colorId, spec, num: String(i + 1)}))
  const [mine, theirs] = [editor(), editor()]
  await mine.open({orderInfo: {productId, skus}})
  await theirs.open({orderInfo: {productId, skus: skus.slice(0, 1)}})
  // The urgency may still be on its way when open() has returned, so saving waits until both
  // editors have it.
  for (const store of [mine, theirs])
    await vi.waitFor(() => expect(store.itemPropsForKey('urgencyFlag', 'paramValue')).toBeTruthy())
  await theirs.save()

  // Raises the second order from 2 to 9 and empties the third. The first cell is left as the
  // client ordered it, and that order has been planned by the colleague.
  mine.quantities.set(`${second}_${size}`, '9')
  mine.quantities.set(`${first}_${other}`, '')
  await expect(mine.save()).rejects.toThrow('有订单刚刚由别人处理过')
  // The colleague's order has left the grid and the emptied cell makes no line, so the 9 remains.
  // The order behind the emptied cell is not settled by the save; its flag is still 0 at the end.
  expect(mine.quantities.toLines().map(({num}) => num)).toEqual(['9'])
  await mine.save()
  expect(ordered().map(({num}) => num)).toEqual([1, 9])
  expect(demands.map(id => app.books.find('orderDemand', id ?? 0).flag)).toEqual([1, 1, 0])
})
