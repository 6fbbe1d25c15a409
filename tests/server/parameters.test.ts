/*
 * Sends requests to a test factory and checks how its settings, company details and upgrade
 * notices are answered. Tests that need a factory make their own through testFactory. Settings are
 * read and written with the pair from parametersOf, which goes through the server's requests,
 * while books puts cloth, stock and other records in place directly. Steps inside a test build on
 * one another: many refusals hold only until a later step has moved stock, changed a rate or ended
 * a plan, so moving a line can change what the next one proves.
 */
import {mkdtempSync, rmSync, writeFileSync} from 'node:fs'
import {tmpdir} from 'node:os'
import {dirname} from 'node:path'
import {afterEach, expect, test, vi} from 'vitest'
import {DictCodes} from '@/core/enums'
import {isNewer, noticesIn} from '../../server/outside/notices'
import {seed} from '../../server/seed'
import type {Row} from '../../server/store/db'
import {sql} from '../../server/store/db'
import {today} from '../../server/time'
import {checkSums, testFactory} from './factory'

/**
 * Reads the factory's own unitId once, so that set can name it as owner by default. Passing a
 * third argument to set is how a test tries another owner.
 */
function parametersOf({answer, sessionId, db}: ReturnType<typeof testFactory>) {
  const unitId = db.get(sql`select unitId from factory`)?.unitId
  // A negative code becomes an exception carrying the server's msg, which lets the tests match
  // refusals with toThrow.
  const request = (apiKey: string, fields: Row) => {
    const {code, msg, data} = answer({apiKey, sessionId, ...fields})
    if (code < 0) throw new Error(msg)
    return data
  }
  const get = (codes: string) =>
    request('qz-fac-erp-config-param-getParamVals', {codes, domainKind: 'business', ownerKind: '7'})
  const set = (code: string, val: string, ownerId = unitId) =>
    request('qz-fac-erp-config-param-saveOwnerVal', {
      jsonParam: {ownerKind: '7', data: [{code, domainKind: 'business', ownerId, val}]},
    })
  return {get, set}
}

// Stubbed variables belong to the process and not to a factory, so without this they would still
// be set in the tests that follow.
afterEach(() => vi.unstubAllEnvs())

test("the workers' mini program is the installation's, and cards open it", () => {
  const {answer, sessionId} = testFactory()
  const codes = 'hfn_dadurad_worker_mp_app_id,hfn_dadurad_worker_mp_user_name'
  const read = () =>
    answer({apiKey: 'qz-fac-erp-config-param-getParamVals', sessionId, codes, domainKind: 'system', ownerKind: '1'})
      .data
  // The factory exists before the variables are stubbed, and the same read finds them afterwards.
  // So the environment has to be looked up at each request; values kept from the start would leave
  // the second answer empty.
  expect(read()).toEqual({})
  vi.stubEnv('MINI_PROGRAM_ID', 'wx1')
  vi.stubEnv('MINI_PROGRAM_NAME', 'gh_1')
  expect(read()).toEqual({hfn_dadurad_worker_mp_app_id: 'wx1', hfn_dadurad_worker_mp_user_name: 'gh_1'})
  const card = answer({apiKey: 'qz-fact-erp-wx-getMpInviterShareParam', sessionId, jsonParam: '{}'}).data
  expect(card).toMatchObject({userName: 'gh_1', path: card.webPageUrl, miniProgramType: 0})
})

test('what the factory works with is chosen once', () => {
  const factory = testFactory()
  const {ask} = factory
  const {get, set} = parametersOf(factory)
  const code = 'type_of_production_item'
  // An unknown code is left out of the answer and doesn't make the whole request fail.
  expect(get(`${code},fabric_label_name,unheard_of`)).toEqual({[code]: '0', fabric_label_name: '面料'})
  expect(() => set(code, '4')).toThrow('没有这个选项')
  expect(() => set(code, '2', 'another')).toThrow('本厂')
  set(code, '2')
  expect(() => set(code, '3')).toThrow('不能修改')
  // Saving the value that is already chosen passes, so a repeated request does no harm; only a
  // different one is refused.
  set(code, '2')
  // Nobody has set this label yet, so it follows the production type: 面料 under '0', 毛纱 under '2'.
  // Once it is set below, the given text wins.
  expect(get(`${code},fabric_label_name`)).toEqual({[code]: '2', fabric_label_name: '毛纱'})
  // So it reads wherever the server writes, but for names that somebody has given.
  expect(ask('direct-codes', {domain: 'domainInventoryType'}).options[0]).toEqual({code: 1, value: '毛纱仓'})
  const settings = ask('config-param-findProductParams', {readOnly: 0}).rows
  expect(settings.map((row: Row) => row.name)).toContain('毛纱库存区分批次')
  expect(JSON.stringify(ask('func-tree'))).toContain('毛纱库存')
  expect(JSON.stringify([settings, ask('func-tree')])).not.toContain('面料')
  // The first call creates the inventory and the second must fail. Its message has to quote 旧面料仓
  // unchanged, although the server's own wording now says 毛纱.
  const twice = () => ask('inventory-save', {jsonParam: {name: '旧面料仓', typeId: 1}})
  twice()
  expect(twice).toThrow('“旧面料仓”已存在')
  expect(() => ask('mat-fabric-saveFull', {jsonParam: {mainBean: {}}})).toThrow('毛纱名称')
  set('fabric_label_name', '纱线')
  expect(get('fabric_label_name')).toEqual({fabric_label_name: '纱线'})
})

