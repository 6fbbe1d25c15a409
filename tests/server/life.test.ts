/*
 * One order is played through from demand to last payment, and the books are compared after each
 * step. The steps share a single life, in which call gives a record a short name and id finds it
 * again, so they work only in their listed order. For each step the test compares the rows newly
 * booked and the figures the app would read, then runs the general checks on sums, saving again,
 * voiding, transfers and plan numbers. Amounts carry over from step to step, so a changed number
 * usually changes what later steps expect.
 */
import {expect, test} from 'vitest'
import type {Row} from '../../server/store/db'
import {now, today} from '../../server/time'
import {checkSums} from './factory'
import {booked, cells, checkSavedAgain, checkTransfers, checkVoids, type Life, marks, prepare} from './life'
import {checkPlanNumbers} from './planNumbers'

/** Of the cloth r, then b. */
const ofCloth = (field: string) => (life: Life) =>
  life.ask('produce-plan-getFull', {id: life.id('P'), partBit: 4}).fabrics.map((need: Row) => need[field])

/**
 * Names the plan and one of its processes, as both the queries and the bills for work sent out
 * want them.
 */
const work = ({id}: Life, process: string) => ({producePlanId: id('P'), processId: id(process)})

/** Read as the app reads them: what a step's `shows` may name. */
const figures = {
  // Once no demand is waiting there may be no row at all, which counts as 0.
  waiting: ({ask}) => ask('client-order-demand-listBySpu', {pageSize: 0}).rows[0]?.num ?? 0,
  ordered: ({ask, id}) => ask('produce-plan-findBill', {id: id('P')}).rows[0].plannedNum,
  'to stock in': ({ask, id}) => ask('produce-plan-findBill', {id: id('P')}).rows[0].deliveryDiffNum,
  needed: ofCloth('stdDosage'),
  short: ofCloth('invLackNum'),
  'still to buy': ofCloth('purchaseLackNum'),
  taken: ofCloth('takenNum'),
  attrition: ({ask, id}) => ask('produce-plan-getFull', {id: id('P'), partBit: 64}).fabricsStatistics.attritionNum,
  'r and b at W': ({ask, id}) =>
    ask('inv-pro-fact-invSkuRealTime-getFabricInvNum', {proFactId: id('W'), matIds: id('K')}).rows.map(
      (row: Row) => row.invNum,
    ),
  awaited: ({ask, id}) => ask('fabric-pur-order-getFull', {id: id('O')}).details.map((line: Row) => line.diffNum),
  'state of O': ({ask, id}) => ask('fabric-pur-order-list', {id: id('O')}).rows[0].receiptFlag,
  'r in stock': ({ask, id}) =>
    ask('inv-fabricInvSkuRealTime', {matIds: [id('K')], pageSize: 0}).rows.find((row: Row) => row.spec1Id === id('r'))
      .invNum,
  /** Ordered, cut, and its state. */
  'cut sheet': ({ask}) => {
    const [{totalNum, croppedNum, croppingFlag}] = ask('produce-plan-cropping-bill-list').rows
    return [totalNum, croppedNum, croppingFlag]
  },
  /** By the process at which they wait. */
  bundles: ({ask, names}) => {
    // Bundles are grouped by the name given to their current process, so an expected value reads
    // like {sewing: 6}. A process without a name would show up under an empty key.
    const {rows} = ask('produce-plan-findPackage', {produceFlags: '0'})
    const byProcess = Map.groupBy(rows, (bundle: Row) => names.get(bundle.currentProcessId) ?? '')
    return Object.fromEntries([...byProcess].map(([name, bundles]) => [name, bundles.length]))
  },
  wages: ({ask}) => {
    const [year, month] = today().split('-').map(Number)
    const {totalNum, salary} = ask('fin-staffSalary-staffSalary', {year, month}).sum
    return [totalNum, salary]
  },
  /** All cells together. */
  'to send': life => {
    const {processSummary} = life.ask('process-receive-bill-detail-getShouldOutNumForProcess', work(life, 'sewing'))
    return processSummary.reduce((sum: number, {num}: Row) => sum + num, 0)
  },
  /** Sent there, received back, still awaited. */
  'at F': life => {
    const {rows} = life.ask('', {
      apiKey: 'qz-fact-report-trade-vuzavadOutReceiveByProducePlan',
      ...work(life, 'sewing'),
    })
    return [rows[0].outSum, rows[0].receiveSum, rows[0].diffNum]
  },
  'under repair': ({ask}) => ask('defectiveRepairBillDetail-summaryDefectiveRepairDetail').rows[0].diffNum,
  /** Qualified and defective. */
  'garments in stock': ({ask, id, names}) => {
    // Each colour and size gives a pair of numbers. Pieces of quality 3 are in neither: after the
    // repair RL shows [8, 0] although one more such piece lies in GW. That piece is still there
    // when all good ones are sent, and RL then is the one cell listed, with [0, 0].
    const {rows} = ask('inv-matProductInvSkuRealTime', {matId: id('T'), pageSize: 0})
    const cellOf = ({spec1Id, spec2Id}: Row) => `${names.get(spec1Id)}${names.get(spec2Id)}`
    return Object.fromEntries(rows.map((row: Row) => [cellOf(row), [row.invNum, row.defectNum]]))
  },
  'sent and open': ({ask, id}) => {
    const [{sendNum, totalNum}] = ask('trade-sales-order-findBill', {id: id('Q')}).rows
    return [sendNum, totalNum - sendNum]
  },
  'C owes': ({ask, id}) => ask('trade-sales-order-findBill', {id: id('Q')}).rows[0].restMoney,
  'owed to F': ({ask, id}) => 0 - ask('fin-trader-acct-list', {traderId: id('F')}).rows[0].balMoney,
  'owed to S': ({ask, id}) => 0 - ask('fin-trader-acct-list', {traderId: id('S')}).rows[0].balMoney,
  'A has': ({ask, id}) => ask('fin-account-get', {id: id('A')}).balMoney,
} satisfies Record<string, (life: Life) => unknown>

