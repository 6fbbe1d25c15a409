/*
 * Checks the figures of reports and lists against one invented week of trade. Each entry names an
 * operation, what is sent with it and the rows it must answer; an entry with a path in "at" looks
 * at that part of the answer. The same bills feed all the tables, so a figure changed in the week
 * has to be followed through money, purchases, stock and sales. Cloth is bought in kilograms and
 * stocked at 4 metres to the kilogram, accessories in packs of 100 pieces. A last test compares
 * the payables with the bill types that are offered for narrowing them.
 */
import {expect, test} from 'vitest'
import type {Row} from '../../server/store/db'
import {busyWeek} from './busyWeek'
import {month, testShown} from './shown'

/**
 * One week serves the whole file, and its tables can be checked against each other. S is owed 160
 * - 20 = 140; with 100 paid and 5 in favorMoney its balance is 105 - 140 = -35. G is owed 35 + 45
 * = 80 but got 200, so 120 is ahead. The account ends at 1000 + 300 - 100 - 30 - 200 = 970. The
 * flow of cloth K adds up to 32 - 4 + 12 + 28 - 13 - 2 + 1 - 5 = 49 metres, which is the 6 red and
 * 43 blue in stock.
 */
const week = busyWeek()
/**
 * Looks up the id behind a short name of the week, as in id('KO') for an order or id('K') for a
 * cloth, so that no table depends on the numbers the database hands out.
 */
const {id} = week
/**
 * Goes with the dated trade reports and with the payables in the last test. That test judges just
 * the rows it is given, so bills cut off by a page would go unexamined.
 */
const all = {pageNo: 1, pageSize: 0}