test('the settings screen lists what may be changed, with its present value', () => {
  const factory = testFactory()
  const {set} = parametersOf(factory)
  // Asks again on each call, so value sees what has just been saved and not the list the loop
  // started from.
  const rows = (): Row[] => factory.ask('config-param-findProductParams', {readOnly: 0}).rows
  const value = (code: string) => rows().find(row => row.code === code)?.val
  expect(rows().map(row => row.code)).not.toContain('type_of_production_item')
  for (const {code, inputType, opts} of rows()) {
    // Picks a value that the row accepts: '1' for input type 4, otherwise the last option, or free
    // text where there are no options.
    const next = inputType === 4 ? '1' : (opts?.at(-1).optVal ?? '布料')
    set(code, next)
    expect(value(code)).toBe(next)
  }
  // The loop has moved the unit to its last option, 码; an untouched factory answers 米.
  expect(factory.ask('config-param-getFabricBaseNumUnit', {wrapper: true}).codeName).toBe('码')

  // Who only knits has no cloth to convert.
  const offered = rows().length
  // The number of rows is taken before the type changes, since the choice itself shortens the list
  // by two.
  set('type_of_production_item', '2')
  expect(rows()).toHaveLength(offered - 2)
})

test('cloth that is converted stays in its unit, also where that is no longer the first one', () => {
  const factory = testFactory()
  const {books, ask} = factory
  const {set} = parametersOf(factory)
  const unit = () => ask('config-param-getFabricBaseNumUnit', {wrapper: true}).codeName
  set('enable_fabric_pur_in_unit_conversion', '1')
  const [metre] = books.where('dict', {typeId: DictCodes.FabricUnit, codeName: '米'})
  // Disabling the unit in use must not make the setting fall through to the next one, as existing
  // quantities are counted in it.
  books.setFlag('dict', metre?.id ?? 0, 0)
  expect(unit()).toBe('米')

  // Four metres to the kilogram aren't four yards.
  const [kilogram, yard] = ['千克', '码'].map(
    codeName => books.where('dict', {typeId: DictCodes.FabricUnit, codeName})[0]?.id,
  )
  const {id} = books.save('fabric', {mainBean: {name: '汗布', typeId: 1, numUnit: kilogram, stockConversionRate: 4}})
  set('fabric_base_num_unit', String(yard))
  expect(books.find('fabric', id).stockConversionRate).toBeNull()
  // What a factory was given once is used up, though the books still have it there.
  const [invId, providerId, colorId] = [
    books.save('inventory', {mainBean: {name: '布仓', typeId: 1}}).id,
    books.save('processingFactory', {mainBean: {name: '恒达', typeId: 1}}).id,
    books.save('dict', {mainBean: {typeId: '13002', codeName: 'x'}}).id,
  ]
  // These 8 are first received into the inventory, where they block a change of unit, and then
  // issued in full to the processing factory, which frees it again.
  const details = [{matId: id, spec1Id: colorId, num: 8}]
  books.save('fabric', {mainBean: {id}, details: [{colorId}]}, {keepsAll: true})
  books.save('invInOut', {mainBean: {matType: 1, inOutType: 1, invId}, details})
  expect(() => set('fabric_base_num_unit', String(kilogram))).toThrow('“布仓”还有“汗布”')
  books.save('materialIssue', {mainBean: {matType: 1, providerId, invId}, details})
  // And those who turn back have them again.
  books.setFlag('dict', metre?.id ?? 0, 1)
  set('fabric_base_num_unit', String(metre?.id))
  // The rate comes back as it was entered: 4 is stored in millionths.
  expect(books.find('fabric', id).stockConversionRate).toBe(4_000_000)
})