/** Cloth for the plan, to the own workshop or back from it. */
function issue({ask, id}: Life, operation: string, invInoutType: string, nums: Record<string, number>) {
  // The same bill serves both directions: operation picks the call and invInoutType goes into the
  // header and every line. Callers must change the two together, '0' with saveFull and '2' with
  // refund-saveFull.
  const mainBean = {
    producePlanId: id('P'),
    invId: id('MW'),
    providerId: id('W'),
    srcType: '1',
    billTime: now(),
    invInoutType,
  }
  const details = Object.entries(nums).map(([color, num]) => ({
    fabricId: id('K'),
    colorId: id(color),
    num: String(num),
    price: 20,
    invInoutType,
  }))
  return ask(`fabric-taken-bill-${operation}`, {jsonParam: {mainBean, details}})
}

/** All that is open of the style T for the client C, but for these cells. */
function deliver({ask, id, names}: Life, nums: Record<string, number> = {}) {
  // The open lines are asked for first, since a delivery has to name the order, its line and the
  // version it was read at. Only orders from six days ago up to the end of today are found.
  const {orders} = ask('trade-sales-order-det-waitDeliverDetailByClientAndSpu', {
    clientId: id('C'),
    productId: id('T'),
    invId: id('GW'),
    orderTimeGte: `${today(-6)} 00:00:00`,
    orderTimeLte: `${today()} 23:59:59`,
  })
  // A cell that is not named in nums is delivered with all that is open, so {BL: 3} sends 3 of BL
  // but the whole rest of the others. To hold a cell back it must be given as 0, which ?? keeps.
  const details = orders.flatMap(({salesOrderId, details}: Row) =>
    details.map(({id: salesOrderDetId, orderVer: salesOrderVer, spec1Id, spec2Id, price, restNum}: Row) => ({
      ...{salesOrderId, salesOrderDetId, salesOrderVer, productId: id('T'), spec1Id, spec2Id, price},
      num: nums[`${names.get(spec1Id)}${names.get(spec2Id)}`] ?? restNum,
    })),
  )
  return ask('trade-sales-deliver-saveFull', {
    jsonParam: {mainBean: {clientId: id('C'), invId: id('GW')}, details},
  })
}

