import {DictCodes} from '@/core/enums'
import type {Row} from '../../server/store/db'
import {today} from '../../server/time'
import {cells, prepare} from './life'

/** Long before the days that reports are asked for. */
const longAgo = today(-90)

/**
 * A factory in which no two figures are alike, for whatever adds something up. To what `prepare` makes come a style U in
 * red M, buttons Z, bought by the pack of 100, and a second of each: client D, supplier X, factory G, worker O, warehouse
 * HW. Of most kinds of bills one is made void, with a figure that would stand out in any sum.
 */
export function busyWeek() {
  const week = prepare()
  const {ask, books, call, id} = week
  const of = (nums: Record<string, number>, more?: Row) => cells(week, nums, more)
  const saved = (operation: string, jsonParam: Row): number => ask(operation, {jsonParam}).id
  /** Enters a bill and makes it void. */
  const spoil = (operation: string, jsonParam: Row, remove = 'deleteBill') =>
    ask(operation.replace(/[^-]+$/, remove), {id: saved(operation, jsonParam)})

  for (const code of ['enable_accessories_pur_in_unit_conversion', 'process_plan_can_inv_by_unlimited'] as const)
    books.save('parameter', {mainBean: {code, val: '1'}})
  call('D', books.save('client', {mainBean: {name: 'D'}}))
  call('X', books.save('provider', {mainBean: {name: 'X', typeId: 1}}))
  call('G', books.save('processingFactory', {mainBean: {name: 'G', typeId: 1}}))
  call('O', books.save('staff', {mainBean: {name: 'O', staffType: 2}}))
  call('HW', books.save('inventory', {mainBean: {name: 'HW', typeId: 4}}))
  call('ZW', books.save('inventory', {mainBean: {name: 'ZW', typeId: 2}}))
  const entry = (typeId: string, codeName: string, more = {}) =>
    call(codeName, books.save('dict', {mainBean: {typeId, codeName, ...more}}))
  const spec = {
    spec1Id: entry(DictCodes.AccessoriesSpec, '15mm'),
    spec2Id: entry(DictCodes.AccessoriesColor, 'black', {parentCode: '1'}),
  }
  const units = {
    numUnitIds: entry(DictCodes.AccessoriesUnit, 'piece'),
    purchaseNumUnitId: entry(DictCodes.AccessoriesUnit, 'pack'),
    stockConversionRate: 100,
  }
  const buttons = {code: 'Z', name: 'Z', spec1Ids: spec.spec1Id, spec2Ids: spec.spec2Id, ...units}
  call('Z', books.save('accessories', {mainBean: buttons, details: [{...spec, price: 9}]}))
  const {processesFlowId} = books.find('style', id('T'))
  const product = {code: 'U', name: 'U', spec1Ids: id('R'), spec2Ids: id('M'), processesFlowId, salePrice: 50}
  call('U', saved('mat-product-saveFull', {product}))

  // What clients wish: the plan Q takes the last of it.
  for (const [client, style, cell, num] of [
    ['C', 'T', 'RM', 13],
    ['D', 'T', 'RL', 4],
    ['D', 'U', 'RM', 8],
    ['D', 'U', 'RM', 51],
  ] as const) {
    const [{spec1Id, spec2Id} = {}] = of({[cell]: num})
    const local = {localSpuId: id(style), localSpec1Id: spec1Id, localSpec2Id: spec2Id}
    call(`${client}${num}`, books.save('orderDemand', {mainBean: {clientId: id(client), num, ...local}}))
  }

  // Plans P of T and Q of U.
  const plan = (style: string, nums: Record<string, number>) => ({
    producePlan: {productId: id(style), plannedDeliveryDate: today(3)},
    products: of(nums),
  })
  spoil('produce-plan-saveFull', plan('U', {RM: 900}), 'delete')
  call('P', saved('produce-plan-saveFull', plan('T', {RM: 20, RL: 11, BM: 7})))
  call('Q', saved('produce-plan-saveFull', {...plan('U', {RM: 51}), orderDemandIds: [id('D51')]}))
  for (const name of ['P', 'Q'])
    if (books.find('producePlan', id(name)).flag !== 1) ask('produce-plan-makeEffective', {id: id(name)})
  spoil('produce-plan-record-replenishPlan', {mainBean: {planId: id('P')}, details: of({RM: 800})}, 'delete')

  // Cloth, 4 m of a kilogram: 10 kg of r and 5 of b are ordered from S, 6 and 2 come, 1 of r goes back.
  const cloth = (colour: string, num: number, price = 20) => ({
    ...{fabricId: id('K'), colorId: id(colour), price, stockConversionRate: 4},
    ...{num: num * 4, originalNum: num},
  })
  const ordered = (colour: string, num: number) => ({...cloth(colour, num), num})
  const from = (provider: string, invId: string, more = {}) => ({providerId: id(provider), invId: id(invId), ...more})
  const forPlan = {srcType: '1', producePlanId: id('P'), deliveryDate: today(2)}
  spoil('fabric-pur-order-saveBill', {mainBean: from('S', 'MW', forPlan), details: [ordered('r', 700)]})
  const details = [ordered('r', 10), ordered('b', 5)]
  call('KO', saved('fabric-pur-order-saveBill', {mainBean: from('S', 'MW', forPlan), details}))
  const lines: Row[] = ask('fabric-pur-order-getFull', {id: id('KO')}).details
  const came = (colour: string, num: number) => ({
    ...cloth(colour, num),
    relBillDetId: lines.find(line => line.colorId === id(colour))?.id,
  })
  const {ver} = books.find('fabricPurOrder', id('KO'))
  const ofOrder = from('S', 'MW', {srcType: '2', relBillId: id('KO'), relBillVer: ver})
  call('K1', saved('fabric-pur-bill-saveBill', {mainBean: ofOrder, details: [came('r', 6), came('b', 2)]}))
  spoil('fabric-pur-bill-saveBill', {mainBean: from('S', 'MW'), details: [cloth('r', 600)]})
  call('K2', saved('fabric-pur-bill-saveBill', {mainBean: from('S', 'MW'), details: [cloth('r', -1)]}))
  call('K3', saved('fabric-pur-bill-saveBill', {mainBean: from('X', 'MW'), details: [cloth('b', 3, 21)]}))
  const earlier = from('X', 'MW', {billTime: `${longAgo} 09:00:00`, purTime: longAgo})
  call('K0', saved('fabric-pur-bill-saveBill', {mainBean: earlier, details: [cloth('b', 7, 18)]}))

  // 9 packs of buttons are ordered from X, and 4 come.
  const packs = (num: number) => ({accessoriesId: id('Z'), ...spec, price: 9, num, originalNum: num})
  call('ZO', saved('accessories-pur-order-saveBill', {mainBean: from('X', 'ZW', forPlan), details: [packs(9)]}))
  const order = {srcType: '2', relBillId: id('ZO'), relBillVer: books.find('accessoriesPurOrder', id('ZO')).ver}
  call('Z1', saved('accessories-pur-bill-saveBill', {mainBean: from('X', 'ZW', order), details: [packs(4)]}))
  spoil('accessories-pur-bill-saveBill', {mainBean: from('X', 'ZW'), details: [packs(500)]})

  // For P: 13 m of r to W and 2 more, of which 1 comes back; 5 m of b and 80 buttons to F, of which 9 come back.
  const issue = (colour: string, num: number, providerId: string, invInoutType = 0) => ({
    mainBean: {producePlanId: id('P'), ...from(providerId, 'MW'), srcType: '1', invInoutType: String(invInoutType)},
    details: [{fabricId: id('K'), colorId: id(colour), num, invInoutType: String(invInoutType)}],
  })
  saved('fabric-taken-bill-saveFull', issue('r', 13, 'W'))
  saved('fabric-taken-bill-saveFull', issue('r', 2, 'W', 1))
  saved('fabric-taken-bill-refund-saveFull', issue('r', 1, 'W', 2))
  saved('fabric-taken-bill-saveFull', issue('b', 5, 'F'))
  spoil('fabric-taken-bill-saveFull', issue('b', 30, 'F'))
  const trims = (num: number, invInoutType: string) => ({
    mainBean: {producePlanId: id('P'), ...from('F', 'ZW'), srcType: '1', invInoutType},
    details: [{accessoriesId: id('Z'), ...spec, num, invInoutType}],
  })
  saved('accessories-taken-bill-saveFull', trims(80, '0'))
  saved('accessories-taken-bill-refund-saveFull', trims(9, '2'))
  spoil('accessories-taken-bill-saveFull', trims(300, '0'))

  // N cuts two bundles of 6, one piece defective, and O one of 4.
  const cut = (nums: Record<string, number>, packageCount: number) => ({
    mainBean: {relBillId: id('P')},
    preDetails: of(nums, {packageCount}),
  })
  spoil('produce-cropping-record-saveFull', cut({RM: 400}, 1), 'deleteRecord')
  for (const [worker, nums, count, defectNum] of [
    ['N', {RM: 6}, 2, 1],
    ['O', {RL: 4}, 1, 0],
  ] as const) {
    const recordId = saved('produce-cropping-record-saveFull', cut(nums, count))
    const bundles = books.where('bundle', {recordId})
    const packageIds = bundles.map(bundle => bundle.id)
    ask('produce-plan-takenAwayPackage', {jsonParam: {packageIds, workerId: id(worker), processId: id('cutting')}})
    const back = packageIds.map((packageId, i) => {
      const bad = i ? 0 : defectNum
      return {packageId, qualityNum: (bundles[i]?.num ?? 0) / 10_000 - bad, defectNum: bad}
    })
    ask('produce-plan-returnPackage', {jsonParam: back})
  }

  // Sewing: F gets 15 of T and brings 11, G 4 and brings 5, the worker O 3 and brings 2, one of them defective; of U G gets 12 and brings 9.
  const work = (plan: string, processor: string, price: number) => ({
    ...{producePlanId: id(plan), processId: id('sewing'), processVuzavadId: id(processor), price},
  })
  const sewing = (plan: string, processor: string, price: number, out: Record<string, number>, back: Row[]) => {
    const mainBean = work(plan, processor, price)
    const sent = books.save('processOutBill', {mainBean: {...mainBean, deliveryDate: today(1)}, details: of(out)})
    if (processor === 'F') call('FO', sent)
    return saved('process-receive-bill-saveFull', {mainBean, details: back})
  }
  const good = {qualityFlag: 1}
  const [defective, scrap] = [of({RL: 2}, {qualityFlag: 2}), of({RM: 1}, {qualityFlag: 3})]
  call('F1', sewing('P', 'F', 6, {RM: 12, RL: 3}, [...of({RM: 8}, good), ...defective, ...scrap]))
  call('G1', sewing('P', 'G', 7, {BM: 4}, of({BM: 5}, good)))
  sewing('P', 'O', 3, {RL: 3}, [...of({RL: 1}, good), ...of({RL: 1}, {qualityFlag: 2})])
  call('G2', sewing('Q', 'G', 5, {RM: 12}, of({RM: 9}, good)))
  for (const name of ['F', 'O'])
    spoil('process-receive-bill-saveFull', {mainBean: work('P', name, 6), details: of({RM: 200}, good)})
  const late = {...work('P', 'F', 6), deliveryDate: today(1)}
  const lost = books.save('processOutBill', {mainBean: late, details: of({RM: 300})})
  ask('process-out-bill-deleteBill', {id: lost.id})

  // Into stock come 13 good, 6 defective ones and 4 scrap of T, 5 of U.
  const stockIn = (plan: string, lines: Row[]) => ({
    mainBean: {producePlanId: id(plan)},
    details: lines.map(line => ({producePlanId: id(plan), ...line})),
  })
  const into = (invId: string, qualityFlag: number) => ({invId: id(invId), qualityFlag})
  spoil('trade-inv-produce-plan-saveFull', stockIn('P', of({RM: 19}, into('GW', 1))))
  const made = [...of({RM: 9}, into('GW', 1)), ...of({RM: 4}, into('HW', 1))]
  const spoilt = [...of({RL: 6}, into('GW', 2)), ...of({BM: 4}, into('GW', 3))]
  call('PS', {id: saved('trade-inv-produce-plan-saveFull', stockIn('P', [...made, ...spoilt]))})
  saved('trade-inv-produce-plan-saveFull', stockIn('Q', of({RM: 5}, into('GW', 1))))

  // Of 3 of U that somebody makes from beginning to end 2 come in.
  const awaited = books.save('outsourceProduceBill', {mainBean: {producePlanId: id('Q')}, details: of({RM: 3})})
  const ofAwaited = {relBillId: awaited.id, relBillVer: books.find('outsourceProduceBill', awaited.id).ver}
  const whole = {...ofAwaited, srcType: '2', invId: id('GW')}
  saved('mat-product-pur-bill-saveFull', {mainBean: whole, details: of({RM: 2}, {productId: id('U')})})

  // F repairs 5, of which 2 are back.
  const repair = (num: number) => ({
    mainBean: {srcType: 0, repairerTypeId: 3, repairerId: id('F'), invId: id('GW')},
    details: of({RL: num}, {matProductId: id('T')}),
  })
  spoil('defectiveRepairBill-saveFull', repair(3))
  saved('defectiveRepairBill-saveFull', repair(5))
  saved('defectiveRepairReceiveBill-saveFull', repair(2))

  // 12 of U are bought from X, and 3 found.
  const bought = (num: number) => ({
    mainBean: from('X', 'GW'),
    details: of({RM: num}, {productId: id('U'), price: 30}),
  })
  call('U1', saved('mat-product-pur-bill-saveFull', bought(12)))
  spoil('mat-product-pur-bill-saveFull', bought(100))
  const found = (num: number) => ({
    mainBean: {matType: 3, inOutType: 1, invId: id('HW')},
    details: of({RM: num}, {matId: id('U')}),
  })
  saved('inv-in-out-adjust-saveFull', found(3))
  spoil('inv-in-out-adjust-saveFull', found(70))

  // C orders 6 of T and 7 of U, gets 4 of T and pays 300 of 830; D orders 3 of T.
  const sale = (client: string, details: Row[]) => ({
    mainBean: {srcType: '0', clientId: id(client), orderTime: today(), plannedDeliveryDate: today(3)},
    details,
  })
  const shirts = (num: number, price: number) => of({RM: num}, {productId: id('T'), price})
  const both = [...shirts(6, 80), ...of({RM: 7}, {productId: id('U'), price: 50})]
  call('C1', saved('trade-sales-order-saveFull', sale('C', both)))
  call('D1', saved('trade-sales-order-saveFull', sale('D', shirts(3, 90))))
  spoil('trade-sales-order-saveFull', sale('D', shirts(99, 90)))
  const [first] = books.lines('salesOrder', 'details', id('C1'))
  const delivery = (num: number) => ({
    mainBean: {clientId: id('C'), invId: id('GW')},
    details: [{salesOrderDetId: first?.id, salesOrderVer: 0, num}],
  })
  saved('trade-sales-deliver-saveFull', delivery(4))

  // Money.
  const pay = (bill: string, trader: string, payMoney: number, favorMoney = 0) => ({
    mainBean: {traderId: id(trader), acctId: id('A')},
    details: [{relBillId: id(bill), relBillVer: books.bill(id(bill)).ver, payMoney, favorMoney}],
  })
  spoil('fin-client-pay-bill-saveFull', pay('C1', 'C', 99))
  saved('fin-client-pay-bill-saveFull', pay('C1', 'C', 300, 20))
  spoil('fin-provider-pay-bill-saveFull', pay('K1', 'S', 98))
  saved('fin-provider-pay-bill-saveFull', pay('K1', 'S', 100, 5))
  saved('fin-provider-pay-bill-saveFull', pay('F1', 'F', 30))
  saved('fin-provider-pay-bill-saveFull', {mainBean: {traderId: id('G'), acctId: id('A'), totalMoney: 200}})
  ask('advance-receipt-bill-saveBill', {jsonParam: {clientId: id('C'), money: 77}})
  const adjust = (money: number) => ({traderId: id('F'), money})
  call('F2', saved('fin-trader-balance-adjust-save', adjust(11)))
  spoil('fin-trader-balance-adjust-save', adjust(1000), 'delete')
  return week
}