test('garments take the same cloth, whatever it is counted in', () => {
  const factory = testFactory()
  const {books, ask} = factory
  const {set} = parametersOf(factory)
  // Returns a function and not a result, so the same helper can be handed to toThrow or called at
  // once.
  const convert = (isOn: boolean) => () => set('enable_fabric_pur_in_unit_conversion', isOn ? '1' : '0')
  const [kilogram, yard] = ['千克', '码'].map(
    codeName => books.where('dict', {typeId: DictCodes.FabricUnit, codeName})[0]?.id,
  )
  const entry = (typeId: string) => books.save('dict', {mainBean: {typeId, codeName: 'x'}}).id
  const [spec1Id, spec2Id, colorId] = [entry(DictCodes.Color), entry(DictCodes.Size), entry('13002')]
  const fabricId = books.save('fabric', {mainBean: {name: '汗布', numUnit: kilogram}, details: [{colorId}]}).id
  const product = {name: 'T', spec1Ids: spec1Id, spec2Ids: spec2Id}
  const fabrics = [{fabricId, colorId, dosage: 0.375}]
  const productId = ask('mat-product-saveFull', {jsonParam: {product, fabrics}}).id
  const products = [{spec1Id, spec2Id, num: 10}]
  const plan = ask('produce-plan-saveFull', {
    jsonParam: {producePlan: {productId, plannedDeliveryDate: today()}, products},
  }).id
  // The plan holds its own dosage beside the style's, and a conversion has to change both.
  const taken = () => [
    books.lines('style', 'fabrics', productId)[0]?.dosage,
    books.lines('producePlan', 'fabrics', plan)[0]?.dosage,
  ]
  // Without a rate the dosage can't be recalculated, so the switch is refused while a style uses
  // the cloth.
  expect(convert(true)).toThrow('款号T使用的“汗布”没有换算率')
  books.save('fabric', {mainBean: {id: fabricId, stockConversionRate: 4}}, {keepsAll: true})
  convert(true)()
  // 0.375 per garment times a rate of 4 is 1.5, stored as 1_500_000 millionths.
  expect(taken()).toEqual([1_500_000, 1_500_000])
  expect(() => set('fabric_base_num_unit', String(yard))).toThrow('款号T的用量按现在的单位计算')

  // Cloth at a factory is converted too, and what a plan has used, once it has ended.
  const invId = books.save('inventory', {mainBean: {name: '布仓', typeId: 1}}).id
  const F = books.save('processingFactory', {mainBean: {name: 'F', typeId: 1}}).id
  const providerId = books.save('provider', {mainBean: {name: 'S', typeId: 1}}).id
  const goods = {fabricId, colorId, num: 2, originalNum: 2, price: 1}
  ask('fabric-pur-bill-saveBill', {jsonParam: {mainBean: {providerId, invId}, details: [goods]}})
  expect(convert(false)).toThrow('“布仓”还有“汗布”')
  ask('produce-plan-makeEffective', {id: plan})
  const issue = {producePlanId: plan, invId, providerId: F, invInoutType: '0'}
  // Overrides num but keeps originalNum: 8 in the converted unit are the 2 that were bought, at a
  // rate of 4.
  ask('fabric-taken-bill-saveFull', {jsonParam: {mainBean: issue, details: [{...goods, num: 8}]}})
  expect(convert(false)).toThrow('已领用“汗布”')
  // Whoever disables the factory is told what it has, and still finds it to take that back.
  expect(ask('processing-factory-get', {id: F}).stockNames).toBe('汗布')
  ask('processing-factory-disable', {id: F})
  const offered = (more: Row) => ask('processing-factory-list', more).rows.map((row: Row) => row.id)
  // A list limited to flag 1 drops the disabled factory, while asking with the plan still brings
  // it.
  expect([offered({flag: 1}), offered({withPlan: plan})]).toEqual([[], [F]])
  // Until the plan has ended, its issued cloth blocks the switch, so this must come before the
  // loop.
  ask('produce-plan-finish', {id: plan})
  const atFactory = () => books.db.get(sql`select num from stock where holder = ${F}`)?.num
  // Conversion is on at this point, so it goes off first and then on again. The 8 at the factory
  // become 2 and return to 8, in ten-thousandths, and the dosages go from 1.5 to 0.375 and back
  // without loss.
  for (const [isOn, dosage, num] of [
    [false, 375_000, 20_000],
    [true, 1_500_000, 80_000],
  ] as const) {
    convert(isOn)()
    expect([taken(), atFactory()]).toEqual([[dosage, dosage], num])
  }
  checkSums(books.db)
})