/**
 * A step without books must book nothing, since the test then expects an empty list. Figures left
 * out of shows are not looked at, so a step should name those it is meant to change.
 */
type Step = {
  does: string
  run: (life: Life) => unknown
  /** All that it books: see `booked`. */
  books?: string[]
  shows?: Partial<Record<keyof typeof figures, unknown>>
}

/** A purchase-in of the order O, as the app receives it: its lines, with what has come of each. */
function receive(life: Life, name: string, kilograms: Record<string, number>, airGap = 100) {
  // The order is read anew on each call, so that the bill carries its present version and line
  // ids. Lines whose colour has no amount, or 0, are left out.
  const {ask, call, id, names} = life
  const {mainBean, details} = ask('fabric-pur-order-getFull', {id: id('O'), wrapper: true})
  const lines = details
    .filter((line: Row) => kilograms[names.get(line.colorId) ?? ''])
    .map(({id: relBillDetId, fabricId, colorId, price, stockConversionRate}: Row) => {
      const originalNum = kilograms[names.get(colorId) ?? ''] ?? 0
      const gap = colorId === id('r') ? airGap : 100
      // The order and the price go by originalNum, while stock gets what is left after the loss,
      // in its own unit. For 5 of r at an airGap of 95 and a rate of 4 that is 5 * 95 * 4 / 100 =
      // 19 in stock, but 5 received and 100 owed. The airGap given applies to r alone.
      const num = (originalNum * gap * stockConversionRate) / 100
      return {relBillDetId, fabricId, colorId, price, stockConversionRate, originalNum, num, airGap: gap}
    })
  const header = {providerId: id('S'), invId: id('MW'), srcType: '2', relBillId: id('O'), relBillVer: mainBean.ver}
  call(name, ask('fabric-pur-bill-saveBill', {jsonParam: {mainBean: header, details: lines}}))
}

/**
 * Sending out and coming back take the same header and lines, so only the name of the bill tells
 * the direction.
 */
const repair = (life: Life, bill: string, nums: Record<string, number>) => {
  const {ask, id} = life
  const mainBean = {srcType: 0, repairerTypeId: 3, repairerId: id('F'), invId: id('GW')}
  ask(`${bill}-saveFull`, {jsonParam: {mainBean, details: cells(life, nums, {matProductId: id('T')})}})
}

/**
 * Every step builds on the stock, debts and names left by those before it, so one can't be moved
 * or taken out alone.
 */
