import {autorun} from 'mobx'
import {afterEach, beforeEach, describe, expect, test, vi} from 'vitest'
import {ProductListApi} from '@/core/api'
import {BizParam, BizParamsStore} from '@/core/bizParamsStore'
import {CacheSvc} from '@/core/cacheSvc'
import {clearGlobalData, useGlobalData} from '@/core/inject'
import {permissionMap} from '@/core/permissionMap'
import {PermissionSvc} from '@/core/permissionSvc'
import {request} from '@/core/request/client'
import {PermissionCtrlBitOptions, SensitiveSvc} from '@/core/sensitiveSvc'

/** What the server is asked, and the `data` it answers with; without any it can't be reached. */
const sent: any[] = []
let data: unknown

beforeEach(() => {
  sent.length = 0
  vi.stubGlobal('qxlog', vi.fn())
  request.setRequestConfig({baseURL: 'http://server/'})
  vi.stubGlobal('fetch', async (_: string, {body}: {body: string}) => {
    sent.push(JSON.parse(body))
    if (data === undefined) throw new TypeError('no network')
    return new Response(JSON.stringify({code: 0, data}))
  })
})
afterEach(clearGlobalData)

describe('business parameters', () => {
  test('are asked for in two requests, and their flags are exact texts', async () => {
    const params = useGlobalData(BizParamsStore)
    const flags = () => [params.isKnit, params.isIndustryInit, params.isIndustryBoth, params.isEnableBatchNo]
    expect(flags()).toEqual([false, true, false, false])
    expect([params.mainMaterialName, params.fabricBaseNumUnit]).toEqual(['面料', {value: '', name: ''}])

    data = {type_of_production_item: '0', fabric_label_name: '布', enable_fabric_batch_stock: '1'}
    await params.fetchBizParam()
    expect(flags()).toEqual([false, false, false, true])
    expect(params.mainMaterialName).toBe('布')
    data = {hfn_dadurad_worker_mp_app_id: 'wx1'}
    await params.fetchSysParam()
    expect([params.miniProgramAppId, params.mainMaterialName]).toEqual(['wx1', '布'])
    expect(sent.map(({codes, domainKind, ownerKind}) => [codes.split(',').length, domainKind, ownerKind])).toEqual([
      [8, 'business', '7'],
      [2, 'system', '1'],
    ])

    data = {type_of_production_item: 0, fabric_label_name: '', enable_fabric_batch_stock: 1}
    await params.fetchBizParam()
    expect(flags()).toEqual([false, true, false, false])
    expect(params.mainMaterialName).toBe('面料')
    data = {codeValue: '3'}
    await params.fetchFabricBaseNumUnit()
    expect(params.fabricBaseNumUnit).toEqual({value: '3', name: ''})
  })

  test('cloth is kept in the base unit only while it is converted', async () => {
    const params = useGlobalData(BizParamsStore)
    data = {codeValue: '1', codeName: '米'}
    await params.fetchFabricBaseNumUnit()
    const units = () => [1, 2].map(typeId => params.fabricStockUnit({typeId, qzCaption: {numUnit: '千克'}}))
    expect(units()).toEqual(['千克', '千克'])
    params.updateParam(BizParam.fabricUnitConversion, 1)
    expect(units()).toEqual(['米', '千克'])
  })

  test('change the screens at once, survive a failed load and go with the session', async () => {
    const params = useGlobalData(BizParamsStore)
    const drawn: boolean[] = []
    const stop = autorun(() => drawn.push(params.isIndustryBoth))
    params.updateParam(BizParam.productionType, 3)
    data = undefined
    await expect(params.fetchBizParam()).rejects.toThrow('网络不可用')
    stop()
    expect(drawn).toEqual([false, true])
    clearGlobalData()
    expect(useGlobalData(BizParamsStore).isIndustryBoth).toBe(false)
  })
})