/** What each report and list says of these bills, worked out by hand. */
testShown(week, {
  'what is owed and paid': [
    {
      asks: 'qz-fact-erp-fin-provider-payable-invoice',
      with: {flag: 1},
      shows: `
        traderId settlementMoney paidMoney favorMoney restMoney
        S 160 100 5 55 # 8 kg at 20
        S -20 0 0 -20
        X 63 0 0 63 # 3 kg at 21
        X 126 0 0 126 # 7 kg at 18
        X 36 0 0 36 # 4 packs at 9
        X 360 0 0 360 # 12 garments at 30
        F 48 30 0 18 # 8 good ones at 6
        F 11 0 0 11
        G 35 35 0 0 # 5 at 7
        G 45 45 0 0 # 9 at 5
        = 864 210 5 649`,
    },
    {
      asks: 'qz-fact-erp-fin-client-receivable-invoice',
      with: {flag: 1},
      shows: `
        traderId settlementMoney paidMoney favorMoney restMoney
        C 830 300 20 510 # 6 at 80 and 7 at 50
        D 270 0 0 270 # 3 at 90
        = 1100 300 20 780`,
    },
    {
      asks: 'qz-fact-erp-fin-trader-acct-list',
      shows: `
        traderId tradeMoney paidMoney favorMoney aheadMoney balMoney
        S 140 100 5 0 -35
        X 585 0 0 0 -585
        F 59 30 0 0 -29
        G 80 200 0 120 120
        W 0 0 0 0 0
        C 830 377 20 77 -433
        D 270 0 0 0 -270
        = 1964 707 25 - -1232`,
    },
    {
      asks: 'qz-fact-erp-fin-provider-pay-bill-list',
      with: {flag: 1},
      shows: `
        traderId totalMoney favorMoney
        S 100 5
        F 30 0
        G 200 0
        = 330 5`,
    },
    {
      asks: 'qz-fact-erp-fin-client-pay-bill-list',
      with: {flag: 1},
      shows: `
        traderId totalMoney favorMoney
        C 300 20
        = 300 20`,
    },
    {asks: 'qz-fact-erp-fin-trader-balance-adjust-list', with: {flag: 1}, shows: 'traderId money \n F 11'},
    {asks: 'qz-fact-erp-advance-receipt-bill-list', with: {flag: 1}, shows: 'clientId money \n C 77'},
    {asks: 'qz-fact-erp-fin-account-get', with: {id: id('A')}, shows: 'balMoney \n 970'},
    {
      asks: 'qz-fact-erp-fin-account-flow-list',
      shows: `
        acctId traderId money
        A - 1000
        A C 300
        A S -100
        A F -30
        A G -200`,
    },
  ],

  'what is bought': [
    {
      asks: 'qz-fact-erp-fabric-pur-order-list',
      with: {flag: 1},
      shows: `
        providerId totalNum totalSum receiptNum
        S 15 300 8`,
    },
    {
      asks: 'qz-fact-erp-fabric-pur-order-getFull',
      with: {id: id('KO')},
      shows: `
        colorId num receiptNum diffNum
        r 10 6 4
        b 5 2 3`,
    },
    {
      asks: 'qz-fact-erp-accessories-pur-order-list',
      with: {flag: 1},
      shows: `
        providerId totalNum totalSum receiptNum
        X 9 81 4`,
    },
    {
      asks: 'qz-fact-erp-fabric-pur-bill-list',
      with: {flag: 1},
      shows: `
        providerId totalNum totalSum
        S 8 160
        S -1 -20
        X 3 63
        X 7 126`,
    },
    {
      asks: 'qz-fact-erp-fabric-pur-bill-detail-list',
      with: {flag: 1},
      // Metres, kilograms.
      shows: `
        colorId num originalNum price total
        r 24 6 20 120
        b 8 2 20 40
        r -4 -1 20 -20
        b 12 3 21 63
        b 28 7 18 126`,
    },
    {
      asks: 'qz-fact-erp-accessories-pur-bill-detail-list',
      with: {flag: 1},
      shows: `
        accessoriesId num originalNum price total
        Z 400 4 9 36`,
    },
    {
      asks: 'qz-fact-erp-accessories-pur-bill-list',
      with: {flag: 1},
      shows: 'providerId totalNum totalSum \n X 4 36',
    },
    {
      asks: 'qz-fact-erp-mat-product-pur-bill-list',
      with: {flag: 1},
      shows: `
        providerId totalNum totalSum
        X 12 360
        - 2 0`,
    },
    ...(['fabric', 'accessories'] as const).flatMap(material => [
      {
        asks: `qz-fact-report-trade-${material}StaticsDetails`,
        with: {...all, ...month('date')},
        // Ordered in kilograms or packs; come and taken in metres or pieces.
        shows: `
          batchingId purOrderSum purInSum takenOutSum
          ${material === 'fabric' ? 'K 15 40 19' : 'Z 9 400 71'}
          = ${material === 'fabric' ? '15 40 19' : '9 400 71'}`,
      },
      {
        asks: `qz-fact-report-trade-${material}StaticsSum`,
        with: month('date'),
        shows: `
          purOrderSum purInSum takenOutSum
          ${material === 'fabric' ? '15 40 19' : '9 400 71'}`,
      },
      {
        asks: `qz-fact-erp-trade-report-${material}DosageDetail`,
        with: {...all, ...month('billTime'), [`${material}Id`]: id(material === 'fabric' ? 'K' : 'Z')},
        shows: `
          matProductCode plannedNum takenOutSum
          T 38 ${material === 'fabric' ? 19 : 71}`,
      },
    ]),
  ],

  'what is in stock': [
    {
      asks: 'qz-fact-erp-inv-fabricInvSkuRealTime',
      with: {matIds: id('K')},
      // Metres; what is awaited is in kilograms.
      shows: `
        invId spec1Id invNum purchaseNum
        MW r 6 4 # 24 - 4 - 13 - 2 + 1
        MW b 43 3 # 8 + 12 + 28 - 5`,
    },
    {
      asks: 'qz-fact-erp-inv-accessoriesInvSkuRealTime',
      with: {matIds: id('Z')},
      shows: `
        invId spec1Id spec2Id invNum purchaseNum
        ZW 15mm black 329 5 # 400 - 80 + 9`,
    },
    {
      asks: 'qz-fact-erp-inv-pro-fact-invSkuRealTime-getFabricInvNum',
      with: {matIds: id('K'), proFactId: id('W')},
      // More was made than it got cloth for.
      shows: 'invNum \n 0',
    },
    {
      asks: 'qz-fact-erp-inv-pro-fact-invSkuRealTime-getAccessoriesInvNum',
      with: {matIds: id('Z'), proFactId: id('F')},
      shows: 'invNum \n 71',
    },
    {
      asks: 'qz-fact-erp-inv-matProductInvSkuRealTime',
      with: {matId: id('T')},
      shows: `
        invId spec1Id spec2Id invNum defectNum scrapNum
        GW R M 5 0 0 # 9 - 4
        GW R L 2 1 0 # 2 came back repaired, 5 of 6 went out
        GW B M 0 0 4
        HW R M 4 0 0`,
    },
    {
      asks: 'qz-fact-erp-inv-matProductInvSkuRealTime',
      with: {matId: id('T'), repairerId: id('F')},
      shows: 'spec1Id spec2Id defectNum \n R L 3',
    },
    ...Object.entries({
      0: 'T 11 \n U 22 # 7 made, 12 bought, 3 found',
      10: 'T 1',
      11: 'T 4',
    }).map(([numType, rows]) => ({
      asks: 'qz-fact-erp-inv-real-time-listByMatProduct',
      with: {numType},
      shows: `matId totalNum \n ${rows}`,
    })),
    {
      asks: 'qz-fact-erp-inv-listForFabricSpu',
      with: {matId: id('K')},
      shows: `
        bizType num
        2000 32
        2300 -4
        2000 12
        2000 28
        4000 -13
        4000 -2
        4200 1
        4000 -5`,
    },
    {
      asks: 'qz-fact-erp-inv-fabricInvSkuInoutFlow',
      with: {matId: id('K'), billId: id('K1')},
      shows: 'spec1Id num \n r 24 \n b 8',
    },
    {
      asks: 'qz-fact-erp-inv-listForMatProductSpu',
      with: {matId: id('T')},
      shows: 'bizType num \n 3300 13 \n 10200 2 \n 9100 -4',
    },
    {
      asks: 'qz-fact-erp-inv-in-out-adjust-findBill',
      with: {flag: 1},
      shows: 'invId totalNum \n HW 3',
    },
  ],

  'what is sold': [
    {
      asks: 'qz-fact-erp-trade-sales-order-findBill',
      with: {flag: 1},
      shows: `
        clientId totalNum sendNum settlementMoney restMoney
        C 13 4 830 510
        D 3 0 270 270`,
    },
    {
      asks: 'qz-fact-erp-trade-sales-order-getFull',
      with: {id: id('C1')},
      shows: `
        productId num sendNum restNum price
        T 6 4 2 80
        U 7 0 7 50`,
    },
    {
      asks: 'qz-fact-erp-trade-sales-order-getFull',
      with: {id: id('C1')},
      at: 'receivableBean',
      shows: 'settlementMoney paidMoney favorMoney restMoney \n 830 300 20 510',
    },
    {
      asks: 'qz-fact-erp-trade-sales-order-det-waitDeliverDetailByClientAndSpu',
      with: {...month('orderTime'), clientId: id('C'), productId: id('T'), invId: id('GW')},
      at: 'orders.0.details',
      shows: 'spec1Id spec2Id num sendNum restNum invNum \n R M 6 4 2 5',
    },
    {asks: 'qz-fact-erp-trade-sales-deliver-findBill', with: {flag: 1}, shows: 'clientId totalNum \n C 4'},
    ...['listWaitDeliverBySpu productId', 'listSpuByClient matProductId'].map(text => {
      // Each text holds the end of an operation's name and the key under which its rows carry the
      // style; the figures are the same for both. Of T, C ordered 6 and D ordered 3, which makes
      // 9; 4 were sent, so 5 remain. None of the 7 of U has gone out.
      const [operation, styleId] = text.split(' ')
      return {
        asks: `qz-fact-erp-trade-sales-order-det-${operation}`,
        with: month('orderTime'),
        shows: `
          ${styleId} num sendNum restNum
          T 9 4 5
          U 7 0 7`,
      }
    }),
    ...['listWaitDeliverByClient clientId', 'listClientBySpu id'].map(text => {
      // The same orders seen by client, where the second operation calls the client's key plainly
      // id. C has 6 of T and 7 of U, so 13 with 4 sent and 9 to go. Both views must agree in sum:
      // 9 + 7 by style and 13 + 3 by client are 16 ordered, with 12 still to be sent.
      const [operation, clientId] = text.split(' ')
      return {
        asks: `qz-fact-erp-trade-sales-order-det-${operation}`,
        with: month('orderTime'),
        shows: `
          ${clientId} num sendNum restNum
          C 13 4 9
          D 3 0 3`,
      }
    }),
  ],
})

// Runs one way only: a type that is owed must be on offer, while a type on offer may have no bill
// this week. The week therefore needs a bill of each type that this test is to cover.
test('what is owed can be narrowed to each type of bill that it comes from', () => {
  const payees = ['FabricProvider', 'AccessoriesProvider', 'MatProductProvider', 'ProcessVuzavad']
  // Each kind of payee has a list of its own, named by the ending of its domain. The four lists
  // are pooled, so it is enough that one of them offers the type.
  const offered = payees.flatMap(payee => week.ask('direct-codes', {domain: `domainBillTypeForFin${payee}`}).options)
  const owed: Row[] = week.ask('fin-provider-payable-invoice', all).rows
  const codes = offered.map(({code}: Row) => code)
  // Comparing the leftover rows with an empty list, instead of counting them, shows the whole bill
  // when the test fails. The match is strict: a code offered as text would not equal a billType
  // that is a number.
  expect(owed.filter(({billType}) => !codes.includes(billType))).toEqual([])
})