const steps: Step[] = [
  {
    does: 'the client’s shop asks for garments',
    run(life) {
      // Four demands are saved, one for each cell, and named D0 to D3 so that the plan can refer
      // to them. Together they ask for 10 + 10 + 6 + 4 = 30 garments.
      const {books, call, id} = life
      const wanted = cells(life, {RM: 10, RL: 10, BM: 6, BL: 4})
      wanted.forEach(({spec1Id, spec2Id, num}, i) => {
        const local = {localSpuId: id('T'), localSpec1Id: spec1Id, localSpec2Id: spec2Id}
        call(`D${i}`, books.save('orderDemand', {mainBean: {clientId: id('C'), num, ...local}}))
      })
    },
    shows: {waiting: 30},
  },
  {
    does: 'a plan is made of it, and made effective',
    run(life) {
      // The demands are handed over with the plan, which is why waiting falls from 30 to 0. What
      // is still to buy is in the unit of purchase, at 4 of stock to one: 31.2 / 4 = 7.8 and 15.6
      // / 4 = 3.9.
      const {ask, call, id} = life
      const saved = ask('produce-plan-saveFull', {
        jsonParam: {
          producePlan: {productId: id('T'), clientId: id('C'), plannedDeliveryDate: today(20)},
          products: cells(life, {RM: 10, RL: 10, BM: 6, BL: 4}),
          orderDemandIds: [0, 1, 2, 3].map(i => id(`D${i}`)),
        },
      })
      ask('produce-plan-makeEffective', {id: call('P', saved)})
    },
    books: ['ordered P RM +10', 'ordered P RL +10', 'ordered P BM +6', 'ordered P BL +4'],
    shows: {waiting: 0, ordered: 30, 'to stock in': 30, needed: [31.2, 15.6], 'still to buy': [7.8, 3.9]},
  },
  {
    does: 'cloth is ordered for it',
    run(life) {
      // The lines are read back after saving because their ids are needed as names: Or and Ob
      // stand in the booked rows of later receipts.
      const {ask, call, id, names} = life
      const line = (colour: string, num: number) => ({fabricId: id('K'), colorId: id(colour), num, price: 20})
      const mainBean = {providerId: id('S'), invId: id('MW'), srcType: '1', producePlanId: id('P')}
      const details = [line('r', 8), line('b', 4)]
      const order = call('O', ask('fabric-pur-order-saveBill', {jsonParam: {mainBean, details}}))
      for (const line of ask('fabric-pur-order-getFull', {id: order}).details)
        call(`O${names.get(line.colorId)}`, line.id)
    },
    shows: {awaited: [8, 4], 'state of O': 0, short: [31.2, 15.6], 'still to buy': [0, 0]},
  },
  {
    does: 'part of it comes, of which some is lost on the way',
    // Of r 19 come into stock, so 31.2 - 19 = 12.2 are short. That is 3.05 in the unit of
    // purchase, and with 3 still awaited 0.05 remain to buy. Of b there are 0.4 too many, shown as
    // a negative shortage but as 0 to buy.
    run: life => receive(life, 'I1', {r: 5, b: 4}, 95),
    books: ['K r MW +19', 'K b MW +16', 'received O Or +5', 'received O Ob +4', 'traded S I1 +180'],
    shows: {
      awaited: [3, 0],
      'state of O': 1,
      'owed to S': 180,
      short: [12.2, -0.4],
      'still to buy': [0.05, 0],
    },
  },
  {
    does: 'more comes, by a slip',
    // Only 3 of r were awaited, yet 30 are accepted. What is awaited then stands at 0 and does not
    // go below.
    run: life => receive(life, 'I2', {r: 30}),
    books: ['K r MW +120', 'received O Or +30', 'traded S I2 +600'],
    shows: {'r in stock': 139, awaited: [0, 0], 'state of O': 2, 'owed to S': 780},
  },
  {
    does: 'which is made void',
    run: ({ask, id}) => ask('fabric-pur-bill-deleteBill', {id: id('I2')}),
    books: ['K r MW -120', 'received O Or -30', 'traded S I2 -600'],
    shows: {'r in stock': 19, awaited: [3, 0], 'state of O': 1, 'owed to S': 180},
  },
  {
    does: 'the rest comes',
    // This is 0.5 more than was awaited. It brings r to 19 + 14 = 33 in stock and the debt to 180
    // + 70 = 250.
    run: life => receive(life, 'I3', {r: 3.5}),
    books: ['K r MW +14', 'received O Or +3.5', 'traded S I3 +70'],
    shows: {'r in stock': 33, awaited: [0, 0], 'state of O': 2, 'owed to S': 250},
  },
  {
    does: 'what the plan needs goes to the own workshop',
    run(life) {
      issue(life, 'saveFull', '0', {r: 31.2, b: 15.6})
      // After the issue 1.8 of r are left in MW, but voiding I1 would take back 19, so 17.2 are
      // missing. The refused call must leave nothing behind, or its rows would appear among those
      // compared for this step.
      expect(() => life.ask('fabric-pur-bill-deleteBill', {id: life.id('I1')})).toThrow('库存不足，还差17.2')
    },
    books: ['r', 'b'].flatMap(colour => {
      const num = colour === 'r' ? 31.2 : 15.6
      return [`K ${colour} MW -${num}`, `K ${colour} W +${num}`, `issued P K ${colour} W +${num}`]
    }),
    shows: {'r in stock': 1.8, taken: [31.2, 15.6], 'r and b at W': [31.2, 15.6], short: [-1.8, -0.4]},
  },
  {
    does: 'it is cut, into six bundles',
    run(life) {
      const {ask, id} = life
      // The number is that of one bundle: RM and RL are each cut as 2 bundles of 5, BM and BL as
      // one bundle each. This gives 30 pieces in six bundles.
      const lines = [
        ...cells(life, {RM: 5, RL: 5}, {packageCount: '2'}),
        ...cells(life, {BM: 6, BL: 4}, {packageCount: '1'}),
      ]
      ask('produce-cropping-record-saveFull', {jsonParam: {mainBean: {relBillId: id('P')}, preDetails: lines}})
    },
    books: ['cut', 'begun'].flatMap(step => ['RM +10', 'RL +10', 'BM +6', 'BL +4'].map(cell => `${step} P ${cell}`)),
    shows: {'cut sheet': [30, 30, 2], bundles: {cutting: 6}},
  },
  {
    does: 'a worker takes all of them and hands them in, one piece not as it should be',
    run({ask, id}) {
      const bundles: Row[] = ask('produce-plan-findPackage', {orderBy: 'id'}).rows
      const packageIds = bundles.map(bundle => bundle.id)
      ask('produce-plan-takenAwayPackage', {jsonParam: {packageIds, workerId: id('N'), processId: id('cutting')}})
      // One piece of the last RL bundle is handed in as defective, so that bundle counts 4 good
      // ones. Wages are for the 29 good pieces, at 0.5 each 14.5, and the spoilt piece is missing
      // from what can be sent to sewing later on.
      const spoilt = bundles.findLast(bundle => bundle.spec1Id === id('R') && bundle.spec2Id === id('L'))
      const jsonParam = bundles.map(({id: packageId, num}) =>
        packageId === spoilt?.id ? {packageId, qualityNum: num - 1, defectNum: 1} : {packageId, qualityNum: num},
      )
      ask('produce-plan-returnPackage', {jsonParam})
    },
    shows: {bundles: {sewing: 6}, wages: [29, 14.5]},
  },
  {
    does: 'and some of it comes back',
    // What comes back is booked as returned and leaves the issued row as it was. The figure taken
    // is the difference, 31.2 - 0.6 = 30.6.
    run: life => issue(life, 'refund-saveFull', '2', {r: 0.6}),
    books: ['K r MW +0.6', 'K r W -0.6', 'returned P K r W +0.6'],
    shows: {'r in stock': 2.4, taken: [30.6, 15.6], attrition: 0.0267},
  },
  {
    does: 'sewing is sent out',
    run(life) {
      const {ask, call, id} = life
      const {processSummary} = ask('process-receive-bill-detail-getShouldOutNumForProcess', work(life, 'sewing'))
      // Lines sent out refer to rows of the plan, so each cell is matched by colour and size to
      // its row in the summary. A cell that is not in it makes the step fail here, as find then
      // returns undefined.
      const rowOf = ({spec1Id, spec2Id}: Row) =>
        processSummary.find((row: Row) => row.spec1Id === spec1Id && row.spec2Id === spec2Id).producePlanProductId
      const details = cells(life, {RM: 10, RL: 9, BM: 6, BL: 4}).map(cell => ({
        producePlanProductId: rowOf(cell),
        num: String(cell.num),
        price: '6',
      }))
      const {rows} = ask('process-out-bill-batchSave', {
        jsonParam: {mainBean: {...work(life, 'sewing'), price: '6'}, details: [{processVuzavadId: id('F'), details}]},
      })
      call('U', rows[0])
    },
    books: ['sent P sewing RM F +10', 'sent P sewing RL F +9', 'sent P sewing BM F +6', 'sent P sewing BL F +4'],
    shows: {'to send': 0, 'at F': [29, 0, 29]},
  },
  {
    does: 'and comes back, not all of it well',
    run(life) {
      const {ask, call, id} = life
      // Of the 29 sent, 28 come back, and one BL stays awaited. Only the 26 of quality 1 are owed
      // for, 26 * 6 = 156.
      const details = [
        ...cells(life, {RM: 10, RL: 7, BM: 6, BL: 3}, {qualityFlag: 1}),
        ...cells(life, {RL: 1}, {qualityFlag: 2}),
        ...cells(life, {RL: 1}, {qualityFlag: 3}),
      ]
      const mainBean = {...work(life, 'sewing'), processVuzavadId: id('F'), price: '6'}
      call('V', ask('process-receive-bill-saveFull', {jsonParam: {mainBean, details}}))
    },
    books: [
      ...['RM F +10', 'RL F +7', 'BM F +6', 'BL F +3', 'RL q2 F +1', 'RL q3 F +1'].map(
        row => `received P sewing ${row}`,
      ),
      'traded F V +156',
    ],
    shows: {'at F': [29, 28, 1], 'owed to F': 156},
  },
  {
    does: 'what is made comes into the warehouse',
    run(life) {
      const {ask, id} = life
      // The pieces received from F go in with their qualities unchanged. All three qualities count
      // towards the plan, so 30 - 28 = 2 remain to stock in.
      const details = [
        ...cells(life, {RM: 10, RL: 7, BM: 6, BL: 3}, {qualityFlag: 1}),
        ...cells(life, {RL: 1}, {qualityFlag: 2}),
        ...cells(life, {RL: 1}, {qualityFlag: 3}),
      ].map(line => ({...line, producePlanId: id('P'), invId: id('GW')}))
      ask('trade-inv-produce-plan-saveFull', {jsonParam: {mainBean: {producePlanId: id('P')}, details}})
    },
    books: ['RM +10', 'RL +7', 'BM +6', 'BL +3', 'RL q2 +1', 'RL q3 +1'].flatMap(row => {
      // The split is at the space before the sign, so "RL q2 +1" gives the cell "RL q2" and the
      // amount "+1", and GW can be put between them.
      const [cell, ...rest] = row.split(/ (?=[+-])/)
      return [`T ${cell} GW ${rest}`, `stockedIn P ${cell} ${rest}`]
    }),
    shows: {'to stock in': 2},
  },
  {
    does: 'the defective one goes away to be repaired',
    // The piece stays in stock while it is away, held by F instead of GW and still of quality 2.
    // Only its return turns it into a good one.
    run: life => repair(life, 'defectiveRepairBill', {RL: 1}),
    books: ['T RL q2 GW -1', 'T RL q2 F +1'],
    shows: {'under repair': 1},
  },
  {
    does: 'and comes back as a good one',
    run: life => repair(life, 'defectiveRepairReceiveBill', {RL: 1}),
    books: ['T RL q2 F -1', 'T RL GW +1'],
    shows: {'under repair': 0, 'garments in stock': {RM: [10, 0], RL: [8, 0], BM: [6, 0], BL: [3, 0]}},
  },
  {
    does: 'the client orders all of it, more than there is',
    run(life) {
      const {ask, call, id, names} = life
      const details = cells(life, {RM: 10, RL: 8, BM: 6, BL: 4}, {productId: id('T'), price: 80})
      const mainBean = {srcType: '0', clientId: id('C'), orderTime: today(), plannedDeliveryDate: today(3)}
      const order = call('Q', ask('trade-sales-order-saveFull', {jsonParam: {mainBean, details}}))
      for (const line of ask('trade-sales-order-getFull', {id: order}).details)
        call(`Q${names.get(line.spec1Id)}${names.get(line.spec2Id)}`, line.id)
      // Four BL are ordered and three are there. The whole delivery is refused, and as only the
      // order itself may be booked in this step, the cells with enough stock must not have been
      // sent either.
      expect(() => deliver(life)).toThrow('库存不足，还差1')
    },
    books: ['traded C Q +2240'],
    shows: {'sent and open': [0, 28], 'C owes': 2240},
  },
  {
    does: 'and gets what there is',
    run: life => deliver(life, {BL: 3}),
    books: Object.entries({RM: 10, RL: 8, BM: 6, BL: 3}).flatMap(([cell, num]) => [
      `T ${cell} GW -${num}`,
      `delivered Q Q${cell} +${num}`,
    ]),
    shows: {
      'sent and open': [27, 1],
      'garments in stock': {RL: [0, 0]},
    },
  },
  {
    does: 'the client pays, and is given the rest',
    run({ask, id}) {
      // The payment names the order with the version just read. 2200 + 40 settle the 2240 owed,
      // but only the 2200 reach the account A, which had 1000 before.
      const [order] = ask('fin-client-receivable-invoice', {traderId: id('C')}).rows
      const {id: relBillId, ver: relBillVer} = order
      const details = [{relBillId, relBillVer, payMoney: 2200, favorMoney: 40}]
      ask('fin-client-pay-bill-saveFull', {jsonParam: {mainBean: {traderId: id('C'), acctId: id('A')}, details}})
    },
    books: ['paid C Q +2200', 'favor C Q +40', 'cash A +2200'],
    shows: {'C owes': 0, 'A has': 3200},
  },
  {
    does: 'the supplier is paid a lump sum',
    // No bills are named here, so the sum is spread over the open ones: I1 is settled with 180 and
    // I3 gets the remaining 20, which leaves 50 owed.
    run: ({ask, id}) =>
      ask('fin-provider-pay-bill-saveFull', {
        jsonParam: {mainBean: {traderId: id('S'), acctId: id('A'), totalMoney: 200}},
      }),
    books: ['paid S I1 +180', 'paid S I3 +20', 'cash A -200'],
    shows: {'owed to S': 50, 'A has': 3000},
  },
  {
    does: 'and the factory for its work',
    run: ({ask, id}) =>
      ask('fin-provider-pay-bill-saveFull', {
        jsonParam: {mainBean: {traderId: id('F'), acctId: id('A'), totalMoney: 156}},
      }),
    books: ['paid F V +156', 'cash A -156'],
    shows: {'owed to F': 0, 'A has': 2844},
  },
]

