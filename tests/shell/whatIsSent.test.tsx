// @vitest-environment happy-dom
import {expect, test} from 'vitest'
import {BillType} from '@/core/enums'
import {openWeek, type Params, type ScreenName, type Week, walk} from './week'

/** A screen, what it is opened with, what is done there, and which request that sends, for what no book or screen tells. */
type Sent = [
  screen: ScreenName,
  params: Params | undefined,
  steps: string,
  operation: string,
  sends: (id: Week['id'], bundle: (packageNo: string) => unknown) => unknown,
]

const requests: Sent[] = [
  // 4 m of a kilogram, of which 5 in a hundred are air.
  [
    'FabricPurchaseListScreen',
    () => ({billType: BillType.FabricPurchaseOrder}),
    '更多 > 入库 > 空差=95 > 保存',
    'fabric-pur-bill-saveBill',
    id => ({
      details: [
        {colorId: id('r'), originalNum: '4', stockConversionRate: 4, airGap: '95', num: '15.2'},
        {colorId: id('b'), originalNum: '3', stockConversionRate: 4, airGap: '95', num: '11.4'},
      ],
    }),
  ],
  // Here the rolls may hold more than they should.
  [
    'ProductionPlanListScreen',
    undefined,
    '更多 > 采面料 > 采购+入库 > 选择供应商 > S > 取消 > 空差=103 > 采购数/kg=3 > 确认',
    'fabric-pur-order-batchSave',
    id => ({
      trades: [{details: [{colorId: id('b'), num: '3', stockConversionRate: 4, airGap: '103', purBillNum: '12.36'}]}],
    }),
  ],
  // Two bundles of 7 are cut, go to N, one of them on to V, and come back with 2 flawed pieces.
  [
    'CutSheetsScreen',
    undefined,
    '更多 > 裁床 > M色 > R色 > 层数=7 > 包数=2 > 保存',
    'produce-cropping-record-saveFull',
    id => ({mainBean: {relBillId: id('P')}, preDetails: [{num: '7', packageCount: '2'}]}),
  ],
  [
    'CutSheetPackScanScreen',
    undefined,
    '条码=4-1 > 条码=4-2 > *分配给请选择人员 > N > 确认',
    'produce-plan-takenAwayPackage',
    (id, bundle) => ({packageIds: [bundle('4-2'), bundle('4-1')], workerId: id('N'), processId: id('cutting')}),
  ],
  [
    'CutSheetPackScreen',
    undefined,
    '4-1 > 转包 > V > 确定',
    'produce-plan-changeWorker',
    (id, bundle) => ({
      ...{packageId: bundle('4-1'), fromWorkerId: id('N')},
      ...{workerId: id('V'), processId: id('cutting')},
    }),
  ],
  [
    'CutSheetPackScanScreen',
    () => ({isReturn: true}),
    '条码=4-2 > 条码=4-1 > 更多操作 > 次品 > 数量=2 > 确认 > 确认',
    'produce-plan-returnPackage',
    (id, bundle) => [
      {packageId: bundle('4-1'), workerId: id('V'), processId: id('cutting'), qualityNum: 7},
      {packageId: bundle('4-2'), workerId: id('N'), processId: id('cutting'), qualityNum: 5, defectNum: 2},
    ],
  ],
]

test('the fields of requests', async () => {
  const week = await openWeek()
  const {books, call, id, sent} = week
  const processIds = String(id('cutting'))
  books.change('staff', id('N'), {processIds})
  call('V', books.save('staff', {mainBean: {name: 'V', staffType: 2, processIds}}))
  const bundle = (packageNo: string) => books.where('bundle', {packageNo, flag: 1})[0]?.id
  for (const [screen, params, steps, operation, sends] of requests) {
    await walk(week, screen, params, steps)
    const request = () => sent.findLast(({apiKey}) => apiKey.endsWith(operation))
    await expect.poll(request, {message: `${screen} ${steps}`, timeout: 3000}).toBeTruthy()
    const {jsonParam = request()} = request()
    expect(jsonParam, `${screen} ${steps}`).toMatchObject(sends(id, bundle) as object)
  }
})