test('company and notices', () => {
  const {answer, ask, house, sessionId} = testFactory()
  ask('company-info-save', {jsonParam: {companyName: '南口制衣厂', headDocId: ''}})
  expect(ask('company-info-get')).toMatchObject({companyName: '南口制衣厂'})
  expect(() => ask('company-info-save', {jsonParam: {headDocId: 'other'}})).toThrow('图片不存在')
  // The refused save has left the earlier name in place.
  expect(ask('company-info-get').companyName).toBe('南口制衣厂')

  expect(ask('checkUpgrade', {productVersion: '1.9.3'})).toEqual({})
  expect(answer({apiKey: 'qz-market-getExamUrl', sessionId})).toMatchObject({code: 0, data: {}})
  // Replaced while the factory is running, so notices must be fetched per request. 1.10.0 has to
  // count as newer than 1.9.3, which comparing them as text would get wrong.
  house.notices = () => ({
    upgrade: {version: '1.10.0', content: '更快了', noticemethod: 1, androidupgradeurl: 'updates/app.apk'},
  })
  // The notice gives a relative path, and the address passed with the request is what makes it
  // complete.
  const {upgradeBean} = answer(
    {apiKey: 'qz-fact-erp-checkUpgrade', sessionId, productVersion: '1.9.3'},
    {address: 'http://a/', ip: ''},
  ).data
  expect(upgradeBean).toMatchObject({content: '更快了', androidupgradeurl: 'http://a/updates/app.apk'})
  const iphone = {productCode: 'hfnVuzavadIOS', productVersion: '1.9.3'}
  expect(ask('checkUpgrade', iphone), 'its store has no newer one').toEqual({})
  // The reverse case: with only an iOS link, the iPhone is told and Android isn't.
  house.notices = () => ({upgrade: {version: '1.10.0', noticemethod: 2, iosupgradeurl: 'https://store.example/app'}})
  expect(ask('checkUpgrade', iphone).upgradeBean.iosupgradeurl).toBe('https://store.example/app')
  expect(ask('checkUpgrade', {...iphone, productCode: 'hfnVuzavadAndroid'})).toEqual({})
  for (const productVersion of ['1.10', '1.10.0', '2.0']) expect(ask('checkUpgrade', {productVersion})).toEqual({})
})

test('notices that were written wrong are told once, and trouble no phone', () => {
  const file = `${mkdtempSync(`${tmpdir()}/notices-`)}/notices.json`
  const told: string[] = []
  const notices = noticesIn(file, trouble => told.push(trouble))
  // A file that doesn't exist means no notices and isn't reported, as the count of told below
  // confirms.
  expect(notices()).toEqual({})
  // The first text is broken JSON, the second valid JSON that isn't an object. Each is read twice
  // but reported once, which gives two entries in told.
  for (const text of ['{"upgrade": {"version": "1.1.0",}}', '"1.1.0"']) {
    writeFileSync(file, text)
    expect([notices(), notices()]).toEqual([{}, {}])
  }
  expect(told).toEqual([expect.stringContaining(file), expect.stringContaining(file)])
  // JSON.parse rejects a leading byte order mark, so it must be removed first, and a version
  // written as a number must still be comparable.
  writeFileSync(file, '\uFEFF{"upgrade": {"version": 1.1}}')
  expect(isNewer(notices().upgrade?.version ?? '', '1.0')).toBe(true)
  rmSync(dirname(file), {recursive: true})
})

test('an empty factory answers like a full one', () => {
  const [empty, full] = [testFactory(), testFactory(':memory:', seed)]
  const lists: [string, Row?][] = [
    ['produce-plan-findBill', {pageNo: 1, pageSize: 4, flags: '0,1', wrapper: 'true', extendPartBit: 16}],
    ['mat-product-list', {pageNo: 1, pageSize: 20, flag: 1, wrapper: 'true', orderBy: 'createdDate desc'}],
    ['overdue-getOverdueList', {pageSize: 1}],
    ['client-order-demand-listBySpu', {pageNo: 1, pageSize: 20}],
    ['inv-matProductInvSkuRealTime', {matId: 1, pageSize: 0}],
  ]
  for (const [operation, query] of lists) expect(empty.ask(operation, query)).toMatchObject({rows: [], total: 0})
  // The fifth query has a pageSize of 0, so it is left out where rows are required.
  for (const [operation, query] of lists.slice(0, 4)) expect(full.ask(operation, query).rows.length).toBeGreaterThan(0)
  expect(empty.ask('inv-invRealTimeSum')).toMatchObject({fabricInvNum: 0, accessoriesInvNum: 0, matProductInvNum: 0})
  expect(empty.ask('client-order-demand-getWaitHandleSpuCount')).toEqual({val: 0})
  expect(empty.ask('config-param-getFabricBaseNumUnit')).toMatchObject({codeName: '米'})
})