test('a life of one order, from a wish to the last payment', () => {
  const life = prepare()
  for (const {does, run, books = [], shows = {}} of steps) {
    // The marks must be taken before the step runs, as they separate its rows from all earlier
    // ones, including any that the checks after the last step have written.
    const before = marks(life)
    run(life)
    // The step's own words are part of both sides, so a failure tells which step it was. The
    // expected rows are sorted here, so their order in the list above does not matter.
    expect([does, ...booked(life, before)]).toEqual([does, ...books.sort()])
    const seen = Object.keys(shows).map(name => [name, figures[name as keyof typeof figures](life)])
    expect([does, Object.fromEntries(seen)]).toEqual([does, shows])
    checkSums(life.db)
    checkSavedAgain(life)
    checkVoids(life)
    checkTransfers(life)
    for (const plan of life.books.where('producePlan', {})) checkPlanNumbers(life, plan.id)
  }
  // What the workshop has used stays with it: only the figure of what was used knows better.
  const goods = booked(life, [0, 0, 0]).filter(row => /^[KT] /.test(row))
  // From marks of 0 all bookings are added up, and what comes to nothing is not listed. For r in
  // MW that is 19 + 14 - 31.2 + 0.6 = 2.4, the voided I2 having cancelled out.
  expect(goods).toEqual(['K b MW +0.4', 'K b W +15.6', 'K r MW +2.4', 'K r W +30.6', 'T RL q3 GW +1'])
})