describe('the functions of a role', () => {
  test('have different ids, three with a foreign prefix', () => {
    const ids: string[] = []
    const foreign: string[] = []
    const walk = (entries: object, parentId?: string) => {
      for (const entry of Object.values(entries)) {
        if (typeof entry === 'string') continue
        ids.push(entry.id)
        if (parentId && !entry.id.startsWith(`${parentId}-`)) foreign.push(entry.id)
        walk(entry, entry.id)
      }
    }
    walk(permissionMap)
    expect(ids.filter((id, place) => ids.indexOf(id) !== place)).toEqual([])
    expect(foreign.sort()).toEqual(['2000-10-40', '2000-10-50', '2010-40-50-4'])
    const {workbench, dashboard, statistics} = permissionMap
    expect([
      workbench.inv.invInOut.out.add.id,
      workbench.basic.accessoriesColor.id,
      workbench.basic.colorManger.add.id,
      dashboard.Attrition.id,
      statistics.fabricSum.fabrictRank.id,
    ]).toEqual(['2000-10-40-10-1', '2010-10-190', '2010-10-10-1', '2013-2', '2015-30-10'])
  })

  test('are granted one by one, and a new list replaces the old one', async () => {
    const rights = useGlobalData(PermissionSvc)
    const {basic} = permissionMap.workbench
    const drawn: boolean[] = []
    const stop = autorun(() => drawn.push(rights.hasPermission(basic.colorManger.id)))
    data = {rows: ['2010-10-10']}
    await rights.loadPermissionIds()
    expect([basic.id, basic.colorManger.add.id].map(rights.hasPermission)).toEqual([false, false])

    data = {funcCodes: ['2015']}
    expect(await rights.loadUserPermissionIdsByRole(4)).toEqual(['2015'])
    data = undefined
    await expect(rights.loadPermissionIds()).rejects.toThrow('网络不可用')
    expect(drawn).toEqual([false, true])
    data = {}
    await rights.loadPermissionIds()
    stop()
    expect(drawn).toEqual([false, true, false])
  })
})

test('a sensitive column is shown only to whom the loaded rights allow it', async () => {
  const columns = useGlobalData(SensitiveSvc)
  const {READ, ADD_WRITE, EDIT_WRITE} = PermissionCtrlBitOptions
  const granted = (column = 'costPrice') =>
    [READ, ADD_WRITE, EDIT_WRITE].filter(right => columns.isNotSensitive(ProductListApi, column, right))
  const load = (ctrlBit?: number) => {
    data = ctrlBit === undefined ? {} : {rows: [{apiColumn: 'costPrice', ctrlBit}]}
    return columns.getApiColumnConfig(ProductListApi)
  }
  expect(granted()).toEqual([])
  await load(7)
  expect(granted()).toEqual([READ, ADD_WRITE, EDIT_WRITE])
  expect(granted('salePrice')).toEqual([])
  await load(2)
  expect(granted()).toEqual([ADD_WRITE])
  await load()
  expect(granted(), 'an answer without rows changes nothing').toEqual([ADD_WRITE])
  await load(0)
  expect(granted()).toEqual([])
  await expect(columns.getApiColumnConfig('')).rejects.toThrow('apiKey is required!')
  expect(sent.every(({targetApiKey}) => targetApiKey === ProductListApi)).toBe(true)
})

describe('what is asked for once', () => {
  test('a code list, until sign-out; a failure is not kept', async () => {
    const ask = () => useGlobalData(CacheSvc).fetchDirectCodes('domainReceiptFlag')
    const options = [{code: 0, value: '未入库'}]
    data = undefined
    expect(await ask()).toEqual([])
    // What the network has lost was asked for again at once.
    sent.length = 0
    data = {}
    expect(await ask()).toEqual([])
    data = {options}
    expect([await ask(), await ask()]).toEqual([options, options])
    expect(sent).toHaveLength(2)
    clearGlobalData()
    data = {options: []}
    expect([await ask(), await ask()]).toEqual([[], []])
    expect(sent).toHaveLength(3)
  })

  test('the company’s picture, and again as long as there is none', async () => {
    const ask = () => useGlobalData(CacheSvc).headDocId()
    data = {companyName: '一厂'}
    expect([await ask(), await ask()]).toEqual(['', ''])
    data = {qzDocCaptions: {headDocId: [{h120: ['small.jpg'], org: ['full.jpg']}]}}
    expect([await ask(), await ask()]).toEqual(['small.jpg', 'small.jpg'])
    expect(sent).toHaveLength(3)
  })
})
